import { examplePatients } from "@service/world/patients/example-patients";
import { signInAs } from "@testing/sign-in";
import { expect, test, vi } from "vitest";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { PatientAgent } from "@/data/patient/patient-agent";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { CrmAgent } from "@/patients/data/crm-agent";
import { keepPatient } from "./keep-patient";

vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));

test("saving a patient's file also sends his past history", async () => {
  await signInAs("doctor");
  const { id, pastHistory } = examplePatients.hypertensive;
  const update = vi.spyOn(PatientAgent, "updatePatientById");
  await keepPatient(new SureRequest(), await CrmAgent.getPatientById(id));
  expect(update).toHaveBeenCalledWith(id, expect.objectContaining({ pastHistory }));
});

test("what a colleague has changed in the file meanwhile is kept", async () => {
  await signInAs("cashier");
  const { id } = examplePatients.hypertensive;
  const opened = await CrmAgent.getPatientById(id);
  const edit = (change: Partial<Patient>) =>
    keepPatient(new SureRequest(), Object.assign(JsonMapper.copy(opened), change), opened);
  await edit({ profession: "教师" });
  await edit({ company: "青禾小学" });
  expect(await CrmAgent.getPatientById(id)).toMatchObject({ profession: "教师", company: "青禾小学" });
});

test("a new patient is stored only once, even if a reply was lost", async () => {
  await signInAs("cashier");
  const { post } = KIVApiNetwork;
  vi.spyOn(KIVApiNetwork, "post").mockImplementationOnce(async (path, options) => {
    await post.call(KIVApiNetwork, path, options);
    throw new Error("offline");
  });
  const patient = JsonMapper.deserialize(Patient, { name: "欧阳明月", sex: "女", age: { year: 31 } });
  const kept = await keepPatient(new SureRequest(), patient);
  const { rows = [] } = await PatientAgent.queryPatients("欧阳明月");
  expect(rows.map(({ id }) => id)).toEqual([kept?.id]);
});

test.each(["post", "put"] as const)(
  "a reply to %s that tells only the id leaves the patient his name",
  async (method) => {
    await signInAs("doctor");
    const { id } = examplePatients.hypertensive;
    vi.spyOn(KIVApiNetwork, method).mockResolvedValueOnce(JsonMapper.deserialize(Patient, { id }));
    const patient =
      method === "put" ? await CrmAgent.getPatientById(id) : JsonMapper.deserialize(Patient, { name: "孙国强" });
    expect(await keepPatient(new SureRequest(), patient)).toMatchObject({ id, name: "孙国强" });
  },
);
