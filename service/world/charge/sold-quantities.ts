import { canExist } from "../../../src/data/goods/quantities";
import { ServiceError } from "../../http";
import { Catalogue } from "../goods/goods";
import type { World } from "../world";
import { type ChargeSheet, isSelfProvided, isTakenBack, isUncharged, linesOf } from "./charge-sheets";

/**
 * Refuses quantities that can't be handed out, such as half a tablet. Lines that were ordered by a doctor or are
 * charged aren't checked.
 */
export function requireCountable(world: World, before: ChargeSheet, next: ChargeSheet): void {
  const known = new Map(linesOf(before).map((line) => [line.id, line]));
  const impossible = linesOf(next).find((line) => {
    const { unit, unitCount } = line;
    const was = known.get(line.id);
    if (!isUncharged(line) || (was?.unit === unit && was?.unitCount === unitCount)) return false;
    const goods = world.store(Catalogue).find(line.productId);
    return !!goods && !canExist(unitCount, { unit: unit ?? goods.packageUnit ?? goods.pieceUnit, goods });
  });
  if (impossible) throw new ServiceError(400, `${impossible.name ?? "项目"}的数量不正确`);
}

/** Refuses to give away what the clinic has stopped selling since it was put on the sheet: it has no price any more. */
export function requireOnSale(world: World, next: ChargeSheet): void {
  const unsold = linesOf(next).find(
    (line) =>
      isUncharged(line) &&
      !isTakenBack(line) &&
      !isSelfProvided(line) &&
      !line.totalPrice &&
      world.store(Catalogue).find(line.productId)?.isSell === 0,
  );
  if (unsold) throw new ServiceError(400, `${unsold.name ?? "项目"}已停止销售，请移除后重新收费`);
}
