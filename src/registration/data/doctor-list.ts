import { JsonProperty } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { RegistrationCategoryPatientRegFees } from "./fee-records";
import { type RegistrationCategory, RegistrationType } from "./registration-codes";

/** A doctor with whom patients can be registered. The entry "不指定医生" means any free doctor. */
export class Doctor {
  doctorId?: string;
  doctorName?: string;
  namePy?: string;
  namePyFirst?: string;
  sort?: number;
  fee?: number;
  /** 1: the doctor works on that day, in the categories below */
  isScheduled?: number;
  scheduledRegistrationCategories?: RegistrationCategory[];
  registrationCategoryPatientRegFees?: RegistrationCategoryPatientRegFees[];
}

export class DepartmentDoctors {
  departmentId?: string;
  departmentName?: string;
  @JsonProperty({ type: Array, clazz: Doctor })
  doctors?: Doctor[];
}

class GetDepartmentDoctorsRsp {
  @JsonProperty({ type: Array, clazz: DepartmentDoctors })
  departments?: DepartmentDoctors[];
}

export class RegistrationDataProvider {
  /** The departments with their doctors on the day `date`. */
  static async getDoctorList(
    options: { registrationType?: RegistrationType; isContainType?: boolean; date?: Date } = {},
  ): Promise<DepartmentDoctors[]> {
    const { registrationType = RegistrationType.outpatientRegistration, isContainType = true, date } = options;
    const rsp = await KIVApiNetwork.get<GetDepartmentDoctorsRsp | undefined>("registrations/departments/doctors", {
      queryParameters: {
        type: isContainType ? "1" : undefined,
        registrationType,
        date: date ? TimeUtils.formatDate(date) : "",
      },
      clearUndefined: true,
      clazz: GetDepartmentDoctorsRsp,
    });
    return rsp?.departments ?? [];
  }
}
