import { canExist } from "../../../src/data/goods/quantities";
import { ServiceError } from "../../http";
import { Catalogue } from "../goods/goods";
import type { World } from "../world";
import { type ChargeSheet, isUncharged, linesOf } from "./charge-sheets";

/** Refuses an amount that nobody can take off the shelf. What a doctor has ordered, or was charged, stays as it is. */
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
