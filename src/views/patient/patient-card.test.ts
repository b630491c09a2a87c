/*
 * Checks two helpers on patients built from plain JSON: the number that is dialled, and the tag
 * names that the card shows.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { numberToDial } from "./call-patient";
import { tagNamesOf } from "./patient-card";

const patient = (json: object) => JsonMapper.deserialize(Patient, json);

test.each([
  [{ countryCode: "86", mobile: "13900000001" }, "13900000001"],
  [{ mobile: "13900000001" }, "+8613900000001"],
  [{ countryCode: "852", mobile: "61234567" }, "+85261234567"],
])("the number to dial: %o", (json, number) => {
  expect(numberToDial(patient(json))).toBe(number);
});

test("a patient's marks are named in the patient's order, as far as the clinic still has them", () => {
  const groups = [{ tags: [{ id: "a", name: "慢病管理" }] }, { tags: [{ id: "b", name: "需陪同" }] }, {}];
  // The tag `gone` is in no group and so yields no name, while `b` comes before `a` although the
  // groups list them the other way round.
  const tags = [{ tagId: "b" }, { tagId: "gone" }, { tagId: "a" }];
  expect(tagNamesOf(patient({ tags }), groups)).toEqual(["需陪同", "慢病管理"]);
  expect(tagNamesOf(patient({}), groups)).toEqual([]);
});
