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

// What follows on a line of an external treatment from its points, and how points and herbs come onto it.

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

/** Whether a point is there once or several times, whatever the side. */
export const isCounted = ({ position = "" }: AcuPointsItem): boolean => /^\d+$/.test(position);

const sideOf = (type: number | undefined): string => (Number(type) === 1 ? bothSides : oneSide);

/** The amount that is charged: for each point, each time. */
export function calculationUnitCount(line: PrescriptionFormItem): void {
  if (line.billingType === countedByHand) return;
  const { acupoints = [], dosage, externalUnitCount = 1, unit, goodsInfo } = line;
  const points = acupoints.reduce((sum, { position }) => sum + (position === bothSides ? 2 : 1), 0) || 1;
  line.unitCount = multiply(points, Number(dosage ?? 0), externalUnitCount);
  line.useDismounting = unit && goodsInfo ? Number(countsPieces(goodsInfo, unit)) : undefined;
}

/** Whether the amount follows from these details of a line. Any other change leaves an amount that was typed. */
export const countsAnew = (details: object): boolean =>
  ["acupoints", "dosage", "externalUnitCount", "unit", "billingType"].some((detail) => detail in details);

/** The name of what lacks its amount: the treatment, or a herb of its plaster. */
export function withoutAmount(form: PrescriptionExternalForm, line: PrescriptionFormItem): string | undefined {
  if (!line.unitCount) return line.goodsInfo?.displayName ?? "";
  if (!form.isSelfPrepared) return undefined;
  return line.externalGoodsItems?.find(({ displayName, unitCount }) => displayName && !unitCount)?.displayName;
}

/** A point that was searched for. */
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
    ...{ keyId, goodsId: id, medicineCadn, name, manufacturer, type, subType, cMSpec, unit },
  });
}

/** Names the form and its lines, and puts them in order: the new ones after the others. */
export function identify(form: PrescriptionExternalForm): void {
  numberLines(form);
  form.prescriptionFormItems?.sort((one, other) => one.sort! - other.sort!);
}
