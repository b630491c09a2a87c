/*
 * Takes payments for charge sheets, follows those that wait for an outside payer, and corrects pay
 * modes. The paying routes share one path: `paymentIn` checks the body, `requests` supplies the
 * sheet, `store.pay` books the money and `paidReply` describes the outcome. A payment that still
 * waits comes back with an id, which the client uses to ask for its status or to cancel it.
 */
import { ChargePayStatus, type PayMethod } from "../../../src/charge/data/charge-codes";
import { area, body, type Json, ok, requireMembers, type ServiceContext, ServiceError } from "../../http";
import { total } from "../../money";
import { type Paid, Payments } from "../../world/charge/charge-payments";
import {
  type ChargeSheet,
  heldMoney,
  needPay,
  openDebt,
  statusNames,
  statusOf,
} from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { type OutsidePayment, OutsidePayments } from "../../world/charge/outside-payments";
import { changePayModes } from "../../world/charge/pay-mode-changes";
import { isOffered, payModeNames } from "../../world/charge/pay-modes";
import { PharmacyOrders } from "../../world/pharmacy/pharmacy-orders";
import type { World } from "../../world/world";
import { permissionsOf } from "../people/data-permissions";
import { isRegistrationFee, requireCashier } from "./cashier-rights";
import { transactionRecord } from "./charge-records";
import { ChargeRequests } from "./charge-requests";

/** Money that is paid for charge sheets. */
export function payments(world: World) {
  const store = world.store(Payments);
  const charges = world.store(Charges);
  const outside = world.store(OutsidePayments);
  const requests = new ChargeRequests(world);

  // `store.pay` runs while the arguments are evaluated, so the amounts below are read from the
  // sheet after the payment. Without a waiting payment the reply says paid.
  const paidReply = (sheet: ChargeSheet, waiting: Paid) => {
    requireChance(waiting);
    // Pharmacy orders of this sheet that are still unpaid; their ids let the client go on to pay
    // them.
    const orders = world.store(PharmacyOrders).unpaidOf(sheet);
    // Net income is the money held less the open debt: 100 held with a debt of 30 gives 70.
    return {
      ...stateOf(sheet),
      patientOrderId: sheet.order?.id,
      needPay: needPay(sheet),
      receivedFee: heldMoney(sheet),
      netIncomeFee: total([heldMoney(sheet), -openDebt(sheet)]),
      isContainAirPharmacy: orders.length > 0 ? 1 : 0,
      isAirPharmacyCanPay: orders.length > 0 ? 1 : 0,
      airPharmacyOrderIds: orders.map(({ id }) => id),
      payStatus: waiting?.status ?? ChargePayStatus.paid,
      chargePayTransactionId: waiting?.id,
    };
  };
  // Serves first payments and later ones alike, since the sheet itself shows what is still due.
  const pay = async (c: ServiceContext) => {
    const payment = await paymentIn(c);
    const sheet = requests.sheetAtDesk(c, undefined, payment.chargeForms);
    return ok(c, paidReply(sheet, store.pay(sheet, payment, c.var.session.employee)));
  };

  return (
    area()
      .get("/charge/config/pay-modes", (c) => {
        // `Object.entries` lists integer keys in ascending order and as text. So `sort` follows
        // the numbers of the pay modes, and `payModeId` is text while `type` is a number.
        const rows = Object.entries(payModeNames).map(([mode, name], index) => {
          const type = Number(mode) as PayMethod;
          const isEnable = isOffered(c.var.session.clinic, type) ? 1 : 0;
          return { payModeId: mode, name, type, sort: index + 1, isEnable };
        });
        return ok(c, { rows });
      })
      .put("/charge/:id/paid", pay)
      .put("/charge/:id/repaid", pay)
      .put("/charge/:id/renewpaid", async (c) => {
        const payment = await paymentIn(c);
        const sheet = requests.sheetAtDesk(c, undefined, payment.chargeForms);
        // The new start has to be determined before paying, because `store.pay` takes it as an
        // option.
        const start = charges.chargedAnew(sheet);
        return ok(c, paidReply(sheet, store.pay(sheet, payment, c.var.session.employee, { start })));
      })
      .post("/charge/direct-paid", async (c) => {
        requireCashier(c);
        const payment = await paymentIn(c);
        const [sheet, { patient }] = requests.revisedSale(c, payment);
        // a sale that only existed on the device has no signature yet
        const dataSignature = payment.id ? payment.dataSignature : sheet.signature;
        // The patient and signature come after the spread, so they replace what the client sent in
        // those members.
        const sale = { ...payment, patientId: patient?.id, dataSignature };
        return ok(c, paidReply(sheet, store.pay(sheet, sale, c.var.session.employee)));
      })
      .get("/charge/:id/paid-pre-check", (c) => {
        const sheet = requests.sheet(c);
        // The obstacle is returned as a message instead of an error, so the client can show it
        // before it tries to pay.
        const message = store.obstacleOf(sheet, c.var.session.employee);
        return ok(c, { isCanPaid: message ? 0 : 1, message, needPay: needPay(sheet) });
      })

      // payments that wait for their payer
      .get("/charge/paystatus/:id", (c) => {
        // An outside payment can cover several sheets; the reply names the first.
        const { status: payStatus, message, sheetIds } = requests.outsidePayment(c);
        return ok(c, { payStatus, message, chargeSheetId: sheetIds[0] });
      })
      .get("/charge/combine-order/pay-status/:id", (c) => {
        const { status: payStatus, message } = requests.outsideRepayment(c);
        return ok(c, { payStatus, message });
      })
      .put("/charge/:id/absolute-cancel", async (c) => {
        const { id } = requests.sheetAtDesk(c);
        const { chargePayTransactionIds: ids } = await body(c);
        if (!Array.isArray(ids)) throw new ServiceError(400, "请选择要取消的支付");
        // All ids are looked up and matched with the sheet before the first cancellation, so one
        // wrong id leaves all the payments as they were.
        const cancelled: OutsidePayment[] = ids.map((one: string) => requests.outsidePayment(c, one));
        if (cancelled.some(({ sheetIds }) => !sheetIds.includes(id)))
          throw new ServiceError(400, "支付记录与收费单不符");
        for (const payment of cancelled) outside.cancel(payment);
        return ok(c, { id });
      })

      .put("/charge/:id/changepaymode", async (c) => {
        const sheet = requests.sheetAtDesk(c);
        const { member, employee } = c.var.session;
        const { cashier, registration } = permissionsOf(member);
        // For a registration fee the permission of either desk is enough; other sheets need the
        // cashier's.
        const desks = isRegistrationFee(sheet.forms) ? [cashier, registration] : [cashier];
        if (!desks.some(({ isCanSeeModifyPayMode }) => isCanSeeModifyPayMode))
          throw new ServiceError(403, "您没有修改支付方式的权限");
        // Must come before the change, so that a refusal here leaves the pay modes untouched.
        store.requireCurrent(sheet, undefined, employee);
        changePayModes(charges, sheet, await body(c), employee, world.now());
        return ok(c, {
          changePayModeRecords: sheet.payModeChanges.map((change) => ({ ...change, businessId: sheet.id })),
          chargeActions: sheet.actions,
          chargeTransactions: sheet.transactions.map((transaction) => transactionRecord(sheet, transaction)),
        });
      })
  );
}

/**
 * Leaves `chargeSheetId` and `payType` out of the result, so neither reaches `store.pay`. The pay
 * items are put back for the check, which then covers all three required members.
 */
async function paymentIn(c: ServiceContext): Promise<Json & { combinedPayItems: [] }> {
  const { chargeSheetId, payType, combinedPayItems, ...payment } = await body(c);
  requireMembers({ combinedPayItems, ...payment }, "combinedPayItems", "receivableFee", "chargeComment");
  return { ...payment, combinedPayItems };
}

/**
 * The action id is that of the latest action, or undefined for a sheet without actions.
 */
export const stateOf = (sheet: ChargeSheet) => {
  const status = statusOf(sheet);
  return { id: sheet.id, status, statusName: statusNames[status], chargeActionId: sheet.actions.at(-1)?.id };
};

/** Refuses to go on with a payment that has already failed. */
export function requireChance(waiting: Paid): void {
  // A payment that is absent or still waiting passes.
  if (waiting?.status === ChargePayStatus.failed) throw new ServiceError(400, waiting.message ?? "支付失败");
}
