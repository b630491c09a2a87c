/*
 * Checks the list of stock-in orders through its BLoC: where drafts appear, what is left when the
 * service fails, and how the goods filter is set and cleared. Every test starts signed in on a
 * reset host and calls `open` itself, which stores the BLoC that the cleanup disposes. Drafts and
 * mocks that the first load should meet therefore have to be prepared before `open`.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { GoodsInfo } from "@/data/goods/goods-info";
import { InventoryMedicineSearchPage } from "@/inventory/inventory-goods/list/inventory-medicine-search-page";
import { InventoryInAgent } from "../data/inventory-in-agent";
import { InventoryInDraftManage } from "../data/inventory-in-draft-manage";
import { InventoryDraft } from "../data/stock-in-drafts";
import { InventoryInListPageBloc, stockInFilters } from "./inventory-in-list-page-bloc";

failOnLeaks();
let bloc: InventoryInListPageBloc;
const drafts = InventoryInDraftManage.inventoryInDraftManageInstance;
const beginDraft = () => drafts.saveDraft(Object.assign(new InventoryDraft(), { __draftId: "begun" }));

beforeEach(async () => {
  await resetHost();
  await signInAs("stockKeeper");
});
afterEach(async () => {
  // The BLoC goes first, while the mocks and the sign-in that it works with are still there.
  bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

async function open() {
  bloc = new InventoryInListPageBloc(stockInFilters());
  // Waiting for the orders alone would time out in the test where the service fails, so an error
  // also counts as the end of loading.
  await vi.waitFor(() => expect(bloc.currentState.detail ?? bloc.currentState.list.error).toBeDefined());
}

test("a new draft comes before the orders, which stay as they are", async () => {
  await open();
  const { rows, detail } = bloc.currentState;
  await beginDraft();
  // The saved draft can reach the rows later than `saveDraft` resolves, hence the polling.
  await vi.waitFor(() => expect(bloc.currentState.rows[0]?.__draftId).toBe("begun"));
  expect(bloc.currentState.rows.slice(1)).toEqual(rows);
  // `toBe` compares identity: the response with the orders must be the same object, not an equal
  // one loaded again.
  expect(bloc.currentState.detail).toBe(detail);
});

test("the device's drafts are listed while the service is away", async () => {
  await beginDraft();
  // Both calls fail, the one for orders and the one for the service's drafts, so only the device's
  // drafts can fill the list.
  for (const call of ["getInventoryIn", "getStockInDrafts"] as const)
    vi.spyOn(InventoryInAgent, call).mockRejectedValue(new Error("away"));
  await open();
  expect(bloc.currentState.rows.map(({ __draftId }) => __draftId)).toEqual(["begun"]);
});

test("a goods narrows the list until the field is tapped again", async () => {
  await open();
  const { count } = bloc.currentState.detail!;
  // No order contains these goods, so the count drops to 0. The mock would return the same goods
  // again, so the old count after the second request shows that it cleared the filter instead of
  // searching.
  vi.spyOn(InventoryMedicineSearchPage, "show").mockResolvedValue(Object.assign(new GoodsInfo(), { id: "unknown" }));
  await bloc.requestSearchGoods();
  expect([count! > 0, bloc.currentState.detail?.count]).toEqual([true, 0]);
  await bloc.requestSearchGoods();
  expect(bloc.currentState.detail?.count).toBe(count);
});
