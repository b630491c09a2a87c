/*
 * Drives the tooth chart in a browser with touches and a mouse drag, then reads the result from
 * outside: either from the 牙位 label that lists the chosen teeth, or from the callbacks of the bare
 * panel. Positions are taken from the labelled teeth on screen, so the chart must be drawn before
 * a drag begins. Touches are handled asynchronously, which is why the label is polled.
 */
import { View } from "@host";
import { draw, finger, labelled, pause } from "@testing/draw";
import { tap, tapLabel } from "@testing/user";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { TextInputSurfaces } from "../../text-input/text-input-surfaces";
import { KivScrollView } from "../../views/scroll-view";
import { KivToothView } from "./kiv-tooth-view";
import { toothPlaces } from "./tooth-numbers";
import { KivToothPanelView } from "./tooth-panel";

function middleOf(tooth: number): [number, number] {
  const { x, y, width, height } = labelled(String(tooth)).getBoundingClientRect();
  return [x + width / 2, y + height / 2];
}

const drag = (from: number, to: number, kind?: "mouse") => finger(middleOf(from), middleOf(to), kind);
/**
 * Starting and ending on one point stays within the touch view's slop, so this is a tap and clears
 * a tooth that was already chosen.
 */
const touch = (tooth: number) => drag(tooth, tooth);

/**
 * Feeds the choice back as `toothNos`, so that each step of a test builds on the result of the
 * step before.
 */
function Item({ initial, copyToothNos }: { initial: number[]; copyToothNos?: number[][] }) {
  const [toothNos, setToothNos] = useState(initial);
  return (
    <View style={{ flex: 1 }}>
      <KivToothView toothNos={toothNos} copyToothNos={copyToothNos} onChange={setToothNos} />
      <TextInputSurfaces />
    </View>
  );
}

async function open(item: Parameters<typeof Item>[0]) {
  draw(<Item {...item} />);
  await tapLabel("牙位");
  await expect.element(page.getByText("全口")).toBeVisible();
}

/**
 * The order of the arguments matters, since they are joined into one label such as 牙位16、36;
 * without arguments the bare 牙位 is looked for.
 */
const shows = (...toothNos: number[]) => expect.poll(() => labelled(`牙位${toothNos.join("、")}`)).toBeTruthy();

test("a drag chooses the upper teeth that it crosses, a tap clears one of them, and the item's other teeth stay", async () => {
  await open({ initial: [36] });
  await drag(13, 23);
  await shows(11, 12, 13, 21, 22, 23, 36);
  await touch(12);
  await shows(11, 13, 21, 22, 23, 36);
  await tapLabel("上半口");
  // The first tap replaces the choice instead of adding to it: 36 is gone too.
  await shows(...toothPlaces.filter((place) => place < 30));
  await tapLabel("上半口");
  await shows();
});

test("deciduous teeth take the places of the permanent ones that follow them", async () => {
  await open({ initial: [14, 16, 21], copyToothNos: [[55], [36]] });
  await tap("乳牙");
  // 14 becomes 54 and 21 becomes 61, while 16 drops out; touching 56 afterwards adds nothing
  // either.
  await shows(54, 61);
  await touch(56);
  await touch(52);
  await shows(52, 54, 61);
  await tap("复制牙位");
  await tapLabel("牙位36");
  await shows(36);
  await touch(16);
  await shows(16, 36);
});

test("an owner that collects teeth is told when the finger rests, and the choice then starts anew", async () => {
  const onEndChange = vi.fn();
  draw(<KivToothPanelView toothNos={[11]} endChangeClearAll onEndChange={onEndChange} />);
  // the finger rests only after the second touch, however long the machine takes to get there
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  await touch(12);
  await touch(11);
  await pause(50);
  // RxJS's `timer` runs on `setInterval`, which is faked here, so the 100 milliseconds of
  // `pauseAfterChange` pass at this call. The real pause before it lets the asynchronous end of
  // the touch start that timer.
  vi.advanceTimersByTime(100);
  vi.useRealTimers();
  // From {11} to {12} gives one report: the new choice, then the changed teeth with the added 12
  // before the cleared 11.
  expect(onEndChange.mock.calls).toEqual([[[12], [12, 11]]]);
  onEndChange.mockClear();
  await drag(46, 48);
  await expect
    .poll(() => onEndChange.mock.calls)
    .toEqual([
      [
        [46, 47, 48],
        [46, 47, 48],
      ],
    ]);
});

test("dragging with a mouse on the chart doesn't scroll the page around it", async () => {
  const onChange = vi.fn();
  draw(
    <KivScrollView>
      <KivToothPanelView onChange={onChange} />
      <View style={{ height: 2000 }} />
    </KivScrollView>,
  );
  await drag(48, 16, "mouse");
  expect(onChange).toHaveBeenLastCalledWith([16, 17, 18, 48]);
});
