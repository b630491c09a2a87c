import { ClinicNodeType } from "../../../src/user-center/clinic-codes";
import { area, ok, requiredText, type ServiceContext, ServiceError } from "../../http";
import { Properties, type PropertyScope } from "../../world/clinic/properties";
import { isManager } from "../../world/people/people";
import type { World } from "../../world/world";

/** The settings store: `property` answers a value inside its parent, `property/v3` the bare value. */
export function property(world: World) {
  const properties = world.store(Properties);
  const read = (c: ServiceContext) => {
    const { scope, ownerId, key } = addressed(c);
    return { scope, ownerId, key, value: properties.read(scope, ownerId, key) };
  };

  return area()
    .get("/property", (c) => {
      const { scope, ownerId, key, value } = read(c);
      return ok(c, { [key.split(".").at(-1)!]: value, scope, scopeId: ownerId });
    })
    .get("/property/v3", (c) => ok(c, read(c).value ?? null))
    .put("/property", async (c) => {
      const { scope, ownerId, key } = addressed(c);
      const isOwn = scope === "cli_emp";
      if (scope === "global" || (!isOwn && !isManager(c.var.session.member)))
        throw new ServiceError(403, "没有权限修改该设置");
      // a setting can be any JSON value, not only a record
      const value: unknown = await c.req.json().catch(() => {
        throw new ServiceError(400, "请求内容不是有效的JSON");
      });
      properties.write(scope, ownerId, key, value);
      return ok(c, value);
    })
    .get("/property/quorin-config", (c) =>
      ok(c, { isOpened: isInChain(c) ? 1 : 0, enables: { qrcode: 1, report: 1, myquorin: 1 } }),
    )
    .get("/property/wechat-pay-config", (c) => {
      const { clinicId, chainId, name } = c.var.session.clinic;
      const state = isInChain(c) ? 2 : 0;
      return ok(c, { clinicId, chainId, merchantShortName: name, weChatPaySwitch: state, jsapiPayStatus: state });
    });
}

/**
 * In the examples, the clinics of the chain have opened the patients' service and a merchant account, single clinics
 * haven't.
 */
const isInChain = ({ var: { session } }: ServiceContext) => session.clinic.nodeType !== ClinicNodeType.single;

/**
 * The setting that a request names. An empty id means the own clinic, chain or employee; settings of others are
 * refused.
 */
function addressed(c: ServiceContext): { scope: PropertyScope; ownerId: string; key: string } {
  const { clinic, employee } = c.var.session;
  const owners: Record<PropertyScope, string> = {
    clinic: clinic.clinicId,
    chain: clinic.chainId,
    cli_emp: `${clinic.clinicId}/${employee.id}`,
    global: "",
  };
  const scope = c.req.query("scope") ?? "";
  if (!Object.hasOwn(owners, scope)) throw new ServiceError(400, "设置的范围不正确");
  const ownerId = owners[scope as PropertyScope];
  if ((c.req.query("scopeId") || ownerId) !== ownerId) throw new ServiceError(403, "没有权限查看该设置");
  return { scope: scope as PropertyScope, ownerId, key: requiredText(c.req.query("key"), "缺少设置的名称") };
}
