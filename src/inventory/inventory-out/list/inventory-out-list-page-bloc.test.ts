/*
 * Drives the list's bloc for a signed-in stock keeper, with only the options sheet replaced by a
 * mock. Each test saves drafts, builds a bloc, acts on it and compares the rows, drafts or error
 * in its state. The bloc is kept in a shared variable which every test must assign, because the
 * clean-up disposes of it before the user signs out.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { InventoryOutAgent } from "../data/inventory-out-agent";
import { InventoryOutDraftManage } from "../data/inventory-out-draft-manage";
import { InventoryOutType } from "../data/stock-out-codes";
import { InventoryOutSheetDetails } from "../data/stock-out-orders";
import { InventoryOutListPageBloc, stockOutFilters } from "./inventory-out-list-page-bloc";

const sheet = vi.hoisted(() => vi.fn());
vi.mock("@/base-ui/sheet/options-sheet", async (original) => ({
  ...(await original<object>()),
  showOptionsBottomSheet: sheet,
}));

failOnLeaks();
let bloc: InventoryOutListPageBloc;

beforeEach(async () => {
  await resetHost();
  await signInAs("stockKeeper");
});
afterEach(async () => {
  bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

test("each mode lists its own types of orders and drafts, and closing the choice keeps the mode", async () => {
  const { picking, produce, frmLoss, revert, fixLossOutOrder } = InventoryOutType;
  await InventoryOutAgent.onlineDrafts.save(new InventoryOutSheetDetails(), { type: revert });
  const filters = stockOutFilters();
  // without the limit to a period
  filters.filters.shift();
  bloc = new InventoryOutListPageBloc(filters);

  const inside = [picking, produce];
  const outside = [frmLoss, fixLossOutOrder, revert];
  // An answer holds positions in pharmacyTransModeList: 1 is use inside the clinic, 2 is goods
  // going out, 0 is both. The undefined of a closed sheet follows [1], so the rows must still be
  // those of inside.
  for (const [answer, types] of [
    [[1], inside],
    [undefined, inside],
    [[2], outside],
    [[0], [...inside, ...outside]],
  ] as const) {
    sheet.mockResolvedValue(answer);
    await bloc.requestChangeTransferMode();
    expect(new Set(bloc.currentState.rows.map(({ type }) => type))).toEqual(new Set(types));
  }
});

test("drafts that can't be read again stay in the list, which tells it once however much is written on the device", async () => {
  await InventoryOutAgent.onlineDrafts.save(new InventoryOutSheetDetails(), { type: InventoryOutType.produce });
  bloc = new InventoryOutListPageBloc(stockOutFilters());
  await vi.waitFor(() => expect(bloc.currentState.draftList).toHaveLength(1));
  const drafts = InventoryOutDraftManage.inventoryOutDraftManageInstance;
  const away = new Error("away");
  const asked = vi.spyOn(InventoryOutAgent.onlineDrafts, "list").mockRejectedValueOnce(away);
  await bloc.currentState.list.reload();
  // A draft written on the device joins the one that was read from the service earlier, 1 + 1 = 2.
  // The service has still been asked only once since the spy was set, and the error of that
  // attempt stays.
  await drafts.saveDraft(Object.assign(new InventoryOutSheetDetails(), { __draftId: "mine" }));
  await vi.waitFor(() => expect(bloc.currentState.draftList).toHaveLength(2));
  expect([bloc.currentState.draftError, asked.mock.calls.length]).toEqual([away, 1]);
  await drafts.removeDraft("mine");
  await bloc.currentState.list.reload();
  expect(bloc.currentState.draftError).toBeUndefined();
});
