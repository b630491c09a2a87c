/*
 * Checks what `http` makes of an error status, a failed request, a redirect and a reply that never
 * ends. Each test puts its own function into `network.fetch`, which `http` looks up at every call,
 * so a replacement works at once. The redirect test uses a real server, because the platform's
 * fetch is what enforces the `redirect` option.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { afterEach, expect, test } from "vitest";
import { http, network } from "./network";

/**
 * Taken before a test replaces it, so that `afterEach` can put the original back.
 */
const { fetch } = network;
afterEach(() => {
  network.fetch = fetch;
});

const get = { method: "GET", url: "http://localhost/" };

test("an error status resolves, a missing reply rejects with a named error", async () => {
  network.fetch = async () => new Response("{}", { status: 500 });
  expect(await http(get)).toMatchObject({ ok: false, status: 500, text: "{}" });
  network.fetch = () => Promise.reject(new TypeError("Failed to fetch"));
  await expect(http(get)).rejects.toMatchObject({ name: "HostNetworkError" });
});

test("a redirect isn't followed, because it would take the employee's token to another host", async () => {
  network.fetch = (request) => globalThis.fetch(request);
  const asked: (string | undefined)[] = [];
  const server = createServer(({ url }, response) => {
    asked.push(url);
    response.writeHead(307, { location: "/elsewhere" }).end();
  });
  await new Promise<void>((listening) => server.listen(0, listening));
  const { port } = server.address() as AddressInfo;
  await expect(http({ ...get, url: `http://localhost:${port}/` })).rejects.toMatchObject({ name: "HostNetworkError" });
  server.close();
  // Had the redirect been followed, "/elsewhere" would be in the list too, since it leads to the
  // same server.
  expect(asked).toEqual(["/"]);
});

test("the time limit applies to the whole reply, not only to its beginning", async () => {
  network.fetch = async ({ signal }) => {
    // The reply itself arrives at once; only its body stays open. So the 20 ms run out while
    // `http` reads the text, not while it waits for `network.fetch`.
    const endless = new ReadableStream({
      start: (body) => signal.addEventListener("abort", () => body.error(signal.reason)),
    });
    return new Response(endless);
  };
  await expect(http({ ...get, timeout: 20 })).rejects.toMatchObject({ name: "HostTimeoutError" });
});
