/*
 * Checks the bloc that completes the patient and the person who fetches controlled medicines,
 * without drawing its page. The navigator and the patient search are replaced by mocks, so a test
 * reads the page's answer from the calls of pop and decides what a search finds. Patients come
 * from CrmAgent after signing in as a doctor. Every test sets the shared bloc variable, which is
 * disposed of afterwards before signing out.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { CrmAgent } from "@/patients/data/crm-agent";
import { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { detailsOfIdCard } from "../patient-edit/patient-rules";
import { JingMaPrescriptionRequiredPageBloc } from "./jing-ma-prescription-required-page-bloc";
import { nameNarcoticPeople } from "./narcotic-people";

/**
 * vi.mock is lifted above the imports, so the mocks that its factories use must be hoisted as
 * well.
 */
const { navigator, search } = vi.hoisted(() => ({ navigator: { pop: vi.fn() }, search: vi.fn() }));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("../patient-edit/patient-search-page", () => ({ PatientSearchPage: { show: search } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));

failOnLeaks();
let bloc: JingMaPrescriptionRequiredPageBloc;

beforeEach(async () => {
  resetHost();
  // Forgets earlier calls of pop; the tests look at whether it was called and at its last call.
  vi.clearAllMocks();
  await signInAs("doctor");
});
afterEach(async () => {
  bloc.dispose();
  await signOut();
});

const [first, second] = Object.values(examplePatients);
/**
 * A timer fires after the promise callbacks that are already waiting, which gives dispatched
 * events time to be handled.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test("both people are complete, and the patient's file is stored, before the page answers", async () => {
  const patientInfo = await CrmAgent.getPatientById(first!.id);
  bloc = new JingMaPrescriptionRequiredPageBloc({ patientInfo });
  // The agent is still an empty patient here, so confirming marks the errors and leaves the page
  // open.
  await bloc.requestConfirm();
  expect(navigator.pop).not.toHaveBeenCalled();
  expect(bloc.currentState.showErrorHint).toBe(true);
  expect(Object.keys(bloc.currentState.errorsOf("agentInfo"))).toEqual(["name", "idCard"]);

  bloc.requestChangeDetails("agentInfo", { name: "代办人", mobile: "13900000099" });
  // The birthday is read out of the card number: its digits 19970716 become 1997-07-16. The mobile
  // number of the step before must survive this.
  bloc.requestChangeDetails("agentInfo", detailsOfIdCard("330108199707160002"));
  bloc.requestChangeDetails("patientInfo", { mobile: "13900000088" });
  await settled();
  expect(bloc.currentState.agentInfo).toMatchObject({ birthday: "1997-07-16", mobile: "13900000099" });
  await bloc.requestConfirm();
  expect(navigator.pop).toHaveBeenCalledWith({
    patientInfo: expect.objectContaining({ id: first!.id, mobile: "13900000088" }),
    agentInfo: expect.objectContaining({ name: "代办人" }),
  });
  // Asks the service again, to prove that the change was stored and not merely answered.
  expect((await CrmAgent.getPatientById(first!.id)).mobile).toBe("13900000088");
  // the caller's record isn't changed
  expect(patientInfo.mobile).not.toBe("13900000088");
});

test("whoever was named to fetch the medicines can be corrected, and stays when the page is left", async () => {
  const sheet = JsonMapper.deserialize(OutpatientInvoiceDetail, {
    patient: await CrmAgent.getPatientById(first!.id),
    psychotropicNarcoticEmployee: { name: "代办人", idCard: "330108199707160002" },
  });
  // Plays the page for nameNarcoticPeople: it changes the name, then confirms or just waits, and
  // answers what pop was given.
  const rename = (confirms: boolean) =>
    nameNarcoticPeople(sheet, async (options) => {
      bloc = new JingMaPrescriptionRequiredPageBloc(options);
      bloc.requestChangeDetails("agentInfo", { name: "王芳" });
      await (confirms ? bloc.requestConfirm() : settled());
      bloc.dispose();
      // Without a confirmation pop wasn't called, so this is undefined, as when the page is left.
      return navigator.pop.mock.lastCall?.[0];
    });
  expect(await rename(false)).toBe(false);
  expect(sheet.psychotropicNarcoticEmployee?.name).toBe("代办人");
  expect(await rename(true)).toBe(true);
  const corrected = { name: "王芳", idCard: "330108199707160002", patient: { id: first!.id } };
  expect(sheet.psychotropicNarcoticEmployee).toMatchObject(corrected);
});

test("another patient comes with the whole file", async () => {
  bloc = new JingMaPrescriptionRequiredPageBloc({ patientInfo: undefined });
  // The search answers with an id alone, so the name that is expected below can only come from the
  // loaded file.
  search.mockResolvedValueOnce(Object.assign(new Patient(), { id: second!.id }));
  bloc.requestModifyPatient();
  // requestModifyPatient returns no promise, so the test polls until the file has arrived.
  await vi.waitFor(() => expect(bloc.currentState.patientInfo.name).toBe(second!.name));
});
