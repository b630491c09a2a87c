/*
 * Links a device's token to the employee who is signed in, in a map that both routes share, and
 * removes the link on request.
 */
import { area, body, ok, requiredText } from "../../http";
import { PushDevices } from "../../world/people/push-devices";
import type { World } from "../../world/world";

export function pushDevices(world: World) {
  const { devices } = world.store(PushDevices);
  return area()
    .post("/msg/xg/register", async (c) => {
      const { deviceToken, platform, pushChannel } = await body(c);
      const token = requiredText(deviceToken, "缺少设备标识");
      // A token has one entry, so the next employee to register the device takes it over.
      devices.set(token, { employeeId: c.var.session.employee.id, platform, pushChannel });
      return ok(c, { status: { code: 200 } });
    })
    .delete("/msg/xg/unregister", (c) => {
      const token = c.req.query("deviceToken") ?? "";
      // somebody else may have signed in on the device meanwhile
      if (devices.get(token)?.employeeId === c.var.session.employee.id) devices.delete(token);
      // The reply is the same whether or not an entry was removed.
      return ok(c, { status: { code: 200 } });
    });
}
