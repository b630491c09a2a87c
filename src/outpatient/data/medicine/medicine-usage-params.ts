import type { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import type { Patient, PsychotropicNarcoticEmployee } from "@/data/patient/patient";
import type { MedicineAddType } from "../outpatient-constants";
import type { ChinesePrescriptionProcessingInfoRsp } from "../prescription/prescription-forms";
import type { MedicineAddGroup } from "./medicine-add-group";

/** The data with which an editor for prescriptions or products is opened. The editor doesn't change them. */
export class MedicineUsageParams {
  title = "";
  chiefComplaint?: string;
  diagnosis?: string;
  type?: MedicineAddType;
  /** the goods to scroll to when the editor opens */
  selectMedicine?: GoodsInfo;
  /** the clinic whose goods are offered; can be another one of the chain */
  clinicId?: string;
  patient?: Patient;
  /** the goods that the form already has */
  medicines?: MedicineAddGroup[];
  /** whether another type of pharmacy can be chosen */
  ableChangePharmacyType = true;
  /** whether lines can have a skin test */
  showAstCheck?: boolean;
  psychotropicNarcoticType?: PsychotropicNarcoticTypeEnum;
  /** for western medicines and infusions */
  pharmacyInfo?: PharmacyListItem;
  /** the tooth positions on the sheet, to choose from */
  canCopyToothList?: number[][];

  constructor(params: Partial<MedicineUsageParams> = {}) {
    Object.assign(this, params);
  }
}

/** The result of an editor. The caller may change the groups. */
export class MedicineUsageInput {
  medicines?: MedicineAddGroup[];
  /** how herbs are processed */
  process?: ChinesePrescriptionProcessingInfoRsp | undefined;
  psychotropicNarcoticType?: PsychotropicNarcoticTypeEnum | undefined;
  pharmacyInfo?: PharmacyListItem | undefined;
  /** with the data that were added for controlled medicines */
  patient?: Patient | undefined;
  psychotropicNarcoticEmployee?: PsychotropicNarcoticEmployee | undefined;

  constructor(input: Partial<MedicineUsageInput> = {}) {
    Object.assign(this, input);
  }
}
