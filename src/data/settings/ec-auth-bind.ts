import { JsonProperty } from "@/common-base-module/json-mapper";

/** Platforms on which a clinic can have an online shop. */
export enum EcType {
  PDD = 1,
  ELEME = 2,
  JD = 3,
  MEITUAN = 4,
}

const platformNames: Record<number, string> = {
  [EcType.PDD]: "拼多多",
  [EcType.ELEME]: "饿了么",
  [EcType.JD]: "京东",
  [EcType.MEITUAN]: "美团",
};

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

  get _platform(): string {
    return platformNames[Number(this.ecType)] ?? "";
  }
}

/** Removes duplicates by key. The last row with a key is kept, at the position of the first. */
const uniqueBy = (rows: readonly EcAuthBindItem[], keyOf: (row: EcAuthBindItem) => unknown) => [
  ...new Map(rows.map((row) => [keyOf(row), row])).values(),
];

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

  /** Whether there are order statistics, which exist for one platform only. */
  get isShowOrderCloud(): boolean {
    return this.pddList.length > 0;
  }

  /** Each shop once, since a shop for several clinics has an entry for each. */
  get uniqueEcMallList(): EcAuthBindItem[] {
    return uniqueBy(this.pddList, ({ ecMallId }) => ecMallId);
  }

  get uniqueEcTypeList(): EcAuthBindItem[] {
    return uniqueBy(this.pddList, ({ ecType }) => Number(ecType));
  }
}
