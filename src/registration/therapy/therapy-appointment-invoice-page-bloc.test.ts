/*
 * Drives the bloc of the appointment sheet through booking, reopening and cancelling, and through
 * answers that get lost. Navigator, toasts and dialogs are replaced, so a call of pop means that
 * the page has closed, and a call of told means that an error dialog was shown. Each test opens
 * its sheets through opened, which waits for loading to end and registers the bloc for disposal
 * after the test. The clock stands on 10 March 2026, the day before the places that are booked.
 */
import { examplePeople } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { Range } from "@/base-ui/utils/collections";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { TherapyStatus } from "../data/therapy-codes";
import {
  type AppointmentSheetOptions,
  type State,
  TherapyAppointmentInvoicePageBloc,
} from "./therapy-appointment-invoice-page-bloc";
import { RequiredField } from "./therapy-sheet-bloc";

/**
 * The mock factories run before ordinary constants of this module are set, so what they use has to
 * be created in vi.hoisted.
 */
const { navigator, told } = vi.hoisted(() => ({ navigator: { pop: vi.fn() }, told: vi.fn() }));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: navigator }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: vi.fn(async () => true) } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// The bloc imports DialogIndex from this module too, so the real enum is passed through and its
// comparison with the answer still works.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  // Agrees to every question, which lets the cancellation below go ahead without a user.
  showQueryDialog: async () => DialogIndex.positive,
  showConfirmDialog: told,
}));

failOnLeaks();
const open: TherapyAppointmentInvoicePageBloc[] = [];

beforeEach(async () => {
  // Only Date is faked. Real timers keep running, which vi.waitFor and the bloc's asynchronous
  // steps may need. Months count from 0, so 2 is March.
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(2026, 2, 10, 8, 20) });
  resetHost();
  vi.clearAllMocks();
  await signInAs("cashier");
});
afterEach(async () => {
  // splice(0) empties the list while handing over its blocs, so none is disposed twice by a later
  // test.
  for (const bloc of open.splice(0)) bloc.dispose();
  await signOut();
  vi.useRealTimers();
});

const when = (bloc: TherapyAppointmentInvoicePageBloc, isSo: (state: State) => unknown) =>
  vi.waitFor(() => expect(isSo(bloc.currentState)).toBeTruthy());
async function opened(options: AppointmentSheetOptions): Promise<TherapyAppointmentInvoicePageBloc> {
  const bloc = new TherapyAppointmentInvoicePageBloc(options);
  open.push(bloc);
  await when(bloc, ({ loading }) => !loading);
  return bloc;
}
/** A place on the next day's board. */
const placeAt = (start: string) => ({
  doctorId: examplePeople.therapist.id,
  reserveDate: new Date(2026, 2, 11),
  reserveTime: new Range(start, "18:00"),
});

test("a free time of the board is booked once, however often the button is pressed", async () => {
  const bloc = await opened({ place: placeAt("10:15") });
  // 10:15 lies inside the cell that begins at 10:00, and cells are booked whole, so the
  // appointment starts at 10:00.
  expect(bloc.currentState.therapyRegistration).toMatchObject({ doctorName: "吴思源", reserveStart: "10:00" });
  const shown: string[] = [];
  // The field to scroll to is set in a single published state, so the states are collected from
  // before the button is pressed.
  const states = bloc.state.subscribe((state) => {
    if (state.focusKey) shown.push(state.focusKey);
  });
  bloc.requestFinishTherapyAppointment();
  await vi.waitFor(() => expect(shown).toEqual([RequiredField.patient]));
  states.unsubscribe();

  bloc.requestUpdatePatientInfo(JsonMapper.deserialize(Patient, { name: "季小舟", sex: "男" }));
  bloc.requestFinishTherapyAppointment();
  // The second press arrives while the first is still saving and must not send another booking.
  bloc.requestFinishTherapyAppointment();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalled());
  // This press comes after the page was told to close, when the bloc ignores it; pop therefore
  // stays at one call.
  bloc.requestFinishTherapyAppointment();
  expect(navigator.pop).toHaveBeenCalledOnce();
  expect(told).not.toHaveBeenCalled();

  // Opening by the id from the closing result takes the path for existing appointments, which
  // reads the sheet from the service.
  const sheet = await opened({ id: navigator.pop.mock.lastCall![0].id });
  expect(sheet.currentState).toMatchObject({ isCanSignIn: true, canWithdraw: true });
  expect(sheet.currentState.therapyRegistration.orderNoText).toMatch(/^\d\d号/);
  sheet.requestCancelPatientAppointment();
  await when(sheet, ({ therapyRegistration }) => therapyRegistration.status === TherapyStatus.canceled);
  expect(sheet.currentState.canWithdraw).toBe(false);
});

test.each([
  ["that somebody has", "09:00"],
  ["at which nobody works", "12:30"],
])("a time %s isn't taken over from the board", async (_, start) => {
  const { currentState } = await opened({ place: placeAt(start) });
  // The therapist is kept from the board although the time is refused, so the user only has to
  // choose another time.
  expect(currentState.therapyRegistration.doctorName).toBe("吴思源");
  expect(currentState.missingFields).toEqual([RequiredField.patient, RequiredField.time]);
});

test.each([
  ["without the appointment", async () => undefined],
  ["that is lost", () => Promise.reject(new Error("offline"))],
])("an answer %s makes no second booking", async (_, answer) => {
  const bloc = await opened({ place: placeAt("10:15") });
  bloc.requestUpdatePatientInfo(JsonMapper.deserialize(Patient, { name: "季小舟", sex: "男" }));
  // Kept before the spy is installed; calling KIVApiNetwork.post inside the mock would call the
  // mock again without end.
  const { post } = KIVApiNetwork;
  const sent = vi.spyOn(KIVApiNetwork, "post").mockImplementation(async (path, options) => {
    // The real request goes through first, so the booking exists and only its answer is replaced.
    await post.call(KIVApiNetwork, path, options);
    return answer() as any;
  });
  bloc.requestFinishTherapyAppointment();
  await vi.waitFor(() => expect(navigator.pop).toHaveBeenCalled());
  // A single post shows that the lost answer was not met by sending the booking again.
  expect(sent).toHaveBeenCalledOnce();
  expect(told).not.toHaveBeenCalled();
  // Puts the real post back for the tests that follow.
  vi.restoreAllMocks();
});
