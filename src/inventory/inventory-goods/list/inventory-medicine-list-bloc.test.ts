import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { failOnLeaks } from "../../../../host/testing/leaks";
import { signInAs, signOut } from "../../../../host/testing/sign-in";
import { resetHost } from "../../../../host/testing/toolkit";
import { InventoryAgent } from "../../data/inventory-agent";
import { OrderByType, WarnType } from "../../data/inventory-codes";
import { goodsQueryOf, InventoryMedicineListPageFilters } from "./inventory-medicine-filters";
import { InventoryMedicineListBloc } from "./inventory-medicine-list-bloc";

failOnLeaks();
let bloc: InventoryMedicineListBloc;
const query = vi.spyOn(InventoryAgent, "getGoodsInventoryInfo");

beforeEach(resetHost);
afterEach(async () => {
  bloc?.dispose();
  query.mockClear();
  await signOut();
});

const open = async () => {
  bloc = new InventoryMedicineListBloc();
  await vi.waitFor(() => expect(bloc.currentState.list.rows.length).toBeGreaterThan(0));
};

test("the sums stay while further pages come", async () => {
  await signInAs("stockKeeper");
  await open();
  const { saleCount } = bloc.currentState.lastSearchResponse!;
  const { list, hasMorePharmacy } = bloc.currentState;
  expect([saleCount! > 0, hasMorePharmacy]).toEqual([true, false]);
  const before = list.rows.length;
  await list.loadMore();
  expect(list.rows.length).toBeGreaterThan(before);
  expect(query.mock.lastCall![0]).toMatchObject({ offset: before, noNeedCalSummeryInfo: 1 });
  expect(bloc.currentState.lastSearchResponse!.saleCount).toBe(saleCount);
});

test("another store room that is chosen anywhere shows its own stock", async () => {
  await signInAs("manager", "lakeside");
  await open();
  const { pharmacyList, placeName } = bloc.currentState;
  expect([pharmacyList.length > 1, placeName]).toEqual([true, pharmacyList[0]!.name]);
  InventoryAgent.setCurrentPharmacy(pharmacyList[1]);
  await vi.waitFor(() => expect(bloc.currentState.placeName).toBe(pharmacyList[1]!.name));
  expect(query.mock.lastCall![0].pharmacyNo).toBe(pharmacyList[1]!.no);
});

test("a head office sees its whole chain at first", async () => {
  await signInAs("manager", "headOffice");
  await open();
  expect(bloc.currentState).toMatchObject({ hasMorePharmacy: true, placeName: "全部门店" });
  expect(query.mock.lastCall![0].pharmacyNo).toBeUndefined();
});

test("a warning opens with the worst first, and several types add up", () => {
  const filters = new InventoryMedicineListPageFilters(WarnType.expired);
  expect(goodsQueryOf(filters)).toEqual({
    warningType: WarnType.expired,
    orderBy: OrderByType.expired,
    orderType: "asc",
  });
  const [types, , warnings, orders] = filters.filters;
  for (const item of [types!.filters[1]!, types!.filters[2]!, warnings!.filters[0]!, orders!.filters[0]!])
    filters.check(item);
  expect(goodsQueryOf(filters.getSelection())).toEqual({ typeId: [12, 16] });
});
