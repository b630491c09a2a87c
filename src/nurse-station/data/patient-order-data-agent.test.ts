/*
 * Tests `PatientOrderDataAgent` against the development service, from selling items to executing
 * them, undoing that and reading the records. Two people take part: the nurse is signed in to the
 * app and acts through the agent, while the cashier posts to the service directly to sell and
 * refund. Each test starts with a reset host and fresh counters for what the agent publishes. The
 * tests also pin down how calls fail, since some resolve with the error and others reject.
 */
import { dataPermissionsOf } from "@service/areas/people/data-permissions";
import { signIn } from "@service/testing";
import { Properties } from "@service/world/clinic/properties";
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterAll, afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { ChargeSourceFormType, PayMethod } from "@/charge/data/charge-codes";
import type { ChargeFormItem, ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { KIVError } from "@/common-base-module/errors";
import { PermittedTo } from "@/data/settings/setting-codes";
import { ExecuteInvoiceDraftManager } from "./execute-drafts";
import { ChargeExecuteStatus, ExecuteRecordItemStatus, ExecuteTabType } from "./nurse-codes";
import {
  type ChargeExecuteEvent,
  type ChargeExecuteUndoEvent,
  PatientOrderDataAgent,
} from "./patient-order-data-agent";

const { EXECUTION_ORDER_STATUS_UNEXECUTED: open, EXECUTION_ORDER_STATUS_EXECUTED: done } = ChargeExecuteStatus;
const executorIds = [examplePeople.nurse.id];

let events: ChargeExecuteEvent[];
let changes: number;
/**
 * Subscribed once for the whole file. The callbacks read the variables when they run, so they use
 * the fresh array and counter that `beforeEach` assigns.
 */
const listening = [
  PatientOrderDataAgent.sPatientOrderExecutePublisher.subscribe((event) => events.push(event)),
  PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.subscribe(() => changes++),
];
afterAll(() => {
  for (const subscription of listening) subscription.unsubscribe();
});

let cashier: ReturnType<typeof signIn>;
beforeEach(async () => {
  resetHost();
  events = [];
  changes = 0;
  cashier = signIn(await developmentService(), "cashier");
  await signInAs("nurse");
});
afterEach(() => signOut());

/**
 * Sells treatments as the cashier and returns the sheet's id. The service calculates the price
 * first, and `part` is the share of it that is paid: 1 settles the sheet, 0.5 leaves half of it
 * owing. `receivableFee` stays the full price in both cases.
 */
async function sold(lines: [GoodsKey, number][], part = 1): Promise<string> {
  const chargeFormItems = lines.map(([key, unitCount]) => ({ keyId: key, productId: goodsId(key), unitCount }));
  const chargeForms = [{ sourceFormType: ChargeSourceFormType.treatment, chargeFormItems }];
  const sale = { patient: { name: "周小白" }, chargeForms };
  const { chargeSheetSummary } = await cashier.post("charge/calculate", sale);
  const { needPayFee: receivableFee } = chargeSheetSummary;
  const combinedPayItems = [{ payMode: PayMethod.payCash, amount: receivableFee * part }];
  const payment = { combinedPayItems, receivableFee, chargeComment: "" };
  return (await cashier.post("charge/direct-paid", { ...sale, ...payment })).id;
}

const itemsOf = ({ chargeForms = [] }: ChargeInvoiceDetailData): ChargeFormItem[] =>
  chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems);
const read = (id: string) => PatientOrderDataAgent.getPatientOrderDetailInfo(id);

test("paid items can be executed, with a record and their effect, and undone", async () => {
  const id = await sold([
    ["massage", 2],
    ["electrotherapy", 1],
  ]);
  const sheet = await read(id);
  const [massage, electrotherapy] = itemsOf(sheet);
  expect(sheet.executeStatus).toBe(open);
  expect(massage).toMatchObject({ needExecutive: 1, executedUnitCount: 0, drugsCanExecutive: true });

  // Executes the full amounts, 2 and 1, so that nothing remains for the second attempt below.
  const items = [massage!, electrotherapy!].map((item) => ({
    chargeFormItemId: item.id!,
    count: item.unitCount!,
  }));
  const comment = "无不适\n\n嘱休息";
  const effects = [{ id: "effect", treatmentResponse: "酸胀" }];
  expect(await PatientOrderDataAgent.chargeBatchExecute({ items, executorIds, comment, effects })).toBe(true);
  expect(changes).toBe(1);
  expect((await read(id)).executeStatus).toBe(done);
  // nothing is left
  const again = await PatientOrderDataAgent.chargeBatchExecute({ items, executorIds });
  // A failed batch doesn't reject: it resolves with the error in place of `true`, so callers must
  // compare the result. The change count stays at 1, as nothing was executed.
  expect(String(again)).toContain("推拿治疗剩余可执行0次");
  expect(changes).toBe(1);

  const history = await PatientOrderDataAgent.getExecuteRecordList(id);
  const [record, ...others] = history.executeRecords!;
  expect(others).toEqual([]);
  expect(record).toMatchObject({ executeEffect: comment, effects, executorName: "赵雨桐", canModify: true });
  expect(record!.items!.map(({ executeItemName, count }) => [executeItemName, count])).toEqual([
    ["推拿治疗", 2],
    ["中频脉冲电治疗", 1],
  ]);
  // The record was made before both of these moments, so it is found only if the range reaches
  // back further than the exact time given.
  const mine = await PatientOrderDataAgent.getMyExecuteList({ beginDate: new Date(), endTime: new Date() });
  expect(mine.result!.map((one) => one.id)).toContain(id);

  expect(await PatientOrderDataAgent.changeExecuteEffect(record!.id!, { comment: "好转" })).toBe(true);
  expect(await PatientOrderDataAgent.undoExecuteRecordV2(record!.id!)).toBe(true);
  // One each for the execution, the changed effect and the undoing.
  expect(changes).toBe(3);
  // The first event is already that of the undoing, so neither the batch nor the changed effect
  // has published one here. It carries the record as it is after the change, including the new
  // comment.
  const [{ rsp }] = events as ChargeExecuteUndoEvent[] as [ChargeExecuteUndoEvent];
  expect(rsp[0]).toMatchObject({
    status: ExecuteRecordItemStatus.canceled,
    executeEffect: "好转",
    canceledEmployeeName: "赵雨桐",
  });
  expect((await read(id)).executeStatus).toBe(open);
  // The record is already undone, so a second attempt gives an error, again as a result and not as
  // a rejection.
  expect(await PatientOrderDataAgent.undoExecuteRecordV2(record!.id!)).toBeInstanceOf(KIVError);
  // The failed attempt adds no event, yet it raises the change count from 3 to 4.
  expect([events.length, changes]).toEqual([1, 4]);
});

// Follows the numbers of one item: 3 sold and 1 executed leave 2, and refunding those 2 leaves 0,
// so the next execution is refused. Undoing the first one frees 1 again, which can then be
// executed.
test("single items are executed one by one, but not after a refund", async () => {
  const id = await sold([["massage", 3]]);
  const itemId = itemsOf(await read(id))[0]!.id!;
  const [nurse] = executorIds as [string];
  expect(await PatientOrderDataAgent.chargeExecute(itemId, nurse, 1)).toMatchObject({ executedCount: 1, unitCount: 3 });
  const chargeForms = [{ chargeFormItems: [{ id: itemId, unitCount: 2, doseCount: 1 }] }];
  // Read after the execution and sent back with the refund, so it belongs to the sheet as it
  // stands at that point.
  const { dataSignature } = await cashier.get(`charge/${id}`);
  const { needRefundFee } = await cashier.post("charge/calculate", { chargeSheetId: id, payType: 2, chargeForms });
  const combinedPayItems = [{ payMode: PayMethod.payCash, amount: needRefundFee }];
  await cashier.put(`charge/${id}/refund`, { chargeForms, combinedPayItems, dataSignature });
  // Unlike the batch call, `chargeExecute` rejects when the service refuses.
  await expect(PatientOrderDataAgent.chargeExecute(itemId, nurse, 1)).rejects.toThrow("剩余可执行0次");
  await PatientOrderDataAgent.undoExecuteRecord(itemId);
  expect(await PatientOrderDataAgent.chargeExecute(itemId, nurse, 1)).toMatchObject({ executedCount: 1 });
});

test("a nurse can change her own sheet until it is executed; where payment comes first, it is executed only after that", async () => {
  const draft = ExecuteInvoiceDraftManager.instance.createDraft();
  draft.patient!.name = "周小白";
  const chargeFormItems = [{ keyId: "line", productId: goodsId("massage"), unitCount: 1 }];
  // Plain objects with just the fields the service needs, hence the cast.
  draft.chargeForms = [{ sourceFormType: ChargeSourceFormType.treatment, chargeFormItems }] as any;
  const created = await PatientOrderDataAgent.createExecuteInvoice(draft);
  // sent again, as after a lost reply
  expect((await PatientOrderDataAgent.createExecuteInvoice(draft)).id).toBe(created.id);
  const sheet = await read(created.id!);
  itemsOf(sheet)[0]!.unitCount = 2;
  expect(await PatientOrderDataAgent.modifyExecuteInvoice(sheet)).toBe(true);
  const { result } = await PatientOrderDataAgent.getPatientOrderList({
    tab: ExecuteTabType.allBill,
    keyword: "周小白",
  });
  // A single entry also proves that sending the draft twice made no second sheet.
  expect(result!.map(({ id, executeStatus }) => [id, executeStatus])).toEqual([[created.id, open]]);

  const [item] = itemsOf(await read(created.id!));
  const { world } = await developmentService();
  const { clinicId } = exampleClinics.riverside;
  // Writes the setting straight into the service's store, for the clinic where the sheet was
  // created.
  const payFirst = (value: number) =>
    world.store(Properties).write("clinic", clinicId, "clinicNurseSettings.onlyExecuteAfterPaid", value);
  // A function, so that the same execution can be tried under both settings.
  const execute = () => PatientOrderDataAgent.chargeExecute(item!.id!, executorIds[0]!, 1);
  payFirst(1);
  await expect(execute()).rejects.toThrow("未收费");
  payFirst(0);
  // Executes 1 of 2. A partial execution is enough to block both changing and deleting the sheet.
  await execute();
  await expect(PatientOrderDataAgent.modifyExecuteInvoice(await read(created.id!))).rejects.toThrow("已执行");
  await expect(PatientOrderDataAgent.deleteExecuteInvoice(created.id!)).rejects.toThrow("已执行");
});

// Half of the price for one massage is paid and 49 yuan are still owed, so the full price is 98.
// The same execution succeeds once the clinic no longer asks for payment first.
test("where payment comes first, a part of the price isn't enough", async () => {
  const [item] = itemsOf(await read(await sold([["massage", 1]], 0.5)));
  const execute = () => PatientOrderDataAgent.chargeExecute(item!.id!, executorIds[0]!, 1);
  const { world } = await developmentService();
  const { clinicId } = exampleClinics.riverside;
  world.store(Properties).write("clinic", clinicId, "clinicNurseSettings.onlyExecuteAfterPaid", 1);
  await expect(execute()).rejects.toThrow("还有49元未收");
  world.store(Properties).write("clinic", clinicId, "clinicNurseSettings.onlyExecuteAfterPaid", 0);
  await execute();
});

test("loads the phrases and appointments to choose from", async () => {
  expect((await PatientOrderDataAgent.getExecuteEffectTemplate())[0]!.treatmentResponse![0]!.list).toContain("胀");
  expect((await PatientOrderDataAgent.getExecuteEffectTreatmentStaticOptions())![0]!.name).toBe("身体部位");
  const therapist = examplePeople.therapist.id;
  const [upgraded, plain] = await Promise.all([
    PatientOrderDataAgent.getTherapyRegistrations(therapist, new Date()),
    PatientOrderDataAgent.getNormalTherapyRegistrations(therapist, new Date()),
  ]);
  // Both calls must give the same appointments in the same order, whichever version of
  // registration a clinic uses.
  expect(plain.rows!.map(({ id }) => id)).toEqual(upgraded.rows!.map(({ id }) => id));
});

test("only employees of the nurse station can execute and create sheets there", async () => {
  // The bodies are empty, so the refusal must come from the check of permissions and not from the
  // content.
  for (const path of ["nurse", "nurse/execute-records"])
    await expect(cashier.post(path, {})).rejects.toThrow("没有护士站的权限");
});

test("where completed sheets are restricted to managers, others see only open ones and those they have executed", async () => {
  const service = await developmentService();
  const { nurse } = dataPermissionsOf(service.world.store(People).clinic(exampleClinics.riverside.clinicId)!);
  // Replaces the getter on the permissions object itself, which works only as long as the service
  // consults this same object. The mock is removed when the test ends, even if it fails, so that
  // other tests see the real setting.
  const setting = vi.spyOn(nurse, "historySheet", "get").mockReturnValue(PermittedTo.isManager);
  onTestFinished(() => setting.mockRestore());
  const id = await sold([["massage", 1]]);
  const paths = [`nurse/${id}`, `charge/execute-records/charge-sheet/${id}`];
  const colleague = signIn(service, "therapist");
  // While the sheet is open, the colleague can read both paths. This shows that the later refusal
  // comes from its completion.
  for (const path of paths) await colleague.get(path);

  // One massage was sold, so a count of 1 completes the sheet. After that the colleague gets 403,
  // while the nurse who executed it and the manager can still read it.
  const items = itemsOf(await read(id)).map((item) => ({ chargeFormItemId: item.id!, count: 1 }));
  await PatientOrderDataAgent.chargeBatchExecute({ items, executorIds });
  for (const path of paths) {
    await expect(colleague.get(path)).rejects.toMatchObject({ status: 403 });
    for (const person of ["nurse", "manager"] as const) await signIn(service, person).get(path);
  }
});
