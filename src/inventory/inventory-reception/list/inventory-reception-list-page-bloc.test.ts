/*
 * Checks the requisition list by signing in with different roles, building real filters and a real
 * bloc, and looking at the rows that arrive. Most tests go through one helper that ticks filters
 * by title and waits for the first load; the last one asks the agent directly. Blocs are collected
 * in a shared array and disposed after each test.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { InventoryReceiveDepartmentUserPanel } from "@/base-ui/widgets/filter/receive-department-user-panel";
import { InventoryReceptionAgent } from "../data/inventory-reception-agent";
import { InventoryReceptionOrderType } from "../data/reception-codes";
import { InventoryReceptionOrderDetail } from "../data/reception-orders";
import { InventoryReceptionListPageBloc } from "./inventory-reception-list-page-bloc";
import { receptionFilters } from "./reception-filters";

failOnLeaks();
const blocs: InventoryReceptionListPageBloc[] = [];

beforeEach(resetHost);
afterEach(async () => {
  // `splice(0)` empties the shared array while handing over its blocs, so the next test doesn't
  // dispose them again.
  for (const bloc of blocs.splice(0)) bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

/** The rows in a store room's list without a limit to a period, filtered by some titles. */
async function rowsOf(pharmacyNo: number | undefined, ...titles: string[]) {
  const filters = receptionFilters();
  // The period group comes first in `receptionFilters`, so its position there matters to this
  // line.
  filters.filters.shift();
  for (const item of filters.filters.flatMap((group) => group.filters)) {
    if (!titles.includes(item.title!)) continue;
    // An item with a picker gets its `info` here, before it is checked and the bloc reads the
    // filters. The picker also changes the title, which is why titles are compared first.
    await item.asyncChange?.(item);
    filters.check(item);
  }
  const bloc = new InventoryReceptionListPageBloc(filters, pharmacyNo);
  blocs.push(bloc);
  // Waits for at least one row, so a case that expects an empty list would time out here.
  await vi.waitFor(() => expect(bloc.currentState.list.rows).not.toHaveLength(0));
  return bloc.currentState.rows;
}

test("each kind of requisition lists its own orders, including corrections", async () => {
  await signInAs("stockKeeper");
  const typesOf = async (title: string) => (await rowsOf(undefined, title)).map(({ type }) => type);
  expect([await typesOf("领用"), await typesOf("退回")]).toEqual([[1, 60, 1], [30]]);
});

test("a store room sees the orders that it is a side of, and its own drafts", async () => {
  await signInAs("manager", "lakeside");
  const request = { type: InventoryReceptionOrderType.receiveIn, outPharmacyNo: 0, inPharmacyNo: 1, list: [] };
  await InventoryReceptionAgent.onlineDrafts.save(new InventoryReceptionOrderDetail(), request);
  // The draft is looked for first because it has an `inPharmacy` too and would otherwise count as
  // "room". It is of type `receiveIn`, so its own store room is 1, and room 0 doesn't list it
  // although the goods would leave from there.
  const kindsIn = async (no: number) =>
    new Set((await rowsOf(no)).map((row) => (row.isOnlineDraft ? "draft" : row.inPharmacy ? "room" : "department")));
  expect([await kindsIn(0), await kindsIn(1)]).toEqual([new Set(["room", "department"]), new Set(["draft", "room"])]);
});

test("the list can be filtered by the employees who received the goods", async () => {
  await signInAs("manager", "lakeside");
  // Stands in for the panel: it picks everybody in the first department, in the shape that the
  // filter stores as `info`.
  vi.spyOn(InventoryReceiveDepartmentUserPanel, "show").mockImplementation(async ([department]) =>
    department!.children!.map(({ departmentId, employeeId }) => ({
      receiveDepartmentId: departmentId,
      toUserId: employeeId!,
      _departmentUserStr: "",
    })),
  );
  expect((await rowsOf(0, "指定领用人")).map(({ toUser }) => toUser?.name)).toEqual(["曾慕白"]);
});

test("a head office isn't offered its clinics' requisitions to return", async () => {
  await signInAs("manager", "headOffice");
  const all = { offset: 0, limit: 20 };
  expect((await InventoryReceptionAgent.getInventoryReceptionList(all)).count).toBeGreaterThan(0);
  expect((await InventoryReceptionAgent.getInventoryReceptionOrderForStockOutList(all)).rows).toEqual([]);
});
