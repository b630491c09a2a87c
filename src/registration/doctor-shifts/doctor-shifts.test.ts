import { examplePeople } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Bloc } from "@/bloc/bloc";
import { RegistrationAgent } from "../data/registration-agent";
import { RegistrationAppointmentDoctorListPageBloc } from "./registration-appointment-doctor-list-page-bloc";
import { RegistrationDoctorShiftPageBloc } from "./registration-doctor-shift-page-bloc";

failOnLeaks();

let opened: Bloc;
beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
});
afterEach(async () => {
  opened.dispose();
  vi.restoreAllMocks();
  await signOut();
});

test("a department's doctors are listed by day, and further days follow", async () => {
  const bloc = new RegistrationAppointmentDoctorListPageBloc({});
  opened = bloc;
  await vi.waitFor(() => expect(bloc.currentState.loading).toBe(false));
  const first = [...bloc.currentState.doctorShiftsListByTime.keys()];
  expect(bloc.currentState.department.departmentName).toBe("中医科");
  expect(first).toEqual([...first].sort());
  bloc.requestLoadMoreDoctorShift();
  await vi.waitFor(() => expect(bloc.currentState.days).toBe(14));
  const days = [...bloc.currentState.doctorShiftsListByTime];
  expect(days.length).toBeGreaterThan(first.length);
  for (const [, doctors] of days) expect(doctors.map(({ doctorName }) => doctorName)).toEqual(["林知远"]);
});

test("a doctor's days come in ten pages at most; one that failed is asked for again", async () => {
  const doctor = { doctorId: examplePeople.doctor.id, doctorName: "林知远", departmentId: "" };
  const bloc = new RegistrationDoctorShiftPageBloc(doctor);
  opened = bloc;
  await vi.waitFor(() => expect(bloc.currentState.loading).toBe(false));
  const ask = async () => {
    bloc.requestLoadMoreShifts();
    await Promise.resolve();
    await vi.waitFor(() => expect(bloc.currentState.shiftsLoading).toBe(false));
  };
  const query = vi.spyOn(RegistrationAgent, "getDoctorShiftsListForApp");
  const before = bloc.currentState.shiftsList.length;
  query.mockRejectedValueOnce(new Error("offline"));
  await ask();
  expect(bloc.currentState).toMatchObject({ pageNo: 1, shiftsList: { length: before } });
  for (let page = 0; page < 12; page++) await ask();
  expect(bloc.currentState.pageNo).toBe(10);
  expect(query).toHaveBeenCalledTimes(10);
  const days = bloc.currentState.shiftsList.map(({ workingDate }) => workingDate?.getTime());
  expect(new Set(days).size).toBe(days.length);
});
