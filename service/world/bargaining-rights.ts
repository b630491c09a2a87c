/*
 * Compares a charge sheet before and after a change and throws a 403 if the change bargains
 * without permission. Prices asked for on lines and the adjustment of the whole sheet are judged
 * apart, each with its own switch of the clinic. After the switches, a list of employees may
 * narrow the circle further, though not for managers.
 */
import { BargainingBusinessKey, MatchType } from "../../src/charge/data/charge-codes";
import { GoodsType } from "../../src/data/goods/goods-types";
import { type Json, ServiceError } from "../http";
import { type ChargeLine, type ChargeSheet, linesOf } from "./charge-sheets";
import { type Employee, isManager, People } from "./people";
import { Properties } from "./properties";
import type { World } from "./world";

/** Refuses prices that somebody has asked for at the cashier desk without being allowed to. */
export function requireBargainingRight(world: World, before: ChargeSheet, next: ChargeSheet, employee: Employee): void {
  const known = new Map(linesOf(before).map((line) => [line.id, wishOf(line)]));
  // A line that wasn't there before is compared with `noWish`, so adding one at its normal price
  // needs no right.
  const isLineBargained = linesOf(next).some((line) => wishOf(line) !== (known.get(line.id) ?? noWish));
  const adjustment = next.totals.adjustment;
  // Removing an adjustment is free: from -5 to 0 passes, while from -5 to -8 needs the right.
  const isSheetBargained = adjustment !== 0 && adjustment !== before.totals.adjustment;
  if (!isLineBargained && !isSheetBargained) return;

  const { clinicId } = next.clinic;
  const properties = world.store(Properties);
  const config = properties.read("clinic", clinicId, "chargeConfig") as Json;
  if ((isLineBargained && !config.singleBargainSwitch) || (isSheetBargained && !config.bargainSwitch)) {
    throw new ServiceError(403, "诊所未开启议价");
  }
  const member = world.store(People).member(employee.id, clinicId);
  // Somebody who isn't a member of this clinic can't pass as its manager and has to be on the
  // list.
  if (!config.assignEmployeeBargain || (member && isManager(member))) return;
  const rules = properties.read("clinic", clinicId, "bargainingRules") as Json[];
  const rule = rules.find(({ businessKey }) => businessKey === BargainingBusinessKey.adjustEmployeeMatch);
  const isNamed = rule?.productTypeMatches?.some(
    ({ type, typeRefId }: Json) => type === MatchType.EMPLOYEE && typeRefId === employee.id,
  );
  if (!isNamed) throw new ServiceError(403, "您没有议价权限");
}

/** Fees for processing and delivery are the cashier's to set. */
const freeFees: unknown[] = [GoodsType.decoctionFee, GoodsType.deliveryFee];

const noWish = "";
const wishOf = ({ productType, expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio }: ChargeLine): string =>
  freeFees.includes(productType) ? noWish : [expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio].join("");
