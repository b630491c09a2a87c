import { IndexedDbStorage } from "./indexed-db";
import { type Entry, type FileStorage, type FileTransaction, MemoryStorage } from "./storage";

export const DOCUMENTS = "/documents";
export const TEMPORARY = "/temporary";
const roots = [DOCUMENTS, TEMPORARY];

/** Whether a path names a stored file, and not a picture of the plugin or a web address. */
export const isStoredPath = (path: string) => roots.some((root) => path.startsWith(`${root}/`));

let temporaryFiles = 0;
/** A new path for a file that the host creates. */
export const temporaryPath = (extension: string) => `${TEMPORARY}/${Date.now()}-${++temporaryFiles}.${extension}`;

const parentOf = (path: string) => path.slice(0, path.lastIndexOf("/"));

/** Gives each path one form, so that "/a//b/" and "/a/b" are the same file. */
export function normalizePath(path: string): string {
  const names = String(path).split("/");
  if (names[0] !== "" || names.includes("..")) throw new Error(`路径无效：${path}`);
  return `/${names.filter((name) => name && name !== ".").join("/")}`;
}

/** The device's files, stored in the browser. Each change is a transaction: a reader sees all of it or nothing. */
export class Files {
  private readonly addresses = new Map<string, Promise<string | undefined>>();

  constructor(private readonly storage: FileStorage) {}

  read(path: string): Promise<Blob> {
    return this.step("readonly", path, async (files, file) => {
      const entry = await files.get(file);
      if (entry instanceof Blob) return entry;
      throw new Error(`文件不存在：${path}`);
    });
  }

  write(path: string, content: Blob): Promise<void> {
    return this.writeAll([[path, content]]);
  }

  async writeAll(contents: [path: string, content: Blob | "directory"][]): Promise<void> {
    const entries = contents.map(([path, content]): [string, Entry] => [normalizePath(path), content]);
    await this.storage.run("readwrite", async (files) => {
      for (const [path, content] of entries) {
        const present = await files.get(path);
        if (present && (present === "directory") !== (content === "directory"))
          throw new Error(`路径已被占用：${path}`);
        await makeDirectory(files, parentOf(path));
        await files.set(path, content);
      }
    });
    for (const [path] of entries) this.forgetAddresses(path);
  }

  exists(path: string): Promise<boolean> {
    return this.step("readonly", path, async (files, file) => roots.includes(file) || !!(await files.get(file)));
  }

  createDirectory(path: string): Promise<void> {
    return this.step("readwrite", path, makeDirectory);
  }

  /** Deletes a file, or a directory with everything in it. */
  async delete(path: string): Promise<void> {
    await this.step("readwrite", path, async (files, file) => {
      if (!roots.includes(file) && !(await files.get(file))) throw new Error(`文件不存在：${path}`);
      for (const found of [file, ...(await files.below(file))]) await files.delete(found);
    });
    this.forgetAddresses(normalizePath(path));
  }

  async move(from: string, to: string): Promise<void> {
    const target = normalizePath(to);
    await this.step("readwrite", from, async (files, source) => {
      if (!(await files.get(source))) throw new Error(`文件不存在：${from}`);
      if ((await files.get(target)) || target.startsWith(`${source}/`)) throw new Error(`路径已被占用：${to}`);
      await makeDirectory(files, parentOf(target));
      for (const path of [source, ...(await files.below(source))]) {
        await files.set(target + path.slice(source.length), (await files.get(path))!);
        await files.delete(path);
      }
    });
    this.forgetAddresses(normalizePath(from));
  }

  /** An address under which the browser can show or play the file; undefined if it doesn't exist. */
  address(path: string): Promise<string | undefined> {
    const file = normalizePath(path);
    let address = this.addresses.get(file);
    if (!address) {
      address = this.read(file).then(URL.createObjectURL, () => {
        this.addresses.delete(file);
        return undefined;
      });
      this.addresses.set(file, address);
    }
    return address;
  }

  /** Waits for running writes, which would be lost when the page is left. */
  async settle(): Promise<void> {
    await this.exists("/").catch(() => {});
  }

  async wipe(): Promise<void> {
    for (const root of roots) await this.delete(root);
  }

  private async step<T>(
    mode: "readonly" | "readwrite",
    path: string,
    work: (files: FileTransaction, path: string) => Promise<T>,
  ): Promise<T> {
    const file = normalizePath(path);
    return this.storage.run(mode, (files) => work(files, file));
  }

  private forgetAddresses(changed: string): void {
    for (const [path, address] of this.addresses) {
      if (path !== changed && !path.startsWith(`${changed}/`)) continue;
      this.addresses.delete(path);
      address.then((url) => url && URL.revokeObjectURL(url));
    }
  }
}

/** In unit tests there is no browser database, so files are kept in memory. */
export const files = new Files(
  typeof indexedDB === "undefined" ? new MemoryStorage() : new IndexedDbStorage("clinic-files"),
);

async function makeDirectory(files: FileTransaction, path: string): Promise<void> {
  for (let directory = path; directory; directory = parentOf(directory)) {
    const entry = await files.get(directory);
    if (entry === "directory") return;
    if (entry) throw new Error(`路径已被占用：${directory}`);
    await files.set(directory, "directory");
  }
}
