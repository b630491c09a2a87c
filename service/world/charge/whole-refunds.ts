import { ChargeStatus } from "../../../src/charge/data/charge-codes";
import { type Json, ServiceError } from "../../http";
import { Executions } from "../nurse/executions";
import type { World } from "../world";
import {
  askedCount,
  type ChargeSheet,
  isSelfProvided,
  isTakenBack,
  isUncharged,
  keptCount,
  linesAsked,
  linesOf,
  statusOf,
} from "./charge-sheets";
import { pharmacyOf } from "./outside-pharmacies";
import { isWholeOnly } from "./whole-sheets";

/**
 * Refuses a partial refund if the clinic only refunds whole sheets. Treatments that nurses have started and orders at
 * outside pharmacies don't count.
 */
export function requireWholeRefund(world: World, sheet: ChargeSheet, chargeForms: readonly Json[]): void {
  // a partly paid sheet is always refunded completely
  if (!isWholeOnly(world, sheet.clinic) || statusOf(sheet) === ChargeStatus.partCharged) return;
  const asked = linesAsked(chargeForms);
  const isLeftOut = linesOf({ forms: sheet.forms.filter((form) => !pharmacyOf(form)) })
    .filter((line) => !isUncharged(line) && !isTakenBack(line) && !isSelfProvided(line))
    .filter(({ id }) => world.store(Executions).executedCount(sheet, id) === 0)
    .some((line) => askedCount(line, asked.get(line.id) ?? {}) < keptCount(line));
  if (isLeftOut) throw new ServiceError(400, "只能整单退费");
}
