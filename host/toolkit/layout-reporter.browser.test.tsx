import { expect, test } from "vitest";
import { draw, pause } from "../testing/draw";
import type { HostRect } from "./face";
import { View } from "./view";

test("a view tells its place in the parent, also when it was only pushed aside, and never twice the same", async () => {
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
  await show(10);
  await show(70);
  expect(reports).toEqual([
    { x: 30, y: 12, width: 360, height: 20.5 },
    { x: 30, y: 72, width: 360, height: 20.5 },
  ]);
});

test("a sheet that slides in reports where it comes to lie", async () => {
  const reports: HostRect[] = [];
  draw(
    <View
      style={{ height: 50, transform: [{ translateY: 300 }, { scale: 0.5 }] }}
      onLayout={({ layout }) => reports.push(layout)}
    />,
  );
  await pause(60);
  expect(reports).toEqual([{ x: 0, y: 0, width: 390, height: 50 }]);
});
