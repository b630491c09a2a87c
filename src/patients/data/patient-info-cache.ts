import { PathUtils } from "@/base-business/path-utils";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";

export interface AvailableConversation {
  id?: string;
}

/**
 * Stores on the device what is needed to open a patient's chat without the service. A missing or damaged file is
 * ignored.
 */
export class PatientInfoCache {
  static async loadPatientInfo(patientId: string): Promise<Patient | undefined> {
    const json = await read("patientInfo", patientId).catchIgnore();
    return json ? JsonMapper.deserialize(Patient, json) : undefined;
  }

  static savePatientInfo(patient: Patient): Promise<void> {
    return write("patientInfo", patient.id!, patient).catchIgnore();
  }

  static loadAvailableConversation(patientId: string): Promise<AvailableConversation | undefined> {
    return read("availableConversation", patientId).catchIgnore();
  }

  static saveAvailableConversation(patientId: string, rsp: AvailableConversation): Promise<void> {
    return write("availableConversation", patientId, rsp).catchIgnore();
  }
}

/** The file depends on the clinic, since each has its own conversations. */
const fileOf = async (kind: string, patientId: string) =>
  `${await PathUtils.getModuleRootDir(true, "patient", true)}/${kind}/${patientId}`;

const read = async (kind: string, patientId: string): Promise<object> =>
  JSON.parse(await FileUtils.readAsString(await fileOf(kind, patientId)));

const write = async (kind: string, patientId: string, record: object) =>
  FileUtils.writeAsString(await fileOf(kind, patientId), JSON.stringify(record));
