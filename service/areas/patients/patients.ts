/*
 * Serves the calls with which a clinic searches, registers and corrects patients and keeps their
 * delivery addresses. A request body passes through patientDetails or deliveryAddress before it
 * reaches stored data, and patients leave again through patientRecord. Patient changes go through
 * the Patients store, while the address calls edit the deliveryAddresses array of the patient they
 * looked up, in place.
 */
import { area, body, found, type Json, ok, requiredText, type ServiceContext } from "../../http";
import { newId } from "../../ids";
import { patientSources } from "../../world/patients/example-patients";
import { patientTagGroups } from "../../world/patients/patient-tags";
import { type Patient, Patients } from "../../world/patients/patients";
import type { World } from "../../world/world";
import { requirePatientRights } from "../people/data-permissions";
import { memberRecord, patientDetails, patientRecord, sourceTree } from "./patient-records";

/** The chain's patients, their memberships and their delivery addresses. */
export function patients(world: World) {
  const store = world.store(Patients);
  // Looks up by the chain of the session's clinic, not by the clinic itself, so clinics of one
  // chain work on the same patients.
  const patientOf = (c: ServiceContext) =>
    found(store.find(c.var.session.clinic.chainId, c.req.param("patientId")), "患者不存在");
  // Searches only the given patient's list, so an address id that belongs to another patient is
  // not found.
  const addressOf = (c: ServiceContext, { deliveryAddresses }: Patient) =>
    found(
      deliveryAddresses.find(({ id }) => id === c.req.param("addressId")),
      "收货地址不存在",
    );

  return area()
    .get("/patients/query", (c) => {
      // The search returns its rows unpaged, so the total is simply their number.
      const rows = store.search(c.var.session.clinic, c.req.query("key"));
      return ok(c, { rows: rows.map((patient) => patientRecord(world, patient)), total: rows.length });
    })
    .get("/crm/patients/source/types", (c) => ok(c, sourceTree(world, c.var.session.clinic.chainId)))
    .get("/crm/sources/type", (c) =>
      ok(
        c,
        patientSources.map(({ id, name }) => ({ id, name })),
      ),
    )
    .get("/crm/patients/tags/type", (c) => ok(c, patientTagGroups))
    .get("/crm/patients/:patientId", (c) => ok(c, patientRecord(world, patientOf(c))))
    .post("/patients", async (c) => {
      const patient = store.register(c.var.session.clinic, patientDetails(world, await body(c)));
      return ok(c, patientRecord(world, patient));
    })
    .put("/patients/:patientId", async (c) => {
      // The rights check must come before store.change, because it compares the stored values with
      // the new ones.
      const [patient, details] = [patientOf(c), patientDetails(world, await body(c))];
      requirePatientRights(c.var.session.member, patient, details);
      return ok(c, patientRecord(world, store.change(patient, details)));
    })
    .get("/patients/:patientId/member", (c) => {
      const patient = patientOf(c);
      return ok(c, { ...patientRecord(world, patient), memberInfo: memberRecord(patient) });
    })
    .post("/patients/:patientId/deliveryInfo", async (c) => {
      // The id and the chain are set by the server, after the fields of the request.
      const address = { ...deliveryAddress(await body(c)), id: newId(), chainId: c.var.session.clinic.chainId };
      patientOf(c).deliveryAddresses.push(address);
      return ok(c, address);
    })
    .put("/patients/:patientId/deliveryInfo/:addressId", async (c) => {
      const address = addressOf(c, patientOf(c));
      // The checks in deliveryAddress run before the assignment, so a refused request leaves the
      // address as it was. An optional field that is missing from the request becomes undefined
      // instead of keeping its old value; id and chainId stay.
      return ok(c, Object.assign(address, deliveryAddress(await body(c))));
    })
    .delete("/patients/:patientId/deliveryInfo/:addressId", (c) => {
      const patient = patientOf(c);
      const address = addressOf(c, patient);
      // The address was just found in this same array, so indexOf cannot give -1, which would make
      // splice remove the last entry.
      patient.deliveryAddresses.splice(patient.deliveryAddresses.indexOf(address), 1);
      return ok(c, address);
    });
}

/** The address in a request, without the fees and the courier of the sheet on which it was edited. */
function deliveryAddress(json: Json) {
  // Only the fields named here get through. City and district may be missing, and an empty or
  // missing country code becomes "86".
  return {
    deliveryName: requiredText(json.deliveryName, "请填写收货人姓名"),
    deliveryMobile: requiredText(json.deliveryMobile, "请填写收货人手机号"),
    deliveryCountryCode: json.deliveryCountryCode || "86",
    addressProvinceId: requiredText(json.addressProvinceId, "请选择所在地区"),
    addressProvinceName: json.addressProvinceName,
    addressCityId: json.addressCityId,
    addressCityName: json.addressCityName,
    addressDistrictId: json.addressDistrictId,
    addressDistrictName: json.addressDistrictName,
    addressDetail: requiredText(json.addressDetail, "请填写详细地址"),
  };
}
