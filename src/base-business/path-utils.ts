/*
 * Builds the folder paths below the documents directory from the ids in the session, read anew at
 * each call. The module getters differ only in folder name and default arguments: all go through
 * getModuleRootDir, which takes the clinic or the chain as parent and creates the folder on
 * request. A missing id makes the call reject, so no path is ever built for a half-known session.
 */
import { FileUtils } from "@/common-base-module/file-utils";
import { session } from "./session";

/**
 * The client's folders. Each employee has one, with a folder for each clinic and chain in it, so that nobody sees
 * another's drafts.
 */
export class PathUtils {
  static getLoginEmployeeDataDir(): Promise<string> {
    return dataDir(session.employeeId);
  }

  static getLoginUserDataDir(): Promise<string> {
    return dataDir(session.employeeId, session.clinic?.clinicId);
  }

  /**
   * In a head office, where the clinic's id is the chain's, this is the same folder as the
   * clinic's.
   */
  static getLoginUserChainDataDir(): Promise<string> {
    return dataDir(session.employeeId, session.clinic?.chainId);
  }

  static getInventoryDir(createIfNotExists = true): Promise<string> {
    return PathUtils.getModuleRootDir(createIfNotExists, "inventory", true);
  }

  static getInventoryV2Dir(createIfNotExists = true): Promise<string> {
    return PathUtils.getModuleRootDir(createIfNotExists, "inventory_v2", true);
  }

  static getChargeInvoiceDir(createIfNotExists = true): Promise<string> {
    return PathUtils.getModuleRootDir(createIfNotExists, "charge_invoice", true);
  }

  static getExecuteInvoiceDir(createIfNotExists = true): Promise<string> {
    return PathUtils.getModuleRootDir(createIfNotExists, "execute_invoice", true);
  }

  static getOutpatientDir(createIfNotExists = true, clinicScope = true): Promise<string> {
    return PathUtils.getModuleRootDir(createIfNotExists, "outpatient", clinicScope);
  }

  static async getModuleRootDir(createIfNotExists: boolean, moduleName: string, clinicScope: boolean): Promise<string> {
    const root = await (clinicScope ? PathUtils.getLoginUserDataDir() : PathUtils.getLoginUserChainDataDir());
    const path = `${root}/${moduleName}`;
    // With false the path may lead to a folder that doesn't exist yet.
    if (createIfNotExists && !(await FileUtils.fileExists(path))) await FileUtils.createDir(path);
    return path;
  }
}

async function dataDir(...ids: (string | undefined)[]): Promise<string> {
  // Joining would turn a missing id into an empty segment: employee "lin" without a clinic would
  // get a path ending in "lin/".
  if (ids.some((id) => !id)) throw new Error("Nobody is signed in to a clinic: there is no data directory");
  return [await FileUtils.getDocPath(), ...ids].join("/");
}
