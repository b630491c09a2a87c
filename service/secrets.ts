import { gcm } from "@noble/ciphers/aes.js";
import { managedNonce } from "@noble/ciphers/utils.js";
import { hmac } from "@noble/hashes/hmac.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, hexToBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { ServiceError } from "./http";

/** Signs a text with a key. Answers hex digits. */
export const digest = (key: string, text: string) => bytesToHex(hmac(sha256, utf8ToBytes(key), utf8ToBytes(text)));

/** Decrypts a password that a client has sent. Client and service share the key. */
export function readPassword(key: string | undefined, sent: unknown): string {
  if (!key) throw new ServiceError(500, "服务未设置密码密钥，请使用验证码登录");
  try {
    return new TextDecoder().decode(managedNonce(gcm)(sha256(utf8ToBytes(key))).decrypt(hexToBytes(String(sent))));
  } catch {
    // the page is older than the service's key
    throw new ServiceError(400, "密码无法识别，请刷新页面后重试");
  }
}
