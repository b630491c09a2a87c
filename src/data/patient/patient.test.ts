/*
 * Checks the logic in the patient records without any host: display texts, the address members
 * that `Patient` forwards to its `address`, and the guardian's first number. Records are mostly
 * built by the JSON mapper, as the agents' answers are.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient, PatientAddress, PatientGuardianDetail, PatientSource } from "./patient";

test("an address is shown without gaps if parts are missing", () => {
  const show = (json: object) => JsonMapper.deserialize(PatientAddress, json).addressDisplay;
  expect(show({})).toBe("");
  expect(show({ addressCityName: "杭州市", addressDetail: "江畔路8号" })).toBe("杭州市江畔路8号");
});

test("an address can be read and written as a record or by its members", () => {
  const patient = JsonMapper.deserialize(Patient, {
    name: "孙国强",
    addressCityName: "杭州市",
    addressDetail: "江畔路8号",
  });
  expect(patient.address).toBeInstanceOf(PatientAddress);
  // One part is written through the record and the next through the patient; both must end up in
  // the same address and be sent flat, without a nested `address`.
  patient.address!.addressDetail = "滨盛路1号";
  patient.addressCityName = "宁波市";
  const sent = JSON.parse(JSON.stringify(patient));
  expect(sent).toEqual({ name: "孙国强", addressCityName: "宁波市", addressDetail: "滨盛路1号" });

  // Mapping a patient again must give the copy an address of its own, or the next edit would show
  // in both.
  const copy = JsonMapper.deserialize(Patient, patient);
  copy.address!.addressDetail = "柳荫街20号";
  expect([copy, patient].map(({ addressDetail }) => addressDetail)).toEqual(["柳荫街20号", "滨盛路1号"]);
  expect(new Patient().addressDetail).toBeUndefined();
});

// A source without an id counts as none, so the first case reads empty despite its name.
test.each([
  [{ name: "医生推荐" }, ""],
  [{ id: "1", name: "路过" }, "路过"],
  [{ id: "1", name: "医生推荐", sourceFromName: "林知远" }, "医生推荐 - 林知远"],
])("source %o reads %s", (json, text) => {
  expect(JsonMapper.deserialize(PatientSource, json).sourceDisplay).toBe(text);
});

test("a guardian's mobile number is the first of several", () => {
  const guardian = new PatientGuardianDetail();
  expect(guardian.mobilePhone).toBeUndefined();
  guardian.mobilePhone = "13900000001";
  guardian.mobiles!.push("13900000002");
  // The empty text must leave the first number alone; the next assignment replaces index 0 and
  // keeps the second number.
  guardian.mobilePhone = "";
  guardian.mobilePhone = "13900000003";
  expect(guardian.mobiles).toEqual(["13900000003", "13900000002"]);
});
