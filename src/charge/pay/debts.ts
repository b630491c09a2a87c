import { add } from "@/data/goods/quantities";
import type { ChargeOweSheets } from "../data/arrears-records";

export const sumOfDebts = (debts: readonly ChargeOweSheets[]): number => add(...debts.map(({ needPay }) => needPay));

/**
 * Whether the sheets used discounts of different kinds of member cards. Each sheet can only be paid with its own kind.
 */
export const hasMixedMembers = (debts: readonly ChargeOweSheets[]): boolean =>
  new Set(debts.map(({ memberInfo }) => memberInfo?.memberType?.id)).size > 1;

export const mixedMembersHint = "欠费单享受了不同会员卡折扣，请组合相同会员卡的欠费单还款";
