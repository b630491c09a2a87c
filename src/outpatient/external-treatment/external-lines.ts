import { ExternalGoodsItem } from "@/charge/data/external-goods-item";
import { UUIDGen } from "@/common-base-module/uuid";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { countsPieces } from "@/data/goods/goods-stock";
import { multiply } from "@/data/goods/quantities";
import {
  AcuPointsItem,
  type PrescriptionExternalForm,
  type PrescriptionFormItem,
} from "../data/prescription/prescription-forms";
import type { AcupunctureNode } from "../data/reference/cdss-records";
import { numberLines } from "../utils/sheet-forms";

// Calculates the amount of an external treatment from its points, and adds points and herbs to it.

/** Points whose `position` says how many there are. Ids are texts: one has more digits than a number can hold. */
export enum AcuPointsId {
  /** 阿是穴: wherever it hurts */
  A_SHI_XUE = "21561066",
  /** 夹脊 */
  JIA_JI = "2635358615162660400",
}

/** `billingType` of a line whose amount is typed. */
export const countedByHand = 1;

export const bothSides = "双";
const oneSide = "单";

/** Whether `position` is the number of points instead of a side. */
export const isCounted = ({ position = "" }: AcuPointsItem): boolean => /^\d+$/.test(position);

const sideOf = (type: number | undefined): string => (Number(type) === 1 ? bothSides : oneSide);

/** Calculates the amount to charge: points × times × the amount for one point. */
export function calculationUnitCount(line: PrescriptionFormItem): void {
  if (line.billingType === countedByHand) return;
  const { acupoints = [], dosage, externalUnitCount = 1, unit, goodsInfo } = line;
  const points = acupoints.reduce((sum, { position }) => sum + (position === bothSides ? 2 : 1), 0) || 1;
  line.unitCount = multiply(points, Number(dosage ?? 0), externalUnitCount);
  line.useDismounting = unit && goodsInfo ? Number(countsPieces(goodsInfo, unit)) : undefined;
}

/**
 * Whether a change of these fields means that the amount is calculated again. Other changes keep an amount that was
 * typed.
 */
export const countsAnew = (details: object): boolean =>
  ["acupoints", "dosage", "externalUnitCount", "unit", "billingType"].some((detail) => detail in details);

/** The name of the treatment, or of the herb in its plaster, that has no amount yet. */
export function withoutAmount(form: PrescriptionExternalForm, line: PrescriptionFormItem): string | undefined {
  if (!line.unitCount) return line.goodsInfo?.displayName ?? "";
  if (!form.isSelfPrepared) return undefined;
  return line.externalGoodsItems?.find(({ displayName, unitCount }) => displayName && !unitCount)?.displayName;
}

/** Turns a search result into a point of a line. */
export function pointOf({ id, name, type }: AcupunctureNode): AcuPointsItem {
  const isNumbered = id === AcuPointsId.A_SHI_XUE || id === AcuPointsId.JIA_JI;
  return Object.assign(new AcuPointsItem(), { id, name, type, position: isNumbered ? "1" : sideOf(type) });
}

/** The points as they were picked from the tree. Those that the line had keep their sides. */
export function mergePoints(present: readonly AcuPointsItem[], picked: readonly AcupunctureNode[]): AcuPointsItem[] {
  const known = new Map(present.map((point) => [point.name ?? "", point]));
  return picked.map(
    ({ id, name, type }) =>
      known.get(name ?? "") ?? Object.assign(new AcuPointsItem(), { id, name, type, position: sideOf(type) }),
  );
}

/** A herb for a plaster, whose amount is still to be typed. */
export function plasterHerb(goods: GoodsInfo): ExternalGoodsItem {
  const { id, medicineCadn, name, manufacturer, type, subType, cMSpec, pieceUnit: unit } = goods;
  const keyId = UUIDGen.generate();
  return Object.assign(new ExternalGoodsItem(), {
    keyId,
    goodsId: id,
    medicineCadn,
    name,
    manufacturer,
    type,
    subType,
    cMSpec,
    unit,
  });
}

/** Gives the form and its lines their keys, and sorts the lines: new ones come last. */
export function identify(form: PrescriptionExternalForm): void {
  numberLines(form);
  form.prescriptionFormItems?.sort((one, other) => one.sort! - other.sort!);
}
