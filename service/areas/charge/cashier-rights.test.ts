/*
 * Checks who may move money for a charge sheet, with calls made as different employees. Each test
 * starts its own service in memory and picks sheets from the example records by their state rather
 * than by a fixed id. These sheets are the store's own objects, so a test can read their new
 * status after a call.
 */
import { expect, test } from "vitest";
import { ChargeSourceFormType, ChargeStatus, PayMethod } from "../../../src/charge/data/charge-codes";
import { createService } from "../../app";
import { signIn } from "../../testing";
import { type ChargeSheet, linesOf, needPay, openDebt, statusOf } from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { exampleClinics } from "../../world/people/example-people";
import { isRegistrationFee } from "./cashier-rights";

/**
 * The message is compared too, so that a 403 for some other reason doesn't pass.
 */
const refused = { status: 403, error: { message: "您没有收费的权限" } };

function clinic() {
  const service = createService({ log: () => undefined });
  const sheets = service.world.store(Charges).list(exampleClinics.riverside.clinicId, {});
  const open = sheets.filter((sheet) => !sheet.isClosed && needPay(sheet) > 0);
  return { service, sheets, open };
}
/**
 * Amount and signature are read from the sheet at the time of the call, so a payload has to be
 * made anew once the sheet has changed.
 */
const inCash = (sheet: ChargeSheet, amount = needPay(sheet)) => ({
  combinedPayItems: [{ payMode: PayMethod.payCash, amount }],
  receivableFee: amount,
  chargeComment: "",
  dataSignature: sheet.signature,
});

test("who isn't a cashier moves no money for a bill, nor the clinic's own", async () => {
  const { service, sheets, open } = clinic();
  // Must hold more than a registration fee, since the nurse may take that.
  const bill = open.find(({ forms }) => !isRegistrationFee(forms))!;
  const owed = sheets.find((sheet) => openDebt(sheet) > 0)!;
  // she works at the front desk
  const nurse = signIn(service, "nurse");
  const steps = [
    "paid",
    "repaid",
    "renewpaid",
    "refund",
    "paidback",
    "absolute-cancel",
    "any/abnormal-refund",
    "close",
  ];
  // Some calls name the id "any" or send an empty body: the refusal for missing rights must come
  // before their content is judged.
  const calls = [
    ...steps.map((step) => () => nurse.put(`charge/${bill.id}/${step}`, inCash(bill))),
    () => nurse.put(`charge/${bill.id}`, {}),
    () => nurse.post("charge/direct-paid", inCash(bill)),
    () => nurse.put(`charge/owe/${owed.id}/paid`, { oweSheetItems: [{ id: owed.id }], payItem: {}, chargeComment: "" }),
    () => nurse.post("charge/air-pharmacy/pay-orders", {}),
    () => nurse.put("wallet/pay-order/any/pay", {}),
    () => nurse.post("wallet/recharge-order", {}),
  ];
  for (const call of calls) await expect(call()).rejects.toMatchObject(refused);
});

test("the front desk takes and returns a registration fee, with nothing else on its sheet", async () => {
  const { service, open } = clinic();
  const fee = open.find(({ forms }) => isRegistrationFee(forms))!;
  // Kept before paying, since the refund needs the full amount and `needPay` no longer gives it
  // once the fee is paid.
  const amount = needPay(fee);
  const nurse = signIn(service, "nurse");
  const path = `charge/${fee.id}/paid`;
  await expect(signIn(service, "pharmacist").put(path, inCash(fee))).rejects.toMatchObject(refused);
  // One form of goods beside the registration is enough to make the sheet a matter for cashiers,
  // even though the nurse may take the fee alone.
  const chargeForms = [...fee.forms, { sourceFormType: ChargeSourceFormType.goods }];
  await expect(nurse.put(path, { ...inCash(fee), chargeForms })).rejects.toMatchObject(refused);

  await nurse.put(path, inCash(fee));
  await nurse.put(`charge/${fee.id}/refund`, {
    ...inCash(fee, amount),
    chargeForms: [{ chargeFormItems: linesOf(fee) }],
  });
  expect(statusOf(fee)).toBe(ChargeStatus.refunded);
});

test("a bill is sent to its patient by those who order or charge, and by nobody else", async () => {
  const { service, open } = clinic();
  const path = `charge/${open.find(({ patient }) => patient?.mobile)!.id}/push-order`;
  await expect(signIn(service, "pharmacist").put(path, {})).rejects.toMatchObject({ status: 403 });
  for (const person of ["doctor", "nurse", "cashier"] as const) await signIn(service, person).put(path, {});
});

test("a cashier sees what the herbs of a sale cost while she writes them", async () => {
  const { service } = clinic();
  const herbs = {
    prescriptionFormItems: [{ goodsId: "chain-qinghe-astragalus", unitCount: 15, unit: "g" }],
    doseCount: 3,
  };
  const sheet = { clinicId: exampleClinics.riverside.clinicId, prescriptionChineseForms: [herbs] };
  const priced = await signIn(service, "cashier").post("outpatients/calculate/sheet", sheet);
  // 15 g in each of 3 doses make 45 g; a total of 5.4 means 0.12 per gram.
  expect(priced).toMatchObject({ prescriptionChineseForms: [{ totalPrice: 5.4 }] });
});
