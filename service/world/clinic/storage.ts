import { newId } from "../../ids";
import { digest } from "../../secrets";
import type { World } from "../world";

const hour = 60 * 60 * 1000;

export interface StoredFile {
  bytes: ArrayBuffer;
  type: string;
  /** the credential that has stored it */
  securityToken?: string | undefined;
}

/** The object storage, with files by bucket and key. Writing needs a credential, reading only the file's address. */
export class Storage {
  readonly bucket = "clinic-files";
  private readonly files = new Map<string, StoredFile>();
  private readonly credentials = new Map<string, { folder: string; expires: number }>();
  private readonly signKey = newId();

  constructor(private readonly world: World) {}

  /** Allows uploads into a folder for an hour. */
  issueCredential(folder: string) {
    const securityToken = newId();
    const expires = this.world.settings.now() + hour;
    this.credentials.set(securityToken, { folder, expires });
    return { accessKeyId: newId(), accessKeySecret: newId(), securityToken, expiration: new Date(expires) };
  }

  /**
   * Nobody replaces a stored file, such as the picture in a record. Only an upload whose answer was lost may come again.
   */
  accepts(securityToken: string | undefined, path: string): boolean {
    const credential = this.credentials.get(securityToken ?? "");
    if (!credential || credential.expires <= this.world.settings.now()) return false;
    const stored = this.files.get(path);
    if (stored && stored.securityToken !== securityToken) return false;
    return path.startsWith(`${this.bucket}/${credential.folder}/`);
  }

  write(path: string, file: StoredFile): void {
    this.files.set(path, file);
  }

  read(path: string): StoredFile | undefined {
    return this.files.get(path);
  }

  /** The query that signs an address for an hour. */
  signatureOf(path: string): string {
    const expires = this.world.settings.now() + hour;
    return `expires=${expires}&signature=${digest(this.signKey, `${expires}${path}`)}`;
  }

  isSigned(path: string, expires: string, signature: string | undefined): boolean {
    return signature === digest(this.signKey, expires + path) && Number(expires) > this.world.settings.now();
  }

  /** Stores a drawing to be used as a photo. Returns its address. */
  examplePicture(name: string, svg: string): string {
    const path = `${this.bucket}/examples/${name}.svg`;
    this.write(path, { bytes: new TextEncoder().encode(svg).buffer, type: "image/svg+xml" });
    return `/api/storage/${path}`;
  }
}
