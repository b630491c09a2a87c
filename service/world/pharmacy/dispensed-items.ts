import { add, multiply, subtract } from "../../../src/data/goods/quantities";
import { DispensingStatus } from "../../../src/pharmacy/data/pharmacy-codes";
import type { Json } from "../../http";
import { amountOf, askedCount, type ChargeLine, keptCount } from "../charge/charge-sheets";
import { type Goods, piecesOf } from "../goods/goods";
import type { Cut, Demand } from "../stock/stock";

/** A goods that a charge line stands for: its own, or one that its package holds. */
export interface DispensedItem {
  /** the line's; of the contents of a package also the goods' */
  id: string;
  formId: string;
  line: ChargeLine;
  goods: Goods;
  unit: string | undefined;
  /** so many are in one package of the line */
  contained?: number | undefined;

  // Counted as charge lines are: in doses of herbs, in units of everything else.

  /** what the patient has paid for and not been refunded, as the bill last had it */
  kept: number;
  /** what he has in hand, and the batches it came from */
  handed: number;
  cuts: Cut[];
  /** what he has brought back in all, and the batches it lies in again */
  returned: number;
  origin: Cut[];
}

export const keptOf = ({ line, contained = 1 }: Pick<DispensedItem, "line" | "contained">): number =>
  multiply(keptCount(line), contained);

/** What came back and could go out again. The rest of it was refunded. */
export const againOf = ({ kept, handed, returned }: DispensedItem): number =>
  Math.min(returned, subtract(kept, handed));

/** What the patient has yet to get. */
export const awaitedOf = (item: DispensedItem): number => add(item.kept, -item.handed, -againOf(item));

export function statusOf(items: readonly DispensedItem[]): DispensingStatus {
  if (items.some((item) => awaitedOf(item) > 0)) return DispensingStatus.waiting;
  if (items.some(({ handed }) => handed > 0)) return DispensingStatus.dispensed;
  return items.some(({ returned }) => returned > 0) ? DispensingStatus.unDispensed : DispensingStatus.canceled;
}

/** So many doses or units, as clients write it. */
export const quantityOf = ({ line, contained }: DispensedItem, count: number) =>
  contained === undefined ? amountOf(line, count) : { unitCount: count, doseCount: 1 };

/** What a client's line asks for. */
export const countIn = ({ line, contained }: DispensedItem, sent: Json): number =>
  contained === undefined ? askedCount(line, sent) : Number(sent.unitCount ?? 0);

export const demandFor = (item: DispensedItem, count: number): Demand => ({
  goods: item.goods,
  pieces: piecesOf(item.goods, { unit: item.unit, ...quantityOf(item, count) }),
});
