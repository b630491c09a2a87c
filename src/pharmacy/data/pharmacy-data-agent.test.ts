/*
 * Runs the pharmacy's requests against the development service, from the sale to dispensing,
 * return, refund and delivery. Two people take part: a cashier, whose session talks to the service
 * directly, and the signed-in pharmacist, for whom `PharmacyDataAgent` sends its requests. Stock
 * and bills are read through the cashier's session, so they show the effect of the agent's calls
 * from the other side. The host is reset before each test, and the events that the agent publishes
 * are gathered in a fresh array.
 */
import { signIn } from "@service/testing";
import { Properties } from "@service/world/clinic/properties";
import { type GoodsKey, goodsId } from "@service/world/goods/example-goods";
import { examplePeople } from "@service/world/people/example-people";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterAll, afterEach, beforeEach, expect, test } from "vitest";
import { PatientOrderBusinessScene, PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { ChargeSourceFormType, PayMethod } from "@/charge/data/charge-codes";
import { PharmacyType } from "@/data/goods/goods-types";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import type { DispensingForm } from "./dispensing-form";
import type { DispensingFormItem } from "./dispensing-form-item";
import { formsToSend } from "./dispensing-requests";
import type { DispensingSheet } from "./dispensing-sheet";
import { DispensingStatus, PharmacyTabType, ProcessedStatus } from "./pharmacy-codes";
import { PharmacyDataAgent } from "./pharmacy-data-agent";
import type { PharmacyDataEvent } from "./pharmacy-replies";

const { goods, chinesePrescription } = ChargeSourceFormType;
const { waiting, dispensed, unDispensed, sectional, canceled } = DispensingStatus;

let events: PharmacyDataEvent[];
/**
 * One subscription serves all tests. The callback looks up `events` anew at each call, so it fills
 * the array that `beforeEach` has just assigned.
 */
const listening = PharmacyDataAgent.publisher.subscribe((event) => events.push(event));
afterAll(() => listening.unsubscribe());

let cashier: ReturnType<typeof signIn>;
beforeEach(async () => {
  // The reset must come first, since the cashier's session is made with the service that is
  // obtained after it.
  resetHost();
  events = [];
  cashier = signIn(await developmentService(), "cashier");
  await signInAs("pharmacist");
});
afterEach(() => signOut());

const patient = { name: "周小白" };

/** Sells goods for cash, and answers the sale with its dispensing sheet. */
async function sold(
  lines: [GoodsKey, number][],
  payment: object = {},
  form: object = {},
): Promise<{ id: string; sheet: DispensingSheet }> {
  const chargeFormItems = lines.map(([key, unitCount]) => ({ keyId: key, productId: goodsId(key), unitCount }));
  const sale = { patient, chargeForms: [{ sourceFormType: goods, ...form, chargeFormItems }] };
  const { chargeSheetSummary } = await cashier.post("charge/calculate", sale);
  // The service works out the price, and the sale is then paid with exactly that amount.
  const { needPayFee: receivableFee } = chargeSheetSummary;
  const combinedPayItems = [{ payMode: PayMethod.payCash, amount: receivableFee }];
  // `payment` comes last, so a test can replace the cash with another way to pay or add members
  // such as `dispensing`.
  const paid = { combinedPayItems, receivableFee, chargeComment: "", ...payment };
  const { id } = await cashier.post("charge/direct-paid", { ...sale, ...paid });
  // Looks the sheet up by the patient's name and takes the first hit, so the sheet of the latest
  // sale must head the list.
  return { id, sheet: await find(patient.name) };
}

async function find(keyword: string): Promise<DispensingSheet> {
  const { result } = await PharmacyDataAgent.getDispensingList({ keyword });
  return PharmacyDataAgent.getDispensingSheet(result![0]!.id!);
}

/**
 * Puts the contents of a package deal in its place, so the tests see the medicines that are really
 * handed over.
 */
const itemsOf = ({ dispensingForms }: DispensingSheet): DispensingFormItem[] =>
  dispensingForms!.flatMap((form) => form.dispensingFormItems!).flatMap((item) => item.composeChildren ?? item);
/**
 * Spreading a line copies only its own fields. `doseCount` is an accessor of the class and would
 * be lost, so it is added by hand; `formsToSend` turns the literals into instances again.
 */
const only = (item: DispensingFormItem, unitCount = item.unitCount): DispensingForm[] =>
  [{ dispensingFormItems: [{ ...item, unitCount, doseCount: item.doseCount }] }] as any;
/**
 * Dispenses the whole sheet unless `forms` narrows it down. `members` can add to the request, such
 * as `isReDispense`.
 */
const dispense = ({ id, dispensingForms }: DispensingSheet, forms = dispensingForms!, members: object = {}) =>
  PharmacyDataAgent.dispenseMedicine(id!, { dispensingForms: formsToSend(forms), dispensedByIds: [], ...members });
const stockOf = async (key: GoodsKey) => (await cashier.get(`goods/${goodsId(key)}`)).packageCount;

test("dispensing reduces the stock and prevents a refund; a return goes back to the batch it came from", async () => {
  const before = await stockOf("pearSyrup");
  // a treatment isn't on the dispensing sheet
  const { id, sheet } = await sold([
    ["pearSyrup", 3],
    ["massage", 1],
  ]);
  const [jars, ...others] = itemsOf(sheet);
  expect([jars, others]).toMatchObject([{ name: "秋梨膏", unitCount: 3, status: waiting, checked: true }, []]);
  // The sale alone doesn't touch the stock; that happens when the goods are handed over.
  expect(await stockOf("pearSyrup")).toBe(before);

  // 4 is more than the 3 that were sold. A refused request must not reach the listeners either.
  await expect(dispense(sheet, only(jars!, 4))).rejects.toThrow("秋梨膏的可发数量不足");
  expect(events).toEqual([]);
  // After 2 of 3 jars the sheet as a whole is still waiting; only its status name and the line's
  // own status show that it was begun.
  expect(await dispense(sheet, only(jars!, 2))).toMatchObject({
    id: sheet.id,
    status: waiting,
    statusName: "部分发药",
  });
  const begun = await PharmacyDataAgent.getDispensingSheet(sheet.id!);
  // `unitCount` stays at the 3 that were sold, and the open quantity is in `remainingUnitCount`.
  expect(itemsOf(begun)).toMatchObject([{ status: sectional, unitCount: 3, remainingUnitCount: 1 }]);
  expect(await stockOf("pearSyrup")).toBe(before - 2);
  const bill = await cashier.get(`charge/${id}`);
  // Of the 3 jars sold, 2 have been handed over, so the cashier can refund just 1.
  expect(bill.chargeForms[0].chargeFormItems[0]).toMatchObject({ canRefundUnitCount: 1 });

  const rest = only(itemsOf(begun)[0]!, 1);
  expect(await dispense(begun, rest)).toMatchObject({ status: dispensed });
  // The same request a second time finds nothing left to dispense, although `begun` still shows an
  // open jar.
  await expect(dispense(begun, rest)).rejects.toThrow("可发数量不足");
  // `begun` was read before the last jar was dispensed. The typed `count__` decides what is
  // returned: all 3 jars.
  const returned = Object.assign(itemsOf(begun)[0]!, { count__: 3 });
  expect(await PharmacyDataAgent.refundMedicine(sheet.id!, only(returned))).toMatchObject({ status: unDispensed });
  expect(await stockOf("pearSyrup")).toBe(before);
  // Three requests succeeded and two were refused, so there are three events.
  expect(events.map((event) => event.constructor.name)).toEqual([
    "PharmacyDataEventDispense",
    "PharmacyDataEventDispense",
    "PharmacyDataEventRefund",
  ]);
  const records = await PharmacyDataAgent.getDrugOperationRecords(sheet.id!);
  // The newest step comes first, and the history starts with the cashier's sale.
  expect(records.map(({ content, operatorName }) => `${operatorName}${content}`)).toEqual([
    "陈柏年退药",
    "陈柏年发药",
    "陈柏年发药",
    "苏晓雯收费",
  ]);
});

test("returned medicine can be dispensed again, from batches chosen by the pharmacist", async () => {
  const { sheet } = await sold([["amoxicillin", 2]]);
  const [box] = itemsOf(sheet);
  await dispense(sheet);
  // No `count__` was typed, so the line's whole `unitCount` of 2 goes back.
  await PharmacyDataAgent.refundMedicine(sheet.id!, only(box!));

  // Without an earlier result the service makes the first proposal, which takes the goods from the
  // batch they came from.
  const { dispensingSheetCalculateResult: plan } = (await PharmacyDataAgent.reDispenseDetailCalculate(sheet.id!))!;
  expect(plan).toMatchObject({ canReDispense: true, reDispenseByOriginBatch: true });
  const line = plan!.dispensingForms![0]!.dispensingFormItems![0]!;
  const [first, second] = line.alternativeBatches!;
  expect(line.dispenseBatches).toMatchObject([{ batchId: first!.batchId, unitCount: 2, unit: "盒" }]);

  // Changes the line inside `plan`, so passing `plan` sends the choice along. One box from the
  // second batch doesn't cover the 2 returned ones, but two do.
  const chosen = (unitCount: number) => {
    Object.assign(line, { reDispenseByOriginBatch: false, dispenseBatches: [{ batchId: second!.batchId, unitCount }] });
    return PharmacyDataAgent.reDispenseDetailCalculate(sheet.id!, plan);
  };
  expect((await chosen(1))!.dispensingSheetCalculateResult!.canReDispense).toBe(false);
  expect((await chosen(2))!.dispensingSheetCalculateResult!.canReDispense).toBe(true);

  // The sheet must be read again, because the one loaded before the return knows nothing of the
  // returned quantities that `setReDispensingStatus` moves back.
  const again = await PharmacyDataAgent.getDispensingSheet(sheet.id!);
  again.setReDispensingStatus();
  const stockIn = async (batchId: string | undefined) => {
    const batches = itemsOf(await PharmacyDataAgent.getDispensingSheet(sheet.id!))[0]!.dispensingFormItemBatches!;
    return batches.find((batch) => batch.batchId === batchId)!.batchInfo!.packageCount as number;
  };
  const before = await stockIn(second!.batchId);
  // Carries the last choice, 2 boxes from the second batch, over from the plan to the line that is
  // dispensed.
  itemsOf(again)[0]!.dispenseBatches = line.dispenseBatches;
  // Unless the request says that it dispenses again, the service sees nothing open on this sheet.
  await expect(dispense(again)).rejects.toThrow("可发数量不足");
  expect(await dispense(again, undefined, { isReDispense: 1 })).toMatchObject({ status: dispensed });
  expect(await stockIn(second!.batchId)).toBe(before - 2);
});

test("the medicines of a package deal are dispensed, and then prevent its refund", async () => {
  const { id, sheet } = await sold([["coldPackage", 3]]);
  // Each package holds one bag, so 3 packages give a line of 3 bags.
  expect(itemsOf(sheet)).toMatchObject([{ name: "板蓝根颗粒", unitCount: 3, unit: "包", status: waiting }]);
  const { chargeForms, dataSignature } = await cashier.get(`charge/${id}`);
  // When refunding, `unitCount` is the quantity to give back: one package for 99. That leaves 3 -
  // 1 = 2 packages for 198, and the contents shrink along with them.
  chargeForms[0].chargeFormItems[0].unitCount = 1;
  const combinedPayItems = [{ payMode: PayMethod.payCash, amount: 99 }];
  await cashier.put(`charge/${id}/refund`, { chargeForms, combinedPayItems, dataSignature });
  const rest = await PharmacyDataAgent.getDispensingSheet(sheet.id!);
  const [pack] = rest.dispensingForms![0]!.dispensingFormItems!;
  expect(pack).toMatchObject({ unitCount: 2, totalPrice: 198, composeChildren: [{ unitCount: 2 }] });
  await dispense(rest);
  const bill = await cashier.get(`charge/${id}`);
  // Handing over the contents of both remaining packages leaves nothing that the cashier could
  // refund.
  expect(bill.chargeForms[0].chargeFormItems[0]).toMatchObject({ canRefundUnitCount: 0 });
});

test("refunded lines can't be dispensed, and nothing can while a refund is in progress", async () => {
  const { id, sheet } = await sold([["pearSyrup", 2]]);
  const lock = {
    businessKey: PatientOrderLockType.chargeSheet,
    businessScene: PatientOrderBusinessScene.CHARGE_SHEET_REFUND,
  };
  const query = new URLSearchParams(lock as any);
  // The lock is on the visit, not on the dispensing sheet, and unlocking needs the `identity` that
  // comes back here.
  const { identity, value } = await cashier.post(`patientorders/${sheet.patientOrderId}/lock?${query}`);
  await expect(dispense(sheet)).rejects.toThrow("苏晓雯正在退费");
  await cashier.post(`patientorders/${sheet.patientOrderId}/unlock?${query}&identity=${identity}`, value);

  const { chargeForms, dataSignature } = await cashier.get(`charge/${id}`);
  // The forms are sent back unchanged, so both jars are refunded, for 96 in all.
  const combinedPayItems = [{ payMode: PayMethod.payCash, amount: 96 }];
  await cashier.put(`charge/${id}/refund`, { chargeForms, combinedPayItems, dataSignature });
  // `sheet` was read before the refund and still looks open, so it is the service that must
  // refuse.
  await expect(dispense(sheet)).rejects.toThrow("可发数量不足");
  const refunded = await PharmacyDataAgent.getDispensingSheet(sheet.id!);
  expect([refunded.status, itemsOf(refunded)[0]!.status]).toEqual([canceled, canceled]);
});

test("only pharmacy staff can dispense", async () => {
  const { sheet } = await sold([["pearSyrup", 1]]);
  // Sent through the cashier's session, since the agent would send it as the signed-in pharmacist.
  const body = { dispensingForms: formsToSend(sheet.dispensingForms!) };
  await expect(cashier.put(`pharmacy/dispensings/${sheet.id}/dispense`, body)).rejects.toThrow("权限");
});

test("what an outside pharmacy prepares for the clinic needs no stock", async () => {
  const virtual = { pharmacyType: PharmacyType.virtual, vendorId: "pharmacy-city" };
  const { sheet } = await sold([["notoginseng", 30]], {}, { ...virtual, sourceFormType: chinesePrescription });
  const [powder] = itemsOf(sheet);
  expect(sheet).toMatchObject({ isVirtualPharmacy: true, pharmacyName: "同城代煎中心" });
  // The stock is ignored for such a sheet, so the line counts as sufficient and can be dispensed
  // like others.
  expect(powder!.stockInfo.stockEnough).toBe(true);
  expect(await dispense(sheet)).toMatchObject({ status: dispensed });
});

test("the cashier can dispense goods in stock while charging", async () => {
  // `dispensing` travels with the payment, so the sheet is already dispensed when it is first
  // read, in the cashier's name.
  const { sheet } = await sold([["pearSyrup", 1]], { dispensing: 1 });
  expect(sheet).toMatchObject({ status: dispensed, dispensedByEmployee: [{ name: "苏晓雯" }] });
});

test("where prescriptions are checked, dispensing is possible only after both checks", async () => {
  // Replaces the pharmacist's sign-in with that of a manager in another clinic, whose waiting
  // sheets are there without a sale.
  await signInAs("manager", "lakeside");
  const { result } = await PharmacyDataAgent.getDispensingList({ keyword: "林秀英", status: [waiting] });
  // The visit has one sheet for each of two pharmacies. Sorting makes the comparison independent
  // of the order in the list.
  expect(result!.map(({ pharmacyName }) => pharmacyName).sort()).toEqual(["中药房", "西药房"]);
  const sheet = await PharmacyDataAgent.getDispensingSheet(result!.find((row) => row.pharmacyNo === 1)!.id!);
  const formIds = sheet.dispensingForms!.map((form) => form.id!);
  const compound = () => PharmacyDataAgent.updatePrescriptionCompoundStatus(sheet.id!, formIds);

  await expect(dispense(sheet)).rejects.toThrow("请先审方");
  await expect(compound()).rejects.toThrow("请先审方");
  // The pharmacist named here doesn't work in this clinic, so the check can't be recorded in that
  // name.
  const stranger = PharmacyDataAgent.updatePrescriptionStatus(sheet.id!, formIds, examplePeople.pharmacist.id);
  await expect(stranger).rejects.toThrow("不在本诊所");
  await PharmacyDataAgent.updatePrescriptionStatus(sheet.id!, formIds);
  // The steps build on each other: first the check of the prescription, then compounding, then
  // dispensing. They can only be undone in the opposite order, and no longer once the medicines
  // are handed over.
  await expect(dispense(sheet)).rejects.toThrow("请先调配");
  await compound();
  await expect(PharmacyDataAgent.cancelPrescriptionStatus(sheet.id!)).rejects.toThrow("请先取消调配");
  expect(await PharmacyDataAgent.cancelPrescriptionCompoundStatus(sheet.id!)).toMatchObject({ compoundedStatus: 1 });
  await compound();
  expect(await dispense(sheet)).toMatchObject({ status: dispensed });
  await expect(PharmacyDataAgent.cancelPrescriptionCompoundStatus(sheet.id!)).rejects.toThrow("药品已发出");
});

test("herbs are processed and sent; the address can be changed until then", async () => {
  const list = async (tab: PharmacyTabType) => (await PharmacyDataAgent.getDispensingList({ tab })).result!;
  // One sheet stands in both tabs, because its herbs are still to be processed and its parcel
  // still to be sent.
  const [row] = await list(PharmacyTabType.tabOnline);
  expect(await list(PharmacyTabType.tabExpress)).toMatchObject([{ id: row!.id, waitingDelivery: true }]);
  const sheet = await PharmacyDataAgent.getDispensingSheet(row!.id!);
  const [form] = sheet.dispensingForms!;
  const takeMedicationTime = "2030-01-02 09:30";
  await PharmacyDataAgent.updateProcessStatus(sheet.id!, [form!.id!], undefined, [
    { formId: form!.id!, takeMedicationTime },
  ]);
  expect(await list(PharmacyTabType.tabOnline)).toEqual([]);

  // Starts from the existing delivery details, because the request sends the whole address and not
  // only what has changed.
  const info = Object.assign(new DeliveryInfo(), sheet.deliveryInfo, { deliveryOrderNo: "FY1" });
  await PharmacyDataAgent.updateDeliveryInfo(sheet.id!, info);
  // A parcel can't be sent before its medicines have been dispensed.
  await expect(PharmacyDataAgent.completeDelivery(sheet.id!)).rejects.toThrow("请先发药");
  await dispense(sheet);
  await PharmacyDataAgent.completeDelivery(sheet.id!);
  // once sent, the tracking number can be changed but not the address
  const changed = (members: Partial<DeliveryInfo>) => Object.assign(new DeliveryInfo(), info, members);
  await PharmacyDataAgent.updateDeliveryInfo(sheet.id!, changed({ deliveryOrderNo: "FY2" }));
  const elsewhere = PharmacyDataAgent.updateDeliveryInfo(sheet.id!, changed({ addressDetail: "别处" }));
  await expect(elsewhere).rejects.toThrow("状态已变化");
  // The second tracking number was kept, and the refused change of the address has left no trace.
  const sent = await PharmacyDataAgent.getDispensingSheet(sheet.id!);
  expect(sent).toMatchObject({
    processedStatus: ProcessedStatus.finish,
    waitingDelivery: false,
    deliveryInfo: { deliveryOrderNo: "FY2", addressDetail: info.addressDetail },
    dispensingForms: [{ takeMedicationTime }],
  });
});

test("if the insurance requires a complete return, the refusal names what is missing", async () => {
  const { world } = await developmentService();
  // Switches the rule on for this clinic directly in the service's data, as there is no request
  // for it here.
  world.store(Properties).write("clinic", "clinic-riverside", "clinicBasic.charge.shebao.allRefund", 1);
  const { sheet } = await sold([["isatis", 2]], {
    combinedPayItems: [{ payMode: PayMethod.payHealthCard, amount: 27.6 }],
  });
  await dispense(sheet);
  const { id } = itemsOf(sheet)[0]!;
  const check = (unitCount: number) =>
    PharmacyDataAgent.checkRefund(sheet.id!, [{ dispensingFormItemId: id!, unitCount, doseCount: 1 }]);
  // Returning 1 of the 2 leaves 1 missing, which the reply lists; with both selected the list is
  // empty.
  expect(await check(1)).toMatchObject({ isAllMedicareItemsSelected: false, preCheckItems: [{ unitCount: 1 }] });
  expect(await check(2)).toMatchObject({ isAllMedicareItemsSelected: true, preCheckItems: [] });
});
