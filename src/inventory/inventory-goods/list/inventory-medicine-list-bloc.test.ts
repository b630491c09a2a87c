/*
 * Runs the stock list's bloc and its filters in signed-in test sessions, with spies on the options
 * sheet and on the stock query. The spies call the real functions unless a test queues an answer,
 * so most checks compare the last query sent with the state that came out of it. A test has to
 * sign in before it calls `open`, because the bloc starts to load as soon as it is constructed.
 * After each test the bloc is disposed before the session ends.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import * as optionsSheet from "@/base-ui/sheet/options-sheet";
import { OrderByType, WarnType } from "@/data/goods/stock-codes";
import { InventoryAgent } from "../../data/inventory-agent";
import { goodsQueryOf, InventoryMedicineListPageFilters } from "./inventory-medicine-filters";
import { InventoryMedicineListBloc } from "./inventory-medicine-list-bloc";

failOnLeaks();
let bloc: InventoryMedicineListBloc;
const sheet = vi.spyOn(optionsSheet, "showOptionsBottomSheet");
const query = vi.spyOn(InventoryAgent, "getGoodsInventoryInfo");

beforeEach(resetHost);
afterEach(async () => {
  // The filter test creates no bloc, so this meets the one of the test before, or undefined if
  // that test runs alone.
  bloc?.dispose();
  // Forgets the recorded calls, so that `lastCall` can't come from an earlier test.
  query.mockClear();
  await signOut();
});

const open = async () => {
  bloc = new InventoryMedicineListBloc();
  // The bloc stores the first response before it hands the rows to the list, so once there are
  // rows, `lastSearchResponse` can be read as well.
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
  // The next page starts where the loaded rows end and asks for no totals. The sum checked below
  // can therefore only be the one kept from the first page.
  expect(query.mock.lastCall![0]).toMatchObject({ offset: before, noNeedCalSummeryInfo: 1 });
  expect(bloc.currentState.lastSearchResponse!.saleCount).toBe(saleCount);
});

test("another store room that is chosen anywhere shows its own stock", async () => {
  await signInAs("manager", "lakeside");
  await open();
  const { rooms, placeName } = bloc.currentState;
  expect(placeName).toBe("全部库房");
  // All rooms together are asked for by leaving the number out, not by a special value.
  expect(query.mock.lastCall![0]).not.toHaveProperty("pharmacyNo");
  expect(rooms.choices.map(({ name }) => name)).toEqual(["全部库房", "西药房", "中药房", "代煎中心"]);
  for (const pharmacy of rooms.choices.slice(2)) {
    // The room is changed at the agent and not through the bloc, so the list has to notice the
    // change by itself.
    InventoryAgent.setCurrentPharmacy(pharmacy);
    await vi.waitFor(() => expect(bloc.currentState.placeName).toBe(pharmacy.name));
    expect(query.mock.lastCall![0].pharmacyNo).toBe(pharmacy.no);
    await vi.waitFor(() => expect(bloc.currentState.lastSearchResponse!.saleCount).toBeGreaterThan(0));
    const warned = await InventoryAgent.getGoodsInventoryInfo({
      warningType: WarnType.expired,
      pharmacyNo: pharmacy.no!,
    });
    // The bloc adds the filter's order and the place to its query. Neither may change the count,
    // so it has to equal the plain query for this warning and room.
    expect(await bloc.countWarned(WarnType.expired)).toBe(warned.total);
  }
});

test("a store room that can't be loaded doesn't show the former one's totals", async () => {
  await signInAs("manager", "lakeside");
  await open();
  // The sheet answers with the index of the chosen line: 0 is "全部库房", 1 "西药房" and 2 "中药房".
  sheet.mockResolvedValueOnce([2]);
  // Choosing a room changes it at the agent, which makes the list load, and then restarts the list
  // as well. Two queries may go out, and a single success would bring totals back.
  query.mockRejectedValueOnce(new Error("offline")).mockRejectedValueOnce(new Error("offline"));
  await bloc.requestModifyPharmacyType();
  expect(bloc.currentState).toMatchObject({ placeName: "中药房", lastSearchResponse: undefined });
  expect(bloc.currentState.loadError).toBeDefined();
});

test("a scanned code finds its goods", async () => {
  await signInAs("stockKeeper");
  await open();
  expect((await bloc.findScanned("2000000000015"))?.displayName).toBe("阿莫西林胶囊");
});

test("a head office sees its whole chain at first, then one of its clinics or one of its own rooms", async () => {
  await signInAs("manager", "headOffice");
  await open();
  expect(bloc.currentState).toMatchObject({ hasMorePharmacy: true, placeName: "全部门店" });
  // Neither a clinic nor a room is sent, which stands for the whole chain.
  expect(query.mock.lastCall![0]).toEqual({ offset: 0, limit: expect.any(Number) });
  // Picks a line of the sheet and returns the place's name with the clinic and room of the query
  // that followed.
  const choose = async (line: number) => {
    sheet.mockResolvedValueOnce([line]);
    await bloc.requestModifyPharmacyType();
    const { clinicId, pharmacyNo } = query.mock.lastCall![0];
    return [bloc.currentState.placeName, clinicId, pharmacyNo];
  };
  const { clinicList } = bloc.currentState;
  const [, branch] = clinicList;
  expect(await choose(3)).toEqual([branch!.shortName, branch!.id, undefined]);
  const firstRoom = clinicList.length + 3;
  expect(await choose(firstRoom)).toEqual(["总部药库", "chain-qinghe", 0]);
  expect(await choose(0)).toEqual(["全部门店", undefined, undefined]);
});

test("a warning opens with the worst first, and several types add up", () => {
  const filters = new InventoryMedicineListPageFilters(WarnType.expired);
  expect(goodsQueryOf(filters)).toEqual({
    warningType: WarnType.expired,
    isSkipWarn: false,
    orderBy: OrderByType.expired,
    orderType: "asc",
  });
  const [types, , warnings, orders] = filters.filters;
  // The first entries of the warnings and of the orders add no field to the query, so checking
  // them removes the warning and its order. The two types are collected in one array instead of
  // replacing each other.
  for (const item of [types!.filters[1]!, types!.filters[2]!, warnings!.filters[0]!, orders!.filters[0]!])
    filters.check(item);
  expect(goodsQueryOf(filters.getSelection())).toEqual({ typeId: [12, 16] });
});
