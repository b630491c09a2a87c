import type { MiddlewareHandler } from "hono";
import { ServiceError, tokenOf } from "./http";
import { digest } from "./secrets";
import type { WorldSettings } from "./world/world";

const longestTransit = 10 * 60 * 1000;

/** If a key is set, refuses requests that weren't signed with it or are too old. */
export const checkSignature =
  ({ signKey, now }: WorldSettings): MiddlewareHandler =>
  async (c, next) => {
    if (signKey) {
      const sent = c.req.header("x-kiv-ts") ?? "";
      // URL parsers on the way may escape apostrophes, so both sides sign the escaped form
      const path = c.req.url.replace(/^https?:\/\/[^/]*/, "").replaceAll("'", "%27");
      const expected = digest(signKey, `${sent}\n${tokenOf(c) ?? ""}\n${path}`);
      if (c.req.header("x-kiv-sign") !== expected) throw new ServiceError(403, "请求签名不正确");
      if (!(Math.abs(now() - Number(sent)) < longestTransit)) throw new ServiceError(403, "请求已过期，请检查设备时间");
    }
    await next();
  };
