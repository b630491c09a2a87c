import { ChargeSourceFormType, ExecuteInfusionSkinTestStatus } from "../../../src/charge/data/charge-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import { multiply, splitPieces } from "../../../src/data/goods/quantities";
import { WesternMedicine } from "../../../src/data/medicine/usage-tables";
import { EnableExecuteItemType } from "../../../src/data/settings/setting-codes";
import type { Json } from "../../http";
import { type ChargeForm, type ChargeLine, type ChargeSheet, isTakenBack, keptCount } from "../charge/charge-sheets";
import { type Catalogue, nameOf, piecesOf } from "../goods/goods";

/** An item that nurses execute: a line of a sheet, or a treatment in a package deal. */
export interface ExecutableItem {
  /** the id of the line, or an own id for a part of a package deal */
  id: string;
  form: ChargeForm;
  line: ChargeLine;
  kind: EnableExecuteItemType;
  name: string;
  unit: string | undefined;
  productId: string | undefined;
  productType: GoodsType;
  productSubType: number | undefined;
  /** the number of executions, without refunded ones */
  total: number;
}

const { infusionPrescription, externalPrescription } = ChargeSourceFormType;
const treatments: (GoodsType | undefined)[] = [GoodsType.treatment, GoodsType.otherGoods49];

function kindOf({ sourceFormType }: ChargeForm, { productType, usageInfo }: Json): EnableExecuteItemType | undefined {
  if (sourceFormType === infusionPrescription) {
    const isInhaled = usageInfo?.usage === "雾化吸入";
    return isInhaled ? EnableExecuteItemType.ATOMIZING_PRESCRIPTION : EnableExecuteItemType.INFUSION_PRESCRIPTION;
  }
  if (sourceFormType === externalPrescription) return EnableExecuteItemType.EXTERNAL_PRESCRIPTION;
  if (productType === GoodsType.nurseProduct) return EnableExecuteItemType.NURSE;
  return treatments.includes(productType) ? EnableExecuteItemType.NEED_DEDUCT : undefined;
}

export const needsSkinTest = ({ ast }: Json): boolean => ast === ExecuteInfusionSkinTestStatus.needSkin;

export const isIncluded = (setting: unknown, kind: EnableExecuteItemType): boolean =>
  !setting || (Number(setting) & kind) !== 0;

/** How often the patient gets a medicine. If he has bought only a part of what was ordered, it is less often. */
function timesGiven(line: ChargeLine, catalogue: Catalogue): number {
  const { usageInfo, unit, unitCount, ordered = { unit, unitCount } } = line;
  const { time = 1, hMultiple = 0 } = WesternMedicine.freq.find(({ en }) => en === usageInfo?.freq) ?? {};
  const times = hMultiple ? Math.ceil(((Number(usageInfo?.days) || 1) * 24 * time) / hMultiple) : time || 1;
  const goods = catalogue.find(line.productId);
  if (!goods) return times;
  const kept = piecesOf(goods, { unit, unitCount: keptCount(line) });
  return Math.min(times, splitPieces(multiply(times, kept), piecesOf(goods, ordered)).packageCount);
}

/**
 * How often an item is to be executed: for medicines how often the patient gets all that is given together, for
 * everything else the quantity.
 */
function timesOf(kind: EnableExecuteItemType, form: ChargeForm, line: ChargeLine, catalogue: Catalogue): number {
  const kept = keptCount(line);
  const isMedicine =
    kind === EnableExecuteItemType.INFUSION_PRESCRIPTION || kind === EnableExecuteItemType.ATOMIZING_PRESCRIPTION;
  if (!isMedicine || kept <= 0) return kept;
  // one that was refunded doesn't hold up the others
  const together = form.chargeFormItems.filter(
    (one) => one === line || (line.groupId && one.groupId === line.groupId && !isTakenBack(one) && keptCount(one) > 0),
  );
  return Math.min(...together.map((one) => timesGiven(one, catalogue)));
}

/** The treatments in a package deal, each with its quantity in one deal. */
export function partsOf(line: ChargeLine, catalogue: Catalogue): { id: string; goods: Json; contained: number }[] {
  const children: Json[] = catalogue.find(line.productId)?.children ?? [];
  return children.flatMap((child) => {
    const goods = catalogue.find(child.id);
    if (!goods) return [];
    return [{ id: `${line.id}-${goods.id}`, goods, contained: Number(child.composePackageCount) || 1 }];
  });
}

export function itemsOf(sheet: Pick<ChargeSheet, "forms">, catalogue: Catalogue): ExecutableItem[] {
  return sheet.forms.flatMap((form) =>
    form.chargeFormItems.flatMap((line) => {
      if (isTakenBack(line)) return [];
      if (line.productType === GoodsType.package) {
        return partsOf(line, catalogue).flatMap(({ id, goods, contained }) => {
          const { id: productId, type: productType, subType: productSubType, packageUnit: unit } = goods;
          const kind = kindOf(form, { productType });
          if (!kind) return [];
          const product = { productId, productType, productSubType, unit };
          return [{ id, form, line, kind, name: nameOf(goods as any), ...product, total: keptCount(line) * contained }];
        });
      }
      const kind = kindOf(form, line);
      if (!kind) return [];
      const { id, name, unit, productId, productType, productSubType } = line;
      const total = timesOf(kind, form, line, catalogue);
      return [{ id, form, line, kind, name, unit, productId, productType, productSubType, total }];
    }),
  );
}
