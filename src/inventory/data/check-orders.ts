import { fromJsonToDate, JsonProperty } from "@/common-base-module/json-mapper";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import type { ClinicNodeType } from "@/user-center/clinic-codes";
import { SheetOrder } from "../orders/data/sheet-order";
import { GOODS_OTHER_ORDER_TYPE } from "./inventory-codes";

interface Person {
  id?: string;
  name?: string;
}

export class GoodsCheckOrdersItemOrgan {
  id?: string;
  /** in place of `id` where a full check names its clinic */
  clinicId?: string;
  /** the chain */
  parentId?: string;
  nodeType?: ClinicNodeType;
  name?: string;
  shortName?: string;

  get displayName(): string {
    return this.shortName || this.name || "";
  }
}

/** A stock check as the list of them shows it. */
export class GoodsCheckOrdersItem extends SheetOrder {
  orderNo?: string;
  @JsonProperty({ type: GoodsCheckOrdersItemOrgan })
  organ?: GoodsCheckOrdersItemOrgan;
  kindCount?: number;
  createdUser?: Person;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  comment?: string;
  /** gained packages; lost ones are negative, as the amounts */
  countChange?: number;
  costAmount?: number;
  saleAmount?: number;
  statusName?: string;
  type?: number;
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem;
  /** whose approval a drugstore's order waits for */
  gspTaskClinicId?: string;

  /** Corrects an earlier check, and isn't changed itself. */
  get disableAmendmentOrder(): boolean {
    return this.type === GOODS_OTHER_ORDER_TYPE.GOODS_CHECK;
  }
}

/** A check that several employees share, while it is under way. */
export class GoodsCheckOrdersItemCoworkTasks {
  name?: string;
  status?: number;
  /** finished parts of all, as "1/3" */
  progress?: string;
  type?: number;
  parentTaskId?: string;
  @JsonProperty({ type: GoodsCheckOrdersItemOrgan })
  organ?: GoodsCheckOrdersItemOrgan;
  createdUser?: Person;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
}

export interface GoodsCheckOrdersQuery {
  /** the first and the last day */
  begDate?: Date | undefined;
  endDate?: Date | undefined;
  offset?: number;
  limit?: number;
  pharmacyType?: number | undefined;
  pharmacyNo?: number | undefined;
  /** only checks that hold this goods */
  withGoodsId?: string | undefined;
  goodsName?: string | undefined;
  status?: number | undefined;
}

/** One page of stock checks, with sums over all pages. */
export class GetGoodsStocksCheckOrdersRsp {
  count?: number;
  @JsonProperty({ type: Array, clazz: GoodsCheckOrdersItemCoworkTasks })
  coworkTasks?: GoodsCheckOrdersItemCoworkTasks[];
  @JsonProperty({ type: Array, clazz: GoodsCheckOrdersItem })
  rows?: GoodsCheckOrdersItem[];
  stat?: { count?: number; costAmount?: number; saleAmount?: number };
}
