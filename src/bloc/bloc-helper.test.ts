/*
 * Checks how `BlocHelper.connectLoadingStatus` turns loading states into page statuses. Two
 * recording pages follow one BLoC, `page` without an `isEmpty` test and `list` with one, so each
 * published change shows both behaviours side by side. The state is a single object that is
 * changed in place and then emitted again.
 */
import { expect, test } from "vitest";
import { DisposableTracker } from "@/common-base-module/disposable";
import { BaseLoadingState } from "./base-loading-state";
import { Bloc } from "./bloc";
import { BlocHelper } from "./bloc-helper";
import { KIVNetworkPageContentStatus } from "./content-status";

class ListState extends BaseLoadingState {
  rows: string[] = [];
}

class ListBloc extends Bloc<ListState> {
  readonly innerState = new ListState();
  initialState() {
    return this.innerState;
  }
}

class Page extends DisposableTracker {
  isEmptyContent = true;
  shown: unknown[] = [];
  /**
   * Records `isEmptyContent` as it is at the moment of the call, so the helper must set it before
   * it sets the status.
   */
  setContentStatus(status: KIVNetworkPageContentStatus, error?: unknown) {
    this.shown = [KIVNetworkPageContentStatus[status], this.isEmptyContent, ...(error === undefined ? [] : [error])];
  }
}

test("a page follows loading, failure and data, and keeps a filled list while it loads again", () => {
  const bloc = new ListBloc();
  const state = bloc.innerState;
  const [page, list] = [new Page(), new Page()];
  BlocHelper.connectLoadingStatus(bloc, page);
  expect(page.shown).toEqual([]);
  // Changes the state without emitting it, so `page` hears nothing yet, while `list` connects
  // afterwards and shows the loading at once.
  state.startLoading();
  BlocHelper.connectLoadingStatus(bloc, list, ({ rows }) => rows.length === 0);
  expect(list.shown).toEqual(["loading", true]);

  const publish = (change: () => void) => {
    change();
    bloc.emitState(state);
    return [page.shown, list.shown];
  };
  expect(publish(() => state.stopLoading())).toEqual([
    ["show_data", true],
    ["empty", true],
  ]);
  expect(publish(() => state.setLoadingError("offline"))).toEqual([
    ["error", true, "offline"],
    ["error", true, "offline"],
  ]);
  state.rows = ["a"];
  // With one row `list` reports that it isn't empty, whereas `page` has no `isEmpty` and so counts
  // as empty even now.
  expect(publish(() => state.startLoading())).toEqual([
    ["loading", true],
    ["loading", false],
  ]);
  // Ends the subscription of `page` alone: it keeps its last status while `list` goes on to show
  // data.
  page.closeDisposables();
  expect(publish(() => state.stopLoading())).toEqual([
    ["loading", true],
    ["show_data", false],
  ]);
  bloc.dispose();
});
