/*
 * Checks all requested changes against the sheet's transactions before it applies any, so a
 * refused one leaves the whole sheet as it was. Then it overwrites the methods, describes them in
 * one text and commits that as a new entry in the sheet's history.
 */
import { isBoundPayMethod, type PayMethod } from "../../../src/charge/data/charge-codes";
import { found, type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import type { Employee } from "../people/people";
import { type ChargeSheet, leftOf, type Transaction } from "./charge-sheets";
import type { Charges } from "./charges";
import { isPayMode, payModeNames } from "./pay-modes";

/**
 * Corrects the payment methods that the cashier has recorded. Only methods that don't move money from an account can be
 * corrected.
 */
export function changePayModes(
  charges: Charges,
  sheet: ChargeSheet,
  { chargeTransactions = [], chargeComment: remark = "" }: Json,
  { id: createdBy, name: createdByName }: Employee,
  created: Date,
): void {
  const wishes = chargeTransactions.filter(({ changePayMode }: Json) => changePayMode);
  const changes = wishes.flatMap(({ id, changePayMode: payMode }: Json) => {
    const transaction = found(
      sheet.transactions.find((one) => one.id === id),
      "交易记录不存在",
    );
    // An unchanged method is dropped before the checks below, so it can't cause a refusal.
    if (payMode === transaction.payMode) return [];
    // Both the old and the new method must be unbound, since a change here moves no balance.
    const isFree = isPayMode(payMode) && !isBoundPayMethod(payMode) && !isBoundPayMethod(transaction.payMode);
    if (!isFree || transaction.outsideId || transaction.refundOf || leftOf(sheet, transaction) === 0) {
      throw new ServiceError(400, "该笔交易不能修改支付方式");
    }
    return { transaction, payMode: payMode as PayMethod };
  });
  // Also reached if every wish names the method already recorded.
  if (changes.length === 0) throw new ServiceError(400, "请选择新的支付方式");

  const texts = changes.map(({ transaction, payMode }: Change) => {
    // Must be built before the assignment below, which overwrites the old method. Cash of 50 that
    // becomes WeChat gives "现金50.00元改为微信".
    const before = `${payModeNames[transaction.payMode]}${transaction.amount.toFixed(2)}元`;
    // changed in place, because refunds refer to the payment
    transaction.payMode = payMode;
    return `${before}改为${payModeNames[payMode]}`;
  });
  const change = { id: newId(), updatePayModeInfo: texts.join("；"), remark, createdBy, createdByName, created };
  charges.commit(sheet, { payModeChanges: [...sheet.payModeChanges, change] });
}

interface Change {
  transaction: Transaction;
  payMode: PayMethod;
}
