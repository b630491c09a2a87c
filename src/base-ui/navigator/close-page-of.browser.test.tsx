/*
 * Tests that a page is closed through its BLoC and not by its place on top of the stack. Each test
 * opens named routes, lets the BLoC's page close while something else may lie above it, and
 * compares the names that remain. The helpers at the top serve this: `open` names a route, and
 * `shown` waits until the stack matches.
 */
import { Text } from "@host";
import { drawNavigator } from "@testing/draw-navigator";
import type { ReactElement } from "react";
import { expect, test } from "vitest";
import { Bloc } from "@/bloc/bloc";
import { BaseBlocComponent } from "../base-component";
import { BaseBlocPage } from "../pages/base-page";
import { closePageOf, returnToList } from "./close-page-of";
import { KIVNavigator } from "./kiv-navigator";

class EmptyBloc extends Bloc<object> {
  initialState() {
    return {};
  }
}

/**
 * The BLoC comes from the props, so the test holds the same object that it later passes to
 * `closePageOf`.
 */
class Page extends BaseBlocPage<Bloc, { bloc: Bloc }> {
  override bloc = this.props.bloc;
}

class Sheet extends BaseBlocComponent<Bloc, { bloc: Bloc }> {
  override bloc = this.props.bloc;
}

const open = (page: ReactElement, routeName: string) => KIVNavigator.navigateToPage(page, { routeName });
/**
 * Reversed so that the expected lists read from the bottom of the stack to the top.
 */
const names = () =>
  KIVNavigator.getAllRoutes()
    .map(({ routeName }) => routeName)
    .reverse();
const shown = (...expected: string[]) => expect.poll(names).toEqual(expected);

test.each([
  ["page", Page],
  ["dialog or sheet", Sheet],
])("a slow step closes the %s that it belongs to, not the one that the user has opened since", async (_, View) => {
  drawNavigator(undefined, "home");
  const bloc = new EmptyBloc();
  // Resolves with the result that the route is closed with, here "saved".
  const answer = open(<View bloc={bloc} />, "editor");
  await shown("home", "editor");
  void open(<Text>a message</Text>, "message");
  await shown("home", "editor", "message");

  void closePageOf(bloc, "saved");
  await shown("home", "message");
  expect(await answer).toBe("saved");

  // the user's second tap, and a step that ends after he has left
  void closePageOf(bloc);
  await KIVNavigator.popWithFinishCallback();
  await shown("home");
});

test("a dialog that draws the page's BLoC doesn't take it over", async () => {
  drawNavigator(undefined, "home");
  const bloc = new EmptyBloc();
  void open(<Page bloc={bloc} />, "page");
  await shown("home", "page");
  class Summary extends Sheet {
    /**
     * Without this the summary would claim the BLoC, and `closePageOf` would be aimed at it
     * instead of the page below.
     */
    override takeBlocOwnership() {
      return false;
    }
  }
  void open(<Summary bloc={bloc} />, "summary");
  await shown("home", "page", "summary");
  await closePageOf(bloc);
  await shown("home", "summary");
});

test("the way back to a list closes nothing that the user has opened above the page", async () => {
  drawNavigator(undefined, "kiv://list");
  const bloc = new EmptyBloc();
  const openPages = async () => {
    void open(<Text>what led to it</Text>, "kiv://between");
    void open(<Page bloc={bloc} />, "kiv://sheet");
    await shown("kiv://list", "kiv://between", "kiv://sheet");
  };
  await openPages();
  // Nothing lies above the page, so the route between it and the list goes too.
  await returnToList(bloc, "kiv://list");
  await shown("kiv://list");

  // The same BLoC serves a second page now, so the key of its first route is cleared.
  bloc.routeKey = "";
  await openPages();
  void open(<Text>a message</Text>, "kiv://message");
  await shown("kiv://list", "kiv://between", "kiv://sheet", "kiv://message");
  await returnToList(bloc, "kiv://list");
  // With a message on top only the BLoC's own page goes; the route below it stays.
  await shown("kiv://list", "kiv://between", "kiv://message");
});
