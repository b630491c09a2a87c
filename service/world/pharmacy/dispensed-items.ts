import { add, multiply, subtract } from "../../../src/data/goods/quantities";
import { DispensingStatus } from "../../../src/pharmacy/data/pharmacy-codes";
import type { Json } from "../../http";
import { amountOf, askedCount, type ChargeLine, keptCount } from "../charge/charge-sheets";
import { type Goods, quantityOf as quantityInStock } from "../goods/goods";
import type { Cut, Demand } from "../stock/stock";

/** A goods to dispense for a charge line: the line's own, or one in its package deal. */
export interface DispensedItem {
  /** the id of the line; for goods in a package deal also that of the goods */
  id: string;
  formId: string;
  line: ChargeLine;
  readonly goods: Goods;
  unit: string | undefined;
  /** the quantity in one package deal */
  contained?: number | undefined;

  // These quantities are counted like those of charge lines: in doses for herbs, in units for everything else.

  /** the quantity that is paid and not refunded, according to the bill */
  kept: number;
  /** the quantity that the patient has now, and the batches it came from */
  handed: number;
  cuts: Cut[];
  /** the total quantity returned, and the batches it was returned to */
  returned: number;
  origin: Cut[];
}

export const keptOf = ({ line, contained = 1 }: Pick<DispensedItem, "line" | "contained">): number =>
  multiply(keptCount(line), contained);

/** The returned quantity that could be dispensed again. The rest was refunded. */
export const againOf = ({ kept, handed, returned }: DispensedItem): number =>
  Math.min(returned, subtract(kept, handed));

/** The quantity that still has to be dispensed. */
export const awaitedOf = (item: DispensedItem): number => add(item.kept, -item.handed, -againOf(item));

export function statusOf(items: readonly DispensedItem[]): DispensingStatus {
  if (items.some((item) => awaitedOf(item) > 0)) return DispensingStatus.waiting;
  if (items.some(({ handed }) => handed > 0)) return DispensingStatus.dispensed;
  return items.some(({ returned }) => returned > 0) ? DispensingStatus.unDispensed : DispensingStatus.canceled;
}

/** Converts a number of doses or units to the client's form. */
export const quantityOf = ({ line, contained }: DispensedItem, count: number) =>
  contained === undefined ? amountOf(line, count) : { unitCount: count, doseCount: 1 };

/** The number of doses or units in a line from the client. */
export const countIn = ({ line, contained }: DispensedItem, sent: Json): number =>
  contained === undefined ? askedCount(line, sent) : Number(sent.unitCount ?? 0);

export const demandFor = (item: DispensedItem, count: number): Demand => ({
  goods: item.goods,
  ...quantityInStock(item.goods, { unit: item.unit, ...quantityOf(item, count) }),
});
