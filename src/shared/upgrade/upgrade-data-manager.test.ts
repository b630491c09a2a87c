/*
 * Takes the upgrade manager from the service's announcement to the installation, with simulated
 * platforms and host calls. `offer` sets what the service announces and returns a matching
 * `UpgradeInfo`, which the tests pass to `doUpgrade`. The dialog is replaced by a spy, so only its
 * opening is observed.
 */
import { md5 } from "@noble/hashes/legacy.js";
import { bytesToHex } from "@noble/hashes/utils.js";
import { Storage } from "@service/world/clinic/storage";
import { Updates } from "@service/world/clinic/updates";
import { answerCall, developmentService, device, hostCalls, resetHost } from "@testing/toolkit";
import { beforeEach, expect, test, vi } from "vitest";
import { AppInfo } from "@/base-business/app-info";
import { FileUtils } from "@/common-base-module/file-utils";
import { UpgradeDataManager, UpgradeInfo } from "./upgrade-data-manager";

/**
 * `vi.mock` is moved above the imports, so the spy it uses has to be created by `vi.hoisted` to
 * exist by then.
 */
const { show } = vi.hoisted(() => ({ show: vi.fn() }));
vi.mock("./upgrade-dialog", () => ({ UpgradeDialog: { show } }));

const apk = new Uint8Array([80, 75, 3, 4]);
let manager: UpgradeDataManager;

beforeEach(() => {
  resetHost();
  show.mockClear();
  device.platform = "ios";
  AppInfo.appVersion = "2.9.0.0200";
  // A new manager for each test, so that no running upgrade or subscriber is carried over.
  manager = new UpgradeDataManager();
});

/**
 * Fields of `application` win over the defaults in the result; null announces nothing.
 */
async function offer(application: Partial<UpgradeInfo> | null): Promise<UpgradeInfo> {
  const { world } = await developmentService();
  world.store(Storage).write("builds/app.apk", { bytes: apk.slice().buffer, type: "application/octet-stream" });
  world.store(Updates).application = application;
  const androidUrl = "http://localhost/api/storage/builds/app.apk";
  return Object.assign(new UpgradeInfo(), { androidUrl, androidMd5: bytesToHex(md5(apk)), ...application });
}

// Parts are compared as numbers, so 2.10.0 is above 2.9.0. An additional part makes a version
// newer, a missing one does not. The value with a path in it is refused although it starts with 9,
// since the version becomes part of a file name.
test.each([
  ["2.10.0", true],
  ["2.9.0.0201", true],
  ["2.9.0.0200.1", true],
  ["2.9.0.0200", false],
  ["2.9.0", false],
  ["9.0/../../share_preferences", false],
  [undefined, false],
])("%s is newer than 2.9.0.0200: %s", async (version, isNewer) => {
  await offer(version ? { version } : null);
  const published = vi.fn();
  manager.upgradeObserver.subscribe(published);
  const found = await manager.getUpgradeInfo();
  expect(found?.version).toBe(isNewer ? version : undefined);
  // Subscribers hear of every outcome exactly once, also when nothing newer was found.
  expect(published.mock.calls).toEqual([[found]]);
});

test("the dialog opens by itself only for an upgrade that the clinic must have", async () => {
  await offer({ version: "3.0.0", forceUpdate: UpgradeInfo.NOT_FORCED_UPDATE });
  expect((await manager.checkAppUpgrade())?.version).toBe("3.0.0");
  expect(show).not.toHaveBeenCalled();
  // With true the dialog opens for an optional upgrade too.
  await manager.checkAppUpgrade(true);
  expect(show).toHaveBeenCalledTimes(1);
  await offer({ version: "3.0.0", forceUpdate: UpgradeInfo.FORCED_UPDATE });
  await manager.checkAppUpgrade();
  expect(show).toHaveBeenCalledTimes(2);
});

test("a package is installed when it is what was announced, and a failure leaves the way free for the next try", async () => {
  device.platform = "android";
  answerCall("MixInvokeMethod", "install", () => undefined);
  const called = (method: string) => hostCalls.filter((call) => call.method === method).map(({ args }) => args.path);
  const upgrade = await offer({ version: "3.0.0" });

  // Neither a missing checksum nor a wrong one may lead to an installation.
  for (const androidMd5 of [undefined, "0".repeat(32)]) {
    expect(await manager.doUpgrade({ ...upgrade, androidMd5 })).toBe(false);
  }
  expect(called("install")).toEqual([]);
  answerCall("MixInvokeMethod", "install", () => {
    throw new Error("refused");
  });
  await expect(manager.doUpgrade(upgrade)).rejects.toThrow("refused");

  answerCall("MixInvokeMethod", "install", () => undefined);
  // Drops the calls of the failed attempts, so that the counts below belong to the two parallel
  // ones.
  hostCalls.length = 0;
  // The second call comes while the first is still running and gets false: one download, one
  // installation.
  expect(await Promise.all([manager.doUpgrade(upgrade), manager.doUpgrade(upgrade)])).toEqual([true, false]);
  const path = "/temporary/apks/upgrade-3.0.0.apk";
  expect([called("download"), called("install")]).toEqual([[path], [path]]);
  expect(await FileUtils.readBytes(path)).toEqual(apk);
});

test("an iPhone gets the store's page, and a HarmonyOS device nothing", async () => {
  answerCall("MixInvokeMethod", "launch", () => undefined);
  const upgrade = await offer({ version: "3.0.0", iosUrl: "https://store.example/app" });
  hostCalls.length = 0;
  device.platform = "ohos";
  expect(await manager.doUpgrade(upgrade)).toBe(false);
  device.platform = "ios";
  expect(await manager.doUpgrade(upgrade)).toBe(true);
  // The single launch comes from the iPhone; the HarmonyOS attempt before it made no host call.
  expect(hostCalls.map(({ method, args }) => [method, args.url])).toEqual([["launch", upgrade.iosUrl]]);
});
