/*
 * Gives money back on charge sheets: refunds of charged items, repayment of amounts still owed,
 * and the return of stranded payments. The first two note the money held, let `store` change the
 * sheet and report the difference through `reply`. Stranded payments lie apart from that money in
 * a list on the sheet, and returning one removes it from the list.
 */
import { ChargePayStatus } from "../../../src/charge/data/charge-codes";
import { area, body, found, ok, requireMembers } from "../../http";
import { total } from "../../money";
import { Payments } from "../../world/charge/charge-payments";
import { type ChargeSheet, heldMoney, owedRefund, paidBack } from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { payModeNames } from "../../world/charge/pay-modes";
import { refundObstacles } from "../../world/charge/refund-checks";
import { refundApprovers } from "../../world/charge/refund-consent";
import { requireWholeRefund } from "../../world/charge/whole-refunds";
import type { World } from "../../world/world";
import { ChargeRecords } from "./charge-records";
import { ChargeRequests } from "./charge-requests";
import { stateOf } from "./payments";

/** Refunds. */
export function refunds(world: World) {
  const store = world.store(Payments);
  const charges = world.store(Charges);
  const records = new ChargeRecords(world);
  const requests = new ChargeRequests(world);

  // `heldBefore` must be taken before the sheet changes. With 100 held before and 60 after, the
  // refund is 40.
  const reply = (sheet: ChargeSheet, heldBefore: number) => ({
    ...stateOf(sheet),
    refundFee: total([heldBefore, -heldMoney(sheet)]),
    refundedFee: paidBack(sheet),
    owedRefundFee: owedRefund(sheet),
    totalOwedRefundFee: owedRefund(sheet),
    payStatus: ChargePayStatus.paid,
    paymentSummaryInfos: records.paymentSummaries(sheet),
  });

  return (
    area()
      .get("/charge/config/refund-check-employees", (c) => {
        // Copies five members by name, so that other details of the employee stay out of the
        // reply.
        const rows = refundApprovers(world, c.var.session.clinic).map(({ employee }) => {
          const { id, name, namePy, namePyFirst, mobile } = employee;
          return { id, name, namePy, namePyFirst, mobile };
        });
        return ok(c, { rows });
      })
      .get("/charge/:id/refund-detail", (c) => {
        // The member has to be present in the query, but its value has no influence here.
        requireMembers(c.req.query(), "dispensingQueryCheck");
        const sheet = requests.sheet(c);
        return ok(c, { ...records.sheet(sheet), paymentSummaryInfos: records.paymentSummaries(sheet) });
      })
      .post("/charge/:id/refund/pre-check", async (c) => {
        const sheet = requests.sheetAtDesk(c);
        const { chargeForms = [] } = await body(c);
        // Obstacles are returned as rows, so the client can show them all before the refund is
        // tried.
        return ok(c, { rows: refundObstacles(world, sheet, chargeForms) });
      })
      .put("/charge/:id/refund", async (c) => {
        const sheet = requests.sheetAtDesk(c);
        const sent = await body(c);
        requireMembers(sent, "combinedPayItems");
        const { chargeForms = [], combinedPayItems, ...refund } = sent;
        // Runs before the store is touched, so a refusal leaves the sheet as it was.
        requireWholeRefund(world, sheet, chargeForms);
        // `store.refund` changes this same sheet object, so reading the amount afterwards would
        // make the reported refund zero.
        const before = heldMoney(sheet);
        store.refund(sheet, { chargeForms, combinedPayItems, ...refund }, c.var.session.employee);
        return ok(c, reply(sheet, before));
      })
      .put("/charge/:id/paidback", async (c) => {
        const sheet = requests.sheetAtDesk(c);
        const sent = await body(c);
        requireMembers(sent, "combinedPayItems", "chargeComment");
        const { combinedPayItems, ...members } = sent;
        // As with a refund, this has to be read before the store changes the sheet. No charge
        // forms are involved, because this settles money and not items.
        const before = heldMoney(sheet);
        store.payBack(sheet, combinedPayItems, members, c.var.session.employee);
        return ok(c, reply(sheet, before));
      })

      // payments that went wrong
      .get("/charge/:id/list-abnormal-transactions", (c) => {
        const { id: chargeSheetId, strandedPayments } = requests.sheet(c);
        // The stranded payment's id also serves as its transaction id, and its creation time as
        // the time of payment.
        const rows = strandedPayments.map(({ id, payMode, paySubMode, amount, created }) => ({
          id,
          chargeSheetId,
          chargePayTransactionId: id,
          payMode,
          paySubMode,
          payModeDisplayName: payModeNames[payMode],
          amount,
          paidTime: created,
          status: 0,
          type: aPayment,
        }));
        return ok(c, { records: rows });
      })
      .get("/charge/charge-pay-transaction/list-error-pay-transactions-by-charge-sheet-id/:id", (c) => {
        const { strandedPayments } = requests.sheet(c);
        const rows = strandedPayments.map(({ id, payMode, paySubMode }) => {
          // The same stranded payments in the shorter form of this route; the id is again repeated
          // as the transaction id.
          return { id, payMode, paySubMode, payTransactionId: id, payType: aPayment };
        });
        return ok(c, { rows });
      })
      .put("/charge/:id/:paymentId/abnormal-refund", (c) => {
        const sheet = requests.sheetAtDesk(c);
        // A returned payment is no longer in the list, so a repeated request ends here and can't
        // record the refund twice.
        const stranded = found(
          sheet.strandedPayments.find(({ id }) => id === c.req.param("paymentId")),
          "该笔款项已退回",
        );
        // Builds a new list and leaves the sheet's own one alone; the change takes effect through
        // `commit`.
        const strandedPayments = sheet.strandedPayments.filter((payment) => payment !== stranded);
        const { name: createdByName } = c.var.session.employee;
        // The shortened list and the action that explains it go into one commit, so the history
        // shows the amount and who returned it.
        charges.commit(
          sheet,
          { strandedPayments },
          { name: "异常退款", amount: stranded.amount, comment: "", createdByName },
        );
        return ok(c, { id: stranded.id });
      })
  );
}

/** Refunds never fail in this service, so every abnormal transaction is a payment. */
const aPayment = 1;
