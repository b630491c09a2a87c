/*
 * Lists what patients still owe and takes money for it, for one sheet or several at once. Both
 * ways of paying go through one function, which finds the sheets, has the debt store book the
 * payment, and hands back the sheets together with a payment that may still be waiting. The
 * replies are computed from the sheets after that step.
 */
import { ChargePayStatus } from "../../../src/charge/data/charge-codes";
import { area, body, found, type Json, ok, requireMembers, type ServiceContext } from "../../http";
import { total } from "../../money";
import type { Paid } from "../../world/charge/charge-payments";
import { type ChargeSheet, heldMoney, openDebt, paidBack } from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { Debts } from "../../world/charge/debts";
import { Patients } from "../../world/patients/patients";
import type { World } from "../../world/world";
import { memberRecord } from "../patients/patient-records";
import { ChargeRequests } from "./charge-requests";
import { requireChance, stateOf } from "./payments";

/** Patients' debts. A debt has the id of its charge sheet. */
export function arrears(world: World) {
  const store = world.store(Debts);
  const charges = world.store(Charges);
  const requests = new ChargeRequests(world);

  // The patient is looked up in the whole chain, the debts by the clinic that asks.
  const debtsOf = (c: ServiceContext) => {
    const { clinic } = c.var.session;
    return store.of(clinic, found(world.store(Patients).find(clinic.chainId, c.req.param("patientId")), "患者不存在"));
  };
  // With 100 held by the sheet and 30 of it still owed, `totalPrice` is 100, `receivedPrice` 70
  // and `needPay` 30. Member details are added only if the buyer has a membership.
  const record = (sheet: ChargeSheet) => {
    const { member } = charges.buyerOf(sheet);
    const { id, clinic, patient, created } = sheet;
    return {
      id,
      chargeSheetId: id,
      chainId: clinic.chainId,
      clinicId: clinic.clinicId,
      patientId: patient?.id,
      created,
      status: 0,
      isOldRecord: 0,
      totalPrice: heldMoney(sheet),
      receivedPrice: total([heldMoney(sheet), -openDebt(sheet)]),
      refundedPrice: paidBack(sheet),
      needPay: openDebt(sheet),
      ...(member?.membership && { memberId: member.id, memberInfo: memberRecord(member) }),
    };
  };
  const repay = async (c: ServiceContext): Promise<[ChargeSheet[], Paid]> => {
    const sent = await body(c);
    requireMembers(sent, "oweSheetItems", "payItem", "chargeComment");
    const { oweSheetItems, payItem, chargeComment: comment } = sent;
    // Each entry becomes a pair of sheet and amount, where a missing or unreadable amount counts
    // as 0. The sheets are all found before the store books anything, so an entry that throws here
    // stops the whole payment.
    const debts = oweSheetItems.map(({ id, needPay }: Json) => [requests.sheetAtDesk(c, id), Number(needPay) || 0]);
    const waiting = store.repay({ debts, item: payItem, comment }, c.var.session.employee);
    requireChance(waiting);
    return [debts.map(([sheet]: [ChargeSheet]) => sheet), waiting];
  };

  return area()
    .get("/charge/owe/patient/:patientId", (c) => ok(c, { rows: debtsOf(c).map(record) }))
    .post("/charge/patient/:patientId/owing-count", async (c) => {
      const sent = await body(c);
      requireMembers(sent, "excludeChargeSheetIds");
      const { excludeChargeSheetIds } = sent;
      // Of three debts with one excluded, the count is 2.
      return ok(c, { owingCount: debtsOf(c).filter(({ id }) => !excludeChargeSheetIds.includes(id)).length });
    })
    .put("/charge/owe/:id/paid", async (c) => {
      const [[sheet], waiting] = await repay(c);
      // `chargeActionId` is taken out to keep it from the reply. `paymentState` is spread last, so
      // that its `payStatus` wins over one from the sheet's state.
      const { chargeActionId, ...state } = stateOf(sheet!);
      return ok(c, {
        ...state,
        needPay: openDebt(sheet!),
        receivedFee: total([heldMoney(sheet!), -openDebt(sheet!)]),
        ...paymentState(waiting),
      });
    })
    .post("/charge/owe/combine-paid", async (c) => {
      const [sheets, waiting] = await repay(c);
      return ok(c, { items: sheets.map(record), ...paymentState(waiting) });
    });
}

/**
 * Without a waiting payment the status is paid and the order id is undefined, which JSON leaves
 * out.
 */
const paymentState = (waiting: Paid) => ({
  payStatus: waiting?.status ?? ChargePayStatus.paid,
  combineOrderPayTransactionId: waiting?.orderPaymentId,
});
