/*
 * Simulates restarts of the app: `start` makes a new environment on each call, while the
 * preferences keep what an earlier one stored. The tests follow the identifier, the region's host
 * and the choice of environment through such starts. The host is reset before each test.
 */
import { device, hostCalls, resetHost } from "@testing/toolkit";
import { beforeEach, expect, test, vi } from "vitest";
import { AppInfo } from "./app-info";
import { Environment, ServerEnvType } from "./environment";
import { sharedPreferences } from "./preferences";

/** an environment as the next start of the app sets it up */
const start = async () => {
  // `init` reads the preferences synchronously, so they have to be loaded first.
  await sharedPreferences.load();
  const environment = new Environment();
  await environment.init();
  return environment;
};

beforeEach(() => {
  resetHost();
  Object.assign(device.settings, { apiHost: "https://api.example", globalApiHost: "https://global.example" });
});

test("a device keeps the identifier of its first start and names it to the service", async () => {
  AppInfo.init("2.9.0.0100", "12", "");
  device.platform = "android";
  // Only `Date` is faked, so timers keep running. The real clock is back before the second start:
  // a new identifier would then differ from the first.
  vi.useFakeTimers({ now: 1_700_000_000_000, toFake: ["Date"] });
  await start();
  vi.useRealTimers();
  const again = await start();
  expect(again.guid).toBe("1700000000000");
  expect(again.appUA()).toBe("VN=2.9.0.0100&OS=Android&OSV=12&guid=1700000000000&");
});

test("the region chosen at sign-in outlives a start until it is cleared", async () => {
  const hosts = ({ serverHostName, isNormalEnv, isGlobalEnv }: Environment) => [
    serverHostName,
    isNormalEnv,
    isGlobalEnv,
  ];
  expect(hosts(await start())).toEqual(["api.example", true, false]);

  await (await start()).setReginApiObj("south.example");
  expect(hosts(await start())).toEqual(["south.example", false, false]);

  // The global host is stored like a region, so the next start finds it there and not in the
  // settings.
  await (await start()).clearReginApiObj();
  expect(hosts(await start())).toEqual(["global.example", false, true]);

  await (await start()).clearReginApiObjForce();
  expect(hosts(await start())).toEqual(["api.example", true, false]);
  const told = hostCalls.filter(({ method }) => method === "setRegionHost").map(({ args }) => args.hostName);
  expect(told).toEqual(["south.example", "global.example", ""]);
});

test("another environment uses its own addresses, and an unreadable region is passed over", async () => {
  device.settings.testApiHost = "http://test.example:8080";
  await sharedPreferences.load();
  sharedPreferences.setInt("apiEnv", ServerEnvType.test);
  // Parsing "{" fails, which leaves the host that the settings gave.
  sharedPreferences.setString("reginApiObj", "{");
  const environment = await start();
  expect(`${environment.serverHostScheme}://${environment.serverHostName}`).toBe("http://test.example:8080");
});
