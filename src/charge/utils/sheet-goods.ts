import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { GoodsInfo } from "@/data/goods/goods-info";
import { needsNoStock } from "@/data/goods/goods-stock";
import { HerbMeasure, typedForSale } from "@/data/medicine/herb-amount";
import { initPrescriptionPharmacyInfo } from "@/outpatient/data/medicine/default-pharmacy";
import { ChargeFormStatus, ChargeInvoiceType, type ChargeSourceFormType } from "../data/charge-codes";
import { ChargeForm, type ChargeFormItem, type ChargeInvoiceDetailData } from "../data/charge-records";
import { changeAmount } from "../data/charge-rules";
import { DirectChargeMedicineAddInfo, DirectChargeUsage } from "../data/picked-goods";
import { sourceFormTypeOf } from "../data/source-form-type";
import { createChargeFormItem } from "./item-conversion";
import { setDoseCount } from "./processing";

// Converts the goods of a sheet for the goods picker, and its result back.

/**
 * With `localAdd`, only includes lines that the service doesn't know yet. `measure` is how granules are counted in the
 * picker.
 */
export function toDirectChargeMedicineAddInfo(
  detailData: ChargeInvoiceDetailData,
  localAdd = true,
  measure = HerbMeasure.goods,
): DirectChargeMedicineAddInfo {
  return pick(detailData, (item) => !localAdd || !!item.localAdd, measure);
}

function pick(
  sheet: ChargeInvoiceDetailData,
  isPicked: (item: ChargeFormItem) => boolean,
  measure = HerbMeasure.goods,
) {
  const picked = Object.assign(new DirectChargeMedicineAddInfo(), { measure });
  const countOf = (item: ChargeFormItem) => (measure === HerbMeasure.herb ? typedForSale(item) : item.unitCount);
  for (const form of sheet.chargeForms ?? []) {
    const isElsewhere = form.isDecoction || form.isDelivery || form.isAirPharmacy || form.isVirtualPharmacy;
    if (isElsewhere || !form.chargeFormItems?.length) continue;
    const items = form.chargeFormItems.filter((item) => item.goodsInfo && isPicked(item));
    for (const item of items) {
      const goods = JsonMapper.deserialize(GoodsInfo, item.goodsInfo!);
      goods.keyId = item.compareKey();
      picked.goods.push(goods);
      picked.inputCounts.set(goods, new DirectChargeUsage(item.unit, countOf(item)));
      if (item.doseCount) picked.ownDoses.set(goods.keyId, item.doseCount);
    }
    if (form.isChinesePrescription) picked.dosageCount = items.at(-1)?.doseCount ?? 1;
  }
  return picked;
}

export interface AddMedicinesParams {
  detailData: ChargeInvoiceDetailData;
  departmentId?: string;
  /** all that is picked now */
  medicines: DirectChargeMedicineAddInfo;
  /** The lines that were passed to the picker. They are updated, or removed if their goods aren't chosen any more. */
  oldChargeFormItems?: readonly ChargeFormItem[];
  /** Whether the goods are from a copied prescription. Then they are only added, and no line is changed. */
  copyAddMedicine?: boolean;
}

/** Writes the result of the goods picker to the sheet. */
export function addMedicinesToChargeInvoice(params: AddMedicinesParams): void {
  const { detailData, departmentId, medicines, oldChargeFormItems = [], copyAddMedicine = false } = params;
  detailData.chargeForms ??= [];
  const forms = detailData.chargeForms;
  const oldKeys = new Set(copyAddMedicine ? [] : oldChargeFormItems.map((item) => item.compareKey()));
  const isOld = (item: ChargeFormItem) => oldKeys.has(item.compareKey());
  const { dosageCount: oldDoses } = pick(detailData, isOld);
  const doses = medicines.dosageCount ?? oldDoses;

  const oldItems = forms.flatMap(({ chargeFormItems = [] }) => chargeFormItems.filter(isOld));
  const { itemOf, left } = matchItems(medicines.goods, oldItems);
  for (const [goods, item] of itemOf) {
    const { unit, count } = medicines.inputCounts.get(goods) ?? {};
    changeAmount(item, { unit, ...(count !== undefined && medicines.countsOf(item.goodsInfo, count)) });
  }
  for (const form of forms) {
    // The picker only shows the doses of the last herbal form, so they only apply to all forms if they were changed.
    if (doses && doses !== oldDoses && form.isChinesePrescription && form.chargeFormItems?.some(isOld)) {
      setDoseCount(detailData, form, doses);
    }
    form.chargeFormItems = form.chargeFormItems?.filter((item) => !left.has(item));
  }

  const firstNew = copyAddMedicine ? forms.length : 0;
  for (const goods of medicines.goods) {
    if (itemOf.has(goods)) continue;
    const dosageCount = goods.isChineseMedicine ? doses : undefined;
    const usage = medicines.inputCounts.get(goods);
    const item = createChargeFormItem(goods, { ...usage, dosageCount });
    if (usage?.count !== undefined) Object.assign(item, medicines.countsOf(goods, usage.count));
    // a formula is never mixed into another one
    const candidates = goods.isChineseMedicine ? forms.slice(firstNew) : forms;
    let form = candidates.find((one) => isFormFor(item, one, detailData));
    if (!form) {
      form = createForm(item);
      forms.push(form);
    }
    form.chargeFormItems = [...(form.chargeFormItems ?? []), item];
    choosePharmacy(item, form, departmentId);
  }
  // keep empty forms of outside pharmacies, where herbs may still be added
  detailData.chargeForms = forms.filter((form) => form.isAirPharmacy || form.chargeFormItems?.length);
}

/**
 * Finds the line for each of the goods. Goods that were removed and chosen again don't have the line's key any more.
 */
function matchItems(goods: readonly GoodsInfo[], items: readonly ChargeFormItem[]) {
  const itemOf = new Map<GoodsInfo, ChargeFormItem>();
  const left = new Set(items);
  const match = (isSame: (one: GoodsInfo, item: ChargeFormItem) => boolean) => {
    for (const one of goods) {
      const item = itemOf.has(one) ? undefined : [...left].find((candidate) => isSame(one, candidate));
      if (!item) continue;
      itemOf.set(one, item);
      left.delete(item);
    }
  };
  match(({ keyId }, item) => keyId === item.compareKey());
  match(({ id }, { productId, goodsInfo }) => !!id && id === (productId ?? goodsInfo?.id));
  return { itemOf, left };
}

const specificationOf = ({ goodsInfo }: ChargeFormItem) =>
  goodsInfo?.isChineseMedicine ? goodsInfo.cMSpec : undefined;

/** Whether a new line can be added to the form. The forms of a doctor's sheet stay as the doctor wrote them. */
function isFormFor(item: ChargeFormItem, form: ChargeForm, { type }: ChargeInvoiceDetailData): boolean {
  const isDesk = !form.id || type === ChargeInvoiceType.retail || type === ChargeInvoiceType.therapy;
  const isOpen = !form.status && form.isLocalPharmacy;
  if (!isDesk || !isOpen || form.sourceFormType !== typeOf(item)) return false;
  const isSameFormula = form.specification === specificationOf(item) && form.doseCount === item.doseCount;
  return !form.isChinesePrescription || isSameFormula;
}

const typeOf = ({ productType: type, productSubType: subType }: ChargeFormItem): ChargeSourceFormType =>
  sourceFormTypeOf({ type, subType });

function createForm(item: ChargeFormItem): ChargeForm {
  return Object.assign(new ChargeForm(), {
    keyId: UUIDGen.generate(),
    sourceFormType: typeOf(item),
    status: ChargeFormStatus.unCharged,
    specification: specificationOf(item),
  });
}

/** Sets the pharmacy of a new line. All herbs of a form have the same. */
function choosePharmacy(item: ChargeFormItem, form: ChargeForm, departmentId: string | undefined): void {
  const goods = item.goodsInfo!;
  if (needsNoStock(goods)) return;
  const { typeId: initGoodsTypeId, customTypeId } = goods;
  const { pharmacyNo } = form;
  const pharmacy = initPrescriptionPharmacyInfo({ initGoodsTypeId, customTypeId, pharmacyNo, departmentId });
  if (!pharmacy) return;
  const chosen = { pharmacyNo: pharmacy.no, pharmacyName: pharmacy.name, pharmacyType: pharmacy.type };
  Object.assign(item, chosen);
  if (form.isChinesePrescription) Object.assign(form, chosen);
  if (goods.pharmacyGoodsStockList) item.resetStockByPharmacyNo();
}
