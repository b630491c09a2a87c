import { FileUtils } from "@/common-base-module/file-utils";
import { LogUtils } from "@/common-base-module/log";
import { PathUtils } from "./path-utils";
import { session } from "./session";

/** One file and its only writer: stores that lead to the same path share it. */
class PreferenceFile {
  private static readonly files = new Map<string, PreferenceFile>();

  static async open(path: string): Promise<PreferenceFile> {
    const file = PreferenceFile.files.get(path) ?? new PreferenceFile(path);
    PreferenceFile.files.set(path, file);
    await file.read();
    return file;
  }

  entries = new Map<string, unknown>();
  private changes = 0;
  private stored = 0;
  private writing: Promise<void> | undefined;
  /** false: nobody knows yet what the file holds, so nothing may replace it */
  private isRead = false;

  private constructor(private readonly path: string) {}

  change(apply: (entries: Map<string, unknown>) => void): void {
    apply(this.entries);
    this.changes++;
    this.write().catchIgnore();
  }

  /** Settles when the file holds the latest entries. Changes made while it writes share the next round. */
  write(): Promise<void> {
    this.writing ??= this.writeLatest();
    return this.writing;
  }

  private async writeLatest(): Promise<void> {
    // the changes of one turn go out together
    await undefined;
    try {
      while (this.stored !== this.changes) {
        if (!this.isRead) this.entries = new Map([...((await this.readEntries()) ?? []), ...this.entries]);
        const { changes } = this;
        await FileUtils.writeAsString(this.path, JSON.stringify(Object.fromEntries(this.entries)));
        this.stored = changes;
      }
    } catch (error) {
      LogUtils.e("SharedPreferences.write error = ", error);
      throw error;
    } finally {
      this.writing = undefined;
    }
  }

  private async read(): Promise<void> {
    await this.write().catchIgnore();
    const { changes } = this;
    try {
      const entries = await this.readEntries();
      // what could not be written, or changed meanwhile, is newer than the file
      if (entries && changes === this.changes && changes === this.stored) this.entries = entries;
    } catch (error) {
      // the app starts without its settings rather than not at all
      LogUtils.e("SharedPreferences.load error = ", error);
    }
  }

  /** Nothing if the file is damaged. */
  private async readEntries(): Promise<Map<string, unknown> | undefined> {
    const text = (await FileUtils.fileExists(this.path)) ? await FileUtils.readAsString(this.path) : "{}";
    this.isRead = true;
    try {
      return new Map(Object.entries(JSON.parse(text)));
    } catch (error) {
      LogUtils.e("SharedPreferences: damaged file, error = ", error);
      return undefined;
    }
  }
}

/** Small settings that outlive a start. Reads come from memory; every change reaches the file by itself. */
export class SharedPreferences {
  private file: PreferenceFile | undefined;
  private loads = 0;

  /** Nothing while there is nobody whose settings they are: then the store is empty and writes nothing. */
  getSharedPreferencesFile(): Promise<string | undefined> {
    return FileUtils.getSharedPreferencesFile();
  }

  async load(): Promise<void> {
    const load = ++this.loads;
    const path = await this.getSharedPreferencesFile();
    const file = path ? await PreferenceFile.open(path) : undefined;
    // a later load, for another clinic, may have been faster
    if (load === this.loads) this.file = file;
  }

  getString(key: string): string | undefined {
    const value = this.getObject(key);
    return typeof value === "string" ? value : undefined;
  }

  getInt(key: string): number | undefined {
    const value = this.getObject(key);
    return typeof value === "number" ? value : undefined;
  }

  getBool(key: string): boolean | undefined {
    const value = this.getObject(key);
    return typeof value === "boolean" ? value : undefined;
  }

  getObject<T = any>(key: string): T | undefined {
    return this.file?.entries.get(key) as T | undefined;
  }

  setString(key: string, value: string | null | undefined): void {
    this.setObject(key, value);
  }

  setInt(key: string, value: number | null | undefined): void {
    this.setObject(key, value);
  }

  setBool(key: string, value: boolean | null | undefined): void {
    this.setObject(key, value);
  }

  /** Any JSON value; none removes the entry. */
  setObject(key: string, value: unknown): void {
    this.file?.change((entries) => {
      if (value === undefined || value === null) entries.delete(key);
      else entries.set(key, value);
    });
  }

  clear(): void {
    this.file?.change((entries) => entries.clear());
  }

  /** Settles when the file holds all changes; rejects when it can't be written. */
  async commit(): Promise<void> {
    await this.file?.write();
  }
}

const FILE = "preferences.data";

export class EmployeeSharedPreferences extends SharedPreferences {
  override async getSharedPreferencesFile(): Promise<string | undefined> {
    return session.employeeId && `${await PathUtils.getLoginEmployeeDataDir()}/${FILE}`;
  }
}

export class ClinicSharedPreferences extends SharedPreferences {
  override async getSharedPreferencesFile(): Promise<string | undefined> {
    return session.employeeId && session.clinic?.clinicId && `${await PathUtils.getLoginUserDataDir()}/${FILE}`;
  }
}

export class ChainSharedPreferences extends SharedPreferences {
  override async getSharedPreferencesFile(): Promise<string | undefined> {
    return session.employeeId && session.clinic?.chainId && `${await PathUtils.getLoginUserChainDataDir()}/${FILE}`;
  }
}

export const sharedPreferences = new SharedPreferences();
export const employeeSharedPreferences = new EmployeeSharedPreferences();
export const clinicSharedPreferences = new ClinicSharedPreferences();
export const chainSharedPreferences = new ChainSharedPreferences();

/** Due after each change of who is signed in, once `session` tells it and before anybody is told. */
export async function loadScopedPreferences(): Promise<void> {
  await Promise.all([employeeSharedPreferences.load(), clinicSharedPreferences.load(), chainSharedPreferences.load()]);
}
