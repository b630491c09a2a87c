/*
 * Loads the histories of three example patients in pages of two and checks the paging, the order
 * and the sheets that the entries refer to. The host is reset and a manager signed in before the
 * test, and signed out after it.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { HospitalAgent } from "@/data/hospital/hospital-agent";
import { RevisitAgent } from "@/data/revisit/revisit-agent";
import { OutpatientAgent } from "@/outpatient/data/outpatient-agent";
import { RegistrationAgent } from "@/registration/data/registration-agent";
import { sheetMemberOf, type traceKinds } from "../history/trace-kinds";
import { CrmAgent } from "./crm-agent";
import type { PatientTrace } from "./patient-traces";

failOnLeaks();
beforeEach(async () => {
  resetHost();
  await signInAs("manager");
});
afterEach(signOut);

/**
 * The key type comes from `traceKinds`, so a kind added there without a loader here is a type
 * error.
 */
const sheetOf: Record<keyof typeof traceKinds, (id: string) => Promise<unknown>> = {
  outpatientId: (id) => OutpatientAgent.getOutpatientInvoiceDetail(id),
  revisitId: (id) => RevisitAgent.getRevisitRecordDetail(id),
  chargeSheetId: (id) => ChargeAgent.getChargeInvoiceDetail(id),
  registrationSheetId: (id) => RegistrationAgent.getRegistrationDetail(id),
  id: (id) => HospitalAgent.getHospitalizationInformation(id),
};

test("a patient's history is loaded page by page, and each entry opens its sheet", async () => {
  const kinds = new Set<string>();
  for (const { id } of [examplePatients.hypertensive, examplePatients.child, examplePatients.lakeside]) {
    const traces: PatientTrace[] = [];
    let total = 1;
    while (traces.length < total) {
      // The number of entries loaded so far is the next offset: a history of 5 is read at 0, 2 and
      // 4.
      const { result = [], totalCount = 0 } = (await CrmAgent.getPatientsTrace(id, traces.length, 2))!;
      // An empty page before the total is reached would keep the loop running for ever.
      expect(result.length).toBeGreaterThan(0);
      traces.push(...result);
      total = totalCount;
    }
    const times = traces.map(({ recordHappened }) => recordHappened!.getTime());
    // Compares the whole history, so the order must also hold across the borders of pages.
    expect(times).toEqual(times.toSorted((one, other) => other - one));
    for (const { actionAbstract = {} } of traces) {
      const member = sheetMemberOf(actionAbstract)!;
      expect(await sheetOf[member](actionAbstract[member]!)).toBeTruthy();
      kinds.add(member);
    }
  }
  // Together the three patients must cover the five kinds, or a loader above would go untried.
  expect(kinds.size).toBe(5);
});
