/*
 * Decides whether the requested part of a charge sheet can be refunded now. refundObstacles gives
 * the reasons line by line as data, while requireRefundable throws a 400 at the first rule that
 * fails: goods not returned, insured items left out, forms the pharmacy is working on, then counts
 * that would split a piece. Clinic settings decide whether the insurance and pharmacy rules apply.
 */
import {
  ChargeStatus,
  PayMethod,
  PreCheckItemType,
  RefundRestrictionStatus,
} from "../../../src/charge/data/charge-codes";
import { restrictionHint } from "../../../src/charge/data/payment/refund-restrictions";
import { canExist, subtract } from "../../../src/data/goods/quantities";
import { type Json, ServiceError } from "../../http";
import { total } from "../../money";
import { Properties } from "../clinic/properties";
import { Catalogue } from "../goods/goods";
import { canUndoChecks } from "../pharmacy/dispensing-steps";
import { Dispensings } from "../pharmacy/dispensings";
import type { World } from "../world";
import {
  amountOf,
  askedCount,
  type ChargeForm,
  type ChargeLine,
  type ChargeSheet,
  isByDose,
  isTakenBack,
  keptCount,
  linesAsked,
  linesOf,
  refundable,
  statusOf,
} from "./charge-sheets";

const { UNRETURNED, UNSELECTED, UNSELECTED_ALL } = PreCheckItemType;

/** The lines that prevent a refund, each with what has to be returned or chosen first. */
export function refundObstacles(world: World, sheet: ChargeSheet, chargeForms: readonly Json[]) {
  const asked = linesAsked(chargeForms);
  const isWhole = isRefundedWhole(world, sheet);
  const isPartPaid = statusOf(sheet) === ChargeStatus.partCharged;
  return linesOf(sheet).flatMap((line) => {
    // a partly paid sheet is refunded completely, so everything has to be returned
    const count = isPartPaid ? keptCount(line) : askedCount(line, asked.get(line.id) ?? {});
    const { canRefundUnitCount: unitCount, canRefundDoseCount: doseCount } = refundable(line);
    // What is asked for beyond what can be refunded now: with 4 asked and 3 refundable, 1 still
    // has to come back.
    const inHand = subtract(count, askedCount(line, { unitCount, doseCount }));
    const obstacle = (type: PreCheckItemType, missing: number) => ({
      chargeFormItemId: line.id,
      name: line.name,
      type,
      ...amountOf(line, missing),
    });
    // Lines of which nothing was dispensed have nothing to return. This comes before the insurance
    // rule, so a line gives at most one obstacle.
    if (inHand > 0 && line.dispensedCount > 0) return obstacle(UNRETURNED, inHand);
    // What would stay charged after this refund. With 5 kept and 3 asked for, the rest is 2 and
    // the line is UNSELECTED_ALL; with none asked for, it is 5 and UNSELECTED.
    const rest = subtract(keptCount(line), count);
    if (!isWhole || rest <= 0 || isTakenBack(line) || !isInsured(world, line)) return [];
    return obstacle(count > 0 ? UNSELECTED_ALL : UNSELECTED, rest);
  });
}

export function requireRefundable(world: World, sheet: ChargeSheet, chargeForms: readonly Json[]): void {
  const obstacles = refundObstacles(world, sheet, chargeForms);
  const inHand = obstacles.filter(({ type }) => type === UNRETURNED).map(({ name }) => name);
  if (inHand.length > 0) throw new ServiceError(400, `请先在药房完成退药：${inHand.join("、")}`);
  // Unreturned goods have thrown above, so what is left here comes from the insurance rule.
  if (obstacles.length > 0) throw new ServiceError(400, "医保结算的项目需要全部退费");
  const asked = linesAsked(chargeForms);
  const isAll = statusOf(sheet) === ChargeStatus.partCharged;
  // A form counts as soon as one of its lines is asked for; on a partly paid sheet, all forms
  // count.
  for (const form of sheet.forms.filter((one) => isAll || one.chargeFormItems.some(({ id }) => asked.has(id)))) {
    const step = refundRestrictionOf(world, sheet, form);
    if (step !== undefined) throw new ServiceError(400, restrictionHint(step));
  }
  if (isAll) return;
  const split = linesOf(sheet).find((line) => splitsPiece(world, line, askedCount(line, asked.get(line.id) ?? {})));
  if (split) throw new ServiceError(400, `${split.name ?? "项目"}只能按最小单位的整数倍退费`);
}

function splitsPiece(world: World, line: ChargeLine, count: number): boolean {
  // Lines counted by dose can only lose whole doses: 2 passes, 2.5 doesn't.
  if (isByDose(line)) return !Number.isInteger(count);
  const goods = world.store(Catalogue).find(line.productId);
  return !canExist(count, { unit: line.unit, goods, held: keptCount(line) });
}

/** In some clinics, forms can't be refunded once the pharmacy has started to work on them. Returns its last step. */
export function refundRestrictionOf(world: World, sheet: ChargeSheet, { id }: ChargeForm) {
  const { drugs, audit, deployment } = RefundRestrictionStatus;
  const first = world.store(Properties).read("clinic", sheet.clinic.clinicId, "chargeConfig.refundRestriction");
  if (first === drugs) return undefined;
  const open = world.store(Dispensings).of(sheet).filter(canUndoChecks);
  // Compounding blocks the refund under every setting but `drugs`, and is reported even if the
  // form is audited too. An audit alone blocks only if the setting is `audit`.
  if (open.some(({ compounded }) => compounded.has(id))) return deployment;
  return first === audit && open.some(({ audited }) => audited.has(id)) ? audit : undefined;
}

/** Whether the sheet can only be refunded as a whole, because its insurance doesn't accept partial refunds. */
export function isRefundedWhole(world: World, sheet: ChargeSheet): boolean {
  // The amounts are added up, so health card entries of 80 and -80 come to 0 and no longer bind
  // the sheet.
  const settled = sheet.transactions.filter(({ payMode }) => payMode === PayMethod.payHealthCard);
  // a partly paid sheet is always refunded completely
  if (total(settled.map(({ amount }) => amount)) <= 0 || statusOf(sheet) === ChargeStatus.partCharged) return false;
  return !!world.store(Properties).read("clinic", sheet.clinic.clinicId, "clinicBasic.charge.shebao.allRefund");
}

/**
 * Goods that aren't in the catalogue or have no national code count as not insured, so they may
 * stay behind in a refund of the whole sheet.
 */
export const isInsured = (world: World, { productId }: ChargeLine) =>
  !!world.store(Catalogue).find(productId)?.shebao?.nationalCode;
