/*
 * Checks through the service's API who may change prices, first on doctors' consultation sheets
 * and then at the cashier desk. Each test gets a new service, signs people in and changes the
 * clinic's properties with `set`, often after a price was agreed on, to see what still holds.
 * `visit` builds the sheet that the doctors send, and `priceOf` reads what it costs. Expected
 * messages tell a switch that is off from an employee who isn't listed.
 */
import { beforeEach, expect, test } from "vitest";
import { BargainingBusinessKey, MatchType, PayMethod } from "../../../src/charge/data/charge-codes";
import { createService } from "../../app";
import type { Json } from "../../http";
import { total } from "../../money";
import { signIn } from "../../testing";
import { Properties } from "../clinic/properties";
import { goodsId } from "../goods/example-goods";
import { exampleClinics, examplePeople } from "../people/example-people";

let service: ReturnType<typeof createService>;
beforeEach(() => {
  // Properties written by one test would otherwise change the rules for the next.
  service = createService({ log: () => undefined });
});

const set = (key: string, value: unknown) =>
  service.world.store(Properties).write("clinic", exampleClinics.riverside.clinicId, key, value);

/** A consultation sheet with one box for 18.6 yuan. */
const visit = ({ sheet, form, line }: Json = {}) => ({
  clinicId: exampleClinics.riverside.clinicId,
  patient: { name: "周小白" },
  prescriptionWesternForms: [
    { ...form, prescriptionFormItems: [{ goodsId: goodsId("ibuprofen"), unit: "盒", unitCount: 1, ...line }] },
  ],
  ...sheet,
});

/**
 * A price for the whole sheet can end up in the adjustment instead of the form, so both are added.
 */
const priceOf = ({ prescriptionWesternForms: [form], adjustmentFee }: Json) => total([form.totalPrice, adjustmentFee]);

// Prices for a sheet or a form need one switch, those for a line the other. The last row has no
// goods id, so the catalogue has no price for it and the doctor's own 10 counts as bargained.
test.each([
  ["doctorBargainSwitch", { sheet: { expectedTotalPrice: 10 } }],
  ["doctorBargainSwitch", { form: { expectedTotalPrice: 10 } }],
  ["doctorSingleBargainSwitch", { line: { isUnitPriceChanged: 1, expectedUnitPrice: 10 } }],
  ["doctorSingleBargainSwitch", { line: { goodsId: undefined, name: "自制药膏", unitPrice: 10 } }],
])("a doctor needs %s for %j, and what was agreed on stays without it", async (name, wishes) => {
  const doctor = signIn(service, "doctor");
  const agreed = await doctor.post("outpatients", visit(wishes));
  set(`chargeConfig.${name}`, 0);
  await expect(doctor.post("outpatients", visit(wishes))).rejects.toThrow("未开启议价");
  // The same prices as before aren't a new wish, so they pass with the switch off.
  expect(priceOf(await doctor.put(`outpatients/${agreed.id}`, agreed))).toBe(10);
  // This sheet carries no wishes, which removes the agreed price and brings back 18.6. From then
  // on the 10 is a new wish, so both requests below are refused.
  expect(priceOf(await doctor.put(`outpatients/${agreed.id}/adjustment-price`, visit()))).toBe(18.6);
  await expect(doctor.put(`outpatients/${agreed.id}/adjustment-price`, agreed)).rejects.toThrow("未开启议价");
  await expect(doctor.put(`outpatients/${agreed.id}`, agreed)).rejects.toThrow("未开启议价");
});

test("a doctor who may bargain at the cashier desk may not do so on consultation sheets", async () => {
  const bargain = () => signIn(service, "doctor").post("outpatients", visit({ sheet: { expectedTotalPrice: 10 } }));
  const productTypeMatches = [{ type: MatchType.EMPLOYEE, typeRefId: examplePeople.doctor.id }];
  // From here on, just listed employees and managers may bargain. The first list is the cashier
  // desk's, which the check for consultation sheets doesn't look at.
  set("chargeConfig.doctorAssignEmployeeBargain", 1);
  set("bargainingRules", [{ businessKey: BargainingBusinessKey.adjustEmployeeMatch, productTypeMatches }]);
  await expect(bargain()).rejects.toThrow("没有议价权限");
  set("bargainingRules", [{ businessKey: BargainingBusinessKey.outpatientAdjustEmployeeMatch, productTypeMatches }]);
  expect(priceOf(await bargain())).toBe(10);
});

test("where doctors may not set the registration fee it stays as it is, but for a manager", async () => {
  const doctor = signIn(service, "doctor");
  const agreed = await doctor.post("outpatients", visit({ sheet: { registrationFee: 5 } }));
  set("chargeConfig.doctorRegisteredBargainSwitch", 0);
  const address = `outpatients/${agreed.id}`;
  // A missing fee counts as 0, so leaving it out is a change from 5 as well.
  for (const registrationFee of [0, 8, undefined])
    await expect(doctor.put(address, { ...agreed, registrationFee })).rejects.toThrow("没有修改挂号费的权限");
  expect((await doctor.put(address, agreed)).registrationFee).toBe(5);
  expect((await signIn(service, "manager").put(address, { ...agreed, registrationFee: 0 })).registrationFee).toBe(0);
});

test("a cashier who may not bargain charges the doctor's price for a form, and no other", async () => {
  const { chargeSheetId } = await signIn(service, "doctor").post(
    "outpatients",
    visit({ form: { expectedTotalPrice: 10 } }),
  );
  // Switched off only after the doctor's price of 10 is on the charge sheet.
  set("chargeConfig.singleBargainSwitch", 0);
  const desk = signIn(service, "cashier");
  const { chargeForms, dataSignature } = await desk.get(`charge/${chargeSheetId}`);
  const pay = (amount: number) =>
    desk.put(`charge/${chargeSheetId}/paid`, {
      chargeForms: [{ ...chargeForms[0], expectedTotalPrice: amount }],
      combinedPayItems: [{ payMode: PayMethod.payCash, amount }],
      receivableFee: amount,
      chargeComment: "",
      dataSignature,
    });
  // The refused payment must leave the sheet as it was, because the next one sends the same
  // `dataSignature`.
  await expect(pay(1)).rejects.toThrow("未开启议价");
  expect((await pay(10)).needPay).toBe(0);
});

test("a cashier who may not bargain can't put a price on what the catalogue doesn't know", async () => {
  set("chargeConfig.singleBargainSwitch", 0);
  const sell = (line: Json, amount: number) =>
    signIn(service, "cashier").post("charge/direct-paid", {
      chargeForms: [{ chargeFormItems: [{ name: "布洛芬缓释胶囊", unit: "盒", unitCount: 1, ...line }] }],
      combinedPayItems: [{ payMode: PayMethod.payCash, amount }],
      receivableFee: amount,
      chargeComment: "",
    });
  // Without an id or with an unknown one, the price can come from the client alone, so it counts
  // as bargained.
  for (const productId of [undefined, "unknown"])
    await expect(sell({ productId, unitPrice: 1 }, 1)).rejects.toThrow("未开启议价");
  // With no price at all there is nothing to bargain, and the line costs 0.
  expect((await sell({}, 0)).needPay).toBe(0);
  // For goods in the catalogue the client's price of 1 has no effect: 18.6 is due and pays the
  // sheet in full.
  expect((await sell({ productId: goodsId("ibuprofen"), unitPrice: 1 }, 18.6)).needPay).toBe(0);
});
