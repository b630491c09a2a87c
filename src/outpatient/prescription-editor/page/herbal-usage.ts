import {
  LengthLimitingTextInputFormatter,
  NumberOnlyFormatter,
  PrecisionLimitFormatter,
  ZeroForbidden,
} from "@/base-ui/text-input/formatters";

/** The tabs of a herbal prescription's usage, in their order. */
export enum MedicineChinesePanelType {
  TOTAL_DOSE = 0,
  USAGE = 1,
  DOSE = 2,
  FREQ = 3,
  TAKE_MEDICINE_DOSE = 4,
  REMARK = 5,
  PROCESS = 6,
}

/** 1 to 9999 */
export const doseCountFormat = [
  NumberOnlyFormatter(),
  PrecisionLimitFormatter(0),
  ZeroForbidden(),
  LengthLimitingTextInputFormatter(4),
];
