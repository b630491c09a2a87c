import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType, GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { ChineseMedicineConfigProvider } from "@/data/medicine/usage-config";
import type { PrescriptionChineseForm, PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { dispense } from "./editor-lines";
import { takeProcess } from "./herbal-form";
import { takeLastPharmacy } from "./last-pharmacy";
import type { OpenPrescription } from "./open-prescription";

// Which pharmacy dispenses the lines of an open prescription.

/** The pharmacy that dispenses a goods unless the doctor chooses another. */
export function pharmacyFor(prescription: OpenPrescription, goods: GoodsInfo): PharmacyListItem | undefined {
  const { typeId: initGoodsTypeId = GoodsTypeId.medicineWest, customTypeId, cMSpec, pharmacyNo: stockedIn } = goods;
  const { pharmacyType, selectPharmacyInfo, isChinesePrescription, formDetail } = prescription.state;
  // an outside pharmacy dispenses the whole prescription
  if (pharmacyType === PharmacyType.air || pharmacyType === PharmacyType.virtual) return undefined;
  if (isChinesePrescription) {
    const spec = ChineseMedicineSpecType.typeFromName(cMSpec || formDetail?.specification);
    return herbalPharmacy(prescription, spec) ?? usualHerbalPharmacy(prescription, spec);
  }
  if (selectPharmacyInfo && pharmacyType !== PharmacyType.normal) return selectPharmacyInfo;
  const { departmentId } = prescription.sheet;
  return OutpatientUtils.initPrescriptionPharmacyInfo({ initGoodsTypeId, customTypeId, departmentId, stockedIn });
}

/** Where the clinic's rules have a type of medicine dispensed. */
export function usualPharmacy(
  { sheet: { departmentId } }: OpenPrescription,
  initGoodsTypeId: GoodsTypeId,
): PharmacyListItem | undefined {
  return OutpatientUtils.initPrescriptionPharmacyInfo({ initGoodsTypeId, departmentId });
}

export function usualHerbalPharmacy(
  prescription: OpenPrescription,
  spec: ChineseMedicineSpecType,
): PharmacyListItem | undefined {
  const isPiece = spec === ChineseMedicineSpecType.chinesePiece;
  return usualPharmacy(prescription, isPiece ? GoodsTypeId.medicineChinesePiece : GoodsTypeId.medicineChineseGranule);
}

/**
 * The pharmacy for herbs of this kind. A clinic may keep pieces and granules in two places; one that the doctor has
 * chosen against the clinic's rules dispenses both.
 */
export function herbalPharmacy(
  prescription: OpenPrescription,
  spec: ChineseMedicineSpecType,
): PharmacyListItem | undefined {
  const { selectPharmacyInfo: present, pharmacyType, chineseMedicineSpecType } = prescription.state;
  if (!present || pharmacyType !== PharmacyType.normal || spec === chineseMedicineSpecType) return present;
  const isUsual = present.no === usualHerbalPharmacy(prescription, chineseMedicineSpecType)?.no;
  return isUsual ? usualHerbalPharmacy(prescription, spec) : present;
}

/** Sets the pharmacy of a new prescription. */
export function takePharmacy(prescription: OpenPrescription): void {
  const { state } = prescription;
  takeLastPharmacy(state);
  if (state.formDetail?.pharmacyType !== undefined) return;
  state.selectPharmacyInfo = state.isChinesePrescription
    ? usualHerbalPharmacy(prescription, state.chineseMedicineSpecType)
    : usualPharmacy(prescription, GoodsTypeId.medicineWest);
}

/** Call it when the prescription has got another pharmacy. */
export function dispenseAnew(prescription: OpenPrescription, items: readonly PrescriptionFormItem[]): void {
  for (const item of items) {
    if (!item.isSelfProvided) dispense(item, item.goodsInfo && pharmacyFor(prescription, item.goodsInfo));
  }
}

/**
 * Makes the prescription one of pieces or of granules. It also gets the usual usage, because granules are taken in
 * other ways than a decoction.
 */
export function takeSpec(
  prescription: OpenPrescription,
  form: PrescriptionChineseForm,
  spec: ChineseMedicineSpecType,
  pharmacy = herbalPharmacy(prescription, spec),
): void {
  const { state } = prescription;
  if (pharmacy) state.selectPharmacyInfo = pharmacy;
  form.specification = ChineseMedicineSpecType.fullNames()[spec];
  // granules are ready to take
  if (spec === ChineseMedicineSpecType.chineseGranule) takeProcess(form, undefined);
  Object.assign(form, ChineseMedicineConfigProvider.getChinesePRWithSpecification(spec));
  state.searchSpecType = spec;
}
