import { host } from "@host";
import { hmac } from "@noble/hashes/hmac.js";
import { sha256 } from "@noble/hashes/sha2.js";
import { bytesToHex, utf8ToBytes } from "@noble/hashes/utils.js";

export class SignService {
  /** Undefined when the service asks for no signature. */
  static generateSignature(url: string, token: string): { sign: string; ts: string } | undefined {
    const key = host.settings.signKey;
    if (!key) return undefined;
    const ts = String(Date.now());
    // URL parsers on the way replace an apostrophe by its escape, so sign the escape
    const path = url.replace(/^https?:\/\/[^/]*/, "").replaceAll("'", "%27");
    return { ts, sign: bytesToHex(hmac(sha256, utf8ToBytes(key), utf8ToBytes(`${ts}\n${token}\n${path}`))) };
  }
}
