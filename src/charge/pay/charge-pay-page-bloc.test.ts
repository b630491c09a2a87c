/*
 * Runs ChargePayPageBloc against a development service, whose stored data the tests also read and
 * change directly through its world. Dialogs, toasts and the navigator are mocks, so their return
 * values play the cashier, the member and the payer. A test usually loads a page with opened,
 * picks a method with choose, charges, waits for a state or for leaves, and then compares the
 * payments that the service has recorded. The network can be cut with lose, and the service's
 * clock moves only when a test changes now. Clean-up restores the network before it disposes the
 * blocs and signs out.
 */
import { signIn } from "@service/testing";
import { Payments } from "@service/world/charge/charge-payments";
import { linesOf } from "@service/world/charge/charge-sheets";
import { Charges } from "@service/world/charge/charges";
import { Properties } from "@service/world/clinic/properties";
import { Consultations } from "@service/world/consultation/consultations";
import { goodsId } from "@service/world/goods/example-goods";
import { Catalogue } from "@service/world/goods/goods";
import { examplePatients, type PatientKey } from "@service/world/patients/example-patients";
import { Patients } from "@service/world/patients/patients";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { Pharmacies } from "@service/world/stock/pharmacies";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { answerCall, developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType } from "@/data/goods/goods-types";
import { add } from "@/data/goods/quantities";
import { userCenter } from "@/user-center/user-center";
import { network } from "../../../host/modules/network";
import { ChargeAgent } from "../data/charge-agent";
import {
  ChargeFormItemStatus,
  ChargePayStatus,
  ChargeRoundingType,
  ChargeSourceFormType,
  ChargeStatus,
  PayMethod,
} from "../data/charge-codes";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { CombinedPayItem } from "../data/payment/combined-pay-item";
import { calculatingPrice, syncChargeInvoiceDetail } from "../utils/sheet-calculation";
import type { Bill, WaitingPayment } from "./bill";
import { ChargePayPageBloc, type State } from "./charge-pay-page-bloc";
import { DebtsBill } from "./debts-bill";
import { SheetBill } from "./sheet-bill";
import type { PaymentEnd } from "./waiting-payment-dialog";

// simulates the cashier, the member and the payer
const { left, toast, failed, asked, adjusted, password, waited } = vi.hoisted(() => ({
  left: vi.fn(),
  toast: vi.fn(async () => true),
  failed: vi.fn(async () => {}),
  asked: vi.fn(),
  adjusted: vi.fn(),
  password: vi.fn(),
  waited: vi.fn(),
}));
// Vitest moves vi.mock calls above the imports, which is why the functions used in them come from
// vi.hoisted: ordinary constants wouldn't be initialized yet.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: { pop: left } }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => ({
  LoadingDialog: class {
    show() {}
    hide() {}
    /**
     * Shares the mock with Toast.show, so "发药成功", which the bloc reports through LoadingDialog, is
     * found among the toasts.
     */
    success = toast;
  },
}));
// A test that sets no answer for asked gets undefined, which the bloc treats like a refusal
// because it compares with DialogIndex.positive.
vi.mock("./state-logo-dialog", () => ({ showStateLogoConfirmDialog: failed, showStateLogoQueryDialog: asked }));
vi.mock("./waiting-payment-dialog", () => ({ WaitingPaymentDialog: { show: waited } }));
vi.mock("./charge-pay-member-pwd-dialog", () => ({ ChargePayMemberPwdDialog: { show: password } }));
vi.mock("../view/charge-pay-adjust-fee-dialog", () => ({ ChargePayAdjustFeeDialog: { show: adjusted } }));

const { payCash, payWechat, payMemberCard, payKIVPay, payThirdCardPay, payOwe, payHealthCard } = PayMethod;
const aPayersCode = "1234567890123456";

failOnLeaks();
/**
 * Filled by opened and emptied in afterEach, so that a bloc is disposed even if its test fails
 * halfway.
 */
const open: ChargePayPageBloc[] = [];
/**
 * The fetch from before a test replaces it. Simulated losses pass other requests on to it, and
 * putting it back restores the connection.
 */
const online = network.fetch;
/** The service's clock stands still: a payer confirms when it is put forward. */
let now: number;

beforeEach(async () => {
  resetHost();
  vi.resetAllMocks();
  // Answers the scans for the payer's code; a test can register another code afterwards.
  answerCall("Scanner", "scan", () => aPayersCode);
  now = Date.now();
  // Reads the variable at the time of the call, so a test moves the service's clock by changing
  // now.
  (await developmentService()).world.settings.now = () => now;
  await signInAs("cashier");
});
afterEach(async () => {
  // Comes first, so that disposing and signing out don't run into a connection that the test has
  // cut.
  network.fetch = online;
  for (const bloc of open.splice(0)) bloc.dispose();
  await signOut();
});

/** Simulates lost requests, or lost replies, for matching URLs. */
function lose(path: RegExp, when: "on the way" | "on the way back"): void {
  // "on the way" throws before the service sees the request, so nothing has happened there. "on
  // the way back" lets the service finish its work first, so a payment can exist although the page
  // gets an error. A second call replaces the first rule instead of adding to it, because both
  // fall back on online.
  network.fetch = async (request) => {
    if (!path.test(request.url)) return online(request);
    if (when === "on the way back") await online(request);
    throw new Error("no connection");
  };
}

async function opened(bill: Bill): Promise<ChargePayPageBloc> {
  const bloc = new ChargePayPageBloc(bill);
  open.push(bloc);
  await vi.waitFor(() => expect(bloc.currentState.loading).toBe(false));
  // A failed load also ends with loading set to false, so the wait above doesn't notice it.
  expect(bloc.currentState.loadingError).toBeUndefined();
  return bloc;
}

/** The open bill of today's visit. */
async function billOf(patient: PatientKey): Promise<SheetBill> {
  const { result = [] } = await ChargeAgent.getChargeInvoiceList({ limit: 100, status: [ChargeStatus.unCharged] });
  const rows = result.filter((one) => one.patient?.name === examplePatients[patient].name);
  const sheets = await Promise.all(rows.map(({ id }) => ChargeAgent.getChargeInvoiceDetail(id!)));
  // Takes the dearest of the patient's open bills: amounts of 20 and 90 would give the one with
  // 90. If there is none, feeOf fails on undefined and the test stops here.
  const sheet = sheets.sort((a, b) => feeOf(b) - feeOf(a))[0]!;
  // Built from freshly loaded data, so two calls for one patient give two independent views of the
  // same bill, like two cashiers at two devices.
  return new SheetBill({ chargeInvoiceDetailData: sheet, receivableFee: feeOf(sheet) });
}
const feeOf = ({ chargeSheetSummary }: ChargeInvoiceDetailData) => chargeSheetSummary!.needPayFee!;

/** Two jars at 48 yuan, sold on this device. */
async function aSale(localDraftId = "draft"): Promise<SheetBill> {
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    localDraftId,
    status: ChargeStatus.draft,
    chargeForms: [
      {
        sourceFormType: ChargeSourceFormType.goods,
        chargeFormItems: [{ productId: goodsId("pearSyrup"), unitCount: 2 }],
      },
    ],
  });
  // The new sheet has no summary yet. Its calculated prices must be written into it before feeOf
  // can read what is due, here 2 × 48 = 96.
  syncChargeInvoiceDetail(sheet, await calculatingPrice(sheet));
  return new SheetBill({ chargeInvoiceDetailData: sheet, receivableFee: feeOf(sheet), directCharge: true });
}

/**
 * Looks the method up in the present state, so the page must be loaded. After a part payment the
 * bloc reloads its methods and drops the selection, and the test has to choose again.
 */
const choose = (bloc: ChargePayPageBloc, mode: PayMethod) =>
  bloc.requestUpdatePayMethod(bloc.currentState.payMethods.find(({ method }) => method === mode)!);
/** Charges as soon as the step before has ended: until then, taps are ignored. */
const charge = async (bloc: ChargePayPageBloc) => {
  // hasUnsavedWork is the bloc's isCharging. A tap during that time is dropped and not queued, so
  // without the wait the test would hang on a payment that was never started.
  await vi.waitFor(() => expect(bloc.hasUnsavedWork).toBe(false));
  bloc.requestCharge();
};
const when = (bloc: ChargePayPageBloc, isSo: (state: State) => unknown) =>
  vi.waitFor(() => expect(isSo(bloc.currentState)).toBeTruthy());
/**
 * Compares the whole result, so a page that also reported isRepriced would fail, and so would one
 * that closed twice.
 */
const leaves = (isPaid: boolean, id: string | undefined) =>
  vi.waitFor(() => expect(left).toHaveBeenCalledExactlyOnceWith({ isPaid, chargeSheetId: id }));
/**
 * Asks the service and not the bloc, so that the test sees what was really recorded, in the
 * service's order.
 */
const paymentsOf = async (id: string | undefined) =>
  (await ChargeAgent.getChargeInvoiceDetail(id!)).chargeTransactions!.map(({ payMode, amount }) => [payMode, amount]);

test("a bill is paid in parts, each of them once, and the page goes with the last", async () => {
  const bill = await billOf("hypertensive");
  const bloc = await opened(bill);
  const { receivablePrice: due, payMethods } = bloc.currentState;
  const card = payMethods.find(({ method }) => method === payThirdCardPay)!;
  expect(card.availableBalance).toBe(450);

  bloc.requestUpdatePayMethod(card);
  bloc.requestUpdateCashPrice(100);
  bloc.requestToggleSendDrugSwitch(true);
  await when(bloc, ({ cashPrice }) => cashPrice === 100);
  // The switch is on, but 100 is only a part of the bill, so nothing may be handed out yet. The
  // choice isn't lost: the last payment does it, as the toast at the end shows.
  expect(bloc.currentState).toMatchObject({ canSendDrug: false, isSendingDrug: false });
  // The spy still calls the real method and merely counts.
  const sent = vi.spyOn(ChargeAgent, "putChargeInvoicePaid");
  // The first tap sets isCharging before it waits for anything, and _mapEventCharge returns at
  // once while that is set, so one request is sent.
  for (let press = 0; press < 3; press++) bloc.requestCharge();
  const rest = add(due, -100);
  await when(bloc, ({ receivablePrice }) => receivablePrice === rest);
  expect(sent).toHaveBeenCalledOnce();
  expect(left).not.toHaveBeenCalled();

  const { payMethods: remaining } = bloc.currentState;
  // The reload after the part payment keeps the used card in mind and gives it a disabledReason.
  // It is found by id because the list holds new objects.
  expect(remaining.find(({ id }) => id === card.id)!.disabledReason).toBeTruthy();
  // Without a newly typed amount, the bloc proposes the whole rest as far as the method can pay
  // it.
  choose(bloc, payWechat);
  bloc.requestCharge();
  await leaves(true, bill.sheetId);
  expect(await paymentsOf(bill.sheetId)).toEqual([
    [payThirdCardPay, 100],
    [payWechat, rest],
  ]);
  expect(toast).toHaveBeenCalledWith("发药成功");
});

test("where a pharmacy hands out by itself, no payment does, not even one that was begun before", async () => {
  const { world } = await developmentService();
  const { clinicId } = exampleClinics.riverside;
  const [pharmacy] = world.store(Pharmacies).of(clinicId);
  // Has a draft id of its own, so that the service doesn't take the second sale for this one.
  const handedOut = await opened(await aSale("first"));
  handedOut.requestToggleSendDrugSwitch(true);
  choose(handedOut, payCash);
  handedOut.requestCharge();
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith("发药成功"));

  const bill = await aSale();
  const bloc = await opened(bill);
  bloc.requestToggleSendDrugSwitch(true);
  // Makes sure that the page intends to hand out before the pharmacy's setting changes behind its
  // back.
  await when(bloc, ({ isSendingDrug }) => isSendingDrug);
  // Changed after the page was loaded, so the payment is still sent with the wish to dispense, and
  // only the later question to the service shows that nothing went out.
  pharmacy!.externalPharmacyConfig.chargeDisableAutoDispense = 1;
  choose(bloc, payCash);
  bloc.requestCharge();
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith("收费成功，药品尚未发出", expect.anything()));
  const sale = world.store(Charges).find(clinicId, bill.sheetId)!;
  // The sale is paid, but its single line has a dispensed count of 0.
  expect(linesOf(sale).map(({ dispensedCount }) => dispensedCount)).toEqual([0]);

  await userCenter.getInventoryChainConfig(false);
  // A page that is loaded after the change takes the pharmacies from the configuration and no
  // longer finds medicines to hand out.
  expect((await opened(await aSale())).currentState.hasMedicines).toBe(false);
});

// The first row is the base case. The second changes just the state to refunded, the third just
// the type of the goods inside the deal, and either is enough to turn the answer to false.
test.each([
  [true, GoodsType.medicine, ChargeFormItemStatus.charged],
  [false, GoodsType.medicine, ChargeFormItemStatus.chargeBack],
  [false, GoodsType.treatment, ChargeFormItemStatus.charged],
])(
  "the pharmacy has something to hand out: %s, for a deal of goods of type %i in state %i",
  (expected, type, status) => {
    const refundable = { canRefundUnitCount: 1, canRefundDoseCount: 1 };
    const deal = { productType: GoodsType.package, status, productInfo: { children: [{ type }] }, ...refundable };
    const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, { chargeForms: [{ chargeFormItems: [deal] }] });
    // No pharmacies are passed, so the answer rests on the lines of the sheet alone.
    expect(new SheetBill({ chargeInvoiceDetailData: sheet }).hasMedicinesFrom([])).toBe(expected);
  },
);

test("after a lost reply the service is asked what became of the payment, and nothing is paid twice", async () => {
  const bill = await billOf("hypertensive");
  const bloc = await opened(bill);
  const { receivablePrice } = bloc.currentState;
  choose(bloc, payCash);
  // without a connection, the result stays unknown
  asked.mockResolvedValue(DialogIndex.negative);
  // The pattern covers the payment and also the question about its outcome, so the bloc can't
  // settle the matter and has to ask the cashier.
  lose(/\/charge\//, "on the way");
  bloc.requestCharge();
  await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce());
  expect(bloc.currentState.isUnconfirmed).toBe(true);

  // another tap doesn't pay again, but asks for the result
  network.fetch = online;
  // Because isUnconfirmed is set, this tap leads to confirm and not to charge. The service knows
  // of no payment, so the cashier is told and may start afresh.
  bloc.requestCharge();
  await vi.waitFor(() => expect(failed).toHaveBeenCalledOnce());
  expect(failed.mock.lastCall).toMatchObject([{ title: "没有收到款项，请核对后重新收款" }]);
  expect(await paymentsOf(bill.sheetId)).toEqual([]);

  // Cuts only replies to URLs that end in /paid. The payment is recorded, its reply is lost, and
  // the question about the outcome gets through and finds it.
  lose(/\/paid$/, "on the way back");
  bloc.requestCharge();
  await leaves(true, bill.sheetId);
  expect(await paymentsOf(bill.sheetId)).toEqual([[payCash, receivablePrice]]);
});

test.each(["takes a part", "takes all", "deletes the bill"])(
  "a lost payment never counts as paid: a colleague %s",
  async (what) => {
    const bill = await billOf("hypertensive");
    const bloc = await opened(bill);
    choose(bloc, payCash);
    asked.mockResolvedValue(DialogIndex.negative);
    lose(/\/charge\//, "on the way");
    bloc.requestCharge();
    await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce());

    const { world } = await developmentService();
    const { clinicId } = exampleClinics.riverside;
    const { employee } = world.store(People).member(examplePeople.manager.id, clinicId)!;
    const sheet = world.store(Charges).find(clinicId, bill.sheetId)!;
    // A colleague pays either everything or 50, in cash like the cashier's lost attempt, so the
    // method alone can't tell the two payments apart.
    const combinedPayItems = [{ payMode: payCash, amount: what === "takes all" ? bill.due : 50 }];
    // Works on the service's store directly, so the open page hears nothing of it.
    if (what === "deletes the bill") world.store(Charges).remove(sheet);
    else world.store(Payments).pay(sheet, { combinedPayItems, dataSignature: sheet.signature }, employee);
    network.fetch = online;
    bloc.requestCharge();
    // Even a bill that is now fully paid gives false, since this page's money never arrived. The
    // id is still returned, so that the opener loads the bill again.
    await leaves(false, bill.sheetId);
    expect(toast).not.toHaveBeenCalled();
  },
);

test("a request that arrives late pays the bill, and the cashier's second one doesn't", async () => {
  const bill = await billOf("hypertensive");
  const bloc = await opened(bill);
  choose(bloc, payCash);
  await when(bloc, ({ isReady }) => isReady);
  let late: Request | undefined;
  network.fetch = async (request) => {
    // Holds back the first payment only. Once late is set, all requests pass, including the
    // cashier's second payment.
    if (late || !request.url.endsWith("/paid")) return online(request);
    late = request;
    throw new Error("no connection");
  };
  bloc.requestCharge();
  // The outcome was asked for while the first request was still missing, so the page rightly
  // reports that no money came.
  await vi.waitFor(() => expect(failed).toHaveBeenCalledOnce());
  await online(late!);
  // hasLostReply stays set after that report. A refusal of this second request therefore leads to
  // confirm again, which finds the late payment, and the page closes as paid.
  bloc.requestCharge();
  await leaves(true, bill.sheetId);
  expect(await paymentsOf(bill.sheetId)).toHaveLength(1);
});

test("a sale whose reply was lost is found by the draft that it came from", async () => {
  const bill = await aSale();
  const bloc = await opened(bill);
  expect(bloc.currentState.payMethods.map(({ method }) => method)).not.toContain(payOwe);
  choose(bloc, payCash);
  lose(/direct-paid/, "on the way back");
  bloc.requestCharge();
  await vi.waitFor(() => expect(left).toHaveBeenCalled());
  // The reply with the new sale's id was lost, so the test can't know it beforehand and reads it
  // from what the page returned.
  const { isPaid, chargeSheetId } = left.mock.lastCall![0];
  expect([isPaid, await paymentsOf(chargeSheetId)]).toEqual([true, [[payCash, 96]]]);
});

test.each(["gives up", "lacks the money"])("a sale whose payer %s stands on hold from then on", async (what) => {
  if (what === "lacks the money") answerCall("Scanner", "scan", () => "1234567890123450");
  const bloc = await opened(await aSale());
  choose(bloc, payKIVPay);
  waited.mockImplementationOnce(async (payment: WaitingPayment) => {
    await payment.cancel();
    return { payStatus: ChargePayStatus.failed, isCancelled: true };
  });
  bloc.requestCharge();
  // requestBack does nothing while a charge is running, so it is repeated until the page has
  // closed.
  await vi.waitFor(() => {
    bloc.requestBack();
    expect(left).toHaveBeenCalled();
  });
  const { isPaid, chargeSheetId } = left.mock.lastCall![0];
  const { isNetworkDraft } = await ChargeAgent.getChargeInvoiceDetail(chargeSheetId);
  // The sale wasn't paid, yet it has an id at the service now. The bloc returns a result because
  // that id differs from the one it started with.
  expect([isPaid, isNetworkDraft]).toEqual([false, true]);
});

test("a scanned payment that is cancelled leaves the page as it was, and the next one pays", async () => {
  const bill = await billOf("hypertensive");
  const bloc = await opened(bill);
  choose(bloc, payKIVPay);
  await when(bloc, ({ isReady }) => isReady);
  // Sets what the payer does in the next waiting dialog only, so the three attempts each get their
  // own script.
  const decide = (decision: (payment: WaitingPayment) => Promise<PaymentEnd>) =>
    waited.mockImplementationOnce((payment: WaitingPayment) => decision(payment));

  decide(async (payment) => {
    expect((await payment.status())!.payStatus).toBe(ChargePayStatus.waiting);
    await payment.renew();
    await payment.cancel();
    // isCancelled keeps settle from showing the failure dialog, which is why failed is never
    // called in this test.
    return { payStatus: ChargePayStatus.failed, isCancelled: true };
  });
  bloc.requestCharge();
  await vi.waitFor(() => expect(waited).toHaveBeenCalledOnce());

  // the reply is lost, but the waiting payment can still be followed and cancelled
  lose(/\/paid$/, "on the way back");
  decide(async (payment) => {
    // The lost reply would have carried the waitingId. The bloc learns from the outcome that a
    // payment is waiting and follows it without that id.
    expect((await payment.status())!.payStatus).toBe(ChargePayStatus.waiting);
    await payment.cancel();
    expect((await payment.status())!.payStatus).toBe(ChargePayStatus.failed);
    return { payStatus: ChargePayStatus.failed, isCancelled: true };
  });
  await charge(bloc);
  await vi.waitFor(() => expect(waited).toHaveBeenCalledTimes(2));

  network.fetch = online;
  decide(async (payment) => {
    // Two seconds on the service's clock are enough for the payer to confirm, so the next status
    // is the final one.
    now += 2000;
    return (await payment.status())!;
  });
  await charge(bloc);
  await vi.waitFor(() => expect(waited).toHaveBeenCalledTimes(3));
  await leaves(true, bill.sheetId);
  expect(failed).not.toHaveBeenCalled();
  expect(await paymentsOf(bill.sheetId)).toHaveLength(1);
});

test("a bargain over the whole bill is what there is to pay; a refusal is told in the service's words", async () => {
  const { world } = await developmentService();
  // Has to be written before the page opens, because the bloc reads the password setting only
  // while loading.
  world.store(Properties).write("chain", exampleClinics.riverside.chainId, "crm.patient.enableMemberPassword", 1);
  const bill = await billOf("hypertensive");
  const regular = bill.due;
  const bloc = await opened(bill);
  expect(bloc.currentState.canBargain).toBe(true);
  adjusted.mockResolvedValueOnce(150);
  bloc.requestAdjustmentFee();
  await when(bloc, ({ receivablePrice }) => receivablePrice === 150);
  expect(adjusted).toHaveBeenCalledWith({ receivableSrcPrice: regular, currentPrice: regular });
  // The bargain lowers what is due to 150, while the regular price stays available for another
  // adjustment.
  expect(bill.regularPrice).toBe(regular);

  choose(bloc, payMemberCard);
  // The mocked dialog skips its own check, so the wrong password reaches the service with the
  // payment and is refused there.
  password.mockResolvedValueOnce("000000");
  bloc.requestCharge();
  await vi.waitFor(() => expect(failed).toHaveBeenCalled());
  expect(failed.mock.lastCall).toMatchObject([{ title: "会员卡密码错误" }]);
  // The example patient's password is the last six digits of his mobile number.
  password.mockResolvedValueOnce(examplePatients.hypertensive.mobile.slice(-6));
  await charge(bloc);
  await vi.waitFor(() => expect(password).toHaveBeenCalledTimes(2));
  await leaves(true, bill.sheetId);
  expect(await paymentsOf(bill.sheetId)).toEqual([[payMemberCard, 150]]);
});

test("a member pays the rest of a bill from his balance with his password too", async () => {
  const { world } = await developmentService();
  world.store(Properties).write("chain", exampleClinics.riverside.chainId, "crm.patient.enableMemberPassword", 1);
  const bill = await billOf("hypertensive");
  const bloc = await opened(bill);
  // Calculated before the first payment, because bill.due falls by 100 as soon as the bill is
  // reloaded.
  const rest = add(bill.due, -100);
  choose(bloc, payCash);
  bloc.requestUpdateCashPrice(100);
  bloc.requestCharge();
  await when(bloc, ({ receivablePrice }) => receivablePrice === rest);
  choose(bloc, payMemberCard);
  // The reload between the payments leaves needsMemberPassword as it was, so the second payment
  // asks for the password as the first would have done.
  password.mockResolvedValueOnce(examplePatients.hypertensive.mobile.slice(-6));
  bloc.requestCharge();
  await leaves(true, bill.sheetId);
  expect(await paymentsOf(bill.sheetId)).toEqual([
    [payCash, 100],
    [payMemberCard, rest],
  ]);
});

test("a cashier sees what is left on a card that was used elsewhere meanwhile, and takes that", async () => {
  const { world } = await developmentService();
  const bill = await billOf("hypertensive");
  const rest = add(bill.due, -35);
  const bloc = await opened(bill);
  choose(bloc, payMemberCard);
  const patient = world.store(Patients).find(exampleClinics.riverside.chainId, bill.memberId)!;
  // The balance is now 30 + 5 = 35, which is why the rest was calculated as the amount due less
  // 35. The page still shows the earlier balance.
  Object.assign(patient.membership!, { principal: 30, present: 5 });
  bloc.requestCharge();
  await vi.waitFor(() => expect(failed).toHaveBeenCalledOnce());
  expect(failed.mock.lastCall).toMatchObject([{ title: "会员卡余额不足" }]);
  // After the refusal the bloc has loaded the cards again, kept the selection and lowered the
  // amount to 35. The second tap sends that, and the page stays open for the rest.
  await charge(bloc);
  await vi.waitFor(() => expect(bloc.currentState.receivablePrice).toBe(rest));
  expect(await paymentsOf(bill.sheetId)).toEqual([[payMemberCard, 35]]);
});

test("who comes second with a bill that a colleague has charged is told so, and led back to it", async () => {
  const [bill, sameBill] = [await billOf("hypertensive"), await billOf("hypertensive")];
  const [first, second] = [await opened(bill), await opened(sameBill)];
  choose(first, payCash);
  first.requestCharge();
  await vi.waitFor(() => expect(left).toHaveBeenCalledOnce());
  // Forgets the first page's closing, so that leaves counts the second one alone.
  left.mockClear();
  choose(second, payCash);
  second.requestCharge();
  await leaves(false, bill.sheetId);
  expect(failed).toHaveBeenCalledOnce();
});

test.each([
  ["the rest", { checked: false }],
  ["fewer", { unitCount: 1 }],
])("what a nurse carries out while the patient pays for %s goes back on the bill", async (_, change) => {
  const nurse = await signInAs("nurse");
  // The app works as the cashier again, while the nurse's own connection is kept for the call
  // below.
  await signInAs("cashier");
  const { sheetId } = await billOf("member");
  const sheet = await ChargeAgent.getChargeInvoiceDetail(sheetId!);
  const lines = sheet.chargeForms!.flatMap(({ chargeFormItems = [] }) => chargeFormItems);
  const needles = lines.find(({ name }) => name === "针刺治疗")!;
  Object.assign(needles, change);
  // The amount must fit the reduced selection, or the bill would be turned down for its price and
  // not for the nurse's work.
  syncChargeInvoiceDetail(sheet, await calculatingPrice(sheet));
  const bloc = await opened(new SheetBill({ chargeInvoiceDetailData: sheet, receivableFee: feeOf(sheet) }));
  // Two treatments are carried out after the page was opened, more than the one or none that the
  // patient is about to pay for. The bloc notices before it sends any money request.
  await nurse.put(`nurse/execute/${needles.id}`, { count: 2, executorId: examplePeople.nurse.id });
  choose(bloc, payCash);
  bloc.requestCharge();
  await leaves(false, sheetId);
  expect(failed).toHaveBeenCalledOnce();
  expect(await paymentsOf(sheetId)).toEqual([]);
});

test("when the clinic rounds differently by now, the cashier is asked once more, with the new amount", async () => {
  const bill = await billOf("hypertensive");
  const bloc = await opened(bill);
  const rounded = Math.ceil(bill.due);
  // Guards the test itself: with a whole number of yuan, rounding up would change nothing. An
  // amount of 80.5, for example, would become 81.
  expect(rounded).not.toBe(bill.due);
  const { clinicId } = exampleClinics.riverside;
  const { world } = await developmentService();
  world.store(Properties).write("clinic", clinicId, "chargeConfig.roundingType", ChargeRoundingType.upToYuan);
  // The cashier agrees to go on. He had typed no amount, so the bloc raises the payment to the new
  // total and charges again.
  asked.mockResolvedValueOnce(DialogIndex.positive);
  choose(bloc, payCash);
  bloc.requestCharge();
  await leaves(true, bill.sheetId);
  expect(asked).toHaveBeenCalledWith(expect.objectContaining({ content: `现在应收¥${rounded}.00` }));
  expect(await paymentsOf(bill.sheetId)).toEqual([[payCash, rounded]]);
});

test("a total that was agreed on is paid, although a part of it costs something else by now", async () => {
  const bill = await billOf("hypertensive");
  await bill.bargain(50);
  const bloc = await opened(bill);
  const { world } = await developmentService();
  // Raises the question whether a changed part reopens the agreed total. The bloc compares totals,
  // finds 50 on both sides and sends the same payment again without asking.
  world.store(Catalogue).find(goodsId("amlodipine"))!.packagePrice = 20;
  choose(bloc, payCash);
  bloc.requestCharge();
  await leaves(true, bill.sheetId);
  expect([asked, failed].map(({ mock }) => mock.calls)).toEqual([[], []]);
  expect(await paymentsOf(bill.sheetId)).toEqual([[payCash, 50]]);
});

test("what was ordered after a payment follows the clinic's rounding too", async () => {
  const first = await billOf("hypertensive");
  const { sheetId } = first;
  // Paid through the bill itself, without a page, because only the state afterwards matters here.
  await first.pay({ item: new CombinedPayItem(payCash, undefined, first.due), comment: "", dispensing: false });
  const { world } = await developmentService();
  const { clinicId } = exampleClinics.riverside;
  const { patient, order } = world.store(Charges).find(clinicId, sheetId)!;
  const visit = world.store(Consultations).findByOrder(order!)!;
  // a massage at 98 yuan, less the member's discount
  const productForms = [{ productFormItems: [{ goodsId: goodsId("massage"), unitCount: 1 }] }];
  const ordered = { ...visit.sheet, productForms: [...(visit.sheet as any).productForms, ...productForms] };
  // Finishing the visit again with one more form adds to the paid bill, so it counts as partly
  // charged and only the massage is due.
  world.store(Consultations).finish(visit, { patient: patient!, doctor: visit.doctor!, sheet: ordered });
  const sheet = await ChargeAgent.getChargeInvoiceDetail(sheetId!);
  expect(sheet.status).toBe(ChargeStatus.partCharged);
  const bill = new SheetBill({ chargeInvoiceDetailData: sheet, receivableFee: feeOf(sheet) });
  const bloc = await opened(bill);
  world.store(Properties).write("clinic", clinicId, "chargeConfig.roundingType", ChargeRoundingType.upToYuan);
  // Only the open rest is rounded; what was paid before keeps its amount.
  const rounded = Math.ceil(bill.due);
  expect(rounded).not.toBe(bill.due);
  asked.mockResolvedValueOnce(DialogIndex.positive);
  choose(bloc, payCash);
  bloc.requestCharge();
  await leaves(true, sheetId);
  expect(asked).toHaveBeenCalledWith(expect.objectContaining({ content: `现在应收¥${rounded}.00` }));
  // The first payment comes earlier in the list, so only the last entry is compared.
  expect((await paymentsOf(sheetId)).at(-1)).toEqual([payCash, rounded]);
});

test("several debts are repaid together, and a lost reply doesn't repay them again", async () => {
  const patientId = examplePatients.pregnant.id;
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    patient: { id: patientId },
    chargeForms: [{ chargeFormItems: [{ productId: goodsId("pearSyrup"), unitCount: 1 }] }],
  });
  const combinedPayItems = [new CombinedPayItem(payOwe, undefined, 48)];
  // Buys a jar on credit, which gives the patient a second debt beside the one from the example
  // data.
  await ChargeAgent.postChargeInvoiceDirectPaid({ sheet, combinedPayItems, receivableFee: 48 });
  const { rows = [] } = (await ChargeAgent.getOweStayPaidList(patientId))!;
  expect(rows).toHaveLength(2);
  const bill = new DebtsBill(rows);
  const bloc = await opened(bill);
  const { payMethods, receivablePrice } = bloc.currentState;
  // A debt can't be settled by owing again, so that method is missing, while the health card is
  // listed but disabled.
  expect(payMethods.map(({ method }) => method)).not.toContain(payOwe);
  expect(payMethods.find(({ method }) => method === payHealthCard)!.disabledReason).toBeTruthy();

  choose(bloc, payCash);
  bloc.requestUpdateCashPrice(10);
  lose(/combine-paid/, "on the way back");
  bloc.requestCharge();
  // The price falls by 10 once: the bloc learns from the outcome that the lost payment arrived and
  // doesn't send it again.
  await when(bloc, (state) => state.receivablePrice === add(receivablePrice, -10));
  network.fetch = online;
  choose(bloc, payCash);
  await charge(bloc);
  await vi.waitFor(() => expect(left).toHaveBeenCalledOnce());
  expect((await ChargeAgent.getOweStayPaidList(patientId))!.rows).toEqual([]);
});

test("a bill that is bargained or partly paid doesn't count as one with other prices", async () => {
  const visit = await billOf("hypertensive");
  for (const bill of [visit, await aSale()]) {
    await bill.bargain(50);
    // A false from reprice matters in refuse: the bloc then shows the refusal itself and doesn't
    // ask the cashier to accept a new amount.
    expect([bill.due, await bill.reprice()]).toEqual([50, false]);
  }
  await visit.pay({ item: new CombinedPayItem(payCash, undefined, 20), comment: "", dispensing: false });
  await visit.reload();
  // After the reload 50 - 20 = 30 is left of the agreed total, and the part payment isn't mistaken
  // for a change of price.
  expect([visit.due, await visit.reprice()]).toEqual([30, false]);
});

test("a debt that was repaid in part elsewhere isn't asked for again as it was", async () => {
  const { rows = [] } = (await ChargeAgent.getOweStayPaidList(examplePatients.pregnant.id))!;
  const bill = new DebtsBill(rows);
  const bloc = await opened(bill);
  const item = new CombinedPayItem(payCash, undefined, 10);
  // A second bill over the same debts repays 10 elsewhere, while the open page goes on showing the
  // full amount.
  await new DebtsBill(rows).pay({ item, comment: "", dispensing: false });
  choose(bloc, payCash);
  await when(bloc, ({ cashPrice }) => cashPrice === bill.due);
  bloc.requestCharge();
  await leaves(false, bill.sheetId);
});

test("a repayment that never arrived isn't taken for a colleague's", async () => {
  const { rows = [] } = (await ChargeAgent.getOweStayPaidList(examplePatients.pregnant.id))!;
  const bill = new DebtsBill(rows);
  const bloc = await opened(bill);
  const colleague = signIn(await developmentService(), "manager");
  vi.spyOn(ChargeAgent, "putChargeOwePaid").mockImplementationOnce(async (body) => {
    // The colleague sends the very same body, and the page's own request fails without arriving.
    // The service thus holds a payment that matches in amount and method but isn't the cashier's.
    await colleague.put(`charge/owe/${rows[0]!.id}/paid`, { chargeComment: "", ...body });
    throw new Error("no connection");
  });
  choose(bloc, payCash);
  await when(bloc, ({ cashPrice }) => cashPrice === bill.due);
  bloc.requestCharge();
  await leaves(false, bill.sheetId);
  // The debts are gone all the same, so a page that looked only at what is left would have
  // reported success.
  expect((await ChargeAgent.getOweStayPaidList(examplePatients.pregnant.id))!.rows).toEqual([]);
});

test("a repayment whose payer doesn't decide gets more time, and can be given up", async () => {
  const { rows = [] } = (await ChargeAgent.getOweStayPaidList(examplePatients.pregnant.id))!;
  const bill = new DebtsBill(rows);
  const item = new CombinedPayItem(payKIVPay, undefined, bill.due, undefined, undefined, "1234567890123459");
  const { payStatus, waitingId } = await bill.pay({ item, comment: "", dispensing: false });
  expect(payStatus).toBe(ChargePayStatus.waiting);
  // The same object that the page would give to the waiting dialog, used here directly.
  const payment = bill.waiting(waitingId);
  await payment.renew();
  await payment.cancel();
  expect(await payment.status()).toMatchObject({ payStatus: ChargePayStatus.failed, message: "已取消支付" });
});
