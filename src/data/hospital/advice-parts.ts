// Parts of a doctor's order during a hospital stay. All records are plain JSON.
import type { GoodsType, GoodsTypeId, PharmacyType } from "@/data/goods/goods-types";
import type { AdviceMedicalFeeGrade } from "./hospital-codes";

/** The insurance data of a goods at the time of the order. */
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

/** The device used for an examination. */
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

/** The pharmacy that dispenses the order. */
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
  /** the types of goods that it dispenses by default; western medicine includes Chinese patent medicine */
  defaultGoodsTypeIdList?: GoodsTypeId[];
  extendInfo?: unknown;
}

/** How the ordered herbs are processed. */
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

/** The result of a skin test. */
export interface AstResult {
  operatorId?: string;
  /** used if several people did it */
  operatorIds?: string[];
  operators?: { id?: string; name?: string }[];
  operatorTime?: string;
  result?: string;
  description?: string;
}

/** How often and when an order is carried out. */
export interface FreqInfo {
  description?: string;
  firstDayFrequency?: number;
  firstDayTimings?: unknown[];
  dailyTimings?: unknown[];
  /** the number of days between two times */
  intervalTime?: number;
  startExecuteTiming?: string;
  endExecuteTiming?: string;
}
