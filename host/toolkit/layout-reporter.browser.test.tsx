/*
 * Checks in a real browser when onLayout is called and with which numbers. Each test draws a tree,
 * gathers the reports in an array and pauses long enough for the animation frame in which the
 * reporter measures. Where the whole array is compared, a superfluous report fails the test just
 * as a missing one does.
 */
import { draw, labelled, pause } from "@testing/draw";
import { expect, test, vi } from "vitest";
import type { HostRect } from "./face";
import { NavigatorItem } from "./motion/navigator-item";
import { Image } from "./pictures/image";
import { Text } from "./text";
import { View } from "./view";

test("a view reports its position in the parent, also when it was only moved, and never the same one twice", async () => {
  const reports: HostRect[] = [];
  const show = async (above: number) => {
    draw(
      <View style={{ marginTop: 5, borderTopWidth: 2 }}>
        <View style={{ height: above }} />
        <View style={{ height: 20.5, marginLeft: 30 }} onLayout={({ layout }) => reports.push(layout)} />
      </View>,
    );
    await pause(60);
  };
  await show(10);
  // Draws the same tree again, so the rectangle is unchanged and must add no entry.
  await show(10);
  await show(70);
  // The position counts from the parent's outer edge: its border of 2 plus the 10 or 70 above give
  // 12 and 72, while its margin of 5 plays no part. The left margin of 30 leaves 360 of 390 for
  // the width.
  expect(reports).toEqual([
    { x: 30, y: 12, width: 360, height: 20.5 },
    { x: 30, y: 72, width: 360, height: 20.5 },
  ]);
});

test("a sheet that slides in reports its final position", async () => {
  const reports: HostRect[] = [];
  draw(
    <View
      style={{ height: 50, transform: [{ translateY: 300 }, { scale: 0.5 }] }}
      onLayout={({ layout }) => reports.push(layout)}
    />,
  );
  await pause(60);
  // Drawn at half scale the view is 195 wide, far from the laid-out 390, so the laid-out numbers
  // are reported.
  await vi.waitFor(() => expect(reports).toEqual([{ x: 0, y: 0, width: 390, height: 50 }]));
});

test("a view is measured again after changes in its own route, but not in others", async () => {
  const tops: number[] = [];
  const reporting = <View accessibilityLabel="reporting" onLayout={({ layout }) => tops.push(layout.y)} />;
  const show = async (own: string, other: string) => {
    draw(
      <>
        <NavigatorItem active={false} transition="none">
          <Text style={{ lineHeight: 20 }}>{own}</Text>
          {reporting}
        </NavigatorItem>
        <NavigatorItem active transition="none">
          <Text>{other}</Text>
        </NavigatorItem>
      </>,
    );
    await pause(60);
  };
  await show("one", "1");
  // Spied on only after the first report, so that its measurement isn't counted.
  const measured = vi.spyOn(labelled("reporting"), "getBoundingClientRect");
  await show("one", "2");
  expect(measured).not.toHaveBeenCalled();
  await show("one\ntwo", "2");
  // The second line of text adds another 20 to the top, and the draw in between adds no entry.
  expect(tops).toEqual([20, 40]);
});

test("a picture that loads late moves a view, and the view reports that", async () => {
  const tops: number[] = [];
  draw(
    <View style={{ alignItems: "flex-start" }}>
      <Image accessibilityLabel="picture" />
      <View onLayout={({ layout }) => tops.push(layout.y)} />
    </View>,
  );
  await pause(60);
  // as when the picture has loaded: it grows while the DOM stays the same
  labelled("picture").animate({ height: "30px" }, { fill: "forwards" });
  // The animation changes no node or attribute, so a mutation observer sees nothing and only this
  // event can trigger the measuring.
  labelled("picture").dispatchEvent(new Event("load"));
  // The report from before the growth is in the array too, so only the last one counts.
  await vi.waitFor(() => expect(tops.at(-1)).toBe(30));
});
