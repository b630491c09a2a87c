import { JsonProperty } from "@/common-base-module/json-mapper";
import {
  OutpatientDataPermissionGoodsPriceType,
  type OutpatientDataPermissionHistoryPrescriptionType,
} from "@/data/settings/setting-codes";
import { ClinicInfo } from "./staff-records";

/** 1 means permitted; a missing flag means no. */
type Flags<Name extends string> = { [name in Name]?: number };

/** What the employee may see and do in each area, in addition to his modules. */
export class EmployeeDataPermissionConfig {
  cashier?: Flags<
    "isCanSeePatientMobile" | "isCanSeePatientHistory" | "isCanSeeModifyPayMode" | "isCanSeeGoodsCostPrice"
  >;
  inventory?: Flags<
    | "isCanSeeGoodsCost"
    | "isCanSeeGoodsProfit"
    | "isCanOperateGoodsArchives"
    | "isCanSeeTransGoodsPrice"
    | "isCanSeeDamageGoodsPrice"
    | "isCanSeeObtainGoodsPrice"
    | "isCanSeeCheckGoodsPrice"
  >;
  nurse?: Flags<"historySheet" | "medicalHistory" | "isCanSeePatientMobile">;
  outpatient?: Flags<"isCanSeePatientMobile"> & {
    /** when absent, he sees totals but no prices of single items */
    goodsPrice?: OutpatientDataPermissionGoodsPriceType;
    /** which prescriptions of past visits he sees; when absent, the clinic's setting holds */
    historyPrescription?: OutpatientDataPermissionHistoryPrescriptionType;
  };
  pharmacy?: Flags<"isCanSeePatientHistory" | "isCanSeePatientMobile">;
  registration?: Flags<
    "isCanSeeModifyPayMode" | "isCanSeeModifyRegistration" | "isCanSeePatientMobile" | "medicalHistory"
  >;
}

/** The signed-in employee in the current clinic. */
export class EmployeesMeConfig {
  id?: string;
  name?: string;
  mobile?: string;
  headImgUrl?: string;
  /** address of the picture of the doctor's signature */
  handSign?: string;
  hasPassword?: number;
  boundWechat?: number;
  wechatNickName?: string;
  wechatSubscribe?: number;
  @JsonProperty({ type: ClinicInfo })
  clinicInfo?: ClinicInfo;
  @JsonProperty({ type: EmployeeDataPermissionConfig })
  employeeDataPermission?: EmployeeDataPermissionConfig;
}

const doctorPrices = (employee: EmployeesMeConfig | undefined) =>
  employee?.employeeDataPermission?.outpatient?.goodsPrice;

/** Whether a doctor sees the sums of what he orders. */
export const seesSums = (doctor: EmployeesMeConfig | undefined): boolean =>
  doctorPrices(doctor) !== OutpatientDataPermissionGoodsPriceType.notAllowed;

/** Whether he also sees what each line costs. */
export const seesLinePrices = (doctor: EmployeesMeConfig | undefined): boolean =>
  doctorPrices(doctor) === OutpatientDataPermissionGoodsPriceType.allowedAll;
