/*
 * Checks what a framed page may do and which addresses get a frame at all. Notices given as HTML
 * must stay without scripts, and web pages keep their origin only if it differs from the client's.
 */
import { draw, pause } from "@testing/draw";
import { expect, test } from "vitest";
import { WebFrame } from "./index";

test("an HTML notice runs no script and can't reach the client", async () => {
  const messages: unknown[] = [];
  addEventListener("message", (event) => messages.push(event.data));
  const html = `<p>公告</p><img src="x:" onerror="parent.postMessage(1, '*')"><script>parent.postMessage(2, "*")</script>`;
  await new Promise<void>((resolve) => draw(<WebFrame source={{ html }} onLoad={resolve} />));
  // Messages arrive asynchronously, so a script that did run gets time to be heard.
  await pause(50);
  expect(messages).toEqual([]);
  // Null because the sandbox gives the notice an origin of its own.
  expect(document.querySelector("iframe")!.contentDocument).toBeNull();
});

test("only http pages are opened, and those of the client's own origin don't get its rights", () => {
  // The last one is relative and can't be parsed without a base.
  for (const uri of ["javascript:alert(1)", "data:text/html,1", "httpx://example.com", "/api"]) {
    expect(draw(<WebFrame source={{ uri }} />).querySelector("iframe, a")).toBeNull();
  }
  const keepsItsOrigin = (uri: string) =>
    draw(<WebFrame source={{ uri }} />)
      .querySelector("iframe")!
      .sandbox.contains("allow-same-origin");
  expect(keepsItsOrigin("https://shop.invalid/goods")).toBe(true);
  expect(keepsItsOrigin(`${location.origin}/missing`)).toBe(false);
});

test("onLoad is also called when there is nothing to show", () =>
  new Promise<void>((resolve) => draw(<WebFrame source={{ uri: "mailto:a@b" }} onLoad={resolve} />)));
