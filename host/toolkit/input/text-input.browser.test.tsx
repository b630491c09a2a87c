/*
 * Drives the text input in a browser with real clicks and keys and checks what the element shows
 * and which callbacks the client gets. Composition goes through the browser's debugging protocol,
 * because plain key presses don't open one. The tests about the soft keyboard listen to the host's
 * event and share one keyboard state for the whole page, so each starts by waiting until the
 * keyboard is hidden and ends by removing its subscription.
 */
import { draw, labelled, pause } from "@testing/draw";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { cdp, userEvent } from "vitest/browser";
import { onHostEvent } from "../../modules/events";
import type { TextInputHandle } from "../face";
import { View } from "../view";
import { KeyboardDock } from "./keyboard-dock";
import { keyboard } from "./keyboard-dock-state";
import { TextInput } from "./text-input";

const inputs = () => document.querySelectorAll<HTMLInputElement>("input, textarea");
const input = () => inputs()[0]!;

/** Types like a pinyin input method: the letters are in the input until the word is chosen. */
async function compose(letters: string, word: string) {
  const device = cdp() as any;
  // For "gancao" this sends "g", "ga", "gan" and so on, each replacing the one before. The field
  // stays silent meanwhile, since it reports no text while composing.
  for (let end = 1; end <= letters.length; end++) {
    const text = letters.slice(0, end);
    await device.send("Input.imeSetComposition", { text, selectionStart: end, selectionEnd: end });
  }
  await device.send("Input.insertText", { text: word });
}

test("when a field moves because it gets the focus, the tap doesn't reach the page behind it", async () => {
  const tapped = vi.fn();
  draw(
    <View onClick={tapped} style={{ height: 400 }}>
      <View accessibilityLabel="above" style={{ height: 100 }} />
      <TextInput style={{ height: 40 }} />
    </View>,
  );
  // Hiding the 100 px view moves the input up between press and release, so the release happens
  // where the page's view now is.
  input().addEventListener("focus", () => labelled("above").style.setProperty("display", "none"));
  await userEvent.click(input());
  expect([document.activeElement, tapped.mock.calls]).toEqual([input(), []]);
  // The middle of the 400 px view lies well below the input. This click proves that the handler
  // works and that the empty list above means something.
  await userEvent.click(input().parentElement!);
  expect(tapped).toHaveBeenCalledOnce();
});

test("Chinese can be typed although a formatter replaces the text at each change", async () => {
  const handle = createRef<TextInputHandle>();
  const changes: string[] = [];
  const changeText = (text: string) => {
    changes.push(text);
    // The formatter answers from inside the change callback. After "甘草5" it puts back "甘草", and
    // the second word is then composed behind that.
    handle.current!.setValue(text.replace(/[a-z\d]/g, ""));
    // The default text is the unformatted one on purpose: the input has the focus, so the field
    // must ignore it.
    draw(<TextInput ref={handle} onChangeText={changeText} defaultValue={text} />);
  };
  draw(<TextInput ref={handle} onChangeText={changeText} />);
  await userEvent.click(input());
  await compose("gancao", "甘草");
  await userEvent.keyboard("5");
  await compose("danggui", "当归");
  expect(input().value).toBe("甘草当归");
  expect(changes).toEqual(["甘草", "甘草5", "甘草当归"]);
});

test("a refused character leaves the caret where it was", async () => {
  const handle = createRef<TextInputHandle>();
  let accepted = "1234";
  const changeText = (text: string) => {
    if (/^\d*$/.test(text)) accepted = text;
    else handle.current!.setValue(accepted);
  };
  draw(<TextInput ref={handle} defaultValue="1234" onChangeText={changeText} />);
  await userEvent.click(input());
  // The caret starts as 12|34. The refused x gives "12x34" with the caret at 3; "34" behind it is
  // kept, so the caret returns to 4 - 2 = 2 and the 9 lands there. The same happens with y, and 8
  // follows the 9.
  await userEvent.keyboard("{End}{ArrowLeft}{ArrowLeft}x9y8");
  expect(input().value).toBe("129834");
});

test("the keys of a custom keyboard edit at the caret and raise change events", async () => {
  const handle = createRef<TextInputHandle>();
  const onChangeText = vi.fn();
  draw(<TextInput ref={handle} customKeyboard maxLength={4} defaultValue="12👍" onChangeText={onChangeText} />);
  await userEvent.click(input());
  await userEvent.keyboard("{End}");
  // The emoji takes two UTF-16 units, and both must go at once to leave "12".
  handle.current!.deleteCurrentChar();
  await userEvent.keyboard("{ArrowLeft}");
  handle.current!.insertText(".");
  // "1.2" leaves room for one of four characters, so only the 5 goes in. The field cuts the text
  // itself, because maxLength doesn't limit changes made by script.
  handle.current!.insertText("567");
  expect(onChangeText.mock.calls.flat()).toEqual(["12", "1.2", "1.52"]);
  expect(input().inputMode).toBe("none");
});

// In the first case the press itself brings the focus and may set the caret after the selection;
// in the second the text is already selected and the browser would drop that after the release.
// The field handles the two differently in onMouseUp.
test.each([
  ["brings the focus", () => {}],
  ["comes after the client has set the focus", (handle: TextInputHandle) => handle.focus()],
])("a click that %s leaves the text selected, and a second one sets the caret", async (_when, prepare) => {
  const handle = createRef<TextInputHandle>();
  draw(<TextInput ref={handle} selectTextOnFocus defaultValue="12.50" />);
  prepare(handle.current!);
  // at the text: the browser treats a click beside it in another way
  const click = () => userEvent.click(input(), { position: { x: 12, y: 10 } });
  await click();
  await userEvent.keyboard("8");
  expect(input().value).toBe("8");
  await click();
  await userEvent.keyboard("5");
  // Only the length is checked, because the caret may land on either side of the 8.
  expect(input().value).toHaveLength(2);
});

test("a new default text is shown while nobody types", async () => {
  draw(<TextInput defaultValue="1" />);
  await userEvent.fill(input(), "2.5");
  // This default is dropped, not kept for later: the effect runs only when the default changes, so
  // the blur alone would still leave "2.5".
  draw(<TextInput defaultValue="3" />);
  expect(input().value).toBe("2.5");
  input().blur();
  draw(<TextInput defaultValue="2.50" />);
  expect(input().value).toBe("2.50");
});

test("Enter submits a line, but not while an input method is composing", async () => {
  const [onSubmitEditing, onBlur] = [vi.fn(), vi.fn()];
  draw(<TextInput onSubmitEditing={onSubmitEditing} onBlur={onBlur} />);
  await userEvent.click(input());
  const enter = { key: "Enter", keyCode: 229, bubbles: true, isComposing: true };
  input().dispatchEvent(new KeyboardEvent("keydown", enter));
  expect(onSubmitEditing).not.toHaveBeenCalled();
  await userEvent.keyboard("3{Enter}");
  expect(onSubmitEditing).toHaveBeenCalledExactlyOnceWith("3");
  // Submitting blurs the element and then calls leave() as well; the focused flag lets only the
  // first of them report.
  expect(onBlur).toHaveBeenCalledOnce();
});

test("the content's height is reported when it grows and when it shrinks", async () => {
  const heights: number[] = [];
  draw(
    <TextInput
      multiline
      style={{ width: 100, height: 300, fontSize: 16, lineHeight: 20, padding: 5 }}
      onContentSizeChange={({ contentSize }) => heights.push(contentSize.height)}
    />,
  );
  await userEvent.fill(input(), "一\n二\n三");
  await userEvent.fill(input(), "一");
  // A line of 20 px with 5 px of padding above and below makes 30, three lines make 70. The first
  // 30 comes from the empty input. At 300 px the box holds every text, so its own scroll height
  // couldn't show the shrinking; the copy does.
  expect(heights).toEqual([30, 70, 30]);
});

const keyboardEvents = async () => {
  // the keyboard of the previous test closes a moment after its input was removed
  await vi.waitFor(() => expect(keyboard.state.visible).toBe(false));
  const events: unknown[] = [];
  const subscription = onHostEvent("keyboardVisibleChanged", (event) => events.push(event));
  return { events, stop: () => subscription.remove() };
};

test("the keyboard stays open while the focus moves to another input, and closes once at the end", async () => {
  const { events, stop } = await keyboardEvents();
  const calls: string[] = [];
  const note = (name: string) => ({
    onFocus: () => calls.push(`${name} focus`),
    onBlur: () => calls.push(`${name} blur`),
    onKeyboardWillShow: () => calls.push(`${name} keyboard`),
  });
  const page = (last: boolean) => (
    <>
      <TextInput {...note("first")} />
      {last && <TextInput {...note("second")} />}
      <KeyboardDock />
    </>
  );
  draw(page(true));
  await userEvent.click(inputs()[0]!);
  // Longer than the 50 ms that the keyboard state waits, so the first input has been announced
  // before the focus moves.
  await pause(100);
  await userEvent.click(inputs()[1]!);
  await pause(100);
  // Losing and gaining the focus restart the same timer, so the state is measured once, with the
  // second input as user. The height stays at the strip's 40 and no event is sent, yet the second
  // input still hears that the keyboard will show.
  await vi.waitFor(() => expect(events).toEqual([{ visible: true, keyboardHeight: 40 }]));
  // browsers report no blur for an input that React removes
  draw(page(false));
  await vi.waitFor(() =>
    expect(events).toEqual([
      { visible: true, keyboardHeight: 40 },
      { visible: false, keyboardHeight: 0 },
    ]),
  );
  expect(calls).toEqual([
    "first focus",
    "first keyboard",
    "first blur",
    "second focus",
    "second keyboard",
    "second blur",
  ]);
  stop();
});

test("nothing moves under a press that takes the focus away until it has become a click", async () => {
  const { events, stop } = await keyboardEvents();
  const eventsAtClick: number[] = [];
  draw(
    <>
      <TextInput />
      <View style={{ height: 44 }} accessibilityLabel="保存" onClick={() => eventsAtClick.push(events.length)} />
    </>,
  );
  await userEvent.click(input());
  await vi.waitFor(() => expect(events).toHaveLength(1));
  // by a clock of its own the press lasts 200 ms, however long the machine takes for it
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  // The focus leaves during the press, when the wait is 500 ms, so 200 ms don't close the
  // keyboard. With the usual 50 ms it would close here, before the click.
  addEventListener("focusout", () => vi.advanceTimersByTime(200), { once: true });
  await userEvent.click(labelled("保存"));
  vi.runAllTimers();
  vi.useRealTimers();
  // One event at the click, the opening; the closing follows when the remaining timers run.
  expect([eventsAtClick, events.length]).toEqual([[1], 2]);
  stop();
});

test("a custom keyboard and its panel count as keyboard height, and their keys leave the focus in the input", async () => {
  const { events, stop } = await keyboardEvents();
  const handle = createRef<TextInputHandle>();
  const page = (keyboard: boolean) => (
    <>
      <TextInput ref={handle} customKeyboard onFocus={() => draw(page(true))} onBlur={() => draw(page(false))} />
      <KeyboardDock>
        {keyboard && (
          <div style={{ height: 206 }} onClick={() => handle.current!.insertText("7")}>
            key
          </div>
        )}
      </KeyboardDock>
    </>
  );
  draw(page(false));
  await userEvent.click(input());
  // The panel's 206 px replace the strip. A measurement before the panel is drawn would give 0,
  // which counts as still hidden and sends nothing.
  await vi.waitFor(() => expect(events).toHaveLength(1));
  await userEvent.click(document.querySelector(".host-dock div div")!);
  await userEvent.click(document.querySelector(".host-dock div div")!);
  expect(input().value).toBe("77");
  // Without the dock's handling of mouse presses, the first key would have taken the focus and
  // removed the panel.
  expect(handle.current!.isFocused()).toBe(true);
  handle.current!.blur();
  await vi.waitFor(() =>
    expect(events).toEqual([
      { visible: true, keyboardHeight: 206 },
      { visible: false, keyboardHeight: 0 },
    ]),
  );
  stop();
});
