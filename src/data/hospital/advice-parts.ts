// What a doctor's order during a stay can carry. All plain JSON.
import type { GoodsType, GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import type { AdviceMedicalFeeGrade } from "./hospital-codes";

/** How the goods was insured when it was ordered. */
export interface GoodsSnapshotVersionShebao {
  goodsId?: string;
  goodsType?: GoodsType;
  payMode?: number;
  isDummy?: number;
  medicineNum?: string;
  medicalFeeGrade?: AdviceMedicalFeeGrade;
  nationalCode?: string;
  nationalCodeId?: string;
}

/** The equipment of an examination. */
export interface DeviceInfo {
  clinicId?: string;
  deviceId?: string;
  deviceUuid?: string;
  shortId?: string;
  name?: string;
  model?: string;
  deviceModeId?: string;
  manufacture?: string;
  iconUrl?: string;
  inspectDeviceModel?: unknown;
  deviceType?: number;
  deviceTypeName?: string;
  usageType?: number;
  usageTypeName?: string;
  deviceStatus?: number;
  deviceStatusName?: string;
  innerFlag?: number;
}

/** The pharmacy that serves the order. */
export interface HospitalPatientOrderDetailAdvicesPharmacyInfo {
  chainId?: string;
  clinicId?: string;
  no?: number;
  name?: string;
  type?: PharmacyType;
  typeName?: string;
  stockCutType?: number;
  sort?: number;
  innerFlag?: number;
  dispenseFlag?: number;
  status?: number;
  isDeleted?: number;
  /** what goes there unless another one is named; western medicine stands for Chinese patent medicine too */
  defaultGoodsTypeIdList?: GoodsTypeId[];
  extendInfo?: unknown;
}

/** How ordered herbs are processed. */
export interface HospitalPatientOrderDetailAdvicesProcessInfo {
  usageType?: number;
  usageSubType?: number;
  displayName?: string;
  perDosageBagCount?: number;
  totalBagCount?: number;
  price?: number;
  remark?: string;
  feeTypeId?: string;
  feeCategoryId?: string;
}

/** How a skin test came out. */
export interface AstResult {
  operatorId?: string;
  /** where several have done it */
  operatorIds?: string[];
  operators?: { id?: string; name?: string }[];
  operatorTime?: string;
  result?: string;
  description?: string;
}

/** When an order is carried out. */
export interface FreqInfo {
  description?: string;
  firstDayFrequency?: number;
  firstDayTimings?: unknown[];
  dailyTimings?: unknown[];
  /** for "once every so many days" */
  intervalTime?: number;
  startExecuteTiming?: string;
  endExecuteTiming?: string;
}
