/*
 * Runs a real server on a free port and checks it from outside, over HTTP and WebSocket. The push
 * tests share `server`: `connect` opens the channel, and `hears` publishes a message there and
 * waits for it to arrive. Tests that start more servers close them in `finally`, while the shared
 * one lives until the end. The file test needs no port and hands requests straight to the function
 * that `fileServer` returns.
 */
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { createServer, type IncomingHttpHeaders } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import WebSocket from "ws";
import { apiRoot } from "./app";
import { type RunningServer, startServer } from "./server";
import { fileServer } from "./static";
import { signIn } from "./testing";

let server: RunningServer;
beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

/** Connects to the push channel as a client does. */
function connect({ address }: RunningServer, token: string): WebSocket {
  // The address ends in a slash and `apiRoot` begins with one, so the last character is cut off.
  const socket = new WebSocket(`${address.replace("http", "ws").slice(0, -1)}${apiRoot}/push`);
  socket.once("open", () => socket.send(JSON.stringify({ event: "signIn", data: { token } })));
  return socket;
}

/** Whether a message of the service arrives. The first ones may come before the connection is signed in. */
async function hears(socket: WebSocket, id: string): Promise<boolean> {
  // Listens before publishing, so that the message can't slip by. Just the next message counts:
  // another id gives false, and so does silence for 200 ms, after which the caller polls again.
  const heard = new Promise<boolean>((settle) => {
    socket.once("message", (data) => settle(JSON.parse(String(data)).data.id === id));
    setTimeout(() => settle(false), 200);
  });
  // Published on the shared service even if `socket` belongs to another server, which then has to
  // pass it on.
  server.service.push.publish("chargeMessage", { id }, { employeeId: "employee-lin" });
  return heard;
}

test("push messages travel over the port that serves the client, to signed-in clients only", async () => {
  await new Promise((refused) => connect(server, "made-up").once("close", refused));

  const doctor = signIn(server.service, "doctor");
  const socket = connect(server, doctor.token);
  await expect.poll(() => hears(socket, "1")).toBe(true);

  // Listens before the logout, or a quick close would be missed and the test would hang.
  const closed = new Promise((settle) => socket.once("close", settle));
  await doctor.post("usercenter/logout");
  await closed;
});

test("another service can answer, its push messages too; one that isn't there is named", async () => {
  const front = await startServer({ serviceAddress: server.address });
  try {
    // The session is opened in the shared service, not in that of `front`, so the name in the
    // reply shows that the request was forwarded.
    const { token } = signIn(server.service, "doctor");
    const reply = await fetch(`${front.address.slice(0, -1)}${apiRoot}/clinics/employees/me`, {
      headers: { "x-app-token": token },
    });
    expect(await reply.json()).toMatchObject({ data: { name: "林知远" } });
    const socket = connect(front, token);
    await expect.poll(() => hears(socket, "2")).toBe(true);
    socket.terminate();
  } finally {
    await front.close();
  }
  await expect(startServer({ serviceAddress: "clinic" })).rejects.toThrow('"clinic" is no address');
  // `front` is closed by now, so its address is well formed but nobody listens there.
  await expect(startServer({ serviceAddress: front.address })).rejects.toThrow("No service answers at");
});

test("another service learns no cookies of other programs on this computer, and its texts act as no page", async () => {
  const asked: IncomingHttpHeaders[] = [];
  const other = createServer(({ headers }, response) => {
    asked.push(headers);
    response.writeHead(200, { "content-type": "text/html", "set-cookie": "a=1" }).end("<script>steal()</script>");
  });
  other.on("upgrade", ({ headers }, socket) => {
    asked.push(headers);
    socket.destroy();
  });
  await new Promise<void>((listening) => other.listen(0, listening));
  const { port } = other.address() as AddressInfo;
  const front = await startServer({ serviceAddress: `http://localhost:${port}` });
  // Forgets what was asked while `front` started, so that just the two requests below are counted.
  asked.length = 0;
  try {
    const headers = { cookie: "session=secret" };
    const reply = await fetch(`${front.address}api/page`, { headers });
    expect(reply.headers.get("set-cookie")).toBeNull();
    expect(reply.headers.get("content-security-policy")).toMatch("sandbox");
    const socket = new WebSocket(`${front.address.replace("http", "ws").slice(0, -1)}${apiRoot}/push`, { headers });
    // The other server destroys the socket instead of upgrading it, which the client reports as an
    // error.
    await new Promise((refused) => socket.once("error", refused));
    expect(asked.map(({ cookie }) => cookie)).toEqual([undefined, undefined]);
  } finally {
    await front.close();
    other.close();
  }
});

test("a taken port is reported, not waited for", async () => {
  const port = Number(new URL(server.address).port);
  await expect(startServer({ port })).rejects.toMatchObject({ code: "EADDRINUSE", port });
});

test("files come from their folder alone, packed, and a missing one is missing", async () => {
  const parent = await mkdtemp(join(tmpdir(), "client-"));
  const folder = join(parent, "dist");
  await mkdir(join(folder, "assets"), { recursive: true });
  await writeFile(join(parent, "secret.txt"), "secret");
  await writeFile(join(folder, "index.html"), "<head></head>");
  // The eight characters after the hyphen make the name count as hashed, hence "immutable" below.
  // The text has 6 × 1000 = 6000 bytes, but repeats itself, so it packs to under 100.
  await writeFile(join(folder, "assets", "main-AbCd1234.js"), "let a;".repeat(1000));
  const serve = fileServer(folder, (html) => html.replace("</head>", "settings</head>"));
  const get = (path: string, headers = {}) => serve(new Request(`http://localhost${path}`, { headers }));
  try {
    expect(await (await get("/")).text()).toBe("<head>settings</head>");
    // The escaped slash keeps the URL parser from resolving the dots, so "/../secret.txt" reaches
    // the folder check after decoding. "/assets" is a folder, "%ff" can't be decoded, and a zero
    // byte makes `stat` fail.
    for (const path of ["/..%2fsecret.txt", "/%2e%2e%2fsecret.txt", "/assets", "/no/page", "/%ff", "/a%00b"])
      expect((await get(path)).status, path).toBe(404);

    // Brotli wins although gzip is named first, because the server goes by its own order.
    const script = await get("/assets/main-AbCd1234.js", { "accept-encoding": "gzip, br" });
    expect(script.headers.get("content-encoding")).toBe("br");
    expect(script.headers.get("cache-control")).toMatch("immutable");
    expect((await script.arrayBuffer()).byteLength).toBeLessThan(100);
  } finally {
    await rm(parent, { recursive: true });
  }
});
