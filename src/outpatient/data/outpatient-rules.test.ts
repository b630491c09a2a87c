/*
 * Checks when a completed visit stops being editable and which antimicrobial levels a doctor's
 * titles allow. Both parts work on fixed input, with the current time passed in, so the day of the
 * run doesn't matter.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PracticeInfoItem } from "./employee-profile";
import { AntimicrobialDrugConfig } from "./medicine/antimicrobial-drugs";
import { OutpatientLimitType } from "./outpatient-codes";
import { isEditWindowOver } from "./outpatient-limit";

/**
 * Months count from 0, so this is 1 March, ten minutes before midnight.
 */
const lateInTheEvening = new Date(2026, 2, 1, 23, 50);
const { withTheDay, withTheLastThreeDays, anyTime } = OutpatientLimitType;

// A window ends at midnight, not after 24 hours: one day is over 15 minutes later, at 00:05. Three
// days include 1 March itself, so 4 March 00:00 is too late.
test.each<[OutpatientLimitType | undefined, Date | undefined, Date, boolean]>([
  [withTheDay, lateInTheEvening, new Date(2026, 2, 1, 23, 59), false],
  [withTheDay, lateInTheEvening, new Date(2026, 2, 2, 0, 5), true],
  [withTheLastThreeDays, lateInTheEvening, new Date(2026, 2, 3, 23, 59), false],
  [withTheLastThreeDays, lateInTheEvening, new Date(2026, 2, 4), true],
  [anyTime, lateInTheEvening, new Date(2030, 0), false],
  // an unknown limit
  [2 as OutpatientLimitType, lateInTheEvening, new Date(2030, 0), false],
  [withTheDay, undefined, new Date(2030, 0), false],
])("%#: a finished sheet stays open for whole days", (limit, visited, now, isOver) => {
  expect(isEditWindowOver(limit, visited, now)).toBe(isOver);
});

test("a doctor may prescribe the antimicrobial levels for his titles, where the rules apply", () => {
  // Level 3 names no business and is in none of the results. Only the second rule lists business
  // 1, which leaves [2].
  const rules = [
    { availableBusiness: [0], availableTitles: ["232|副主任医师", "233|主治医师"], restrictedLevel: 1 },
    { availableBusiness: [0, 1], availableTitles: ["232|副主任医师"], restrictedLevel: 2 },
    { availableTitles: ["232|副主任医师"], restrictedLevel: 3 },
  ];
  const config = (enable: number) => JsonMapper.deserialize(AntimicrobialDrugConfig, { enable, rules });
  const practice = [JsonMapper.deserialize(PracticeInfoItem, { title: "232|副主任医师" })];
  expect(config(1).checkDoctorUseAntimicrobialTypes(practice)).toEqual([1, 2]);
  expect(config(1).checkDoctorUseAntimicrobialTypes(practice, 1)).toEqual([2]);
  // An empty list means that no level is allowed; undefined, as below, means that the rules are
  // switched off.
  expect(config(1).checkDoctorUseAntimicrobialTypes()).toEqual([]);
  expect(config(0).checkDoctorUseAntimicrobialTypes(practice)).toBeUndefined();
});
