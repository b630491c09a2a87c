import { JsonProperty } from "@/common-base-module/json-mapper";

/** Platforms on which a clinic can have a shop. */
export enum EcType {
  PDD = 1,
  ELEME = 2,
  JD = 3,
  MEITUAN = 4,
}

export class EcAuthBindItem {
  bindClinicId?: string;
  bindClinicName?: string;
  clientId?: string;
  ecMallId?: string;
  ecType?: EcType;
  expireTime?: string;
  extMallId?: string;
  mallDesc?: string;
  mallLogo?: string;
  mallName?: string;
  /** 0 cancelled, 1 authorised, 2 expired */
  status?: number;
}

export class EcAuthBindListRsp {
  keyword?: string;
  limit?: number;
  offset?: number;
  @JsonProperty({ type: Array, clazz: EcAuthBindItem })
  rows?: EcAuthBindItem[];
  total?: number;

  get pddList(): EcAuthBindItem[] {
    return (this.rows ?? []).filter(({ ecType }) => Number(ecType) === EcType.PDD);
  }

  /** Order statistics exist for one platform only. */
  get isShowOrderCloud(): boolean {
    return this.pddList.length > 0;
  }
}
