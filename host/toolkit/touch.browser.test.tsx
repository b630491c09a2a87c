/*
 * Checks in a real browser which views hear a tap, a long press and a scrolling finger. The
 * handlers add their names to one shared list, which each test empties first and then compares in
 * order. Clicks are simulated by the test library, but the scrolling finger is sent through the
 * browser's debugging protocol.
 */
import { draw, labelled, pause } from "@testing/draw";
import { expect, test } from "vitest";
import { cdp, userEvent } from "vitest/browser";
import type { HostTouchEvent } from "./face";
import { Text } from "./text";
import { View } from "./view";

const heard: string[] = [];
const hear = (what: string) => () => {
  heard.push(what);
};

test("a tap is handled only by the innermost view with a handler", async () => {
  heard.length = 0;
  draw(
    <View onClick={hear("page")} accessibilityLabel="page" style={{ height: 400 }}>
      <View onClick={hear("row")} style={{ height: 100 }}>
        <View>
          <Text accessibilityLabel="name">甘草</Text>
        </View>
        <View onClick={hear("delete")} accessibilityLabel="delete" style={{ height: 40 }} />
      </View>
    </View>,
  );
  // Neither the text nor the view around it has a handler, so this tap goes to the row.
  await userEvent.click(labelled("name"));
  await userEvent.click(labelled("delete"));
  await userEvent.click(labelled("page"));
  expect(heard).toEqual(["row", "delete", "page"]);
});

test("no click follows a long press or a release that a handler has consumed", async () => {
  heard.length = 0;
  const release = (event: HostTouchEvent) => {
    heard.push(`up ${Math.round(event.page_x)},${Math.round(event.page_y)}`);
    event.consume();
  };
  draw(
    <View onClick={hear("page")} onTouchDown={hear("page down")}>
      <View onClick={hear("click")} onLongClick={hear("long")} accessibilityLabel="bubble" style={{ height: 40 }} />
      <View onClick={hear("talked")} onTouchEnd={release} accessibilityLabel="talk" style={{ height: 40 }} />
    </View>,
  );
  // Held for 600 ms, longer than the 500 ms that make a long press, so the click on release is
  // swallowed.
  await userEvent.click(labelled("bubble"), { delay: 600 });
  // Taking the entries out with splice also empties the list for the next step.
  expect(heard.splice(0)).toEqual(["page down", "long"]);
  await userEvent.click(labelled("talk"));
  // The view lies below a bubble 40 pixels high, so its middle is at 40 + 20 = 60.
  expect(heard.splice(0)).toEqual(["page down", "up 195,60"]);
  // A new press allows clicks again; what was consumed before doesn't carry over.
  await userEvent.click(labelled("bubble"));
  expect(heard).toEqual(["page down", "click"]);
});

test("a finger that scrolls the page cancels the touch", async () => {
  heard.length = 0;
  draw(
    <View style={{ height: 300, overflow: "scroll" }}>
      <View
        onTouchDown={hear("down")}
        onTouchEnd={hear("end")}
        onTouchCancel={hear("cancel")}
        style={{ height: 900 }}
      />
    </View>,
  );
  const touch = (type: string, y?: number) =>
    (cdp() as any).send("Input.dispatchTouchEvent", { type, touchPoints: y === undefined ? [] : [{ x: 100, y }] });
  await touch("touchStart", 250);
  // Moves up from 240 to 120, far enough for the browser to start scrolling and cancel the
  // pointer.
  for (let y = 240; y > 100; y -= 20) await touch("touchMove", y);
  await touch("touchEnd");
  await pause(50);
  expect(heard).toEqual(["down", "cancel"]);
});
