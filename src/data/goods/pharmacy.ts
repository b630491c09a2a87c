import { JsonProperty } from "@/common-base-module/json-mapper";
import type { ClinicNodeType } from "@/user-center/clinic-codes";
import type { PharmacyType } from "./goods-types";

export class ExternalPharmacyConfig {
  /** 1: a cashier can't hand out while charging */
  chargeDisableAutoDispense?: number;
  forceOpenAuditAndCompound?: number;
}

/** A pharmacy, which is also a store room, of the clinic. */
export class PharmacyListItem {
  /** the number by which stock, prescriptions and orders name it */
  no?: number;
  name?: string;
  type?: PharmacyType;
  /** 1: in use */
  status?: number;
  /** hands out to patients */
  enableDispense?: number;
  /** hands out to departments */
  enableDepartmentOut?: number;
  /** Everybody with inventory rights belongs to it; else only `employees` do. */
  defaultMember?: number;
  employees?: { id?: string }[];
  @JsonProperty({ type: ExternalPharmacyConfig })
  externalPharmacyConfig?: ExternalPharmacyConfig;

  // what may still be done in a pharmacy that is otherwise for looking only
  enablePurchaseInOnlyView?: number;
  enableLossOutInOnlyView?: number;
  enableTransInOnlyView?: number;
  enablePharmacyTransInOnlyView?: number;
  enableCheckInOnlyView?: number;
}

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
