import { host } from "@host";
import { gcm } from "@noble/ciphers/aes.js";
import { managedNonce } from "@noble/ciphers/utils.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";

export class EncryptUtils {
  /** Throws when the key is missing: a failed sign-in is better than a password sent in the clear. */
  static get passwordKey(): string {
    const key = host.settings.passwordKey;
    if (!key) throw new Error("The setting passwordKey is missing");
    return key;
  }

  static aesEncrypt(text: string, key: string): string {
    return bytesToHex(managedNonce(gcm)(sha256(utf8ToBytes(key))).encrypt(utf8ToBytes(text)));
  }
}
