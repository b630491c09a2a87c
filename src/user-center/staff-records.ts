import { JsonProperty } from "@/common-base-module/json-mapper";
import { ClinicDoctorInfo } from "@/data/employee";
import type { ClinicRole } from "./clinic";

/** An employee's membership in a clinic. */
export class ClinicInfo {
  employeeId?: string;
  clinicId?: string;
  roleId?: number;
  /** ids separated by "," */
  moduleIds?: string;
  role?: string;
  status?: number;
  config?: any;
}

/** A department that the employee belongs to. */
export class Departments {
  employeeId?: string;
  id?: string;
  chainId?: string;
  clinicId?: string;
  name?: string;
  type?: number;
  isDefault?: number;
  mainMedical?: string;
  secondMedical?: string;
  principal?: string;
  customId?: string;
  isClinical?: number;
}

export class DoctorDetailInfo {
  id?: string;
  name?: string;
  mobile?: string;
  headImgUrl?: string;
  /** address of the picture of the doctor's signature */
  handSign?: string;
  wechatSubscribe?: number;
  wechatNickName?: string;
  namePy?: string;
  namePyFirst?: string;
  sort?: number;
  @JsonProperty({ type: ClinicInfo })
  clinicInfo?: ClinicInfo;
  chainInfo?: any;
  tags?: any[];
  @JsonProperty({ type: Array, clazz: Departments })
  departments?: Departments[];
}

/** An employee in the service's short lists. */
export interface EmployeeRow {
  id?: string;
  employeeId?: string;
  name?: string;
  employeeName?: string;
  mobile?: string;
  namePy?: string;
  namePyFirst?: string;
  headImgUrl?: string;
}

/** An employee in the service's list of those with certain roles. */
export interface ConsultantList {
  employeeId?: string;
  employeeName?: string;
  employeeNamePy?: string;
  employeeNamePyFirst?: string;
}

/** A doctor whom the employee assists. */
export class GetEmployeesAssistDoctorItem {
  id?: string;
  name?: string;
  mobile?: string;
  shortId?: string;
  namePy?: string;
  namePyFirst?: string;
  headImgUrl?: string;
  handSign?: string;
  wechatOpenIdMp?: string;
  wechatNickName?: string;
}

/** The signed-in employee with the doctors whom he assists. */
export class GetEmployeesAssistDoctorRsp extends GetEmployeesAssistDoctorItem {
  @JsonProperty({ type: Array, clazz: GetEmployeesAssistDoctorItem })
  assistDoctors?: GetEmployeesAssistDoctorItem[];
  isAssistAll?: number;
}

/** An invitation to join the clinic. */
export interface AddClinicEmployeeReq {
  name?: string;
  mobile?: string;
  extendInfo?: {
    /** `ModuleRolesId` */
    roles?: number[];
    moduleIds?: number[];
  };
}

/** The membership that an invitation has created. */
export interface AddClinicEmployeeRsp {
  chainId?: string;
  clinicId?: string;
  employeeId?: string;
  roleId?: number;
  role?: string;
  isDoctor?: number;
  moduleIds?: string;
  sort?: number;
  /** 1: the patients' online service lists the member */
  showInQuorin?: number;
  roles?: ClinicRole[];
  shebaoDoctorCode?: string;
  shebaoDoctorJobTitle?: string;
  shebaoChargerCode?: string;
  nationalDoctorCode?: string;
}

/** The modules that an employee can be given. */
export class GetClinicModulesListRsp {
  children?: { id?: number; name?: string }[];
}

/** The roles that an employee can have, with the modules that each brings. */
export class GetClinicRolesList {
  rows?: { id?: number; name?: string; moduleIds?: number[] }[];
}

export class GetClinicDoctorOwnRegfeeRsp {
  @JsonProperty({ type: Array, clazz: ClinicDoctorInfo })
  rows?: ClinicDoctorInfo[];
}

/** The clinic of the latest sign-in. */
export class RecentUsedClinicItem {
  clinicId?: string;
  chainId?: string;
  name?: string;
  shortName?: string;
}

export class ClinicConfig {
  /** Whether the clinic manages tax rates. New goods then start with the rates below. */
  manageTaxRat?: boolean;
  medicineInTaxRat?: number;
  medicineOutTaxRat?: number;
}
