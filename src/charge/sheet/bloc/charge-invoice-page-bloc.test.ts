/*
 * Plays a cashier's work on open bills and checks the state that the page would show. A test opens
 * a bill, puts into `answers` what the pages opened on the way should return, calls request
 * methods and waits with `when` until the state has the result, because the requests themselves
 * return nothing to wait for. Colleagues sign in as well and act through the line that `signInAs`
 * returns; the cashier then signs in again before the bill is opened. Blocs are collected in
 * `open`, which the teardown empties.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { examplePatients, type PatientKey } from "@service/world/patients/example-patients";
import { examplePeople } from "@service/world/people/example-people";
import { answers } from "@testing/answered-pages";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  PatientOrderBusinessScene,
  PatientOrderLockDetail,
  PatientOrderLockType,
} from "@/base-business/online-message/patient-order-lock";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { CombinedPayItem } from "@/charge/data/payment/combined-pay-item";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "@/data/goods/goods-info";
import { subtract } from "@/data/goods/quantities";
import { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { DeliveryPayType } from "@/data/patient/patient-codes";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { network } from "../../../../host/modules/network";
import { wishForSheet } from "../../bargain/bargain-wishes";
import { ChargeAgent } from "../../data/charge-agent";
import { ChargeInvoiceType, ChargeLockStatus, ChargeStatus, PayMethod } from "../../data/charge-codes";
import type { ChargeFormItem } from "../../data/charge-records";
import { sheetToCalculate } from "../../data/charge-requests";
import { ChargeUsageInfo } from "../../data/usage-info";
import { DirectChargeInvoicePageBloc } from "../../retail/direct-charge-invoice-page-bloc";
import { setDeliveryInfo } from "../../utils/delivery";
import { ChargeInvoicePageBloc, type State } from "./charge-invoice-page-bloc";
import type { PayOptions } from "./sheet-pages";

// simulates the cashier on the pages and in the dialogs that the sheet opens
const { navigator, toast, asked, told } = vi.hoisted(() => ({
  navigator: { pop: vi.fn(), popUntil: vi.fn() },
  toast: vi.fn(async () => true),
  asked: vi.fn(),
  told: vi.fn(),
}));
// Vitest moves `vi.mock` above the imports, so these factories can use the mocks only because
// `vi.hoisted` creates them just as early.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// `DialogIndex` stays the real one, so that an answer given by a test is the same value that the
// code under test compares with.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
  showConfirmDialog: told,
}));
vi.mock("./sheet-pages", () => import("@testing/answered-pages"));

failOnLeaks();
/**
 * A test that constructs a bloc itself, without `billOf`, has to add it here, or it would outlive
 * the test.
 */
const open: ChargeInvoicePageBloc[] = [];
/**
 * Kept because `loseAnswers` replaces `network.fetch`; assigning this again ends the loss of
 * replies.
 */
const online = network.fetch;

beforeEach(async () => {
  resetHost();
  vi.clearAllMocks();
  answers.stockCheck = () => true;
  // The cashier agrees to every question unless a test says otherwise. This is set anew each time
  // because clearing mocks isn't meant to undo an answer such as the lasting `negative` of an
  // earlier test.
  asked.mockResolvedValue(DialogIndex.positive);
  await signInAs("cashier");
});
afterEach(async () => {
  // Comes first, so that a test which failed while replies were being lost doesn't disturb the
  // rest of the teardown or the next test.
  network.fetch = online;
  // `splice(0)` hands over the blocs and empties the list in one go, so none is disposed of twice.
  for (const bloc of open.splice(0)) bloc.dispose();
  await signOut();
});

/**
 * Tries again until the condition is truthy or the time is up. An exception in `isSo` also just
 * counts as "not yet", which is why conditions may use `detailData!` before there is a sheet.
 */
const when = (bloc: ChargeInvoicePageBloc, isSo: (state: State) => unknown) =>
  vi.waitFor(() => expect(isSo(bloc.currentState)).toBeTruthy());
/**
 * Waits for the end of the calculation as well, since a fee alone could be the one from before the
 * edit that happens to match.
 */
const priced = (bloc: ChargeInvoicePageBloc, fee: number) =>
  when(bloc, ({ detailData, calculatingCharge }) => {
    return !calculatingCharge && detailData!.chargeSheetSummary!.needPayFee === fee;
  });
const sheetOf = (bloc: ChargeInvoicePageBloc) => bloc.currentState.detailData!;
/**
 * Keeps each item with its form, because leaving out a line takes both.
 */
const linesOf = (bloc: ChargeInvoicePageBloc) =>
  sheetOf(bloc).chargeForms!.flatMap((form) => form.chargeFormItems!.map((item) => ({ form, item })));
const lineOf = (bloc: ChargeInvoicePageBloc, name: string) =>
  linesOf(bloc).find(({ item }) => item.displayName === name)!;

/** Requests arrive from now on, but their replies are lost. */
function loseAnswers(): void {
  // The request is completed before the error is thrown. The service has therefore done its work
  // although the caller sees a failure, unlike with a connection that is down from the start.
  network.fetch = async (request) => {
    await online(request);
    throw new Error("no connection");
  };
}

/** Today's bill of a consultation. */
async function billOf(patient: PatientKey): Promise<ChargeInvoicePageBloc> {
  const { result = [] } = await ChargeAgent.getChargeInvoiceList({ limit: 100 });
  // The type matters besides the name, as a patient can also have sheets that don't come from a
  // consultation.
  const row = result.find((one) => {
    return one.patient?.name === examplePatients[patient].name && one.type === ChargeInvoiceType.outpatient;
  })!;
  const bloc = new ChargeInvoicePageBloc(row.id!);
  open.push(bloc);
  // The helpers above read `detailData` without a check, so the bloc is handed out only once
  // loading is over. Another call for the same patient makes a second, independent bloc.
  await when(bloc, ({ loadingDetailData }) => !loadingDetailData);
  return bloc;
}

test("a formula is left out and taken back with its discount, its doses change, and the rest is paid once", async () => {
  const bloc = await billOf("member");
  const herbs = sheetOf(bloc).chargeForms!.find((form) => form.isChinesePrescription)!;
  const fee = sheetOf(bloc).chargeSheetSummary!.needPayFee!;
  // Without an item, the request applies to the whole formula. Taken back, it must bring the fee
  // to exactly the old amount; a lost discount would show as a difference.
  bloc.requestToggleChargeItem(herbs);
  await when(bloc, ({ detailData }) => detailData!.chargeSheetSummary!.needPayFee! < fee);
  bloc.requestToggleChargeItem(herbs);
  await priced(bloc, fee);
  bloc.requestChangeDosageCount(herbs, 1);
  await when(bloc, ({ detailData }) => detailData!.chargeSheetSummary!.needPayFee! < fee);

  const colleague = await signInAs("manager", "riverside");
  await signInAs("cashier");
  const order = sheetOf(bloc).patientOrderId;
  // Stands for the payment page: while it is open a colleague's attempt to lock the order must
  // fail, then the full amount is paid in cash, and `true` reports that it was paid.
  answers.pay = async ({ chargePayData }: PayOptions) => {
    const { chargeInvoiceDetailData: sheet, receivableFee } = chargePayData;
    // nobody else can charge it meanwhile
    await expect(colleague.put(`charge/patientorders/${order}/lock`)).rejects.toThrow("苏晓雯正在收费");
    const combinedPayItems = [new CombinedPayItem(PayMethod.payCash, undefined, receivableFee!)];
    await ChargeAgent.putChargeInvoicePaid({ sheet: sheet!, receivableFee: receivableFee!, combinedPayItems });
    return true;
  };
  // Has to be read before charging, because afterwards `needPayFee` is 0.
  const due = sheetOf(bloc).chargeSheetSummary!.needPayFee;
  bloc.requestCharge();
  // A second tap right after the first must have no effect: `receivedFee` below has to equal
  // `due`, not twice as much.
  bloc.requestCharge();
  await when(bloc, ({ detailData }) => detailData!.status === ChargeStatus.charged);
  expect(sheetOf(bloc).chargeSheetSummary).toMatchObject({ receivedFee: due, needPayFee: 0 });
  expect(bloc.currentState).toMatchObject({ hasChanged: false, isOutdated: false, lockHint: "" });
  // Repeated until it is accepted, since the order may be released a little later than the sheet
  // shows as charged. The colleague then gives the lock back.
  await vi.waitFor(() => colleague.put(`charge/patientorders/${order}/lock`));
  await colleague.put(`charge/patientorders/${order}/un-lock`);
});

test("goods join the sheet, and leave it when they have no amount", async () => {
  const bloc = await billOf("hypertensive");
  const fee = sheetOf(bloc).chargeSheetSummary!.needPayFee!;
  const goods = await signInAs("cashier").then((line) => line.get(`goods/${goodsId("mask")}`));
  // Makes a new object at every call, so the second choice of the mask can't be recognised by
  // identity. It still has to lead to the line that is there, not to another one.
  answers.addItem = () => JsonMapper.deserialize(GoodsInfo, goods);
  bloc.requestAddNewChargeItem();
  await when(bloc, ({ focusMedicineItem }) => focusMedicineItem);
  const added = bloc.currentState.focusMedicineItem as ChargeFormItem;
  bloc.requestMedicineCountChange(added, 3);
  await when(bloc, ({ detailData }) => detailData!.chargeSheetSummary!.needPayFee! > fee);
  bloc.requestAddNewChargeItem();
  await vi.waitFor(() => expect(bloc.currentState.focusMedicineItem).toBe(added));
  expect(linesOf(bloc).filter(({ item }) => item.localAdd)).toHaveLength(1);

  // The amount is emptied and then the focus leaves the line. After both, the line must be gone
  // and the fee back at its first value.
  bloc.requestMedicineCountChange(added, undefined);
  bloc.requestChangeFocusMedicineItem(added, false);
  await priced(bloc, fee);
  expect(linesOf(bloc).some(({ item }) => item.localAdd)).toBe(false);

  asked.mockResolvedValue(DialogIndex.negative);
  // The question comes up and is answered with no, so the page has to stay open.
  bloc.requestBack();
  await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce());
  expect(navigator.pop).not.toHaveBeenCalled();
});

test("what a colleague does with the bill is told, and nothing is lost to it", async () => {
  const colleague = await signInAs("manager", "riverside");
  await signInAs("cashier");
  const bloc = await billOf("hypertensive");
  const { id, patientOrderId: order } = sheetOf(bloc);
  const pay = vi.fn();
  answers.pay = pay;

  const { chargeSheet, outpatientSheet: businessKey } = PatientOrderLockType;
  // an open consultation doesn't lock the bill
  sheetOf(bloc).copyPatientOrderLocks = [Object.assign(new PatientOrderLockDetail(), { businessKey, status: 1 })];
  expect(bloc.currentState.lockHint).toBe("");
  // The hint is read straight after the assignment, without waiting, so it must follow from the
  // sheet's present fields and not from a stored copy.
  sheetOf(bloc).lockStatus = ChargeLockStatus.chargeRefund;
  expect(bloc.currentState.lockHint).toBe("正在退费，暂不能操作收费单");
  sheetOf(bloc).lockStatus = ChargeLockStatus.unlock;
  const scene = PatientOrderBusinessScene.OUTPATIENT_LOCK_CHARGE_SHEET;
  // Nothing is requested from the bloc here; it has to learn of the colleague's lock by itself.
  const lock = await colleague.post(
    `patientorders/${order}/lock?businessKey=${chargeSheet}&businessScene=${scene}`,
    {},
  );
  await when(bloc, ({ lockHint }) => lockHint === "沈若兰正在修改医嘱，暂不能操作收费单");
  const { form, item } = lineOf(bloc, "血糖测定");
  // Both requests come while the bill is locked. They must be dropped, not kept for later: once it
  // is unlocked, the line is still included.
  bloc.requestToggleChargeItem(form, item);
  bloc.requestCharge();
  await colleague.post(
    `patientorders/${order}/unlock?businessKey=${chargeSheet}&identity=${lock.identity}`,
    lock.value,
  );
  await when(bloc, ({ canEdit }) => canEdit);
  // Not compared with `true`, because a line whose `checked` was never set also counts as
  // included.
  expect(item.checked).not.toBe(false);

  bloc.requestToggleChargeItem(form, item);
  await when(bloc, ({ hasChanged }) => hasChanged);
  const theirs = await colleague.get(`charge/${id}`);
  await colleague.put(`charge/${id}`, { ...theirs, contactMobile: "13800000006" });
  await when(bloc, ({ isOutdated }) => isOutdated);
  // The colleague's change only marks the bill as outdated; the cashier's own unsaved edit is
  // still there.
  expect(item.checked).toBe(false);
  for (const operate of [() => bloc.requestCharge(), () => bloc.requestSave()]) {
    // Cleared for each operation, otherwise the toast from charging would also satisfy the check
    // for saving.
    toast.mockClear();
    operate();
    await vi.waitFor(() => expect(toast).toHaveBeenCalledWith("收费单已在别处修改，请先刷新", expect.anything()));
  }
  // what was edited here only goes if the cashier agrees
  asked.mockResolvedValueOnce(DialogIndex.negative);
  bloc.requestLoad();
  await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce());
  expect(bloc.currentState).toMatchObject({ isOutdated: true, loadingDetailData: false });
  // The refusal above was for one question only. This time the default answer is yes, so the edits
  // are given up and the colleague's number arrives.
  bloc.requestLoad();
  await when(bloc, ({ isOutdated }) => !isOutdated);
  expect(sheetOf(bloc).contactMobile).toBe("13800000006");
  // Covers the whole test: neither the tap on the locked bill nor the one on the outdated bill may
  // open the payment page.
  expect(pay).not.toHaveBeenCalled();
});

test("what a nurse carries out while a bill is edited isn't taken off it unnoticed", async () => {
  const nurse = await signInAs("nurse");
  await signInAs("cashier");
  const bloc = await billOf("member");
  // Each call records one more treatment, so the count goes 1, 2, 3 in the course of this test.
  const execute = (id: string) => nurse.put(`nurse/execute/${id}`, { count: 1, executorId: examplePeople.nurse.id });
  const { form, item } = lineOf(bloc, "针刺治疗");
  const { form: formula, item: herb } = lineOf(bloc, "茯苓");
  // An edit to a different line, so that the nurse's work arrives while the bill has unsaved
  // changes. The new count is then taken over into the same `item`, and the bill doesn't become
  // outdated.
  bloc.requestToggleChargeItem(formula, herb);
  await when(bloc, ({ hasChanged }) => hasChanged);
  await execute(item.id!);
  await vi.waitFor(() => expect(item.executedUnitCount).toBe(1));
  expect(bloc.currentState.isOutdated).toBe(false);

  // One treatment has been given by now, so leaving out the line takes a confirmation, which the
  // default answer gives.
  bloc.requestToggleChargeItem(form, item);
  await vi.waitFor(() => expect(item.checked).toBe(false));
  expect(asked).toHaveBeenCalledOnce();
  // Now the line that the nurse works on is the one left out. This can't be merged quietly, so the
  // bill counts as outdated.
  await execute(item.id!);
  await when(bloc, ({ isOutdated }) => isOutdated);

  // nor does the patient pay for fewer treatments than he got
  const next = await billOf("member");
  const { item: treatment } = lineOf(next, "针刺治疗");
  // Two treatments have been given, so an amount of 2 is just enough. The third one makes it too
  // small, and charging has to ask about it.
  next.requestMedicineCountChange(treatment, 2);
  await when(next, ({ hasChanged }) => hasChanged);
  await execute(treatment.id!);
  await vi.waitFor(() => expect(treatment.executedUnitCount).toBe(3));
  // Removes the question counted earlier in this test, so that only one caused by charging can
  // meet the check.
  asked.mockClear().mockResolvedValueOnce(DialogIndex.negative);
  next.requestCharge();
  await vi.waitFor(() => expect(asked).toHaveBeenCalledWith("是否确认修改", expect.anything()));
});

test("what is being chosen for a sheet isn't lost when somebody else changes the sheet meanwhile", async () => {
  const colleague = await signInAs("manager", "riverside");
  await signInAs("cashier");
  const bloc = await billOf("hypertensive");
  const { id } = sheetOf(bloc);
  // Returns only when the page has noticed the colleague's change, so the choice being made is
  // sure to end after it.
  const change = async (contactMobile: string) => {
    const theirs = await colleague.get(`charge/${id}`);
    await colleague.put(`charge/${id}`, { ...theirs, contactMobile });
    await when(bloc, ({ isOutdated }) => isOutdated);
  };
  // `change` resolves to nothing, as if no bargain had been made. With no edits to protect, the
  // page then takes over the colleague's version by itself.
  answers.bargain = () => change("13800000006");
  bloc.requestSingleBargain();
  await when(bloc, ({ detailData }) => detailData!.contactMobile === "13800000006");
  expect(bloc.currentState).toMatchObject({ isOutdated: false, hasChanged: false });

  // Here something is chosen after the colleague's change. The choice is kept on the sheet, which
  // therefore stays outdated and isn't replaced.
  answers.employee = async () => {
    await change("13800000007");
    return { id: "seller", name: "周敏" };
  };
  bloc.requestSelectItemSeller();
  await when(bloc, ({ hasChanged }) => hasChanged);
  expect(bloc.currentState.isOutdated).toBe(true);
  expect(sheetOf(bloc).sellerName).toBe("周敏");
});

test("a bargain that no longer fits the sheet can be taken back", async () => {
  const bloc = await billOf("hypertensive");
  const fee = sheetOf(bloc).chargeSheetSummary!.needPayFee!;
  answers.bargain = (sheet) => {
    // Works on a copy, so the bill on the page changes only through what the bargain page returns.
    const bargained = JsonMapper.copy(sheet);
    wishForSheet(bargained, subtract(fee, 100));
    return bargained;
  };
  bloc.requestSingleBargain();
  await priced(bloc, subtract(fee, 100));
  // Without these prescriptions only 23 is left, as the last step shows. Taking 100 off that would
  // give -77, so the calculation fails.
  for (const form of sheetOf(bloc).chargeForms!.filter((one) => one.isWesternPrescription)) {
    bloc.requestToggleChargeItem(form);
  }
  await when(bloc, ({ calculateChargeError }) => calculateChargeError);
  toast.mockClear();
  bloc.requestCharge();
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith("计算费用失败：议价后的金额不能小于0", expect.anything()));
  // Must work although the last calculation has failed, since it is the way out of that state.
  bloc.requestCancelAdjustmentFee();
  await priced(bloc, 23);
});

test("a delivery that was saved is still charged after the next edit", async () => {
  const bloc = await billOf("member");
  const address = {
    addressProvinceId: "330000",
    addressDetail: "江畔路18号",
    deliveryPayType: DeliveryPayType.cashNow,
  };
  // Written straight onto the sheet, without the page that would ask for it; the subject here is
  // what saving does to it.
  setDeliveryInfo(sheetOf(bloc), true, JsonMapper.deserialize(DeliveryInfo, address));
  const before = sheetOf(bloc);
  bloc.requestSave();
  // Saving puts a new sheet object in place of the old one, so a different reference shows that
  // the saved version has arrived.
  await when(bloc, ({ detailData }) => detailData !== before);
  const { deliveryFee } = sheetOf(bloc);
  expect(deliveryFee).toBeGreaterThan(0);
  // Looks at what the next calculation would send. If the saved delivery were missing there, the
  // next edit would lose its fee.
  expect(sheetToCalculate(sheetOf(bloc)).deliveryInfo).toMatchObject(address);
});

test("another doctor's registration fee takes the place of the first one's", async () => {
  // on his first visit, which has ended
  const bloc = await billOf("child");
  const fee = sheetOf(bloc).chargeSheetSummary!.totalFee!;
  const { item } = lineOf(bloc, "挂号费");
  const doctors = await ClinicAgent.getClinicAllDoctorsRegfee();
  const { doctorId = "", departmentId = "" } = doctors.find(({ doctorName }) => doctorName === "曾慕白")!;
  const { regUnitPrice } = await RegistrationAgent.getRegistrationReturnVisitFee({ doctorId, departmentId });
  // Old price minus new, so it is negative if the new doctor costs more: from 20 to 50 it is -30,
  // and subtracting it raises the total by 30.
  const difference = subtract(item.totalPrice, regUnitPrice);
  // With equal prices the total wouldn't change, and the wait below would succeed without anything
  // having happened.
  expect(difference).not.toBe(0);
  answers.employee = () => ({ id: doctorId, name: "曾慕白", departmentId });
  bloc.requestUpdateDoctor();
  await when(bloc, ({ detailData }) => detailData!.chargeSheetSummary!.totalFee === subtract(fee, difference));
  expect(item.productInfo).toMatchObject({ doctorId, doctorName: "曾慕白" });
});

test("an order from an outside pharmacy lasts as long as its doses, and is paid once the patient has", async () => {
  await signInAs("manager", "lakeside");
  const { result = [] } = await ChargeAgent.getChargeInvoiceList({ limit: 100, status: [ChargeStatus.unCharged] });
  const sheets = await Promise.all(result.map(({ id }) => ChargeAgent.getChargeInvoiceDetail(id!)));
  // The list rows are loaded in full first, because the forms that tell an outside pharmacy's
  // order are looked up on the detailed sheets.
  const networkDraftChargeId = sheets.find(({ chargeForms }) => chargeForms![0]!.isAirPharmacy)!.id;
  const bloc = new DirectChargeInvoicePageBloc({ networkDraftChargeId });
  open.push(bloc);
  await when(bloc, ({ loadingDetailData }) => !loadingDetailData);
  const order = sheetOf(bloc).chargeForms![0]!;
  // The vendor can arrive later than the sheet itself, so the end of loading isn't enough to go
  // on.
  await when(bloc, () => order.vendor__);
  order.usageInfo = Object.assign(new ChargeUsageInfo(), { usageLevel: "每次10g", freq: "1日3次" });
  bloc.requestChangeDosageCount(order, 3);
  // Nothing here sets this text; it has to be worked out from the usage above when the number of
  // doses changes.
  await when(bloc, () => order.usageInfo!.usageDays === "约服13天");

  answers.payAirPharmacy = vi.fn();
  answers.pay = async ({ chargePayData: { chargeInvoiceDetailData: sheet, receivableFee } }: PayOptions) => {
    const combinedPayItems = [new CombinedPayItem(PayMethod.payCash, undefined, receivableFee!)];
    await ChargeAgent.putChargeInvoicePaid({ sheet: sheet!, receivableFee: receivableFee!, combinedPayItems });
    return true;
  };
  const { medicineStateScopeId } = order;
  Object.assign(order, { medicineStateScopeId: MedicineScopeId.daiJian });
  // Two doses are too few for this state, which needs at least three, so charging must stop with
  // the warning. With the former state put back, the same two doses can be charged.
  bloc.requestChangeDosageCount(order, 2);
  bloc.requestCharge();
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith(expect.stringContaining("3剂起煎"), { warning: true }));
  Object.assign(order, { medicineStateScopeId });
  bloc.requestCharge();
  await vi.waitFor(() => expect(answers.payAirPharmacy).toHaveBeenCalledOnce());
  // The id comes from the sheet as it is now, not from `order`, which was taken before the
  // payment.
  expect(answers.payAirPharmacy).toHaveBeenCalledWith({
    orderIds: [sheetOf(bloc).chargeForms![0]!.airPharmacyOrderId],
    shouldBackToChargeListPage: false,
  });
});

test("a refunded bill is renewed until it is paid, and what the cashier leaves out stays so when he saves", async () => {
  const { result = [] } = await ChargeAgent.getChargeInvoiceList({ status: [ChargeStatus.refunded] });
  const bloc = new ChargeInvoicePageBloc(result[0]!.id!);
  open.push(bloc);
  await when(bloc, ({ loadingDetailData }) => !loadingDetailData);
  bloc.requestReCharge();
  await when(bloc, ({ detailData }) => detailData!.status === ChargeStatus.unCharged);
  const { form, item } = linesOf(bloc)[0]!;
  bloc.requestToggleChargeItem(form, item);
  // Waits for the calculation too, so that the fee read next is already the one without the line.
  await when(bloc, ({ hasChanged, calculatingCharge }) => hasChanged && !calculatingCharge);
  const fee = sheetOf(bloc).chargeSheetSummary!.needPayFee!;
  bloc.requestSave();
  await when(bloc, ({ hasChanged }) => !hasChanged);
  await priced(bloc, fee);
  // Looks the line up again, because `item` belongs to the sheet from before saving and would
  // prove nothing about the saved one.
  expect(linesOf(bloc)[0]!.item.checked).toBe(false);
  const pay = vi.fn();
  answers.pay = pay;
  bloc.requestCharge();
  await vi.waitFor(() => expect(pay).toHaveBeenCalled());
  // The mark of a renewed bill has to survive the saving in between and reach the payment page,
  // both in the options and on the sheet.
  expect(pay.mock.lastCall![0].chargePayData).toMatchObject({
    reCharge: true,
    chargeInvoiceDetailData: { reCharge__: true },
  });
});

test("an impossible amount is reported before anything is sent", async () => {
  const bloc = await billOf("hypertensive");
  const { item } = linesOf(bloc).find(({ form }) => form.isWesternPrescription)!;
  const { displayUnit: unit, unitCount } = item;
  answers.pay = vi.fn();
  // 1.3 of this unit can't be sold. Charging and saving are both requested, and the line at fault
  // must be named and get the focus while the payment page stays closed.
  bloc.requestMedicineCountChange(item, 1.3, unit);
  await when(bloc, ({ calculatingCharge }) => !calculatingCharge);
  bloc.requestCharge();
  bloc.requestSave();
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith(`${item.displayName}的数量不正确`, expect.anything()));
  expect(bloc.currentState.focusMedicineItem).toBe(item);
  expect(answers.pay).not.toHaveBeenCalled();
  bloc.requestMedicineCountChange(item, unitCount, unit);
  await when(bloc, () => item.unitCount === unitCount);
  // With the old amount back, this tap opens the payment page. Exactly one call also shows that
  // the refused tap wasn't made up for later.
  bloc.requestCharge();
  await vi.waitFor(() => expect(answers.pay).toHaveBeenCalledOnce());
});

test("after a lost reply, a saved or renewed bill doesn't count as changed by somebody else", async () => {
  const bloc = await billOf("hypertensive");
  const { form, item } = lineOf(bloc, "血糖测定");
  bloc.requestMedicineCountChange(item, 2);
  await when(bloc, ({ hasChanged, calculatingCharge }) => hasChanged && !calculatingCharge);
  const fee = sheetOf(bloc).chargeSheetSummary!.needPayFee!;
  loseAnswers();
  bloc.requestSave();
  await vi.waitFor(() => expect(told).toHaveBeenCalledOnce());
  network.fetch = online;
  // The same objects are still on the sheet, so the failure hasn't replaced what the cashier was
  // editing.
  expect(form.chargeFormItems).toContain(item);
  // For the page the change is still unsaved, as it never got the reply. The service's newer
  // version stems from this page's own request and so mustn't make it outdated.
  expect(bloc.currentState).toMatchObject({ hasChanged: true, isOutdated: false });
  // The first attempt has to be over completely before the next one is requested.
  await when(bloc, ({ isOperating }) => !isOperating);
  bloc.requestSave();
  await when(bloc, ({ hasChanged }) => !hasChanged);
  // Still the one message from the lost reply: saving again went through without a second.
  expect(told).toHaveBeenCalledOnce();
  await priced(bloc, fee);

  const { result = [] } = await ChargeAgent.getChargeInvoiceList({ status: [ChargeStatus.refunded] });
  const refunded = new ChargeInvoicePageBloc(result[0]!.id!);
  open.push(refunded);
  await when(refunded, ({ loadingDetailData }) => !loadingDetailData);
  loseAnswers();
  refunded.requestReCharge();
  await vi.waitFor(() => expect(told).toHaveBeenCalledTimes(2));
  network.fetch = online;
  await when(refunded, ({ isOperating }) => !isOperating);
  // The service has already renewed the bill during the first attempt. Asking again must lead to
  // the renewed bill, not to another message, so the count stays at two.
  refunded.requestReCharge();
  await when(refunded, ({ detailData }) => detailData!.reCharge__);
  expect(told).toHaveBeenCalledTimes(2);
});
