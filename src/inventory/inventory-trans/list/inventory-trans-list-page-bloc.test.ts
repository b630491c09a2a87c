/*
 * Checks that the list's bloc counts the orders waiting in the mode that is not shown, and that
 * both the mode and the count follow a change of mode.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { InventoryTransMode } from "../data/transfer-codes";
import { InventoryTransListPageBloc, transferFilters } from "./inventory-trans-list-page-bloc";

failOnLeaks();
const { interStoreTransfer, inStoreTransfer } = InventoryTransMode;

beforeEach(resetHost);
afterEach(signOut);

test("the list tells what waits among the transfers that it doesn't show", async () => {
  await signInAs("manager", "lakeside");
  const bloc = new InventoryTransListPageBloc(transferFilters(interStoreTransfer), interStoreTransfer);
  // The count is loaded in the background, so it is polled together with the mode it belongs to.
  await vi.waitFor(() => expect([bloc.otherMode, bloc.waitingElsewhere]).toEqual([inStoreTransfer, 2]));
  await bloc.requestChangeTransferMode(inStoreTransfer, transferFilters(inStoreTransfer));
  await vi.waitFor(() => expect([bloc.otherMode, bloc.waitingElsewhere]).toEqual([interStoreTransfer, 0]));
  bloc.dispose();
});
