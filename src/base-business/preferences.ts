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

  private constructor(private readonly path: string) {}

  change(apply: (entries: Map<string, unknown>) => void): void {
    apply(this.entries);
    this.changes++;
    this.write().catch((error) => LogUtils.e("SharedPreferences.write error = ", error));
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
        const { changes } = this;
        await FileUtils.writeAsString(this.path, JSON.stringify(Object.fromEntries(this.entries)));
        this.stored = changes;
      }
    } finally {
      this.writing = undefined;
    }
  }

  private async read(): Promise<void> {
    await this.write().catch(() => {});
    const { changes } = this;
    const entries = await readEntries(this.path);
    // what could not be written, or changed meanwhile, is newer than the file
    if (changes === this.changes && changes === this.stored) this.entries = entries;
  }
}

/** A damaged file must not keep the app from starting: its settings begin anew. */
async function readEntries(path: string): Promise<Map<string, unknown>> {
  try {
    if (await FileUtils.fileExists(path))
      return new Map(Object.entries(JSON.parse(await FileUtils.readAsString(path))));
  } catch (error) {
    LogUtils.e("SharedPreferences.load error = ", error);
  }
  return new Map();
}

/** Small settings that outlive a start. Reads come from memory; every change reaches the file by itself. */
export class SharedPreferences {
  private file: PreferenceFile | undefined;
  private loads = 0;

  getSharedPreferencesFile(): Promise<string> {
    return FileUtils.getSharedPreferencesFile();
  }

  async load(): Promise<void> {
    const load = ++this.loads;
    const file = await PreferenceFile.open(await this.getSharedPreferencesFile());
    if (load === this.loads) this.file = file;
  }

  protected unload(): void {
    this.loads++;
    this.file = undefined;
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

/** Holds the settings of whoever is signed in: nobody, no settings. */
abstract class ScopedSharedPreferences extends SharedPreferences {
  abstract override getSharedPreferencesFile(): Promise<string>;
  protected abstract isAvailable(): boolean;

  override async load(): Promise<void> {
    if (this.isAvailable()) await super.load();
    else this.unload();
  }
}

export class EmployeeSharedPreferences extends ScopedSharedPreferences {
  protected override isAvailable(): boolean {
    return !!session.employee?.id;
  }

  override async getSharedPreferencesFile(): Promise<string> {
    return `${await PathUtils.getLoginEmployeeDataDir()}/preferences.data`;
  }
}

export class ClinicSharedPreferences extends ScopedSharedPreferences {
  protected override isAvailable(): boolean {
    return !!session.employee?.id && !!session.clinic?.clinicId;
  }

  override async getSharedPreferencesFile(): Promise<string> {
    return `${await PathUtils.getLoginUserDataDir()}/preferences.data`;
  }
}

export class ChainSharedPreferences extends ScopedSharedPreferences {
  protected override isAvailable(): boolean {
    return !!session.employee?.id && !!session.clinic?.chainId;
  }

  override async getSharedPreferencesFile(): Promise<string> {
    return `${await PathUtils.getLoginUserChainDataDir()}/preferences.data`;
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
