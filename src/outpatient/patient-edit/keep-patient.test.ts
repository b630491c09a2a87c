/*
 * Runs `keepPatient` for signed-in users and mostly reads the outcome back through the agents.
 * Failures are played by mocks that work once, and where the error is thrown decides whether the
 * patient was stored before it. Tests that count rows use a patient name of their own.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { signInAs } from "@testing/sign-in";
import { expect, test, vi } from "vitest";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { PatientAgent, UpdatePatientByIdReq } from "@/data/patient/patient-agent";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { CrmAgent } from "@/patients/data/crm-agent";
import { keepPatient } from "./keep-patient";

// Only the question is replaced; `DialogIndex` and the rest stay real. Without a queued answer the
// mock returns undefined.
vi.mock("@/base-ui/dialog/confirm-dialog", async (load) => ({ ...(await load<object>()), showQueryDialog: vi.fn() }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));

test("saving a patient's file also sends his past history", async () => {
  await signInAs("doctor");
  const { id, pastHistory } = examplePatients.hypertensive;
  // The spy has no implementation of its own, so the update still goes through and is merely
  // recorded.
  const update = vi.spyOn(PatientAgent, "updatePatientById");
  await keepPatient(new SureRequest(), await CrmAgent.getPatientById(id));
  expect(update).toHaveBeenCalledWith(id, expect.objectContaining({ pastHistory }));
});

test("what a colleague has changed in the file meanwhile is kept, or only replaced after a question", async () => {
  await signInAs("cashier");
  const { id } = examplePatients.hypertensive;
  // The change goes onto a copy, because `opened` must stay as it was to serve as `before`.
  const edit = (opened: Patient, change: Partial<Patient> & { addressDetail?: string }) =>
    keepPatient(new SureRequest(), Object.assign(JsonMapper.copy(opened), change), opened);
  await edit(await CrmAgent.getPatientById(id), { remark: "怕冷", company: "旧单位", addressDetail: "一号楼" });
  const opened = await CrmAgent.getPatientById(id);
  const address = Object.assign(JsonMapper.copy(opened.address!), { addressDistrictName: "新区" });
  await edit(opened, { profession: "教师", company: "", remark: "怕冷，忌辛辣", addressDetail: "二号楼" });
  // This edit starts from the same `opened` as the one before it, so it plays the colleague who
  // hasn't seen the other's changes. Its address still holds 一号楼, but that equals the opened value
  // and so doesn't replace 二号楼. Both remarks were changed, and both are kept.
  await edit(opened, { weight: "61", remark: "听力差", address });
  expect(await CrmAgent.getPatientById(id)).toMatchObject({
    profession: "教师",
    weight: "61",
    remark: "怕冷，忌辛辣；听力差",
    address: { addressDetail: "二号楼", addressDistrictName: "新区" },
  });
  // The second edit still carried 旧单位 unchanged, which must not bring back the company that the
  // first one emptied.
  expect((await CrmAgent.getPatientById(id)).company).toBeFalsy();
  expect(showQueryDialog).not.toHaveBeenCalled();

  // The stored profession is now 教师 and `opened` has an older one, so 医生 is contested. The first
  // answer stops before anything is written, which leaves the same conflict for the second.
  vi.mocked(showQueryDialog).mockResolvedValueOnce(DialogIndex.negative).mockResolvedValueOnce(DialogIndex.positive);
  expect(await edit(opened, { profession: "医生" })).toBeUndefined();
  expect(await edit(opened, { profession: "医生" })).toMatchObject({ profession: "医生", weight: "61" });
});

test("a new patient is stored only once, even if a reply was lost", async () => {
  await signInAs("cashier");
  const { post } = KIVApiNetwork;
  // The real `post`, taken before the spy, runs first and the error follows, so the patient is
  // stored but the reply is lost.
  vi.spyOn(KIVApiNetwork, "post").mockImplementationOnce(async (path, options) => {
    await post.call(KIVApiNetwork, path, options);
    throw new Error("offline");
  });
  const patient = JsonMapper.deserialize(Patient, { name: "欧阳明月", sex: "女", age: { year: 31 } });
  const kept = await keepPatient(new SureRequest(), patient);
  const { rows = [] } = await PatientAgent.queryPatients("欧阳明月");
  expect(rows.map(({ id }) => id)).toEqual([kept?.id]);
});

test("a new patient who never arrived isn't taken for a namesake with a file", async () => {
  await signInAs("cashier");
  const patient = JsonMapper.deserialize(Patient, { name: "欧阳明日", sex: "女" });
  await keepPatient(new SureRequest(), patient);
  // This mock never calls the service, so nothing is stored. The file saved just before has the
  // same traits, yet the retry must add a second one.
  vi.spyOn(PatientAgent, "createPatient").mockRejectedValueOnce(new Error("offline"));
  const request = new SureRequest();
  await expect(keepPatient(request, patient)).rejects.toThrow("offline");
  await keepPatient(request, patient);
  expect((await PatientAgent.queryPatients("欧阳明日")).rows).toHaveLength(2);
});

test("a new patient who arrives late is corrected, not made a second time", async () => {
  await signInAs("cashier");
  const patient = JsonMapper.deserialize(Patient, { name: "欧阳明星", sex: "女" });
  const create = PatientAgent.createPatient;
  const request = new SureRequest();
  vi.spyOn(PatientAgent, "createPatient").mockRejectedValueOnce(new Error("offline"));
  await expect(keepPatient(request, patient)).rejects.toThrow("offline");
  // The first try arrives only now, through the real function kept from before the mock.
  await create(UpdatePatientByIdReq.of(patient));
  // The correction alters the object that the first try was given. `keepPatient` searches with its
  // own copy, which still says 女, and then updates the file it finds.
  await keepPatient(request, Object.assign(patient, { sex: "男" }));
  expect((await PatientAgent.queryPatients("欧阳明星")).rows).toMatchObject([{ sex: "男" }]);
});

test.each(["post", "put"] as const)(
  "a reply to %s that tells only the id leaves the patient his name",
  async (method) => {
    await signInAs("doctor");
    const { id } = examplePatients.hypertensive;
    vi.spyOn(KIVApiNetwork, method).mockResolvedValueOnce(JsonMapper.deserialize(Patient, { id }));
    // With an id the patient is updated by `put`, without one he is created by `post`; both
    // replies are merged over what was entered.
    const patient =
      method === "put" ? await CrmAgent.getPatientById(id) : JsonMapper.deserialize(Patient, { name: "孙国强" });
    expect(await keepPatient(new SureRequest(), patient)).toMatchObject({ id, name: "孙国强" });
  },
);
