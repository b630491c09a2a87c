/*
 * Tests how `RegistrationListViewBloc` filters, searches, follows new registrations and takes in
 * changes made elsewhere. Before each test the host is reset and a cashier signs in; the test then
 * creates its bloc with `open`, and `afterEach` disposes it. `choose` picks filters by their
 * titles through `createTabFilters`, as the page does. Changes are made through the agents or
 * posted by `colleague`, and the tests wait for the state to show them instead of for a fixed
 * time.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { examplePeople } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { emitHostEvent, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CommonFilterId } from "@/base-ui/widgets/filter/filters";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { PayMethod } from "@/charge/data/charge-codes";
import { CombinedPayItem } from "@/charge/data/payment/combined-pay-item";
import { ChargeRefundFormItem } from "@/charge/data/payment/payment-requests";
import { TimeUtils } from "@/common-base-module/time-utils";
import { DentistryAgent } from "../data/dentistry-agent";
import { RegistrationAgent } from "../data/registration-agent";
import { DEFAULT_DOCTOR_ID, RegistrationTabType, RegistrationType } from "../data/registration-codes";
import { RegistrationFormItem } from "../data/registration-records";
import {
  FilterModifyState,
  type RegistrationListOptions,
  RegistrationListViewBloc,
} from "./registration-list-view-bloc";
import { createTabFilters } from "./tab-filters";

failOnLeaks();

const type = RegistrationTabType.registration;
/**
 * Assigned by `open` and disposed once in `afterEach`, so each test must call `open` exactly once;
 * a second call would leave the first bloc undisposed.
 */
let bloc: RegistrationListViewBloc;
let colleague: Awaited<ReturnType<typeof signInAs>>;

beforeEach(async () => {
  resetHost();
  colleague = await signInAs("cashier");
});
afterEach(async () => {
  // The bloc goes first, so that it no longer reacts once the mocks are lifted and the user is
  // signed out.
  bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

const state = () => bloc.currentState;
/**
 * The list and the board have separate flags, and both must be down whichever of the two is shown.
 */
const loaded = () =>
  vi.waitFor(() => expect([bloc.innerState.list.loading, bloc.innerState.isKanbanLoading]).toEqual([false, false]));
const open = async (options: Partial<RegistrationListOptions> = {}) => {
  bloc = new RegistrationListViewBloc({ type, ...options });
  // Gives work queued by the constructor a turn, so that `loaded` isn't satisfied by flags that
  // haven't been raised yet.
  await Promise.resolve();
  await loaded();
  // The doctors have to be waited for separately, because `choose` looks for their names among the
  // filters. A search does without them.
  if (!options.searchMode) await vi.waitFor(() => expect(state().doctorList).not.toEqual([]));
};
const names = () => state().list.rows.map(({ patient }) => patient?.name);
/**
 * The titles are checked one after another on the same filters, and the bloc is asked once with
 * the combined selection. Each title must be on offer at that moment, so a doctor can only be
 * chosen after the list of doctors contains him.
 */
const choose = async (...titles: string[]) => {
  const filters = createTabFilters(type, state().filter, state().doctorList);
  for (const title of titles)
    filters.check(filters.filters.flatMap((group) => group.filters).find((item) => item.title === title)!);
  await bloc.requestChangeFilter(filters.getSelection());
  await loaded();
};
/**
 * 86,400,000 is the number of milliseconds in a day, so `inDays` 5 books for the same time of day
 * five days from now. An undefined `doctorId` books without a doctor.
 */
const register = (doctorId: string | undefined, inDays: number) => {
  const line = Object.assign(new RegistrationFormItem(), {
    doctorId,
    isReserved: 1,
    timeOfDay: "下午",
    reserveDate: new Date(Date.now() + inDays * 86_400_000),
  });
  return DentistryAgent.saveRegistrationManage({
    patient: { id: examplePatients.allergic.id },
    registrationFormItem: line,
  } as any);
};

test("a day's registrations are narrowed down by status and doctor", async () => {
  await open();
  expect(names()).toContain("郑浩然");
  await choose("待签");
  const waiting = state().list.rows.map(({ registrationFormItem }) => registrationFormItem?.statusName);
  // The filter for waiting patients lets two status names through. The set drops repetitions, and
  // both names must occur for the test to pass.
  expect(new Set(waiting)).toEqual(new Set(["待签到", "已联系"]));
  // Status, day and doctor change in a single request; resetting the status first keeps the
  // earlier choice from narrowing the result.
  await choose("全部状态", "明天", "林知远");
  expect(names()).toEqual(["何美玲"]);

  // the doctor stays chosen on a day when he doesn't work
  await choose("指定时间");
  // Builds the filters anew from the bloc's state, as the page does when the list reports a
  // change.
  const filters = createTabFilters(type, state().filter, state().doctorList);
  expect(filters.getEnableTitleNames()).toContain("林知远");
  // The ids of the third group must run on without gaps or repetitions: `others`, `others + 1`,
  // `others + 2` and so on.
  expect(filters.filters[2]!.filters.map(({ id }) => id)).toEqual(
    filters.filters[2]!.filters.map((_, index) => CommonFilterId.others + index),
  );
});

test("a new registration moves the list to its day and doctor", async () => {
  await open({ viewMode: true });
  const modified: FilterModifyState[] = [];
  // Collects only the states meant for the filter bar; the subscription ends with the bloc.
  bloc.state.subscribe((next) => next instanceof FilterModifyState && modified.push(next)).addToDisposableBag(bloc);
  await choose("林知远");
  const { id, registrationFormItem } = await register(examplePeople.travellingDoctor.id, 5);
  // `scrollToRegId` shows that the bloc has taken in the new registration, so the day and the
  // doctor can be checked right after it.
  await vi.waitFor(() => expect(state().scrollToRegId).toBe(id));
  expect(TimeUtils.formatDate(state().day)).toBe(TimeUtils.formatDate(registrationFormItem!.reserveDate));
  expect(state().filter.doctorId).toBe(examplePeople.travellingDoctor.id);
  // The doctors of the new day may come later than the filter, so the latest collected state is
  // looked at until it contains the chosen doctor.
  await vi.waitFor(() =>
    expect(modified.at(-1)?.doctorList.map((doctor) => doctor.id)).toContain(state().filter.doctorId),
  );

  // With all doctors chosen, a registration without a doctor leaves the doctor filter as it is,
  // although the list still moves to the new registration.
  await choose("全部医生");
  await register(undefined, 6);
  // The id of the second registration isn't kept, so a change away from the first one is the sign
  // to wait for.
  await vi.waitFor(() => expect(state().scrollToRegId).not.toBe(id));
  expect(state().filter.doctorId).toBe("");
  // "不指定医生" can only be chosen once the doctors include `DEFAULT_DOCTOR_ID`, hence the wait before
  // `choose`.
  await vi.waitFor(() => expect(state().doctorList.map((doctor) => doctor.id)).toContain(DEFAULT_DOCTOR_ID));
  await choose("不指定医生");
  expect(state().filter.doctorId).toBe(DEFAULT_DOCTOR_ID);
});

test("a search finds a patient's registrations of any day", async () => {
  await open({ searchMode: true });
  expect(names()).toEqual([]);
  // The spaces around the name must not matter, and two rows of the same patient are expected
  // because the day doesn't limit a search.
  await bloc.requestSearchPatient(" 何美玲 ");
  expect(names()).toEqual(["何美玲", "何美玲"]);
});

test.each([true, false])(
  "who comes back sees the therapy a colleague has booked meanwhile (board: %s)",
  async (viewMode) => {
    await open({ type: RegistrationTabType.appointment, viewMode });
    // Puts the board and the rows into one string, so the same check serves both modes.
    const shown = () => JSON.stringify([state().kanbanDetail, state().list.rows]);
    await colleague.post("registrations/manage", {
      registrationType: RegistrationType.therapyAppointment,
      patient: { name: "季小舟" },
      registrationFormItem: {
        doctorId: examplePeople.therapist.id,
        isReserved: 1,
        reserveDate: TimeUtils.formatDate(new Date()),
        reserveTime: { start: "21:00", end: "21:30" },
      },
    });
    // Makes sure that the booking hasn't arrived by another way, so that its appearance below can
    // be put down to the return to the foreground.
    expect(shown()).not.toContain("季小舟");
    emitHostEvent("appEnterForeground");
    await vi.waitFor(() => expect(shown()).toContain("季小舟"));
  },
);

test("an appointment shows as given back when a colleague has refunded its fee", async () => {
  await open();
  const { visitor } = examplePatients;
  // Looks the row up anew at each call, because an update can replace the rows. `isReserved` picks
  // the appointment if the patient has other registrations that day.
  const shown = () =>
    state().list.rows.find((one) => one.patient?.id === visitor.id && one.registrationFormItem!.isReserved)!;
  const { chargeSheet } = await RegistrationAgent.getRegistrationDetail(shown().id!);
  const { id, dataSignature, chargeForms, chargeSheetSummary } = chargeSheet!;
  // Gives back everything: all items of all forms, and the whole received fee in cash. The
  // signature is returned as it was read with the charge sheet.
  await ChargeAgent.putChargeInvoiceRefund(id!, {
    chargeForms: chargeForms!.map(({ id, chargeFormItems }) => ({
      id: id!,
      chargeFormItems: chargeFormItems!.map(ChargeRefundFormItem.from),
    })),
    dataSignature: dataSignature!,
    combinedPayItems: [new CombinedPayItem(PayMethod.payCash, undefined, chargeSheetSummary!.receivedFee)],
  });
  // The test never asks the bloc to reload, so the new status must reach the list through the
  // bloc's own updates.
  await vi.waitFor(() => expect(shown().registrationFormItem!.statusName).toBe("已退号"));
});

test("a failed update of the board is only shown if the user has asked for it", async () => {
  await open({ viewMode: true });
  // Kept to show at the end that a failed reload leaves the board in place.
  const board = state().kanbanDetail;
  vi.spyOn(RegistrationAgent, "getRegistrationKanban").mockRejectedValue(new Error("offline"));
  // Stands for a change that the user hasn't asked to see. The update it sets off fails, and the
  // state must stay without an error.
  RegistrationAgent.changeObserver.next(undefined);
  await vi.waitFor(() => expect(RegistrationAgent.getRegistrationKanban).toHaveBeenCalled());
  expect(state().kanbanError).toBeUndefined();
  // The same failure after a request by the user does set `kanbanError`, while the board already
  // loaded stays.
  await bloc.requestReload();
  await loaded();
  expect(state()).toMatchObject({ kanbanError: new Error("offline"), kanbanDetail: board });
});
