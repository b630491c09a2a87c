/*
 * Tests how clinic bills are paid, refunded, charged anew and reordered, against an example world
 * that is rebuilt before each test. Most tests fetch a patient's bill, send payments and refunds
 * through small helpers, and then read the sheet's status, the amount due and the money held. The
 * bill objects are live: after a payment or a doctor's change the same object is read again. Its
 * signature stands for the state a device has seen, so a request with an outdated one is refused.
 * Time is a plain variable that tests move forward to let scanned payments be decided.
 */
import { beforeEach, expect, test } from "vitest";
import {
  ChargeInvoiceType,
  ChargeLockStatus,
  ChargePayStatus,
  ChargeSourceFormType,
  ChargeStatus,
  PayMethod,
} from "../../../src/charge/data/charge-codes";
import { GoodsType, PharmacyType } from "../../../src/data/goods/goods-types";
import { subtract } from "../../../src/data/goods/quantities";
import { MedicineScopeId } from "../../../src/data/medicine/air-pharmacy-codes";
import { DeliveryPayType } from "../../../src/data/patient/patient-codes";
import { createService } from "../../app";
import { ChargeRecords } from "../../areas/charge/charge-records";
import type { Json } from "../../http";
import { total } from "../../money";
import { signIn } from "../../testing";
import { Properties } from "../clinic/properties";
import { type Consultation, Consultations } from "../consultation/consultations";
import { goodsId } from "../goods/example-goods";
import { Catalogue } from "../goods/goods";
import { examplePatients, type PatientKey } from "../patients/example-patients";
import { PatientCards } from "../patients/patient-cards";
import { Patients } from "../patients/patients";
import { exampleClinics, examplePeople } from "../people/example-people";
import { type Employee, People } from "../people/people";
import { PharmacyOrders } from "../pharmacy/pharmacy-orders";
import { Registrations } from "../registration/registrations";
import { amountOf } from "../statistics/earnings";
import { SheetEntries } from "../statistics/sheet-entries";
import type { World } from "../world";
import { Payments } from "./charge-payments";
import {
  type ChargeLine,
  type ChargeSheet,
  heldMoney,
  linesOf,
  needPay,
  openDebt,
  owedRefund,
  refundable,
  statusOf,
} from "./charge-sheets";
import { Charges } from "./charges";
import { Debts } from "./debts";
import { OutsidePayments } from "./outside-payments";
import type { PayItem } from "./pay-modes";
import { requireWholeRefund } from "./whole-refunds";

const { payCash, payWechat, payMemberCard, payThirdCardPay, payOwe, payKIVPay } = PayMethod;
/**
 * The clock of the world, in milliseconds. The service gets a function that reads this variable,
 * so adding to it inside a test moves time on for the service as well.
 */
let now: number;
let world: World;
let payments: Payments;
let cashier: Employee;

beforeEach(() => {
  // The day has to match the firstDay that billOf asks for, and the offset is written out so that
  // the time zone of the machine doesn't matter.
  now = new Date("2026-05-20T14:00:00+08:00").getTime();
  // A new world for each test lets tests change cards, goods and settings freely without putting
  // them back.
  world = createService({ now: () => now, log: () => undefined }).world;
  payments = world.store(Payments);
  cashier = world.store(People).employee(examplePeople.cashier.id)!;
});

/** The bill of today's consultation. */
function billOf(patient: PatientKey): ChargeSheet {
  // Takes the first sheet of that patient in the list from that day on. The result is asserted to
  // exist, so a patient without a bill shows up as an error at the first use of the sheet.
  const { clinicId } = exampleClinics.riverside;
  const isHis = (sheet: ChargeSheet) => sheet.patient?.id === examplePatients[patient].id;
  return world.store(Charges).list(clinicId, { firstDay: "2026-05-20" }).find(isHis)!;
}

/**
 * Acts like a device that has just loaded the sheet: the amount due and the signature are read at
 * the moment of the call. Tests about outdated requests therefore build their request by hand. An
 * item's third member is the code of a scanned payment, and for such a payment the result is what
 * OutsidePayments can look up.
 */
const pay = (sheet: ChargeSheet, ...items: [PayMethod, number, string?][]) =>
  payments.pay(
    sheet,
    {
      combinedPayItems: items.map(([payMode, amount, authCode]) => ({ payMode, amount, authCode })),
      receivableFee: needPay(sheet),
      dataSignature: sheet.signature,
    },
    cashier,
  );

/**
 * Finds the first line with that name, so it suits sheets on which the name occurs once. It has to
 * be called again after a change if the present line is wanted.
 */
const lineNamed = (sheet: ChargeSheet, name: string) => linesOf(sheet).find((line) => line.name === name)!;
/**
 * Names a line and how much of it is to be given back. Counts that are left out stand for the
 * whole line.
 */
const wish = (sheet: ChargeSheet, name: string, unitCount?: number, doseCount?: number) => {
  const line = lineNamed(sheet, name);
  return { id: line.id, unitCount: unitCount ?? line.unitCount, doseCount: doseCount ?? line.doseCount };
};
/**
 * With no lines the request gives back no particular item, just money, as for a sheet that is paid
 * in part. The signature is read at the call, as in pay.
 */
const refund = (sheet: ChargeSheet, lines: ReturnType<typeof wish>[], ...items: [PayMethod, number][]) => {
  const combinedPayItems: PayItem[] = items.map(([payMode, amount]) => ({ payMode, amount }));
  const request = { chargeForms: [{ chargeFormItems: lines }], combinedPayItems, dataSignature: sheet.signature };
  payments.refund(sheet, request, cashier);
};

test("however a sheet is paid, the books have each line at its price, and nothing of a refunded one", () => {
  const sheet = billOf("child");
  pay(sheet, [payCash, 40]);
  // This first round is paid and given back in full, so that the books also have to cope with
  // money that belongs to no present line.
  refund(sheet, [], [payCash, 40]);
  const charges = world.store(Charges);
  charges.commit(sheet, charges.renewed(sheet));
  // The odd amounts don't fit the prices of the lines, so each payment has to be spread over them
  // with rounding. They add up to 172.21, which leaves 140.49 of the 312.70 for the last payment.
  for (const amount of [33.33, 50, 77.77, 11.11]) pay(sheet, [payCash, amount]);
  pay(sheet, [payWechat, needPay(sheet)]);
  const returned = linesOf(sheet).at(-1)!;
  // Most of the money came in by the other method or in small cash parts, yet the line is given
  // back in cash at its full price.
  refund(sheet, [wish(sheet, returned.name)], [payCash, returned.receivableFee]);

  // The entries cover the whole clinic, so they are narrowed down to this sheet first.
  const earnings = new SheetEntries(world, sheet.clinic).earnings.filter(({ bill }) => bill.id === sheet.id);
  // Sums up all entries of a line, payments as well as refunds, so the refunded line has to come
  // to exactly 0.
  const booked = ({ name }: ChargeLine) => amountOf(earnings.filter(({ line }) => line.name === name));
  const lines = linesOf(sheet);
  expect(lines.map(booked)).toEqual(lines.map((line) => (line.id === returned.id ? 0 : line.receivableFee)));
});

test("a sheet is paid in parts, never twice and never too much", () => {
  const sheet = billOf("child");
  expect(needPay(sheet)).toBe(312.7);
  // The request is kept with the signature from before the payment, so that it can be repeated
  // unchanged below.
  const request = { combinedPayItems: [{ payMode: payCash, amount: 100 }], dataSignature: sheet.signature };
  payments.pay(sheet, request, cashier);
  expect([statusOf(sheet), needPay(sheet)]).toEqual([ChargeStatus.partCharged, 212.7]);
  // the reply was lost, the device sends the same again
  expect(() => payments.pay(sheet, request, cashier)).toThrow("收费单已发生变化");
  // One cent more than the 212.70 still due. The helper sends the present signature, so it is the
  // amount that gets refused.
  expect(() => pay(sheet, [payCash, 212.71])).toThrow("不能超过应收金额");
  // A request without a signature is treated like an outdated one, so a client can't get round the
  // check by leaving it out.
  expect(() => payments.pay(sheet, { ...request, dataSignature: undefined }, cashier)).toThrow("收费单已发生变化");

  // Two methods in one request: 200 and 12.70 make up exactly the 212.70 that is left.
  pay(sheet, [payWechat, 200], [payCash, 12.7]);
  expect([statusOf(sheet), needPay(sheet), heldMoney(sheet)]).toEqual([ChargeStatus.charged, 0, 312.7]);
  expect(() => pay(sheet, [payCash, 1])).toThrow("请勿重复收费");
});

test("whoever gives lines back bit by bit gets exactly what he paid, and no more than was paid", () => {
  const sheet = billOf("member");
  // 7 doses at 54.83 after the discount, 5 treatments at 380
  const paid = needPay(sheet);
  pay(sheet, [payCash, paid]);
  // Five treatments were paid, so six are too many, and a negative count is refused with the same
  // message.
  expect(() => refund(sheet, [wish(sheet, "针刺治疗", 6)], [payCash, 1])).toThrow("可退数量不足");
  expect(() => refund(sheet, [wish(sheet, "针刺治疗", -1)])).toThrow("可退数量不足");
  // 380 for 5 treatments is 76 each, so 76.01 is one cent over what a single one brings back.
  expect(() => refund(sheet, [wish(sheet, "针刺治疗", 1)], [payCash, 76.01])).toThrow("不能超过应退金额");
  expect(heldMoney(sheet)).toBe(paid);

  // 1 + 1 + 5 gives back all 7 doses in uneven steps. 54.83 can't be split into 7 equal amounts of
  // whole cents, so the last step has to bring what rounding left over.
  for (const doseCount of [1, 1, 5]) {
    const names = ["酸枣仁", "茯苓", "当归", "党参", "黄芪", "白术", "炙甘草", "大枣"];
    const lines = names.map((name) => wish(sheet, name, undefined, doseCount));
    // Asked anew in each round and before the refund, because the amount depends on what has been
    // given back so far.
    const { money } = payments.dueFor(sheet, { chargeForms: [{ chargeFormItems: lines }] });
    refund(sheet, lines, [payCash, money]);
  }
  expect(statusOf(sheet)).toBe(ChargeStatus.partRefunded);
  expect(heldMoney(sheet)).toBe(15 + 380);

  // less than the patient should get: the rest is still owed to him
  refund(sheet, [wish(sheet, "针刺治疗"), wish(sheet, "挂号费")], [payCash, 300]);
  // 395 was still held for the returned lines and 300 was paid out, so 95 stays owed. The status
  // follows the returned lines and doesn't wait for the money.
  expect([statusOf(sheet), owedRefund(sheet)]).toEqual([ChargeStatus.refunded, 95]);
  expect(() => payments.payBack(sheet, [{ payMode: payCash, amount: 95.01 }], {}, cashier)).toThrow("不能超过应退金额");
  // payBack settles money that is already owed and takes no lines. It has the same limit to the
  // cent as a refund.
  payments.payBack(sheet, [{ payMode: payCash, amount: 95 }], {}, cashier);
  expect([heldMoney(sheet), owedRefund(sheet)]).toEqual([0, 0]);
});

test("a sheet that is paid in part gives all of it back, and can be charged anew", () => {
  const sheet = billOf("child");
  pay(sheet, [payCash, 50]);
  // No line is named, yet the whole 50 is due, since a part payment isn't tied to particular
  // items.
  expect(payments.dueFor(sheet, { chargeForms: [] }).money).toBe(50);
  refund(sheet, [], [payCash, 50]);
  expect([statusOf(sheet), heldMoney(sheet)]).toEqual([ChargeStatus.refunded, 0]);
  const charges = world.store(Charges);
  // The renewed sheet takes effect by the commit. It keeps its identity, so the same object can be
  // charged for a second round.
  charges.commit(sheet, charges.renewed(sheet));
  expect([statusOf(sheet), needPay(sheet)]).toEqual([ChargeStatus.unCharged, 312.7]);
  pay(sheet, [payCash, 30]);
  refund(sheet, [], [payCash, 30]);
  // the first round isn't part of the present price
  expect(new ChargeRecords(world).row(sheet)).toMatchObject({ chargeSheetSummary: { refundedFee: 30 } });
  // its money isn't lost when somebody deletes what is charged anew
  charges.commit(sheet, charges.renewed(sheet));
  // Removing a sheet that has taken money in an earlier round closes it, so it can still be found
  // afterwards.
  charges.remove(sheet);
  expect(charges.find(sheet.clinic.clinicId, sheet.id)).toMatchObject({ isClosed: true });
});

test("what the patient didn't want stays out, and a sheet on which nothing has to be paid is charged, too", () => {
  const sheet = billOf("child");
  const charges = world.store(Charges);
  const chargeForms = sheet.forms.map((form) => ({
    ...form,
    chargeFormItems: form.chargeFormItems.filter(({ name }) => name !== "雾化吸入"),
  }));
  // The forms are sent without one treatment, which brings the price from 312.70 down to 180.70.
  // The last argument is given here, as in the other tests where forms stand for what the patient
  // takes.
  charges.commit(sheet, charges.revised(sheet, { chargeForms }, true));
  pay(sheet, [payCash, 180.7]);
  // The treatment that was left out has not been paid, so it must not be asked back, should the
  // sheet still carry it.
  const paid = linesOf(sheet).filter(({ name }) => name !== "雾化吸入");
  refund(
    sheet,
    paid.map(({ name }) => wish(sheet, name)),
    [payCash, 180.7],
  );
  // Renewing doesn't bring the unwanted treatment back: the price stays 180.70 instead of rising
  // to 312.70.
  expect(needPay(charges.renewed(sheet))).toBe(180.7);

  const own = charges.blank(sheet.clinic, ChargeInvoiceType.retail);
  // With this charge type the line costs nothing, so the payment below has no items at all and
  // still has to make the sheet charged.
  const lines = [{ productId: goodsId("ibuprofen"), unitCount: 1, chargeType: 1 }];
  charges.commit(own, charges.revised(own, { chargeForms: [{ chargeFormItems: lines }] }));
  pay(own);
  expect(statusOf(own)).toBe(ChargeStatus.charged);
});

test("a fee for sending or preparing herbs is due again when its service was switched off and on", () => {
  const charges = world.store(Charges);
  const sheet = billOf("member");
  const { decoctionFee, deliveryFee } = GoodsType;
  const { chinesePrescription, airPharmacy, delivery } = ChargeSourceFormType;
  // The Chinese prescription is turned into an order at an outside pharmacy that also prepares the
  // herbs. Together with the delivery data this gives the sheet two fee lines, which the test
  // checks before it goes on.
  const order = { vendorId: "pharmacy-yunling", pharmacyType: PharmacyType.air };
  const decocted = { ...order, medicineStateScopeId: MedicineScopeId.daiJian };
  const chargeForms = sheet.forms.map((form) =>
    form.sourceFormType === chinesePrescription ? { ...form, ...decocted, sourceFormType: airPharmacy } : form,
  );
  const deliveryInfo = { deliveryPayType: DeliveryPayType.cashNow };
  charges.commit(sheet, charges.revised(sheet, { chargeForms, deliveryInfo }));
  const isFee = ({ productType }: Json) => productType === decoctionFee || productType === deliveryFee;
  expect(linesOf(sheet).filter(isFee)).toHaveLength(2);

  // Imitates a client in which the services were switched off and on: the delivery form and the
  // fee lines come back with new keys and without their ids, while everything else keeps its id.
  const renamed = sheet.forms.map((form) => ({
    ...form,
    ...(form.sourceFormType === delivery && { id: undefined, keyId: "new delivery" }),
    chargeFormItems: form.chargeFormItems.map((line) =>
      isFee(line) ? { ...line, id: undefined, keyId: `new ${line.name}` } : line,
    ),
  }));
  // The equal price shows two things at once: the fees aren't charged twice, and they aren't taken
  // for something the patient doesn't want because their old ids are gone.
  expect(needPay(charges.revised(sheet, { chargeForms: renamed, deliveryInfo }, true))).toBe(needPay(sheet));
});

test("herbs that come back from a pharmacy which decocts for the clinic bring its fee back", () => {
  const charges = world.store(Charges);
  const sheet = billOf("member");
  const order = { vendorId: "pharmacy-city", pharmacyType: PharmacyType.virtual };
  const chargeForms = sheet.forms.map((form) =>
    form.sourceFormType === ChargeSourceFormType.chinesePrescription ? { ...form, ...order } : form,
  );
  charges.commit(sheet, charges.revised(sheet, { chargeForms }));
  pay(sheet, [payCash, needPay(sheet)]);
  const orders = world.store(PharmacyOrders);
  const ids = orders.unpaidOf(sheet).map(({ id }) => id);
  // The clinic's own order at the pharmacy is paid as well, before any herbs are reported as
  // handed out or brought back.
  orders.pay(orders.gather(sheet.clinic, ids), charges);

  const fee = linesOf(sheet).find(({ productType }) => productType === GoodsType.decoctionFee)!;
  // The fee belongs to the prescription on whose form it stands, so the herbs are the other lines
  // of that form.
  const herbs = linesOf(sheet).filter((line) => line.chargeFormId === fee.chargeFormId && line !== fee);
  // Sets how much of each herb is still handed out. The number is what remains, not what comes
  // back: 2 still blocks the fee, and 0 frees it.
  const back = (left: number) => charges.setDispensed(sheet, new Map(herbs.map(({ id }) => [id, left])));
  back(2);
  expect(refundable(fee).canRefundUnitCount).toBe(0);
  back(0);
  expect(refundable(fee).canRefundUnitCount).toBe(1);
});

test("goods that the clinic has stopped selling aren't given away", () => {
  const charges = world.store(Charges);
  const sale = charges.blank(billOf("hypertensive").clinic, ChargeInvoiceType.retail);
  const lines = [{ productId: goodsId("ibuprofen"), unitCount: 1 }];
  charges.commit(sale, charges.revised(sale, { chargeForms: [{ chargeFormItems: lines }] }));
  // The goods are changed after the sale was put together, so the check has to happen when it is
  // paid. Without it, goods that have no price any more might go out for nothing.
  Object.assign(world.store(Catalogue).find(goodsId("ibuprofen"))!, { isSell: 0, packagePrice: undefined });
  expect(() => pay(sale)).toThrow("布洛芬缓释胶囊已停止销售");
});

/** The doctor changes what he has ordered. */
function reorder({ order, patient }: ChargeSheet, change: (sheet: Json) => Json): void {
  const consultations = world.store(Consultations);
  const consultation = consultations.findByOrder(order!)!;
  const { doctor, sheet } = consultation;
  consultations.finish(consultation, { patient: patient!, doctor: doctor!, sheet: { ...sheet, ...change(sheet) } });
}

test("the price on which a doctor has agreed is the patient's, whatever discounts he has", () => {
  const sheet = billOf("hypertensive");
  // One price below and one far below the usual 161.32. Both have to come out exactly, with no
  // discount taken off on top.
  for (const expectedTotalPrice of [100, 5]) {
    reorder(sheet, () => ({ expectedTotalPrice }));
    expect(needPay(sheet)).toBe(expectedTotalPrice);
  }
  // The member is set to undefined on purpose. Leaving it out would keep the 5 from the record,
  // because the change is spread over the old sheet.
  reorder(sheet, () => ({ expectedTotalPrice: undefined }));
  expect(needPay(sheet)).toBe(161.32);
});

test("a visit whose reply was lost can be sent again, also when it is paid already", async () => {
  // This test goes through signed-in clients and so needs a service of its own; the shared world
  // has no part in it.
  const service = createService({ now: () => now, log: () => undefined });
  const [doctor, desk] = [signIn(service, "doctor"), signIn(service, "cashier")];
  const productFormItems = [{ keyId: "line", goodsId: goodsId("massage"), unitCount: 1 }];
  // The very same object is posted twice, with its draft and line keys, as a device does that got
  // no reply.
  const visit = { draftId: "draft", patient: { name: "周小白" }, productForms: [{ keyId: "form", productFormItems }] };
  const { id, chargeSheetId } = await doctor.post("outpatients", visit);
  const { dataSignature } = await desk.get(`charge/${chargeSheetId}`);
  const combinedPayItems = [{ payMode: payCash, amount: 98 }];
  await desk.put(`charge/${chargeSheetId}/paid`, {
    combinedPayItems,
    dataSignature,
    receivableFee: 98,
    chargeComment: "",
  });
  // The second post has to lead to the same visit and the same bill, which then is still charged,
  // not opened again or replaced by a second one.
  expect(await doctor.post("outpatients", visit)).toMatchObject({ id, chargeSheetId });
  expect(await desk.get(`charge/${chargeSheetId}`)).toMatchObject({ status: ChargeStatus.charged });
});

test("a surcharge comes back with what it was paid for, also when the doctor has ordered more since", () => {
  const sheet = billOf("hypertensive");
  const charges = world.store(Charges);
  // The surcharge of 10 is part of what is paid next, though it belongs to no line of its own in
  // the refund request.
  charges.commit(sheet, charges.revised(sheet, { expectedAdjustmentFee: 10 }));
  const paid = needPay(sheet);
  pay(sheet, [payCash, paid]);
  const productFormItems = [{ goodsId: goodsId("massage"), unitCount: 1 }];
  reorder(sheet, ({ productForms = [] }) => ({ productForms: [...productForms, { productFormItems }] }));
  // What is due now is the massage ordered since. After the refund this must be unchanged: the
  // surcharge of 10 is neither kept back nor asked for again.
  const due = needPay(sheet);
  refund(sheet, [], [payCash, paid]);
  expect([needPay(sheet), heldMoney(sheet)]).toEqual([due, 0]);
});

test("the sheet's discounts include those on what was ordered after the payment", () => {
  const sheet = billOf("hypertensive");
  pay(sheet, [payCash, needPay(sheet)]);
  // Discounts are negative amounts, so a larger discount makes the sum smaller. The sheet's offers
  // are read at each call, because the doctor's change alters them.
  const discount = () => total(sheet.offers.promotions.map(({ discountPrice }: Json) => discountPrice));
  const before = discount();
  const productFormItems = [{ goodsId: goodsId("massage"), unitCount: 1 }];
  reorder(sheet, ({ productForms = [] }) => ({ productForms: [...productForms, { productFormItems }] }));
  expect(discount()).toBeLessThan(before);
  // Each line's discount is what is payable less the full price. The sum over all lines, paid and
  // new, has to equal the sum over the sheet's promotions.
  expect(discount()).toBe(
    total(linesOf(sheet).flatMap(({ receivableFee, totalPrice }) => [receivableFee, -totalPrice])),
  );
});

test("what the doctor orders after the payment is to be paid on top", () => {
  const sheet = billOf("child");
  pay(sheet, [payCash, 312.7]);
  reorder(sheet, ({ productForms }) => ({
    productForms: [...productForms, { productFormItems: [{ goodsId: goodsId("massage"), unitCount: 1 }] }],
  }));
  // A sheet that was charged falls back to partly charged, and just the massage at 98 is due:
  // 312.70 + 98 makes the 410.70 held at the end.
  expect([statusOf(sheet), needPay(sheet)]).toEqual([ChargeStatus.partCharged, 98]);
  pay(sheet, [payCash, 98]);
  expect([statusOf(sheet), heldMoney(sheet)]).toEqual([ChargeStatus.charged, 410.7]);
});

test("what the patient has in hand isn't paid back because the doctor has ordered more since", () => {
  const sheet = billOf("child");
  pay(sheet, [payCash, 312.7]);
  const medicine = linesOf(sheet).find(({ productType }) => productType === GoodsType.medicine)!;
  // One piece of the medicine now counts as being with the patient. As long as it does, the refund
  // is refused even though no line is named in it.
  world.store(Charges).setDispensed(sheet, new Map([[medicine.id, 1]]));
  reorder(sheet, ({ productForms }) => ({
    productForms: [...productForms, { productFormItems: [{ goodsId: goodsId("massage"), unitCount: 1 }] }],
  }));
  expect(() => refund(sheet, [], [payCash, 312.7])).toThrow(`请先在药房完成退药：${medicine.name}`);
  world.store(Charges).setDispensed(sheet, new Map([[medicine.id, 0]]));
  refund(sheet, [], [payCash, 312.7]);
  expect([heldMoney(sheet), needPay(sheet)]).toEqual([0, 98]);
});

test("what was ordered since isn't taken out of a refund, and keeps no coupon back", () => {
  const sheet = billOf("hypertensive");
  const charges = world.store(Charges);
  const ibuprofen = { goodsId: goodsId("ibuprofen"), unit: "盒", unitCount: 1 };
  // Asks for the coupons by a revision without changes that is never committed, so the sheet stays
  // as it is. The list can be empty, hence the optional access.
  const couponsLeft = () => charges.revised(sheet, {}).offers.couponPromotions[0]?.totalCount;
  const [coupon] = charges.revised(sheet, {}).offers.couponPromotions;
  charges.commit(sheet, charges.revised(sheet, { couponPromotions: [{ ...coupon, checked: true }] }));
  pay(sheet, [payCash, 50], [payMemberCard, 50]);
  reorder(sheet, () => ({ prescriptionInfusionForms: [{ prescriptionFormItems: [ibuprofen] }] }));
  const price = lineNamed(sheet, "布洛芬缓释胶囊").receivableFee;
  // Half of the 100 goes back. The other 50 stays owed and must not be set against the price of
  // the new medicine.
  refund(sheet, [], [payMemberCard, 50]);
  expect([owedRefund(sheet), needPay(sheet)]).toEqual([50, price]);
  payments.payBack(sheet, [{ payMode: payCash, amount: 50 }], {}, cashier);
  expect([heldMoney(sheet), owedRefund(sheet), needPay(sheet)]).toEqual([0, 0, price]);
  // The coupon was used up for the first orders. Once those are given back it has to be available
  // again, although the sheet still has something to be paid.
  expect(couponsLeft()).toBe(coupon.totalCount);
});

test("a bill names the diagnosis, also where dentists write one for each tooth", () => {
  const consultations = world.store(Consultations);
  const patient = world.store(Patients).find(exampleClinics.dental.chainId, examplePatients.dental.id)!;
  const [visit] = consultations.historyOf(patient);
  // A line that names no goods and has its own name and price, which gives the visit something to
  // be billed.
  const productFormItems = [{ displayName: "补牙", unitCount: 1, unitPrice: 100 }];
  const record = { ...visit!.sheet, productForms: [{ productFormItems }] };
  consultations.finish(visit!, { patient, doctor: visit!.doctor!, sheet: record });
  expect(world.store(Charges).ofOrder(visit!.order!)[0]).toMatchObject({ head: { diagnosis: "龋病" } });
});

test("a doctor waives the fee that the front desk has put on the bill", () => {
  const isWaiting = ({ order, diagnosed }: Consultation) =>
    !diagnosed && order?.patient.id === examplePatients.allergic.id;
  const consultation = world.store(Consultations).registered.find(isWaiting)!;
  const { order, doctor, sheet } = consultation;
  // Looked up afresh each time, since finishing the consultation may change the sheets of the
  // order.
  const bills = () => world.store(Charges).ofOrder(order!);
  expect(bills().map(needPay)).toEqual([15]);
  // The fee of 15 is set to 0 in the doctor's record, so the bill goes from 15 to the 98 of the
  // massage, not to 113.
  const record = { ...sheet, registrationFee: 0, productForms: massage };
  world.store(Consultations).finish(consultation, { patient: order!.patient, doctor: doctor!, sheet: record });
  expect(bills().map(needPay)).toEqual([98]);
});

/**
 * Stands below a test that uses it. That works because test bodies run after the whole module has
 * been evaluated.
 */
const massage = [{ productFormItems: [{ goodsId: goodsId("massage"), unitCount: 1 }] }];

test("a patient who comes back to the doctor still pays what was ordered first", () => {
  const sheet = billOf("member");
  const due = needPay(sheet);
  const registrations = world.store(Registrations);
  const registration = registrations.ofOrder(sheet.order!)[0]!;
  // Continues the registration and finishes its consultation with further orders. The consultation
  // is read after continuing, and is returned so that the caller can look at the record belonging
  // to that return.
  const comeBack = (orders: Json) => {
    registrations.continue(registration);
    const consultation = registration.consultation!;
    const { doctor, sheet: record } = consultation;
    const visit = { patient: sheet.patient!, doctor: doctor!, sheet: { ...record, ...orders } };
    world.store(Consultations).finish(consultation, visit);
    return consultation;
  };
  comeBack({});
  expect(needPay(sheet)).toBe(due);
  const second = comeBack({ productForms: massage });
  expect(needPay(sheet)).toBeGreaterThan(due);
  pay(sheet, [payCash, needPay(sheet)]);
  // Paying the bill is also marked on the forms of the second consultation's record, not just on
  // the sheet.
  expect(second.sheet.productForms[0].chargeStatus).toBeTruthy();
});

test("new orders on a closed bill are charged, without what the patient didn't want", () => {
  const sheet = billOf("child");
  const charges = world.store(Charges);
  charges.close(sheet, cashier);
  // Finishing again without new orders leaves the bill closed.
  reorder(sheet, () => ({ remark: "" }));
  expect(sheet.isClosed).toBe(true);
  // the doctor's client puts all treatments into one form
  const productFormItems = ({ productForms }: Json) =>
    [...productForms, ...massage].flatMap((form: Json) => form.productFormItems);
  // The old treatments move into the first form together with the new massage. They must still be
  // recognised as old ones the patient didn't want, so the bill opens again with 98 and not with
  // everything.
  reorder(sheet, (record) => ({
    productForms: [{ ...record.productForms[0], productFormItems: productFormItems(record) }],
  }));
  expect([sheet.isClosed, needPay(sheet)]).toEqual([false, 98]);
});

test("prescriptions keep their places when some of them are paid", () => {
  const sheet = billOf("child");
  const ids = sheet.forms.map(({ id }) => id);
  const [, left, ...others] = sheet.forms;
  // The second form is left out, the way a client sends what the patient wants to pay for now. It
  // still has to come back in its old place.
  const chargeForms = [sheet.forms[0], ...others];
  expect(left!.chargeFormItems.length).toBeGreaterThan(0);
  const { forms } = world.store(Charges).revised(sheet, { chargeForms }, true);
  expect(forms.map(({ id }) => id)).toEqual(ids);
});

test("a price that was agreed on holds for fewer, also where nobody bargains", () => {
  const sheet = billOf("member");
  const name = "针刺治疗";
  reorder(sheet, ({ prescriptionExternalForms: forms }) => {
    // Changes the record's item in place, which is why the callback returns nothing to replace.
    Object.assign(forms[0].prescriptionFormItems[0], { isTotalPriceChanged: 1, expectedTotalPriceRatio: 0.8 });
    return {};
  });
  // Switched off after the doctor's agreement, so what follows shows that an agreed price doesn't
  // count as a new bargain.
  configure("singleBargainSwitch", 0);
  const payWith = (members: Json) => {
    // Works on a copy, because changing the sheet's own forms would alter the very state the
    // request is compared with.
    const forms = structuredClone(sheet.forms);
    Object.assign(linesOf({ forms }).find((line) => line.name === name)!, members);
    const request = { chargeForms: forms, combinedPayItems: [{ payMode: payCash, amount: 1 }] };
    payments.pay(sheet, { ...request, dataSignature: sheet.signature }, cashier);
  };
  const { unitPrice } = lineNamed(sheet, name);
  const agreed = { unitCount: 4, expectedTotalPriceRatio: undefined };
  expect(() => payWith({ ...agreed, expectedUnitPrice: unitPrice - 1 })).toThrow("未开启议价");
  payWith({ ...agreed, expectedUnitPrice: unitPrice });
  // 256 for 4 is 64 each, which is 0.8 of 80: the agreed price per treatment holds though fewer
  // are taken than were ordered.
  expect(lineNamed(sheet, name).totalPrice).toBe(256);
});

test("a fee that is paid stays on the bill, whatever the doctor makes of his sheet", () => {
  const sheet = billOf("child");
  reorder(sheet, () => ({ registration: undefined, registrationFee: 15 }));
  const paid = needPay(sheet);
  pay(sheet, [payCash, paid]);
  // The fee has been paid, so setting it to 0 in the record neither removes the line nor makes the
  // clinic owe 15.
  reorder(sheet, () => ({ registrationFee: 0 }));
  expect([lineNamed(sheet, "挂号费")?.receivableFee, owedRefund(sheet), needPay(sheet)]).toEqual([15, 0, 0]);
});

test("a prescription's bargained total is charged once, and never for what the patient brings", () => {
  const sheet = billOf("child");
  const ibuprofen = { keyId: "line", goodsId: goodsId("ibuprofen"), unit: "盒", unitCount: 1 };
  // Replaces all orders by one prescription with a bargained total of 15. Its keys are the same
  // each time, so that it can be recognised as the same prescription.
  const order = (...prescriptionFormItems: Json[]) =>
    reorder(sheet, () => ({
      registrationFee: 0,
      productForms: [],
      prescriptionInfusionForms: [],
      prescriptionWesternForms: [{ keyId: "form", expectedTotalPrice: 15, prescriptionFormItems }],
    }));
  const doctorsTotal = () => world.store(Consultations).findByOrder(sheet.order!)!.sheet.totalPrice;
  order({ ...ibuprofen, chargeType: 1 });
  // What the patient brings costs nothing, so the bargained 15 must not be charged for it either.
  expect([needPay(sheet), doctorsTotal()]).toEqual([0, 0]);
  order(ibuprofen);
  pay(sheet, [payCash, 15]);
  order(ibuprofen, { goodsId: goodsId("ibuprofen"), unit: "粒", unitCount: 2 });
  // The 15 is settled by the payment. The two capsules added later cost 1.86 on top, and the
  // doctor sees 15 + 1.86 = 16.86.
  expect([needPay(sheet), doctorsTotal()]).toEqual([1.86, 16.86]);
});

test("a surcharge is refunded in whole cents", () => {
  const sheet = billOf("child");
  const charges = world.store(Charges);
  // Brings the price from 312.70 to a round 320 by a surcharge of 7.30. The plain subtraction
  // isn't exact in binary, so the amount sent has tiny digits beyond the cents.
  charges.commit(sheet, charges.revised(sheet, { expectedAdjustmentFee: 320 - needPay(sheet) }));
  pay(sheet, [payCash, 320]);
  const combinedPayItems = [{ payMode: payCash, amount: 1.01 }];
  // 1.005 is stored slightly below its value, so plain rounding would give 1.00. It has to count
  // as 1.01, the sum that is paid out, with nothing left due or owed.
  const request = { chargeForms: [], adjustmentFee: 1.005, combinedPayItems, dataSignature: sheet.signature };
  payments.refund(sheet, request, cashier);
  expect([needPay(sheet), owedRefund(sheet)]).toEqual([0, 0]);
});

test("money on cards goes back to the card, a debt is not paid out in cash", () => {
  const sheet = billOf("hypertensive");
  const { membership } = sheet.patient!;
  expect(() => pay(billOf("child"), [payMemberCard, 1])).toThrow("患者不是会员");
  // 100 + 61.32 covers the price, so the sheet counts as charged although part of it is a debt.
  pay(sheet, [payMemberCard, 100], [payOwe, 61.32]);
  expect([membership!.principal, openDebt(sheet), statusOf(sheet)]).toEqual([1100, 61.32, ChargeStatus.charged]);

  const all = linesOf(sheet).map(({ name }) => wish(sheet, name));
  // One cent more than the 100 really received. The next line fails likewise, because the card
  // gave 100 of the 161.32 and the rest is still owed.
  expect(() => refund(sheet, all, [payCash, 100.01])).toThrow("超过了该方式的收款金额");
  expect(() => refund(sheet, all, [payMemberCard, 161.32])).toThrow("超过了该方式的收款金额");

  const cash = { payMode: payCash, amount: 21.32 };
  // The second argument is the debt the device has seen, not the function of the same name, which
  // it hides here. It plays the part that the signature has for a sheet.
  const repay = (item: PayItem, needPay = 61.32) =>
    world.store(Debts).repay({ debts: [[sheet, needPay]], item, comment: "" }, cashier);
  expect(() => repay({ ...cash, amount: 61.33 })).toThrow("不能超过欠费金额");
  repay(cash);
  // the reply was lost, the device sends the same again
  expect(() => repay(cash)).toThrow("欠费金额已变化");
  // Repaying turns debt into cash: 100 + 40 + 21.32 is still 161.32, so the money held doesn't
  // change.
  expect([openDebt(sheet), heldMoney(sheet)]).toEqual([40, 161.32]);
  refund(sheet, all, [payMemberCard, 100], [payOwe, 40], [payCash, 21.32]);
  expect([membership!.principal, openDebt(sheet), heldMoney(sheet)]).toEqual([1200, 0, 0]);
});

test("money goes back to the cards that have paid, and a card that has expired meanwhile stops all of the refund", () => {
  const sheet = billOf("child");
  const { chainId } = sheet.clinic;
  const memberOf = (patient: PatientKey) =>
    world.store(Patients).find(chainId, examplePatients[patient].id)!.membership!;
  const cardOf = (id: string) => world.store(PatientCards).find(chainId, id)!;
  const cards = [cardOf("card-acupuncture"), cardOf("card-massage")] as const;
  cards[1].principal = 100;
  // Both memberships that act as payers are watched, as well as the two cards, so money that went
  // back to the wrong one would show.
  const purses = [memberOf("hypertensive"), memberOf("elder"), ...cards];
  const before = structuredClone(purses.map(({ principal, present }) => [principal, present]));
  // Lets the member of another patient pay the child's bill, which the pay helper can't express.
  const payWith = (member: PatientKey, ...combinedPayItems: PayItem[]) => {
    const payment = { combinedPayItems, memberId: examplePatients[member].id, dataSignature: sheet.signature };
    payments.pay(sheet, payment, cashier);
  };
  const byCard = cards.map(({ id }) => ({ payMode: payThirdCardPay, amount: 10, thirdPartyPayCardId: id }));
  payWith("hypertensive", { payMode: payMemberCard, amount: 30 }, ...byCard);
  // The second payer uses cash. His membership must therefore get nothing when the card money is
  // given back.
  payWith("elder", { payMode: payCash, amount: needPay(sheet) });

  const all = linesOf(sheet).map(({ name }) => wish(sheet, name));
  const { endDate } = cards[1];
  // Expired by one millisecond. The card that is still valid comes first, so a refund done card by
  // card would have credited it before the failure; the final comparison would reveal that.
  cards[1].endDate = new Date(now - 1);
  expect(() => refund(sheet, all, [payThirdCardPay, 20])).toThrow("卡项已过期");
  expect(statusOf(sheet)).toBe(ChargeStatus.charged);
  cards[1].endDate = endDate;
  // the bonus on a card must not be refunded as cash
  expect(() => refund(sheet, all, [payCash, heldMoney(sheet)])).toThrow("超过了该方式的收款金额");
  // 30 and 20 go back to where they came from, and the rest in cash. The subtraction uses the
  // helper for amounts, to stay exact to the cent.
  refund(sheet, all, [payMemberCard, 30], [payThirdCardPay, 20], [payCash, subtract(heldMoney(sheet), 50)]);
  expect(purses.map(({ principal, present }) => [principal, present])).toEqual(before);
});

test("a card has its paid-in money and its bonus back to the cent after many refunds", () => {
  const sheet = billOf("hypertensive");
  // 50 paid in and 150 bonus cover the 161.32 only together, so the payment has to draw on both
  // parts.
  const purse = Object.assign(sheet.patient!.membership!, { principal: 50, present: 150 });
  pay(sheet, [payMemberCard, needPay(sheet)]);
  // Gives back one unit per refund, each of them rounded to cents and split over the two parts of
  // the card. Errors would add up, so the end has to match the start exactly.
  for (const { name, unitCount } of linesOf(sheet))
    for (let units = 0; units < unitCount; units++) {
      const one = wish(sheet, name, 1);
      const { money } = payments.dueFor(sheet, { chargeForms: [{ chargeFormItems: [one] }] });
      refund(sheet, [one], [payMemberCard, money]);
    }
  expect([purse.principal, purse.present]).toEqual([50, 150]);
});

test("points that were spent while a payer took his time are not spent again", () => {
  const charges = world.store(Charges);
  const { clinic, patient, forms: chargeForms } = billOf("hypertensive");
  // Puts together a sale that uses the patient's points, without committing it. Both sales are
  // priced before either is paid, so both count on the same points.
  const sale = () => {
    const blank = charges.blank(clinic, ChargeInvoiceType.retail, patient);
    return charges.revised(blank, { chargeForms, patientId: patient!.id, patientPointsInfo: { checked: true } });
  };
  const [slow, quick] = [sale(), sale()];
  pay(slow, [payKIVPay, needPay(slow), "1234567890123456"]);
  pay(quick, [payCash, needPay(quick)]);
  const { points } = patient!.membership!;
  // Long enough for the payer's confirmation to be settled. By then the quick sale has used the
  // points, so the slow payment is set aside on its sheet and the points stay as they were.
  now += 2000;
  expect(world.store(OutsidePayments).waitingFor(slow.id)).toBeUndefined();
  expect([patient!.membership!.points, slow.strandedPayments.length]).toEqual([points, 1]);
});

test("a scanned payment counts once its payer has confirmed, and keeps the sheet locked until then", () => {
  const sheet = billOf("child");
  const outside = world.store(OutsidePayments);
  expect(() => pay(sheet, [payKIVPay, 312.7, "12"])).toThrow("付款码无效");
  // The codes in this test differ in their last digit, and the three outcomes go with it: ending
  // in 0 the payment is refused, in 9 it stays undecided, in 6 it is confirmed. A refused one
  // leaves the sheet free for the next try.
  const refused = pay(sheet, [payKIVPay, 312.7, "1234567890123450"])!;
  expect(outside.find(refused.id)).toMatchObject({ status: ChargePayStatus.failed, message: "付款方余额不足" });

  const undecided = pay(sheet, [payKIVPay, 312.7, "1234567890123459"])!;
  expect(outside.waitingFor(sheet.id)?.lock).toBe(ChargeLockStatus.chargeStation);
  expect(() => pay(sheet, [payCash, 312.7])).toThrow("正在支付中");
  now += 50_000;
  // Renewing after 50 seconds keeps the payment waiting, so it is still undecided at 100 seconds.
  outside.renew(undecided);
  now += 50_000;
  expect(outside.find(undecided.id)!.status).toBe(ChargePayStatus.waiting);
  // Cancelling lifts the lock, and the whole price is due again.
  outside.cancel(undecided);
  expect(needPay(sheet)).toBe(312.7);

  const paid = pay(sheet, [payCash, 12.7], [payKIVPay, 300, "1234567890123456"])!;
  // the payment counts even if nobody asks for its state for a long time
  now += 3_600_000;
  expect(outside.find(paid.id)!.status).toBe(ChargePayStatus.paid);
  expect(statusOf(sheet)).toBe(ChargeStatus.charged);
  // Once the payer has confirmed, the payment can't be cancelled; the money would have to be
  // refunded.
  expect(() => outside.cancel(paid)).toThrow("患者已付款");
});

test("money that arrives for a sheet that has changed meanwhile is not lost from sight", () => {
  const sheet = billOf("child");
  const waiting = pay(sheet, [payKIVPay, 312.7, "1234567890123456"])!;
  // An empty commit is enough to change the state the payment was started for. The payment then
  // fails, but its 312.70 stays listed on the sheet so that somebody can deal with it.
  world.store(Charges).commit(sheet, {});
  now += 2000;
  expect(world.store(OutsidePayments).find(waiting.id)!.status).toBe(ChargePayStatus.failed);
  expect([needPay(sheet), sheet.strandedPayments]).toMatchObject([312.7, [{ id: waiting.id, amount: 312.7 }]]);
});

test("what is handed out while a payer decides stays handed out, and his payment counts", () => {
  const sheet = billOf("child");
  pay(sheet, [payCash, 312.7]);
  reorder(sheet, ({ productForms }) => ({
    productForms: [...productForms, { productFormItems: [{ goodsId: goodsId("massage"), unitCount: 1 }] }],
  }));
  const waiting = pay(sheet, [payKIVPay, 98, "1234567890123456"])!;
  const medicine = linesOf(sheet).find(({ productType }) => productType === GoodsType.medicine)!;
  // Handing out goods changes the signature too, yet unlike the commit in the test before, it must
  // not make the waiting payment fail.
  const seen = sheet.signature;
  world.store(Charges).setDispensed(sheet, new Map([[medicine.id, 1]]));
  expect(sheet.signature).not.toBe(seen);
  now += 2000;
  expect(world.store(OutsidePayments).find(waiting.id)!.status).toBe(ChargePayStatus.paid);
  // Settling the payment must keep the count of 1 that was set in the meantime, not restore the
  // state from when the payment began.
  expect(linesOf(sheet).find(({ id }) => id === medicine.id)!.dispensedCount).toBe(1);
});

/**
 * Writes one of the clinic's charging settings. The world is new for each test, so nothing has to
 * be reset.
 */
const configure = (name: string, value: number) =>
  world.store(Properties).write("clinic", exampleClinics.riverside.clinicId, `chargeConfig.${name}`, value);

test("only whole pieces can be refunded, and only whole sheets if the clinic requires that", () => {
  const sheet = billOf("child");
  pay(sheet, [payCash, needPay(sheet)]);
  const all = linesOf(sheet).map(({ name }) => wish(sheet, name));
  // A fraction of a unit and half a dose are refused on every line of the sheet, whatever its
  // kind.
  for (const { name } of linesOf(sheet)) expect(() => refund(sheet, [wish(sheet, name, 0.013, 0.5)])).toThrow("整数倍");
  configure("openWholeSheetOperateEnable", 1);
  // Calls the check directly. Leaving out the first line is enough to fail, while the full list
  // passes.
  expect(() => requireWholeRefund(world, sheet, [{ chargeFormItems: all.slice(1) }])).toThrow("只能整单退费");
  expect(() => requireWholeRefund(world, sheet, [{ chargeFormItems: all }])).not.toThrow();
});

test("a registration fee that is sent with another price is a bargain, unless it is the doctor's regular one", () => {
  const isFee = ({ productType }: Json) => productType === GoodsType.registration;
  // Takes any open, unpaid sheet with a registration fee, from whatever day, since the list gets
  // no first day.
  const sheet = world
    .store(Charges)
    .list(exampleClinics.riverside.clinicId, {})
    .find((one) => statusOf(one) === ChargeStatus.unCharged && !one.isClosed && linesOf(one).some(isFee))!;
  configure("singleBargainSwitch", 0);
  // Changes the fee on a copy of the forms and pays a token 1, because the price check is what
  // matters here.
  const payWith = (members: Json) => {
    const forms = structuredClone(sheet.forms);
    Object.assign(linesOf({ forms }).find(isFee)!, members);
    const combinedPayItems = [{ payMode: payCash, amount: 1 }];
    payments.pay(sheet, { chargeForms: forms, combinedPayItems, dataSignature: sheet.signature }, cashier);
  };
  expect(() => payWith({ sourceUnitPrice: 1 })).toThrow("未开启议价");
  // With bargaining switched off, 20 is accepted since it is sent together with the doctor whose
  // regular fee it is. The line then takes on that price.
  payWith({ sourceUnitPrice: 20, doctorId: examplePeople.travellingDoctor.id });
  expect(linesOf(sheet).find(isFee)!.totalPrice).toBe(20);
});
