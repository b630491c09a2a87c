import { addDays } from "date-fns";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { RegistrationStatusV2 } from "@/registration/data/registration-codes";
import { RegistrationFormItem } from "@/registration/data/registration-records";
import { userCenter } from "@/user-center/user-center";
import { failOnLeaks } from "../../../host/testing/leaks";
import { signInAs, signOut } from "../../../host/testing/sign-in";
import { resetHost } from "../../../host/testing/toolkit";
import { examplePeople } from "../../../service/world/people/example-people";
import { TherapyRegistrationPageBloc } from "./therapy-registration-page-bloc";
import { upgradedRow } from "./therapy-rows";

failOnLeaks();
let bloc: TherapyRegistrationPageBloc;

beforeEach(async () => {
  resetHost();
  await signInAs("nurse");
});
afterEach(async () => {
  bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

test.each([true, false])("a therapist's day, with upgraded registrations %s", async (isUpgraded) => {
  vi.spyOn(userCenter, "isAllowedRegUpgrade", "get").mockReturnValue(isUpgraded);
  bloc = new TherapyRegistrationPageBloc();
  await vi.waitFor(() => expect(bloc.currentState.list.rows.length).toBeGreaterThan(0));
  const { list, counts, doctors } = bloc.currentState;
  const today = list.rows;
  expect(today).toHaveLength(counts[0]!);
  expect(new Set(today.map(({ isSignedIn }) => isSignedIn))).toEqual(new Set([true, false]));

  const therapist = doctors.find(({ doctorId }) => doctorId === examplePeople.therapist.id)!;
  await bloc.requestSwitchDoctor(therapist);
  expect(list.rows.every(({ description }) => description.includes(therapist.doctorName!))).toBe(true);
  await bloc.requestUpdateSearchDate(addDays(new Date(), 1));
  expect(list.rows).toHaveLength(bloc.currentState.counts[1]!);
  expect(list.rows.some(({ isSignedIn }) => isSignedIn)).toBe(false);
});

test("who never came to an appointment doesn't count as signed in", () => {
  const { signed, diagnosed, waitingSignInContacted, expired } = RegistrationStatusV2;
  const isSignedIn = (statusV2: RegistrationStatusV2) =>
    upgradedRow({ registrationFormItem: Object.assign(new RegistrationFormItem(), { statusV2 }) }).isSignedIn;
  expect([signed, diagnosed, waitingSignInContacted, expired].map(isSignedIn)).toEqual([true, true, false, false]);
});
