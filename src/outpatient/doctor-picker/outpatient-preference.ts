/*
 * Keeps one doctor as JSON in a file below the outpatient directory. Saving overwrites the former
 * choice, and loading maps the JSON back to a ClinicDoctorInfo. Both get the path from the same
 * method, so they can't drift apart.
 */
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ClinicDoctorInfo } from "@/data/employee";
import { OutpatientConst } from "../data/outpatient-constants";

/** The doctor, with the department of the visit, who was chosen last on this device. */
export class OutpatientPreference {
  private static async recentSelectDoctorFile(): Promise<string> {
    const directory = `${await OutpatientConst.getOutpatientDir()}/preference`;
    // Also runs on loading, so the directory exists before the first save.
    await FileUtils.createDir(directory);
    return `${directory}/recent_select_doctor.dat`;
  }

  /** Undefined before the first choice. */
  static async loadRecentSelectDoctorV2(): Promise<ClinicDoctorInfo | undefined> {
    const file = await OutpatientPreference.recentSelectDoctorFile();
    if (!(await FileUtils.fileExists(file))) return undefined;
    return JsonMapper.deserialize(ClinicDoctorInfo, JSON.parse(await FileUtils.readAsString(file)) as object);
  }

  static async saveRecentSelectDoctor(doctor: ClinicDoctorInfo): Promise<void> {
    await FileUtils.writeAsString(await OutpatientPreference.recentSelectDoctorFile(), JSON.stringify(doctor));
  }
}
