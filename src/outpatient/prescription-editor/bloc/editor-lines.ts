import { DispensingFormItemsSourceItemType, maxGroupId } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { replaceGoods } from "@/data/medicine/herb-amount";
import { MedicineAddPageUtils } from "@/outpatient/data/medicine/medicine-add-page-utils";
import { MedicineDosageUsage, MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { InfusionPrescriptionUsage, PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { goodsMembers } from "../../utils/line-conversion";
import { groupOf, keepGroupsApart, nextGroupId, numberGroups } from "../../utils/line-groups";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import type { State } from "./editor-state";

// Creates lines for goods, and puts lines into groups.

/** A medicine in these units is dosed by the piece: a dose in grams would easily be ten times too much for capsules. */
const takenWhole = ["片", "粒", "丸", "颗", "枚", "袋", "包", "贴"];

/** The default unit of a dose. For infusions it is always a measure such as ml. */
export function doseUnitOf(goods: GoodsInfo, isInfused: boolean): string | undefined {
  const { usageUnits, pieceUnit = "" } = goods;
  if (goods.isChineseMedicine) return undefined;
  return !isInfused && takenWhole.includes(pieceUnit) ? pieceUnit : usageUnits[0];
}

export function newItem(
  medicine: GoodsInfo,
  pharmacyInfo: PharmacyListItem | undefined,
  isInfused = false,
): PrescriptionFormItem {
  const goods = JsonMapper.copy(medicine);
  goods.keyId = UUIDGen.generate();
  const item = Object.assign(new PrescriptionFormItem(), { keyId: goods.keyId });
  const dosage = Object.assign(new MedicineDosageUsage(), { dosageUnit: doseUnitOf(goods, isInfused) });
  const usage = Object.assign(new MedicineUsage(), { unit: goods.sellUnits[0], dosage, pharmacyInfo });
  return OutpatientUtils.fillPrescriptionFromItem(item, goods, usage);
}

/** Everything about a line on which its price depends. */
export function orderOf(item: PrescriptionFormItem): string {
  const { unit, unitCount, eqUnitCount, pharmacyNo, pharmacyType, isSelfProvided } = item;
  return [unit, unitCount, eqUnitCount, pharmacyNo, pharmacyType, isSelfProvided].join();
}

/** For a line whose unit or goods has changed. `sourceUnitPrice` is cleared, because it belongs to the former one. */
export const cataloguePrice = (goods: GoodsInfo | undefined, unit: string | undefined) => ({
  unitPrice: goods?.unitPriceWithUnit(unit),
  sourceUnitPrice: undefined,
});

/** Replaces the line's herb. If the pharmacy doesn't have it, only its name stays on the prescription. */
function takeGoods(item: PrescriptionFormItem, goods: GoodsInfo | undefined): void {
  const { keyId, displayName, goodsInfo } = item;
  if (goods) {
    const productInfo = Object.assign(JsonMapper.copy(goods), { keyId });
    const unit = goods.pieceUnit;
    const price = cataloguePrice(goods, unit);
    Object.assign(item, goodsMembers(goods), { productInfo, displayName: goods.displayName, unit, ...price });
  } else {
    const unknown = { productInfo: undefined, goodsId: undefined, productId: undefined };
    const free = { unitPrice: undefined, sourceUnitPrice: undefined, packagePrice: undefined, piecePrice: undefined };
    Object.assign(item, { ...unknown, ...free, medicineCadn: displayName || goodsInfo?.displayName });
  }
}

/**
 * Replaces a herb by the same one as pieces, as granules or from another pharmacy. `cMSpec` is its kind if the pharmacy
 * doesn't have it.
 */
export function takeHerb(item: PrescriptionFormItem, goods: GoodsInfo | undefined, cMSpec: string | undefined): void {
  replaceGoods(item, () => {
    takeGoods(item, goods);
    item.cMSpec = goods?.cMSpec || cMSpec;
  });
}

/** Sets which pharmacy a line comes from, or that the patient brings it. */
export function dispense(
  item: PrescriptionFormItem,
  pharmacy: PharmacyListItem | undefined,
  chargeType = DispensingFormItemsSourceItemType.default,
): void {
  Object.assign(item, { chargeType, pharmacyNo: pharmacy?.no, pharmacyType: pharmacy?.type });
  if (pharmacy && item.productInfo?.pharmacyGoodsStockList) item.resetStockByPharmacyNo();
}

/** The line with the same medicine. A medicine that the clinic doesn't have is identified by its name. */
export function sameMedicine(
  items: readonly PrescriptionFormItem[],
  { id, displayName }: GoodsInfo,
): PrescriptionFormItem | undefined {
  return items.find(({ goodsInfo: other }) => {
    return (!id || !other?.id || other.id === id) && other?.displayName === displayName;
  });
}

// ------------------------------------------------------------ groups

/** Numbers the infusions in their order, and makes sure that there is one to which medicines can be added. */
export function numberInfusions(state: State): void {
  const known = state.infusionFormUsageGroup;
  const groups = new Set([...known.keys(), ...state.items.map(groupOf)]);
  const numbers = new Map([...groups].sort((one, other) => one - other).map((groupId, index) => [groupId, index + 1]));
  state.infusionFormUsageGroup = new Map(
    [...numbers].map(([groupId, number]) => {
      const [first] = state.getPrescriptionItemListWithGroupId(groupId);
      return [number, known.get(groupId) ?? InfusionPrescriptionUsage.fromPrescriptionFormItem(first!)];
    }),
  );
  for (const item of state.items) item.groupId = numbers.get(groupOf(item))!;
  if (numbers.size === 0) addInfusion(state);
}

export function dropEmptyInfusions(state: State): void {
  const used = new Set(state.items.map(groupOf));
  for (const groupId of state.infusionFormUsageGroup.keys()) {
    if (!used.has(groupId)) state.infusionFormUsageGroup.delete(groupId);
  }
}

export function addInfusion(state: State): void {
  const defaults = state.westernMedicineConfig?.prescriptionInfusionDefaultValues;
  const usage = Object.assign(new InfusionPrescriptionUsage(), defaults);
  state.infusionFormUsageGroup.set(state.infusionFormUsageGroup.size + 1, usage);
}

/** Adds a line to a group, with the usage of the others. */
export function joinGroup(state: State, item: PrescriptionFormItem, groupId: number): void {
  const infusion = state.infusionFormUsageGroup.get(groupId);
  const [first] = groupId === maxGroupId ? [] : state.getPrescriptionItemListWithGroupId(groupId);
  item.groupId = groupId === maxGroupId ? undefined : groupId;
  if (infusion) infusion.fillPrescriptionInfusionFormItem(item);
  else if (first && first !== item) Object.assign(item, { usage: first.usage, freq: first.freq });
}

/** Prepares a template's lines for adding: none twice, and in groups of their own. */
export function linesToAdd(state: State, lines: readonly PrescriptionFormItem[]): PrescriptionFormItem[] {
  if (state.isChinesePrescription) {
    const isNew = ({ goodsInfo }: PrescriptionFormItem, index: number) =>
      !goodsInfo || !sameMedicine([...state.items, ...lines.slice(0, index)], goodsInfo);
    return lines.filter(isNew);
  }
  if (state.isWesternPrescription) keepGroupsApart(lines, state.items);
  else numberGroups(lines, Math.max(nextGroupId(state.items), 1 + state.infusionFormUsageGroup.size));
  if (state.isInfusionPrescription)
    return lines.filter(({ goodsInfo, groupId }, index) => {
      const mates = lines.slice(0, index).filter((other) => other.groupId === groupId);
      return !goodsInfo || !sameMedicine(mates, goodsInfo);
    });
  // the package size may have changed since
  for (const line of lines) MedicineAddPageUtils.computeMedicineUnitCount(line);
  return [...lines];
}
