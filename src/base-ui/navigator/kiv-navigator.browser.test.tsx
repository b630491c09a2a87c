/*
 * Drives the navigator through its static methods in a browser and judges it by three things: the
 * text of the drawn layers, the promises that openers hold and the routes still on the stack.
 * Opening and closing run through a queue and layers may move out afterwards, so the tests poll
 * the screen instead of reading it once. Where keyboard timing matters, focus, pauses or host
 * events bring about the state in which a route has to wait before it leaves.
 */
import { Text, View } from "@host";
import { draw, pause } from "@testing/draw";
import { tap, tapLabel } from "@testing/user";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { AppState } from "@/base-business/app-state";
import { emitHostEvent } from "../../../host/modules/events";
import { setComponentErrorHandler } from "../base-component";
import { showConfirmDialog } from "../dialog/confirm-dialog";
import { BasePage } from "../pages/base-page";
import { showBottomSheet, showRightSheet } from "../sheet/bottom-sheet";
import { KivTextInput } from "../text-input/kiv-text-input";
import { TextInputSurfaces } from "../text-input/text-input-surfaces";
import { Toast } from "../toast/toast";
import { KIVNavigator } from "./kiv-navigator";
import { KivOverlay, KivOverlayDialog } from "./kiv-overlay";
import { TransitionType } from "./route";

let screen: HTMLElement;

// A mounted navigator must come first: it registers itself on mounting, and calls such as
// `navigateToPage` throw without one. The page "first" is the bottom of each stack, which `pop`
// doesn't close.
beforeEach(() => {
  screen = draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <Text>first</Text>, routeName: "kiv://first" }} />
      <TextInputSurfaces />
    </View>,
  );
});

/**
 * The promise settles only when the route is closed or replaced, so awaiting it right after
 * opening would hang. Tests that don't need the answer discard it with `void`.
 */
const open = (name: string, options = {}) =>
  KIVNavigator.navigateToPage(<Text>{name}</Text>, { routeName: `kiv://${name}`, ...options });
const input = () => document.querySelector("input")!;
const inputIsInUse = () => expect.poll(() => document.activeElement?.tagName).toBe("INPUT");
/** the routes on the screen from the bottom up; undefined while one is moving out */
function layers(): (string | null)[] | undefined {
  const drawn = [...screen.querySelectorAll(".host-layer")].map((layer) => layer.textContent);
  // A closing route leaves `getAllRoutes` at once but stays drawn while it moves. After one of
  // three routes is popped, three layers face two routes, so the poll goes on until the third has
  // gone.
  return drawn.length === KIVNavigator.getAllRoutes().length ? drawn : undefined;
}
const stands = (...texts: string[]) => expect.poll(layers).toEqual(texts);

test("with three pages open, each one's answer reaches the page that opened it", async () => {
  const answers = [open("second"), open("third"), open("fourth")];
  await stands("first", "second", "third", "fourth");
  // The pops are queued and each takes the route on top at its turn: "c" closes fourth, the empty
  // one third, "a" second. The answers therefore come in reverse order of opening.
  KIVNavigator.pop("c");
  KIVNavigator.pop();
  KIVNavigator.pop("a");
  expect(await Promise.all(answers)).toEqual(["a", undefined, "c"]);
  await stands("first");
});

test("going back to a page removes those above it, and only the visible one moves out", async () => {
  const answers = [open("list"), open("sheet"), open("payment")];
  await KIVNavigator.popUntil("kiv://LIST?tab=1");
  // "sheet" was hidden under "payment" and is gone already, while "payment" is still drawn on its
  // way out.
  expect(screen.textContent).toBe("firstlistpayment");
  expect(await Promise.all(answers.slice(1))).toEqual([undefined, undefined]);
  await stands("first", "list");

  void open("payment");
  await stands("first", "list", "payment");
  // No route has this name, so the URL is opened in place of the top page: "payment" goes, "list"
  // stays.
  await KIVNavigator.popUntil("kiv://nowhere");
  await stands("first", "list", expect.stringContaining("未找到支持页面：kiv://nowhere"));
});

test("pages below hear that the user comes back from another page, and nothing of dialogs", async () => {
  const returned = vi.fn();
  const returns = AppState.returnObserver.subscribe(returned);
  void open("sheet");
  void showConfirmDialog("提示", "dialog");
  await stands("first", "sheet", expect.stringContaining("dialog"));
  // Resolves after the point at which `returnObserver` would have emitted, so the check that
  // follows needs no polling.
  await KIVNavigator.popWithFinishCallback();
  expect(returned).not.toHaveBeenCalled();
  await KIVNavigator.popWithFinishCallback();
  expect(returned).toHaveBeenCalledOnce();
  returns.unsubscribe();
});

test("when a page replaces another one, its answer goes to the opener of the first", async () => {
  const patient = open("search");
  await stands("first", "search");
  void open("editor", { replace: true, transitionType: TransitionType.none });
  await stands("first", "editor");
  KIVNavigator.pop("patient");
  expect(await patient).toBe("patient");
});

test("a new first page covers the old one; a toast stays over both", async () => {
  const answer = open("sign in");
  void showRightSheet(<Text>filter</Text>);
  void Toast.show("欢迎");
  void open("home", { clearStack: true });
  // Clearing the stack answers the removed routes with undefined; only `replace` passes the new
  // route's answer on.
  expect(await answer).toBeUndefined();
  await expect.poll(() => screen.textContent).toBe("sign infilterhome欢迎");
  await stands("home", "欢迎");
  expect(KIVNavigator.getAllRoutes()).toHaveLength(2);
});

test("several fast taps beside a sheet close only the sheet, though the keyboard must close first", async () => {
  void open("second");
  const sheet = KIVNavigator.showBottomSheet(<KivTextInput autoFocus />);
  await inputIsInUse();
  await pause(100);
  // The clicks follow each other without a pause, so later ones may come before the sheet is
  // redrawn to ignore taps. Each asks to remove the sheet by its own key, which does nothing once
  // it is gone.
  for (let tap = 0; tap < 3; tap++) (document.elementFromPoint(100, 100) as HTMLElement).click();
  expect(await sheet).toBeUndefined();
  await stands("first", "second");
});

test("a second tap on a dialog's button doesn't close the page below, however long the keyboard takes to close", async () => {
  void open("second");
  const asked = showConfirmDialog("收费成功");
  await stands("first", "second", "收费成功确认");
  // With no keyboard reported as visible, the dialog would close without a wait, and the second
  // tap would test nothing.
  emitHostEvent("keyboardVisibleChanged", { visible: true, keyboardHeight: 300 });
  // the navigator waits a second for the keyboard, and a slow machine may take longer for two taps
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  await tap("确认");
  await tapLabel("确认");
  vi.useRealTimers();
  // Ends the navigator's wait. The time limit was set on the fake clock and can't do it any more.
  emitHostEvent("keyboardVisibleChanged", { visible: false, keyboardHeight: 0 });
  await asked;
  await stands("first", "second");
});

test.each([
  ["page", () => open("new")],
  ["question", () => showConfirmDialog("new")],
])("a %s over an input in use takes the keyboard away from it", async (_what, show) => {
  void KIVNavigator.navigateToPage(<KivTextInput autoFocus />);
  await inputIsInUse();
  void show();
  await expect.poll(() => screen.textContent).toContain("new");
  // The key would land in the input if opening the route hadn't taken the focus away.
  await userEvent.keyboard("7");
  expect(input().value).toBe("");
});

test("a page opened while another one waits for the keyboard to close isn't closed in its place", async () => {
  const edited = KIVNavigator.navigateToPage(<KivTextInput autoFocus />);
  await inputIsInUse();
  await pause(100);
  KIVNavigator.pop("edited");
  // Queued behind the pop, which has chosen its route before it waits for the keyboard.
  void open("next");
  expect(await edited).toBe("edited");
  await stands("first", "next");
});

test("an overlay dialog closes before its page, is covered by what opens later, and is removed with its page", async () => {
  const search = open("search");
  // `show` attaches the dialog to the slot that is active at that moment, so "search" must be
  // drawn first, or the dialog would belong to "first".
  await stands("first", "search");
  const results = () => KivOverlayDialog.show(<Text>results</Text>, { top: 88 });
  results();
  // Closes the overlay alone; the value is dropped and `search` stays unanswered.
  KIVNavigator.pop("lost");
  expect(KivOverlayDialog.hasOpenedOverlayDialog).toBe(false);
  await stands("first", "search");

  results();
  const asked = showConfirmDialog("allergic");
  await expect.poll(() => screen.textContent).toBe("firstsearchresultsallergic确认");
  // what lies above the overlay is closed first, with its answer
  const sheet = open("sheet");
  await expect.poll(() => screen.textContent).toContain("sheet");
  KIVNavigator.pop("chosen");
  expect(await sheet).toBe("chosen");
  await tap("确认");
  await asked;
  await expect.poll(() => screen.textContent).toBe("firstsearchresults");

  // Removing the page unmounts its slot, which clears the dialog.
  await KIVNavigator.popUntil("kiv://first");
  expect(await search).toBeUndefined();
  await stands("first");
  expect([KivOverlayDialog.hasOpenedOverlayDialog, screen.textContent]).toEqual([false, "first"]);
});

function fail(): never {
  throw new Error("no patient");
}
const Broken = () => fail();

class PageWithBrokenTitle extends BasePage {
  override getAppBarTitle = fail;
}

function watchReports() {
  const quiet = vi.spyOn(console, "error").mockImplementation(() => {});
  const report = vi.fn();
  setComponentErrorHandler(report);
  // The handler is shared by all components, so it is reset even when a test fails.
  onTestFinished(() => {
    quiet.mockRestore();
    setComponentErrorHandler(undefined);
  });
  return report;
}

test.each([
  ["page's app bar", () => KIVNavigator.navigateToPage(<PageWithBrokenTitle />)],
  ["dialog", () => KIVNavigator.showDialog(<Broken />, { alignItems: "center" })],
  ["sheet", () => showBottomSheet(<Broken />)],
])("a %s that can't be drawn is reported once and leaves a way back", async (_what, show) => {
  const report = watchReports();
  const answer = show();
  await expect.poll(() => screen.textContent).toContain("错误详情:Error:no patient");
  // The toast is a route too and redraws the navigator, which must not report the same error
  // again.
  await Toast.show("saved", { duration: 0 });
  await tapLabel("返回");
  expect(await answer).toBeUndefined();
  await stands("first");
  expect(report).toHaveBeenCalledOnce();
});

test("an overlay or a keyboard that can't be drawn doesn't disturb the page", async () => {
  const report = watchReports();
  KivOverlay.show(<Broken />, "banner");
  // Overlays are kept outside the navigator and would otherwise show up in later tests.
  onTestFinished(() => void KivOverlay.hide("banner"));
  void KIVNavigator.navigateToPage(
    <KivTextInput autoFocus customKeyboardBuilder={{ build: fail, keyboardHeight: () => 200 }} />,
  );
  // A set, since only the origins and their order matter here, not how often each is reported.
  await expect
    .poll(() => [...new Set(report.mock.calls.map(([, origin]) => origin))])
    .toEqual(["from overlay", "from keyboard"]);
  await inputIsInUse();
  expect(screen.textContent).toContain("first");
});
