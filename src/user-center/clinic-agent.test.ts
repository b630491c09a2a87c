/*
 * Checks `ClinicAgent` through its HTTP requests. The first test signs in and reads the
 * development service's staff; the others give every request one fixed reply and look at the
 * result or the number of requests. The host is reset before each test and the employee signed out
 * after it, so neither replies nor sign-in pass to the next.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { HostHttpRequest } from "../../host/toolkit/face";
import { ClinicAgent } from "./clinic-agent";
import { userCenter } from "./user-center";

const answerData = (data: unknown) => {
  // Fills while the test runs, so a test can count requests after the calls.
  const requests: HostHttpRequest[] = [];
  answerHttp((request) => {
    // The device's own login is answered but not recorded; otherwise it would spoil the counts and
    // `requests[0]`.
    if (!request.url.endsWith("deviceLogin")) requests.push(request);
    return { text: JSON.stringify({ data }) };
  });
  return requests;
};

beforeEach(resetHost);
afterEach(signOut);

test("the service's staff lists are converted to what the pickers need", async () => {
  await signInAs("manager", "riverside");
  const doctors = await ClinicAgent.getClinicAllDoctorsRegfee();
  expect(doctors).toContainEqual(expect.objectContaining({ doctorName: "林知远", departmentName: "内科" }));
  expect((await ClinicAgent.getClinicNurseList()).map(({ employeeName }) => employeeName)).toEqual(["赵雨桐"]);
  const [doctor] = await ClinicAgent.getCurrentDoctors();
  expect(doctor?.departments?.[0]?.name).toBe("中医科");
  expect((await ClinicAgent.getCanShowMCDoctorDetailInfo(doctor!.id!))?.name).toBe("林知远");
  // No row comes back for an unknown id, which must give undefined and not an empty record.
  expect(await ClinicAgent.getCanShowMCDoctorDetailInfo("nobody")).toBeUndefined();
  const headOffice = ["青禾中医总部", "总部"];
  expect([(await ClinicAgent.getChainClinics())[0]?.name, (await ClinicAgent.getChainClinics(true))[0]?.name]).toEqual(
    headOffice,
  );
});

test("a cached list is used until a fresh one is asked for", async () => {
  await signInAs("manager");
  const requests = answerData({ rows: [{ id: "a", employeeId: "other" }] });
  const rows = await ClinicAgent.getClinicEmployeesSimpleInfo(true);
  // The service's own `employeeId` loses to `id`: "other" becomes "a".
  expect(rows).toEqual([{ id: "a", employeeId: "a" }]);
  expect(await ClinicAgent.getClinicEmployeesSimpleInfo(true)).toBe(rows);
  expect(requests).toHaveLength(1);
  // Without the argument the cache is skipped, but the new answer replaces the kept one, as the
  // last line shows.
  const fresh = await ClinicAgent.getClinicEmployeesSimpleInfo();
  expect(fresh).not.toBe(rows);
  expect(await ClinicAgent.getClinicEmployeesSimpleInfo(true)).toBe(fresh);
});

test("a reply without a list of doctors isn't cached, an empty list is", async () => {
  await signInAs("manager");
  const requests = answerData({});
  expect(await ClinicAgent.getCurrentDoctors(true)).toEqual([]);
  expect(await ClinicAgent.getCurrentDoctors(true)).toEqual([]);
  expect(requests).toHaveLength(2);
  // Here `rows` is present though empty, so the first call's answer is kept and the second sends
  // nothing.
  const later = answerData({ rows: [] });
  await ClinicAgent.getCurrentDoctors(true);
  await ClinicAgent.getCurrentDoctors(true);
  expect(later).toHaveLength(1);
});

test("SMS codes are sent to Chinese mobile numbers unless a country is given", async () => {
  const requests = answerData({});
  expect(await ClinicAgent.sendSMS("13800000001")).toBe(true);
  expect(JSON.parse(requests[0]!.body as string)).toEqual({ mobile: "13800000001", action: "", countryCode: "86" });
  expect(await ClinicAgent.getRecentClinics()).toBeUndefined();
  expect(userCenter.isLogin()).toBe(false);
});

test("a pharmacy rule without subtypes, which the service sends as null, applies to all", async () => {
  // The rule has the type's id as text and the goods have it as the number 12; they must still
  // match.
  const goodsTypes = [{ id: "12", customTypes: null }];
  answerData({ pharmacyRuleList: [{ status: 1, goodsTypes, pharmacy: { name: "西药房" } }] });
  const config = await ClinicAgent.getInventoryChainConfig();
  expect(config?.getDefaultPharmacy({ goodsInfo: { typeId: 12 } })?.name).toBe("西药房");
});
