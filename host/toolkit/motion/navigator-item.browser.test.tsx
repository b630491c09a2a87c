/*
 * Exercises routes with real keys, taps and browser history, to see who gets an input when routes
 * lie on top of each other. A test draws a page again with other props to cover it, uncover it or
 * begin its closing, and then reads the call counts or input values. The counts add up over a
 * test, so later expectations include the earlier calls. The order of draws and pauses matters,
 * because back presses shortly after one another are merged.
 */
import { draw, labelled, pause } from "@testing/draw";
import { createRef } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { TextInputHandle } from "../face";
import { NavigatorItem, TextInput, View, WillPopListener } from "../index";

/** Waits long enough that the next press counts: faster ones count as one. */
const quiet = () => pause(320);
// Otherwise a press at the end of one test could swallow the first press of the next.
beforeEach(quiet);

function browserBack(): Promise<unknown> {
  // The call to go back returns before the navigation has happened, so the event tells when it
  // has.
  const left = new Promise((resolve) => addEventListener("popstate", resolve, { once: true }));
  history.back();
  return left;
}

test("the back button reaches the innermost listener of the top route, or else the route itself", async () => {
  const calls: string[] = [];
  const answer = (name: string) => () => calls.push(name);
  const page = (props: { covered: boolean; editing: boolean }) => (
    <>
      <NavigatorItem active={!props.covered} transition="none" onBack={answer("page")}>
        <View>
          <View>{props.editing && <WillPopListener onWillPop={answer("editor")} />}</View>
          <WillPopListener />
        </View>
        <WillPopListener onWillPop={answer("page listener")} />
      </NavigatorItem>
      {props.covered && (
        <NavigatorItem active transition="none" onBack={answer("dialog")}>
          <View />
        </NavigatorItem>
      )}
    </>
  );
  draw(page({ covered: false, editing: true }));
  await userEvent.keyboard("{Escape}");
  await quiet();
  // The editor's listener is gone and the one beside it has no handler, so the press goes on to
  // the page's listener.
  draw(page({ covered: false, editing: false }));
  await browserBack();
  await quiet();
  // The editor's listener is mounted again, but its route is no longer active, so the dialog
  // answers.
  draw(page({ covered: true, editing: true }));
  await browserBack();
  await quiet();
  // A second press must arrive as well, so the first one may not use up the way back.
  await browserBack();
  expect(calls).toEqual(["editor", "page listener", "dialog", "dialog"]);
});

test("fast back presses count as one, except for a listener that wants all of them", async () => {
  const onWillPop = vi.fn();
  const onBack = vi.fn();
  const page = (listener: React.ReactNode) => (
    <NavigatorItem active transition="none" onBack={onBack}>
      {listener}
    </NavigatorItem>
  );
  // all at once, because on a busy machine there would be pauses between real keys
  const press = () => {
    for (let count = 0; count < 3; count++) window.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" }));
  };
  draw(page(null));
  press();
  expect(onBack).toHaveBeenCalledOnce();
  await quiet();
  draw(page(<WillPopListener onWillPop={onWillPop} />));
  press();
  expect(onWillPop).toHaveBeenCalledOnce();
  // There is no pause before these presses: this listener must get them even right after one that
  // counted. One earlier call and three new ones make 4.
  draw(page(<WillPopListener onWillPop={onWillPop} continuousClick />));
  press();
  expect(onWillPop).toHaveBeenCalledTimes(4);
});

test("a layer lets no taps through, and reports those outside its content", async () => {
  const [onTouchOutside, below, inside] = [vi.fn(), vi.fn(), vi.fn()];
  const page = (passThrough: boolean) => (
    <View style={{ flex: 1, height: 800 }} onClick={below}>
      <NavigatorItem
        active
        transition="none"
        maskColor={passThrough ? undefined : 0x33000000}
        passThrough={passThrough}
        onTouchOutside={onTouchOutside}
        style={{ justifyContent: "flex-end" }}
      >
        <View style={{ height: 100 }} onClick={inside} />
      </NavigatorItem>
    </View>
  );
  const screen = draw(page(false));
  const tap = (y: number) => userEvent.click(screen, { position: { x: 100, y } });
  await tap(100);
  // The tap at 100 lands above the view at the bottom, on the content itself. It counts as
  // outside, and the layer stops it before the view below hears of it.
  expect([onTouchOutside, below, inside].map((call) => call.mock.calls.length)).toEqual([1, 0, 0]);
  await tap(750);
  expect([onTouchOutside, below, inside].map((call) => call.mock.calls.length)).toEqual([1, 0, 1]);
  draw(page(true));
  await tap(100);
  await tap(750);
  // Now the tap at 100 falls through to the view below. The one at 750 still hits the content and
  // goes no further, so `below` stays at 1.
  expect([onTouchOutside, below, inside].map((call) => call.mock.calls.length)).toEqual([1, 1, 2]);
});

test("the keyboard doesn't reach a covered page, but an input that the client left the focus keeps it", async () => {
  const below = createRef<TextInputHandle>();
  const page = (dialog?: React.ReactNode) => (
    <>
      <NavigatorItem active={!dialog} transition="none">
        <TextInput ref={below} defaultValue="15" />
        <TextInput defaultValue="16" />
      </NavigatorItem>
      {dialog && (
        <NavigatorItem active transition="none">
          {dialog}
        </NavigatorItem>
      )}
    </>
  );
  const values = () => [...document.querySelectorAll("input")].map(({ value }) => value);
  draw(page());
  draw(page(<TextInput autoFocus />));
  // The first Tab makes the covered page inert before the browser moves the focus, so none of the
  // digits may end up in its inputs in either direction.
  await userEvent.keyboard("7{Tab}99{Shift>}{Tab}{/Shift}99{Shift>}{Tab}{/Shift}99");
  expect(values().slice(0, 2)).toEqual(["15", "16"]);

  // the client goes on while the dialog still closes
  below.current!.focus();
  // The focus is inside the covered page, so Tab is suppressed and the 9 follows the 0 in the same
  // input: 15, 150, 1509.
  await userEvent.keyboard("{End}0{Tab}9");
  expect(values().slice(0, 2)).toEqual(["1509", "16"]);
  draw(page());
  below.current!.focus();
  // Covering a page doesn't make it inert by itself, only a Tab press does. So the input keeps its
  // focus and takes the 1.
  draw(page("loading"));
  await userEvent.keyboard("{End}1");
  expect(values().slice(0, 2)).toEqual(["15091", "16"]);
});

test("a sheet that is closing takes no more taps or back presses, and is closed once", async () => {
  const [onClosed, onClick, onBack] = [vi.fn(), vi.fn(), vi.fn()];
  const page = (closing: boolean) => (
    <NavigatorItem
      active
      closing={closing}
      transition="fromBottom"
      maskColor="#0003"
      onClosed={onClosed}
      onBack={onBack}
      onTouchOutside={onBack}
      style={{ justifyContent: "flex-end" }}
    >
      <View accessibilityLabel="sheet" style={{ height: 200 }} onClick={onClick} />
    </NavigatorItem>
  );
  draw(page(false));
  const sheet = labelled("sheet");
  // The sheet starts its own height below its place: 644 + 200 = 844. The comparison is loose
  // because the animation may already have begun.
  expect(sheet.getBoundingClientRect().top).toBeCloseTo(844, 0);
  await pause(300);
  await vi.waitFor(() => expect(sheet.getBoundingClientRect().top).toBe(644));

  draw(page(true));
  // Takes whatever lies on top at the sheet's place, as a second tap of the user would. The event
  // must bubble, since React listens further up.
  document.elementFromPoint(100, 700)!.dispatchEvent(new MouseEvent("click", { bubbles: true }));
  window.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" }));
  // Another render while closing must neither restart the animation nor set a second timer.
  draw(page(true));
  await pause(250);
  await vi.waitFor(() => expect(onClosed).toHaveBeenCalledOnce());
  // Taps outside share `onBack`, so this one check also covers them.
  expect([...onClick.mock.calls, ...onBack.mock.calls]).toEqual([]);
});
