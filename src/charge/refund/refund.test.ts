/*
 * Tests the choosing and paying out of refunds through their two blocs, without drawing a page.
 * `paidSheet` pays a patient's open bill at the development service, `choice` opens the dialog's
 * bloc on it, and `refundPage` submits that choice and builds the second bloc from the options
 * handed to the mocked page. Requests to a bloc return nothing to wait for, so the tests poll its
 * state or the mocks with `soon`. What the cashier would see is read from four shared mocks:
 * `left` for closing, `toast`, `failed` for the error dialog and `opened` for the pay-out page.
 */
import { Charges } from "@service/world/charge/charges";
import { examplePatients, type PatientKey } from "@service/world/patients/example-patients";
import { exampleClinics } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { GoodsType } from "@/data/goods/goods-types";
import { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import { network } from "../../../host/modules/network";
import { ChargeAgent } from "../data/charge-agent";
import { ChargeFormItemStatus, ChargeSourceFormType, ChargeStatus, PayMethod } from "../data/charge-codes";
import { ChargeFormItem, type ChargeInvoiceDetailData } from "../data/charge-records";
import { CombinedPayItem } from "../data/payment/combined-pay-item";
import { ChargeInvoiceRefundDialogBloc } from "./charge-invoice-refund-dialog-bloc";
import { type ChargeRefundPayOptions, ChargeRefundPayPageBloc } from "./charge-refund-pay-page-bloc";

/**
 * Vitest moves the `vi.mock` calls above the imports, and their factories use these functions.
 * `vi.hoisted` creates them early enough; plain constants wouldn't be initialized yet.
 */
const { left, toast, failed, opened } = vi.hoisted(() => ({
  left: vi.fn(),
  toast: vi.fn(async () => true),
  failed: vi.fn(async () => {}),
  opened: vi.fn(),
}));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: { pop: left } }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
vi.mock("@/base-ui/dialog/confirm-dialog", () => ({ showConfirmDialog: failed }));
// `show` just records its options here. `refundPage` makes the page's bloc from them.
vi.mock("./charge-refund-pay-page", () => ({ ChargeRefundPayPage: { show: opened } }));
vi.mock("./charge-refund-audit-dialog", () => ({ ChargeRefundAuditDialog: {} }));

const { payCash, payMemberCard } = PayMethod;

failOnLeaks();
/**
 * Whatever a test opens is put here, so that it is disposed even if the test fails halfway.
 */
const blocs: { dispose(): void }[] = [];
/**
 * Taken before a test replaces `network.fetch`. Some tests also pass requests on through it.
 */
const online = network.fetch;

// `clearAllMocks` forgets the calls but keeps implementations: a result set with
// `mockResolvedValue` outlasts its test, and a spy stays in place until it is restored.
beforeEach(async () => {
  resetHost();
  vi.clearAllMocks();
  await signInAs("cashier");
});
// A test may end with a connection that throws, so the real one is put back here. `splice(0)`
// empties the list while it returns the blocs, so none is disposed twice.
afterEach(async () => {
  network.fetch = online;
  for (const bloc of blocs.splice(0)) bloc.dispose();
  await signOut();
});

/**
 * Repeats the check until it stops throwing, and fails after Vitest's time limit. The callback can
 * run many times, so an action inside it is repeated too.
 */
const soon = <T>(check: () => T) => vi.waitFor(check);

/** The patient's bill of today, paid with these methods. The rest is paid in cash if `isAll` is true. */
async function paidSheet(
  patient: PatientKey,
  amounts: [PayMethod, number][] = [],
  isAll = true,
): Promise<ChargeInvoiceDetailData> {
  // The list is searched by the patient's name, and the details are loaded because the fee is read
  // from them.
  const { result = [] } = await ChargeAgent.getChargeInvoiceList({ limit: 100, status: [ChargeStatus.unCharged] });
  const rows = result.filter((one) => one.patient?.name === examplePatients[patient].name);
  const sheets = await Promise.all(rows.map(({ id }) => ChargeAgent.getChargeInvoiceDetail(id!)));
  // A patient can have several open bills; the dearest one is taken. Without any, the test breaks
  // off at the next line.
  const sheet = sheets.sort((a, b) => feeOf(b) - feeOf(a))[0]!;
  // For a fee of 80.1 with 50 from the card, 30.1 remains for cash. The subtraction gives
  // 30.099999999999994, hence the rounding to cents below. With `isAll` false the cash item is 0
  // and the sheet stays paid in part.
  const rest = feeOf(sheet) - amounts.reduce((sum, [, amount]) => sum + amount, 0);
  const combinedPayItems = [...amounts, [payCash, isAll ? rest : 0] as const].map(
    ([mode, amount]) => new CombinedPayItem(mode, undefined, Math.round(amount * 100) / 100),
  );
  await ChargeAgent.putChargeInvoicePaid({ sheet, combinedPayItems, receivableFee: feeOf(sheet) });
  // Read again, since the payments and the new status are recorded by the service and not in the
  // object above.
  return ChargeAgent.getChargeInvoiceDetail(sheet.id!);
}
const feeOf = ({ chargeSheetSummary }: ChargeInvoiceDetailData) => chargeSheetSummary!.needPayFee!;

/**
 * Can be called several times for one sheet, as if several cashiers had it open. Lines have to be
 * taken from the bloc's `detailData` and not from `sheet`: the selection is a set of objects, and
 * the bloc works on its own copies.
 */
function choice(sheet: ChargeInvoiceDetailData, isWhole = false) {
  const onRefunded = vi.fn();
  const bloc = new ChargeInvoiceRefundDialogBloc(sheet, isWhole, onRefunded);
  blocs.push(bloc);
  return { bloc, onRefunded };
}

/** Continues to the page for paying out the refund. */
async function refundPage(bloc: ChargeInvoiceRefundDialogBloc): Promise<ChargeRefundPayPageBloc> {
  // The total stays 0 until the fee is calculated, so submitting earlier would have nothing to
  // refund. A test that expects a total of 0 can't use this function.
  await soon(() => expect(bloc.currentState.totalRefundFee).toBeGreaterThan(0));
  bloc.requestSubmit();
  await soon(() => expect(opened).toHaveBeenCalled());
  const page = new ChargeRefundPayPageBloc(opened.mock.lastCall![0] as ChargeRefundPayOptions);
  blocs.push(page);
  // The page prepares itself first; the tests rely on its chosen method and amount as soon as they
  // get it.
  await soon(() => expect(page.currentState.initing).toBe(false));
  return page;
}

test("herbs come back by the dose, and the opener's sheet stays as it is", async () => {
  const sheet = await paidSheet("member");
  // the patient has kept some doses of the second herb
  sheet.chargeForms!.find((form) => form.isChinesePrescription)!.chargeFormItems![1]!.canRefundDoseCount = 2;
  const { bloc } = choice(sheet);
  const herbs = bloc.currentState.detailData.chargeForms!.find((form) => form.isChinesePrescription)!;
  // The formula has 7 doses, and the count for the group stays 7 although its second herb can give
  // back just 2.
  await soon(() => expect(herbs.currentCanRefundDoseCount).toBe(7));
  bloc.requestToggleChargeFormSelect([herbs]);
  await soon(() => expect(bloc.currentState.totalRefundFee).toBeGreaterThan(0));
  const all = bloc.currentState.totalRefundFee;

  // An amount typed by hand holds until the choice changes. The new dose count has to replace this
  // 1 with the newly calculated total, which is checked below.
  bloc.requestUpdateRealRefundFee(1);
  bloc.requestModifyAllDoseCount(herbs, 3);
  // Three of seven doses are about 43%, so the total has to fall below half.
  await soon(() => expect(bloc.currentState.totalRefundFee).toBeLessThan(all / 2));
  expect(bloc.currentState.realRefundFee).toBe(bloc.currentState.totalRefundFee);
  // The bloc has changed the doses in its own copy; the sheet it was opened with still says 7.
  expect(sheet.chargeForms!.find((form) => form.isChinesePrescription)!.doseCount).toBe(7);

  // the doses that stay have all their herbs
  for (const count of [0, herbs.chargeFormItems!.length]) {
    // One herb takes the others along: the first click empties the selection, the second selects
    // every line of the formula again.
    bloc.requestToggleItemSelect(herbs.chargeFormItems![0]!);
    await soon(() => expect(bloc.currentState.selects.size).toBe(count));
  }

  await refundPage(bloc);
  // Three doses were asked for, but the second herb gets min(3, 2) = 2.
  expect(opened.mock.lastCall![0].chargePayData.selects.slice(0, 3)).toMatchObject([
    { doseCount: 3 },
    { doseCount: 2 },
    { doseCount: 3 },
  ]);
});

test("an outside pharmacy keeps its fees for an order of which some doses stay", async () => {
  const sheet = await paidSheet("member");
  const order = sheet.chargeForms!.find((form) => form.isChinesePrescription)!;
  // Turns the clinic's formula into an order for an outside pharmacy that also decocts it.
  const decocted = { sourceFormType: ChargeSourceFormType.airPharmacy, medicineStateScopeId: MedicineScopeId.daiJian };
  Object.assign(order, decocted, { isCanBeRefund: 1 });
  const [herb] = order.chargeFormItems!;
  // The fee line is a copy of the herb, so it has the same counts. Its own id tells the two apart
  // in `chosen`.
  const fee = Object.assign(new ChargeFormItem(), herb, { id: "fee", productType: GoodsType.decoctionFee });
  order.chargeFormItems = [herb!, fee];
  const { bloc } = choice(sheet);
  // `State.clone` copies the reference to this set, so it can be kept here and still shows later
  // selections.
  const { selects, detailData } = bloc.currentState;
  const copy = detailData.chargeForms!.find((form) => form.isAirPharmacy)!;
  const chosen = () => [...selects].map(({ id }) => id);
  await soon(() => expect(copy.currentCanRefundDoseCount).toBe(7));

  // With all 7 doses nothing of the order remains, so the fee is refunded as well. With 3 of 7 the
  // pharmacy still has work to be paid for, and the fee drops out.
  bloc.requestToggleChargeFormSelect([copy]);
  await soon(() => expect(chosen()).toEqual([herb!.id, "fee"]));
  bloc.requestModifyAllDoseCount(copy, 3);
  await soon(() => expect(chosen()).toEqual([herb!.id]));
  // Clicking the herb off and on again changes one line; the fee doesn't come back with it.
  for (const count of [0, 1]) {
    bloc.requestToggleItemSelect(copy.chargeFormItems![0]!);
    await soon(() => expect(selects.size).toBe(count));
  }
  // The fee can still be added by clicking it directly.
  bloc.requestToggleItemSelect(copy.chargeFormItems![1]!);
  await soon(() => expect(selects.size).toBe(2));

  // 7 - 5 leaves 2 doses, fewer than the 3 from which the pharmacy decocts, so the submission is
  // refused.
  bloc.requestModifyAllDoseCount(copy, 5);
  // The submission is inside the check and is thus repeated until the new dose count has taken
  // effect.
  await soon(() => {
    bloc.requestSubmit();
    expect(toast).toHaveBeenCalledWith("空中药房3剂起煎，不能只留2剂", { warning: true });
  });

  // the patient has got the other doses already
  herb!.canRefundDoseCount = 3;
  const { bloc: rest } = choice(sheet);
  rest.requestToggleChargeFormSelect([rest.currentState.detailData.chargeForms!.find((form) => form.isAirPharmacy)!]);
  // All 3 doses that can come back are selected, yet 4 of the 7 remain with the patient. The fee
  // therefore stays out, as the exact length of the list shows.
  await soon(() => expect([...rest.currentState.selects]).toMatchObject([{ id: herb!.id, doseCount: 3 }]));
});

test("a prescription that is begun is dropped as a whole, and an emptied amount refunds nothing", async () => {
  const { bloc } = choice(await paidSheet("member"));
  const { selects, detailData } = bloc.currentState;
  const herbs = detailData.chargeForms!.find((form) => form.isChinesePrescription)!;
  // One herb is enough to begin the prescription.
  bloc.requestToggleItemSelect(herbs.chargeFormItems![0]!);
  await soon(() => expect(bloc.currentState.totalRefundFee).toBeGreaterThan(0));
  // An emptied field is undefined, which is refused. That differs from 0, a valid amount that
  // leaves the whole refund owed to the patient.
  bloc.requestUpdateRealRefundFee(undefined);
  bloc.requestSubmit();
  await soon(() => expect(toast).toHaveBeenCalledWith("请输入实退金额", { warning: true }));
  // A group with a selected line counts as selected, so this click clears it instead of completing
  // it.
  bloc.requestToggleChargeFormSelect([herbs]);
  await soon(() => expect(selects.size).toBe(0));
});

test("what a nurse carries out while the cashier chooses isn't refunded unseen", async () => {
  const sheet = await paidSheet("member");
  const { bloc } = choice(sheet);
  // Finds the same treatment in the opener's sheet or in the bloc's copy, which are different
  // objects.
  const treatmentOf = ({ chargeForms }: ChargeInvoiceDetailData) =>
    chargeForms!.flatMap(({ chargeFormItems = [] }) => chargeFormItems).find(({ name }) => name === "针刺治疗")!;
  const treatment = treatmentOf(bloc.currentState.detailData);
  bloc.requestToggleItemSelect(treatment);
  await soon(() => expect(bloc.currentState.totalRefundFee).toBeGreaterThan(0));

  // Changes the opener's sheet alone and lets the service answer with it. The bloc learns of the 2
  // executed units when it reads the sheet again on submission.
  treatmentOf(sheet).executedUnitCount = 2;
  const read = vi.spyOn(ChargeAgent, "getChargeInvoiceDetail").mockResolvedValue(sheet);
  bloc.requestSubmit();
  await soon(() => expect(failed).toHaveBeenCalledWith("暂不能退费", "针刺治疗刚刚又有执行，请核对退费数量"));
  expect(opened).not.toHaveBeenCalled();
  // The refused submission corrects the count and calculates anew. The next one has to wait for
  // that.
  await soon(() => expect(bloc.currentState.calculatingRefund).toBe(false));
  await refundPage(bloc);
  // With 2 units carried out, 3 are left to refund, and the second submission goes through with
  // them.
  expect(bloc.currentState.countInputItems.get(treatment)).toBe(3);
  // `clearAllMocks` doesn't undo a spy, and later tests need the real sheet.
  read.mockRestore();
});

test("what a colleague refunds meanwhile isn't refunded again", async () => {
  const sheet = await paidSheet("member");
  // Both start from the same state of the sheet; the second choice becomes outdated when the first
  // is paid out.
  const [his, own] = [choice(sheet), choice(sheet)];
  for (const { bloc } of [his, own]) {
    const lines = bloc.currentState.detailData.chargeForms!.flatMap(({ chargeFormItems = [] }) => chargeFormItems);
    const treatment = lines.find(({ name }) => name === "针刺治疗")!;
    // A single unit is refunded, so that the treatment itself isn't used up by the first refund.
    bloc.requestUpdateItemInputCount(treatment, 1);
    bloc.requestToggleItemSelect(treatment);
  }
  const page = await refundPage(his.bloc);
  page.requestSubmit();
  // The first refund has to be finished before the second is submitted, or there would be no
  // change to notice.
  await soon(() => expect(left).toHaveBeenCalled());
  await soon(() => expect(own.bloc.currentState.totalRefundFee).toBeGreaterThan(0));
  own.bloc.requestSubmit();
  await soon(() => expect(own.onRefunded).toHaveBeenCalled());
  expect(failed).toHaveBeenCalledWith("暂不能退费", "收费单刚刚有变化，请核对后重新选择");
  // The one call comes from the first cashier; the second didn't get as far as the pay-out page.
  expect(opened).toHaveBeenCalledOnce();

  // nor can it be chosen any more, and then the dialog makes room for one that knows
  const late = choice(sheet);
  // `sheet` was read before the refund, so this dialog starts out of date, and selecting lines
  // already reveals it.
  late.bloc.requestToggleChargeFormSelect(late.bloc.currentState.detailData.chargeForms!);
  await soon(() => expect(late.onRefunded).toHaveBeenCalled());
});

test("if sheets can only be refunded completely, none can be while the patient still has medicines", async () => {
  const sheet = await paidSheet("hypertensive");
  const { chargeFormItems: [medicine] = [] } = sheet.chargeForms!.find((form) => form.isWesternPrescription)!;
  // The medicine has been handed out and nothing of it was returned, which blocks a complete
  // refund.
  medicine!.canRefundUnitCount = 0;
  const { bloc } = choice(sheet, true);
  await soon(() => expect(bloc.currentState.realRefundFee).toBe(0));
  bloc.requestSubmit();
  await soon(() => expect(toast).toHaveBeenCalledWith("只能整单退费，已发的药品请先退药", { warning: true }));
  expect(opened).not.toHaveBeenCalled();

  // but he gets the money for what he has given back before
  sheet.chargeSheetSummary!.owedRefundFee = 20;
  // The total is the calculated 0 for lines plus the 20 owed, so the pay-out page opens with an
  // empty selection.
  await refundPage(choice(sheet, true).bloc);
  expect(opened.mock.lastCall![0].chargePayData).toMatchObject({ selects: [], realRefundFee: 20 });
});

test("a failed calculation is told, and nothing can be refunded until one succeeds", async () => {
  const { bloc } = choice(await paidSheet("member"));
  // Lets the first calculation finish, so that the failure below belongs to the one started by the
  // selection.
  await soon(() => expect(bloc.currentState.calculatingRefund).toBe(false));
  network.fetch = async () => {
    throw new Error("no connection");
  };
  bloc.requestToggleChargeFormSelect(bloc.currentState.detailData.chargeForms!);
  await soon(() => expect(bloc.currentState.calculateRefundFailed).toBeDefined());
  bloc.requestSubmit();
  await soon(() => expect(toast).toHaveBeenCalledWith("计算费用失败：网络错误", { warning: true }));
  network.fetch = online;
  // Calculates again for the same selection. Success has to clear the earlier error, or submitting
  // would stay blocked.
  bloc.requestReCalculatePrice();
  await soon(() => expect(bloc.currentState.totalRefundFee).toBeGreaterThan(0));
  expect(bloc.currentState.calculateRefundFailed).toBeUndefined();
});

test("money goes back to the card that has paid, and the rest in cash", async () => {
  const sheet = await paidSheet("hypertensive", [[payMemberCard, 50]]);
  const { bloc } = choice(sheet, true);
  const page = await refundPage(bloc);
  const { wantedPrice } = page.currentState;
  // The card comes before cash because its money goes back to its origin, and it takes no more
  // than the 50 it has paid.
  expect(page.currentState).toMatchObject({ selectPayMethod: { method: payMemberCard }, refundPrice: 50 });
  // Each submission pays out one method. The page stays open after the first, with cash chosen for
  // the rest.
  page.requestSubmit();
  await soon(() => expect(page.currentState).toMatchObject({ initing: false, selectPayMethod: { method: payCash } }));
  // The difference is a floating-point number, so it is compared approximately.
  expect(page.currentState.refundPrice).toBeCloseTo(wantedPrice - 50);
  page.requestSubmit();
  await soon(() => expect(left).toHaveBeenCalledExactlyOnceWith(true));
  const { status, chargeSheetSummary } = await ChargeAgent.getChargeInvoiceDetail(sheet.id!);
  expect([status, chargeSheetSummary]).toMatchObject([ChargeStatus.refunded, { owedRefundFee: 0, receivedFee: 0 }]);
});

test("lines can be refunded even if the remaining ones then cost more than was paid", async () => {
  const { bloc } = choice(await paidSheet("hypertensive"), true);
  await refundPage(bloc);
  const { chargePayData } = opened.mock.lastCall![0] as ChargeRefundPayOptions;
  // Makes the refund negative: after it, the remaining lines would cost 5 more than was paid.
  Object.assign(chargePayData, { needRefundFee: -5, realRefundFee: -5 });
  // Answers one call in place of the service; after that the spy calls the real method again.
  const refund = vi.spyOn(ChargeAgent, "putChargeInvoiceRefund").mockResolvedValueOnce({});
  const page = new ChargeRefundPayPageBloc({ chargePayData, refundCheckReq: undefined });
  blocs.push(page);
  await soon(() => expect(page.currentState.initing).toBe(false));
  page.requestSubmit();
  await soon(() => expect(left).toHaveBeenCalledExactlyOnceWith(true));
  // The negative fee is sent as it is, but without a pay item, because there is no money to hand
  // out.
  expect(refund.mock.lastCall![1]).toMatchObject({ needRefundFee: -5, combinedPayItems: [] });
});

test("a refund whose reply is lost isn't made twice", async () => {
  const sheet = await paidSheet("hypertensive");
  const page = await refundPage(choice(sheet, true).bloc);
  let isOnline = true;
  // The first refund request reaches the service, and then its reply is dropped. From then on
  // every request fails, so the page can't find out what became of it.
  network.fetch = async (request) => {
    if (isOnline && /refund$/.test(request.url)) await online(request);
    if (/refund$/.test(request.url)) isOnline = false;
    if (isOnline) return online(request);
    throw new Error("no connection");
  };
  page.requestSubmit();
  await soon(() => expect(failed).toHaveBeenCalledWith("退费结果未知", expect.anything()));
  expect(page.currentState.isUnconfirmed).toBe(true);
  network.fetch = online;
  // With the connection back, the second submission has to discover that the refund was made, and
  // close the page without sending another.
  page.requestSubmit();
  await soon(() => expect(left).toHaveBeenCalledExactlyOnceWith(true));
  const { chargeTransactions = [] } = await ChargeAgent.getChargeInvoiceDetail(sheet.id!);
  // One payment and one refund. A repeated refund would make it three.
  expect(chargeTransactions).toHaveLength(2);
});

test("a refund that got lost isn't mistaken for what the pharmacy did meanwhile", async () => {
  const sheet = await paidSheet("hypertensive");
  const page = await refundPage(choice(sheet, true).bloc);
  // Unlike in the test before, the request doesn't get to the service at all.
  network.fetch = () => Promise.reject(new Error("no connection"));
  page.requestSubmit();
  await soon(() => expect(failed).toHaveBeenCalledWith("退费结果未知", expect.anything()));
  network.fetch = online;
  const charges = (await developmentService()).world.store(Charges);
  // Changes the sheet directly in the service's store. A sheet that differs from before is thus no
  // proof that the refund arrived.
  charges.setDispensed(charges.find(exampleClinics.riverside.clinicId, sheet.id)!, new Map());
  page.requestSubmit();
  await soon(() => expect(left).toHaveBeenCalledExactlyOnceWith(true));
  // The page closes, but the cashier is told that the refund failed, and no toast says otherwise.
  expect(failed).toHaveBeenLastCalledWith("退费失败", expect.anything());
  expect(toast).not.toHaveBeenCalled();
});

test("who comes second with a refund is told so, and led back to the bill", async () => {
  const sheet = await paidSheet("worker");
  const pages = [];
  for (const { bloc } of [choice(sheet), choice(sheet)]) {
    const [line] = bloc.currentState.detailData.chargeForms!.flatMap(({ chargeFormItems = [] }) => chargeFormItems);
    bloc.requestToggleItemSelect(line!);
    pages.push(await refundPage(bloc));
  }
  pages[0]!.requestSubmit();
  await soon(() => expect(left).toHaveBeenCalledExactlyOnceWith(true));
  pages[1]!.requestSubmit();
  await soon(() => expect(left).toHaveBeenCalledTimes(2));
  // The first refund passes without a message; the one error belongs to the second. Its page
  // closes with `true` as well.
  expect(failed).toHaveBeenCalledOnce();
  expect(left.mock.lastCall).toEqual([true]);
});

test("of a sheet that is paid in part, everything comes back", async () => {
  const sheet = await paidSheet("hypertensive", [[payMemberCard, 50]], false);
  const { bloc, onRefunded } = choice(sheet);
  // Stands for a pay-out page that closes after a refund; the dialog then reports to its opener
  // through `onRefunded`.
  opened.mockResolvedValue(true);
  const page = await refundPage(bloc);
  await soon(() => expect(onRefunded).toHaveBeenCalledOnce());
  // No line was selected, yet the whole 50 paid so far is refunded.
  expect(page.currentState).toMatchObject({ totalRefundPrice: 50, refundPrice: 50 });
  page.requestSubmit();
  await soon(() => expect(left).toHaveBeenCalledExactlyOnceWith(true));
  expect((await ChargeAgent.getChargeInvoiceDetail(sheet.id!)).chargeSheetSummary).toMatchObject({ receivedFee: 0 });
});

test("a raised total comes back also when all lines were refunded without it", async () => {
  const sheet = await paidSheet("hypertensive");
  for (const item of sheet.chargeForms!.flatMap((form) => form.chargeFormItems!))
    item.status = ChargeFormItemStatus.refunded;
  sheet.chargeSheetSummary!.netAdjustmentFee = 10;
  // Every billed line counts as gone by its status, so the surcharge max(0, 10) = 10 is due
  // without any selection. It is derived from the sheet and needs no waiting.
  expect(choice(sheet).bloc.currentState.refundAdjustmentFee).toBe(10);
});

test("what the patient is owed already isn't added to what he has paid in part", async () => {
  const sheet = await paidSheet("hypertensive", [[payMemberCard, 50]], false);
  sheet.chargeSheetSummary!.owedRefundFee = 20;
  const { bloc } = choice(sheet);
  // The total is 50 and not 50 + 20 = 70.
  await soon(() => expect(bloc.currentState.totalRefundFee).toBe(50));
});

test("what isn't paid back with a refund can be paid back later", async () => {
  const sheet = await paidSheet("hypertensive");
  const { bloc } = choice(sheet, true);
  // A finished calculation sets the amount to the total, so the 0 has to be entered after it.
  await soon(() => expect(bloc.currentState.totalRefundFee).toBeGreaterThan(0));
  bloc.requestUpdateRealRefundFee(0);
  await soon(() => expect(bloc.currentState.realRefundFee).toBe(0));
  (await refundPage(bloc)).requestSubmit();
  await soon(() => expect(left).toHaveBeenCalledOnce());

  const owing = await ChargeAgent.getChargeInvoiceDetail(sheet.id!);
  const { owedRefundFee } = owing.chargeSheetSummary!;
  // Nothing was paid out, so the whole total is now owed.
  expect(owedRefundFee).toBe(bloc.currentState.totalRefundFee);
  // No line is selected this time: the owed amount alone makes the total positive and opens the
  // page.
  const page = await refundPage(choice(owing).bloc);
  expect(page.currentState.refundPrice).toBe(owedRefundFee);
  page.requestSubmit();
  await soon(() => expect(left).toHaveBeenCalledTimes(2));
  expect((await ChargeAgent.getChargeInvoiceDetail(sheet.id!)).chargeSheetSummary).toMatchObject({ owedRefundFee: 0 });
});
