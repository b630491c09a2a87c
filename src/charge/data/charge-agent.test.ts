/*
 * Runs the charge requests against a development service, from the finished visit to payment,
 * refund, sales on hold, locks, payment by phone and herb processing. Each test starts with a
 * reset host, an empty list of events and the cashier signed in; a test that needs another
 * employee signs in again, which replaces the current one. Some tests write clinic settings or the
 * clock straight into the service's world, and others replace the HTTP answers. Results are
 * checked in what the requests return, in what is read afterwards and in the events published on
 * this device.
 */
import { Properties } from "@service/world/clinic/properties";
import { goodsId } from "@service/world/goods/example-goods";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { prescriptions } from "@testing/prescriptions";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { OutpatientInvoiceDetail } from "@/outpatient/data/consultation-sheet";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { ChargeAgent } from "./charge-agent";
import { calculateRequest } from "./charge-calculation";
import {
  ChargeCalculatePayType,
  ChargeFormItemStatus,
  ChargeListViewTabId,
  ChargePayStatus,
  ChargeSourceFormType,
  ChargeStatus,
  PayMethod,
} from "./charge-codes";
import type { ChargeEvent } from "./charge-events";
import { type ChargeFormItem, ChargeInvoiceDetailData } from "./charge-records";
import { sheetToCalculate, sheetToPreview, sheetToPush } from "./charge-requests";
import { CombinedPayItem } from "./payment/combined-pay-item";
import { ChargeRefundFormItem } from "./payment/payment-requests";
import { PushScanSceneType, PushScanStatus } from "./payment/push-scan-codes";

/**
 * Replaced by a new array before each test; the listener looks the variable up at each event, so
 * it writes to the current one.
 */
let events: ChargeEvent[];
/**
 * One subscription serves the whole file and is ended after the last test.
 */
const listening = ChargeAgent.chargeStatusPublisher.subscribe((event) => events.push(event));
afterAll(() => listening.unsubscribe());
/**
 * The class names in the order of publishing, which tells the kinds of events apart without
 * comparing their contents.
 */
const eventNames = () => events.map((event) => event.constructor.name);

beforeEach(async () => {
  resetHost();
  events = [];
  await signInAs("cashier");
});
afterEach(async () => {
  vi.useRealTimers();
  await signOut();
});

/** Records the ids of the sheets about which another device of the clinic is notified. */
async function otherDevice(): Promise<string[]> {
  // Leaves the manager signed in, so the caller must sign in again before it goes on as somebody
  // else.
  const { push } = await developmentService();
  const { token } = await signInAs("manager", "riverside");
  const heard: string[] = [];
  // Registers a listener under the manager's token in place of a real connection.
  push.accept(token, {
    send: (text) => {
      const { event, data } = JSON.parse(text);
      // Other kinds of messages may arrive as well and would spoil the count.
      if (event === "chargeMessage") heard.push(data.chargeSheetId);
    },
    close: () => {},
  });
  // The array keeps growing after it is returned, so a test can look at it again after each step.
  return heard;
}

/**
 * Takes the first row for the keyword, so the patient must be on the list.
 */
const openSheet = async (patient: string): Promise<ChargeInvoiceDetailData> => {
  const { result } = await ChargeAgent.getChargeInvoiceList({ keyword: patient });
  return ChargeAgent.getChargeInvoiceDetail(result![0]!.id!);
};
/**
 * These are the sheet's own lines: changing one changes the sheet, and one can serve as a key in
 * `refundItemInputCount`.
 */
const linesOf = (sheet: ChargeInvoiceDetailData) => sheet.chargeForms!.flatMap((form) => form.chargeFormItems!);
const cash = (amount: number) => [new CombinedPayItem(PayMethod.payCash, undefined, amount)];

/** Two jars at 48 yuan each, sold on this device. */
const sale = (members: object = {}) =>
  JsonMapper.deserialize(ChargeInvoiceDetailData, {
    localDraftId: "draft",
    patient: { name: "周小白", mobile: "13911112222" },
    chargeForms: [
      {
        keyId: "form",
        sourceFormType: ChargeSourceFormType.goods,
        chargeFormItems: [{ keyId: "line", productId: goodsId("pearSyrup"), unitCount: 2 }],
      },
    ],
    ...members,
  });

// The amounts build on each other: 286.84 is lowered to 280, of which 100 is paid in cash and 180
// by WeChat; then 78.10 is refunded, 70 at once and 8.10 later.
test("a visit's bill can be paid in two parts and partly refunded, and other devices are notified of each step", async () => {
  const heard = await otherDevice();
  await signInAs("doctor");
  const queue = await OutpatientAgent.getOutpatientList({ keyword: "李婉清" });
  const visit = await OutpatientAgent.getOutpatientInvoiceDetail(queue!.result![0]!.id!);
  // Saving the visit with prescriptions gives the bill its forms and sends the first notification.
  const finished = await OutpatientAgent.updateOutpatientInvoice(
    JsonMapper.deserialize(OutpatientInvoiceDetail, { ...visit, ...prescriptions }),
  );

  // `otherDevice` and the visit have changed the employee, and the payments must be the cashier's.
  await signInAs("cashier");
  const { result, summary } = await ChargeAgent.getChargeInvoiceList({ tab: ChargeListViewTabId.tabNormal });
  // Visit and bill have different ids; `patientOrderId` is what they share.
  const row = result!.find(({ patientOrderId }) => patientOrderId === finished.patientOrderId)!;
  expect(summary!.unchargedCount).toBeGreaterThan(1);
  const sheet = await ChargeAgent.getChargeInvoiceDetail(row.id!);
  // the registration fee and a form of each kind, with the herbs 10 % cheaper
  expect(sheet.chargeSheetSummary!.needPayFee).toBe(286.84);
  expect(heard).toEqual([sheet.id]);

  // Sets the price wanted for the whole sheet. The service answers with the difference as an
  // adjustment: 280 − 286.84 = −6.84.
  sheet.chargeSheetSummary!.expectedTotalPrice__ = 280;
  const priced = await ChargeAgent.postChargeInvoiceCalculate(sheetToCalculate(sheet));
  expect(priced.chargeSheetSummary).toMatchObject({ needPayFee: 280, draftAdjustmentFee: -6.84 });
  // Kept in a variable so that the very same request can be sent twice.
  const first = { sheet, combinedPayItems: cash(100), receivableFee: 280 };
  const paid = await ChargeAgent.putChargeInvoicePaid(first);
  // `payStatus` is about this payment, which succeeded, while `status` is about the sheet, where
  // 280 − 100 = 180 is still open.
  expect(paid).toMatchObject({ status: ChargeStatus.partCharged, needPay: 180, payStatus: ChargePayStatus.paid });
  // The first payment has changed the sheet, so the repeated request is outdated and can't charge
  // the patient twice.
  await expect(ChargeAgent.putChargeInvoicePaid(first)).rejects.toThrow("收费单已发生变化");

  // The second payment needs the signature that the sheet has after the first one.
  const { dataSignature } = await ChargeAgent.getChargeInvoiceDetail(sheet.id!);
  const rest = { chargeId: sheet.id!, receivableFee: 180, payMethod: PayMethod.payWechat, amount: 180, dataSignature };
  expect(await ChargeAgent.putChargeInvoiceRepaid(rest)).toMatchObject({ status: ChargeStatus.charged, needPay: 0 });
  await expect(ChargeAgent.putChargeInvoiceRepaid(rest)).rejects.toThrow("收费单已发生变化");

  const charged = await ChargeAgent.getChargeInvoiceDetail(sheet.id!);
  const needling = linesOf(charged).find(({ productId }) => productId === goodsId("acupuncture"))!;
  // The map is keyed by the line object itself, and the count says that one of the two sessions is
  // returned.
  const { needRefundFee } = await ChargeAgent.postChargeInvoiceCalculate({
    payMode: ChargeCalculatePayType.refund,
    chargeSheetId: sheet.id!,
    selects: [needling],
    refundItemInputCount: new Map([[needling, 1]]),
  });
  // half of the reduced price for two sessions
  expect(needRefundFee).toBe(78.1);
  // The later `unitCount` overrides the one copied from the line, so a single session is refunded.
  const back = { ...ChargeRefundFormItem.from(needling), unitCount: 1 };
  const refund = { needRefundFee, chargeForms: [{ chargeFormItems: [back] }], dataSignature: charged.dataSignature! };
  // One fen above the 78.10 due is already refused.
  await expect(
    ChargeAgent.putChargeInvoiceRefund(sheet.id!, { ...refund, combinedPayItems: cash(78.11) }),
  ).rejects.toThrow("不能超过应退金额");
  // Paying back less than is due is allowed: 78.10 − 70 leaves 8.10 owed to the patient.
  expect(await ChargeAgent.putChargeInvoiceRefund(sheet.id!, { ...refund, combinedPayItems: cash(70) })).toMatchObject({
    status: ChargeStatus.partRefunded,
    refundFee: 70,
    owedRefundFee: 8.1,
  });
  // Settles the rest, after which the refunded sum is the full 70 + 8.10.
  expect(await ChargeAgent.putChargeInvoicePaidBack(sheet.id!, PayMethod.payCash, 8.1)).toMatchObject({
    refundedFee: 78.1,
    owedRefundFee: 0,
  });

  // One notification for the visit and one for each of the four accepted payments and refunds; the
  // three refused requests cause none.
  expect(heard).toEqual(Array(5).fill(sheet.id));
  // Only four events, because the doctor's save is not a change made through the charge requests.
  expect(eventNames()).toEqual(["ChargeEventPaid", "ChargeEventRepaid", "ChargeEventRefund", "ChargeEventPaidBack"]);
  // the doctor sees the refund too
  const seen = await OutpatientAgent.getOutpatientInvoiceDetail(finished.id!);
  expect(seen.prescriptionExternalForms![0]!.prescriptionFormItems![0]!.chargeStatus).toBe(
    ChargeFormItemStatus.partRefund,
  );
});

test("a calculation request contains no statuses and only the contents of package deals, and doesn't change the sheet", async () => {
  const composeChildren = [{ status: 1, name: "血常规" }];
  // Both forms use the same lines, so a difference in the result can only come from the kind of
  // form.
  const lines = [{ keyId: "a", status: 1, unitCount: 3, composeChildren }];
  const { treatment, package: set } = ChargeSourceFormType;
  const chargeForms = [treatment, set].map((sourceFormType) => ({ sourceFormType, status: 1, chargeFormItems: lines }));
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, { chargeForms, deliveryInfo: { addressDetail: "…" } });
  // Passing through JSON drops undefined members and leaves what is really sent.
  const request = JSON.parse(JSON.stringify(calculateRequest(sheetToCalculate(sheet))));
  expect(request.chargeForms).toEqual([
    { sourceFormType: treatment, chargeFormItems: [{ keyId: "a", unitCount: 3 }] },
    { sourceFormType: set, chargeFormItems: [{ keyId: "a", unitCount: 3, composeChildren: [{ name: "血常规" }] }] },
  ]);
  expect(request.deliveryInfo).toBeUndefined();
  // The statuses and the contents are still on the sheet, so the request was built without
  // removing them there.
  expect(sheet).toMatchObject({ chargeForms });

  // Each line comes from its own `sale()`, so they are three distinct keys. The explicit undefined
  // removes the sale's count of 2, which leaves the last line without one.
  const [typed, whole, countless] = [{ unitCount: 5 }, { unitCount: 4 }, {}].map(
    (members): ChargeFormItem => Object.assign(linesOf(sale())[0]!, { unitCount: undefined, ...members }),
  );
  const selects = [typed!, whole!, countless!];
  // Only the first line has a typed count, so 2 of its 5 are refunded; the second falls back to
  // its whole 4, and the one without a count becomes 0.
  const refund = calculateRequest({ selects, refundItemInputCount: new Map([[typed!, 2]]) });
  expect(refund.chargeForms![0]!.chargeFormItems!.map(({ unitCount }) => unitCount)).toEqual([2, 4, 0]);
});

test("a sale on hold that is sent repeatedly is stored once, until it is deleted or closed", async () => {
  // Looks only at rows with the given draft id, as the tab may hold other sales.
  const pending = async (draft: string) => {
    const { result } = await ChargeAgent.getChargeInvoiceList({ tab: ChargeListViewTabId.tabPending });
    return result!.filter(({ localDraftId }) => localDraftId === draft);
  };
  // Runs twice, once per character. Each round sends a new object, and only the equal
  // `localDraftId` tells the service that it is the same sale.
  for (const _ of "12") await ChargeAgent.saveNetworkDraft(sale());
  const rows = await pending("draft");
  expect(rows).toMatchObject([{ isNetworkDraft: true, chargeSheetSummary: { needPayFee: 96 } }]);

  // From here on the sale goes by the id that the service gave it, not by `localDraftId`.
  const held = rows[0]!.id!;
  const sheet = await ChargeAgent.getChargeInvoiceDetail(held);
  // Three jars at 48 yuan make 144.
  linesOf(sheet)[0]!.unitCount = 3;
  await ChargeAgent.saveChargeInvoice(sheet);
  expect((await ChargeAgent.getChargeInvoiceDetail(held)).chargeSheetSummary!.needPayFee).toBe(144);
  // The object still has the signature from before the first save, so saving it again is refused.
  await expect(ChargeAgent.saveChargeInvoice(sheet)).rejects.toThrow("收费单已发生变化");
  await ChargeAgent.deleteNetworkDraft(held);
  expect(await pending("draft")).toEqual([]);

  await ChargeAgent.saveNetworkDraft(sale({ localDraftId: "another" }));
  // With no row the id would be undefined instead of the destructuring failing.
  const [{ id } = {}] = await pending("another");
  await ChargeAgent.closeChargeSheet(id!);
  expect((await ChargeAgent.getChargeInvoiceDetail(id!)).isClosed).toBe(true);
  expect(await ChargeAgent.putChargeClosedBillOpen(id!)).toMatchObject({ isClosed: false, status: 0 });
  // Neither the refused second save nor the reopening of the closed sheet appears here.
  expect(eventNames()).toEqual([
    ...["ChargeEventSafeDraft", "ChargeEventSafeDraft", "ChargeEventSafeChargeInvoice"],
    ...["ChargeEventDeleteNetworkDraft", "ChargeEventSafeDraft", "ChargeEventClosed"],
  ]);
});

test("only permitted employees can change prices, and a failed request reports no change", async () => {
  const { world } = await developmentService();
  const { clinicId } = exampleClinics.riverside;
  const bargained = sale();
  linesOf(bargained)[0]!.expectedUnitPrice = 1;
  const held = () => ChargeAgent.saveNetworkDraft(bargained);
  // From now on only listed employees may change prices, and no rule lists anybody yet.
  world.store(Properties).write("clinic", clinicId, "chargeConfig.assignEmployeeBargain", 1);
  await expect(held()).rejects.toThrow("没有议价权限");
  // An event is published only after the service has accepted the request, so the refusal must
  // leave the list empty.
  expect(events).toEqual([]);
  // Puts the cashier on the list; the same request is accepted afterwards.
  const match = { type: 3, typeRefId: examplePeople.cashier.id };
  const rules = [{ businessKey: "charge.adjust.employee", productTypeMatches: [match] }];
  world.store(Properties).write("clinic", clinicId, "bargainingRules", rules);
  await held();
  const { result } = await ChargeAgent.getChargeInvoiceList({ tab: ChargeListViewTabId.tabPending });
  // The agreed price counts per jar: 2 × 1 yuan.
  expect(result!.find(({ localDraftId }) => localDraftId === "draft")!.chargeSheetSummary!.needPayFee).toBe(2);
  // Being listed isn't enough: prices of single lines also need this switch.
  world.store(Properties).write("clinic", clinicId, "chargeConfig.singleBargainSwitch", 0);
  linesOf(bargained)[0]!.expectedUnitPrice = 3;
  await expect(held()).rejects.toThrow("未开启议价");
});

test("a refunded sheet can be charged again", async () => {
  const { result } = await ChargeAgent.getChargeInvoiceList({ status: [ChargeStatus.refunded] });
  const id = result![0]!.id!;
  // Only a preview: the sheet must still be refunded when it is read again below.
  const preview = await ChargeAgent.getRechargeDetail(id);
  expect(preview!.chargeSheetSummary!.needPayFee).toBe(53.97);
  expect((await ChargeAgent.getChargeInvoiceDetail(id)).status).toBe(ChargeStatus.refunded);
  expect(await ChargeAgent.putChargeRefundBillRenew(id)).toMatchObject({ status: ChargeStatus.unCharged });
  // The sheet is uncharged by now, and only a refunded one can be renewed.
  await expect(ChargeAgent.putChargeRefundBillRenew(id)).rejects.toThrow("只有已退费");
});

test("while somebody charges a visit, others can't", async () => {
  const { id, patientOrderId } = await openSheet("王小满");
  // The lock is on the visit, so it takes `patientOrderId`, while the sheet itself is closed by
  // its id.
  await ChargeAgent.putPatientOrderLock(patientOrderId!);
  await signInAs("manager", "riverside");
  expect((await ChargeAgent.getChargeInvoiceDetail(id!)).canEditChargeSheet).toBe(false);
  await expect(ChargeAgent.closeChargeSheet(id!)).rejects.toThrow("苏晓雯正在收费");
  // Unlocking by somebody else doesn't fail but has no effect either, as the next refusal shows;
  // the cashier who took the lock has to release it.
  await ChargeAgent.putPatientOrderUnLock(patientOrderId!);
  await expect(ChargeAgent.closeChargeSheet(id!)).rejects.toThrow("苏晓雯正在收费");
  await signInAs("cashier");
  await ChargeAgent.putPatientOrderUnLock(patientOrderId!);
  expect((await ChargeAgent.getChargeInvoiceDetail(id!)).canEditChargeSheet).toBe(true);
});

test("a patient can pay on his own phone", async () => {
  const { world } = await developmentService();
  // The service reads this variable as its clock, so time passes without waiting.
  let now = Date.now();
  world.settings.now = () => now;
  const sheet = await openSheet("王小满");
  const { qrCodeInfo, needPayFee } = (await ChargeAgent.getPushScanCodeDetail(
    sheet.patientOrderId!,
    PushScanSceneType.outpatient,
  ))!;
  expect(needPayFee).toBe(312.7);
  const statuses = [];
  // Milliseconds added before each question: the states are asked for after 0, 8, 9 and 10 seconds
  // in total.
  for (const passed of [0, 8000, 1000, 1000]) {
    now += passed;
    statuses.push(await ChargeAgent.getPushScanCodeStatus(qrCodeInfo!.key!));
  }
  const { notScan, scanned, inThePayment, paySuccess } = PushScanStatus;
  expect(statuses).toEqual([notScan, scanned, inThePayment, paySuccess]);
  // No payment was sent from this device; the sheet is charged through the patient's own payment.
  expect((await ChargeAgent.getChargeInvoiceDetail(sheet.id!)).status).toBe(ChargeStatus.charged);

  const bill = sale();
  expect(await ChargeAgent.getPushOrder(sheetToPreview(bill))).toMatchObject({ needPay: "96.00" });
  // The sale wasn't stored before. This request stores it and returns the id under which it can be
  // read.
  const id = await ChargeAgent.createPushOrder(sheetToPush(bill, 96, 96));
  expect((await ChargeAgent.getChargeInvoiceDetail(id!)).patient!.name).toBe("周小白");
  expect(events.at(-1)).toMatchObject({ chargeSheetId: id });
  // This sheet has just been paid in full, so there is nothing left to ask the patient for.
  await expect(ChargeAgent.pushOrdertoPatient(sheet.id!)).rejects.toThrow("没有待付金额");
});

// The first row meets the conditions; each of the others misses one of them, which is enough to
// forbid pushing.
test.each([
  [2, 2, { isOpened: 1 }, true],
  [2, 1, { isOpened: 1 }, false],
  [2, 2, {}, false],
])(
  "bills can be pushed only where patients can pay them (%i, %i, %o)",
  async (weChatPaySwitch, jsapiPayStatus, online, canPush) => {
    // Two services are asked, and the address decides which answer each gets.
    answerHttp(({ url }) => {
      const data = url.includes("quorin") ? online : { weChatPaySwitch, jsapiPayStatus };
      return { text: JSON.stringify({ data }) };
    });
    expect(await ChargeAgent.canShowChargePush()).toBe(canPush);
    // A failed question must surface as an error and not pass for "can't be pushed".
    answerHttp(({ url }) => ({ ok: !url.includes("quorin"), status: 500, text: "{}" }));
    await expect(ChargeAgent.canShowChargePush()).rejects.toThrow();
  },
);

test("herb processing is priced by bags, and the time of collection is sent as local time", async () => {
  const [decocting] = await ChargeAgent.getProcessRules();
  // The same object, not just an equal one: the synchronous method reads what the request has put
  // into the cache.
  expect(ChargeAgent.getProcessRulesSync()![0]).toBe(decocting);
  const sheet = await openSheet("何美玲");
  const herbs = sheet.chargeForms!.find((form) => form.isChinesePrescription)!;
  const info = sheet.getProcessInfo(herbs.id);
  // Months count from 0, so 4 is May, as in the text expected below.
  const takeMedicationTime = new Date(2026, 4, 20, 8, 5);
  // Written into the object that belongs to the sheet, so that the calculation finds it there.
  Object.assign(info, { type: decocting!.type, subType: 1, totalProcessCount: 14, takeMedicationTime });
  const sent = vi.fn();
  const service = await developmentService();
  // Records each body and passes the request on to the real development service. It parses the
  // body, so only requests that have one can be made from here on.
  answerHttp(async ({ url, method, headers, body }) => {
    sent(JSON.parse(body as string));
    const reply = await service.fetch(new Request(url, { method, headers, body: body as string }));
    return { text: await reply.text() };
  });
  // Fourteen bags cost 14 yuan.
  expect(await ChargeAgent.calculateProcess(sheet)).toMatchObject({ totalFee: 14 });
  const [chinese, processing] = sent.mock.lastCall![0].chargeForms;
  expect(chinese.chargeFormItems[0]).not.toHaveProperty("productInfo");
  // The prescription may be identified by its id, but the processing form goes without one.
  expect(processing).not.toHaveProperty("id");
  expect(processing.processInfo.takeMedicationTime).toBe("2026-05-20 08:05");
  // Still the same Date, although text was sent: the conversion took place on a copy.
  expect(info.takeMedicationTime).toBe(takeMedicationTime);
});

test("an empty list of processing rules is cached, a missing one is loaded again", async () => {
  // The answer to each request; changed halfway through the test.
  let text = '{"data":[]}';
  let requests = 0;
  answerHttp(({ url }) => {
    // Counts only requests for the rules, so others can't disturb the numbers.
    if (url.includes("/process/")) requests += 1;
    return { text };
  });
  await ChargeAgent.getProcessRules();
  expect(await ChargeAgent.getProcessRules()).toEqual([]);
  // The second call was answered from the cache although the list is empty.
  expect(requests).toBe(1);
  text = "{}";
  // Skips the cache and gets an answer without rules. That isn't kept, and the earlier empty list
  // isn't used again, so the next call makes the third request.
  await ChargeAgent.getProcessRules(false);
  await ChargeAgent.getProcessRules();
  expect(requests).toBe(3);
  clinicScopeMemoryCache.clear();
  expect(ChargeAgent.getProcessRulesSync()).toBeUndefined();
});
