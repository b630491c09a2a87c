/*
 * Describes what the home page can offer: areas and quick operations, each with a title, a
 * picture, the modules that open it and the way to its page. The descriptions are constants, and
 * those that clinics and drugstores share are written once and put into both kinds of lists.
 * `HomePage` picks the lists that fit the clinic, wraps each entry in a `HomeGridItem` for its
 * counter, filters them and opens the one that is tapped. The order in a list is the order in
 * which the page hands the items on for drawing.
 */
import { BehaviorSubject } from "rxjs";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { latePage } from "@/base-ui/pages/late-page";
import type { PictureName } from "@/theme/picture-names";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { ModuleIds, ModuleIdUtils } from "@/user-center/clinic-codes";
import { openMall } from "@/views/home/mall";

/**
 * `HomePage` uses these ids as keys to assign the counts, so an id must stand for one item only.
 * The numbers don't determine the order on the page; the lists below do.
 */
export enum GridItemId {
  outpatient = 0,
  register = 1,
  charge = 2,
  pharmacy = 3,
  nurseStation = 4,
  inventory = 5,
  examination = 6,
  statistics = 7,
  quickOutpatient = 8,
  quickCharge = 9,
  quickScan = 10,
  inventoryTask = 11,
  onlineCommunication = 12,
  yuyueKanban = 13,
  kivTiskelMall = 14,
  revisit = 15,
  orderCloud = 16,
  settlement = 17,
}

/**
 * An entry needs `clickUrl` or `clickAction`, which the type doesn't enforce. `HomePage` looks for
 * the action first and otherwise navigates to the URL without checking that there is one.
 */
export interface HomeGridItemParams {
  id: GridItemId;
  title: string;
  iconName: PictureName;
  /** The employee needs one of these modules. */
  ids: readonly ModuleIds[];
  /** the page to open */
  clickUrl?: string;
  /** called if there is no URL */
  clickAction?: () => unknown;
  /** only shown in a chain's head office */
  chainAdmin?: boolean;
}

/**
 * Joins a shared description with a counter of its own. Counters belong to the item and not to the
 * description, so two pages made from the same list don't change each other's numbers.
 */
export class HomeGridItem {
  /** the number of open tasks, or of new messages */
  readonly newMessageCount = new BehaviorSubject(0);

  /**
   * The description is kept as it is and not copied, so it must not be changed through an item.
   */
  constructor(readonly params: HomeGridItemParams) {}
}

/**
 * Shared by the stock area and the stock check, so both ask for the same modules.
 */
const stockIds = ModuleIdUtils.All_INVENTORY_MODULE_LIST;

/**
 * This and the next constants have names because more than one list contains them. A change here
 * shows in clinics and drugstores alike.
 */
const charge: HomeGridItemParams = {
  id: GridItemId.charge,
  title: "收费",
  iconName: "home_navi_shoufei",
  ids: [ModuleIds.MODULE_ID_CHARGE, ModuleIds.hospitalChargeStation],
  clickUrl: URLProtocols.CHARGE_TAB,
};
const pharmacy: HomeGridItemParams = {
  id: GridItemId.pharmacy,
  title: "药房",
  iconName: "home_navi_yaofang",
  ids: [ModuleIds.MODULE_ID_PHARMACY, ModuleIds.hospitalPharmacyStation],
  clickUrl: URLProtocols.PHARMACY_TAB,
};
const inventory: HomeGridItemParams = {
  id: GridItemId.inventory,
  title: "库存",
  iconName: "home_navi_kucun",
  ids: stockIds,
  clickUrl: URLProtocols.INVENTORY_DASHBOARD,
};
/**
 * Has an action instead of a URL, so a tap calls `openMall` directly.
 */
const mall: HomeGridItemParams = {
  id: GridItemId.kivTiskelMall,
  title: "采购商城",
  iconName: "home_tiskel_mall",
  ids: [ModuleIds.MODULE_ID_CLINIC_PURCHASE],
  clickAction: openMall,
};
const statistics: HomeGridItemParams = {
  id: GridItemId.statistics,
  title: "统计",
  iconName: "home_navi_tongji",
  // empty, because they depend on the clinic: see `statisticsModuleList`
  ids: [],
  clickUrl: URLProtocols.STAT,
};
const orderCloud: HomeGridItemParams = {
  id: GridItemId.orderCloud,
  title: "订单云",
  iconName: "home_navi_cloud",
  ids: [ModuleIds.MODULE_ID_STATISTICS],
  clickUrl: URLProtocols.ORDER_CLOUD,
};

/**
 * Leaves out `hospitalChargeStation`, which `charge` accepts. An employee whose one module is that
 * station matches the area but not this quick operation.
 */
const quickCharge: HomeGridItemParams = {
  id: GridItemId.quickCharge,
  title: "零售收费",
  iconName: "home_quick_direct_charge",
  ids: [ModuleIds.MODULE_ID_CHARGE],
  clickUrl: `${URLProtocols.CHARGE_SHEET}?directCharge=true`,
};
/**
 * Names its modules one by one instead of using `stockIds`, so a change to that list doesn't reach
 * this entry.
 */
const quickScan: HomeGridItemParams = {
  id: GridItemId.quickScan,
  title: "扫码入库",
  iconName: "home_quick_scan",
  ids: [ModuleIds.MODULE_ID_INVENTORY, ModuleIds.MODULE_ID_INVENTORY_STOCK, ModuleIds.pharmacyInventory],
  // The import runs inside the action and not when this list is read, so the home page doesn't
  // load the stock pages in advance.
  clickAction: () =>
    KIVNavigator.navigateToPage(
      latePage(() => import("@/inventory/inventory-in/create/inventory-in-create-page"), "InventoryInCreatePage"),
    ),
};
const inventoryTask: HomeGridItemParams = {
  id: GridItemId.inventoryTask,
  title: "盘点任务",
  iconName: "home_quick_inventory_task",
  ids: stockIds,
  // `latePage` gets the name of the export as text, so renaming the page class means changing the
  // text here too.
  clickAction: () =>
    KIVNavigator.navigateToPage(
      latePage(() => import("@/inventory/inventory-check/full-check/inventory-add-list-page"), "InventoryAddListPage"),
    ),
};

/**
 * The areas on the home page. Those that only some clinics have are last, because they appear after the settings are
 * loaded.
 */
export const NAVI_MODULE_LIST: readonly HomeGridItemParams[] = [
  {
    id: GridItemId.outpatient,
    title: "门诊",
    iconName: "home_navi_jiezhen",
    ids: [ModuleIds.MODULE_ID_OUTPATIENT, ModuleIds.hospitalOutpatientStation],
    clickUrl: URLProtocols.OUTPATIENT_TAB,
  },
  {
    id: GridItemId.onlineCommunication,
    title: "患者沟通",
    iconName: "home_navi_communication",
    ids: [ModuleIds.MODULE_ID_PATIENT],
    // Messages from patients are counted on this item: `HomePage` assigns `unReadRevisitMsg` to
    // its id and not to `revisit`.
    clickAction: () =>
      KIVNavigator.navigateToPage(
        latePage(() => import("@/patients/chat/online-conversation-list-page"), "OnlineConversationListPage"),
      ),
  },
  {
    id: GridItemId.nurseStation,
    title: "护士站",
    iconName: "home_navi_hushizhan",
    ids: [ModuleIds.MODULE_ID_NURSE_STATION],
    clickUrl: URLProtocols.NURSE_STATION_TAB,
  },
  {
    id: GridItemId.revisit,
    title: "随访",
    iconName: "home_navi_suifang",
    ids: [ModuleIds.MODULE_ID_PATIENT, ModuleIds.MODULE_ID_NURSE_STATION],
    clickUrl: URLProtocols.REVISIT_TAB,
  },
  {
    id: GridItemId.register,
    title: "挂号",
    iconName: "home_navi_guahao",
    ids: [ModuleIds.MODULE_ID_REGISTER],
    clickUrl: URLProtocols.REGISTRATION_TAB,
  },
  {
    id: GridItemId.yuyueKanban,
    title: "预约看板",
    iconName: "home_navi_yuyue_kanban",
    ids: [ModuleIds.MODULE_ID_REGISTER],
    clickUrl: `${URLProtocols.REGISTRATION_TAB}?kanban=1`,
  },
  charge,
  pharmacy,
  inventory,
  mall,
  statistics,
  {
    id: GridItemId.settlement,
    title: "医保结算",
    iconName: "home_nav_qingsuandan",
    ids: [ModuleIds.MODULE_ID_CHARGE, ModuleIds.MODULE_ID_STATISTICS],
    clickUrl: URLProtocols.SHEBAO_SETTLEMENT,
  },
  orderCloud,
];

/**
 * The first entry is written in place because the drugstores' list doesn't have it. The other
 * three are shared with that list.
 */
export const QUICK_OPERATION_LIST: readonly HomeGridItemParams[] = [
  {
    id: GridItemId.quickOutpatient,
    title: "快速接诊",
    iconName: "home_quick_outpatient",
    ids: [ModuleIds.MODULE_ID_OUTPATIENT],
    clickUrl: URLProtocols.OUTPATIENT_QUICKLY_,
  },
  quickCharge,
  quickScan,
  inventoryTask,
];

/** The areas for drugstores, which have no patients. */
export const PHARMACY_NAV_MODULE_LIST: readonly HomeGridItemParams[] = [
  charge,
  pharmacy,
  inventory,
  mall,
  statistics,
  orderCloud,
];
/**
 * The same shared entries in the same order, without the quick consultation.
 */
export const PHARMACY_QUICK_OPERATION_LIST: readonly HomeGridItemParams[] = [quickCharge, quickScan, inventoryTask];
