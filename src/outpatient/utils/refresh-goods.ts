import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { GoodsInfo } from "@/data/goods/goods-info";
import type { PharmacyType } from "@/data/goods/goods-types";
import { OutpatientConst } from "../data/outpatient-constants";
import { PrescriptionChineseForm, type PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { computedDosageUnit, computedUsageUnitList } from "./dosage-units";
import { findHerbs } from "./herb-lookup";
import { goodsMembers } from "./line-conversion";
import { linesOfForm, type SheetForm } from "./sheet-forms";

/**
 * Brings the lines of a template up to date: the clinic may have other goods, units and prices now. Herbs are found by
 * their names, so that a formula suits every clinic. When the service can't be asked, all lines stay as they are.
 */
export async function refreshGoodsInfo(forms: readonly SheetForm[]): Promise<void> {
  const herbal = forms.filter((form) => form instanceof PrescriptionChineseForm);
  const lines = forms.filter((form) => !(form instanceof PrescriptionChineseForm)).flatMap(linesOfForm);
  const [goods, herbs] = await Promise.all([
    findById(lines),
    Promise.all(herbal.map((form) => findHerbs(linesOfForm(form), form, { pharmacyNo: form.pharmacyNo }))),
  ]);
  for (const line of lines) {
    const found = goods.get(line);
    if (found) refreshLine(line, found);
    else if (line.goodsInfo?.id) forgetGoods(line);
  }
  herbal.forEach((form, index) => {
    for (const line of linesOfForm(form)) {
      const herb = herbs[index]!.get(line.keyId);
      if (herb) refreshHerb(line, herb, form.pharmacyType);
    }
  });
}

/** A partner only tells its own stock, the clinic that of all its pharmacies. */
async function findById(lines: readonly PrescriptionFormItem[]): Promise<Map<PrescriptionFormItem, GoodsInfo>> {
  const partnerOf = ({ pharmacyType, pharmacyNo }: PrescriptionFormItem) => (pharmacyType ? pharmacyNo : undefined);
  const known = lines.filter(({ goodsInfo }) => goodsInfo?.id);
  const found = await Promise.all(
    [...new Set(known.map(partnerOf))].map(async (partner) => {
      const served = known.filter((line) => partnerOf(line) === partner);
      const goodsIds = [...new Set(served.map(({ goodsInfo }) => goodsInfo!.id!))];
      const place = partner === undefined ? {} : { pharmacyNo: partner, pharmacyType: served[0]!.pharmacyType! };
      const goods = await GoodsAgent.searchGoodsByIds({ goodsIds, ...place });
      return served.flatMap((line): [PrescriptionFormItem, GoodsInfo][] => {
        const own = goods.find(({ id }) => id === line.goodsInfo!.id);
        return own ? [[line, own]] : [];
      });
    }),
  );
  return new Map(found.flat());
}

function refreshLine(line: PrescriptionFormItem, found: GoodsInfo): void {
  // each line has a record of its own
  const goods = JsonMapper.deserialize(GoodsInfo, { ...found, keyId: line.goodsInfo?.keyId });
  line.productInfo = goods;
  const { stockPackageCount, stockPieceCount } = goods;
  // external treatments name no pharmacy: the goods' own stock counts for them
  if (goods.pharmacyGoodsStockList && line.pharmacyNo != null) line.resetStockByPharmacyNo();
  else Object.assign(line, { stockPackageCount, stockPieceCount });
  const { dosageUnit = "", unit } = line;
  // the editors also offer units that the goods doesn't have, such as drops
  const doseUnits = [OutpatientConst.dosageUsageProperty, ...computedDosageUnit(line), ...computedUsageUnitList(line)];
  if (!doseUnits.includes(dosageUnit)) line.dosageUnit = undefined;
  if (isSold(goods, line)) {
    line.unitPrice = goods.unitPriceWithUnit(unit);
  } else {
    line.useDismounting = 0;
    line.unit = undefined;
    line.unitPrice = undefined;
  }
}

/** Removes goods that can't be ordered any more. The doctor still sees the name. */
function forgetGoods(line: PrescriptionFormItem): void {
  line.goodsId = undefined;
  line.productId = undefined;
  line.unitPrice = 0;
  line.piecePrice = 0;
  if (line.productInfo) Object.assign(line.productInfo, { id: undefined, packagePrice: 0, piecePrice: 0 });
}

/** Whether the goods still comes in the line's unit. */
function isSold(goods: GoodsInfo, { unit = "", useDismounting }: PrescriptionFormItem): boolean {
  const isPlaster = unit === "贴" && (goods.isTreatment || goods.isPhysiotherapy || goods.isTreatmentOther);
  const isOpened = useDismounting === 1 && !goods.isChineseMedicine;
  return (isPlaster || goods.sellUnits.includes(unit)) && (!isOpened || goods.canDismounting);
}

function refreshHerb(line: PrescriptionFormItem, goods: GoodsInfo, pharmacyType?: PharmacyType): void {
  goods.keyId = line.keyId;
  goods.pieceUnit ||= line.pieceUnit;
  const rooms = goods.pharmacyGoodsStockList ?? [];
  // the line's pharmacy or, when that doesn't have the herb, the first of the clinic's own that does
  const present = rooms.find(({ pharmacyNo }) => pharmacyNo === line.pharmacyNo);
  const room = present ?? (pharmacyType ? undefined : rooms[0]);
  Object.assign(line, goodsMembers(goods), { unitPrice: goods.unitPriceWithUnit(goods.pieceUnit) }, room);
  line.productInfo = goods;
}
