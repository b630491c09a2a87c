/*
 * Answers which couriers serve a province, what delivery costs, and whether addresses lie in the
 * area that the clinic delivers to. The area comes from the clinic's properties and is read again
 * for each address checked. The requests only read data; a patient's addresses are returned with a
 * mark for each instead of being filtered.
 */
import { area, body, found, type Json, ok } from "../../http";
import { couriersTo, deliveryFeeTo, deliveryRule } from "../../world/charge/couriers";
import { Properties } from "../../world/clinic/properties";
import { Patients } from "../../world/patients/patients";
import type { Clinic } from "../../world/people/people";
import type { World } from "../../world/world";

/**
 * Compared with the `type` of the query, which arrives as text, so this has to be a string as
 * well.
 */
const withinScope = "1";

/** Delivery of medicines to patients. */
export function deliveries(world: World) {
  /** Whether the clinic delivers medicines of online consultations to the address. */
  const isInScope = ({ clinicId }: Clinic, address: Json): boolean => {
    const key = "treatOnline.dispensing.distributionScope";
    // A level that is not set matches everything: with only a province set, all its cities and
    // districts are in scope. Names are compared exactly.
    const { province, city, district } = world.store(Properties).read("clinic", clinicId, key) as Json;
    return (
      (!province || province === address.addressProvinceName) &&
      (!city || city === address.addressCityName) &&
      (!district || district === address.addressDistrictName)
    );
  };

  return area()
    .get("/charge/delivery/companies", (c) =>
      ok(c, { deliveryCompanies: couriersTo(c.req.query("addressProvinceId")) }),
    )
    .get("/charge/rule/express/available-companies", (c) =>
      ok(c, { companies: couriersTo(c.req.query("addressProvinceId")) }),
    )
    .get("/charge/rule/express/find-company", (c) => {
      // The first courier in the list is offered; if none serves the province, `deliveryCompany`
      // is undefined.
      const [deliveryCompany] = couriersTo(c.req.query("addressProvinceId"));
      const price = deliveryFeeTo(c.var.session.clinic, c.req.query());
      return ok(c, { id: "delivery-rule", name: "快递费", deliveryCompany, ruleInfo: deliveryRule, price, status: 1 });
    })
    .post("/charge/delivery/checkscope", async (c) =>
      ok(c, { isAvailable: isInScope(c.var.session.clinic, await body(c)) ? 1 : 0 }),
    )
    .get("/charge/delivery/address", (c) => {
      const { clinic } = c.var.session;
      const { patientId, type } = c.req.query();
      // a new patient has no addresses yet
      const patient = patientId && found(world.store(Patients).find(clinic.chainId, patientId), "患者不存在");
      // The area matters only for the type above. For any other, all addresses are marked as
      // available.
      const isAvailable = (address: Json) => type !== withinScope || isInScope(clinic, address);
      const addresses = patient ? patient.deliveryAddresses : [];
      return ok(c, { deliveryInfos: addresses.map((one) => ({ ...one, isAvailable: isAvailable(one) ? 1 : 0 })) });
    });
}
