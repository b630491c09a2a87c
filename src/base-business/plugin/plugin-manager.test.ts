/*
 * Runs the plugin manager against a simulated host and the development service. An offer is a zip
 * in the service's storage plus an entry in its list of updates, which the manager then downloads,
 * checks, unpacks and moves into place. A new PluginManager plays a restart: it remembers nothing
 * and has to find installed builds through the files on the device. The expected versions rest on
 * the setup before each test, with host 2.9.0.0100 and build 1.0.0.20240101 in its package.
 */
import { md5 } from "@noble/hashes/legacy.js";
import { bytesToHex } from "@noble/hashes/utils.js";
import { Storage } from "@service/world/clinic/storage";
import { Updates } from "@service/world/clinic/updates";
import { signInAs } from "@testing/sign-in";
import { answerCall, developmentService, hostCalls, resetHost } from "@testing/toolkit";
import { strToU8, zipSync } from "fflate";
import { beforeEach, expect, test } from "vitest";
import { AppInfo } from "@/base-business/app-info";
import { sharedPreferences } from "@/base-business/preferences";
import { session } from "@/base-business/session";
import { FileUtils } from "@/common-base-module/file-utils";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { MAIN_PLUGIN, PluginManager } from "./plugin-manager";

const manifest = (version: string) => JSON.stringify({ name: MAIN_PLUGIN, version });
/**
 * The server's host name is part of the path because host 2.9.0.0100 isn't below 2.9.0, and no
 * suffix follows the name while no gray flag is set.
 */
const home = "/documents/plugins/localhost/velmor-bundle";

beforeEach(async () => {
  resetHost();
  AppInfo.init("2.9.0.0100", "", `asset://plugins/${MAIN_PLUGIN}`);
  answerCall("MixInvokeMethod", "getAssetAsString", () => manifest("1.0.0.20240101"));
  await signInAs("doctor");
});

/** Makes the service offer a build. Answers the offer, which a test can then damage. */
async function offer(version: string, files: Record<string, string> = { "conf.json": manifest(version) }) {
  const { world } = await developmentService();
  const bytes = zipSync(Object.fromEntries(Object.entries(files).map(([name, text]) => [name, strToU8(text)])));
  world.store(Storage).write(`builds/${version}.zip`, { bytes: bytes.slice().buffer, type: "application/zip" });
  const entry = {
    name: MAIN_PLUGIN,
    version,
    url: `http://localhost/api/storage/builds/${version}.zip`,
    md5: bytesToHex(md5(bytes)) as string | undefined,
    hostMaxVersion: "9999.9.9.9999",
  };
  // The list holds the same object that the caller gets, so assigning to the answer later changes
  // what the service offers.
  world.store(Updates).plugins.push(entry);
  return entry;
}

test("everybody who waits for a plugin gets his own record of the newest build that this host can run", async () => {
  await offer("1.1.0.20240201");
  await offer("1.2.0.20240301");
  // The newest build needs a host one step above 2.9.0.0100, so it must be passed over and 1.2.0
  // wins.
  Object.assign(await offer("1.3.0.20240401"), { hostMinVersion: "2.9.0.0101" });
  const manager = new PluginManager();
  const progress: number[] = [];
  // The second call finds the first one pending and only joins it, yet its progress callback must
  // still be served.
  const [first, second] = await Promise.all([
    manager.preparePlugin(MAIN_PLUGIN),
    manager.preparePlugin(MAIN_PLUGIN, (received) => progress.push(received)),
  ]);
  expect(first).toMatchObject({ version: "1.2.0.20240301", rootDir: home, grayFlag: 0 });
  expect(second).toEqual(first);
  expect(second).not.toBe(first);
  expect(progress.at(-1)).toBeGreaterThan(0);
  expect(await manager.loadPluginInfoFromRootDir(home)).toMatchObject({ version: "1.2.0.20240301" });

  // the next run finds the build and downloads nothing
  const downloads = () => hostCalls.filter(({ method }) => method === "download").length;
  // The record on disk already says 1.2.0, and an offer counts only if it is strictly newer.
  expect(await new PluginManager().preparePlugin(MAIN_PLUGIN)).toEqual(first);
  expect(downloads()).toBe(1);
  expect(await FileUtils.fileExists(`${home}_tmp2`)).toBe(false);
});

// Each row damages either the entry in the list or the contents of the zip. The digest is computed
// from the damaged zip itself, so it can't be what gives the last four rows away.
test.each([
  ["with another digest", { md5: "0".repeat(32) }, undefined],
  ["without a digest", { md5: undefined }, undefined],
  ["that isn't there", { url: "http://localhost/api/storage/builds/missing.zip" }, undefined],
  ["that leaves its folder", {}, { "conf.json": manifest("2.0"), "../../escaped.js": "" }],
  ["of an older version", {}, { "conf.json": manifest("0.0.1") }],
  ["of another plugin", {}, { "conf.json": '{"name":"other"}' }],
  ["without a manifest", {}, { "main.js": "" }],
])("a package %s is refused and leaves nothing behind", async (_kind, fault, files) => {
  // Where files is undefined, the default parameter of offer steps in and the package itself is
  // sound.
  Object.assign(await offer("2.0.0.20240501", files), fault);
  const manager = new PluginManager();
  const waiting = await Promise.allSettled([manager.preparePlugin(MAIN_PLUGIN), manager.preparePlugin(MAIN_PLUGIN)]);
  expect(waiting.map(({ status }) => status)).toEqual(["rejected", "rejected"]);
  // From the unpacking directory, "../../escaped.js" leads to /documents/plugins/escaped.js, hence
  // the third path.
  for (const path of [home, `${home}_tmp2`, "/documents/plugins/escaped.js"])
    expect(await FileUtils.fileExists(path)).toBe(false);
  // after the service has withdrawn the broken package, preparing works again
  (await developmentService()).world.store(Updates).plugins.length = 0;
  // Must come before the clinic event: init subscribes to it, and only that event makes this
  // manager drop the offers it has already loaded.
  manager.init();
  session.clinicChangeObserver.next(session.clinic);
  expect(await manager.preparePlugin(MAIN_PLUGIN)).toMatchObject({ version: "1.0.0.20240101", isLocalPlugin: true });
});

test("the running build keeps its directory, and a build whose files are gone doesn't count", async () => {
  await offer("1.1.0.20240201");
  const { rootDir } = await new PluginManager().preparePlugin(MAIN_PLUGIN);
  // From here on the first directory counts as the one in use, so the next build has to go to the
  // alternative ending in "_tmp".
  AppInfo.pwd = rootDir!;
  await offer("1.2.0.20240301");
  const manager = new PluginManager();
  const next = await manager.preparePlugin(MAIN_PLUGIN);
  expect(next.rootDir).toBe(`${home}_tmp`);
  expect(await manager.loadPluginInfoFromRootDir(rootDir!)).toMatchObject({ version: "1.1.0.20240201" });

  await FileUtils.deleteFile(next.rootDir!);
  (await developmentService()).world.store(Updates).plugins.length = 0;
  // The embedded build is expected, not 1.1.0: installing 1.2.0 replaced the record of 1.1.0,
  // although its files are still there.
  expect(await new PluginManager().preparePlugin(MAIN_PLUGIN)).toMatchObject({ version: "1.0.0.20240101" });
});

test("a build of a gray release is used only while its gray flag is set", async () => {
  await offer("1.1.0.20240201");
  // signing the device in fetches the clinic's gray flag
  await KIVApiNetwork.get("usercenter/list-clinic");
  // Only the beginning of the flag counts: "gray-7" gives 1, and with it the suffix "_gray" for
  // the directory.
  sharedPreferences.setString("grayFlag", "gray-7");
  const manager = new PluginManager();
  const gray = await manager.preparePlugin(MAIN_PLUGIN);
  expect(gray).toMatchObject({ rootDir: `${home}_gray`, grayFlag: 1 });

  (await developmentService()).world.store(Updates).plugins.length = 0;
  const served = async () => (await new PluginManager().preparePlugin(MAIN_PLUGIN)).version;
  sharedPreferences.setString("grayFlag", undefined);
  // With the flag unset this clears only the ordinary builds and directories, so the gray build
  // survives until its flag returns.
  await manager.clearPlugin(MAIN_PLUGIN);
  expect(await served()).toBe("1.0.0.20240101");
  // A different number is still a gray flag, so the build installed under "gray-7" is found again.
  sharedPreferences.setString("grayFlag", "gray-8");
  expect(await served()).toBe(gray.version);
  await manager.clearPlugin(MAIN_PLUGIN);
  expect(await served()).toBe("1.0.0.20240101");
  sharedPreferences.setString("grayFlag", undefined);
});

test("both bounds of a host range are included, and either may be missing", () => {
  // Taken off the prototype and called without an object, so versionMatch must not use "this".
  const { versionMatch } = PluginManager.prototype;
  // A missing last part counts as zero, which makes 2.9.0 equal to the upper bound 2.9.0.0000.
  expect(versionMatch("2.9.0", "2.9.0", "2.9.0.0000")).toBe(true);
  // Parts are compared as numbers: 10 is above 9, while as text "2.10.0" would sort below "2.9.0".
  expect(versionMatch("2.10.0", "2.9.0", undefined)).toBe(true);
  expect(versionMatch("2.10.0", undefined, "2.9.9")).toBe(false);
});
