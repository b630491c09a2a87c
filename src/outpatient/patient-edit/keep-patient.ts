import type { SureRequest } from "@/base-ui/toast/sure-request";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { mergePresent, onTopOf } from "@/common-base-module/merge";
import type { Patient } from "@/data/patient/patient";
import { PatientAgent, UpdatePatientByIdReq } from "@/data/patient/patient-agent";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { CrmAgent } from "@/patients/data/crm-agent";

/**
 * Saves a patient's file. A new one is created only once, even if a reply is lost. `before` is the file as it was
 * opened.
 */
export function keepPatient(request: SureRequest, patient: Patient, before?: Patient): Promise<Patient | undefined> {
  const { id } = patient;
  if (id)
    return request.run("正在保存", async () => {
      const current = before && onTopOf(await CrmAgent.getPatientById(id), patient, before);
      const details = UpdatePatientByIdReq.of(current ?? patient, before);
      // not edited here, but it must be sent with the other details
      details.pastHistory ??= await OutpatientAgent.getPastHistory(id).catchIgnore();
      return asStored(current ?? patient, await PatientAgent.updatePatientById(id, details));
    });
  const details = UpdatePatientByIdReq.of(patient, before);
  return request.once(
    "正在保存",
    async () => asStored(patient, await PatientAgent.createPatient(details)),
    async () => (await PatientAgent.queryPatients(patient.name!)).rows?.find((stored) => isSamePerson(stored, patient)),
  );
}

/** Finds the file of a patient who is entered as new. A name alone isn't enough: others may have it too. */
export async function findFile({ name = "", mobile, idCard }: Patient): Promise<Patient | undefined> {
  if (!mobile && !idCard) return undefined;
  const { rows = [] } = await PatientAgent.queryPatients(name.trim());
  const isSame = (one: Patient) => (idCard && one.idCard ? one.idCard === idCard : !!mobile && one.mobile === mobile);
  return rows.find((one) => one.name === name.trim() && isSame(one));
}

/** The reply may leave out details. */
const asStored = (patient: Patient, reply: Patient | undefined): Patient =>
  mergePresent(JsonMapper.copy(patient), reply ?? {});

function isSamePerson(one: Patient, other: Patient): boolean {
  const traits = ({ name, sex, mobile, age }: Patient) => [name, sex, mobile || "", age?.year ?? 0, age?.month ?? 0];
  return JSON.stringify(traits(one)) === JSON.stringify(traits(other));
}
