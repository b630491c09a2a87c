/*
 * Runs the dialogs inside a real navigator in the browser and checks what their promises answer
 * and which routes stay open. Each test follows the same path: it opens a dialog without awaiting
 * it, acts as the user would, and then awaits the answer. Awaiting earlier would block, since the
 * promise settles only when the dialog closes.
 */
import { Text } from "@host";
import { draw, labelled, pause } from "@testing/draw";
import { goBack, goBackTwiceAtOnce, tap } from "@testing/user";
import { beforeEach, describe, expect, test } from "vitest";
import { page } from "vitest/browser";
import { emitHostEvent } from "../../../host/modules/events";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { showBottomSheet } from "../sheet/bottom-sheet";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "./confirm-dialog";
import { DialogBuilder } from "./dialog-builder";
import { DialogButtonBuilder } from "./dialog-buttons";
import { ShowInputDialog } from "./input-dialog";

let screen: HTMLElement;

// Every test starts from a navigator with the single route "first".
beforeEach(() => {
  screen = draw(<KIVNavigator initialRoute={{ page: <Text>first page</Text>, routeName: "first" }} />);
});

/**
 * The navigator lists the newest route first; reversed, the list reads in the order of opening.
 */
const openRoutes = () =>
  KIVNavigator.getAllRoutes()
    .map((route) => route.routeName)
    .reverse();

describe("a question", () => {
  test.each([
    ["确认", DialogIndex.positive],
    ["取消", DialogIndex.negative],
  ])("answers %s", async (button, answer) => {
    // The empty content means that the dialog has a title and no body.
    const asked = showQueryDialog("确认删除图片？", "");
    await tap(button);
    expect(await asked).toBe(answer);
  });

  test("has one button when the text of the other one is empty", async () => {
    const told = showQueryDialog("诊断中包含传染病", "请及时上报", "确定", "");
    // Counts the labelled elements, leaving out the dialog's own box, which has a label too. An
    // empty `negative` must not leave a blank button behind. It polls because the dialog needn't
    // be on the page yet.
    await expect.poll(() => screen.querySelectorAll("[data-label]:not([data-label=kiv-dialog])").length).toBe(1);
    await tap("确定");
    expect(await told).toBe(DialogIndex.positive);
  });
});

test("going back closes first the dialog and then its page, never both at once", async () => {
  const second = KIVNavigator.navigateToPage(<Text>second page</Text>, { routeName: "second" });
  const asked = showQueryDialog("提示", "确定离开？");
  await expect.poll(() => screen.textContent).toContain("确定离开？");

  // The second of the two must be dropped while the dialog is closing, not handed to the page
  // below. Hence "second" is still open afterwards, and a separate step back closes it.
  await goBackTwiceAtOnce();
  expect(await asked).toBeUndefined();
  expect(openRoutes()).toEqual(["first", "second"]);

  await goBack();
  expect(await second).toBeUndefined();
  expect(openRoutes()).toEqual(["first"]);
});

describe("buttons of the caller", () => {
  test("leave the dialog open until the caller closes it, which closes nothing else", async () => {
    const taps: DialogIndex[] = [];
    const dialog = Object.assign(new DialogBuilder(), {
      title: "议价",
      positive: "确定",
      onClick: (index: DialogIndex) => {
        taps.push(index);
        // The first tap is just recorded, which shows that the dialog stays open. The second one
        // closes it, with a number in place of a `DialogIndex`.
        if (taps.length === 2) KIVNavigator.pop(12.5);
      },
    });
    const price = dialog.show<number>();
    await tap("确定");
    // Gives the dialog time to disappear, so that finding it afterwards means something.
    await pause(200);
    expect(screen.textContent).toContain("议价");
    await tap("确定");
    expect(await price).toBe(12.5);
    expect(taps).toEqual([DialogIndex.positive, DialogIndex.positive]);
    // The caller's `pop` took away the dialog and left the page.
    expect(openRoutes()).toEqual(["first"]);
  });

  test("answer their id, and do nothing when they are disabled", async () => {
    // The second button has neither `id` nor `onClick` and is therefore disabled. Had its tap
    // closed the dialog, the answer could not be that of the first button.
    const button = new DialogButtonBuilder()
      .appendButton({ text: "取消", id: DialogIndex.negative })
      .appendButton({ text: "确定" });
    const asked = Object.assign(new DialogBuilder(), { title: "重新发药", button }).show();
    await tap("确定");
    await tap("取消");
    expect(await asked).toBe(DialogIndex.negative);
  });
});

// A hundred lines are more than the screen can hold. The last one must be in the page, but reached
// by scrolling.
test("a long text scrolls between its title and its button", async () => {
  const lines = Array.from({ length: 100 }, (_, line) => `第${line}行`).join("\n");
  const told = showConfirmDialog("提交失败", <Text>{lines}</Text>);
  await expect.poll(() => screen.textContent).toContain("第99行");
  const box = (label: string) => labelled(label).getBoundingClientRect();
  expect(box("确认").bottom).toBeLessThan(844);
  const scroll = screen.querySelector(".host-scroll-y")!;
  // More content than visible height: the text is really cut off and scrolls.
  expect(scroll.scrollHeight).toBeGreaterThan(scroll.clientHeight);
  // The scrolling part must end above the button and not run on beneath it.
  expect(scroll.getBoundingClientRect().bottom).toBeLessThanOrEqual(box("确认").top);
  await tap("确认");
  await told;
});

test("the keyboard for a dialog's input moves the dialog, but not the sheet below", async () => {
  // Not awaited, because the sheet stays open to the end of the test.
  void showBottomSheet(<Text>sheet</Text>);
  const told = showConfirmDialog("dialog");
  const bottomOf = (text: string) => page.getByText(text, { exact: true }).element().getBoundingClientRect().bottom;
  await expect.poll(() => bottomOf("sheet")).toBe(844);
  // Measured before the keyboard appears, as the place to compare with.
  const before = bottomOf("dialog");
  emitHostEvent("keyboardVisibleChanged", { visible: true, keyboardHeight: 300 });
  // The dialog is centred in the space that is left, so a keyboard of 300 lifts it by half of
  // that, 150. The precision 0 allows a difference of less than half a pixel.
  await expect.poll(() => before - bottomOf("dialog")).toBeCloseTo(150, 0);
  expect(bottomOf("sheet")).toBe(844);
  // Puts the keyboard away again before the dialog is answered.
  emitHostEvent("keyboardVisibleChanged", { visible: false, keyboardHeight: 0 });
  await tap("确认");
  await told;
});

test("the input dialog answers with the text, or with undefined when it is cancelled", async () => {
  const named = ShowInputDialog.show({ title: "保存为随访结果模板", placeholder: "输入模板名称" });
  await page.getByPlaceholder("输入模板名称").fill("高血压随访");
  await tap("确定");
  expect(await named).toBe("高血压随访");

  // A given `value` fills the input, so confirming without typing returns it unchanged.
  const kept = ShowInputDialog.show({ title: "改名", value: "高血压随访" });
  await tap("确定");
  expect(await kept).toBe("高血压随访");

  // Text typed before cancelling must not come back as the answer.
  const refused = ShowInputDialog.show({ title: "改名", placeholder: "输入新名称" });
  await page.getByPlaceholder("输入新名称").fill("高血压");
  await tap("取消");
  expect(await refused).toBeUndefined();
});
