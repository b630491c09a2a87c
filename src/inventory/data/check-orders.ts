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
  /** used instead of `id` for the clinic of a complete stock check */
  clinicId?: string;
  /** id of the chain */
  parentId?: string;
  nodeType?: ClinicNodeType;
  name?: string;
  shortName?: string;

  get displayName(): string {
    return this.shortName || this.name || "";
  }
}

/** A stock check in the list. */
export class GoodsCheckOrdersItem extends SheetOrder {
  orderNo?: string;
  @JsonProperty({ type: GoodsCheckOrdersItemOrgan })
  organ?: GoodsCheckOrdersItemOrgan;
  kindCount?: number;
  createdUser?: Person;
  @JsonProperty({ fromJson: fromJsonToDate })
  createdDate?: Date;
  comment?: string;
  /** the difference in packages, negative for missing ones; the same applies to the amounts */
  countChange?: number;
  costAmount?: number;
  saleAmount?: number;
  statusName?: string;
  type?: number;
  @JsonProperty({ type: PharmacyListItem })
  pharmacy?: PharmacyListItem;
  /** the clinic whose approval a drugstore's order needs */
  gspTaskClinicId?: string;

  /** Whether the order is itself a correction of an earlier check, and so can't be corrected again. */
  get disableAmendmentOrder(): boolean {
    return this.type === GOODS_OTHER_ORDER_TYPE.GOODS_CHECK;
  }
}

/** A stock check that several employees share and that is still in progress. */
export class GoodsCheckOrdersItemCoworkTasks {
  name?: string;
  status?: number;
  /** completed parts of all parts, such as "1/3" */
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
  /** the first and last day */
  begDate?: Date | undefined;
  endDate?: Date | undefined;
  offset?: number;
  limit?: number;
  pharmacyType?: number | undefined;
  pharmacyNo?: number | undefined;
  /** only checks that contain this goods */
  withGoodsId?: string | undefined;
  goodsName?: string | undefined;
  status?: number | undefined;
}

/** One page of stock checks, with the totals of all pages. */
export class GetGoodsStocksCheckOrdersRsp {
  count?: number;
  @JsonProperty({ type: Array, clazz: GoodsCheckOrdersItemCoworkTasks })
  coworkTasks?: GoodsCheckOrdersItemCoworkTasks[];
  @JsonProperty({ type: Array, clazz: GoodsCheckOrdersItem })
  rows?: GoodsCheckOrdersItem[];
  stat?: { count?: number; costAmount?: number; saleAmount?: number };
}
