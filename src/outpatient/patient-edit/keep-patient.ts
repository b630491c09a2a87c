import { mayOverwrite } from "@/base-ui/dialog/drop-changes";
import type { SureRequest } from "@/base-ui/toast/sure-request";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { bothOnTopOf, isContested, mergePresent, onTopOf } from "@/common-base-module/merge";
import { type Patient, PatientAddress } from "@/data/patient/patient";
import { PatientAgent, UpdatePatientByIdReq } from "@/data/patient/patient-agent";
import { delivered } from "@/net/refusal";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { CrmAgent } from "@/patients/data/crm-agent";

/**
 * Saves a patient's file. A new one is created only once, even if a reply is lost. `before` is the file as it was
 * opened.
 */
export async function keepPatient(
  request: SureRequest,
  patient: Patient,
  before?: Patient,
): Promise<Patient | undefined> {
  const { id } = patient;
  if (id) return keepFile(request, id, patient, before);
  const details = UpdatePatientByIdReq.of(patient, before);
  const sent = JsonMapper.copy(patient);
  let isAnswered = false;
  const made = await request.makeOnce(
    "正在保存",
    async () => {
      const reply = await PatientAgent.createPatient(details);
      isAnswered = true;
      return asStored(patient, reply);
    },
    async () => {
      const { rows = [] } = await PatientAgent.queryPatients(sent.name!);
      return rows.filter((stored) => isSamePerson(stored, sent));
    },
  );
  // an earlier try may have arrived, and the user has corrected something since
  if (isAnswered || !made?.id || isSamePerson(made, patient)) return made;
  return keepFile(request, made.id, Object.assign(JsonMapper.copy(patient), { id: made.id }), undefined);
}

async function keepFile(
  request: SureRequest,
  id: string,
  patient: Patient,
  before: Patient | undefined,
): Promise<Patient | undefined> {
  const stored = before && (await request.run("正在核对", () => CrmAgent.getPatientById(id)));
  if (before && !stored) return undefined;
  if (stored) {
    const [theirs, mine, former] = [stored, patient, before!].map(detailsOf);
    if (isContested(theirs!, mine!, former!) && !(await mayOverwrite("患者资料"))) return undefined;
  }
  const current = stored ? fileOnTopOf(stored, patient, before!) : patient;
  return request.run("正在保存", async () => {
    const details = UpdatePatientByIdReq.of(current, before);
    // not edited here, but it must be sent with the other details
    details.pastHistory ??= await OutpatientAgent.getPastHistory(id).catchIgnore();
    const write = async () => asStored(current, await PatientAgent.updatePatientById(id, details));
    return delivered(write, async () => {
      const now = await CrmAgent.getPatientById(id);
      const [kept, sent] = [now, current].map((file) => JSON.stringify(UpdatePatientByIdReq.of(file)));
      return kept === sent ? now : undefined;
    });
  });
}

/** What several people write down about a patient. */
const notesOf = ({ remark, visitReason }: Patient) => ({ remark, visitReason });

/** Everything else, of which only one version can stay. */
const detailsOf = (patient: Patient) => ({ ...UpdatePatientByIdReq.of(patient), remark: "", visitReason: "" });

/** The user's changes upon what colleagues have stored since he has opened the file. */
function fileOnTopOf(stored: Patient, edited: Patient, opened: Patient): Patient {
  const file = onTopOf(stored, edited, opened);
  // a region is chosen as a whole
  const [theirs, mine, former] = [stored, edited, opened].map(({ address }) => {
    const { addressDetail, ...region } = address ?? new PatientAddress();
    return { addressDetail, region };
  });
  const { addressDetail, region } = onTopOf(theirs!, mine!, former!);
  file.address = Object.assign(new PatientAddress(), region, { addressDetail });
  return Object.assign(file, bothOnTopOf(notesOf(stored), notesOf(edited), notesOf(opened)));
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
