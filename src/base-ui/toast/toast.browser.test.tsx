/*
 * Drives toasts, loading dialogs, loads that precede a page, and tips through a navigator drawn in
 * the browser. The tests check two results: what each promise answers, and how many routes are
 * left. Since every test starts from a single first page, a count of 1 means nothing remains above
 * it. Completers hold a reply back until the user's action is done, so the order of events doesn't
 * depend on timing.
 */
import { Text, WillPopListener } from "@host";
import { draw, pause } from "@testing/draw";
import { goBack, tap, tapAt } from "@testing/user";
import { beforeEach, describe, expect, test, vi } from "vitest";
import { Completer } from "@/common-base-module/async";
import { Sizes } from "@/theme/sizes";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { KivTextInput } from "../text-input/kiv-text-input";
import { loadToOpen, openLate } from "./load-to-open";
import { LoadingDialog } from "./loading-dialog";
import { OneRequest } from "./one-request";
import { OverlayTips, placeTip } from "./overlay-tips";
import { Toast } from "./toast";

let screen: HTMLElement;

beforeEach(() => {
  screen = draw(<KIVNavigator initialRoute={{ page: <Text>first page</Text> }} />);
});

/**
 * Polls, because the text appears some time after the call that causes it. The result must be
 * awaited, or the test runs on before the text is there.
 */
const shows = (text: string) => expect.poll(() => screen.textContent).toContain(text);
/**
 * The promise answers only when the page closes, with the value given to `pop`. Tests that don't
 * need the answer drop it with `void`, as awaiting it would block them.
 */
const openPage = (text: string) => KIVNavigator.navigateToPage(<Text>{text}</Text>);

describe("a toast", () => {
  test("closes nothing else when its time is over", async () => {
    const toast = Toast.show("已复制", { duration: 300 });
    // Opened after the toast, so this page lies above it when the 300 ms are over. The toast has
    // to take out its own route and not the topmost one.
    const second = openPage("second page");
    expect(await toast).toBe(true);
    expect(KIVNavigator.getAllRoutes()).toHaveLength(2);
    // Still reaches the second page, which shows that the end of the toast neither closed it nor
    // used up its answer.
    KIVNavigator.pop("answer");
    expect(await second).toBe("answer");
  });

  test("stays when the page below it closes with an answer", async () => {
    const second = openPage("second page");
    // A minute is far longer than the test, so the toast can't end by itself and blur the result.
    void Toast.show("保存成功", { duration: 60_000 });
    await shows("保存成功");
    // The toast is the newest route here, yet `pop` has to pass over it and give the answer to the
    // page below.
    KIVNavigator.pop("saved");
    expect(await second).toBe("saved");
    expect(screen.textContent).toContain("保存成功");
  });

  test("is closed by the back button and then answers undefined, unless the page handles the press", async () => {
    void openPage("second page");
    const toast = Toast.show("请选择医生", { duration: 60_000 });
    await shows("请选择医生");
    // Unlike `pop`, the back button takes the toast first. The second page stays, hence two routes
    // below.
    await goBack();
    expect(await toast).toBeUndefined();
    expect(KIVNavigator.getAllRoutes()).toHaveLength(2);

    let presses = 0;
    void KIVNavigator.navigateToPage(<WillPopListener onWillPop={() => presses++} />);
    // Has to outlast the back press, but end soon enough to be awaited. The answer true shows that
    // it ran its full time and wasn't closed by the press.
    const kept = Toast.show("再按一次退出应用", { duration: 900 });
    await shows("再按一次退出应用");
    await goBack();
    expect(presses).toBe(1);
    expect(await kept).toBe(true);
  });
});

test.each([true, undefined])("a toast closes the keyboard at its end only if told to (%s)", async (autoBlurText) => {
  void KIVNavigator.navigateToPage(<KivTextInput autoFocus />);
  // Focus on an input element stands for an open keyboard.
  const isInUse = () => document.activeElement instanceof HTMLInputElement;
  await expect.poll(isInUse).toBe(true);
  await Toast.show("请输入手机号", { duration: 100, autoBlurText });
  // With true the focus is gone; with undefined `!autoBlurText` is true, so the input must still
  // have it.
  expect(isInUse()).toBe(!autoBlurText);
});

describe("a loading dialog", () => {
  test("doesn't show for a quick step", async () => {
    const dialog = new LoadingDialog("正在加载...");
    dialog.show(100);
    await dialog.hide();
    // Waits beyond the 100 ms delay, so a timer that `hide` had left running would have opened the
    // dialog by now.
    await pause(150);
    await vi.waitFor(() => expect(KIVNavigator.getAllRoutes()).toHaveLength(1));
  });

  test.each(["success", "fail"] as const)("shows %s even before the delay is over, and then closes", async (result) => {
    const dialog = new LoadingDialog("正在保存");
    const states: boolean[] = [];
    dialog.dialogShowState.subscribe((state) => states.push(state));
    // The delay is this long so that the text can appear in time only if the result itself brings
    // up the dialog.
    dialog.show(5000);
    const told = dialog[result]("结果", 200);
    await shows("结果");
    await told;
    expect(KIVNavigator.getAllRoutes()).toHaveLength(1);
    // One true and one false: showing the result must not report the dialog as shown a second
    // time.
    expect(states).toEqual([true, false]);
  });

  test("ends at once when the user closes it, and closes no page", async () => {
    void openPage("second page");
    const dialog = new LoadingDialog("正在保存");
    dialog.show();
    await shows("正在保存");
    await goBack();
    // The dialog is already gone, so both calls have to finish without a message and without
    // popping the page that is now on top.
    await dialog.fail("保存失败");
    await dialog.hide();
    expect(KIVNavigator.getAllRoutes()).toHaveLength(2);
  });

  test("closes only itself when another page has been opened over it", async () => {
    const dialog = new LoadingDialog("正在加载...");
    dialog.show();
    void openPage("second page");
    await shows("second page");
    // The dialog lies between two pages now. Popping the topmost route would close the second page
    // instead.
    await dialog.hide();
    expect(screen.textContent).toContain("second page");
    expect(KIVNavigator.getAllRoutes()).toHaveLength(2);
  });
});

describe("what a page needs before it opens", () => {
  // Each row gives what the user does while the reply is pending, and what the load then answers.
  // The value counts only if he is still on the page that asked for it; otherwise the answer is
  // undefined, even though the request succeeded.
  test.each([
    ["he waits for it", async () => {}, "loaded"],
    ["he leaves the page before the loading dialog shows", () => KIVNavigator.popWithFinishCallback(), undefined],
    [
      "he goes back twice, from the loading dialog and the page",
      async () => {
        // The dialog has to be visible first, so that the first press closes it and the second one
        // closes the page.
        await shows("正在加载");
        await goBack();
        await goBack();
      },
      undefined,
    ],
    [
      "he opens another page",
      async () => {
        void openPage("third page");
        await shows("third page");
      },
      undefined,
    ],
  ])("if %s, it is used or not", async (_, act, expected) => {
    void openPage("second page");
    await shows("second page");
    const reply = new Completer<string>();
    // Not awaited here, since the reply comes only after the user has acted.
    const loading = new OneRequest().load("正在加载", () => reply.promise);
    await act();
    reply.resolve("loaded");
    expect(await loading).toBe(expected);
  });

  test("isn't missed by a user who has left: he isn't told that it failed", async () => {
    void openPage("second page");
    await shows("second page");
    const reply = new Completer<string>();
    const loading = loadToOpen(() => reply.promise);
    await KIVNavigator.popWithFinishCallback();
    // The page is gone by now, so the rejection must end as undefined and not reach the caller as
    // an error.
    reply.reject(new Error("offline"));
    expect(await loading).toBeUndefined();
    expect(KIVNavigator.getAllRoutes()).toHaveLength(1);
  });

  test("is one for two taps on what opens a page, and opens nothing above what the user has gone on to", async () => {
    // Starts two loads for the same page before the code arrives. The promises come back inside an
    // array, so awaiting `open` doesn't wait for them; in the first round they could otherwise
    // hold up the test until the editor closes.
    const open = async (act: () => Promise<unknown>) => {
      const code = new Completer<string>();
      const taps = [1, 2].map(() => openLate(() => code.promise, openPage));
      await act();
      code.resolve("the editor");
      return taps;
    };
    await open(() => pause(50));
    await shows("the editor");
    // The first page and one editor. A second load for the second tap would have made it three.
    expect(KIVNavigator.getAllRoutes()).toHaveLength(2);
    const taps = await open(async () => {
      void openPage("a message");
      await shows("a message");
    });
    expect(await Promise.all(taps)).toEqual([undefined, undefined]);
    // First page, editor and message: the late code opened nothing on top of the message.
    expect(KIVNavigator.getAllRoutes()).toHaveLength(3);
  });

  test("isn't lost when the dialog with the button is still closing", async () => {
    const sheet = KIVNavigator.showBottomSheet(<Text>a sheet</Text>);
    await shows("a sheet");
    // Only starts the closing, so the load below begins while the sheet is on its way out. That
    // change of the top route must not be taken for the user leaving.
    KIVNavigator.pop();
    expect(await new OneRequest().load("正在加载", () => sheet.then(() => "loaded"))).toBe("loaded");
  });
});

describe("a tip", () => {
  const anchor = { x: 100, y: 200, width: 20, height: 20 };

  test("answers whether it was tapped", async () => {
    const tapped = OverlayTips.show("复制", anchor);
    await tap("复制");
    expect(await tapped).toBe(true);

    const left = OverlayTips.show("复制", anchor);
    await shows("复制");
    // Far outside the anchor, which covers 100 to 120 across and 200 to 220 down.
    await tapAt(300, 700);
    expect(await left).toBe(false);
  });

  test("closes once", async () => {
    void openPage("second page");
    let tip: OverlayTips | null = null;
    const closed = OverlayTips.show("库存不足", anchor, {}, (instance) => {
      // Keeps the first instance if the callback runs more than once.
      tip ??= instance;
    });
    await shows("库存不足");
    // Both calls come before either has finished. The first one decides the answer, false, and the
    // second must not pop the page below.
    await Promise.all([tip!.hide(), tip!.hide(true)]);
    expect(await closed).toBe(false);
    expect(KIVNavigator.getAllRoutes()).toHaveLength(2);
  });

  // The tip is centred on its anchor: 150 + 20 / 2 = 160, less half of 100 gives left 110, with
  // the arrow 160 - 110 = 50 into the tip. Near an edge of the 375 wide window the tip keeps a
  // margin of dp16, and the arrow stays at least 20 from either end of the tip: 20 on the left,
  // 200 - 20 = 180 on the right.
  test.each([
    ["over the middle of its anchor", { x: 150, width: 20 }, 100, { left: 110, arrow: 50 }],
    ["narrower than its anchor", { x: 100, width: 200 }, 60, { left: 170, arrow: 30 }],
    ["at the left edge", { x: 10, width: 20 }, 200, { left: Sizes.dp16, arrow: 20 }],
    ["at the right edge", { x: 340, width: 20 }, 200, { left: 175 - Sizes.dp16, arrow: 180 }],
  ])("stands %s", (_where, where, width, place) => {
    expect(placeTip(where, width, 375)).toEqual(place);
  });
});
