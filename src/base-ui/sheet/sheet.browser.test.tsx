/*
 * Opens sheets and panels in a browser, taps them as a user would, and checks what the opening
 * call's promise resolves to. A test keeps that promise, taps, and only then awaits it; awaiting
 * first would hang, because the answer comes from the tap. Taps go by text or by screen
 * coordinates, and positions are measured against a screen 844 units high. Where a test taps by
 * coordinates or measures, it mostly polls a text's position first, since a sheet needs time to
 * arrive.
 */
import { Text, View } from "@host";
import { draw } from "@testing/draw";
import { tap, tapAt } from "@testing/user";
import { beforeEach, describe, expect, test } from "vitest";
import { page } from "vitest/browser";
import { emitHostEvent } from "../../../host/modules/events";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { showBottomPanel } from "./bottom-panel";
import { showBottomSheet } from "./bottom-sheet";
import { OptionChooseBottomSheet, showOptionsBottomSheet, showOptionsRightSheet } from "./options-sheet";

// A new navigator is drawn before each test, because the sheets open on top of its page.
beforeEach(() => {
  draw(<KIVNavigator initialRoute={{ page: <Text>page</Text> }} />);
});

/**
 * The match must be exact: 国产 is an option, but it is also part of the title 选择进口/国产.
 */
const boxOf = (text: string) => page.getByText(text, { exact: true }).element().getBoundingClientRect();
/** waits until the sheet has reached its final position */
const stands = (text: string, bottom: number) => expect.poll(() => boxOf(text).bottom).toBeLessThan(bottom);

describe("an option sheet", () => {
  test.each([
    ["the one chosen before", "盒", [2]],
    ["another one", "片", [0]],
    ["a free one", "其他", [3]],
  ])("answers with %s at the first tap", async (_what, option, answer) => {
    // Index 2 is marked from the start, yet tapping 盒 must answer [2] rather than unmark it, since
    // without a confirm button one tap decides.
    const chosen = showOptionsBottomSheet({
      title: "选择单位",
      options: ["片", "粒", "盒", "其他"],
      initialSelectIndexes: new Set([2]),
    });
    await tap(option);
    expect(await chosen).toEqual(answer);
  });

  test("answers undefined when it is closed, and an empty list when nothing is marked", async () => {
    const options = ["进口", "国产"];
    const closed = showOptionsBottomSheet({ title: "选择进口/国产", options });
    // The tap at a fixed point must hit the area outside the sheet, so the sheet has to stand
    // before it.
    await stands("国产", 844);
    await tapAt(200, 200);
    expect(await closed).toBeUndefined();

    // No option has the index -1, so nothing is marked; confirming then gives an empty list, which
    // differs from the undefined of a closed sheet.
    const unmarked = showOptionsBottomSheet({
      title: "选择产地",
      options,
      initialSelectIndexes: new Set([-1]),
      showConfirmBtn: true,
    });
    await tap("确定");
    expect(await unmarked).toEqual([]);
  });

  test("collects several in the order of choosing; headings can't be tapped", async () => {
    const heading = <Text key={OptionChooseBottomSheet.onlyShowItem}>本店</Text>;
    const chosen = showBottomSheet(
      <OptionChooseBottomSheet rawOptions={[heading, "西药房", "中药房", "器械房"]} multiSelect showConfirmBtn />,
    );
    // Follow the marks: 3, then 3 and 1, no change at the heading, then 3, 1 and 2, and the second
    // tap on 器械房 takes 3 away. That leaves [1, 2], where the heading still counts as index 0.
    for (const option of ["器械房", "西药房", "本店", "中药房", "器械房"]) await tap(option);
    await tap("确定");
    expect(await chosen).toEqual([1, 2]);
  });

  test("scrolls when it is longer than the screen, and its button stays visible above the keyboard", async () => {
    const options = Array.from({ length: 60 }, (_, index) => `第${index}项`);
    const chosen = showOptionsBottomSheet({ title: "选择职业", options, showConfirmBtn: true });
    await stands("确定", 844);
    expect(boxOf("选择职业").top).toBeGreaterThan(120);

    emitHostEvent("keyboardVisibleChanged", { visible: true, keyboardHeight: 300 });
    // A keyboard of 300 leaves 844 - 300 = 544 units, and the button must end above that line
    // while the title stays below 120.
    await stands("确定", 544);
    expect(boxOf("选择职业").top).toBeGreaterThan(120);
    emitHostEvent("keyboardVisibleChanged", { visible: false, keyboardHeight: 0 });

    await tap("第59项");
    await tap("确定");
    expect(await chosen).toEqual([59]);
  });
});

test("at the right edge answers the tapped row, and ignores taps below the rows", async () => {
  const chosen = showOptionsRightSheet({ options: ["A", "B"], initialSelectIndexes: new Set([1]) });
  await tap("A");
  expect(await chosen).toEqual([0]);

  const left = showOptionsRightSheet({ options: ["C", "D"] });
  await stands("D", 844);
  // The point lies lower than both rows, so the result must be undefined and no index.
  await tapAt(320, 400);
  expect(await left).toBeUndefined();
});

describe("a panel", () => {
  // The text sits at the lower end of a view that fills the panel, so its bottom edge tells where
  // the panel ends.
  const editor = (
    <View style={{ flex: 1, justifyContent: "flex-end" }}>
      <Text>保存</Text>
    </View>
  );

  test("fills the screen below its strip, and a tap on the strip cancels it", async () => {
    const edited = showBottomPanel<string>(editor, { topMaskHeight: 160, onCancel: () => "cancelled" });
    await expect.poll(() => Math.round(boxOf("保存").bottom)).toBe(844);
    // With a strip of 160, a tap at 170 falls inside the panel and one at 150 on the strip; the
    // result of `onCancel` becomes the answer.
    await tapAt(200, 170);
    await tapAt(200, 150);
    expect(await edited).toBe("cancelled");
  });

  test("stays high enough to work in when the keyboard is high", async () => {
    const edited = showBottomPanel(editor, { topMaskHeight: 313 });
    emitHostEvent("keyboardVisibleChanged", { visible: true, keyboardHeight: 428 });
    // Below the strip there are 844 - 313 = 531 units, and the keyboard takes 428 of them. The
    // remaining 103 would be too few, so the panel must reach up over its strip to exceed 240.
    await expect.poll(() => Math.round(boxOf("保存").bottom)).toBe(844 - 428);
    const panel = page.getByText("保存").element().parentElement!;
    expect(panel.clientHeight).toBeGreaterThan(240);
    emitHostEvent("keyboardVisibleChanged", { visible: false, keyboardHeight: 0 });
    KIVNavigator.pop("saved");
    expect(await edited).toBe("saved");
  });
});
