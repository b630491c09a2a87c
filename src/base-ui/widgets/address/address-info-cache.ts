import { FileUtils } from "@/common-base-module/file-utils";
import { CityInfo, DistrictInfo, ProvinceInfo } from "@/data/patient/patient";
import { ApiMixService } from "@/data/settings/api-mix-service";

/** Names by code, under the code of what they are part of. */
type AreaTable = Record<string, Record<string, string>>;

const countryCode = "100000";
/** stands on the wheels for "none yet" */
export const unchosen = "请选择";

function isAreaTable(value: unknown): value is AreaTable {
  return !!value && Object.keys((value as AreaTable)[countryCode] ?? {}).length > 0;
}

/** Every province, city and district. Read from the service once a run; a file bridges the time until its answer. */
export class AddressInfoCache {
  static _addressInfoCache: AreaTable | undefined;

  /** Nothing where files can't be kept. */
  static async getAddressDataFile(): Promise<string | undefined> {
    const folder = await FileUtils.getDocPath();
    return (await FileUtils.createDir(`${folder}/draft`)) ? `${folder}/area.json` : undefined;
  }

  static async getLocalAddressInfo(): Promise<void> {
    const path = await AddressInfoCache.getAddressDataFile();
    if (!path || !(await FileUtils.fileExists(path))) return;
    const table: unknown = JSON.parse(await FileUtils.readAsString(path));
    if (isAreaTable(table)) AddressInfoCache._addressInfoCache = table;
  }

  static async getPropertyAddressInfo(): Promise<void> {
    const table = await ApiMixService.getPropertyV3("global", "", "address.china").catchIgnore();
    if (!isAreaTable(table)) return;
    AddressInfoCache._addressInfoCache = table;
    AddressInfoCache.writeFile(JSON.stringify(table)).catchIgnore();
  }

  private static async writeFile(text: string): Promise<void> {
    const path = await AddressInfoCache.getAddressDataFile();
    if (path) await FileUtils.writeAsString(path, text);
  }

  /** Nothing when there is no table yet and the service can't be reached. */
  static async getAddressInfo(): Promise<AreaTable | undefined> {
    if (AddressInfoCache._addressInfoCache) return AddressInfoCache._addressInfoCache;
    // a broken file is as good as none: the service's table replaces it
    await AddressInfoCache.getLocalAddressInfo().catchIgnore();
    const refresh = AddressInfoCache.getPropertyAddressInfo();
    if (!AddressInfoCache._addressInfoCache) await refresh;
    return AddressInfoCache._addressInfoCache;
  }

  static async getProvincesInfoList(): Promise<ProvinceInfo[]> {
    if (!(await AddressInfoCache.getAddressInfo())) throw new Error("The areas could not be loaded");
    return AddressInfoCache.partsOf(countryCode, ProvinceInfo);
  }

  static async getCityList(provinceId: string | undefined): Promise<CityInfo[]> {
    return AddressInfoCache.partsOf(provinceId, CityInfo);
  }

  static async getDistrictInfoList(cityId: string | undefined): Promise<DistrictInfo[]> {
    return AddressInfoCache.partsOf(cityId, DistrictInfo);
  }

  /** In the order of the codes, as an object keeps whole numbers. Before a whole is chosen, one entry asks for it. */
  private static partsOf<T extends CityInfo>(code: string | undefined, Part: new () => T): T[] {
    if (!code) return [Object.assign(new Part(), { name: unchosen })];
    const parts = AddressInfoCache._addressInfoCache![code] ?? {};
    return Object.entries(parts).map(([id, name]) => Object.assign(new Part(), { id, name }));
  }
}
