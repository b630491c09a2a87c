/*
 * Draws the button components into a real browser page and checks how they answer taps, presses
 * and new values from their owner. The tests share one faked clock: `tap` moves it forward before
 * each click, so gaps between taps are exact and cost no waiting. The test of the pressed look
 * sends raw pointer events instead and waits in real time through `pause`.
 */
import { View } from "@host";
import { draw, labelled, pause } from "@testing/draw";
import { flushSync } from "react-dom";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";
import { KivButton } from "./kiv-button";
import { KivCheckbox } from "./kiv-checkbox";
import { KivLoadingButton } from "./kiv-loading-button";
import { KivSwitch } from "./kiv-switch";

/**
 * Starts at the real time and is never set back, so time also runs forward from one test to the
 * next.
 */
let now = Date.now();
beforeEach(() => {
  // Puts the last tap of one test far more than 300 ms before the first tap of the next, which
  // would otherwise risk being ignored.
  now += 10_000;
  vi.spyOn(Date, "now").mockImplementation(() => now);
});
afterEach(() => vi.restoreAllMocks());

/**
 * The clock moves before the click, so `later` is the gap since the previous tap. `flushSync`
 * makes React apply the resulting state at once, so that a caller can check the page on its next
 * line.
 */
const tap = (label: string, later = 1000) => {
  now += later;
  flushSync(() => labelled(label).click());
};

test("a tap within 300 ms after the last one, on whatever view, is ignored; keys accept every tap", () => {
  const taps: string[] = [];
  draw(
    <View>
      <KivView airTestKey="row" onClick={() => taps.push("row")} />
      <KivText accessibilityLabel="text" onClick={() => taps.push("text")} />
      <KivButton text="7" continuousClick onClick={() => taps.push("7")} />
    </View>,
  );
  // Each number is the gap to the tap before it, ignored or not. The row at 250 comes 350 ms after
  // the last accepted tap and still doesn't count, so an ignored tap starts the wait anew. 300 is
  // still too early, 301 is enough.
  const series = [
    ["row", 1000],
    ["text", 100],
    ["row", 250],
    ["row", 300],
    ["text", 301],
    ["7", 50],
    ["7", 50],
    ["row", 200],
  ] as const;
  // The filter taps as it goes, so the series must run in order. A tap counted if some handler
  // made `taps` longer.
  const counted = series.filter(([label, later]) => {
    const before = taps.length;
    tap(label, later);
    return taps.length > before;
  });
  expect(counted).toEqual([series[0], series[4], series[5], series[6]]);
});

test("only what is really pressed looks so: neither the row around an icon, nor the page behind a dialog", async () => {
  draw(
    <KivView airTestKey="page" style={{ width: 390, height: 600 }} onClick={() => {}}>
      <KivView airTestKey="row" style={{ height: 48 }} onClick={() => {}}>
        <KivView airTestKey="icon" style={{ width: 24, height: 24 }} onClick={() => {}} />
      </KivView>
    </KivView>,
  );
  const names = ["page", "row", "icon"];
  const look = () => names.map((name) => labelled(name).style.cssText);
  // The styles before any press. A view looks pressed when its inline style differs from this.
  const untouched = look();
  const changed = () => names.filter((_, index) => look()[index] !== untouched[index]);
  // The events bubble, so a press on the icon also passes through the row and the page, which must
  // stay as they were.
  const send = (type: string, name: string) =>
    labelled(name).dispatchEvent(new PointerEvent(type, { bubbles: true, isPrimary: true, pointerId: 1 }));

  for (const [name, expected] of [
    ["icon", ["icon"]],
    ["row", ["row"]],
    ["page", []],
  ] as const) {
    send("pointerdown", name);
    await pause(100);
    expect(changed()).toEqual(expected);
    send("pointerup", name);
    await pause(20);
    expect(changed()).toEqual([]);
  }

  // A browser sends `pointercancel` when it takes a touch over for scrolling. Coming right after
  // the press, it must keep the row from ever looking pressed.
  send("pointerdown", "row");
  send("pointercancel", "row");
  await pause(100);
  expect(changed(), "while scrolling").toEqual([]);
});

test("a busy button swallows the tap, so that the row around it doesn't open", () => {
  const [row, button] = [vi.fn(), vi.fn()];
  const show = (loading: boolean) =>
    draw(
      <KivView airTestKey="row" onClick={row}>
        <KivLoadingButton loading={loading} onClick={button}>
          <KivText>皮试</KivText>
        </KivLoadingButton>
      </KivView>,
    );
  show(true);
  tap("皮试");
  expect(button).not.toHaveBeenCalled();
  // The same tap now gets through, which shows that `loading` was what held it back. The row must
  // have heard neither tap.
  show(false);
  tap("皮试");
  expect(button).toHaveBeenCalledOnce();
  expect(row).not.toHaveBeenCalled();
});

test("a check box changes with its taps and its owner's value; a switch only with its owner's value", () => {
  const told: unknown[] = [];
  const show = (check: boolean, checked: boolean) =>
    draw(
      <View>
        <KivCheckbox text="饮片" check={check} onChange={(value) => told.push(value)} />
        <KivSwitch checked={checked} onChange={(value) => told.push(value)} />
      </View>,
    );
  show(false, false);
  const isChecked = () => !!labelled("饮片").querySelector("[data-label=Positive_Selected]");
  tap("饮片");
  expect(isChecked()).toBe(true);
  // The box ignores a value equal to the last one it was given, so passing false again would leave
  // the tapped tick. Going through true makes false a change.
  show(true, false);
  show(false, false);
  expect(isChecked()).toBe(false);
  tap("已关闭");
  tap("已关闭");
  // The first true is the check box's. The other two are the switch's: its owner left it off, so
  // both taps ask for the same change.
  expect(told).toEqual([true, true, true]);
  show(false, true);
  tap("已开启");
  expect(told.at(-1)).toBe(false);
});
