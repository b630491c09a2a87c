/*
 * Exercises the outpatient agent from waiting list to finished visit, against a test host that
 * answers its HTTP requests. The host is reset and a doctor signed in before each test; some tests
 * sign in again midway to act as another user, which changes what the queue helpers find. Sheets
 * are looked up by patient name, changed, sent through the agent and read back, so the assertions
 * cover both the request and the stored result. Passing a function to `answerHttp` replaces the
 * replies, and calling it without one brings the normal ones back.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { examplePatients } from "@service/world/patients/example-patients";
import { examplePeople } from "@service/world/people/example-people";
import { prescriptions } from "@testing/prescriptions";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ExaminationsAgent } from "@/data/examination/examinations-agent";
import { HospitalAgent } from "@/data/hospital/hospital-agent";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { PatientOrderAgent } from "@/data/patient-order/patient-order-agent";
import { priceOfSheet } from "../utils/sheet-forms";
import { OutpatientDraftManager } from "./consultation-drafts";
import { OutpatientInvoiceDetail } from "./consultation-sheet";
import { OutpatientAgent } from "./outpatient-agent";
import { OutpatientInvoiceStatus, OutpatientTabId } from "./outpatient-codes";
import type { OutpatientDataEvent } from "./outpatient-replies";
import { expectPrice } from "./prescription/line-bargaining";
import { Attachment } from "./sheet-records";

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(signOut);

const drafts = OutpatientDraftManager.clinicInstance;
const queue = async () => (await OutpatientAgent.getOutpatientList({ tab: OutpatientTabId.normal }))!.result!;
/**
 * The `!` only quiets the compiler: a name that isn't in the first page of the queue gives
 * undefined, which the test about changing the doctor relies on.
 */
const rowOf = async (name: string) => (await queue()).find(({ patient }) => patient?.name === name)!;

test("a waiting patient's sheet is saved as a draft, priced and submitted, and only then is the draft removed", async () => {
  const row = await rowOf("李婉清");
  expect(row).toMatchObject({ status: OutpatientInvoiceStatus.waitVisit, statusName: "待诊" });
  // The order of the spreads matters: the example prescriptions replace the forms of the loaded
  // sheet, and the new draft id comes last so that neither can override it.
  const sheet = JsonMapper.deserialize(OutpatientInvoiceDetail, {
    ...(await OutpatientAgent.getOutpatientInvoiceDetail(row.id!)),
    ...prescriptions,
    draftId: OutpatientDraftManager.generateDraftId(),
  });
  sheet.medicalRecord!.diagnosis = "急性咽炎";
  // Set as a list here, though the agent sends it as JSON text. Finding the same list in the
  // stored record below proves the conversion in both directions.
  sheet.medicalRecord!.obstetricalHistory = ["孕1产1"];
  await drafts.saveDraft(sheet);
  expect(await drafts.loadOutpatientDraft(sheet.draftId!)).toEqual(sheet);

  const priced = await OutpatientAgent.chargeCalculate(sheet);
  expect(priced.prescriptionWesternForms![0]!.totalPrice).toBe(9.3);
  expect(priced.prescriptionInfusionForms![0]!.totalPrice).toBe(67.8);
  expect(priced.prescriptionChineseForms![0]!.totalPrice).toBe(16.38);
  expect(priced.prescriptionExternalForms![0]!.totalPrice).toBe(160);
  expect(priced.productForms![0]!.localTotalPrice).toBe(20);
  // The five forms above add up to 273.48, so 15 of this total comes from outside them.
  expect(priceOfSheet(priced)).toBe(288.48);
  expect(priced.prescriptionWesternForms![0]!.prescriptionFormItems![0]!.productInfo).toMatchObject({ name: "舒宁" });

  // The draft is removed in the callback, which the agent runs after the PUT has succeeded.
  // Removing it earlier would lose the doctor's work if the request failed.
  const submit = (sent: OutpatientInvoiceDetail) =>
    OutpatientAgent.updateOutpatientInvoice(sent, () => drafts.removeDraft(sheet.draftId!));
  // The first attempt fails on purpose. The draft must survive it, and the same priced sheet must
  // still be accepted on the second attempt.
  answerHttp(() => ({ ok: false, status: 500 }));
  await expect(submit(priced)).rejects.toThrow();
  expect(await drafts.getAllDrafts()).toHaveLength(1);
  answerHttp();
  const submitted = await submit(priced);
  expect(await drafts.getAllDrafts()).toEqual([]);

  expect(submitted).toMatchObject({ id: row.id, status: OutpatientInvoiceStatus.visited });
  expect(priceOfSheet(submitted)).toBe(288.48);
  const stored = await OutpatientAgent.getOutpatientInvoiceDetail(row.id!);
  expect(stored).toMatchObject(prescriptions);
  expect(stored.medicalRecord).toMatchObject({ diagnosis: "急性咽炎", obstetricalHistory: ["孕1产1"] });
  expect((await rowOf("李婉清")).statusName).toBe("已诊");
  const bill = await OutpatientAgent.changePatientToOrderCopy(stored.patientOrderId!);
  // a form of each kind, and the registration fee
  expect(bill!.chargeForms).toHaveLength(6);
  // The visit just completed comes first, before the older one.
  const history = await OutpatientAgent.getOutpatientHistoryList(examplePatients.allergic.id);
  expect(history!.result!.map(({ medicalRecord }) => medicalRecord!.diagnosis)).toEqual([
    "急性咽炎",
    "急性上呼吸道感染",
  ]);
});

/**
 * Goes through the queue of whoever is signed in, so a sheet must be opened before switching to a
 * user who doesn't have the patient there.
 */
const openSheet = async (name: string) => OutpatientAgent.getOutpatientInvoiceDetail((await rowOf(name)).id!);

/**
 * Leaving out `unitCount` gives a line without a quantity, which the service has to refuse.
 */
const oneMedicine = (goods: string, unitCount?: number) =>
  JsonMapper.deserialize(OutpatientInvoiceDetail, {
    prescriptionWesternForms: [{ prescriptionFormItems: [{ goodsId: goods, unit: "盒", unitCount }] }],
  }).prescriptionWesternForms!;

test("a refused sheet gives the reason, and the patient goes on waiting", async () => {
  const sheet = await openSheet("张伟");
  // Copies the sheet for each attempt, so one bad change doesn't leak into the next.
  // `Object.assign` also copies undefined values, which is how the patient can be taken away
  // below.
  const refusal = (change: object) =>
    expect(OutpatientAgent.updateOutpatientInvoice(Object.assign(new OutpatientInvoiceDetail(), sheet, change)))
      .rejects;
  await refusal({ prescriptionWesternForms: oneMedicine(goodsId("eyeDrops"), 1) }).toThrow("氯霉素滴眼液已停用");
  await refusal({ prescriptionWesternForms: oneMedicine(goodsId("ibuprofen")) }).toThrow("请填写布洛芬缓释胶囊的数量");
  await refusal({ doctorId: "employee-su" }).toThrow("请选择接诊医生");
  await refusal({ patient: undefined }).toThrow("请选择患者");

  // The sheet is sent unchanged this time, so the lock held by the other doctor is the sole reason
  // left for refusing it.
  const { outpatientSheet: businessKey } = PatientOrderLockType;
  await signInAs("travellingDoctor", "riverside");
  await PatientOrderAgent.postPatientOrderLock(sheet.patientOrderId!, { businessKey });
  await signInAs("doctor");
  await refusal({}).toThrow("曾慕白正在编辑门诊单");
  // `status` is what shows that the visit wasn't completed; `statusName` is a finer label and can
  // differ while `status` stays at `waitVisit`.
  expect(await rowOf("张伟")).toMatchObject({ status: OutpatientInvoiceStatus.waitVisit, statusName: "接诊中" });
});

test("another clinic of the chain can read a completed visit, but not change it", async () => {
  // Both sheets are opened before the clinic changes, because they are found through the first
  // doctor's queue.
  const [waiting, ended] = [await openSheet("张伟"), await openSheet("孙国强")];
  await signInAs("travellingDoctor", "lakeside");
  await expect(OutpatientAgent.getOutpatientInvoiceDetail(waiting.id!)).rejects.toThrow("门诊单不存在");
  const { medicalRecord, patientOrderId } = await OutpatientAgent.getOutpatientInvoiceDetail(ended.id!);
  // Kept as functions so that each request starts when its turn comes. Promises created here
  // together could reject before anything awaits them.
  const changes = [
    () => OutpatientAgent.updateOutpatientInvoice(ended),
    () => OutpatientAgent.saveMedicalRecord({ medicalRecordId: medicalRecord!.id!, medicalRecord: medicalRecord! }),
    () => PatientOrderAgent.postPatientOrderLock(patientOrderId!),
  ];
  for (const change of changes) await expect(change()).rejects.toThrow("请切换门店后修改");
});

test("a new patient's sheet that is sent twice creates one visit", async () => {
  const sheet = JsonMapper.deserialize(OutpatientInvoiceDetail, {
    draftId: OutpatientDraftManager.generateDraftId(),
    // without a mobile number nothing else identifies her
    patient: { name: "周小白", sex: "女", age: { year: 30 } },
    prescriptionWesternForms: oneMedicine(goodsId("ibuprofen"), 1),
  });
  // The second request goes out after the first has been answered, like a repeat after a lost
  // reply. Both carry the same `draftId`, by which the service recognises the sheet.
  const [first, second] = [
    await OutpatientAgent.createOutpatientInvoice(sheet),
    await OutpatientAgent.createOutpatientInvoice(sheet),
  ];
  expect(second.id).toBe(first.id);
  expect(first).toMatchObject({
    doctorName: "林知远",
    departmentName: "中医科",
    isLocalDraft: false,
  });
  expect(priceOfSheet(first)).toBe(18.6);
  expect((await queue()).filter(({ patient }) => patient?.name === "周小白")).toHaveLength(1);
  // The keyword is made of the pinyin initials of her name. A count of 1 confirms again that no
  // second visit exists.
  expect((await OutpatientAgent.getOutpatientList({ keyword: "zxb" }))!.totalCount).toBe(1);
});

test("a price requested for a line, a form or the whole sheet is the price charged", async () => {
  const sheet = JsonMapper.deserialize(OutpatientInvoiceDetail, { ...(await openSheet("张伟")), ...prescriptions });
  // This is the line object inside the sheet, not a copy, so a price requested on it travels with
  // the sheet.
  const [line] = sheet.prescriptionChineseForms![0]!.prescriptionFormItems!;
  expectPrice(line!, { ratio: 0.9 });
  let priced = await OutpatientAgent.chargeCalculate(sheet);
  // 15 g at 0.12 yuan for 7 doses
  const regular = { sourceUnitPrice: 0.12, totalPriceRatio: 0.9 };
  expect(priced.prescriptionChineseForms![0]!.prescriptionFormItems![0]).toMatchObject({
    ...regular,
    totalPrice: 11.34,
  });

  // Takes back the ratio on the line, so that the form's total is the one request left. The
  // regular total of 16.38 has to drop by 1.38 to reach 15, and the two lines share that as -1.06
  // and -0.32, in proportion to their prices of 12.60 and 3.78.
  expectPrice(line!, {});
  sheet.prescriptionChineseForms![0]!.expectedTotalPrice = 15;
  priced = await OutpatientAgent.chargeCalculate(sheet);
  const [form] = priced.prescriptionChineseForms!;
  expect(form!.totalPrice).toBe(15);
  expect(form!.prescriptionFormItems!.map(({ formFlatPrice }) => formFlatPrice)).toEqual([-1.06, -0.32]);

  // The form keeps its requested 15, so the sheet comes to 288.48 - 1.38 = 287.10 before this
  // request, and the adjustment is 280 - 287.10 = -7.1.
  sheet.expectedTotalPrice = 280;
  priced = await OutpatientAgent.chargeCalculate(sheet);
  expect(priced).toMatchObject({ expectedTotalPrice: 280, adjustmentFee: -7.1 });
  sheet.expectedTotalPrice = -1;
  await expect(OutpatientAgent.chargeCalculate(sheet)).rejects.toThrow("价格不正确");

  sheet.expectedTotalPrice = 200;
  // Saving the prices leaves the medical record out of the request body. The check at the end
  // makes sure that it is left out of a copy and that the caller's sheet still has it.
  const { diagnosis } = sheet.medicalRecord!;
  expect(await OutpatientAgent.putOutpatientAdjustmentPrice(sheet)).toMatchObject({
    expectedTotalPrice: 200,
    isWaitVisit: true,
  });
  expect(sheet.medicalRecord).toMatchObject({ diagnosis });
});

test("observers are notified of each successful change, and not of failed ones", async () => {
  const notices: (OutpatientDataEvent | undefined)[] = [];
  // A `Subject` doesn't replay earlier events, so the subscription has to come before the first
  // change. The observer is static and shared, hence the unsubscribing at the end.
  const subscription = OutpatientAgent.changeObserver.subscribe((notice) => notices.push(notice));
  const { id } = await OutpatientAgent.postCreateOnlineDraft({ type: 0 });
  expect((await queue())[3]).toMatchObject({ id, statusName: "接诊中" });
  await OutpatientAgent.deleteOnlineDraft(id!);
  // Deleting a second time must not reject. `deleteOnlineDraft` ignores a failed request and emits
  // anyway, so one creation and two deletions make three notices.
  await OutpatientAgent.deleteOnlineDraft(id!);
  expect(await queue()).not.toContainEqual(expect.objectContaining({ id }));
  expect(notices).toEqual([undefined, undefined, undefined]);

  const sheet = await openSheet("张伟");
  // The request itself succeeds and then the callback rejects. Observers are notified after the
  // callback, so the count stays at three.
  const failing = OutpatientAgent.updateOutpatientInvoice(sheet, () => Promise.reject(new Error("no room")));
  await expect(failing).rejects.toThrow("no room");
  expect(notices).toHaveLength(3);
  subscription.unsubscribe();
});

test("pictures, the medical record and the doctor can be changed without the rest of the sheet", async () => {
  const sheet = await openSheet("徐静怡");
  // One picture has a misleading `sort` and the other has none. The agent numbers them by
  // position, so 7 becomes 0 and the missing one becomes 1.
  const images = [{ url: "a", sort: 7 }, { url: "b" }].map((image) => Object.assign(new Attachment(), image));
  const withImages = await OutpatientAgent.updateAttachments(sheet.id!, images, true);
  expect(withImages!.prescriptionAttachments).toMatchObject([
    { url: "a", sort: 0 },
    { url: "b", sort: 1 },
  ]);

  // An empty list is sent as an empty text, and it comes back as undefined rather than as a list.
  // The record has no id of its own here; the one in the address decides which record is changed.
  const medicalRecord = Object.assign(new MedicalRecord(), { chiefComplaint: "孕期咳嗽", obstetricalHistory: [] });
  const saved = await OutpatientAgent.saveMedicalRecord({ medicalRecordId: sheet.medicalRecord!.id!, medicalRecord });
  expect(saved).toMatchObject({ chiefComplaint: "孕期咳嗽", id: sheet.medicalRecord!.id });
  expect(saved!.obstetricalHistory).toBeUndefined();

  const { waitVisit: status } = OutpatientInvoiceStatus;
  const doctorId = examplePeople.travellingDoctor.id;
  // The status stays the same and just the doctor changes, which moves the patient from one
  // doctor's queue to the other's.
  await OutpatientAgent.putOutpatientInvoiceStatus({ formId: sheet.id!, status, doctorId });
  expect(await rowOf("徐静怡")).toBeUndefined();
  await signInAs("travellingDoctor", "riverside");
  const moved = await openSheet("徐静怡");
  expect(moved).toMatchObject({ doctorName: "曾慕白", medicalRecord: { chiefComplaint: "孕期咳嗽" } });
  expect(moved.prescriptionAttachments).toHaveLength(2);
});

test("a patient's history contains his visits in the whole chain, and an unregistered patient has none", async () => {
  // `totalCount` counts all visits, while `result` holds no more than the limit: 3 visits, 2 of
  // them returned.
  const history = await OutpatientAgent.getOutpatientHistoryList(examplePatients.hypertensive.id, 0, 2);
  expect(history).toMatchObject({
    totalCount: 3,
    limit: 2,
    result: [{ doctorName: "林知远" }, { doctorName: "林知远" }],
  });
  expect(await HospitalAgent.getOutpatientControllerInformation(history!.result![0]!.id!)).toMatchObject({
    doctorName: "林知远",
    departmentName: "中医科",
    diagnosedDate: expect.any(Date),
    medicalRecord: { diagnosis: "高血压病，2型糖尿病" },
  });
  expect(await OutpatientAgent.getPastHistory(examplePatients.hypertensive.id)).toContain("高血压10年");
  await expect(OutpatientAgent.getOutpatientHistoryList(examplePatients.single.id)).rejects.toThrow("患者不存在");
  // From here on a request would fail the test, so both calls have to return without sending one.
  answerHttp(() => expect.unreachable());
  expect(await OutpatientAgent.getOutpatientHistoryList("0".repeat(32))).toBeUndefined();
  expect(await OutpatientAgent.getPrescriptionFormLogisticsTrace("")).toBeUndefined();
});

test("defaults are used until the settings have been loaded, which happens only once", async () => {
  // A failed request must not reject: the usage settings fall back to defaults, while the
  // antimicrobial settings have none and stay undefined.
  answerHttp(() => ({ ok: false, status: 500 }));
  expect(await OutpatientAgent.getUsageConfig()).toMatchObject({ infusion: 0, quickDiagnosis: 1 });
  expect(await OutpatientAgent.getAntimicrobialDrugConfig()).toBeUndefined();
  // A successful but empty reply gives undefined, not the defaults. Neither this nor the failure
  // is kept, since the next call with normal replies still loads the real settings.
  answerHttp(() => ({ ok: true, status: 200, text: '{"data":{}}' }));
  expect(await OutpatientAgent.getUsageConfig()).toBeUndefined();
  answerHttp();
  await signInAs("owner");
  expect(await OutpatientAgent.getUsageConfig()).toMatchObject({ quickDiagnosis: 0 });
  // `quickDiagnosis` is 1 in the defaults and 0 in the loaded settings, so getting 0 while
  // requests are blocked shows that the loaded ones were kept.
  answerHttp(() => expect.unreachable());
  expect(await OutpatientAgent.getUsageConfig()).toMatchObject({ quickDiagnosis: 0 });
});

test("examinations are ordered with the sheet and reported later; employees have their qualifications", async () => {
  const [examination] = (await ExaminationsAgent.getOutpatientExaminationsListByPatientOrderId(
    (
      await rowOf("王小满")
    ).patientOrderId!,
  ))!.examItems!;
  // The report is fetched by the id of the examination's own sheet, not by that of the
  // consultation sheet.
  const report = await OutpatientAgent.queryExaminations(examination!.examinationSheetId!);
  expect(report!.items![0]).toMatchObject({ name: "白细胞计数", ref: '{"min":3.5,"max":9.5}' });
  const doctor = await OutpatientAgent.getClinicEmployeesList(examplePeople.doctor.id);
  expect(doctor!.chainInfo!.practiceInfo).toMatchObject([
    { typeStr: "中医师", titleValue: "232", titleStr: "副主任医师" },
  ]);
  expect(await OutpatientAgent.getSupervisionSccaDoctorCaInfo(doctor!.id!)).toMatchObject({ isAlreadyBound: true });
});

test("a herbal prescription has the same key each time its sheet is loaded", async () => {
  // The reply has an `id` but no `keyId`, so the agent must derive the key from the id. A newly
  // generated one would differ on each load, and an editor would lose its form.
  answerHttp(() => ({ text: '{"data":{"prescriptionChineseForms":[{"id":"herbs"}]}}' }));
  const load = async () =>
    (await OutpatientAgent.getOutpatientInvoiceDetail("sheet")).prescriptionChineseForms![0]!.keyId;
  const key = await load();
  // Without this check, two missing keys would also count as equal.
  expect(key).toBeTruthy();
  expect(await load()).toBe(key);
});
