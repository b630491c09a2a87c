import { DEFAULT_DOCTOR_ID, type RegistrationType } from "../../../src/registration/data/registration-codes";
import { area, ok, type ServiceContext } from "../../http";
import { isDoctor, People } from "../../world/people/people";
import { feeRecords, feeRulesOf } from "../../world/registration/registration-fees";
import { registrationProducts, remarkTemplates } from "../../world/registration/registration-products";
import { visitSources } from "../../world/registration/visit-sources";
import type { World } from "../../world/world";
import { RegistrationRequests } from "./registration-requests";

/** Registration fees, the services that can be booked, and the ways of booking. */
export function registrationPrices(world: World) {
  const requests = new RegistrationRequests(world);
  const own = (c: ServiceContext) => {
    const { chainId, clinicId } = c.var.session.clinic;
    return { chainId, clinicId };
  };
  const departmentIn = (c: ServiceContext) =>
    world.store(People).departments.find(({ id }) => id === c.req.query("departmentId"));

  return area()
    .get("/registrations/employee-registration-fees", (c) => {
      const doctors = world.store(People).staffOf(c.var.session.clinic.clinicId).filter(isDoctor);
      const rows = doctors.flatMap((doctor) =>
        doctor.departments.flatMap((department) => feeRecords(doctor, department)),
      );
      return ok(c, { rows });
    })
    .get("/registrations/employee-registration-fees/clinic/doctor/registration-fee", (c) => {
      const doctor = requests.doctor(c, c.req.query("doctorId"));
      const { registrationCategory, isDiffForRevisited, ...rule } = feeRulesOf(doctor)[0]!;
      const ids = { doctorId: doctor?.employee.id ?? DEFAULT_DOCTOR_ID, departmentId: departmentIn(c)?.id };
      return ok(c, { ...own(c), ...ids, ...rule });
    })
    .get("/registrations/employee-registration-fees/clinic/doctor/enable-categories", (c) => {
      const doctor = requests.doctor(c, c.req.query("doctorId"));
      const departments = departmentIn(c) ? [departmentIn(c)] : (doctor?.departments ?? [undefined]);
      return ok(c, {
        ...own(c),
        departmentId: departmentIn(c)?.id,
        employeeId: doctor?.employee.id,
        enableCategories: feeRulesOf(doctor).map(({ registrationCategory }) => registrationCategory),
        // the prices are in the doctors' own records
        registrationFees: departments.flatMap((department) =>
          feeRecords(doctor, department).map(({ regUnitPrice, revisitedRegUnitPrice, ...rule }) => rule),
        ),
      });
    })
    .get("/registrations/product/clinic", (c) =>
      ok(c, { rows: registrationProducts(c.var.session.clinic, requests.type(c)) }),
    )
    .get("/registrations/remark-templates", (c) => {
      const registrationType: RegistrationType = requests.type(c);
      const rows = remarkTemplates[registrationType].map((content, sort) => ({
        id: `remark-${registrationType}-${sort}`,
        ...own(c),
        registrationType,
        content,
        sort,
        disableDelete: 1,
        disableModify: 1,
      }));
      return ok(c, { rows });
    })
    .get("/patientorders/visit-source", (c) => ok(c, { rows: visitSources }));
}
