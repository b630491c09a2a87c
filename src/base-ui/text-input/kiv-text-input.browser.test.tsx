/*
 * Checks that the text in the field, the input's `value` and what the owner is told agree,
 * whichever way the text changes: custom keyboard, system typing, composition, formatters or new
 * props. The inputs are drawn next to the surfaces that show the custom keyboards and bars, and
 * these find their input through the focus. So a test focuses a field before it presses keys. Some
 * tests also follow the focus itself, between inputs, between keyboards and in a page that
 * scrolls.
 */
import { ScrollView, View } from "@host";
import { draw, labelled, pause } from "@testing/draw";
import { quiet } from "@testing/user";
import { expect, type Mock, test, vi } from "vitest";
import { cdp, userEvent } from "vitest/browser";
import { onHostEvent } from "../../../host/modules/events";
import { AlphabetKeyboardBuilder } from "../keyboards/alphabet-keyboard";
import { NumberKeyboardBuilder } from "../keyboards/number-keyboard";
import { BasePage } from "../pages/base-page";
import { SafeAreaView } from "../views/safe-area-view";
import { MinMaxLimitFormat, PrecisionLimitFormatter } from "./formatters";
import { KivTextInput, type KivTextInputProps } from "./kiv-text-input";
import { ToggleSystemKeyboardPanel } from "./panels";
import { TextInputSurfaces } from "./text-input-surfaces";

/**
 * The index keys keep the same inputs when this is called again with new props, so a second call
 * acts as the owner's next render and doesn't start anew.
 */
const page = (...inputs: KivTextInputProps[]) =>
  draw(
    <View style={{ flex: 1 }}>
      <SafeAreaView>
        {inputs.map((props, index) => (
          <KivTextInput key={index} {...props} />
        ))}
      </SafeAreaView>
      <TextInputSurfaces />
    </View>,
  );

const fields = () => document.querySelectorAll<HTMLInputElement>("input, textarea");
const field = () => fields()[0]!;
const texts = (onChangeText: Mock) => onChangeText.mock.calls.map(([text]) => text);
const isShown = (label: string) => !!document.querySelector(`[data-label="${label}"]`);

/**
 * Each character is the label of a key. The clicks are awaited in turn, because an edit starts
 * from the text that the one before has left.
 */
async function press(keys: string) {
  for (const key of keys) await userEvent.click(labelled(key));
}

const numbers = new NumberKeyboardBuilder();

test("the owner is told exactly the text that the number keyboard leaves in the input", async () => {
  const onChangeText = vi.fn();
  page({
    customKeyboardBuilder: numbers,
    formatter: [PrecisionLimitFormatter(2), MinMaxLimitFormat(0, 10)],
    onChangeText,
  });
  await userEvent.click(field());
  await press("1.345");
  const input = KivTextInput.focusInput!;
  expect([field().value, input.value]).toEqual(["1.34", "1.34"]);
  // The 5 would make a third decimal. The formatter gives back "1.34", which is already the value,
  // so there is no fifth call.
  expect(texts(onChangeText)).toEqual(["1", "1.", "1.3", "1.34"]);

  // With the caret at the start, the key must insert there and not append: "01.34" still fits both
  // formatters.
  await userEvent.keyboard("{Home}");
  await press("0");
  expect(field().value).toBe("01.34");
});

test("input, value and owner agree after formatters have changed the text", () => {
  const onChangeText = vi.fn();
  const cut = (_old: string, text: string) => text.slice(0, 5);
  const limit = (_old: string, text: string) => (Number(text) > 10 ? "10" : text);
  page({ formatter: [cut, limit], onChangeText });
  field().focus();
  const input = KivTextInput.focusInput!;
  // `cut` makes "12.34" of it, which goes through the list again; `limit` then makes "10", which
  // nothing changes any more. The owner hears only of this last text.
  input.setValue("12.345", { shouldChange: true });
  expect([field().value, input.value]).toEqual(["10", "10"]);
  expect(texts(onChangeText)).toEqual(["10"]);
});

test("the confirm key ends the editing, and the owner is told once", async () => {
  const [onEndEditing, onBlur] = [vi.fn(), vi.fn()];
  page({ customKeyboardBuilder: numbers, onEndEditing, onBlur });
  await userEvent.click(field());
  await press("7");
  await quiet();
  // The key blurs the input, and the blur reports both callbacks; a direct call from the key as
  // well would make two.
  await userEvent.click(labelled("确认"));
  expect(onEndEditing).toHaveBeenCalledExactlyOnceWith("7");
  expect(onBlur).toHaveBeenCalledOnce();
  expect([KivTextInput.focusInput, isShown("数字键盘")]).toEqual([undefined, false]);
});

test("the custom keyboard stays open when the focus goes from one input to the next, and types into the second", async () => {
  // wait until the keyboard of the last test has closed
  await pause(100);
  // Records whether the keyboard opens or closes on the way. A single `true` at the end shows that
  // it neither closed nor opened again between the inputs.
  const visibility: boolean[] = [];
  const subscription = onHostEvent("keyboardVisibleChanged", ({ visible }: any) => visibility.push(visible));
  page({ customKeyboardBuilder: numbers }, { customKeyboardBuilder: numbers });
  await userEvent.click(fields()[0]!);
  await press("1");
  await userEvent.click(fields()[1]!);
  // an input that is only drawn again doesn't get the keys
  page({ customKeyboardBuilder: numbers, placeholder: "0" }, { customKeyboardBuilder: numbers });
  // The first input has just got new props, but only a focused input announces itself after an
  // update, so the key still goes to the second.
  await press("2");
  await pause(100);
  expect([...fields()].map(({ value }) => value)).toEqual(["1", "2"]);
  expect(visibility).toEqual([true]);
  subscription.remove();
});

test("Chinese can be typed although a formatter would refuse the pinyin letters on the way", async () => {
  const onChangeText = vi.fn();
  page({ onChangeText, formatter: (old, text) => (text.length > 4 ? old : text.trim()) });
  await userEvent.click(field());
  // The composition is sent through the browser's debugging protocol, which can set unfinished
  // text as an input method does.
  const device = cdp() as any;
  for (const text of ["d", "da", "dang gui"])
    await device.send("Input.imeSetComposition", { text, selectionStart: text.length, selectionEnd: text.length });
  await device.send("Input.insertText", { text: "当归" });
  // The space gives "当归 ", which the formatter trims back to the current value, so the owner isn't
  // told a second time.
  await userEvent.keyboard(" ");
  expect(field().value).toBe("当归");
  expect(texts(onChangeText)).toEqual(["当归"]);
});

test("while the user edits, the owner's new text is ignored; afterwards it is shown", async () => {
  page({ value: "1" }, { defaultValue: "first" });
  await userEvent.fill(fields()[0]!, "2");
  page({ value: "3" }, { defaultValue: "first" });
  expect(fields()[0]!.value).toBe("2");
  // Filling the second field takes the focus from the first, which from then on may follow its
  // owner again.
  await userEvent.fill(fields()[1]!, "typed");
  // The owner's "3" is the same as at the last render, but an input with a `value` takes it at any
  // new props while it isn't edited.
  page({ value: "3", syncTextOnBlur: true }, { defaultValue: "first" });
  expect(fields()[0]!.value).toBe("3");

  // an owner that has only set `defaultValue` has no newer text, so what was typed stays
  KivTextInput.focusInput!.blur();
  page({ value: "3", syncTextOnBlur: true }, { defaultValue: "first" });
  expect(fields()[1]!.value).toBe("typed");
  // A `defaultValue` that differs from the one before counts as newer text and replaces what was
  // typed.
  page({ value: "3", syncTextOnBlur: true }, { defaultValue: "second" });
  expect(fields()[1]!.value).toBe("second");

  // The owner never hears a different number and doesn't render again, so the "3" must come back
  // from the blur alone, through `syncTextOnBlur`.
  await userEvent.fill(fields()[0]!, "3.00");
  KivTextInput.focusInput!.blur();
  expect(fields()[0]!.value).toBe("3");
});

test("the user can switch between the letter keyboard and the system's", async () => {
  page({
    customKeyboardBuilder: new AlphabetKeyboardBuilder(),
    customPanelBuilder: (input) => <ToggleSystemKeyboardPanel textInput={input} />,
  });
  await userEvent.click(field());
  await press("gc");
  await userEvent.click(labelled("系统键盘"));
  await pause(100);
  // The switch blurs the field, renders and focuses it again, so the focus must be back. An
  // `inputMode` of "none" would hold back the system's keyboard; here it is empty.
  expect([isShown("字母键盘"), field().inputMode, document.activeElement === field()]).toEqual([false, "", true]);
  await userEvent.click(labelled("简易键盘"));
  await pause(100);
  // The letter must continue "gc", which shows that text and caret have survived both switches.
  await press("d");
  expect(field().value).toBe("gcd");
});

test("the input in use is scrolled above its keyboard", async () => {
  // The 30 rows take 30 × 48 = 1440 units, more than the screen shows, so there is something to
  // scroll.
  class LongPage extends BasePage {
    override renderContent() {
      return (
        <ScrollView>
          {Array.from({ length: 30 }, (_, row) => (
            <View key={row} style={{ height: 48 }}>
              <KivTextInput customKeyboardBuilder={numbers} />
            </View>
          ))}
        </ScrollView>
      );
    }
  }
  draw(
    <View style={{ flex: 1 }}>
      <LongPage />
      <TextInputSurfaces />
    </View>,
  );
  // Row 15 starts 15 × 48 = 720 units down the list, low enough for a keyboard to cover it.
  await userEvent.click(fields()[15]!);
  await pause(200);
  // Compares the field with the keyboard's real top edge, and tries again until the scrolling has
  // ended.
  await vi.waitFor(() =>
    expect(fields()[15]!.getBoundingClientRect().bottom).toBeLessThan(labelled("数字键盘").getBoundingClientRect().top),
  );
});
