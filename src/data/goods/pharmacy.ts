import { JsonProperty } from "@/common-base-module/json-mapper";
import type { ClinicNodeType } from "@/user-center/clinic-codes";
import { PharmacyType } from "./goods-types";

export class ExternalPharmacyConfig {
  /** 1: cashiers can't dispense while charging */
  chargeDisableAutoDispense?: number;
  forceOpenAuditAndCompound?: number;
}

/** A pharmacy of the clinic, which is also one of its store rooms. */
export class PharmacyListItem {
  /** its number in stock, prescriptions and orders */
  no?: number;
  name?: string;
  type?: PharmacyType;
  /** 1: in use */
  status?: number;
  /** dispenses to patients */
  enableDispense?: number;
  /** supplies departments */
  enableDepartmentOut?: number;
  /** 1: all employees with inventory rights belong to it; otherwise only those in `employees` */
  defaultMember?: number;
  employees?: { id?: string }[];
  @JsonProperty({ type: ExternalPharmacyConfig })
  externalPharmacyConfig?: ExternalPharmacyConfig;

  // set if orders of this kind can only be viewed
  enablePurchaseInOnlyView?: number;
  enableLossOutInOnlyView?: number;
  enableTransInOnlyView?: number;
  enablePharmacyTransInOnlyView?: number;
  enableCheckInOnlyView?: number;
}

/** The partner that hands a prescription out. An outside pharmacy that sends it is named with the delivery. */
export const partnerOf = (form: {
  pharmacyType?: PharmacyType | undefined;
  pharmacyName?: string | undefined;
}): string | undefined => (form.pharmacyType && form.pharmacyType !== PharmacyType.air ? form.pharmacyName : undefined);

export class GetPharmacyListRsp {
  @JsonProperty({ type: Array, clazz: PharmacyListItem })
  rows?: PharmacyListItem[];
}

export class ClinicWithPharmacyType {
  id?: string;
  name?: string;
  shortName?: string;
  nodeType?: ClinicNodeType;
  addressDetail?: string;
  @JsonProperty({ type: Array, clazz: PharmacyListItem })
  pharmacyList?: PharmacyListItem[];
}

export class GetClinicListByPharmacyTypeRsp {
  @JsonProperty({ type: Array, clazz: ClinicWithPharmacyType })
  rows?: ClinicWithPharmacyType[];
}
