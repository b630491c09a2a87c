/*
 * Moves a herbal formula between a sale and the doctors' prescription editor. On the way in, the
 * form's herbs, usage and pharmacy become a group for the editor; on the way out, the answer is
 * merged into the form, which keeps the records of herbs it already had. While the editor is open,
 * the same merge runs on copies to fill the sale's draft, and the form itself changes only after
 * an answer. The caller then has to put the form into its sheet, which also removes a formula left
 * without herbs.
 */
import { openLate } from "@/base-ui/toast/load-to-open";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsSubType, GoodsType, PharmacyType } from "@/data/goods/goods-types";
import { dispensedOf } from "@/data/medicine/herb-amount";
import type { Patient } from "@/data/patient/patient";
import { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import { type MedicineUsageInput, MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import {
  ChinesePrescriptionUsage,
  PrescriptionChineseForm,
  type PrescriptionFormItem,
} from "@/outpatient/data/prescription/prescription-forms";
import { createPrescriptionChineseForm } from "@/outpatient/utils/editor-forms";
import { ChargeFormItemStatus, ChargeSourceFormType } from "../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import { changeAmount } from "../data/charge-rules";
import { ChargeUsageInfo } from "../data/usage-info";
import type { OpenBill } from "../sheet/bloc/open-bill";
import { chargeFormItemsToPrescriptionFormItems, prescriptionFormItemToChargeFormItem } from "../utils/item-conversion";
import { isHerb, setDoseCount } from "../utils/processing";

interface EditHerbsOptions {
  patient?: Patient | undefined;
  departmentId?: string | undefined;
  /** Whether the search field gets the focus. */
  showFocus?: boolean | undefined;
  /** The sale. Its draft has what is written in the editor. */
  sale?: Pick<OpenBill, "whileWriting"> | undefined;
}

/**
 * Edits the herbs of a sale in the doctors' editor, where the pharmacy can be changed too. Answers whether the form has
 * changed; then its prices have to be calculated again.
 */
export async function editHerbs(form: ChargeForm, options: EditHerbsOptions = {}): Promise<boolean> {
  // The rest, the department and the focus, goes to the page as it is.
  const { patient, sale, ...others } = options;
  const params = { title: "中药处方", medicines: [herbsOf(form)] };
  const edited = await openLate(
    () => import("@/outpatient/prescription-editor/page/medicine-add-page"),
    ({ MedicineAddPage }) =>
      MedicineAddPage.show({
        medicineUsageParams: new MedicineUsageParams({ ...params, ...(patient && { patient }) }),
        ...others,
        isHideProcessInfo: true,
        isHideExpressInfo: true,
        whileWriting:
          sale &&
          ((open, answerOf) =>
            sale.whileWriting(open, (draft, written) => {
              // takeHerbs changes the form and its lines in place, so each draft starts from a
              // fresh copy. Otherwise closing the editor without saving would leave half-written
              // herbs in the sale.
              const copy = JsonMapper.copy(form);
              takeHerbs(copy, answerOf(written));
              putFormula(draft, copy);
            })),
      }),
  );
  // An answer without herbs counts as a change too: it empties the form and gives true, so that
  // the caller goes on to remove the formula.
  if (edited) takeHerbs(form, edited);
  return edited !== undefined;
}

/** Puts an edited formula into its place, or behind the others if it is new. One without herbs goes. */
export function putFormula(sheet: ChargeInvoiceDetailData, form: ChargeForm): void {
  const forms = sheet.chargeForms ?? [];
  // Compares keys because the form in a draft is a different object from the edited one. The place
  // is -1 if the sheet doesn't have the formula yet.
  const place = forms.findIndex((other) => other.compareKey() === form.compareKey());
  // With a place of -1 the filter keeps all forms, so an empty new formula leaves no trace.
  if (!form.chargeFormItems?.length) sheet.chargeForms = forms.filter((_, index) => index !== place);
  else if (place < 0) sheet.chargeForms = [...forms, form];
  else {
    sheet.chargeForms = forms.map((other, index) => (index === place ? form : other));
    // Comes after the replacement, when the sheet already has the edited form. A missing dose
    // count is taken as 1.
    setDoseCount(sheet, form, form.doseCount ?? 1);
  }
}

/**
 * Only Chinese medicines go to the editor. Other lines of the form, such as fees, stay behind, and
 * takeHerbs takes them from the form again.
 */
function herbsOf(form: ChargeForm): MedicineAddGroup {
  const { medicine } = GoodsType;
  const lines = chargeFormItemsToPrescriptionFormItems(
    form.chargeFormItems ?? [],
    medicine,
    GoodsSubType.medicineChinese,
  );
  // A new formula has no lines to make a group from, but the editor still needs one to carry the
  // usage and the pharmacy.
  const [group = new MedicineAddGroup()] = MedicineAddGroup.fromFormItems(lines);
  const { specification, doseCount, pharmacyNo, pharmacyName, vendorId, vendor__: vendor } = form;
  const { usageScopeId, medicineStateScopeId, deliveryInfo } = form;
  // Later sources win in Object.assign, so the form's own fields replace those of the same name in
  // its usage, even where they are undefined.
  const prescription = Object.assign(new PrescriptionChineseForm(), form.usageInfo, {
    specification,
    doseCount,
    pharmacyNo,
    pharmacyName,
    vendorId,
    usageScopeId,
    medicineStateScopeId,
    deliveryInfo,
    vendorName: vendor?.vendorName,
    vendorUsageScopeId: vendor?.vendorUsageScopeId,
    pharmacyType: form.isAirPharmacy ? PharmacyType.air : form.pharmacyType,
  });
  group.chinesePrescriptionUsage = ChinesePrescriptionUsage.fromPrescriptionForm(prescription);
  return group;
}

/**
 * Merges the editor's answer into the form in place. The old pharmacy and vendor are compared
 * before they are overwritten, so the order of the steps matters. A missing pharmacy number counts
 * as 0: going from undefined to 0 keeps the agreed prices, going from 0 to 2 drops them.
 */
function takeHerbs(form: ChargeForm, edited: MedicineUsageInput): void {
  const { chargeFormItems: before = [] } = form;
  const prescription = createPrescriptionChineseForm(edited);
  // Without a prescription only the lines are cleared. The form keeps its key, by which putFormula
  // finds and removes it.
  if (!prescription) {
    form.chargeFormItems = [];
    return;
  }
  const { specification, doseCount, pharmacyType, pharmacyNo, pharmacyName, vendorId, vendor } = prescription;
  const { processBagUnitCount, totalProcessCount, processRemark } = prescription;
  const { usageScopeId, medicineStateScopeId, deliveryInfo, isAirPharmacy, prescriptionFormItems = [] } = prescription;
  // neither the prices that were agreed for the former pharmacy nor its fees apply to another one
  if ((pharmacyNo ?? 0) !== (form.pharmacyNo ?? 0)) for (const part of [form, ...before]) forgetBargain(part);
  // The form still has its former vendor here. If both are undefined, as without any vendor, the
  // fees stay; from undefined to a vendor they go.
  const fees = vendorId === form.vendorId ? before.filter((item) => !isHerb(item)) : [];
  // The herbs take the order of the editor, and the remaining fees follow them.
  form.chargeFormItems = [...prescriptionFormItems.map((line) => lineOf(line, doseCount, before)), ...fees];
  Object.assign(form, {
    specification,
    pharmacyType,
    pharmacyNo,
    pharmacyName,
    vendorId,
    usageScopeId,
    medicineStateScopeId,
    deliveryInfo,
    vendor__: vendor,
    sourceFormType: isAirPharmacy ? ChargeSourceFormType.airPharmacy : ChargeSourceFormType.chinesePrescription,
  });
  // An existing usage record is updated rather than replaced. The processing values are added here
  // because herbalUsageOf, which also serves copied prescriptions, leaves them out.
  form.usageInfo = Object.assign(form.usageInfo ?? new ChargeUsageInfo(), herbalUsageOf(prescription), {
    processBagUnitCount,
    totalProcessCount,
    processRemark,
  });
}

function forgetBargain(part: ChargeForm | ChargeFormItem): void {
  part.expectedTotalPrice = undefined;
  // Asks whether the field exists, not whether it has a value, so the ratio is cleared even when
  // no unit price was agreed.
  if ("expectedUnitPrice" in part)
    Object.assign(part, { expectedUnitPrice: undefined, expectedTotalPriceRatio: undefined });
}

/** Converts the usage of a formula for a bill. */
export function herbalUsageOf(prescription: PrescriptionChineseForm): ChargeUsageInfo {
  const { usage, dailyDosage, freq, usageLevel, usageDays, requirement } = prescription;
  return Object.assign(new ChargeUsageInfo(), { usage, dailyDosage, freq, usageLevel, usageDays, requirement });
}

/** Converts a herb to a line. If the form already had the herb, its line is kept, with bargained prices. */
function lineOf(
  line: PrescriptionFormItem,
  doseCount: number | undefined,
  before: readonly ChargeFormItem[],
): ChargeFormItem {
  // Both have to match: if another herb was chosen under the same key, it gets a new line and
  // doesn't inherit the old one's price.
  const known = before.find(({ keyId, productId }) => keyId === line.keyId && productId === line.goodsId);
  const item = known ?? prescriptionFormItemToChargeFormItem(line);
  const { unit, eqUnitCount, specialRequirement, pharmacyNo, pharmacyType, goodsInfo } = line;
  const unitCount = dispensedOf(line);
  // An empty unit and a missing or zero count are left out, so the line keeps what it had. The eq
  // count is passed only together with a unit count.
  changeAmount(item, {
    ...(unit && { unit }),
    ...(unitCount && { unitCount, eqUnitCount }),
    ...(doseCount && { doseCount }),
  });
  // A known line remains the same object with its own status; only a new one is marked as added
  // here and not yet charged.
  return Object.assign(item, {
    specialRequirement,
    pharmacyNo,
    pharmacyType,
    // with the stock of its pharmacy
    ...(goodsInfo && { productInfo: goodsInfo }),
    ...(!known && { localAdd: true, status: ChargeFormItemStatus.unCharged }),
  });
}
