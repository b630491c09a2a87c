/*
 * Checks which store rooms an employee sees and may write orders for. A test signs in, gives the
 * clinic the role and modules of a kind of person, and builds StoreRooms from a configuration. The
 * rooms below are shared by the tests, so a variant is spread into a new object instead of
 * changing the original.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { InventoryClinicConfig, PharmacyFlag } from "@/data/goods/inventory-clinic-config";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { ModuleIds, ROLEID_MANAGER } from "@/user-center/clinic-codes";
import { userCenter } from "@/user-center/user-center";
import { StoreRooms } from "./store-rooms";

beforeEach(resetHost);
afterEach(signOut);

/**
 * Membership comes in two ways: defaultMember lets in whoever has stock rights, while an employees
 * list names ids, here the one that roomsOf gives to "li".
 */
const western = { no: 0, name: "西药房", type: 0, status: 1, defaultMember: 1 };
const herbal = { no: 1, name: "中药房", type: 0, status: 1, employees: [{ id: "li" }] };
const decoction = { no: 20, name: "代煎中心", type: 2, status: 1, employees: [{ id: "li" }] };
const partner = { no: 10, name: "桂花巷药店", type: 10, status: 1, defaultMember: 1 };

type Person = "manager" | "stock keeper" | "li" | "outsider";
const clinicOf: Record<Person, object> = {
  manager: { roleId: ROLEID_MANAGER },
  "stock keeper": { roleId: 0, moduleIds: String(ModuleIds.MODULE_ID_INVENTORY) },
  li: { roleId: 0, moduleIds: String(ModuleIds.MODULE_ID_INVENTORY) },
  outsider: { roleId: 0, moduleIds: String(ModuleIds.MODULE_ID_CHARGE) },
};

async function roomsOf(who: Person, pharmacyList: object[], chosen?: number, isHeadOffice = false) {
  await signInAs("manager", isHeadOffice ? "headOffice" : "lakeside");
  // Must follow signInAs, which fills userCenter. The person's name doubles as the employee id,
  // which is why "li" matches the lists above.
  Object.assign(userCenter.clinic!, clinicOf[who]);
  userCenter.employee!.id = who;
  // Compares object identity, so the virtual and the partner room don't make a clinic count as
  // split: the four in several give 2, western with partner gives 1.
  const ownRooms = pharmacyList.filter((room) => room !== partner && room !== decoction).length;
  const openPharmacyFlag = ownRooms > 1 ? PharmacyFlag.manyPharmacy : PharmacyFlag.singlePharmacy;
  // An undefined chosen triggers the constructor's default, the room that the employee has picked
  // before.
  return new StoreRooms(JsonMapper.deserialize(InventoryClinicConfig, { pharmacyList, openPharmacyFlag }), chosen);
}

const names = (rooms: readonly PharmacyListItem[]) => rooms.map(({ name }) => name).join();
const several = [western, herbal, decoction, partner];
const onlyView = { ...western, enableLossOutInOnlyView: 1 };

// A chosen number that isn't among the person's rooms falls back to the first choice, so asking
// for room 1 as the stock keeper still shows 西药房.
test.each<[Person, string, object[], number | undefined, string, string]>([
  ["manager", "several rooms", several, undefined, "all", "西药房,中药房"],
  ["manager", "a chosen room", several, 1, "one中药房", "西药房,中药房"],
  ["li", "several rooms", several, undefined, "all", "西药房,中药房"],
  ["stock keeper", "several rooms", several, undefined, "one西药房", "西药房"],
  ["stock keeper", "a room that isn't his", several, 1, "one西药房", "西药房"],
  ["outsider", "several rooms", several, 0, "none", ""],
  ["outsider", "a single room", [western, partner], undefined, "one西药房", "西药房"],
  ["manager", "a room only to view", [onlyView, herbal], undefined, "all", "中药房"],
  ["manager", "a single room only to view", [onlyView], undefined, "one西药房", ""],
])("who is %s, with %s, sees and writes for what is his", async (who, _, list, chosen, shown, writable) => {
  const rooms = await roomsOf(who, list, chosen);
  const written = names(rooms.writable("enableLossOutInOnlyView"));
  expect([`${rooms.scope}${rooms.here?.name ?? ""}`, written]).toEqual([shown, writable]);
});

test("nobody can ask for the stock of all rooms, or write an order without a room, because he belongs to none", async () => {
  const rooms = await roomsOf("outsider", several);
  expect(() => rooms.queriedNo()).toThrow("您不属于任何库房");
  expect(() => rooms.roomFor("enableCheckInOnlyView")).toThrow("您没有可以新建此单据的库房");
  expect(() => new StoreRooms(undefined).roomFor("enableCheckInOnlyView")).toThrow("库房信息加载失败");
  // With a single room, membership isn't checked, so even the outsider may write, and the order
  // names no room.
  expect((await roomsOf("outsider", [western])).roomFor("enableCheckInOnlyView")).toBeUndefined();
});

test("a head office sees its whole chain, also who belongs to some of its rooms, and writes only for these", async () => {
  const rooms = await roomsOf("stock keeper", several, undefined, true);
  expect([rooms.scope, rooms.queriedNo(), names(rooms.choices)]).toEqual(["all", undefined, "全部库房,西药房"]);
  // No single room is shown here, so the first writable one is taken.
  expect(rooms.roomFor("enableCheckInOnlyView")?.name).toBe("西药房");
});

test("a virtual pharmacy only receives goods, and a room that is given up receives none", async () => {
  const rooms = await roomsOf("manager", [western, { ...herbal, status: 0 }, decoction]);
  const orders = ["enablePurchaseInOnlyView", "enableTransInOnlyView", "enableLossOutInOnlyView"] as const;
  // Status 0 bars only the orders that bring goods, so 中药房 still appears for losses.
  expect(orders.map((kind) => names(rooms.writable(kind)))).toEqual(["西药房,代煎中心", "西药房", "西药房,中药房"]);
});
