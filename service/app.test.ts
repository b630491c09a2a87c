/*
 * Sends malformed, oversized, unknown and wrongly signed requests to a service in memory and
 * checks how it replies. Requests go straight to the service's `fetch`, without a network. The
 * tests pass in their own log and clock, so that they can check the logged lines and let a
 * signature grow old.
 */
import { expect, test, vi } from "vitest";
import { apiRoot, createService } from "./app";
import { digest } from "./secrets";
import { client, signIn } from "./testing";

const address = `http://localhost${apiRoot}`;

test("whatever a client sends, it gets an error that it can show", async () => {
  const log = vi.fn();
  const service = createService({ log });
  const { token } = signIn(service, "doctor");
  // `Request` demands `duplex` when the body is a stream.
  const post = (path: string, body: string | ReadableStream) =>
    service.fetch(
      new Request(address + path, {
        method: "POST",
        headers: { "x-app-token": token },
        body,
        duplex: "half",
      } as RequestInit),
    );
  // 5 MiB, above the service's limit of 4 MiB.
  const large = "x".repeat(5 * 1024 * 1024);

  // "constructor" is a name that plain objects inherit: as a way to sign in it must be as unknown
  // as any other.
  for (const [request, status] of [
    [() => post("/usercenter/login/password", '{"mobile":'), 400],
    [() => post("/usercenter/login/password", "[1"), 400],
    [() => post("/usercenter/login/password", "7"), 400],
    [() => post("/usercenter/login/constructor", "{}"), 404],
    [() => post("/deviceLogin", `{"guid":"${large}"}`), 413],
    [() => post("/deviceLogin", new Blob([large]).stream()), 413],
    [() => post("/no/such/call?a=1", "{}"), 404],
    [() => service.fetch(new Request("http://localhost/elsewhere")), 404],
  ] as const) {
    const reply = await request();
    expect(reply.status).toBe(status);
    expect(await reply.json()).toEqual({ error: { code: status, message: expect.stringMatching(/\S/) } });
  }
  // Known errors such as 400 and 413 leave no line; a path that no area answers does, without its
  // query.
  expect(log.mock.calls).toEqual([
    [`No area answers POST ${apiRoot}/no/such/call`],
    ["No area answers GET /elsewhere"],
  ]);
});

test("with a key set, only requests that were signed with it, and just now, are answered", async () => {
  let now = Date.now();
  const service = createService({ signKey: "shared", now: () => now });
  const { token } = signIn(service, "doctor");
  const path = `${apiRoot}/usercenter/list-clinic?name=O'Neill%20%E5%BC%A0`;
  const ts = String(now);
  const ask = async (sign: string, url = path) => {
    const headers = { "x-app-token": token, "x-kiv-ts": ts, "x-kiv-sign": sign };
    return (await service.fetch(new Request(`http://localhost${url}`, { headers }))).status;
  };
  // URL parsing turns the apostrophe in a query into %27, and the signature must cover the path as
  // it is sent.
  const signature = (key: string) => digest(key, `${ts}\n${token}\n${path.replace("'", "%27")}`);

  expect(await ask(signature("shared"))).toBe(200);
  expect(await ask(signature("other"))).toBe(403);
  expect(await ask(signature("shared"), `${path}x`)).toBe(403);
  // The signature that was accepted above is now eleven minutes old.
  now += 11 * 60 * 1000;
  expect(await ask(signature("shared"))).toBe(403);
  await expect(client(service, token).get("usercenter/list-clinic")).rejects.toMatchObject({ status: 403 });
});
