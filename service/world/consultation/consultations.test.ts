/*
 * Runs the consultation store against a whole world with the example patients, so that sheets,
 * bills and payments work together as they do outside of tests. Most tests pick a visit from a
 * doctor's queue, send a changed sheet through `finish`, and then read the stored sheet or the
 * latest bill of the same order. World and store are built anew before each test, so no test sees
 * the changes of another.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { ChargeFormItemStatus, ChargeSourceFormType, PayMethod } from "../../../src/charge/data/charge-codes";
import { PharmacyType } from "../../../src/data/goods/goods-types";
import { DeliveryPayType } from "../../../src/data/patient/patient-codes";
import type { Json } from "../../http";
import { total } from "../../money";
import { Payments } from "../charge/charge-payments";
import { linesOf, needPay } from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { goodsId } from "../goods/example-goods";
import { examplePeople, type PersonKey } from "../people/example-people";
import { People } from "../people/people";
import { World } from "../world";
import { orderedForms } from "./consultation-forms";
import { type Consultation, Consultations } from "./consultations";

let store: Consultations;
let world: World;
beforeEach(() => {
  // away from midnight, when yesterday's patients would still wait
  const now = new Date(2026, 2, 10, 15).getTime();
  // The clock stands still at 15:00 on 10 March 2026, which decides what counts as today in the
  // queues.
  world = new World({ now: () => now, log: () => {}, sendSms: () => {} });
  store = world.store(Consultations);
});

const member = (person: PersonKey) => world.store(People).member(examplePeople[person].id, "clinic-riverside")!;
const names = (consultations: Consultation[]) => consultations.map(({ order }) => order!.patient.name);
/**
 * The change is made to a copy, as a client would do it. If the store refuses the sheet, the
 * stored one is still untouched.
 */
const resend = (consultation: Consultation, change: (sheet: Json) => void) => {
  const sheet = structuredClone(consultation.sheet);
  change(sheet);
  store.finish(consultation, { patient: consultation.order!.patient, doctor: consultation.doctor!, sheet });
};

test("a doctor sees his own queue, the manager everybody's; other days and names are found on request", () => {
  const atDesk = ({ sheet }: Consultation) => !sheet.isOnline;
  expect(names(store.queueOf(member("doctor")).filter(atDesk))).toEqual([
    "李婉清",
    "张伟",
    "徐静怡",
    "王小满",
    "何美玲",
    "孙国强",
    "陈一诺",
    "单雨欣",
    "吴桂芳",
  ]);
  expect(names(store.queueOf(member("travellingDoctor")))).toEqual(["张伟"]);
  // The manager's queue contains the doctor's nine sheets and one more, for which another doctor
  // was chosen.
  expect(store.queueOf(member("manager")).filter(atDesk)).toHaveLength(10);
  expect(names(store.queueOf(member("doctor"), "", "2026-03-07", "2026-03-07"))).toEqual(["吴桂芳"]);
  // A keyword without days searches all days. "wgf" are the pinyin initials of 吴桂芳, while an order
  // number must match as a whole and so finds just this one sheet.
  const [elder] = store.queueOf(member("doctor"), "wgf");
  expect(store.queueOf(member("doctor"), elder!.order!.no)).toEqual([elder]);
});

test("what was charged stays as it is; the rest of the sheet can change", () => {
  const consultation = store.queueOf(member("doctor"), "孙国强")[0]!;
  // These are functions because each accepted sheet replaces the stored object. Lines kept from
  // before would be outdated after `resend`.
  const lines = () => orderedForms(consultation.sheet)[0]!.lines;
  const form = () => orderedForms(consultation.sheet)[0]!.form;
  const { unitCount, totalPrice } = lines()[0]!;
  const { charged: chargeStatus } = ChargeFormItemStatus;
  store.setCharge(consultation, "charge-1", new Map([lines()[0]!, form()].map(({ id }) => [id, { chargeStatus }])));

  resend(consultation, (sheet) => {
    const [paid, open] = sheet.prescriptionWesternForms[0].prescriptionFormItems;
    // The client claims that the paid line is unpaid and free. The stored line is written over it,
    // and as pricing skips charged lines, the bargained unit price has no effect.
    Object.assign(paid, { chargeStatus: 0, totalPrice: 0, isUnitPriceChanged: 1, expectedUnitPrice: 0 });
    open.unitCount = 1;
  });
  expect(lines()).toMatchObject([{ unitCount, totalPrice, chargeStatus }, { totalPrice: 9.6 }, {}]);
  expect(form()).toMatchObject({ chargeStatus });

  // Removing the line and removing its whole form end in the same error. It is thrown before the
  // sheet is replaced, so all three lines are still there afterwards.
  const refused = "苯磺酸氨氯地平片已收费，不能修改";
  expect(() =>
    resend(consultation, ({ prescriptionWesternForms: [form] }) => form.prescriptionFormItems.shift()),
  ).toThrow(refused);
  expect(() => resend(consultation, (sheet) => sheet.prescriptionWesternForms.pop())).toThrow(refused);
  expect(lines()).toHaveLength(3);
});

test("what the doctor agrees on with the patient holds for the processing of the herbs, too", () => {
  const consultation = store.queueOf(member("doctor"), "徐静怡")[0]!;
  const bill = () => world.store(Charges).ofOrder(consultation.order!).at(-1)!;
  const herbs = (form: Json) => ({
    registrationFee: 0,
    prescriptionChineseForms: [
      {
        doseCount: 14,
        usageType: 1,
        usageSubType: 1,
        processBagUnitCount: 3,
        ...form,
        prescriptionFormItems: [{ goodsId: goodsId("astragalus"), unit: "g", unitCount: 30 }],
      },
    ],
  });
  resend(consultation, (sheet) => Object.assign(sheet, herbs({})));
  // 14 doses of 30 g are 420 g. Without the 42 for processing, 50.4 of the 92.4 remain for the
  // herbs, or 0.12 per gram.
  expect(consultation.sheet.prescriptionChineseForms).toMatchObject([{ processPrice: 42, totalPrice: 92.4 }]);
  resend(consultation, (sheet) => Object.assign(sheet, herbs({ expectedTotalPrice: 60 })));
  expect(needPay(bill())).toBe(60);
  // The new form comes without the 60 agreed on before, so its regular price is 92.4 again. The 50
  // is now set for the whole sheet, which makes an adjustment of -42.4.
  resend(consultation, (sheet) => Object.assign(sheet, herbs({}), { expectedTotalPrice: 50 }));
  expect(needPay(bill())).toBe(50);

  // the doctor goes on seeing one price for herbs and processing
  const request = { combinedPayItems: [{ payMode: PayMethod.payCash, amount: 50 }], dataSignature: bill().signature };
  world.store(Payments).pay(bill(), request, member("cashier").employee);
  const [{ receivedPrice, medicinePriceInfo }] = consultation.sheet.prescriptionChineseForms;
  expect(receivedPrice).toBe(50);
  // The form's own `receivedPrice` includes the processing, but `medicinePriceInfo` leaves it out,
  // so its part of the 50 must be smaller.
  expect(medicinePriceInfo.receivedPrice).toBeLessThan(50);
});

test.each([
  ["the clinic", { pharmacyType: PharmacyType.normal, usageType: 1, usageSubType: 1, processBagUnitCount: 3 }],
  ["an outside pharmacy", { pharmacyType: PharmacyType.air, vendorId: "pharmacy-yunling" }],
  ["a pharmacy that decocts", { pharmacyType: PharmacyType.virtual, vendorId: "pharmacy-city" }],
])("the doctor sees what the bill will ask for herbs from %s", (_, pharmacy) => {
  const consultation = store.queueOf(member("doctor"), "徐静怡")[0]!;
  const deliveryInfo = { addressProvinceId: "110000", deliveryPayType: DeliveryPayType.cashNow };
  const prescriptionFormItems = [{ goodsId: goodsId("astragalus"), unit: "g", unitCount: 30 }];
  const herbs = { ...pharmacy, deliveryInfo, doseCount: 7, prescriptionFormItems };
  resend(consultation, (sheet) => Object.assign(sheet, { registrationFee: 0, prescriptionChineseForms: [herbs] }));
  // In the clinic, 7 doses of 30 g cost 25.2 at 0.12 per gram, so a total above 40 shows that more
  // than the herbs was priced.
  expect(consultation.sheet.totalPrice).toBeGreaterThan(40);
  const bill = world.store(Charges).ofOrder(consultation.order!).at(-1)!;
  // the patient's discounts come later
  expect(total(linesOf(bill).map(({ totalPrice }) => totalPrice))).toBe(consultation.sheet.totalPrice);
});

test("who watches is told of the visits that have ended, then of each that ends or changes", () => {
  const watcher = vi.fn();
  store.watch(watcher);
  expect(watcher.mock.calls.every(([{ diagnosed }]) => diagnosed)).toBe(true);
  // `watch` has already called the watcher for the visits that had ended. Without clearing these
  // calls, the checks below would count them.
  watcher.mockClear();
  const waiting = store.queueOf(member("doctor")).find(({ order }) => order!.patient.name === "徐静怡")!;
  // `change` only publishes to the clients and doesn't call the watchers. `finish` sets
  // `diagnosed` before it announces, so the first sheet that ends the visit is reported at once.
  store.change(waiting, { remark: "" });
  expect(watcher).not.toHaveBeenCalled();
  resend(waiting, (sheet) => {
    sheet.productForms = [{ sourceFormType: ChargeSourceFormType.treatment, productFormItems: [] }];
  });
  expect(watcher.mock.calls).toEqual([[waiting]]);
  expect(() => store.remove(waiting)).toThrow("接诊已完成");
});
