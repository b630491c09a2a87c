/*
 * Plays whole working days of a pharmacy on the sheet's BLoC, against a development service whose
 * stores the tests can also change directly, as a cashier or colleague would. `open` signs in and
 * puts a loaded BLoC into the shared `bloc`. The `request…` methods give nothing to wait for, so a
 * test calls one and then waits with `when` for a state or with `told` for a toast. Dialogs are
 * answered through `answers` and `asked`, which have to be set before the request that opens them.
 * A few tests at the level of plain sheets and states need no service.
 */
import { signIn } from "@service/testing";
import { Payments } from "@service/world/charge/charge-payments";
import { type ChargeLine, linesOf, needPay } from "@service/world/charge/charge-sheets";
import { Charges } from "@service/world/charge/charges";
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { type ClinicKey, exampleClinics, examplePeople, type PersonKey } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { Dispensings } from "@service/world/pharmacy/dispensings";
import { answers } from "@testing/answered-pages";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { PatientOrderBusinessScene, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { IndeterminateCheckboxStatus } from "@/base-ui/buttons/kiv-checkbox";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { ChargeInvoiceType, ChargeSourceFormType, PayMethod } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType } from "@/data/goods/goods-types";
import { add } from "@/data/goods/quantities";
import { KIVApiError } from "@/net/api-errors";
import { DispensingSheet } from "../../data/dispensing-sheet";
import { DispensingStatus } from "../../data/pharmacy-codes";
import { PharmacyDataAgent } from "../../data/pharmacy-data-agent";
import { amountText, dosesNote, herbsCaption, lineFacts } from "../page/line-facts";
import { _createMenuItemsList, actionsOf, checksOf } from "../page/sheet-actions";
import { choiceOf, chosenForms, formsWith, startCounts } from "./dispensing-choice";
import { DrugInvoicePageBloc, State } from "./drug-invoice-page-bloc";

// simulates the pharmacist in the dialogs that the sheet opens
const { toast, asked, saving } = vi.hoisted(() => ({
  toast: vi.fn(async () => true),
  asked: vi.fn(),
  saving: vi.fn(),
}));
// Vitest moves `vi.mock` above the imports. The functions used in the factories come from
// `vi.hoisted` because ordinary constants wouldn't be initialized yet.
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/toast/loading-dialog", () => ({
  LoadingDialog: class {
    show() {}
    hide() {}
    /**
     * Success and failure share one mock, so a test has to tell them apart by the text.
     */
    success = saving;
    fail = saving;
  },
}));
// The real `DialogIndex` is kept, so that answers given here equal the values the BLoC compares
// with.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
}));
// The BLoC and this test get the same module, so what a test puts into `answers` is what the
// BLoC's pages return.
vi.mock("./sheet-pages", () => import("@testing/answered-pages"));

const { waiting, dispensed } = DispensingStatus;

failOnLeaks();
let bloc: DrugInvoicePageBloc;

beforeEach(() => {
  resetHost();
  // Forgets the calls of the previous test; otherwise `told` could match a toast from there.
  vi.clearAllMocks();
  asked.mockResolvedValue(DialogIndex.positive);
});
afterEach(async () => {
  bloc.dispose();
  await signOut();
});

/**
 * Asks for `currentState` again on each try, and fails the test if the condition doesn't come true
 * before the time limit of `waitFor`.
 */
const when = (isSo: (state: State) => unknown) => vi.waitFor(() => expect(isSo(bloc.currentState)).toBeTruthy());
/**
 * Looks at the last toast only. If the same text is already there, it matches at once, so a test
 * that expects a text twice must clear the mock in between or wait for a state instead.
 */
const told = (text: string) => vi.waitFor(() => expect(toast.mock.lastCall).toEqual([text, expect.anything()]));
/**
 * A reload puts another object into the state, so the sheet is read again at each use. A sheet or
 * line kept in a constant shows the time before the reload.
 */
const sheet = () => bloc.currentState.invoiceDetail!;
/**
 * A package deal counts as one line here; its parts aren't listed.
 */
const items = () => sheet().dispensingForms!.flatMap((form) => form.dispensingFormItems!);

/** Signs in, and opens the latest sheet of a patient. */
async function open(patient: string, person: PersonKey = "pharmacist", clinic?: ClinicKey, pharmacyNo?: number) {
  await signInAs(person, clinic);
  const { result } = await PharmacyDataAgent.getDispensingList({ keyword: patient, pharmacyNo });
  bloc = new DrugInvoicePageBloc(result![0]!.id!);
  // `loading` also ends when the first load fails, so a failure shows up in the test's later
  // expectations. The visit's other sheets may still be on their way at this point.
  await when(({ loading }) => !loading);
}
/**
 * The texts of the two buttons, with undefined for a button that isn't there.
 */
const next = () => {
  const { main, second } = actionsOf(bloc.currentState);
  return [main?.text, second?.text];
};

test("a pharmacist hands over what is chosen, as much of it as he says, and the rest later", async () => {
  await open("陈一诺");
  expect([next(), bloc.currentState.selectDispenser]).toEqual([["发药", undefined], []]);
  const [packets] = items();
  // Everything starts out chosen, so this first tap takes the line out of the choice.
  bloc.requestToggleItemSelect(packets!);
  await when(() => choiceOf(sheet().dispensingForms!) === IndeterminateCheckboxStatus.none);
  bloc.requestDispensingMedicine();
  await told("请选择发药项目");

  // Typing a quantity selects the line again, without another tap. No reload has happened yet, so
  // `packets` is still the line in the state.
  bloc.requestChangeMedicineCount(packets!, 2);
  await when(() => packets!.checked);
  const refusal = new KIVApiError(409, "库存正在盘点", {}, "", "PUT");
  // Refuses one call; the next one reaches the real method again. The refusal must leave both the
  // tick and the typed 2 in place.
  vi.spyOn(PharmacyDataAgent, "dispenseMedicine").mockRejectedValueOnce(refusal);
  bloc.requestDispensingMedicine();
  await told("库存正在盘点");
  expect(items()[0]).toMatchObject({ checked: true, unitCount: 2 });
  // two taps only hand out once
  bloc.requestDispensingMedicine();
  bloc.requestDispensingMedicine();
  await told("发药成功");
  // 2 packets have gone out and 1 is left. `startCounts` has made that rest the new quantity, so
  // the next request hands it out without any typing.
  expect(items().map((item) => [amountText(item), item.isSectional])).toEqual([["1袋", true]]);
  expect([next(), _createMenuItemsList(bloc.currentState).map(({ text }) => text)]).toEqual([
    ["发药", undefined],
    ["退药"],
  ]);

  bloc.requestDispensingMedicine();
  // Waits for the status, because "发药成功" is still the last toast from the first part and `told`
  // would match it at once.
  await when(({ invoiceDetail }) => invoiceDetail!.status === DispensingStatus.dispensed);
  // With nothing left to hand out, the return moves from the menu to the second button, and the
  // menu is empty.
  expect([next(), _createMenuItemsList(bloc.currentState)]).toEqual([[undefined, "退药"], []]);
});

test("herbs go out by the dose, are processed and sent", async () => {
  await open("吴桂芳");
  // The dialog for the parcel answers with all forms of the sheet it was given, as if nothing had
  // been unticked.
  answers.deliveryItems = ({ dispenseDetail }) => dispenseDetail.dispensingForms;
  const form = () => sheet().dispensingForms![0]!;
  bloc.requestChangeDoseCount(form(), 3);
  await when(() => form().doseCount === 3);
  bloc.requestDispensingMedicine();
  await told("发药成功");
  // Of 7 doses 3 have gone out, so the form offers the other 4, while the note tells what is gone.
  expect([form().doseCount, dosesNote(form())]).toEqual([4, "已发3剂"]);
  bloc.requestChangeDoseCount(form(), 2);
  await when(() => form().doseCount === 2);
  // The note must follow what was handed out and not the number being typed, which is now 2.
  expect(dosesNote(form())).toBe("已发3剂");

  answers.process = ({ invoiceDetail }) => ({ forms: invoiceDetail.dispensingForms, operatorIds: [] });
  bloc.requestUpdateProcessStatus();
  await told("加工完成");
  bloc.requestDispensingMedicine();
  await when(({ invoiceDetail }) => invoiceDetail!.status === DispensingStatus.dispensed);
  expect(next()).toEqual(["发货", "退药"]);

  // The state of the delivery data when the pharmacist began to edit. It is passed along with the
  // edited copy, so that his own changes can be told from those made elsewhere meanwhile.
  const opened = JsonMapper.copy(sheet().deliveryInfo!);
  const elsewhere = Object.assign(JsonMapper.copy(opened), { deliveryMobile: "13700000000" });
  // Goes past the BLoC, as a colleague's change would, so the page doesn't have the new number
  // when the pharmacist saves.
  await PharmacyDataAgent.updateDeliveryInfo(sheet().id!, elsewhere);
  bloc.requestUpdateDeliveryInfo(Object.assign(JsonMapper.copy(opened), { deliveryOrderNo: "FY1" }), opened);
  await when(({ invoiceDetail }) => invoiceDetail!.deliveryInfo!.deliveryOrderNo === "FY1");
  // Read from the service, to see that both changes have arrived there: the order number from this
  // page and the mobile number from elsewhere. Saving the whole edited copy would have put the old
  // number back.
  const info = (await PharmacyDataAgent.getDispensingSheet(sheet().id!)).deliveryInfo!;
  expect(info).toMatchObject({ deliveryOrderNo: "FY1", deliveryMobile: "13700000000" });
  answers.confirmDelivery = () => DialogIndex.positive;
  bloc.requestUpdateDeliveryStatus();
  await told("已发货");
  expect(next()).toEqual([undefined, "退药"]);
  bloc.requestUpdateDeliveryInfo(Object.assign(JsonMapper.copy(info), { addressDetail: "别处" }), info);
  // The address can't be changed any more once the parcel is sent. `waitFor` repeats until the
  // last message is the failure, because saving goes on after the request returns.
  await vi.waitFor(() => expect(saving.mock.lastCall![0]).toContain("保存失败："));
});

test("a single herb that came back stays on the prescription, and isn't taken for all of them", async () => {
  await open("吴桂芳");
  answers.deliveryItems = ({ dispenseDetail }) => dispenseDetail.dispensingForms;
  bloc.requestDispensingMedicine();
  await told("发药成功");
  const [herb] = items();
  // `formsWith` copies the forms with this one herb, so the sheet on the page keeps all its lines.
  const forms = formsWith(sheet(), (part) => part === herb);
  // The return really takes place on the service while the dialog is open, and its result is the
  // dialog's answer.
  answers.refund = () => PharmacyDataAgent.refundMedicine(sheet().id!, forms);
  bloc.requestRefundMedicine();
  await when(() => items().some(({ isUnDispensed }) => isUnDispensed));
  const [form] = sheet().dispensingForms!;
  // The caption still counts 7 herbs, and the note names the one that came back. A bare "7 doses
  // returned" would read as if the whole prescription had.
  expect([herbsCaption(form!), dosesNote(form!)]).toEqual(["饮片，7味", "黄芪已退7剂"]);
  // `herb` is the line from before the return, so its price is what must be missing from the
  // former total of 52.08.
  expect(Number(form!.formTotalPrice)).toBeCloseTo(52.08 - herb!.totalPrice!);
});

test("a herb of which some doses came back and were refunded isn't taken for complete", async () => {
  const { world } = await developmentService();
  await open("吴桂芳");
  answers.deliveryItems = ({ dispenseDetail }) => dispenseDetail.dispensingForms;
  bloc.requestDispensingMedicine();
  await told("发药成功");
  const forms = formsWith(sheet(), (part) => part === items()[0]);
  // The line is a copy made by `formsWith`, so the 2 doses to return don't show up in the page's
  // own sheet.
  forms[0]!.dispensingFormItems![0]!.doseCount = 2;
  await PharmacyDataAgent.refundMedicine(sheet().id!, forms);

  const bill = world.store(Charges).list(exampleClinics.riverside.clinicId, { keyword: "吴桂芳" })[0]!;
  const { id, unitCount } = linesOf(bill).find(({ name }) => name === "黄芪")!;
  // The money is given back for the same 2 doses that were returned, on the line of the bill found
  // by name.
  const chargeForms = [{ chargeFormItems: [{ id, unitCount, doseCount: 2 }] }];
  const { money: amount } = world.store(Payments).dueFor(bill, { chargeForms });
  const combinedPayItems = [{ payMode: PayMethod.payCash, amount }];
  const cashier = world.store(People).employee(examplePeople.cashier.id)!;
  world.store(Payments).refund(bill, { chargeForms, combinedPayItems, dataSignature: bill.signature }, cashier);
  // 7 doses less the 2 refunded leave 5. The BLoC gets no request for this: news about the bill
  // makes it load the sheet again.
  await when(() => dosesNote(sheet().dispensingForms![0]!) === "黄芪只有5剂");
});

test("where everything is checked and handed over as a whole, lines can't be chosen", async () => {
  await open("林秀英", "manager", "lakeside", 1);
  const isChosen = () => choiceOf(sheet().dispensingForms!) === IndeterminateCheckboxStatus.all;
  // Has no effect, because requests to choose are dropped while `canChoose` is false. All lines
  // are still chosen below.
  bloc.requestToggleItemSelect(items()[0]!);
  bloc.requestDispensingMedicine();
  await told("处方还未审核，请先审方");
  expect([isChosen(), next()]).toEqual([true, ["审方", undefined]]);

  const all = ({ invoiceDetail }: { invoiceDetail: DispensingSheet }) => ({
    forms: invoiceDetail.dispensingForms,
    operatorIds: [],
  });
  Object.assign(answers, { audit: all, compound: all });
  bloc.requestUpdatePrescriptionStatus();
  await told("审方完成");
  expect(next()).toEqual(["调配", undefined]);
  bloc.requestUpdatePrescriptionCompoundStatus();
  await told("调配完成");
  // Steps can be undone in reverse order only: while the compounding stands, the audit before it
  // offers no undo. That is why the compounding is cancelled first below.
  expect(checksOf(bloc.currentState).map(({ undo }) => undo)).toEqual([undefined, "requestCancelCompoundDispense"]);
  bloc.requestCancelCompoundDispense();
  await told("已取消调配");
  bloc.requestCancelAuditDispense();
  await told("已取消审方");
  expect(next()).toEqual(["审方", undefined]);

  // a colleague is faster
  const formIds = sheet().dispensingForms!.map(({ id }) => id!);
  // The audit is done past the BLoC, so the page still offers it and the request that follows
  // comes too late. The page must then say that the sheet has changed and go on to the next step.
  await PharmacyDataAgent.updatePrescriptionStatus(sheet().id!, formIds, undefined);
  bloc.requestUpdatePrescriptionStatus();
  await told("发药单已变化，请核对");
  expect(next()).toEqual(["调配", undefined]);
});

test("what the patient brings himself is ticked off with the rest of his prescription", () => {
  const lines = [{ id: "sold" }, { id: "brought", isSelfProvided: true }, { id: "gone", status: dispensed }];
  const productInfo = { packageUnit: "盒", availablePackageCount: 5 };
  // `line` is spread last, so its own status replaces `waiting` for the medicine that has already
  // gone out.
  const dispensingFormItems = lines.map((line) => ({
    status: waiting,
    unit: "盒",
    unitCount: 2,
    productInfo,
    ...line,
  }));
  // No line has been ticked here, and yet two are chosen: a line that can be handed out counts as
  // checked until someone unticks it.
  const [form] = chosenForms(JsonMapper.deserialize(DispensingSheet, { dispensingForms: [{ dispensingFormItems }] }));
  expect(form!.dispensingFormItems!.map(({ id }) => id)).toEqual(["sold", "brought"]);
});

test("members that a reply leaves out or leaves empty change nothing", () => {
  const productInfo = { packageUnit: "盒", pieceUnit: "g", availablePackageCount: 50, availablePieceCount: 500 };
  const line = { status: waiting, unit: "盒", unitCount: 1, productInfo };
  const herb = { ...line, id: "herb", unit: "g", unitCount: 10, doseCount: 7 };
  const parts = [{ ...line, id: "given", status: dispensed }];
  const state = new State();
  // The form of the herb has no number of doses, the second line has an empty list of parts
  // without being a package deal, and the only part of the third has already gone out.
  state.invoiceDetail = JsonMapper.deserialize(DispensingSheet, {
    status: waiting,
    dispensingForms: [
      { sourceFormType: ChargeSourceFormType.chinesePrescription, dispensingFormItems: [herb] },
      { dispensingFormItems: [{ ...line, id: "ordinary", composeChildren: [] }] },
      { dispensingFormItems: [{ ...line, id: "package", productType: GoodsType.package, composeChildren: parts }] },
    ],
  });
  startCounts(state.invoiceDetail);
  const [prescription] = state.invoiceDetail.dispensingForms!;
  // The form takes the highest number of doses among its herbs, here 7, and the herb's remaining
  // doses start from its own 7.
  expect([prescription!.doseCount, prescription!.dispensingFormItems![0]!.remainingDoseCount]).toEqual([7, 7]);
  const chosen = chosenForms(state.invoiceDetail).flatMap((form) => form.dispensingFormItems!);
  // The ordinary line counts as itself despite its empty list. The package deal is left out,
  // because it is judged by its parts and none of them can be handed out.
  expect(chosen.map(({ id }) => id)).toEqual(["herb", "ordinary"]);
  // a part of the package has gone out, though the package itself still waits
  expect(_createMenuItemsList(state).map(({ text }) => text)).toEqual(["退药"]);
});

test("returned medicines can be handed out again", async () => {
  await open("张伟");
  expect(next()).toEqual(["重新发药", undefined]);
  const [item] = items();
  // Works on a copy of the line, so both values of the flag can be tried without changing the
  // sheet.
  const tag = (supportReDispense: number) =>
    lineFacts(bloc.currentState, Object.assign(JsonMapper.copy(item!), { supportReDispense }), false).tag;
  expect([tag(1), tag(0)]).toEqual(["", "已退费"]);
  bloc.requestReDispensing();
  await vi.waitFor(() => expect(bloc.currentState.invoiceDetail!.isUnDispensed).toBe(true));
  answers.reDispense = ({ dispensingCheckDetail }) => dispensingCheckDetail;
  // the service may allow less than was returned
  const { received } = bloc as unknown as { received: DispensingSheet };
  // Makes the received sheet disagree with the service: 99 is far more than there is to hand out.
  // The request must succeed all the same.
  for (const item of received.dispensingForms![0]!.dispensingFormItems!) item.unitCount = 99;
  bloc.requestReDispensing();
  await told("发药成功");
  expect(next()).toEqual([undefined, "退药"]);
});

test("after a partial refund, the other returned medicines can be handed out again", async () => {
  await open("单雨欣");
  const cashier = signIn(await developmentService(), "cashier");
  // The money for `others` is refunded below; `kept` is returned as medicine but stays paid.
  const [kept, ...others] = items();
  const { sheet: bill } = (await developmentService()).world.store(Dispensings).find("clinic-riverside", sheet().id)!;
  const lines = bill.forms.flatMap(({ chargeFormItems }) => chargeFormItems);
  const chargeFormItems = lines.filter(({ id }) => others.some((item) => item.id === id));
  const amount = add(...chargeFormItems.map(({ totalPrice }) => totalPrice));
  // The refund has to carry the bill's signature, so the bill is read right before it.
  const { dataSignature } = await cashier.get(`charge/${bill.id}`);
  const combinedPayItems = [{ payMode: bill.transactions[0]!.payMode, amount }];
  await cashier.put(`charge/${bill.id}/refund`, {
    chargeForms: [{ chargeFormItems }],
    combinedPayItems,
    dataSignature,
  });
  const forms = formsWith(sheet(), (part) => part === kept);
  answers.refund = () => PharmacyDataAgent.refundMedicine(sheet().id!, forms);
  bloc.requestRefundMedicine();
  await when(() => sheet().isUnDispensed);

  answers.reDispense = ({ dispensingCheckDetail }) => dispensingCheckDetail;
  bloc.requestReDispensing();
  await told("发药成功");
  // Just the line that is still paid goes out again; the three refunded ones stay behind.
  expect(items().map(({ isDispensed }) => isDispensed)).toEqual([true, false, false, false]);
});

test("nothing is handed over while the patient gets his money back; paying is no obstacle", async () => {
  await open("陈一诺");
  const cashier = signIn(await developmentService(), "cashier");
  const { chargeSheet: businessKey } = PatientOrderLockType;
  const { CHARGE_SHEET_PAY, CHARGE_SHEET_REFUND } = PatientOrderBusinessScene;
  // Ends with an open parameter, to which each use appends the scene.
  const lock = `patientorders/${sheet().patientOrderId}/lock?businessKey=${businessKey}&businessScene=`;
  const unlock = ({ identity, value }: { identity: string; value: object }) =>
    cashier.post(
      `patientorders/${sheet().patientOrderId}/unlock?businessKey=${businessKey}&identity=${identity}`,
      value,
    );

  await unlock(await cashier.post(lock + CHARGE_SHEET_PAY));
  // `followLock` passes over a held lock that has no `chargeRefundOrder`, so a payment in progress
  // doesn't lock the sheet.
  expect(bloc.currentState.orderIsLocking).toBe(false);
  bloc.requestChangeMedicineCount(items()[0]!, 2);
  const refund = await cashier.post(lock + CHARGE_SHEET_REFUND);
  await when(({ orderIsLocking }) => orderIsLocking);
  bloc.requestDispensingMedicine();
  await told("苏晓雯正在退费，暂时只能退药");
  const before = sheet();
  await unlock(refund);
  // The lock is cleared before the reload it starts has ended. Waiting for another sheet object as
  // well makes sure that the quantity below is read from the new sheet.
  await when(({ orderIsLocking, invoiceDetail }) => !orderIsLocking && invoiceDetail !== before);
  // typed quantities are kept
  expect(items()[0]!.unitCount).toBe(2);
});

test("an open sheet follows the cashier: a second payment, a refund, and the payment after it", async () => {
  const { world } = await developmentService();
  const [charges, people] = [world.store(Charges), world.store(People)];
  const cashier = people.employee(examplePeople.cashier.id)!;
  // without a registered patient, there is no visit and no lock
  const sale = charges.blank(people.clinic(exampleClinics.riverside.clinicId)!, ChargeInvoiceType.retail);
  const sold = (key: GoodsKey) => ({
    sourceFormType: ChargeSourceFormType.goods,
    chargeFormItems: [{ productId: goodsId(key), unitCount: 2 }],
  });
  const pay = () => {
    // Asks for the open amount at the time of the call, so the second payment covers just what was
    // ordered since the first.
    const combinedPayItems = [{ payMode: PayMethod.payCash, amount: needPay(sale) }];
    world.store(Payments).pay(sale, { combinedPayItems, dataSignature: sale.signature }, cashier);
  };
  const refund = (...chargeFormItems: ChargeLine[]) => {
    const amount = add(...chargeFormItems.map(({ totalPrice }) => totalPrice));
    const combinedPayItems = [{ payMode: PayMethod.payCash, amount }];
    const request = { chargeForms: [{ chargeFormItems }], combinedPayItems, dataSignature: sale.signature };
    world.store(Payments).refund(sale, request, cashier);
  };
  const order = (key: GoodsKey) => {
    // Works out the new goods on an otherwise empty bill, and then appends their forms to the
    // existing ones. The lines that are already paid stay as they are.
    const { forms } = charges.revised({ ...sale, forms: [] }, { chargeForms: [sold(key)] });
    charges.commit(sale, charges.revised({ ...sale, forms: [...sale.forms, ...forms] }, {}));
  };
  order("ibuprofen");
  pay();
  await signInAs("pharmacist");
  // A sale without a patient can't be found by name as in `open`, so the sheet is opened by its
  // id.
  bloc = new DrugInvoicePageBloc(world.store(Dispensings).of(sale)[0]!.id);
  await when(({ loading }) => !loading);
  bloc.requestChangeMedicineCount(items()[0]!, 1);
  // Hides the helper of the same name within this test. It gives the quantities of the lines that
  // would go out now, so a line that is refunded drops out of the list.
  const open = () => items().flatMap((item) => (item.canDispense && item.checked ? [item.unitCount] : []));
  await when(() => open()[0] === 1);

  order("pearSyrup");
  pay();
  await told("发药单已变化，请核对");
  // The first line is unchanged and keeps the typed 1, while the new one starts with its full 2. A
  // new line that can be handed out makes `keepChoices` answer false, which brings up the toast.
  expect(open()).toEqual([1, 2]);
  // The next change brings the same text, which `told` would otherwise find at once.
  toast.mockClear();
  const [first, second] = linesOf(sale);
  refund(second!);
  await told("发药单已变化，请核对");
  expect(open()).toEqual([1]);
  refund(first!);
  await when(() => sheet().isCanceled);
  charges.commit(sale, charges.renewed(sale));
  pay();
  await when(() => sheet().isWaiting);
  // The typed 1 doesn't come back. The line was cancelled in between, so it counts as changed and
  // starts with its full quantity again.
  expect(open()).toEqual([2, 2]);
});

test("after a lost reply, the page doesn't show the old sheet, which may be out of date", async () => {
  await open("陈一诺");
  // Fails every request from here on, so the hand-out gets no reply and the reload after it fails
  // too.
  answerHttp(() => {
    throw new Error("offline");
  });
  bloc.requestDispensingMedicine();
  // A reload that keeps choices would have left the old sheet in place without an error. Here the
  // outcome is unknown, so the page must show the failure.
  await when(({ loadError }) => loadError);
  expect(toast.mock.lastCall).toMatchObject([expect.anything(), { warning: true }]);
});

test("what was handed over isn't told as a failure when only the answer was lost", async () => {
  await open("陈一诺");
  // Taken before the spy replaces it; inside the mock, the name on the agent would lead back to
  // the mock.
  const dispense = PharmacyDataAgent.dispenseMedicine;
  const lost = vi.spyOn(PharmacyDataAgent, "dispenseMedicine").mockImplementationOnce(async (...request) => {
    // The service does hand out the medicines, and the error comes after that. Success can
    // therefore be learned only from what is read afterwards.
    await dispense(...request);
    throw new Error("offline");
  });
  bloc.requestDispensingMedicine();
  await told("发药成功");
  expect(sheet().status).toBe(DispensingStatus.dispensed);
  lost.mockRestore();
});

test("pharmacies outside the clinic check prescriptions only when they are told to", () => {
  const state = new State();
  const config = (forceOpenAuditAndCompound: number) => ({ externalPharmacyConfig: { forceOpenAuditAndCompound } });
  state.pharmacyInfoConfig = { pharmacyList: [{ no: 0 }, { no: 1, ...config(1) }, { no: 2, ...config(0) }] } as any;
  // Pharmacy 0 has no setting and still checks, 1 is told to, 2 is told not to, 3 isn't in the
  // list, and the last case has no number.
  expect([0, 1, 2, 3, undefined].map((no) => state.forceOpenAuditAndCompound(no))).toEqual([
    ...[true, true, false, false, false],
  ]);
});
