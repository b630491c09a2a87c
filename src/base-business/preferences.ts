import { FileUtils } from "@/common-base-module/file-utils";
import { LogUtils } from "@/common-base-module/log";
import { PathUtils } from "./path-utils";
import { session } from "./session";

type Entries = ReadonlyMap<string, unknown>;

/** A changed entry without a value is removed. */
const merged = (entries: Entries, changes: Entries): Entries =>
  new Map([...new Map([...entries, ...changes])].filter(([, value]) => value !== undefined));

/** One file of settings. Stores with the same path share it, so that only one object writes the file. */
class PreferenceFile {
  private static readonly files = new Map<string, PreferenceFile>();

  static async open(path: string): Promise<PreferenceFile> {
    const file = PreferenceFile.files.get(path) ?? new PreferenceFile(path);
    PreferenceFile.files.set(path, file);
    await file.read();
    return file;
  }

  entries: Entries = new Map();
  /** What the file doesn't have yet. Only these entries are written: another window may have changed others. */
  private changes = new Map<string, unknown>();
  private writing: Promise<void> | undefined;

  private constructor(private readonly path: string) {}

  set(key: string, value: unknown): void {
    this.changes.set(key, value);
    this.entries = merged(this.entries, this.changes);
    this.write().catchIgnore();
  }

  /** Resolves when the file holds the latest entries. Changes made during a write are written in the next round. */
  write(): Promise<void> {
    this.writing ??= this.writeLatest();
    return this.writing;
  }

  private async writeLatest(): Promise<void> {
    // wait, so that all changes made in one go are written together
    await undefined;
    try {
      while (this.changes.size > 0) await this.writeChanges();
    } catch (error) {
      LogUtils.e("SharedPreferences.write error = ", error);
      throw error;
    } finally {
      this.writing = undefined;
    }
  }

  private async writeChanges(): Promise<void> {
    const { changes } = this;
    this.changes = new Map();
    try {
      const entries = merged((await this.readEntries()) ?? this.entries, changes);
      await FileUtils.writeAsString(this.path, JSON.stringify(Object.fromEntries(entries)));
      this.entries = merged(entries, this.changes);
    } catch (error) {
      this.changes = new Map([...changes, ...this.changes]);
      throw error;
    }
  }

  private async read(): Promise<void> {
    await this.write().catchIgnore();
    try {
      const entries = await this.readEntries();
      // changes that couldn't be written are newer than the file
      if (entries) this.entries = merged(entries, this.changes);
    } catch (error) {
      // better to start without settings than not at all
      LogUtils.e("SharedPreferences.load error = ", error);
    }
  }

  /** Undefined if the file is damaged. */
  private async readEntries(): Promise<Map<string, unknown> | undefined> {
    const text = (await FileUtils.fileExists(this.path)) ? await FileUtils.readAsString(this.path) : "{}";
    try {
      return new Map(Object.entries(JSON.parse(text)));
    } catch (error) {
      LogUtils.e("SharedPreferences: damaged file, error = ", error);
      return undefined;
    }
  }
}

/**
 * Small settings that are kept over a restart. They are read from memory, and each change is written to the file by
 * itself.
 */
export class SharedPreferences {
  private file: PreferenceFile | undefined;
  private loads = 0;

  /** Undefined while nobody is signed in whose settings these are: the store is then empty and writes nothing. */
  getSharedPreferencesFile(): Promise<string | undefined> {
    return FileUtils.getSharedPreferencesFile();
  }

  async load(): Promise<void> {
    const load = ++this.loads;
    const path = await this.getSharedPreferencesFile();
    const file = path ? await PreferenceFile.open(path) : undefined;
    // a later load for another clinic may already have finished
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

  /** Stores any JSON value; null or undefined removes the entry. */
  setObject(key: string, value: unknown): void {
    this.file?.set(key, value ?? undefined);
  }

  clear(): void {
    for (const key of this.file?.entries.keys() ?? []) this.file?.set(key, undefined);
  }

  /** Resolves when the file holds all changes; rejects when it can't be written. */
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

/**
 * Call it after each sign-in, sign-out and clinic switch: when `session` is up to date, but before subscribers are
 * told.
 */
export async function loadScopedPreferences(): Promise<void> {
  await Promise.all([employeeSharedPreferences.load(), clinicSharedPreferences.load(), chainSharedPreferences.load()]);
}
