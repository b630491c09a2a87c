/*
 * Reads and changes the online settings of doctors, and records who has read the CA service
 * agreement. A doctor changes the online status and the automatic hours through own, which starts
 * from the session's member. The prescription setting names its doctor in the request and goes
 * through memberOf, which searches the session's clinic. Values from the client pass through flag
 * or timeOfDay before they are stored.
 */
import { assignPresent } from "../../../src/common-base-module/merge";
import { area, body, found, ok, type ServiceContext, ServiceError } from "../../http";
import { OnlineDoctors } from "../../world/chat/online-doctors";
import { People } from "../../world/people/people";
import type { World } from "../../world/world";

/**
 * 1, "1" and true give 1. Everything else gives 0, including a missing value and other numbers
 * such as 2.
 */
const flag = (value: unknown): 0 | 1 => (Number(value) === 1 ? 1 : 0);

function timeOfDay(value: unknown): string | undefined {
  if (value === undefined || value === null) return undefined;
  // Needs two digits in each part and seconds as well: "09:30:00" and "23:59:59" pass, while
  // "9:30:00", "09:30" and "24:00:00" are refused.
  if (!/^([01]\d|2[0-3]):[0-5]\d:[0-5]\d$/.test(String(value))) throw new ServiceError(400, "时间格式不正确");
  return String(value);
}

/** A doctor's settings for online consultations. */
export function onlineDoctor(world: World) {
  const doctors = world.store(OnlineDoctors);
  const people = world.store(People);
  const own = (c: ServiceContext) => found(doctors.of(c.var.session.member), "您还不是网诊医生");
  // A missing id is looked up as empty text, so callers have to handle a member that isn't found.
  const memberOf = (c: ServiceContext, employeeId: string | undefined) =>
    people.member(employeeId ?? "", c.var.session.clinic.clinicId);

  return area()
    .get("/clinics/online-doctors/status", (c) => {
      const member = memberOf(c, c.req.query("doctorId"));
      // An unknown member gives an answer without a doctor here instead of an error, unlike the
      // routes that change something.
      return ok(c, member && doctors.of(member));
    })
    .put("/clinics/online-doctors/status", async (c) => {
      const { status } = await body(c);
      // Object.assign writes into the doctor object that own found and returns that same object,
      // so the answer carries the new status.
      return ok(c, Object.assign(own(c), { status: flag(status) }));
    })
    .put("/clinics/online-doctors/auto/config", async (c) => {
      const { autoOnlineEnable, autoOnlineStartTime, autoOnlineEndTime } = await body(c);
      // Both times are checked while this object is built, before own is called, so a malformed
      // time leaves the settings as they were.
      const changes = {
        autoOnlineEnable: flag(autoOnlineEnable),
        autoOnlineStartTime: timeOfDay(autoOnlineStartTime),
        autoOnlineEndTime: timeOfDay(autoOnlineEndTime),
      };
      return ok(c, assignPresent(own(c), changes));
    })
    .put("/clinics/online-doctors/prescription-use-ca", async (c) => {
      const { doctorId, prescriptionUseCa } = await body(c);
      // The two lookups fail with different messages: first for somebody outside this clinic, then
      // for a member who has no online doctor record.
      const member = found(memberOf(c, doctorId), "医生不存在");
      const doctor = found(doctors.of(member), "该成员不是网诊医生");
      return ok(c, Object.assign(doctor, { prescriptionUseCa: flag(prescriptionUseCa) }));
    })
    .get("/clinics/reminder/ca-service-agreement/read", (c) =>
      ok(c, { created: doctors.agreementRead(c.req.query("employeeId") ?? "") }),
    )
    .post("/clinics/reminder/ca-service-agreement/read", (c) =>
      // employees can only accept the agreement for themselves
      ok(c, { created: doctors.readAgreement(c.var.session.employee.id) }),
    );
}
