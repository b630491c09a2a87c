/*
 * Runs the payment bloc against the development service, with navigation, dialogs, toasts and the
 * two wallet screens replaced by mocks. `open` creates a bill that the patient has paid and starts
 * the bloc on its unpaid pharmacy orders. The tests then send requests to the bloc, wait for the
 * mocks to be called, and check the result in the service's own stores. `scan` plays the payer
 * wherever a code is shown.
 */
import { Payments } from "@service/world/charge/charge-payments";
import { needPay } from "@service/world/charge/charge-sheets";
import { Charges } from "@service/world/charge/charges";
import { goodsId } from "@service/world/goods/example-goods";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { PharmacyOrders } from "@service/world/pharmacy/pharmacy-orders";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PharmacyType } from "@/data/goods/goods-types";
import { UsageScopeId } from "@/data/medicine/air-pharmacy-codes";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { network } from "../../../host/modules/network";
import { ChargeInvoiceType, ChargeSourceFormType, PayMethod, WalletPayMode } from "../data/charge-codes";
import { type CodePayment, rechargeByCode } from "../wallet/code-payments";
import { ChargeAirPharmacyPayPageBloc } from "./charge-air-pharmacy-pay-page-bloc";

/**
 * `vi.mock` factories are moved above the imports, so the mocks they use must be created by
 * `vi.hoisted` to exist by then.
 */
const { left, popUntil, toast, told, asked, scanCode, recharge } = vi.hoisted(() => ({
  left: vi.fn(),
  popUntil: vi.fn(),
  toast: vi.fn(async () => true),
  told: vi.fn(async () => {}),
  asked: vi.fn(),
  scanCode: vi.fn(),
  recharge: vi.fn(),
}));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: { pop: left, popUntil } }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
vi.mock("@/base-ui/dialog/confirm-dialog", () => ({
  showConfirmDialog: told,
  showQueryDialog: asked,
  DialogIndex: { positive: 0, negative: 1 },
}));
vi.mock("../wallet/create-pay-qr-view", () => ({ CreatePayQrView: { show: scanCode } }));
vi.mock("../wallet/re-charge-pay-page", () => ({ ReChargePayPage: { show: recharge } }));

failOnLeaks();
/**
 * Kept so that `afterEach` can undo the replacement that the lost-reply test makes.
 */
const online = network.fetch;
let bloc: ChargeAirPharmacyPayPageBloc;

beforeEach(async () => {
  resetHost();
  vi.clearAllMocks();
  await signInAs("cashier");
});
afterEach(async () => {
  network.fetch = online;
  bloc.dispose();
  await signOut();
});

const soon = <T>(check: () => T) => vi.waitFor(check);

/** Opens the page for an order with this weight of herbs, which the patient has already paid. */
async function open(unitCount: number, shouldBackToChargeListPage = false) {
  const { world } = await developmentService();
  const clinic = world.store(People).clinic(exampleClinics.riverside.clinicId)!;
  const sale = world.store(Charges).blank(clinic, ChargeInvoiceType.retail);
  const herbs = {
    sourceFormType: ChargeSourceFormType.airPharmacy,
    pharmacyType: PharmacyType.air,
    vendorId: "pharmacy-yunling",
    usageScopeId: UsageScopeId.daFen,
    chargeFormItems: [{ productId: goodsId("astragalus"), unit: "g", unitCount, checked: true }],
  };
  // The bill has to be committed with its herbs before it is paid, since `needPay` below reads the
  // amount from it.
  world.store(Charges).commit(sale, world.store(Charges).revised(sale, { chargeForms: [herbs] }));
  const combinedPayItems = [{ payMode: PayMethod.payCash, amount: needPay(sale) }];
  const cashier = world.store(People).employee(examplePeople.cashier.id)!;
  world.store(Payments).pay(sale, { combinedPayItems, dataSignature: sale.signature }, cashier);
  const orders = world.store(PharmacyOrders);
  const ids = orders.unpaidOf(sale).map(({ id }) => id);
  bloc = new ChargeAirPharmacyPayPageBloc(ids, shouldBackToChargeListPage);
  // The constructor has already begun to load; waiting for a fee makes sure that the tests start
  // with an order in the state.
  await soon(() => expect(bloc.currentState.airPharmacyPay?.totalFee).toBeGreaterThan(0));
  // Both functions read the service's stores afresh at each call, so they show what was really
  // booked, not what the page believes.
  return { balance: () => orders.balanceOf(clinic), unpaid: () => orders.unpaidOf(sale) };
}

/** Simulates a payer who scans the code. */
async function scan(payment: CodePayment): Promise<true> {
  // The code has to be requested before anybody can pay by it. The first check still says unpaid;
  // after that the payment is polled every 200 ms until it is paid.
  expect(await payment.request()).toContain("https://");
  expect(await payment.isPaid()).toBe(false);
  await vi.waitFor(async () => expect(await payment.isPaid()).toBe(true), { interval: 200 });
  return true;
}

test("pays from the wallet once, also when the reply is lost", async () => {
  const { balance, unpaid } = await open(100);
  const { payMode, airPharmacyPay } = bloc.currentState;
  expect(payMode).toBe(WalletPayMode.wallet);
  network.fetch = async (...request) => {
    const reply = await online(...request);
    // The request has reached the service by now, so the money is taken and only the answer gets
    // lost. The bloc must find out by asking whether the order is paid.
    if (String(request[0] instanceof Request ? request[0].url : request[0]).endsWith("/pay"))
      throw new TypeError("lost");
    return reply;
  };
  bloc.requestCharge();
  // The second call comes while the first payment runs and must be ignored.
  bloc.requestCharge();
  await soon(() => expect(left).toHaveBeenCalledExactlyOnceWith(true));
  expect(unpaid()).toEqual([]);
  // The wallet starts with 500 and loses the fee exactly once.
  expect(balance()).toBeCloseTo(500 - airPharmacyPay!.totalFee!);
});

test("an empty wallet is filled first", async () => {
  // This much herb costs more than the 500 in the wallet, so no way to pay is preselected and the
  // page isn't ready.
  const { balance, unpaid } = await open(20_000);
  expect(bloc.currentState).toMatchObject({ payMode: undefined, canUseWallet: false, isReady: false });
  recharge.mockImplementation(() => scan(rechargeByCode(10_000, WalletPayMode.alipay)));
  bloc.requestRecharge();
  // Charging before this would do nothing, as `isReady` is false until the reload after the
  // recharge has seen 500 + 10,000 = 10,500 and chosen the wallet.
  await soon(() => expect(bloc.currentState.payMode).toBe(WalletPayMode.wallet));
  expect(balance()).toBe(10_500);
  bloc.requestCharge();
  await soon(() => expect(left).toHaveBeenCalledWith(true));
  expect(unpaid()).toEqual([]);
});

test("somebody else pays by a code; who leaves before is asked, and the sheet is read again", async () => {
  const { balance, unpaid } = await open(100);
  // The code sheet closes without a payment, but the bloc remembers that a code was shown.
  scanCode.mockResolvedValueOnce(undefined);
  bloc.requestOtherPay();
  await soon(() => expect(scanCode).toHaveBeenCalled());
  // 1 is the negative answer, which keeps the page open; the 0 further down is the positive one
  // and closes it.
  asked.mockResolvedValueOnce(1);
  bloc.requestBack();
  await soon(() => expect(asked).toHaveBeenCalled());
  expect(left).not.toHaveBeenCalled();
  asked.mockResolvedValueOnce(0);
  bloc.requestBack();
  // Nothing is paid yet, but the page still closes with true, because the code that was shown may
  // be used later.
  await soon(() => expect(left).toHaveBeenCalledExactlyOnceWith(true));

  scanCode.mockImplementationOnce(({ payment }) => scan(payment));
  bloc.requestOtherPay();
  await soon(() => expect(told).toHaveBeenCalledWith("", "客户支付成功"));
  expect(unpaid()).toEqual([]);
  // A payment by code leaves the wallet as it was.
  expect(balance()).toBe(500);
});

// With `shouldBackToChargeListPage` the bloc goes back to the list and gives no result, so `pop`
// must stay unused.
test("after a bill was paid the page ends on the list of bills, whether the pharmacy is paid or not", async () => {
  await open(10, true);
  asked.mockResolvedValueOnce(0);
  bloc.requestBack();
  await soon(() => expect(popUntil).toHaveBeenCalledExactlyOnceWith(URLProtocols.CHARGE_TAB, URLProtocols.CHARGE_TAB));
  expect(left).not.toHaveBeenCalled();
});
