/*
 * Answers the query for a doctor's signing certificate with a fixed example whose dates move with
 * the world's clock. Doctors without one also get a successful reply, but with no body.
 */
import { addDays } from "date-fns";
import { toDay } from "../../dates";
import { area, ok } from "../../http";
import { examplePeople } from "../../world/people/example-people";
import type { World } from "../../world/world";

const validDays = 200;

/** The doctors' signing certificates as the regulator knows them. One doctor of the examples has one. */
export function doctorCertificates(world: World) {
  return area().get("/supervision/scca/doctor-ca-info", (c) => {
    const { doctorId } = c.req.query();
    if (doctorId !== examplePeople.doctor.id) return ok(c, { success: true, resultMsg: "未绑定证书" });
    // The offsets are -165 and 200 days from now, so the certificate spans 365 days and has
    // validDays left on whatever day it is asked for.
    const [caBeginDate, caEndDate] = [validDays - 365, validDays].map((days) => toDay(addDays(world.now(), days)));
    const certificate = { doctorId, status: 0, validDays, caBeginDate, caEndDate };
    return ok(c, { success: true, resultCode: 0, resultMsg: "成功", body: certificate });
  });
}
