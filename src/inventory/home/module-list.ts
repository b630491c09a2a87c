/*
 * Defines the entries for stock orders on the start page and how they get their address and their
 * number of waiting orders. The table says who may open an entry, where it leads and how its
 * number is computed. The page wraps the entries it shows in items and hands them the counts after
 * loading, and an item publishes the result through its subject, so a view can follow it without a
 * new item.
 */
import { BehaviorSubject } from "rxjs";
import type { PictureName } from "@/theme/picture-names";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ModuleIds } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";
import type { PortalTodoDetail } from "../data/portal-agent";
import type { GetInventoryReceptionListRsp } from "../inventory-reception/data/reception-orders";
import { InventoryTransMode } from "../inventory-trans/data/transfer-codes";

export type StoreTodos = Pick<PortalTodoDetail, "stockIn" | "stockOut" | "stockTransIn" | "stockTransOut"> &
  Pick<GetInventoryReceptionListRsp, "inTodoCount" | "outTodoCount" | "reviewTodoCount">;

export enum ModuleTypes {
  storageIn = 1,
  storageOut = 2,
  exchange = 3,
  storageCheck = 4,
  purchase = 5,
  pharmacyTrans = 6,
}

interface ModuleParams {
  id: ModuleTypes;
  title: string;
  iconName: PictureName;
  /** The employee needs one of these modules. */
  ids: readonly ModuleIds[];
  /** undefined for the supplies mall, which opens its offers for goods with warnings */
  url?: string;
  /** how many orders wait for the employee */
  todoCount?: (todos: StoreTodos) => number | undefined;
}

/** An entry on the start page, such as stock checks or transfers. */
export class ModuleListItem {
  /**
   * Starts at 0, so a subscriber gets a number before the first counts are loaded.
   */
  readonly newMessageCount = new BehaviorSubject(0);

  constructor(readonly params: ModuleParams) {}

  get url(): string | undefined {
    const { id, url } = this.params;
    // without other clinics, goods are only transferred between store rooms
    const isWithinClinic = id === ModuleTypes.exchange && userCenter.clinic?.isNormalClinic;
    // Appends a query, so the URL of the exchange entry must not hold one already.
    return isWithinClinic ? `${url}?type=${InventoryTransMode.inStoreTransfer}` : url;
  }

  showCount(todos: StoreTodos): void {
    this.newMessageCount.next(this.params.todoCount?.(todos) ?? 0);
  }
}

const { MODULE_ID_INVENTORY, MODULE_ID_INVENTORY_STOCK, MODULE_ID_INVENTORY_LOSS_OUT } = ModuleIds;
/**
 * One of these is enough for the entries below; some also accept a module of their own.
 */
const storeIds = [MODULE_ID_INVENTORY, MODULE_ID_INVENTORY_STOCK, ModuleIds.pharmacyInventory];

export const inventoryModules: readonly ModuleParams[] = [
  {
    id: ModuleTypes.storageIn,
    title: "采购入库",
    iconName: "inventory_storage_in",
    ids: storeIds,
    url: URLProtocols.INVENTORY_IN_LIST,
    todoCount: ({ stockIn }) => stockIn,
  },
  {
    id: ModuleTypes.storageOut,
    title: "出库",
    iconName: "inventory_storage_out",
    ids: [...storeIds, MODULE_ID_INVENTORY_LOSS_OUT],
    url: URLProtocols.INVENTORY_OUT_LIST,
    todoCount: ({ stockOut }) => stockOut,
  },
  {
    id: ModuleTypes.exchange,
    title: "调拨",
    iconName: "inventory_exchange",
    ids: storeIds,
    url: URLProtocols.INVENTORY_TRANS_LIST,
    // The defaults matter: with 2 coming in and nothing reported going out this gives 2, while
    // adding undefined would give NaN, which the ?? in showCount lets through.
    todoCount: ({ stockTransIn = 0, stockTransOut = 0 }) => stockTransIn + stockTransOut,
  },
  {
    id: ModuleTypes.pharmacyTrans,
    title: "领用",
    iconName: "inventory_storage_receive",
    ids: storeIds,
    url: URLProtocols.INVENTORY_RECEPTION_LIST,
    todoCount: ({ inTodoCount = 0, outTodoCount = 0, reviewTodoCount = 0 }) =>
      inTodoCount + outTodoCount + reviewTodoCount,
  },
  {
    id: ModuleTypes.storageCheck,
    title: "盘点",
    iconName: "inventory_storage_check",
    ids: [...storeIds, ModuleIds.pharmacyStocktaking],
    url: URLProtocols.INVENTORY_CHECK_LIST,
  },
  {
    id: ModuleTypes.purchase,
    title: "预警补货",
    iconName: "inventory_alarm",
    ids: storeIds,
  },
];
