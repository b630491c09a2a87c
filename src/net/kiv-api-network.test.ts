/*
 * Drives `KIVApiNetwork` from the call to the host's HTTP function, which `answerHttp` replaces
 * with canned replies or with the development service. The first tests look at addresses, replies
 * and errors alone. The later ones sign a user in and watch the delegate sign the device in, renew
 * the token or sign out. `session`, `kivNetDelegate` and the log are shared by all tests, so the
 * hooks reset host, mocks and log, and each test makes the sign-in state it needs.
 */
import { Sessions } from "@service/world/people/sessions";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, device, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { environment } from "@/base-business/environment";
import { sharedPreferences } from "@/base-business/preferences";
import { session } from "@/base-business/session";
import { JsonProperty } from "@/common-base-module/json-mapper";
import { LogLevel, LogUtils } from "@/common-base-module/log";
import type { HostHttpRequest } from "../../host/toolkit/face";
import { KIVApiError, KIVNetworkTimeoutError } from "./api-errors";
import { EncryptUtils } from "./encrypt-utils";
import { KIVApiNetwork } from "./kiv-api-network";
import { kivNetDelegate, kPreferencesGetTokenDate } from "./kiv-net-delegate";

/** Lets the development service answer and records the requests. */
const recordRequests = () => {
  // The caller gets this same array, so setting its length to 0 halfway through a test drops the
  // earlier requests while recording goes on.
  const requests: HostHttpRequest[] = [];
  answerHttp(async (request) => {
    requests.push(request);
    const reply = await (await developmentService()).fetch(new Request(request.url, request as RequestInit));
    return { ok: reply.ok, status: reply.status, statusText: reply.statusText, text: await reply.text() };
  });
  return requests;
};
/**
 * Keeps the last segment of the path, without the query: ".../mobile/usercenter/list-clinic"
 * becomes "list-clinic".
 */
const pathsOf = (requests: HostHttpRequest[]) => requests.map(({ url }) => new URL(url).pathname.split("/").pop());

const logout = vi.fn((_forInvalidateToken: boolean) => signOut());
const refreshToken = vi.fn(async () => ({}));

beforeEach(async () => {
  resetHost();
  await sharedPreferences.load();
  await environment.init();
  // Without a keeper the delegate neither renews a token nor signs out, and the expectations that
  // `logout` wasn't called would prove nothing.
  session.keeper = { logout, refreshToken };
  // The mocks live as long as the module, so calls from an earlier test would otherwise be counted
  // in the next.
  vi.clearAllMocks();
});

afterEach(async () => {
  await signOut();
  LogUtils.setLogLevel(LogLevel.WARNING);
  LogUtils.clearAllLogs();
});

// Columns: parameters, `clearUndefined`, expected query. In the fourth row the empty list adds its
// "&" but no pair, which gives "a=1&" and then "&c=2". In the last row null is dropped inside the
// list too.
test.each([
  [{ a: 1, b: [2, 3], c: "x y" }, false, "a=1&b=2&b=3&c=x%20y"],
  [{ a: null, b: 2 }, true, "b=2"],
  [{ a: null, b: undefined }, false, "a=null&b=undefined"],
  [{ a: 1, b: [], c: 2 }, false, "a=1&&c=2"],
  [{ a: [null, "药&"], b: "it's" }, true, "a=%E8%8D%AF%26&b=it's"],
])("writes %j into the address", async (queryParameters, clearUndefined, query) => {
  const urls: string[] = [];
  // "{}" has no `data`, so both calls resolve to undefined; only the addresses matter here.
  answerHttp(({ url }) => {
    urls.push(url);
    return { text: "{}" };
  });
  await KIVApiNetwork.get("rows", { queryParameters, clearUndefined });
  await KIVApiNetwork.get("rows?isDoctor=1", { queryParameters, clearUndefined });
  const root = "http://localhost/api/v2/mobile/rows?";
  expect(urls).toEqual([root + query, `${root}isDoctor=1&${query}`]);
});

class Row {
  name?: string;
  @JsonProperty({ type: Row })
  child?: Row;
}

// Columns: name, reply text, options, expected result. "fine" is no JSON, yet `useRsp` hands it
// over because it doesn't start with "<".
test.each([
  ["the data, as a record", '{"data":{"child":{"name":"a"}}}', { clazz: Row }, { child: expect.any(Row) }],
  ["nothing without data", '{"data":null}', { clazz: Row }, undefined],
  ["nothing for a body that is no object", "null", {}, undefined],
  ["the whole body", '{"data":1,"total":2}', { useBody: true }, { data: 1, total: 2 }],
  ["the raw reply, JSON or not", "fine", { useRsp: true }, { ok: true, status: 200, text: "fine" }],
])("a good reply gives %s", async (_, text, options, expected) => {
  answerHttp(() => ({ text }));
  const result = await KIVApiNetwork.get<unknown>("rows", options);
  if (expected === undefined) expect(result).toBeUndefined();
  else expect(result).toMatchObject(expected);
});

test("failed requests carry the texts for the user and for error reports", async () => {
  // `useRsp` doesn't soften a refusal, since the status is checked before the result is built.
  // `code` is the HTTP status 400; the service's own 17 stays in `detail`.
  answerHttp(() => ({ ok: false, status: 400, text: '{"error":{"code":17,"message":"库存不足","detail":{}}}' }));
  const refusal = await KIVApiNetwork.put("rows", { useRsp: true }).catch((error) => error);
  expect(refusal).toBeInstanceOf(KIVApiError);
  expect(refusal).toMatchObject({ code: 400, msg: "库存不足", detail: { error: { code: 17 } }, method: "PUT" });

  // HTML can't be parsed, so there is no message in the body and the status text takes its place.
  // With that empty too, as in the next reply, the fixed text remains.
  answerHttp(() => ({ ok: false, status: 502, statusText: "Bad Gateway", text: "<html>" }));
  await expect(KIVApiNetwork.get("rows")).rejects.toMatchObject({ code: 502, msg: "Bad Gateway", detail: {} });
  answerHttp(() => ({ ok: false, status: 503, statusText: "", text: "" }));
  await expect(KIVApiNetwork.get("rows")).rejects.toMatchObject({ code: 503, msg: "服务异常，请稍后再试" });

  // A status that is OK doesn't help here: text that starts with "<" rejects with the parse error
  // even under `useRsp`.
  answerHttp(() => ({ text: "<html>" }));
  for (const useRsp of [false, true]) await expect(KIVApiNetwork.put("rows", { useRsp })).rejects.toThrow(SyntaxError);

  answerHttp(() => Promise.reject(Object.assign(new Error(), { name: "HostTimeoutError" })));
  await expect(KIVApiNetwork.get("rows")).rejects.toBeInstanceOf(KIVNetworkTimeoutError);
});

test("null members of a reply are absent, so that defaults apply", async () => {
  // Null members go at every depth, but a null inside a list stays, so the other items keep their
  // positions.
  const data = { rows: null, total: { count: null, data: [null, 7] }, name: "x" };
  answerHttp(() => ({ text: JSON.stringify({ data }) }));
  expect(await KIVApiNetwork.get("rows")).toEqual({ total: { data: [null, 7] }, name: "x" });
});

test("requests that start together after a clinic switch sign the device in once and wait for it", async () => {
  await signInAs("manager", "riverside");
  const requests = recordRequests();
  // Signs the device in for the first clinic, so the "deviceLogin" expected below can only come
  // from the switch.
  await KIVApiNetwork.get("usercenter/list-clinic");

  await signInAs("manager", "lakeside");
  requests.length = 0;
  // The first call starts the device sign-in; the second finds its completer and waits for the
  // same one.
  await Promise.all([KIVApiNetwork.get("usercenter/list-clinic"), KIVApiNetwork.get("clinics/departments")]);
  expect(pathsOf(requests)).toEqual(["deviceLogin", "list-clinic", "departments"]);
  expect(new Set(requests.map(({ headers }) => headers?.["x-app-token"]))).toEqual(new Set([session.appToken]));
});

test("a clinic switch during the device sign-in starts a new one, which the waiting request takes", async () => {
  await signInAs("manager", "riverside");
  const requests = recordRequests();
  const request = KIVApiNetwork.get("usercenter/list-clinic");
  // The call above has already started the device sign-in, without yielding. Clearing resolves its
  // completer, so the request wakes, finds the device still not signed in and starts another. The
  // late answer to the first is ignored.
  kivNetDelegate.clearDeviceLoginStatusForClinicSwitch();
  await request;
  expect(pathsOf(requests)).toEqual(["deviceLogin", "deviceLogin", "list-clinic"]);
});

test("after a failed device sign-in the next request tries again; a lost network signs nobody out", async () => {
  await signInAs("manager");
  answerHttp(() => Promise.reject(new Error("offline")));
  const failures = await Promise.allSettled([KIVApiNetwork.get("a"), KIVApiNetwork.get("b")]);
  expect(failures.map((failure) => (failure as PromiseRejectedResult).reason.name)).toEqual([
    "KIVDeviceLoginError",
    "KIVDeviceLoginError",
  ]);
  // Puts the service back in place of the failing network. The failure has removed the completer,
  // so this request starts a fresh device sign-in.
  recordRequests();
  await KIVApiNetwork.get("usercenter/list-clinic");
  expect(logout).not.toHaveBeenCalled();
});

test("an expired token signs out once, however many requests are refused", async () => {
  await signInAs("manager");
  // The device must be signed in while the token still works; otherwise the calls below would fail
  // in the device sign-in instead of being refused themselves.
  await KIVApiNetwork.get("usercenter/list-clinic");
  const sessions = (await developmentService()).world.store(Sessions);
  sessions.end(sessions.require(session.appToken));

  const calls = Array.from({ length: 10 }, () => KIVApiNetwork.get("usercenter/list-clinic"));
  expect((await Promise.allSettled(calls)).every(({ status }) => status === "rejected")).toBe(true);
  // One call, with `true` for an invalid token.
  expect(logout.mock.calls).toEqual([[true]]);
});

test("a refusal of the former clinic's token leaves the user signed in", async () => {
  await signInAs("manager", "riverside");
  await KIVApiNetwork.get("usercenter/list-clinic");
  const sessions = (await developmentService()).world.store(Sessions);
  const formerSignIn = sessions.require(session.appToken);

  // the service ends the old token before the client gets the new one
  let switched = () => {};
  // The delegate waits for `tokenChange` before it compares the refused token with the current
  // one. Holding it open lets the refusal arrive first and the new token second.
  session.tokenChange = new Promise<void>((resolve) => {
    switched = resolve;
  });
  sessions.end(formerSignIn);
  await expect(KIVApiNetwork.get("usercenter/list-clinic")).rejects.toMatchObject({ code: 401 });
  await signInAs("manager", "lakeside");
  switched();
  await session.tokenChange;
  // Gives the delegate's waiting comparison a turn; checked too early, the expectation would pass
  // before anything was decided.
  await Promise.resolve();
  expect(logout).not.toHaveBeenCalled();
});

test("a token is renewed when it is a day old, and a failed renewal doesn't repeat with every request", async () => {
  await signInAs("manager");
  // 25 hours exceed the 24 after which a renewal is due. The delegate's `nextRenewal` outlives a
  // test, so a renewal in an earlier test would hold this one back for an hour.
  sharedPreferences.setString(kPreferencesGetTokenDate, String(new Date(Date.now() - 25 * 60 * 60 * 1000)));
  // A failed renewal leaves the stored date old, so only the hour's pause keeps the second request
  // from trying again.
  refreshToken.mockRejectedValueOnce(new Error("busy"));
  await KIVApiNetwork.get("usercenter/list-clinic");
  await KIVApiNetwork.get("usercenter/list-clinic");
  expect(refreshToken).toHaveBeenCalledTimes(1);
});

test("only the mall's host gets the mall's token header", async () => {
  device.settings.mallHost = "mall.example";
  environment._setupApiEnv();
  // With a global token no device sign-in is sent, so `headers` holds just the two requests made
  // here.
  session.isGlobalToken = true;
  session.appToken = "secret";
  const headers: Record<string, string>[] = [];
  answerHttp((request) => {
    headers.push(request.headers!);
    return { text: "{}", ...(request.url.startsWith("https://mall.example/") && { ok: false, status: 401 }) };
  });
  // a refusal by the mall doesn't sign the user out
  await expect(KIVApiNetwork.get("https://mall.example/api/mall/goods")).rejects.toMatchObject({ code: 401 });
  // The mall's address stands only in the query, and the host alone decides which header carries
  // the token.
  await KIVApiNetwork.get("goods?link=https://mall.example/");
  expect(headers.map((header) => [header["mox-weapp-token"], header["x-app-token"]])).toEqual([
    ["secret", undefined],
    [undefined, "secret"],
  ]);
  expect(logout).not.toHaveBeenCalled();
});

test("the service accepts the signature, also of texts that addresses escape", async () => {
  device.settings.signKey = "key";
  await signInAs("manager");
  // Has no expectation, because a refusal rejects and fails the test. `encodeURIComponent` escapes
  // the space and "药" but leaves the quote, brackets, "!" and "*" as they are.
  await KIVApiNetwork.get("goods/supplier/check-name", { queryParameters: { name: "O'Neil (药) !*" } });
});

test("the log page finds method, body and outcome in the lines, and no secrets", async () => {
  await signInAs("manager");
  LogUtils.setLogLevel(LogLevel.DEBUG, true);
  // Each encryption takes a new random nonce, so the text is kept for the search in the log;
  // encrypting again would give another one.
  const password = EncryptUtils.aesEncrypt("p4ssw0rd", EncryptUtils.passwordKey);
  const body = { mobile: "13800000006", password };
  await KIVApiNetwork.post("usercenter/login/password", { body }).catch(() => {});

  // Three lines are expected: the request with its method, the request with its body, and the
  // reply. The JSON has no space after its commas, so splitting at ", " leaves the body whole.
  const lines = LogUtils.allLogs.filter((line) => line.includes("login/password")).map((line) => line.split(", "));
  expect(lines.map((pieces) => pieces[0]!.split(" = ")[1])).toEqual(
    Array(3).fill("http://localhost/api/v2/mobile/usercenter/login/password"),
  );
  expect(lines[0]![1]!.split(" = ")[1]).toBe("POST");
  expect(lines[1]![1]!.split(" = ")[1]).toBe('{"mobile":"13800000006","password":"***"}');
  expect(lines[2]!.slice(1, 3)).toEqual(["rsp.ok = false", "rsp.status = 400"]);
  const deviceToken = "device-token-1";
  const refusal = await KIVApiNetwork.get("missing", { queryParameters: { deviceToken } }).catch((error) => error);
  LogUtils.e("failed", refusal);
  const log = LogUtils.dumpLogs();
  expect(log).toContain("missing?deviceToken=***");
  expect(log).not.toContain(deviceToken);
  expect(log).not.toContain(session.appToken);
  expect(log).not.toContain(password);

  LogUtils.clearAllLogs();
  // The requests above have already signed the device in. A device sign-in started here would be
  // logged, as `silent` covers only the request itself.
  await KIVApiNetwork.get("usercenter/list-clinic", { silent: true });
  expect(LogUtils.allLogs).toEqual([]);
});
