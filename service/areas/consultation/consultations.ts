/*
 * Serves the doctors' queues and the whole course of a consultation sheet, from draft to finished
 * visit. A changing route first finds the consultation within the chain, then checks that the
 * clinic may change it and that its sheets are free, then checks what was sent, and only then
 * calls the store. ConsultationRecords turns the stored consultations into most of the answers.
 * The helpers at the top hold the checks that the routes share; they throw to refuse, so a route
 * that reaches its store call has passed them.
 */
import { PatientOrderLockType } from "../../../src/base-business/online-message/patient-order-lock-codes";
import { OutpatientInvoiceStatus } from "../../../src/outpatient/data/outpatient-codes";
import { RegistrationRevisitStatus } from "../../../src/registration/data/registration-codes";
import { area, body, found, type Json, ok, page, requireMembers, type ServiceContext, ServiceError } from "../../http";
import { requireDoctorsBargainingRight } from "../../world/charge/bargaining-rights";
import { OutsidePayments } from "../../world/charge/outside-payments";
import { partsOf } from "../../world/consultation/consultation-forms";
import { type Consultation, Consultations, type Visit } from "../../world/consultation/consultations";
import { requireOrdersInTime, requireRecordInTime } from "../../world/consultation/edit-windows";
import { type LockKey, PatientOrderLocks } from "../../world/patients/patient-order-locks";
import { PatientOrders } from "../../world/patients/patient-orders";
import { Patients } from "../../world/patients/patients";
import { isDoctor, type Member, People } from "../../world/people/people";
import { Registrations } from "../../world/registration/registrations";
import type { World } from "../../world/world";
import { namedPatient } from "../patients/patient-records";
import { RegistrationRequests } from "../registration/registration-requests";
import { ConsultationRecords } from "./consultation-records";
import { requireExecutedOrders } from "./executed-orders";
import { isOfClinic, requireOwnVisit } from "./own-visits";

/** The doctors' queues and consultation sheets. */
export function consultations(world: World) {
  const store = world.store(Consultations);
  const records = new ConsultationRecords(world);
  const chainId = (c: ServiceContext) => c.var.session.clinic.chainId;

  /**
   * A consultation that the clinic may read: its own, and any in the chain that has ended, as part of the patient's
   * history.
   */
  const readable = (c: ServiceContext, consultation: Consultation | undefined) =>
    consultation && (consultation.diagnosed || isOfClinic(c, consultation)) ? consultation : undefined;
  // A consultation that the clinic may not read is answered like one that doesn't exist.
  const consultationOf = (c: ServiceContext) =>
    found(readable(c, store.find(chainId(c), c.req.param("id"))), "门诊单不存在");
  const patientOf = (c: ServiceContext) =>
    found(world.store(Patients).find(chainId(c), c.req.param("patientId")), "患者不存在");

  /** Refuses a change to another clinic's visit, or if somebody else has locked one of the visit's sheets. */
  const requireChangeable = (c: ServiceContext, consultation: Consultation, ...keys: LockKey[]) => {
    requireOwnVisit(c, consultation);
    const { order, chargeSheetId = "" } = consultation;
    // Locks belong to the patient's order, so a draft without an order has none to check. The
    // employee is passed along because only the locks of others stand in the way.
    if (order) for (const key of keys) world.store(PatientOrderLocks).requireFree(order, key, c.var.session.employee);
    // otherwise the payment would arrive for a bill that no longer exists
    if (keys.includes(chargeSheet) && world.store(OutsidePayments).waitingFor(chargeSheetId))
      throw new ServiceError(400, "患者正在付款，请稍后再试");
  };
  // Used by requireChangeable above, which runs only when a request comes in, after this line has
  // been executed.
  const { outpatientSheet, chargeSheet } = PatientOrderLockType;

  // The doctor named in the request, or else the employee. Either must be a doctor in the clinic
  // of the session, so an employee who isn't one has to send a doctorId.
  const doctorOf = (c: ServiceContext, json: Json): Member => {
    const { clinic, employee } = c.var.session;
    const member = world.store(People).member(json.doctorId || employee.id, clinic.clinicId);
    if (!member || !isDoctor(member)) throw new ServiceError(400, "请选择接诊医生");
    return member;
  };
  const requireBargainingRight = (c: ServiceContext, sent: Json, known?: Consultation) => {
    const { clinic, employee } = c.var.session;
    // A known consultation is judged by the rules of its own clinic and against its present sheet.
    // For a new one there is no earlier sheet to compare with.
    requireDoctorsBargainingRight(world, (known?.clinic ?? clinic).clinicId, { before: known?.sheet, sent }, employee);
  };
  // Turns a sent sheet into a visit for store.add or store.finish. All checks run before the
  // result exists, so a refused sheet leaves the consultation as it was.
  const visitOf = (c: ServiceContext, sheet: Json, known?: Consultation): Visit => {
    const doctor = doctorOf(c, sheet);
    requireBargainingRight(c, sheet, known);
    // Only an existing consultation can be too old to edit or have orders that were already
    // executed.
    if (known) {
      requireRecordInTime(world, known, sheet.medicalRecord);
      requireOrdersInTime(world, known, sheet);
      requireExecutedOrders(world, known, sheet);
    }
    const patient = namedPatient(world, c.var.session.clinic, sheet);
    if (!patient) throw new ServiceError(400, "请选择患者");
    return { patient, doctor, sheet };
  };

  return area()
    .get("/outpatients", (c) => {
      requireMembers(c.req.query(), "keyword", "offset", "limit", "tab");
      const { keyword, beginDate, endDate, tab } = c.req.query();
      const queue = store.queueOf(c.var.session.member, keyword, beginDate, endDate);
      // Sheets without isOnline count as 0, so tab=0 includes them and tab=1 gives the online
      // ones. Without a tab, the whole queue is shown.
      const wanted = tab ? queue.filter(({ sheet }) => (sheet.isOnline ?? 0) === Number(tab)) : queue;
      const { items, total, ...range } = page(c, wanted);
      const result = items.map((consultation) => records.row(consultation));
      // The total is counted after the tab was applied, so it fits the list that is being paged.
      return ok(c, { ...range, keyword, result, totalCount: total, currentTime: world.now() });
    })
    .post("/outpatients", async (c) => {
      const consultation = store.add(c.var.session.clinic, visitOf(c, await body(c)));
      return ok(c, records.sheet(consultation));
    })
    .post("/outpatients/draft", async (c) => {
      requireMembers(await body(c), "type");
      const { member } = c.var.session;
      // employees who aren't doctors choose the doctor on the sheet later
      const doctor = member && isDoctor(member) ? member : undefined;
      // The draft starts without a patient, and so without an order until one is entered.
      const { id, clinic } = store.open(c.var.session.clinic, { doctor });
      const { clinicId } = clinic;
      const departmentId = doctor?.departments[0]?.id;
      return ok(c, { id, chainId: chainId(c), clinicId, departmentId, doctorId: doctor?.employee.id });
    })
    .delete("/outpatients/draft/:id", (c) => {
      requireMembers(c.req.query(), "type");
      const consultation = consultationOf(c);
      requireChangeable(c, consultation, outpatientSheet);
      // The registration would otherwise remain without its consultation.
      if (consultation.sheet.registration) throw new ServiceError(400, "患者已挂号，请在挂号单上退号");
      store.remove(consultation);
      return ok(c);
    })
    .get("/outpatients/by-patient-order-id/:orderId", (c) => {
      const order = found(world.store(PatientOrders).find(chainId(c), c.req.param("orderId")), "就诊单不存在");
      // An unknown order is an error, but an order whose consultation is absent or not readable
      // gives null.
      const consultation = readable(c, store.findByOrder(order));
      return ok(c, consultation ? records.sheet(consultation) : null);
    })
    .get("/outpatients/history/:patientId", (c) => {
      requireMembers(c.req.query(), "offset", "limit");
      const { items, total, ...range } = page(c, store.historyOf(patientOf(c)), 40);
      return ok(c, { ...range, result: items.map((consultation) => records.sheet(consultation)), totalCount: total });
    })
    .get("/outpatients/patients/:patientId/revisit-status", (c) => {
      const patient = patientOf(c);
      const history = store.historyOf(patient);
      const { first, again } = RegistrationRevisitStatus;
      const { doctorId } = c.req.query();
      // Any earlier visit in the history makes the patient a returning one, whichever doctor it
      // was with. A patient who has only seen doctor B is "again" for doctor A too, but has no
      // lastDiagnosedTime there.
      const revisitStatus = history.length > 0 ? again : first;
      // fees depend on the last visit to the same doctor
      const last = history.find(({ doctor }) => !doctorId || doctor?.employee.id === doctorId);
      return ok(c, { patientId: patient.id, doctorId, revisitStatus, lastDiagnosedTime: last?.diagnosed });
    })
    .get("/patients/:patientId/pastHistory", (c) => ok(c, { pastHistory: patientOf(c).pastHistory }))
    .put("/outpatients/medical-record/:recordId", async (c) => {
      // The record is searched in the whole chain; requireChangeable then refuses the record of
      // another clinic's visit.
      const consultation = found(store.findByRecord(chainId(c), c.req.param("recordId")), "病历不存在");
      requireChangeable(c, consultation, outpatientSheet);
      const medicalRecord = await body(c);
      requireMembers(medicalRecord, "obstetricalHistory");
      requireRecordInTime(world, consultation, medicalRecord);
      store.change(consultation, { medicalRecord });
      return ok(c, consultation.sheet.medicalRecord);
    })
    .get("/outpatients/prescription/form/:formId/logistics-trace", (c) => {
      const formId = c.req.param("formId");
      const { sheet, diagnosed } = found(store.findByForm(chainId(c), formId), "处方不存在");
      // The form exists here, provided that findByForm looks through the same parts that partsOf
      // lists.
      const { deliveryInfo } = partsOf(sheet).get(formId)!;
      // in the examples, parcels are never sent
      const traces = deliveryInfo && diagnosed ? [{ time: diagnosed, content: "药房已接单，等待发货" }] : [];
      return ok(c, { companyName: deliveryInfo?.deliveryCompany?.name, traces });
    })
    .get("/outpatients/:id/abstract", (c) => ok(c, records.abstract(consultationOf(c))))
    .put("/outpatients/:id/attachments", async (c) => {
      const consultation = consultationOf(c);
      requireChangeable(c, consultation, outpatientSheet);
      const sent = await body(c);
      requireMembers(sent, "prescriptionAttachments", "outpatientSource");
      // Only the attachments are stored; the rest of the request is dropped.
      const { prescriptionAttachments } = sent;
      store.change(consultation, { prescriptionAttachments });
      return ok(c, records.sheet(consultation));
    })
    .put("/outpatients/:id/status", async (c) => {
      const change = await body(c);
      // The type has to be checked as well, because the enum also has its names as keys: the text
      // "visited" would pass the second test alone.
      if (typeof change.status !== "number" || !(change.status in OutpatientInvoiceStatus))
        throw new ServiceError(400, "不支持的接诊状态");
      const consultation = consultationOf(c);
      requireChangeable(c, consultation, outpatientSheet);
      // Members that weren't sent keep the sheet's present value, so a change of status alone
      // doesn't erase them.
      const { departmentId, consultantId = consultation.sheet.consultantId } = change;
      const { revisitStatus = consultation.sheet.revisitStatus } = change;
      const doctor = change.doctorId ? doctorOf(c, change) : undefined;
      // The appointment is handed over only while the visit has no diagnosis. Afterwards a sent
      // doctor is still checked and passed to setStatus, but registration and sheet stay as they
      // are.
      if (doctor && !consultation.diagnosed) {
        const { department, start, end } = new RegistrationRequests(world).wish(c, change);
        // late at night the client may send the same time as start and end
        const time = { start, end: end === start ? undefined : end };
        const visit = { doctor, department, departmentId: department?.id, revisitStatus, ...time };
        world.store(Registrations).handOver(consultation, visit, c.var.session.employee);
        store.change(consultation, { departmentId, consultantId, revisitStatus });
      }
      store.setStatus(consultation, change.status, doctor);
      return ok(c, records.status(consultation));
    })
    .put("/outpatients/:id/adjustment-price", async (c) => {
      const consultation = consultationOf(c);
      requireChangeable(c, consultation, outpatientSheet, chargeSheet);
      // The medical record is taken out, so a change of price can't alter it and needn't pass the
      // check of the time for editing records.
      const { medicalRecord, ...sheet } = await body(c);
      requireMembers(sheet, "clinicId");
      requireBargainingRight(c, sheet, consultation);
      // The sheet carries the ordered lines along with their prices, so the time limit for orders
      // applies here too.
      requireOrdersInTime(world, consultation, sheet);
      store.bargain(consultation, sheet);
      return ok(c, records.sheet(consultation));
    })
    .get("/outpatients/:id", (c) => ok(c, records.sheet(consultationOf(c))))
    .put("/outpatients/:id", async (c) => {
      const consultation = consultationOf(c);
      // Saving can change orders and prices, so the charge sheet must be free as well, unlike for
      // a change of the record or the attachments.
      requireChangeable(c, consultation, outpatientSheet, chargeSheet);
      // The visit is built and checked before finish is called, with the known consultation as the
      // state to compare with.
      store.finish(consultation, visitOf(c, await body(c), consultation));
      return ok(c, records.sheet(consultation));
    });
}
