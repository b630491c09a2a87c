import { FileUtils } from "@/common-base-module/file-utils";
import { CityInfo, DistrictInfo, ProvinceInfo } from "@/data/patient/patient";
import { ApiMixService } from "@/data/settings/api-mix-service";

/** The names of areas by their code, grouped by the code of the area that contains them. */
type AreaTable = Record<string, Record<string, string>>;

const countryCode = "100000";
/** shown on the wheels while nothing is chosen */
export const unchosen = "请选择";

function isAreaTable(value: unknown): value is AreaTable {
  return !!value && Object.keys((value as AreaTable)[countryCode] ?? {}).length > 0;
}

/**
 * All provinces, cities and districts. They are read from the service once a run; until it answers, the file of an
 * earlier run is used.
 */
export class AddressInfoCache {
  static _addressInfoCache: AreaTable | undefined;

  /** Undefined on devices that can't store files. */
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

  /** Undefined if there is no table yet and the service can't be reached. */
  static async getAddressInfo(): Promise<AreaTable | undefined> {
    if (AddressInfoCache._addressInfoCache) return AddressInfoCache._addressInfoCache;
    // ignore a broken file: the service's table will replace it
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

  /**
   * The areas within `code`, ordered by their codes. Without a `code`, the list has one entry that asks the user to
   * choose.
   */
  private static partsOf<T extends CityInfo>(code: string | undefined, Part: new () => T): T[] {
    if (!code) return [Object.assign(new Part(), { name: unchosen })];
    const parts = AddressInfoCache._addressInfoCache![code] ?? {};
    return Object.entries(parts).map(([id, name]) => Object.assign(new Part(), { id, name }));
  }
}
