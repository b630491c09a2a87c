/*
 * Checks the two ways to enter the usage of a medicine: sheets that answer a promise, and
 * keyboards of phrases that fill a text field. The sheets are opened by static calls, so their
 * group first draws a KIVNavigator with an empty page for them to appear on. The keyboards need a
 * focused input instead, so their group draws one Field per keyboard together with
 * TextInputSurfaces.
 */
import { View } from "@host";
import { draw, labelled } from "@testing/draw";
import { quiet, tap, tapAt } from "@testing/user";
import { useState } from "react";
import { beforeEach, describe, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { type KeyboardBuilder, KivTextInput } from "../../text-input/kiv-text-input";
import { TextInputSurfaces } from "../../text-input/text-input-surfaces";
import { MedicineUsagePicker } from "./medicine-usage-picker";
import {
  ChineseMedicineUsageDaysKeyboard,
  MultiplePharmacyTypeKeyboard,
  WesternMedicineFreqKeyboard,
  WesternMedicineRemarkKeyboard,
  WesternMedicineUsageKeyboard,
} from "./usage-keyboards";

/**
 * Holds the text in its own state and asks for a keyboard on each render, so the keyboard is built
 * with the current value. Without onChangeText feeding the state, a tapped phrase wouldn't stay in
 * the field.
 */
function Field({ keyboard, onEnd }: { keyboard(value: string): KeyboardBuilder; onEnd?(text: string): void }) {
  const [value, setValue] = useState("");
  return (
    <KivTextInput
      style={{ width: 200 }}
      value={value}
      customKeyboardBuilder={keyboard(value)}
      onChangeText={setValue}
      onEndEditing={onEnd}
    />
  );
}

describe("a sheet of usages", () => {
  beforeEach(() => {
    draw(<KIVNavigator initialRoute={{ page: <View style={{ flex: 1 }} /> }} />);
  });

  test("answers with the record of the tapped phrase, or with undefined when it was left", async () => {
    // The promise is kept and awaited only after the tap; awaiting it here would block the test,
    // since nothing would have been chosen yet.
    const usage = MedicineUsagePicker.chooseWesternMedicineUsage({ name: "口服" });
    await tap("静脉滴注");
    expect(await usage).toEqual({ type: 1, name: "静脉滴注" });

    const freq = MedicineUsagePicker.chooseWesternMedicineFreq();
    await tap("每天3次");
    expect(await freq).toMatchObject({ en: "tid", time: 3 });

    const left = MedicineUsagePicker.chooseChineseSpecialRequirement();
    await quiet();
    // Taps near the top, above the sheet, once it has come to rest. That counts as leaving.
    await tapAt(200, 100);
    expect(await left).toBeUndefined();
  });

  test("lets the doctor type a phrase that it doesn't have, and change it later", async () => {
    const usage = MedicineUsagePicker.chooseChineseMedicineUsage({ name: "温水送" });
    await tap("其他");
    // The initial name isn't lost when the user goes on to type: it is the starting text of the
    // dialog.
    await expect.element(page.getByRole("textbox")).toHaveValue("温水送");
    await page.getByRole("textbox").fill("温水送服");
    await tap("确定");
    expect(await usage).toEqual({ name: "温水送服" });
  });
});

describe("a keyboard of phrases", () => {
  // Queries the document at each call, so it finds the inputs of the page that is drawn at that
  // moment.
  const fields = () => document.querySelectorAll("input");

  // Takes the props of any number of fields and draws them below each other, with the surfaces
  // that show their keyboards.
  const sheet = (...keyboards: Parameters<typeof Field>[0][]) =>
    draw(
      <View style={{ flex: 1 }}>
        {keyboards.map((props, index) => (
          <Field key={index} {...props} />
        ))}
        <TextInputSurfaces />
      </View>,
    );

  test("fills its field with one tap and ends the editing", async () => {
    const onEnd = vi.fn();
    sheet(
      { keyboard: (value) => new WesternMedicineUsageKeyboard(value), onEnd },
      { keyboard: (value) => new WesternMedicineFreqKeyboard(value), onEnd },
    );
    await userEvent.click(fields()[0]!);
    await tap("舌下含服");
    await userEvent.click(fields()[1]!);
    await tap("每天3次");
    expect([...fields()].map(({ value }) => value)).toEqual(["舌下含服", "每天3次"]);
    // Both fields share one mock, so this also proves the order and that each tap ended the
    // editing exactly once.
    expect(onEnd.mock.calls).toEqual([["舌下含服"], ["每天3次"]]);
    expect(KivTextInput.focusInput).toBeUndefined();
  });

  test("ignores the keys of a real keyboard, which would make up a value", async () => {
    const onEnd = vi.fn();
    sheet({ keyboard: (value) => new WesternMedicineFreqKeyboard(value), onEnd });
    const [field] = fields();
    await userEvent.click(field!);
    await tap("每天3次");
    await userEvent.click(field!);
    await userEvent.keyboard("9{Backspace}{Backspace}x{Enter}");
    // Neither the digit, the letter nor the deletions got into the field. The second call belongs
    // to the second editing, which ends with the phrase unchanged.
    expect([field!.value, onEnd.mock.calls]).toEqual(["每天3次", [["每天3次"], ["每天3次"]]]);
  });

  test("lets the user type a phrase of his own, for this editing only", async () => {
    const onEnd = vi.fn();
    sheet({ keyboard: (value) => new WesternMedicineRemarkKeyboard(value), onEnd });
    const [field] = fields();
    await userEvent.click(field!);
    await tap("多饮水");
    await userEvent.click(field!);
    await tap("其他");
    // An empty inputMode lets the system's own keyboard appear. The field must also keep the
    // focus, or the keys typed next would go elsewhere.
    await expect.poll(() => [field!.inputMode, document.activeElement]).toEqual(["", field]);
    await userEvent.keyboard("1234567890123");
    // Of the 13 typed digits the first 10 stay, and 多饮水 is gone: the typing replaced the old
    // phrase instead of adding to it.
    expect(field!.value).toBe("1234567890");
    // switching the keyboard didn't count as the end of the editing
    expect(onEnd.mock.calls).toEqual([["多饮水"]]);

    KivTextInput.focusInput!.blur();
    expect(onEnd).toHaveBeenLastCalledWith("1234567890");
    await userEvent.click(field!);
    // After the blur, a new editing starts with the phrases again and not with the system
    // keyboard.
    expect(labelled("备注").textContent).toContain("饭前服用");
  });

  test.each([
    ["自备", new WesternMedicineRemarkKeyboard("", true), ["其他", "【自备】"], []],
    ["no 自备", new WesternMedicineRemarkKeyboard(), ["其他"], ["【自备】"]],
    ["an outside pharmacy's days", new ChineseMedicineUsageDaysKeyboard("", true), ["约服7天"], ["其他"]],
    ["the pharmacies", new MultiplePharmacyTypeKeyboard("", ["西药房"]), ["药品来源", "西药房"], ["其他"]],
  ])("offers %s", async (_what, keyboard, offered, missing) => {
    // These cases test what a keyboard shows, so the same instance is returned whatever the value
    // is.
    const screen = sheet({ keyboard: () => keyboard });
    await userEvent.click(fields()[0]!);
    for (const text of offered) expect(screen.textContent).toContain(text);
    for (const text of missing) expect(screen.textContent).not.toContain(text);
  });
});
