import { GoodsType } from "@/data/goods/goods-types";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import { changeAmount } from "../data/charge-rules";
import type { ProcessRule } from "../data/charge-settings";
import { totalBags } from "../data/process-rules";

// The processing of a sheet's herbs.

export function setDecoctionInfo(
  chargeData: ChargeInvoiceDetailData,
  mobile?: string,
  decoctionForms: readonly ChargeForm[] = [],
): void {
  chargeData.contactMobile = mobile;
  const others = (chargeData.chargeForms ?? []).filter((form) => !form.isDecoction);
  chargeData.chargeForms = [...others, ...decoctionForms];
}

/** The id by which a processing form refers to its herbs. On an unsaved sheet it is the herbs' key. */
export const herbsId = ({ id, keyId }: ChargeForm): string | undefined => id ?? keyId;

/**
 * The form with the fee for processing these herbs. It may still refer to them by the key that they had before saving.
 */
export const processingOf = (
  { chargeForms = [] }: ChargeInvoiceDetailData,
  herbs: ChargeForm,
): ChargeForm | undefined =>
  chargeForms.find(({ isDecoction, processInfo: { chargeFormId } = {} }) => {
    return isDecoction && (chargeFormId === herbsId(herbs) || (!!chargeFormId && chargeFormId === herbs.keyId));
  });

/** Whether it is a herb and not a fee, since an outside pharmacy's fees are on the same form. */
export const isHerb = (item: ChargeFormItem): boolean => !item.isDecoction && !item.isDelivery && !item.isIngredient;

/** Changes the number of doses, and with it the number of bags. Fees don't depend on the doses. */
export function setDoseCount(sheet: ChargeInvoiceDetailData, chargeForm: ChargeForm, doseCount: number): void {
  for (const item of chargeForm.chargeFormItems?.filter(isHerb) ?? []) changeAmount(item, { doseCount });
  const processing = processingOf(sheet, chargeForm);
  // a bargained fee for processing was agreed for the former doses; an outside pharmacy's is on the form with its herbs
  for (const form of [chargeForm, processing]) {
    const fee = form?.getFormItem(GoodsType.decoctionFee);
    if (fee) Object.assign(fee, { expectedTotalPrice: undefined, expectedUnitPrice: undefined });
  }
  const { processBagUnitCount } = processing?.processInfo ?? {};
  if (processBagUnitCount) processing!.processInfo!.totalProcessCount = totalBags(processBagUnitCount, doseCount);
}

/** Finds the rule for a way of processing. A level of the tree is searched before those below it. */
export function getProcessRule(
  processRules: readonly ProcessRule[] = [],
  type?: number,
  subType?: number,
): ProcessRule | undefined {
  const rule = processRules.find((one) => one.type === type && one.subType === subType);
  if (rule) return rule;
  for (const { children } of processRules) {
    const found = getProcessRule(children, type, subType);
    if (found) return found;
  }
  return undefined;
}

/** Moves the herbs to the pharmacy for this way of processing, if the clinic has rules for that. */
export function updateChargeChineseFormPharmacyWithProcess(
  chargeData: ChargeInvoiceDetailData,
  pharmacyInfoConfig?: InventoryClinicConfig,
): void {
  if (!pharmacyInfoConfig?.pharmacyRuleList?.some(({ processInfos }) => processInfos?.length)) return;
  const { chargeForms = [], departmentId } = chargeData;
  for (const form of chargeForms) {
    const { typeId, customTypeId } = form.chargeFormItems?.find((item) => item.goodsInfo)?.goodsInfo ?? {};
    if (!typeId || !form.isChinesePrescription || !form.isLocalPharmacy || form.status) continue;
    const { checked, type, subType } = processingOf(chargeData, form)?.processInfo ?? {};
    const pharmacy = pharmacyInfoConfig.getDefaultPharmacy({
      departmentId,
      goodsInfo: { typeId, customTypeId },
      processInfo: checked === false ? undefined : { type, subType },
    });
    if (pharmacy && pharmacy.no !== form.pharmacyNo) form.handleChangePharmacy(pharmacy);
  }
}
