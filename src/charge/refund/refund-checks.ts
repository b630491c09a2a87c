import { errorSummary } from "@/base-business/error-text";
import { canExist, subtract } from "@/data/goods/quantities";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { isOn } from "@/data/settings/switches";
import { ChargeAgent } from "../data/charge-agent";
import { PreCheckItemType, type RefundRestrictionStatus } from "../data/charge-codes";
import type { ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import type { PreCheckItem, RefundAuditorItem } from "../data/payment/payment-records";
import { restrictionHint } from "../data/payment/refund-restrictions";
import { tooFewDoses } from "../utils/herbal-forms";
import { isHerb } from "../utils/processing";
import { billedItems, executedOf, formsToRefund, guessRefundUnitCount, mostOf, refundableItems } from "./refund-lines";
import type { State } from "./refund-state";

// What may keep the chosen refund from being made: the choice itself, and what colleagues have done meanwhile.

/** Why the selection can't be refunded; undefined if it can. */
export function faultOf(state: State): string | undefined {
  const { selects, countInputItems, owedRefundFee, calculateRefundFailed, realRefundFeeError } = state;
  const { detailData, isRefund, isWhole, obstacle, realRefundFee, totalRefundFee } = state;
  if (calculateRefundFailed !== undefined) return `计算费用失败：${errorSummary(calculateRefundFailed)}`;
  const isOwedOnly = !isRefund && owedRefundFee > 0;
  if (obstacle && !isOwedOnly) return obstacle;
  if (!isRefund && !isOwedOnly) {
    if (refundableItems(detailData.chargeForms).length === 0) return "没有可退费的项目，已发的药品请先退药";
    // of a whole sheet, only what was carried out isn't chosen, and the cashier can't choose it
    return isWhole ? "剩余项目已执行，撤销执行后才能退费" : "请选择退费项目";
  }
  const empty = [...selects].find((item) => !countInputItems.get(item));
  if (empty) return `请输入${empty.displayName}的退费数量`;
  const split = [...selects].find(
    (item) => !canExist(countInputItems.get(item)!, { goods: item.goodsInfo, unit: item.unit, held: mostOf(item) }),
  );
  if (split) return `${split.displayName}只能按最小单位的整数倍退费`;
  const rest = tooSmallRest(state);
  if (rest) return rest;
  // lines can be refunded without paying out the money, but only if the cashier enters that
  if (totalRefundFee > 0 && (realRefundFee === undefined || (isOwedOnly && !realRefundFee))) return "请输入实退金额";
  return realRefundFeeError && "实退金额不能超过应退金额";
}

/** Why an outside pharmacy won't prepare what is left of an order. */
function tooSmallRest({ selects, detailData }: State): string | undefined {
  for (const form of detailData.chargeForms ?? []) {
    const herbs = refundableItems([form]).filter(isHerb);
    if (!herbs.some((herb) => selects.has(herb))) continue;
    const doses = Math.max(
      ...herbs.map((herb) => subtract(herb.__allCanRefundDoseCount, selects.has(herb) ? herb.doseCount : 0)),
    );
    const reason = doses > 0 && tooFewDoses(form, doses);
    if (reason) return `${reason}，不能只留${doses}剂`;
  }
  return undefined;
}

/** What the service says of a refund just before it is made. */
export interface RefundChecks {
  sheet: ChargeInvoiceDetailData;
  /** who may approve it */
  auditors: RefundAuditorItem[];
  /** what has to be returned or chosen first */
  rows: PreCheckItem[];
  isWholeOnly: boolean;
}

export async function readChecks({ detailData, selects, countInputItems }: State): Promise<RefundChecks> {
  const chargeForms = formsToRefund([...selects], countInputItems);
  const [{ rows = [] } = {}, auditors, sheet, config] = await Promise.all([
    ChargeAgent.checkChargeRefundPreCheck(detailData.id!, { chargeForms }),
    ChargeAgent.getChargeRefundAuditorList(),
    ChargeAgent.getChargeInvoiceDetail(detailData.id!),
    OnlinePropertyConfigProvider.instance.getChargeConfig(false).catchIgnore(),
  ]);
  return { sheet, auditors, rows, isWholeOnly: isOn(config?.openWholeSheetOperateEnable) };
}

/** Why the cashier has to choose anew, from the sheet as it is now. */
export function changeSince(state: State, { sheet, isWholeOnly }: RefundChecks): string | undefined {
  if (isWholeOnly && !state.isWhole) return "诊所现在只能整单退费，请重新选择";
  return isSettledAnew(state.detailData, sheet) ? "收费单刚刚有变化，请核对后重新选择" : undefined;
}

/**
 * Whether a colleague has taken or returned money since the sheet was read: he may have refunded the same. Or more was
 * ordered: then only all that was paid can be refunded.
 */
export function isSettledAnew(known: ChargeInvoiceDetailData, now: ChargeInvoiceDetailData): boolean {
  const [before, after] = [known.chargeSheetSummary, now.chargeSheetSummary];
  return (
    now.status !== known.status ||
    after?.receivedFee !== before?.receivedFee ||
    after?.refundedFee !== before?.refundedFee
  );
}

/** The chosen lines on which a nurse has gone on since, each with what is known of it now. */
function executedSince(chosen: Iterable<ChargeFormItem>, { chargeForms = [] }: ChargeInvoiceDetailData) {
  const known = new Map(chargeForms.flatMap(billedItems).map((item) => [item.id, item]));
  return [...chosen].flatMap((item): [ChargeFormItem, ChargeFormItem][] => {
    const now = known.get(item.id);
    return now && executedOf(now) > executedOf(item) ? [[item, now]] : [];
  });
}

/** Why the cashier has to look again at how much he refunds. */
export function executionHint(chosen: Iterable<ChargeFormItem>, sheet: ChargeInvoiceDetailData): string | undefined {
  const names = executedSince(chosen, sheet).map(([{ displayName }]) => displayName);
  return names.length > 0 ? `${names.join("、")}刚刚又有执行，请核对退费数量` : undefined;
}

/** A nurse may have gone on while the cashier chose. */
export function takeExecutions({ selects, countInputItems }: State, { sheet }: RefundChecks): void {
  for (const [item, { executedUnitCount, composeChildren }] of executedSince(selects, sheet)) {
    Object.assign(item, { executedUnitCount, composeChildren });
    const count = guessRefundUnitCount(item);
    countInputItems.set(item, count);
    if (count === 0) selects.delete(item);
  }
}

/** Why the service won't make the refund. The pharmacy may have begun since the dialog opened. */
export function obstacleIn(state: State, { sheet, rows }: RefundChecks): string | undefined {
  const step = takeRestrictions(state, sheet);
  if (rows.length > 0) return obstaclesText(rows);
  return step === undefined ? undefined : restrictionHint(step);
}

/** Answers the pharmacy's step that keeps one of the chosen lines from being refunded. */
function takeRestrictions(
  { detailData, selects }: State,
  { chargeForms = [] }: ChargeInvoiceDetailData,
): RefundRestrictionStatus | undefined {
  const steps = new Map(chargeForms.map(({ id, refundRestriction }) => [id, refundRestriction]));
  const chosen = detailData.chargeForms?.filter((form) => form.chargeFormItems?.some((item) => selects.has(item)));
  for (const form of detailData.chargeForms ?? []) Object.assign(form, { refundRestriction: steps.get(form.id) });
  return chosen?.find(({ refundRestriction }) => refundRestriction !== undefined)?.refundRestriction;
}

function obstaclesText(rows: readonly PreCheckItem[]): string {
  const namesOf = (isReturn: boolean) =>
    rows
      .filter(({ type }) => (type === PreCheckItemType.UNRETURNED) === isReturn)
      .map(({ name }) => name)
      .join("、");
  const [unreturned, unselected] = [namesOf(true), namesOf(false)];
  return [unreturned && `请先在药房完成退药：${unreturned}`, unselected && `医保结算的项目需要全部退费：${unselected}`]
    .filter(Boolean)
    .join("\n");
}
