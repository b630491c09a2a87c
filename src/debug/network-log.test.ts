import { answerHttp, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { environment } from "@/base-business/environment";
import { LogLevel, LogUtils } from "@/common-base-module/log";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { NetworkLog, searchByPath } from "./network-log";

beforeEach(() => LogUtils.setLogLevel(LogLevel.DEBUG, true));
afterEach(() => {
  LogUtils.setLogLevel(LogLevel.WARNING);
  LogUtils.clearAllLogs();
  resetHost();
});

function exchanges(lines = LogUtils.allLogs): NetworkLog {
  const log = new NetworkLog();
  for (const line of lines) log.read(line);
  return log;
}

const answer = (status: number, json: unknown) =>
  answerHttp(() => ({ ok: status < 400, status, statusText: "", text: JSON.stringify(json) }));

test("each address has its latest request and reply, the newest address first", async () => {
  answer(200, { data: { note: "rest, then body = 37.2, headers = none" } });
  await KIVApiNetwork.post("charge/1", { body: { count: 1 }, queryParameters: { scope: "clinic" } });
  answer(404, { error: { message: "没有" } });
  await KIVApiNetwork.get("plugin/latestPluginList").catch(() => {});
  answer(200, { data: { note: "a, b" } });
  await KIVApiNetwork.post("charge/1", { body: { count: 2, note: "x, y = z" }, queryParameters: { scope: "clinic" } });

  const { list } = exchanges();
  expect(list).toMatchObject([
    { methods: "GET", params: {}, body: {}, status: false, statusNum: "404", response: { error: { message: "没有" } } },
    {
      methods: "POST",
      params: { scope: "clinic" },
      body: { count: 2, note: "x, y = z" },
      status: true,
      statusNum: "200",
      response: { data: { note: "a, b" } },
    },
  ]);

  const found = (keyword: string) => searchByPath(list, keyword, environment.serverHostName).length;
  expect([found("latestplugin"), found("latestPlugin"), found("mobile"), found("")]).toEqual([1, 1, 0, 2]);
});

test("lines that can't be read leave the others alone", () => {
  const head = "2026-01-05 08:00:00 D KIVApiNetwork._doRequest";
  const { list } = exchanges([
    `${head} fullPath = https://a.b/api/v2/mobile/x, method = GET, headers = {}`,
    `${head} rsp fullPath = https://a.b/api/v2/mobile/x, rsp.ok = false, rsp.status = 502, rsp = {"cut`,
    `${head} rsp fullPath = https://a.b/api/v2/mobile/y, rsp.ok = true, rsp.status = 200, rsp = {"cut`,
    "2026-01-05 08:00:00 D somebody else, body = 1",
  ]);
  expect(list).toMatchObject([
    { fullPath: "https://a.b/api/v2/mobile/x", status: false, statusNum: "502", response: {} },
  ]);
});
