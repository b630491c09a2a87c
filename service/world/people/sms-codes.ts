import { randomBytes } from "@noble/hashes/utils.js";
import { ServiceError } from "../../http";
import type { World } from "../world";

const lifetime = 5 * 60 * 1000;

/**
 * Codes sent by SMS. Only the latest is valid, for one use, five minutes and five attempts, so that it can't be
 * guessed.
 */
export class SmsCodes {
  private readonly codes = new Map<string, { code: string; expires: number; triesLeft: number }>();

  constructor(private readonly world: World) {}

  /**
   * Sends a code. It is only valid for its purpose, so that a code that was requested for something else can't be
   * misused.
   */
  send(mobile: string, purpose = ""): void {
    const number = new DataView(randomBytes(4).buffer).getUint32(0) % 1e6;
    const code = String(number).padStart(6, "0");
    this.codes.set(purpose + mobile, { code, expires: this.world.settings.now() + lifetime, triesLeft: 5 });
    this.world.settings.sendSms(mobile, `验证码 ${code}，5分钟内有效`);
  }

  /** Accepts a code once. Refuses wrong and expired codes. */
  redeem(mobile: string, code: unknown, purpose = ""): void {
    const sent = this.codes.get(purpose + mobile);
    if (!sent) throw new ServiceError(400, "验证码错误");
    if (String(code ?? "").trim() !== sent.code) {
      if (--sent.triesLeft === 0) this.codes.delete(purpose + mobile);
      throw new ServiceError(400, "验证码错误");
    }
    this.codes.delete(purpose + mobile);
    if (sent.expires <= this.world.settings.now()) throw new ServiceError(400, "验证码已过期，请重新获取");
  }
}
