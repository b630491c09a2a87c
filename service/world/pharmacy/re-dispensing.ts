import { add, subtract } from "../../../src/data/goods/quantities";
import type { Json } from "../../http";
import { quantityOf } from "../goods/goods";
import { type Quantity, split } from "../stock/quantity";
import { type Cut, type Demand, Stock } from "../stock/stock";
import type { World } from "../world";
import { againOf, type DispensedItem, demandFor } from "./dispensed-items";
import type { Dispensing } from "./dispensings";

/** How a line's returned quantity is handed out again. */
export interface ReDispensing {
  /** whether it is taken from the batches to which it was returned */
  isFromOrigin: boolean;
  demands: Demand[];
  cuts: Cut[];
  /** Whether the chosen batches add up to exactly the needed quantity. */
  fits: boolean;
  /** the quantity available in each batch */
  choice: Cut[];
}

/** Plans how an item is handed out again. Undefined for goods from outside pharmacies, which have no batches. */
export function reDispensingOf(
  world: World,
  { sheet, pharmacy }: Dispensing,
  item: DispensedItem,
  { dispenseBatches, reDispenseByOriginBatch }: Json = {},
): ReDispensing | undefined {
  if (!pharmacy) return undefined;
  const { goods, unit } = item;
  const stock = world.store(Stock);
  const room = { clinicId: sheet.clinic.clinicId, pharmacyNo: pharmacy.no };
  const needed = demandFor(item, againOf(item));
  const planOf = (demands: Demand[]) => {
    const cuts = stock.plan(room, demands, sheet.id).flatMap((plan) => plan.cuts);
    return { demands, cuts, fits: piecesIn(cuts) === needed.pieces && piecesIn(demands) === needed.pieces };
  };
  const fromBatches = (parts: (Quantity & { batchId: string })[]) => planOf(parts.map((part) => ({ goods, ...part })));

  const usable = stock.batchesOf(goods.id, room).filter((batch) => !stock.isExpired(batch));
  const choice = usable.flatMap(({ batchId, pieces }) => fromBatches([{ batchId, pieces }]).cuts);
  if (dispenseBatches && !reDispenseByOriginBatch) {
    const chosen = dispenseBatches.map(({ batchId, unitCount }: Json) => ({
      batchId,
      ...quantityOf(goods, { unit, unitCount }),
    }));
    return { ...fromBatches(chosen), isFromOrigin: false, choice };
  }
  const again = fromBatches(
    firstOf(item.origin, needed.pieces, goods.pieceNum)
      .filter(({ batch }) => usable.includes(batch))
      .map(({ batch: { batchId }, pieces, loose }) => ({ batchId, pieces, loose })),
  );
  return { ...(again.fits ? again : planOf([needed])), isFromOrigin: again.fits, choice };
}

const piecesIn = (parts: readonly Quantity[]): number => add(...parts.map(({ pieces }) => pieces));

/** The first cuts up to a quantity, because the rest of the returned goods may have been refunded. */
function firstOf(cuts: readonly Cut[], most: number, pieceNum: number): Cut[] {
  let left = most;
  return cuts.flatMap((cut) => {
    const [part] = split(cut, Math.min(cut.pieces, left), pieceNum);
    left = subtract(left, part.pieces);
    return part.pieces > 0 ? { ...cut, ...part } : [];
  });
}
