import { JsonProperty } from "@/common-base-module/json-mapper";
import { ClinicRole } from "@/user-center/clinic";

/** An employee in the clinic's lists. */
export class Employee {
  id?: string;
  employeeId?: string;
  clinicId?: string;
  status?: number;
  employeeName?: string;
  employeeNamePy?: string;
  employeeNamePyFirst?: string;
  mobile?: string;
  headImgUrl?: string;
  roleId?: number;
  moduleIds?: string;
  moduleNames?: string[];
  departmentNames?: string[];
  /** only set by pickers */
  selected?: boolean;
  code?: string;
  isDoctor?: number;
  countryCode?: string;
  @JsonProperty({ type: Array, clazz: ClinicRole })
  roles?: ClinicRole[];
  handSign?: string;
  practiceInfo?: { type?: string; title?: string }[];
  doctorIdCardNo?: string;
  nationalDoctorCode?: string;
}

/** A doctor in one department. A doctor who works in two departments has two entries. */
export class ClinicDoctorInfo {
  doctorId?: string;
  doctorName?: string;
  doctorNamePy?: string;
  doctorNamePyFirst?: string;
  departmentId?: string;
  departmentName?: string;
}
