/*
 * Builds one timeline of a patient from five sources: visits, stays, bills, registrations and
 * follow-ups. Each source has a function that turns its records into the same shape, with the time
 * to sort by and a summary for the client. The handler joins them, sorts the newest first and only
 * then cuts out the requested page.
 */
import { format } from "date-fns";
import { RevisitStatus } from "../../../src/data/revisit/revisit-codes";
import { RegistrationStatusV2, RegistrationType } from "../../../src/registration/data/registration-codes";
import { area, found, type Json, ok, page } from "../../http";
import { total } from "../../money";
import { heldMoney, needPay, statusNames, statusOf } from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { Consultations } from "../../world/consultation/consultations";
import { FollowUps } from "../../world/patients/follow-ups";
import { HospitalStays } from "../../world/patients/hospital-stays";
import { type Patient, Patients } from "../../world/patients/patients";
import type { Clinic, Department, Member } from "../../world/people/people";
import { departmentOf, doctorOf, Registrations } from "../../world/registration/registrations";
import type { World } from "../../world/world";

/**
 * These numbers go to the client as `action`, so renumbering would change what it receives.
 */
enum PatientTraceAction {
  outpatient = 1,
  revisit = 2,
  charge = 3,
  registration = 4,
  hospital = 5,
}

interface Trace {
  id: string;
  action: PatientTraceAction;
  /**
   * The time that places the entry in the history; each source chooses its own.
   */
  recordHappened: Date;
  /**
   * Summary fields that differ by action.
   */
  actionAbstract: Json;
}

/** A patient's history: visits and stays in the whole chain, everything else only in the employee's clinic. */
export function patientTraces(world: World) {
  return area().get("/crm/patients/:patientId/trace", (c) => {
    const { clinic } = c.var.session;
    const patient = found(world.store(Patients).find(clinic.chainId, c.req.param("patientId")), "患者不存在");
    // The sort is stable, so entries with the same time keep the order of this list: a visit comes
    // before a bill of the same moment.
    const traces = [
      ...visits(world, patient),
      ...stays(world, patient),
      ...bills(world, clinic, patient),
      ...registrations(world, clinic, patient),
      ...followUps(world, clinic, patient),
    ].sort((one, other) => other.recordHappened.getTime() - one.recordHappened.getTime());
    // Paging has to come after the sort: which entries belong on the first page is known only once
    // all sources are joined.
    const { items, total: totalCount, ...range } = page(c, traces, 30);
    return ok(c, { ...range, totalCount, result: items });
  });
}

/**
 * Every visit in the history needs its diagnosis time, since the sort calls `getTime` on it.
 */
const visits = (world: World, patient: Patient): Trace[] =>
  world
    .store(Consultations)
    .historyOf(patient)
    .map(({ id, diagnosed, doctor, sheet }) => ({
      id,
      action: PatientTraceAction.outpatient,
      recordHappened: diagnosed!,
      actionAbstract: { outpatientId: id, ...staff(doctor), diagnosis: sheet.medicalRecord?.diagnosis },
    }));

/**
 * A stay is placed at its registration and does not move when the patient is discharged. The
 * summary's id is the order's, while the entry's own id is the stay's.
 */
const stays = (world: World, patient: Patient): Trace[] =>
  world
    .store(HospitalStays)
    .of(patient)
    .map(({ id, order, doctor, registered, discharged }) => ({
      id,
      action: PatientTraceAction.hospital,
      recordHappened: registered,
      actionAbstract: { id: order.id, ...staff(doctor), statusName: discharged ? "已出院" : "在院" },
    }));

/**
 * Patients are compared as objects, so this relies on sheets holding the very object that the
 * patient store returned. The fee is the money held plus what is still due: 80 held and 120 due
 * give 200. For a closed sheet, being closed takes the place of the payment status.
 */
const bills = (world: World, { clinicId }: Clinic, patient: Patient): Trace[] =>
  world
    .store(Charges)
    .list(clinicId, {})
    .filter((sheet) => sheet.patient === patient && !sheet.isNetworkDraft)
    .map((sheet) => ({
      id: sheet.id,
      action: PatientTraceAction.charge,
      recordHappened: sheet.created,
      actionAbstract: {
        chargeSheetId: sheet.id,
        totalFee: total([heldMoney(sheet), needPay(sheet)]),
        statusName: sheet.isClosed ? "已关闭" : statusNames[statusOf(sheet)],
      },
    }));

/**
 * Placed at the time of booking; the appointment itself is in `reserveTime`. Without a
 * cancellation the spread of `false` adds nothing, so `statusName` is absent.
 */
const registrations = (world: World, clinic: Clinic, patient: Patient): Trace[] =>
  world
    .store(Registrations)
    .list(clinic, { type: RegistrationType.outpatientRegistration })
    .filter(({ order }) => order.patient === patient)
    .map((registration) => ({
      id: registration.id,
      action: PatientTraceAction.registration,
      recordHappened: registration.created,
      actionAbstract: {
        registrationSheetId: registration.id,
        ...staff(doctorOf(registration), departmentOf(registration)),
        // the registration was cancelled
        ...(world.store(Registrations).statusOf(registration) === RegistrationStatusV2.refunded && {
          statusName: "已退号",
        }),
        reserveTime: `${format(registration.day, "yyyy-MM-dd")} ${registration.start}`,
      },
    }));

/** Only follow-ups that were carried out. */
const followUps = (world: World, clinic: Clinic, patient: Patient): Trace[] =>
  world
    .store(FollowUps)
    .ofPatient(clinic, patient)
    .flatMap(({ id, status, closed, target, executor }) => {
      const action = PatientTraceAction.revisit;
      const actionAbstract = { revisitId: id, target, executorName: executor.name };
      // Returning an empty list makes `flatMap` drop the follow-up, which filters and converts in
      // one pass. A visited one must have its closing time.
      return status === RevisitStatus.visited ? { id, action, recordHappened: closed!, actionAbstract } : [];
    });

/**
 * The department falls back to the doctor's first one, also when a caller passes undefined, as for
 * a registration without a department. Without a doctor and department both names are undefined.
 */
const staff = (doctor: Member | undefined, department: Department | undefined = doctor?.departments[0]) => ({
  doctorName: doctor?.employee.name,
  departmentName: department?.name,
});
