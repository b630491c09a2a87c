/*
 * Takes payments for charge sheets and gives money back, by refund or by paying back. Each handler
 * finds the sheet in the session's clinic, lets the Payments store change it in the name of the
 * signed-in employee, and then builds the reply from the changed sheet. The two kinds of reply
 * share stateOf for the sheet's status and latest action.
 */
import { ChargePayStatus } from "../../src/charge/data/charge-codes";
import { area, body, found, ok, type ServiceContext } from "../http";
import { total } from "../money";
import { type Paid, Payments } from "../world/charge-payments";
import {
  type ChargeSheet,
  heldMoney,
  needPay,
  openDebt,
  owedRefund,
  statusNames,
  statusOf,
} from "../world/charge-sheets";
import { Charges } from "../world/charges";
import type { World } from "../world/world";

/** Money that is paid for charge sheets and goes back. */
export function payments(world: World) {
  const store = world.store(Payments);

  // Looks up by clinic, so the sheet of another clinic is answered as not existing.
  const sheetOf = (c: ServiceContext) =>
    found(world.store(Charges).find(c.var.session.clinic.clinicId, c.req.param("id")), "收费单不存在");
  const pay = async (c: ServiceContext) => {
    const sheet = sheetOf(c);
    // Taking chargeSheetId and payType out here keeps them from store.pay; the sheet is chosen by
    // the path alone.
    const { chargeSheetId, payType, combinedPayItems, ...payment } = await body(c);
    return ok(c, paidReply(sheet, store.pay(sheet, { combinedPayItems, ...payment }, c.var.session.employee)));
  };

  return area()
    .put("/charge/:id/paid", pay)
    .put("/charge/:id/repaid", pay)
    .put("/charge/:id/refund", async (c) => {
      const sheet = sheetOf(c);
      // The defaults replace lists that are missing, but not lists sent as null.
      const { chargeForms = [], combinedPayItems = [], ...refund } = await body(c);
      // Must be read before the refund, since the reply tells the refunded money as the
      // difference.
      const before = heldMoney(sheet);
      store.refund(sheet, { chargeForms, combinedPayItems, ...refund }, c.var.session.employee);
      return ok(c, refundReply(sheet, before));
    })
    .put("/charge/:id/paidback", async (c) => {
      const sheet = sheetOf(c);
      const { combinedPayItems, chargeComment } = await body(c);
      const before = heldMoney(sheet);
      store.payBack(sheet, combinedPayItems, chargeComment, c.var.session.employee);
      return ok(c, refundReply(sheet, before));
    });
}

const stateOf = (sheet: ChargeSheet) => {
  const status = statusOf(sheet);
  return { id: sheet.id, status, statusName: statusNames[status], chargeActionId: sheet.actions.at(-1)?.id };
};

function paidReply(sheet: ChargeSheet, waiting: Paid) {
  // Without a waiting payment the reply says paid and has no transaction id. With 80 held and an
  // open debt of 20, netIncomeFee is 60.
  return {
    ...stateOf(sheet),
    patientOrderId: sheet.order?.id,
    dataSignature: sheet.signature,
    needPay: needPay(sheet),
    receivedFee: heldMoney(sheet),
    netIncomeFee: total([heldMoney(sheet), -openDebt(sheet)]),
    payStatus: waiting?.status ?? ChargePayStatus.paid,
    chargePayTransactionId: waiting?.id,
  };
}

function refundReply(sheet: ChargeSheet, heldBefore: number) {
  // refundFee covers this call alone: 100 held before and 70 after give 30. refundedFee covers the
  // sheet's refunds so far, with the sign turned: amounts of -20 and -30 give 50.
  const refunds = sheet.transactions.filter(({ refundOf }) => refundOf);
  return {
    ...stateOf(sheet),
    refundFee: total([heldBefore, -heldMoney(sheet)]),
    refundedFee: -total(refunds.map(({ amount }) => amount)),
    owedRefundFee: owedRefund(sheet),
    totalOwedRefundFee: owedRefund(sheet),
    payStatus: ChargePayStatus.paid,
  };
}
