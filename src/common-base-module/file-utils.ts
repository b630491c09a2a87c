import { host } from "@host";

/** A file on the device, by its path. */
export class File {
  constructor(readonly path: string) {}
}

/** in bytes; `total` is 0 while it isn't known yet */
export type DownloadProgress = (received: number, total: number) => void;

const files = <T>(method: string, args?: object) => host.call<T>("Files", method, args);

export class FileUtils {
  static getDocPath(): Promise<string> {
    return files("documentPath");
  }

  static async getPluginDir(): Promise<string> {
    return existing(`${await FileUtils.getDocPath()}/plugins`);
  }

  static async getSharedPreferencesFile(): Promise<string> {
    return `${await FileUtils.getDocPath()}/share_preferences.dat`;
  }

  static async getTmpDir(fileName?: string): Promise<string> {
    const folder = await existing(await files<string>("temporaryPath"));
    return fileName ? `${folder}/${fileName}` : folder;
  }

  /** Replaces the file and makes missing folders. */
  static async writeAsString(path: string, text: string, encoding?: string): Promise<void> {
    await files("writeText", { path, text, ...(encoding && { encoding }) });
  }

  static readAsString(path: string, encoding?: string): Promise<string> {
    return files("readText", { path, ...(encoding && { encoding }) });
  }

  static readBytes(path: string): Promise<Uint8Array> {
    return files("readBytes", { path });
  }

  static fileExists(path: string): Promise<boolean> {
    return files("exists", { path });
  }

  /** Answers true also when the folder existed already, false when it can't be made. */
  static createDir(path: string): Promise<boolean> {
    return files<boolean>("createDirectory", { path }).catch(() => false);
  }

  /** Deletes a file, or a folder with everything in it. */
  static async deleteFile(path: string): Promise<void> {
    await files("delete", { path });
  }

  /** Moves a file, or a folder with everything in it. Fails when `to` exists. */
  static async moveFile(from: string, to: string): Promise<void> {
    await files("move", { from, to });
  }

  /** A failed download leaves no file behind. */
  static async download(url: string, path: string, onProgress?: DownloadProgress): Promise<void> {
    await files("download", { url, path, onProgress });
  }

  /** From the name's first dot on: ".tar.gz". A name that only begins with a dot has no extension. */
  static getFileExt(file: File | string): string | undefined {
    const name = lastSegment(typeof file === "string" ? file : file.path);
    const dot = name.indexOf(".");
    return dot > 0 ? name.slice(dot) : undefined;
  }

  static getFileNameAndExt(file: File | string): string {
    return lastSegment(typeof file === "string" ? file : file.path);
  }

  static fileNameFromURL(url: string): string {
    return lastSegment(url.replace(/[?#].*$/, "").replace(/^[a-z][a-z\d+.-]*:\/\/[^/]*/i, ""));
  }
}

const lastSegment = (path: string) => path.slice(path.lastIndexOf("/") + 1);

async function existing(folder: string): Promise<string> {
  if (!(await FileUtils.fileExists(folder))) await FileUtils.createDir(folder);
  return folder;
}
