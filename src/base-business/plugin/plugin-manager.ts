import { Subject } from "rxjs";
import { DeviceUtils } from "@/base-ui/utils/device-utils";
import { Version } from "@/base-ui/utils/version";
import { Completer, TaskQueue } from "@/common-base-module/async";
import { type DownloadProgress, FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { UUIDGen } from "@/common-base-module/uuid";
import { ZipUtils } from "@/common-base-module/zip-utils";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { kivNetDelegate } from "@/net/kiv-net-delegate";
import { AppInfo } from "../app-info";
import { downloadChecked } from "../checked-download";
import { clinicMark } from "../clinic-cache";
import { environment } from "../environment";
import { KivPlatformMix } from "../native/kiv-platform-mix";
import { session } from "../session";
import { InstalledPluginInfo, kAssertSchema, PluginUpgradeInfo } from "./plugin-info";

export { InstalledPluginInfo, PluginUpgradeInfo };

/** the script bundle that contains this client */
export const MAIN_PLUGIN = "velmor-bundle";

const kPluginConfFile = "conf.json";
const kGraySuffix = "_gray";
const kPreSuffix = "_pre";
const kTag = "Plugin ";

interface PrepareRequest {
  completer: Completer<InstalledPluginInfo>;
  onProgress: DownloadProgress | undefined;
}

const compare = (version: string | undefined, other: string) => new Version(version).compareTo(new Version(other));
const hostIsBelow = (version: string) => compare(AppInfo.appVersion, version) < 0;

/**
 * Manages the builds of the script bundle: the one in the host's package, downloaded ones and those that the service
 * offers. A new build is used from the next start on.
 */
export class PluginManager {
  readonly pluginLoadStatusObserver = new Subject<InstalledPluginInfo>();
  /** loads, prepares and removes plugins, one task at a time */
  private readonly _workQueue = new TaskQueue();
  /** undefined until loaded for the current clinic */
  private _pluginUpgradeList: PluginUpgradeInfo[] | undefined;
  private readonly _embedPlugins = [MAIN_PLUGIN];
  private readonly _embedPluginList: InstalledPluginInfo[] = [];
  private _downloadPluginList: InstalledPluginInfo[] = [];
  private readonly _pendingPreparedPlugins = new Map<string, PrepareRequest[]>();
  private _hasLoadPluginList = false;

  init(): void {
    this._workQueue.schedule(() => this._loadUpgradeInfo());
    this._workQueue.schedule(() => this._loadPluginList());
    session.clinicChangeObserver.subscribe(() => {
      // each clinic has its own gray flag and therefore its own offers
      this._pluginUpgradeList = undefined;
    });
  }

  // ------------------------------------------------------------ builds on this device

  /**
   * The manifest of a build; undefined if the directory has none. Rejects when it is missing from the host's package.
   */
  async loadPluginInfoFromRootDir(rootDir: string): Promise<InstalledPluginInfo | undefined> {
    const text = rootDir.startsWith(kAssertSchema)
      ? await KivPlatformMix.getAssetAsString(`${rootDir.slice(kAssertSchema.length)}/${kPluginConfFile}`)
      : await FileUtils.readAsString(`${rootDir}/${kPluginConfFile}`).catchIgnore();
    return text ? JsonMapper.deserialize(InstalledPluginInfo, JSON.parse(text)) : undefined;
  }

  async pluginRootDir(name: string): Promise<string> {
    const [directory, alternative] = await this.places(name);
    return (await FileUtils.fileExists(alternative)) ? alternative : directory;
  }

  /** A plugin has two directories, so that a new build can be stored while the other one is running. */
  private async places(name: string): Promise<[directory: string, alternative: string]> {
    const suffix = ["", kGraySuffix, kPreSuffix][this._grayFlag()];
    const region = hostIsBelow("2.9.0") || environment.isGlobalEnv ? "" : `${environment.serverHostName}/`;
    const directory = `${await FileUtils.getPluginDir()}/${region}${name}${suffix}`;
    return [directory, `${directory}_tmp`];
  }

  /** Whether the best build of a plugin still has its files. */
  async pluginDirExists(name: string): Promise<boolean> {
    const best = this._getPluginByName(name);
    LogUtils.d(`${kTag}pluginDirExists:${JSON.stringify(best)}`);
    if (!best?.rootDir) return false;
    if (best.isLocalPlugin || (DeviceUtils.isOhos() && best.rootDir.startsWith("/"))) return true;
    LogUtils.d(`${kTag} pluginDirExists, rootDir = ${best.rootDir}`);
    // a build that was installed for another region doesn't count
    return (await this.places(name)).includes(best.rootDir) && FileUtils.fileExists(best.rootDir);
  }

  clearPlugin(name: string): Promise<void> {
    const done = new Completer();
    this._workQueue.schedule(() => done.resolve(this.remove(name)));
    return done.promise;
  }

  private async remove(name: string): Promise<void> {
    LogUtils.d(`${kTag}PluginManager.clearPlugin name = ${name}`);
    await this._loadPluginList();
    for (const rootDir of await this.places(name)) {
      LogUtils.d(`${kTag}PluginManager.clearPlugin name = ${name}, rootDir = ${rootDir}`);
      if (rootDir !== AppInfo.pwd) await FileUtils.deleteFile(rootDir).catchIgnore();
    }
    this.forget(name);
    await this._saveInstalledPluginInfo();
  }

  /** Drops the plugin's builds for the current gray flag. The others are kept for when their flag is set again. */
  private forget(name: string): void {
    const grayFlag = this._grayFlag();
    this._downloadPluginList = this._downloadPluginList.filter(
      (build) => build.name !== name || build.grayFlag !== grayFlag,
    );
  }

  /** Whether a host can run a build; both bounds are included. */
  versionMatch(version: string, minVersion: string | undefined, maxVersion: string | undefined): boolean {
    const ret =
      (!minVersion || compare(version, minVersion) >= 0) && (!maxVersion || compare(version, maxVersion) <= 0);
    LogUtils.d(
      `${kTag}versionMatch version = ${version}, minVersion = ${minVersion}, maxVersion = ${maxVersion}, ret = ${ret}`,
    );
    return ret;
  }

  private _grayFlag(): 0 | 1 | 2 {
    const flag = kivNetDelegate.grayFlag ?? "";
    if (hostIsBelow("2.2.0.0200")) return flag ? 1 : 0;
    if (flag.startsWith("gray")) return 1;
    return flag.startsWith("pre") ? 2 : 0;
  }

  private embedded(name: string): InstalledPluginInfo | undefined {
    return this._embedPluginList.find((build) => build.name === name);
  }

  private _getPluginByName(name: string): InstalledPluginInfo | undefined {
    const embedded = this.embedded(name);
    const grayFlag = this._grayFlag();
    const installed = this._downloadPluginList.find((build) => build.name === name && build.grayFlag === grayFlag);
    if (!embedded || !installed) return embedded ?? installed;
    return compare(embedded.version, installed.version ?? "") >= 0 ? embedded : installed;
  }

  // ------------------------------------------------------------ lists

  private async _loadPluginList(): Promise<void> {
    if (this._hasLoadPluginList) return;
    await this._loadInstalledPluginInfo().catch((error) => LogUtils.e(`${kTag}_loadInstalledPluginInfo `, error));
    await this._loadEmbedPluginInfo().catchIgnore();
    this._hasLoadPluginList = true;
  }

  private async _loadEmbedPluginInfo(): Promise<void> {
    LogUtils.d(`${kTag}loadEmbedPlugin`);
    for (const name of this._embedPlugins) {
      const rootDir = `${kAssertSchema}plugins/${name}`;
      const build = await this.loadPluginInfoFromRootDir(rootDir);
      if (build) this._embedPluginList.push(Object.assign(build, { rootDir, grayFlag: 0 }));
    }
  }

  private async _installedPluginDBFile(): Promise<string> {
    return `${await FileUtils.getPluginDir()}/installed_plugins.db`;
  }

  private async _loadInstalledPluginInfo(): Promise<void> {
    const file = await this._installedPluginDBFile();
    // the file doesn't exist before the first download
    if (!(await FileUtils.fileExists(file))) return;
    const builds: object[] = JSON.parse(await FileUtils.readAsString(file));
    this._downloadPluginList = builds.map((build) => JsonMapper.deserialize(InstalledPluginInfo, build));
  }

  private async _saveInstalledPluginInfo(): Promise<void> {
    LogUtils.d(`${kTag}_saveInstalledPluginInfo`);
    try {
      await FileUtils.writeAsString(await this._installedPluginDBFile(), JSON.stringify(this._downloadPluginList));
    } catch (error) {
      LogUtils.e(`${kTag}_saveInstalledPluginInfo `, error);
    }
  }

  /** After a failure the list stays undefined, so that the next preparation asks again. */
  private async _loadUpgradeInfo(): Promise<void> {
    if (!session.isLogin() || this._pluginUpgradeList) return;
    LogUtils.d(`${kTag}loadUpgradeInfo `);
    const isSameClinic = clinicMark();
    try {
      const offers = (await KIVApiNetwork.get<object[]>("plugin/latestPluginList")).map((offer) =>
        JsonMapper.deserialize(PluginUpgradeInfo, offer),
      );
      LogUtils.d(`${kTag}loadUpgradeInfo pluginList.length = ${offers.length}`);
      if (isSameClinic()) this._pluginUpgradeList = offers;
    } catch (error) {
      LogUtils.w(`${kTag}loadUpgradeInfo `, error);
    }
  }

  // ------------------------------------------------------------ preparation

  /**
   * Answers the build to run: the service's newer one, which is downloaded first, or the best one on this device. Calls
   * for a plugin that is already being prepared share the outcome.
   */
  preparePlugin(name: string, onProgress?: DownloadProgress): Promise<InstalledPluginInfo> {
    const request: PrepareRequest = { completer: new Completer(), onProgress };
    const waiting = this._pendingPreparedPlugins.get(name);
    if (waiting) {
      waiting.push(request);
    } else {
      this._pendingPreparedPlugins.set(name, [request]);
      this._workQueue.schedule(async () => {
        const result = await this.prepare(name).catch((error) => error);
        this._notifyPreparedResult(name, result);
      });
    }
    return request.completer.promise;
  }

  private async prepare(name: string): Promise<InstalledPluginInfo> {
    await this._loadUpgradeInfo();
    await this._loadPluginList();
    const present = (await this.pluginDirExists(name)) ? this._getPluginByName(name) : this.embedded(name);
    const offer = this.newerOffer(name, present?.version);
    if (offer) return this.install(name, offer);
    if (!present) throw new Error(`There is no build of ${name}`);
    return present;
  }

  private newerOffer(name: string, present = ""): PluginUpgradeInfo | undefined {
    let best: PluginUpgradeInfo | undefined;
    for (const offer of this._pluginUpgradeList ?? []) {
      if (offer.name !== name || !Version.isValid(offer.version)) continue;
      if (compare(offer.version, best?.version ?? present) <= 0) continue;
      if (this.versionMatch(AppInfo.appVersion, offer.hostMinVersion, offer.hostMaxVersion)) best = offer;
    }
    return best;
  }

  private async install(name: string, offer: PluginUpgradeInfo): Promise<InstalledPluginInfo> {
    const zipFile = await FileUtils.getTmpDir(`${UUIDGen.generate()}.zip`);
    try {
      await downloadChecked(offer, zipFile, (received, total) =>
        this._notifyPreparedPluginProgress(name, received, total),
      );
      // the clinic was changed meanwhile, and its gray flag may call for another build
      if (!this._pluginUpgradeList?.includes(offer)) throw new Error(`The offer of ${name} is out of date`);
      const unpacked = await this.unzipPlugin(zipFile, offer);
      const build = await this.loadPluginInfoFromRootDir(unpacked);
      const rootDir = await this.putInPlace(name, unpacked);
      const installed = Object.assign(build!, { rootDir, grayFlag: this._grayFlag(), region: offer.region });
      this.forget(name);
      this._downloadPluginList.push(installed);
      await this._saveInstalledPluginInfo();
      return installed;
    } finally {
      await FileUtils.deleteFile(zipFile).catchIgnore();
    }
  }

  /** Unpacks the build and answers its directory. */
  async unzipPlugin(zipFile: string, info: { name?: string; version?: string }): Promise<string> {
    LogUtils.d(`${kTag}unzipPlugin name = ${info.name}, zipFile = ${zipFile}`);
    const target = `${await this.pluginRootDir(info.name!)}_tmp2`;
    if (await FileUtils.fileExists(target)) await FileUtils.deleteFile(target);
    try {
      await ZipUtils.unzip(zipFile, target);
      const build = await this.loadPluginInfoFromRootDir(target);
      // an old build, offered as a new one, would bring its faults back
      if (build?.name === info.name && build?.version === info.version) return target;
    } catch (error) {
      LogUtils.e(`${kTag}unzipPlugin `, error);
    }
    await FileUtils.deleteFile(target).catchIgnore();
    return Promise.reject("解压失败");
  }

  /**
   * Moves the unpacked build to the directory that isn't in use: the running build still loads modules from its own.
   */
  private async putInPlace(name: string, unpacked: string): Promise<string> {
    const places = await this.places(name);
    const current = await this.pluginRootDir(name);
    const place = current === AppInfo.pwd ? places.find((path) => path !== current)! : current;
    if (await FileUtils.fileExists(place)) await FileUtils.deleteFile(place);
    await FileUtils.moveFile(unpacked, place);
    return place;
  }

  private _notifyPreparedPluginProgress(name: string, currentInBytes: number, totalInBytes: number): void {
    for (const { onProgress } of this._pendingPreparedPlugins.get(name) ?? [])
      onProgress?.(currentInBytes, totalInBytes);
  }

  private _notifyPreparedResult(name: string, result: unknown): void {
    const head = `PluginManager._notifyPreparedResult 插件${name}初始化结果:`;
    LogUtils.d(head + JSON.stringify(result));
    const waiting = this._pendingPreparedPlugins.get(name) ?? [];
    this._pendingPreparedPlugins.delete(name);
    for (const { completer } of waiting) {
      if (!(result instanceof InstalledPluginInfo)) {
        completer.reject(result);
        continue;
      }
      LogUtils.d(`${head}${result.name}, ${result.rootDir}`);
      // each caller gets his own copy
      completer.resolve(JsonMapper.deserialize(InstalledPluginInfo, result));
    }
    if (result instanceof InstalledPluginInfo)
      this.pluginLoadStatusObserver.next(JsonMapper.deserialize(InstalledPluginInfo, result));
  }
}

export const pluginManager = new PluginManager();
