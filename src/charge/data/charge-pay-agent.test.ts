/*
 * Drives `ChargeAgent` through sales, repayments and refunds against the development service, and
 * checks its answers, its refusals and the events it publishes. Tests typically build a sheet with
 * `sale`, pay it with shares from `items`, and refund or change what `sold` has loaded again,
 * because a refund needs the stored line ids and the `dataSignature`. The list of events and the
 * service's clock are shared, and start afresh before each test. One test replaces the HTTP
 * answers instead, to look at the request bodies themselves.
 */
import { Properties } from "@service/world/clinic/properties";
import { goodsId } from "@service/world/goods/example-goods";
import { examplePatients } from "@service/world/patients/example-patients";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { afterAll, afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { add } from "@/data/goods/quantities";
import { EmployeeBusAuthGrantType, EmployeeBusType } from "@/user-center/business-auth";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { cancelPayments } from "../utils/cancel-payments";
import { ChargeAgent } from "./charge-agent";
import {
  ChargeFormItemStatus,
  ChargePayStatus,
  ChargeSourceFormType,
  ChargeStatus,
  DisableRefundCode,
  PayMethod,
  PreCheckItemType,
} from "./charge-codes";
import type { ChargeEvent } from "./charge-events";
import { type ChargeFormItem, ChargeInvoiceDetailData } from "./charge-records";
import { CombinedPayItem } from "./payment/combined-pay-item";
import { ChargeRefundFormItem } from "./payment/payment-requests";

const { payCash, payWechat, payHealthCard, payMemberCard, payKIVPay, payOwe } = PayMethod;
/**
 * With this code the payment waits at first and is confirmed once the service's clock has moved by
 * 2000 ms.
 */
const aPayersCode = "1234567890123456";

let events: ChargeEvent[];
/**
 * There is one subscription for the whole run, so `beforeEach` has to empty the list, or a test
 * would see the events of the one before.
 */
const listening = ChargeAgent.chargeStatusPublisher.subscribe((event) => events.push(event));
afterAll(() => listening.unsubscribe());
const eventNames = () => events.map((event) => event.constructor.name);

/** Moves the clock of the service forward. */
let pass: (milliseconds: number) => void;

beforeEach(async () => {
  resetHost();
  events = [];
  const { settings } = (await developmentService()).world;
  // The service's time is frozen at the start of the test and moves only by `pass`. A payment
  // therefore can't be confirmed early because a test runs slowly.
  let now = Date.now();
  settings.now = () => now;
  pass = (milliseconds) => {
    now += milliseconds;
  };
  await signInAs("cashier");
});
afterEach(() => signOut());

/** Two jars at 48 yuan each, sold on this device. */
const sale = (members: object = {}) =>
  JsonMapper.deserialize(ChargeInvoiceDetailData, {
    localDraftId: "draft",
    chargeForms: [
      {
        keyId: "form",
        sourceFormType: ChargeSourceFormType.goods,
        chargeFormItems: [{ keyId: "line", productId: goodsId("pearSyrup"), unitCount: 2 }],
      },
    ],
    ...members,
  });
const hypertensive = { patient: { id: examplePatients.hypertensive.id, name: "孙国强" } };
/**
 * The payer's code is the sixth argument of `CombinedPayItem`. A member's password would be the
 * seventh, which these tuples can't carry, so the test of passwords builds its own item.
 */
const items = (...shares: [PayMethod, number, string?][]) =>
  shares.map(([mode, amount, code]) => new CombinedPayItem(mode, undefined, amount, undefined, undefined, code));
const linesOf = (sheet: ChargeInvoiceDetailData) => sheet.chargeForms!.flatMap((form) => form.chargeFormItems!);
/**
 * Takes over the line's data for the refund request but replaces the quantity, so that a part of a
 * line can be refunded: 1 of 2 jars, for example.
 */
const wanted = (item: ChargeFormItem, unitCount: number) => [
  { chargeFormItems: [{ ...ChargeRefundFormItem.from(item), unitCount }] },
];

/** Sells and pays something, and answers the sheet as loaded afterwards. */
async function sold(combinedPayItems: CombinedPayItem[], members: object = {}): Promise<ChargeInvoiceDetailData> {
  // The shares must add up to the price that the service calculates, or the sale is refused. 96 is
  // right for two jars without a discount, while the hypertensive patient's sheet needs 86.4, as
  // in 60 + 26.4.
  const receivableFee = add(...combinedPayItems.map(({ amount }) => amount));
  const { id } = await ChargeAgent.postChargeInvoiceDirectPaid({
    sheet: sale(members),
    combinedPayItems,
    receivableFee,
  });
  // The sheet is loaded again because the tests go on with stored data: line ids, transactions and
  // the signature that a refund has to send back.
  return ChargeAgent.getChargeInvoiceDetail(id!);
}

test("a sale is charged only once, even if it is sent repeatedly", async () => {
  // The explicit `undefined` overrides the "draft" that `sale` sets, so this sheet starts without
  // a draft id.
  const sheet = sale({ localDraftId: undefined });
  const request = { sheet, combinedPayItems: items([payCash, 96]), receivableFee: 96 };
  // Two jars cost 2 × 48 = 96, so a request that expects 95 is refused, and the message tells the
  // current amount. The refused attempt must neither publish an event nor prevent the correct one
  // after it.
  await expect(ChargeAgent.postChargeInvoiceDirectPaid({ ...request, receivableFee: 95 })).rejects.toThrow(
    "应收金额已变为96元",
  );
  expect(events).toEqual([]);
  const paid = await ChargeAgent.postChargeInvoiceDirectPaid(request);
  expect(paid).toMatchObject({ status: ChargeStatus.charged, payStatus: ChargePayStatus.paid });
  // `sheet.localDraftId` is read after the payment, so the event is compared with the id that the
  // sheet holds by then.
  expect(events).toMatchObject([{ draftId: sheet.localDraftId, payRsp: { id: paid.id } }]);
  await expect(ChargeAgent.postChargeInvoiceDirectPaid(request)).rejects.toThrow("该零售单已收费");
  expect((await ChargeAgent.getChargePaidPreCheck(paid.id!))!).toMatchObject({ isCanPaid: 0, needPay: 0 });
});

test("a sale is on hold while it waits for its payer, and is paid when he has confirmed", async () => {
  // Builds a new sheet for every attempt, but always with the draft id "draft". That is how the
  // service can recognise the attempts as one sale, which the comparison of `waiting.id` with
  // `undecided.id` confirms.
  const scan = (code: string) =>
    ChargeAgent.postChargeInvoiceDirectPaid({
      sheet: sale({ patient: { name: "周小白" } }),
      combinedPayItems: items([payKIVPay, 96, code]),
      receivableFee: 96,
    });
  // This payment stays undecided. Until it is cancelled, it blocks a second attempt, even one with
  // another code.
  const undecided = await scan("1234567890123459");
  expect(undecided).toMatchObject({ payStatus: ChargePayStatus.waiting, needPay: 96 });
  await expect(scan(aPayersCode)).rejects.toThrow("正在支付中");
  expect(await ChargeAgent.getChargePaidPreCheck(undecided.id!)).toMatchObject({ isCanPaid: 0 });
  await cancelPayments(undecided.id!);
  // A payment that fails outright doesn't keep the sheet on hold: the next scan goes through
  // without another cancellation.
  await expect(scan("1234567890123450")).rejects.toThrow("付款方余额不足");

  const waiting = await scan(aPayersCode);
  expect(waiting.id).toBe(undecided.id);
  const status = () => ChargeAgent.checkChargePayStatus(waiting.chargePayTransactionId!);
  expect((await status())!.payStatus).toBe(ChargePayStatus.waiting);
  pass(2000);
  expect(await status()).toMatchObject({ payStatus: ChargePayStatus.paid, chargeSheetId: waiting.id });
  // Cancelling comes too late once the payer has confirmed, so the sheet must stay charged.
  await expect(ChargeAgent.absoluteCancelCharge(waiting.id!, [waiting.chargePayTransactionId!])).rejects.toThrow(
    "患者已付款",
  );
  const { status: state, patient, isNetworkDraft } = await ChargeAgent.getChargeInvoiceDetail(waiting.id!);
  expect([state, isNetworkDraft]).toEqual([ChargeStatus.charged, false]);
  // only one patient file was created, although the sale was sent four times
  const { result } = await ChargeAgent.getChargeInvoiceList({ keyword: "周小白" });
  // Comparing the whole list also proves that there is a single sheet for this name, not just a
  // single patient.
  expect(result!.map((row) => row.patient!.id)).toEqual([patient!.id]);
});

test("a refunded sheet is charged again in a single step, and only once", async () => {
  const { result } = await ChargeAgent.getChargeInvoiceList({ status: [ChargeStatus.refunded] });
  const sheet = (await ChargeAgent.getRechargeDetail(result![0]!.id!))!;
  sheet.reCharge__ = true;
  const request = { sheet, combinedPayItems: items([payCash, 53.97]), receivableFee: 53.97 };
  expect(await ChargeAgent.putChargeInvoiceRenewpaid(request)).toMatchObject({ status: ChargeStatus.charged });
  // Sends the very same request again. It was made from the sheet's state before the first
  // payment, so it is refused, and the list of events below must still hold one entry.
  await expect(ChargeAgent.putChargeInvoiceRenewpaid(request)).rejects.toThrow("收费单已发生变化");
  expect(eventNames()).toEqual(["ChargeEventRenewpaid"]);
});

test("each way of repaying sends only its own password or code", async () => {
  const bodies: any[] = [];
  // Keeps the bodies of requests for sheet "1" only; other requests get the same empty answer but
  // aren't recorded.
  answerHttp(({ url, body }) => {
    if (url.includes("/charge/1/")) bodies.push(JSON.parse(body as string));
    return { text: JSON.stringify({ data: {} }) };
  });
  // All the secrets are passed with each method, so the agent has to pick the one that belongs to
  // it. The `null` must be dropped too: it would survive in the JSON, and `toEqual` would then
  // fail.
  const secrets = { authCode: "1234", memberPassword: "5678", thirdPartyPayCardId: null };
  for (const payMethod of [payMemberCard, payKIVPay, payCash]) {
    await ChargeAgent.putChargeInvoiceRepaid({ chargeId: "1", payMethod, amount: 5, ...secrets });
  }
  expect(bodies.map(({ combinedPayItems }) => combinedPayItems[0])).toEqual([
    { payMode: payMemberCard, amount: 5, memberCardPassword: "5678" },
    { payMode: payKIVPay, paySubMode: 11, amount: 5, authCode: "1234" },
    { payMode: payCash, amount: 5 },
  ]);
  await ChargeAgent.putChargeInvoicePaidBack("1", payCash, 5);
  await ChargeAgent.putChargePayMode({ chargeId: "1", chargeComment: "…" });
  expect(bodies.slice(3)).toEqual([
    { combinedPayItems: [{ payMode: payCash, amount: 5 }], chargeComment: "" },
    { chargeComment: "…" },
  ]);

  // From here each request fails. The list is emptied first because the successful calls above may
  // have published events, and a failed repayment must add none.
  answerHttp(() => ({ ok: false, status: 500, text: "{}" }));
  events = [];
  await expect(ChargeAgent.putChargeInvoiceRepaid({ chargeId: "1", payMethod: payCash, amount: 5 })).rejects.toThrow();
  await expect(ChargeAgent.putChargeInvoicePaidBack("1", payCash, 5)).rejects.toThrow();
  expect(events).toEqual([]);
});

test("where the chain requires it, a member's money can only be spent with his password", async () => {
  const { world } = await developmentService();
  const { chainId } = exampleClinics.riverside;
  world.store(Properties).write("chain", chainId, "crm.patient.enableMemberPassword", 1);
  const { id, mobile } = examplePatients.hypertensive;
  // In the example data, a member's password is the last six digits of his mobile number.
  const password = mobile.slice(-6);
  // Pays only 10 of the 86.4 yuan with the card, so 86.4 − 10 = 76.4 remain to be paid when the
  // password is accepted.
  const pay = (memberCardPassword?: string) => {
    const item = new CombinedPayItem(payMemberCard, undefined, 10, undefined, undefined, undefined, memberCardPassword);
    return ChargeAgent.postChargeInvoiceDirectPaid({
      sheet: sale(hypertensive),
      combinedPayItems: [item],
      receivableFee: 86.4,
    });
  };
  await expect(pay()).rejects.toThrow("请输入会员卡密码");
  await expect(pay("654321")).rejects.toThrow("会员卡密码错误");
  await expect(ChargeAgent.VerificationMemberPwd(id, "654321")).rejects.toThrow("会员卡密码错误");
  // Checking a password succeeds by not throwing. It spends nothing, as the amount left after the
  // payment below shows.
  await ChargeAgent.VerificationMemberPwd(id, password);
  expect((await pay(password)).needPay).toBe(76.4);
});

test("a debt is repaid only once, alone or together with others", async () => {
  const patientId = examplePatients.pregnant.id;
  const owed = async () => (await ChargeAgent.getOweStayPaidList(patientId))!.rows!;
  // Read before the new sale on credit, so that this is a debt the patient already had.
  const [old] = await owed();
  const { id } = await sold(items([payOwe, 96]), { patient: { id: patientId } });
  expect(await ChargeAgent.queryPatientOwingCount(patientId, [id!])).toEqual({ owingCount: 1 });

  const cash = (amount: number) => ({ payItem: { payMode: payCash, amount }, patientId });
  // Contains the debt as it was loaded. After 10 yuan are repaid, its `needPay` is out of date,
  // which is why sending the same request twice is refused instead of repaying another 10.
  const part = { oweSheetItems: [old!], ...cash(10) };
  const rest = add(old!.needPay, -10);
  expect(await ChargeAgent.putChargeOwePaid(part)).toMatchObject({ id: old!.id, needPay: rest });
  await expect(ChargeAgent.putChargeOwePaid(part)).rejects.toThrow("欠费金额已变化");
  expect(eventNames()).toEqual(["ChargeEventDirectCharge", "ChargeOweSinglePaid"]);

  const oweSheetItems = await owed();
  const sum = add(rest, 96);
  // One cent more than the remaining old debt plus the new 96 is already too much.
  await expect(ChargeAgent.postChargeOweCombinePaid({ oweSheetItems, ...cash(sum + 0.01) })).rejects.toThrow(
    "不能超过欠费金额",
  );
  const payItem = { payMode: payKIVPay, amount: sum, authCode: aPayersCode };
  const { combineOrderPayTransactionId } = await ChargeAgent.postChargeOweCombinePaid({ oweSheetItems, payItem });
  // The combined payment is still waiting for its payer, so the same debts can't be paid in cash
  // meanwhile.
  await expect(ChargeAgent.postChargeOweCombinePaid({ oweSheetItems, ...cash(sum) })).rejects.toThrow("正在支付中");
  pass(2000);
  const paid = await ChargeAgent.queryCombineOrderPayStatus(combineOrderPayTransactionId!);
  expect(paid!.payStatus).toBe(ChargePayStatus.paid);
  expect(await owed()).toEqual([]);
  // nothing has been refunded
  expect((await ChargeAgent.getChargeInvoiceDetail(id!)).chargeSheetSummary).toMatchObject({ refundedFee: 0 });
});

test("the reasons against a refund are listed by line, and a sheet that has changed can't be refunded", async () => {
  const { result } = await ChargeAgent.getChargeInvoiceList({ keyword: "李婉清", status: [ChargeStatus.charged] });
  const earlier = (await ChargeAgent.queryChargeRefundDetail({ chargeSheetId: result![0]!.id! }))!;
  // Looks for a line that is charged but can't be refunded yet; the check below gives the reason,
  // that the goods haven't been returned.
  const medicine = linesOf(earlier).find(
    ({ status, canRefund }) => status === ChargeFormItemStatus.charged && !canRefund,
  )!;
  const chargeForms = [{ chargeFormItems: [ChargeRefundFormItem.from(medicine)] }];
  const { rows } = (await ChargeAgent.checkChargeRefundPreCheck(earlier.id!, { chargeForms }))!;
  expect(rows).toMatchObject([{ chargeFormItemId: medicine.id, type: PreCheckItemType.UNRETURNED }]);

  const sheet = await sold(items([payCash, 96]));
  const refund = { chargeForms: wanted(linesOf(sheet)[0]!, 1), combinedPayItems: items([payCash, 48]) };
  const signed = { ...refund, dataSignature: sheet.dataSignature! };
  expect(await ChargeAgent.putChargeInvoiceRefund(sheet.id!, signed)).toMatchObject({
    refundFee: 48,
    paymentSummaryInfos: [{ payMode: payCash, paidAmount: 96, refundedAmount: 48, amount: 48, isCanRefund: 1 }],
  });
  // The first refund has changed the sheet, so its old signature no longer fits. One jar is still
  // left, so the quantity isn't the reason for the refusal.
  await expect(ChargeAgent.putChargeInvoiceRefund(sheet.id!, signed)).rejects.toThrow("收费单已发生变化");
});

test("money of the insurance is refunded to the insurance, and completely if required", async () => {
  const { world } = await developmentService();
  const isatis = { keyId: "isatis", productId: goodsId("isatis"), unit: "盒", unitCount: 2 };
  const form = { keyId: "form", sourceFormType: ChargeSourceFormType.westernPrescription, chargeFormItems: [isatis] };
  const bill = sale({ chargeForms: [form] });
  // Asks the service for the price first, because `sold` takes the sum of the shares as the amount
  // due.
  const { chargeSheetSummary } = await ChargeAgent.postChargeInvoiceCalculate({ chargeForms: bill.chargeForms });
  const fee = chargeSheetSummary!.needPayFee!;
  const { id, dataSignature, chargeForms } = await sold(items([payHealthCard, fee]), bill);
  const line = chargeForms![0]!.chargeFormItems![0]!;
  // The amount follows the quantity: one of the two boxes gives back half the fee, both give back
  // all of it. The signature can be reused because the refused attempts leave the sheet unchanged.
  const refund = (unitCount: number, mode: PayMethod) =>
    ChargeAgent.putChargeInvoiceRefund(id!, {
      chargeForms: wanted(line, unitCount),
      combinedPayItems: items([mode, (fee * unitCount) / 2]),
      dataSignature: dataSignature!,
    });
  // Nothing was paid in cash, so nothing can be refunded in cash.
  await expect(refund(1, payCash)).rejects.toThrow("超过了该方式的收款金额");
  world.store(Properties).write("clinic", exampleClinics.riverside.clinicId, "clinicBasic.charge.shebao.allRefund", 1);
  const check = await ChargeAgent.checkChargeRefundPreCheck(id!, { chargeForms: wanted(line, 1) });
  expect(check!.rows).toMatchObject([{ type: PreCheckItemType.UNSELECTED_ALL, unitCount: 1 }]);
  await expect(refund(1, payHealthCard)).rejects.toThrow("需要全部退费");
  const { paymentSummaryInfos } = await refund(2, payHealthCard);
  expect(paymentSummaryInfos).toMatchObject([{ isCanRefund: 0, disableRefundCode: DisableRefundCode.refunded }]);
});

test("where refunds need approval, each approval is valid for one refund", async () => {
  const { world } = await developmentService();
  expect(await ChargeAgent.getChargeRefundAuditorList()).toEqual([]);
  world.store(Properties).write("clinic", exampleClinics.riverside.clinicId, "chargeConfig.refundCheckSwitch", 1);
  const [approver] = await ChargeAgent.getChargeRefundAuditorList();
  expect(approver).toMatchObject({ id: examplePeople.manager.id, mobile: "138****0006" });

  let sheet = await sold(items([payCash, 96]));
  // Loads the sheet before each attempt, so that the signature is current and a refusal can only
  // be due to the approval.
  const refund = async (refundCheckReq?: { accessToken: string; employeeId: string }) => {
    sheet = await ChargeAgent.getChargeInvoiceDetail(sheet.id!);
    return ChargeAgent.putChargeInvoiceRefund(sheet.id!, {
      chargeForms: wanted(linesOf(sheet)[0]!, 1),
      combinedPayItems: items([payCash, 48]),
      dataSignature: sheet.dataSignature!,
      ...(refundCheckReq && { refundCheckReq }),
    });
  };
  await expect(refund()).rejects.toThrow("审批已失效");
  const approval = await ClinicAgent.busAuthentication({
    businessType: EmployeeBusType.chargeRefund,
    businessId: sheet.id!,
    grantType: EmployeeBusAuthGrantType.PASSWORD,
    employeeId: approver!.id,
    password: "example",
  });
  expect((await refund(approval)).refundFee).toBe(48);
  // One jar could still be refunded here, but the approval was used up by the first refund.
  await expect(refund(approval)).rejects.toThrow("审批已失效");
});

test("a manager can correct the payment method, unless the money is in an account", async () => {
  const { id, chargeTransactions } = await sold(items([payCash, 60], [payMemberCard, 26.4]), hypertensive);
  const change = (index: number, changePayMode: PayMethod) => {
    // Marks one transaction and sets `false` on the others. This matters because `Object.assign`
    // changes the shared objects, and a mark from an earlier call would otherwise be sent again.
    const changed = chargeTransactions!.map((one, at) =>
      Object.assign(one, { changePayMode: at === index && changePayMode }),
    );
    return ChargeAgent.putChargePayMode({ chargeId: id!, chargeTransactions: changed, chargeComment: "选错了" });
  };
  await expect(change(0, payWechat)).rejects.toThrow("没有修改支付方式的权限");
  await signInAs("manager", "riverside");
  // The member card is refused in both directions: its share can't become another method, and cash
  // can't be turned into a payment by card.
  await expect(change(1, payWechat)).rejects.toThrow("不能修改支付方式");
  await expect(change(0, payMemberCard)).rejects.toThrow("不能修改支付方式");
  expect(await change(0, payWechat)).toMatchObject({
    chargeTransactions: [{ payMode: payWechat, amount: 60 }, { payMode: payMemberCard }],
    changePayModeRecords: [{ updatePayModeInfo: "现金60.00元改为微信", remark: "选错了" }],
  });
});

test("a payment that isn't recorded on its sheet is sent back only once", async () => {
  const { result } = await ChargeAgent.getChargeInvoiceList({ keyword: "郑浩然" });
  // The search can also find closed sheets, so the one that is still open is picked.
  const sheet = result!.find(({ isClosed }) => !isClosed)!;
  expect((await ChargeAgent.getChargeInvoiceDetail(sheet.id!)).isNotSheBaoAbnormal).toBe(true);
  expect(await ChargeAgent.getChargeSettlementExceptionList(sheet.id!)).toMatchObject([{ payMode: payKIVPay }]);
  const [stranded] = await ChargeAgent.getListAbnormaltransaction(sheet.id!);
  expect(stranded).toMatchObject({ chargeSheetId: sheet.id, payMode: payKIVPay, paidTime: expect.any(Date) });
  await ChargeAgent.dealAbnormalRefund(sheet.id!, stranded!.id!);
  // Sending the money back a second time must fail, and the payment must also have left the list.
  await expect(ChargeAgent.dealAbnormalRefund(sheet.id!, stranded!.id!)).rejects.toThrow("已退回");
  expect(await ChargeAgent.getListAbnormaltransaction(sheet.id!)).toEqual([]);
});
