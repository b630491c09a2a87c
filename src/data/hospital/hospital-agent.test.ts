/*
 * Runs the hospital agent against the development service, from signing in to the converted
 * records. The first test follows one patient's stay through most of the agent's calls and checks
 * that both ways to look up a registration agree. The second checks which requests must be
 * rejected. Each test starts on a reset host and signs in itself, because the replies depend on
 * the user.
 */
import { HospitalStays } from "@service/world/patients/hospital-stays";
import { Patients } from "@service/world/patients/patients";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { HospitalAgent } from "./hospital-agent";
import { DiagnosisTreatmentTypeEnum } from "./hospital-codes";

beforeEach(resetHost);
afterEach(signOut);

test("loads a patient's stay with its diagnoses, orders and fees", async () => {
  await signInAs("doctor");
  const care = await HospitalAgent.getOutpatientHospitalRegDetail("patient-wu");
  expect(care).toMatchObject({ statusDisplayName: "在院", inpatientDays: 46, registerTime: expect.any(Date) });
  const { world } = await developmentService();
  // The registration has no member for the patient order's id, by which most calls ask, so it is
  // taken from the service's own data.
  const patientOrderId = world.store(HospitalStays).of(world.store(Patients).find("chain-qinghe", "patient-wu")!)[0]!
    .order.id;
  expect(await HospitalAgent.getHospitalRegDetail(patientOrderId)).toEqual(care);
  expect(await HospitalAgent.getHospitalizationInformation(patientOrderId)).toMatchObject({ doctorName: "林知远" });

  const diagnoses = await HospitalAgent.getHospitalDoctorDiagnosisDetail({ patientOrderId });
  expect(diagnoses[0]).toMatchObject({ typeName: "入院诊断", diseaseName: "冠心病", isPrimary: 10 });
  const advices = await HospitalAgent.getHospitalDoctorAdviceDetail({ patientOrderId });
  const medicines = await HospitalAgent.getHospitalDoctorAdviceDetail({
    patientOrderId,
    diagnosisTreatmentType: DiagnosisTreatmentTypeEnum.MEDICINE,
  });
  // The stay has three orders, and the filter by kind leaves the one medicine.
  expect([advices.length, medicines.map(({ name }) => name)]).toEqual([3, ["华法林钠片"]]);

  // Fees are asked for by the registration's own id, not by that of the patient order.
  const fees = await HospitalAgent.getHospitalCumulativePreviewInfo(care.id!);
  expect(fees.rows).toContainEqual({ name: "药品费", totalPrice: 395.6 });
  expect(fees.hospitalSheetSummary?.needPayFee).toBe(1225.6);
});

test("a stay can only be loaded within its own chain", async () => {
  await signInAs("doctor");
  const { id } = await HospitalAgent.getOutpatientHospitalRegDetail("patient-sun");
  await expect(HospitalAgent.getHospitalRegDetail("")).rejects.toThrow();
  // The second sign-in changes the user, while `id` still belongs to the stay that the doctor
  // loaded.
  await signInAs("owner");
  await expect(HospitalAgent.getHospitalCumulativePreviewInfo(id!)).rejects.toThrow("没有住院费用");
});
