/*
 * Signs in as different employees and checks what the insurance requests answer: the region a
 * clinic is connected to, and entries of the disease catalogue. Tests that send requests sign in
 * first, and every test ends signed out. The one about certificates sends nothing and builds its
 * record straight from JSON.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ShebaoConfigBasicInfo } from "./clinic-shebao-config";
import { RegionConst } from "./region-const";
import { ShebaoAgent } from "./shebao-agent";

beforeEach(resetHost);
afterEach(signOut);

test("tells which insurance a clinic is connected to", async () => {
  await signInAs("doctor");
  const connected = await ShebaoAgent.getClinicShebaoConfig(false);
  expect(connected).toMatchObject({ region: RegionConst.HANG_ZHOU, isChengdu: false });
  expect(connected!.basicInfo!.openElecSetlCertUpload).toBe(true);
  await signInAs("owner");
  // The second sign-in must change the answer, so a config kept from the doctor would fail here.
  const alone = await ShebaoAgent.getClinicShebaoConfig(false);
  expect(alone).toMatchObject({ region: RegionConst.NATIONAL_DEFAULT, isChengdu: false, isBeijing: false });
});

test("only the number 1 switches the upload of certificates on", () => {
  const uploads = (value?: unknown) =>
    JsonMapper.deserialize(ShebaoConfigBasicInfo, { isOpenElecSetlCertUpload: value }).openElecSetlCertUpload;
  // The getter compares with `===`, so the text "1" counts as off, unlike in `isOn`, which
  // converts to a number first.
  expect([1, 0, "1", undefined].map(uploads)).toEqual([true, false, false, false]);
});

test("finds diseases by name, initials and code, and answers the codes of diagnoses", async () => {
  await signInAs("doctor");
  const search = async (keyword: string) =>
    (await ShebaoAgent.getDiseasesSearchList(keyword))!.diagnosisInfos!.map(({ name }) => name);
  expect(await search("支气管")).toEqual(["急性支气管炎", "慢性支气管炎", "支气管哮喘"]);
  expect(await search("tf")).toContain("痛风");
  expect(await search("i10")).toEqual(["高血压病"]);

  const diagnoses = ["高血压病", "上火"].map((name) => ({ name, code: "", hint: "", type: 0 }));
  const { diagnosisInfos } = (await ShebaoAgent.getDiseasesQueryList(diagnoses))!;
  // Two names go in and one entry comes out, so callers must match answers by name and not by
  // position.
  expect(diagnosisInfos).toEqual([{ name: "高血压病", code: "I10", hint: "", type: 0 }]);
});
