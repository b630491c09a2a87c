import { PharmacyType } from "@/data/goods/goods-types";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import type { Clinic } from "@/user-center/clinic";
import { ModuleIds, ModuleIdUtils } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";
import { InventoryAgent } from "./inventory-agent";

/** The choice "all store rooms". It has no number. */
export const allStoreRooms = Object.assign(new PharmacyListItem(), { name: "全部库房" });

/** A kind of order, by the switch with which a store room bars it: there it can only be viewed. */
export type OrdersOfRoom = Extract<keyof PharmacyListItem, `enable${string}OnlyView`>;

const purchases = "enablePurchaseInOnlyView";

/** Whether a store room takes such orders. A virtual pharmacy only receives goods, one that is given up none. */
function takes(room: PharmacyListItem, orders: OrdersOfRoom): boolean {
  const bringsGoods = orders === purchases || orders === "enableTransInOnlyView";
  if (room[orders] || (bringsGoods && (room.status ?? 1) !== 1)) return false;
  return !room.type || (orders === purchases && room.type === PharmacyType.virtual);
}

function isMember({ defaultMember, employees = [] }: PharmacyListItem, clinic: Clinic | undefined): boolean {
  const isStockKeeper = clinic?.can([ModuleIds.MODULE_ID_NONE, ...ModuleIdUtils.All_INVENTORY_MODULE_LIST]);
  const employeeId = userCenter.employee?.id;
  return (defaultMember && isStockKeeper) || (!!employeeId && employees.some(({ id }) => id === employeeId));
}

/**
 * Which of the clinic's store rooms count for the employee. Lists, figures and filters show `scope`; orders are written
 * for `writable` rooms. Who belongs to some of several rooms sees one at a time.
 */
export class StoreRooms {
  /** Whether the settings are there. Without them, lists show everything, but no new order can be written. */
  readonly isKnown: boolean;
  /** Whether the clinic has several. Otherwise its only one is neither named nor chosen. */
  readonly isSplit: boolean;
  /** "all": together, for a head office those of the whole chain; "none": the employee belongs to no store room */
  readonly scope: "one" | "all" | "none";
  /** the store room that is shown alone */
  readonly here: PharmacyListItem | undefined;
  /** what the employee can choose to see; empty if the clinic has only one store room */
  readonly choices: PharmacyListItem[];
  private readonly own: PharmacyListItem[];
  private readonly all: PharmacyListItem[];

  /** `chosen`: the number of a store room, in place of the one that the employee has chosen */
  constructor(config: InventoryClinicConfig | undefined, chosen = InventoryAgent.getCurrentPharmacy()?.no) {
    const { clinic } = userCenter;
    this.isKnown = !!config;
    this.isSplit = !!config?.isOpenMultiplePharmacy;
    const stocked = (config?.pharmacyList ?? []).filter(({ type }) => !type || type === PharmacyType.virtual);
    this.all = this.isSplit ? stocked : [stocked.find(({ type }) => !type) ?? new PharmacyListItem()];
    this.own = this.isSplit && !clinic?.isManager ? this.all.filter((room) => isMember(room, clinic)) : this.all;
    const seesAll = clinic?.isChainAdminClinic || (this.own.length > 1 && this.own.length === this.all.length);
    this.choices = this.isSplit ? [...(seesAll ? [allStoreRooms] : []), ...this.own] : [];
    const shown = this.isSplit ? (this.choices.find(({ no }) => no === chosen) ?? this.choices[0]) : this.all[0];
    this.scope = shown === allStoreRooms ? "all" : shown ? "one" : "none";
    this.here = this.scope === "one" ? shown : undefined;
  }

  /** what is shown, for titles */
  get name(): string | undefined {
    if (!this.isSplit || this.scope !== "all") return this.isSplit ? this.here?.name : undefined;
    return userCenter.clinic?.isChainAdminClinic ? "全部门店" : allStoreRooms.name;
  }

  /** What is shown, for queries: undefined means everything. Fails for who may see nothing. */
  queriedNo(): number | undefined {
    if (this.scope === "none") throw new Error("您不属于任何库房，请联系管理员");
    return this.isSplit ? this.here?.no : undefined;
  }

  /** The store rooms for which the employee can write such orders. */
  writable(orders: OrdersOfRoom): PharmacyListItem[] {
    return this.own.filter((room) => takes(room, orders));
  }

  /** The same, to choose one of them; empty if the clinic has only one. */
  choicesFor(orders: OrdersOfRoom): PharmacyListItem[] {
    return this.isSplit ? this.writable(orders) : [];
  }

  /** Whether such orders can be written for a store room, or for one of those that are shown. */
  mayWrite(orders: OrdersOfRoom, no = this.here?.no): boolean {
    return this.writable(orders).some((room) => no === undefined || room.no === no);
  }

  /**
   * The store room that a new order names: the shown one, or else the first that takes such orders. Undefined if the
   * clinic has only one. Fails if there is none for the employee.
   */
  roomFor(orders: OrdersOfRoom): PharmacyListItem | undefined {
    if (!this.isKnown) throw new Error("库房信息加载失败");
    const rooms = this.writable(orders);
    if (rooms.length === 0) throw new Error("您没有可以新建此单据的库房，请联系管理员");
    return this.isSplit ? (rooms.find((room) => room === this.here) ?? rooms[0]) : undefined;
  }

  /** The store rooms that can be the other side of an order for `room`. */
  beside(room: PharmacyListItem | undefined, all = this.all): PharmacyListItem[] {
    return this.isSplit ? all.filter(({ no, status, type }) => status === 1 && !type && no !== room?.no) : [];
  }

  /** A store room that takes such orders, even if the employee doesn't belong to it: a colleague's draft may name it. */
  find(no: number | undefined, orders: OrdersOfRoom): PharmacyListItem | undefined {
    return this.isSplit ? this.all.find((room) => room.no === no && takes(room, orders)) : undefined;
  }

  /** Whether the clinic has given up the store room for which a draft was written. */
  lacks(no: number | undefined): boolean {
    return this.isKnown && no !== undefined && this.all.every((room) => room.no !== no);
  }
}
