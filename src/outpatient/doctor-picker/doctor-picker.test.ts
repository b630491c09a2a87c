import { beforeEach, expect, test } from "vitest";
import { signInAs } from "../../../host/testing/sign-in";
import { resetHost } from "../../../host/testing/toolkit";
import { newSheet } from "../invoice/bloc/new-sheet";
import { OutpatientPreference } from "./outpatient-preference";
import { handleReserveTimeRange } from "./reserve-time";

beforeEach(resetHost);

test.each([
  ["05:40", "06:00", "06:30"],
  ["09:00", "09:00", "09:30"],
  ["09:01", "09:15", "09:45"],
  ["09:30", "09:30", "10:00"],
  ["09:46", "10:00", "10:30"],
  ["22:40", "22:45", "23:00"],
  ["22:50", "23:00", "23:00"],
  ["23:50", "23:00", "23:00"],
])("who comes at %s is seen from %s to %s", (now, start, end) => {
  expect(handleReserveTimeRange(new Date(`2026-03-02T${now}:20`))).toEqual({ start, end });
});

test("the doctor who was chosen last is remembered for each clinic", async () => {
  await signInAs("manager", "riverside");
  expect(await OutpatientPreference.loadRecentSelectDoctor()).toBeUndefined();
  const doctor = { doctorId: "employee-lin", departmentId: "d", departmentName: "内科" };
  await OutpatientPreference.saveRecentSelectDoctor(doctor);
  expect(await OutpatientPreference.loadRecentSelectDoctor()).toEqual(doctor);
  await signInAs("manager", "lakeside");
  expect(await OutpatientPreference.loadRecentSelectDoctor()).toBeUndefined();
});

const doctors = [
  { doctorId: "employee-zeng", departmentId: "acupuncture" },
  { doctorId: "employee-lin", departmentId: "herbs" },
  { doctorId: "employee-lin", departmentId: "internal" },
];
test.each([
  ["doctor", undefined, doctors[1]],
  ["doctor", doctors[2], doctors[2]],
  ["doctor", doctors[0], doctors[1]],
  ["manager", doctors[2], doctors[2]],
  ["manager", undefined, {}],
  ["manager", { doctorId: "gone", departmentId: "herbs" }, {}],
] as const)("a new sheet of the %s, after %o", async (person, recent, expected) => {
  await signInAs(person, "riverside");
  const { doctorId, departmentId } = newSheet(doctors, recent);
  expect({ doctorId, departmentId }).toEqual(expected);
});
