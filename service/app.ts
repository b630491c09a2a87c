// The development service: a small clinic that answers the client's calls as the real service would, kept in memory.
//
// To add an area:
// 1. `world/<area>.ts`: a class that holds the area's records and its rules, `constructor(world: World)`. Other stores
//    are reached with `world.store(Other)`. Example records go into the constructor.
// 2. `areas/<area>.ts`: `export const area = (world: World) => area().get("/path", (c) => ok(c, data)) …`, with paths
//    relative to the API root. A handler reads the request, asks the store and shapes the reply; `auth.ts` is the model.
// 3. Name it in `areas/index.ts`.
// What most areas need: `http.ts` (body, ok, page, found, ServiceError), `ids.ts`, `dates.ts`, `money.ts`, `pinyin.ts`,
// `world.push.publish(event, data, { clinicId })`. Tests call it through `testing.ts`.
//
// Only `server.ts` and `static.ts` may use Node: all the rest also runs in a browser.
import { Hono } from "hono";
import { bodyLimit } from "hono/body-limit";
import { areas, openAreas } from "./areas/index";
import { type ServiceEnv, ServiceError, tokenOf } from "./http";
import type { PushHub } from "./push";
import { checkSignature } from "./signature";
import { hasClinic, Sessions } from "./world/sessions";
import { World, type WorldSettings } from "./world/world";

export const apiRoot = "/api/v2/mobile";
const largestBody = 4 * 1024 * 1024;

export interface Service {
  fetch(request: Request): Promise<Response>;
  push: PushHub;
  world: World;
}

export function createService(options: Partial<WorldSettings> = {}): Service {
  const world = new World({
    now: Date.now,
    log: (line) => console.log(line),
    sendSms: (mobile, text) => world.settings.log(`SMS to ${mobile}: ${text}`),
    ...options,
  });
  const app = new Hono();
  app.onError((error, c) => {
    const known = error instanceof ServiceError ? error : new ServiceError(500, "服务出错了，请稍后再试");
    if (known !== error) world.settings.log(`${c.req.method} ${c.req.path} failed: ${error.stack ?? error}`);
    const { code, message, detail } = known;
    return c.json({ error: { code, message, detail } }, known.status);
  });
  app.notFound((c) => {
    world.settings.log(`No area answers ${c.req.method} ${c.req.path}`);
    return c.json({ error: { code: 404, message: "接口不存在" } }, 404);
  });
  app.route(apiRoot, api(world));
  return { fetch: async (request) => app.fetch(request), push: world.push, world };
}

function api(world: World) {
  const sessions = world.store(Sessions);
  const api = new Hono<ServiceEnv>();
  api.use(
    bodyLimit({
      maxSize: largestBody,
      onError: () => {
        throw new ServiceError(413, "提交的内容过大");
      },
    }),
  );
  api.use(checkSignature(world.settings));
  for (const area of openAreas) api.route("/", area(world));
  api.use(async (c, next) => {
    const signIn = sessions.require(tokenOf(c));
    if (!hasClinic(signIn)) throw new ServiceError(403, "请先选择诊所");
    c.set("session", signIn);
    await next();
  });
  for (const area of areas) api.route("/", area(world));
  return api;
}
