// The development service: a small clinic that answers the client's calls as the real service would, kept in memory.
//
// `world/` and `areas/` have the same folders, one a subject. To add an area:
// 1. `world/patients/visits.ts`: a class that holds the records and their rules, made as `new Visits(world)`. Example
//    records go into its constructor; other stores are reached with `world.store(People)`.
// 2. `areas/patients/visits.ts`: a function of the world that gives `area().get("/visits/:id", (c) => ok(c, …))` and so
//    on. Paths are relative to the API root, without a slash at the end. A handler reads the request, asks the store
//    and shapes the reply; `areas/people/auth.ts` and `world/people/people.ts` are the models.
// 3. Name it in `areas/index.ts`, with those who may read it and those who may write it.
// At hand: `http.ts` (body, ok, page, found, ServiceError), `ids.ts`, `dates.ts`, `money.ts`, `pinyin.ts`,
// `world.now()`, `world.push.publish(event, data, { clinicId })`. Tests call the service through `testing.ts`.
//
// Only `server.ts`, `static.ts` and `forward.ts` may use Node: all the rest also runs in a browser.
import { Hono } from "hono";
import { bodyLimit } from "hono/body-limit";
import { getPath } from "hono/utils/url";
import { areas, openAreas, otherHosts } from "./areas/index";
import { type ServiceEnv, ServiceError, tokenOf } from "./http";
import type { PushHub } from "./push";
import { requireOneOf } from "./rights";
import { checkSignature } from "./signature";
import { hasClinic, Sessions } from "./world/people/sessions";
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
  const app = new Hono({ getPath: plainPath });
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
  for (const area of otherHosts) app.route("/", area(world));
  return { fetch: async (request) => app.fetch(request), push: world.push, world };
}

/** The client calls some paths with an extra slash, at the end or in the middle. */
const plainPath = (request: Request) =>
  getPath(request)
    .replace(/\/{2,}/g, "/")
    .replace(/(?<=.)\/$/, "");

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
  for (const { area, read, write } of areas) {
    const calls = area(world);
    for (const { method, path } of calls.routes)
      api.on(method, path, (c, next) => {
        requireOneOf(c, method === "GET" ? read : write);
        return next();
      });
    api.route("/", calls);
  }
  return api;
}
