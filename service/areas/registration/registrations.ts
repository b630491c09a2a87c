/*
 * Serves the registration endpoints: listing and counting, opening and rebooking, sign-in,
 * withdrawal and continuation, and answering patients' requests. `requests` reads and checks what
 * the client sent, `store` holds the registrations and changes them, and `records` shapes most of
 * the answers, so a handler mainly joins these three. Where a booking is involved, it is built
 * before the store is called, so a body that `requests` refuses changes no registration. The two
 * opening routes share one function, and the two change routes take the same steps but answer
 * differently.
 */
import { isSameDay } from "date-fns";
import {
  PatientRegAuditStatus,
  RegistrationStatusV2,
  RegistrationType,
} from "../../../src/registration/data/registration-codes";
import { toDay } from "../../dates";
import { area, body, found, type Json, ok, page, type ServiceContext, ServiceError } from "../../http";
import { PatientOrders } from "../../world/patients/patient-orders";
import { registrationProducts } from "../../world/registration/registration-products";
import { type Registration, Registrations } from "../../world/registration/registrations";
import type { World } from "../../world/world";
import { namedPatient } from "../patients/patient-records";
import { RegistrationRecords } from "./registration-records";
import { RegistrationRequests } from "./registration-requests";

/**
 * The pre-diagnosis fields accepted from a body. A field that is not named here never reaches
 * `setPreDiagnosis`, so a new one has to be added to this list.
 */
const preDiagnosisNames = [
  ...["chiefComplaint", "presentHistory", "pastHistory", "physicalExamination", "epidemiologicalHistory"],
  ...["allergicHistory", "familyHistory", "personalHistory", "dentistryExaminations", "preDiagnosisAttachments"],
];
/**
 * Tests for undefined only, so a field left out of the body is absent from the result, while null
 * is passed on: `{ chiefComplaint: null, other: 1 }` gives `{ chiefComplaint: null }`.
 */
const preDiagnosisIn = (json: Json): Json =>
  Object.fromEntries(preDiagnosisNames.flatMap((name) => (json[name] === undefined ? [] : [[name, json[name]]])));

const { refunded, canceled, waitingSignIn, waitingSignInContacted, continueDiagnose } = RegistrationStatusV2;

/** Registrations and their further course. */
export function registrations(world: World) {
  const store = world.store(Registrations);
  const records = new RegistrationRecords(world, store);
  const requests = new RegistrationRequests(world);

  // The days are inclusive bounds handed to the store; the single-day route passes the same date
  // twice. The status is split off from the filter because it must not narrow the counts.
  const list = (c: ServiceContext, firstDay: string | undefined, lastDay: string | undefined) => {
    const { status, ...filter } = requests.filter(c);
    // Listed without the status, since the counts describe all registrations of the period while
    // `rows` and `totalCount` follow the requested status. If 4 of 10 registrations match, the
    // counts cover 10 and `totalCount` is 4.
    const all = store.list(c.var.session.clinic, { ...filter, firstDay, lastDay });
    const matching = status ? store.list(c.var.session.clinic, { ...filter, firstDay, lastDay, status }) : all;
    // without a chosen day, the next or latest registrations come first
    const { items, total, offset, limit } = page(c, firstDay ? matching : [...matching].reverse());
    const rows = items.map((one) => records.row(one));
    const { diagnosedCount, hadSignInCount, refundedCount, waitingDiagnoseCount, waitingSignInCount } =
      store.countsOf(all);
    const counts = { diagnosedCount, hadSignInCount, refundedCount, waitingDiagnoseCount, waitingSignInCount };
    return ok(c, { ...counts, offset, limit, totalCount: total, keyword: filter.keyword, rows });
  };

  // Both opening routes end here. The checks on day and patient come before `store.open`, so a
  // refused request leaves no registration behind.
  const open = (c: ServiceContext, json: Json) => {
    const { clinic, employee } = c.var.session;
    const booking = requests.booking(c, json);
    if (json.signIn && !isSameDay(booking.day, world.now())) throw new ServiceError(400, "只有当天的预约可以直接签到");
    const patient = namedPatient(world, clinic, json);
    if (!patient) throw new ServiceError(400, "请选择患者");
    const { therapyAppointment, outpatientRegistration } = RegistrationType;
    // Anything but an exact match, including a missing type, opens an outpatient registration.
    const type = json.registrationType === therapyAppointment ? therapyAppointment : outpatientRegistration;
    const registration = store.open(clinic, type, patient, booking, employee);
    store.setPreDiagnosis(registration, preDiagnosisIn(json));
    // Signs in only if opening has not already done so, which keeps `signIn` from running twice.
    if (json.signIn && !registration.signedIn) store.signIn(registration);
    return ok(c, records.detail(registration));
  };

  return (
    area()
      .get("/registrations/itemlist", (c) => list(c, c.req.query("date"), c.req.query("date")))
      .get("/registrations/query/quick-list", (c) => list(c, c.req.query("start"), c.req.query("end")))
      .get("/registrations/query/list/patientOrder/:orderId", (c) => {
        // Orders are looked up by chain, not by clinic, so an order from another clinic of the
        // same chain is found too.
        const order = world.store(PatientOrders).find(c.var.session.clinic.chainId, c.req.param("orderId"));
        const wanted = c.req.query("registrationType");
        // The query value is text and the stored type a number, hence the conversion; without the
        // parameter every type is kept.
        const rows = store
          .ofOrder(found(order, "就诊单不存在"))
          .filter(({ type }) => !wanted || type === Number(wanted));
        return ok(c, {
          rows: rows.map((one) => {
            const { doctorId, statusName } = records.line(one);
            return { registrationType: one.type, registrationSheetId: one.id, doctorId, statusName };
          }),
        });
      })

      // by order numbers, and with the upgraded registration
      .post("/registrations", async (c) => open(c, await body(c)))
      .put("/registrations/:id", async (c) => {
        const registration = requests.changeable(c);
        // The current registration goes along as the third argument, so the booking is read in
        // relation to what is already there, unlike in `open`, where none exists yet.
        store.change(registration, requests.booking(c, await body(c), registration), c.var.session.employee);
        return ok(c);
      })
      .post("/registrations/manage", async (c) => {
        const json = await body(c);
        // Only this route insists on a doctor before opening; the plain route above leaves that to
        // `requests.booking`.
        if (!json.registrationFormItem?.doctorId) throw new ServiceError(400, "请选择医生");
        return open(c, json);
      })
      .put("/registrations/manage/:id", async (c) => {
        const registration = requests.changeable(c);
        store.change(registration, requests.booking(c, await body(c), registration), c.var.session.employee);
        return ok(c, { isSuccess: 1 });
      })
      .put("/registrations/manage/:id/pre-diagnosis", async (c) => {
        store.setPreDiagnosis(requests.registration(c), preDiagnosisIn(await body(c)));
        return ok(c, { isSuccess: 1 });
      })
      .put("/registrations/manage/:id/signin", (c) => {
        const registration = requests.registration(c);
        store.signIn(registration);
        return ok(c, records.detail(registration));
      })
      .put("/registrations/manage/:id/status-v2", async (c) => {
        const registration = requests.changeable(c);
        // The target status selects the store operation: withdrawing takes the status and the
        // employee, the two waiting states differ only in the contacted flag, and continuing needs
        // no further data. Any other value is refused before the store is touched.
        const { targetStatus } = await body(c);
        if (targetStatus === refunded || targetStatus === canceled)
          store.withdraw(registration, targetStatus, c.var.session.employee);
        else if (targetStatus === waitingSignIn || targetStatus === waitingSignInContacted)
          store.setContacted(registration, targetStatus === waitingSignInContacted);
        else if (targetStatus === continueDiagnose) store.continue(registration);
        else throw new ServiceError(400, "不支持的挂号状态");
        return ok(c, records.detail(registration));
      })

      // requests from patients, which the clinic has to confirm
      .put("/registrations/manage/:id/audit", async (c) => {
        const registration = requests.registration(c);
        const json = await body(c);
        // The client names products by id, but the booking expects whole products. The ids are
        // taken out of the line and replaced by the matching products of the registration's clinic
        // and type: ids `[3, 9]` with only 3 on offer yield just product 3. Without ids the
        // products stay undefined instead of becoming an empty list.
        const { registrationProductIds: ids, ...line } = json.registrationFormItem ?? {};
        const products = registrationProducts(registration.clinic, registration.type);
        const registrationProductsNamed = ids && products.filter(({ id }) => ids.includes(id));
        // A booking is read only when the request is accepted as processed; for other answers the
        // store receives undefined, and the body needs no valid booking.
        const booking =
          json.auditStatus === PatientRegAuditStatus.processed
            ? requests.booking(
                c,
                { ...json, registrationFormItem: { ...line, registrationProducts: registrationProductsNamed } },
                registration,
              )
            : undefined;
        store.answer(registration, json.auditStatus, booking, c.var.session.employee);
        return ok(c);
      })
      .get("/registrations/query/apply-audit", (c) =>
        ok(c, { rows: store.requestsOf(c.var.session.clinic).map(requestRecord) }),
      )
      .get("/registrations/query/patient/:patientId/wait-audit/nearest-created", (c) => {
        // Takes the first match in the order in which `requestsOf` returns the requests, so the
        // result depends on that order.
        const waiting = store
          .requestsOf(c.var.session.clinic)
          .find(
            ({ request, order }) =>
              request === PatientRegAuditStatus.pending && order.patient.id === c.req.param("patientId"),
          );
        // Having no pending request is a normal answer, not an error, so the client gets null.
        if (!waiting) return ok(c, null);
        const { registrationProducts: products } = waiting.details;
        return ok(c, { ...requestRecord(waiting), registrationProducts: products });
      })

      .get("/registrations/:id", (c) => ok(c, records.detail(requests.registration(c))))
  );

  // A flat record of one request, put together from the registration itself and from its line in
  // `records`. The same id is sent under two names, `id` and `registrationSheetId`.
  function requestRecord(registration: Registration): Json {
    const { id, type, clinic, order, request, created } = registration;
    const line = records.line(registration);
    const { departmentId, departmentName, doctorId, doctorName, orderNo, isReserved, statusV2 } = line;
    return {
      departmentId,
      departmentName,
      doctorId,
      doctorName,
      orderNo,
      isReserved,
      statusV2,
      id,
      registrationSheetId: id,
      registrationType: type,
      chainId: clinic.chainId,
      clinicId: clinic.clinicId,
      patientOrderId: order.id,
      patientId: order.patient.id,
      patientName: order.patient.name,
      reserveDate: toDay(registration.day),
      reserveStart: registration.start,
      reserveEnd: registration.end,
      applyAuditStatus: request,
      created,
    };
  }
}
