/*
 * Checks the settings that `ClinicAgent` offers for doctors, permissions, outside pharmacies and
 * patient sources. Apart from the pharmacy test, which sets its own replies, the requests reach
 * the development service, so the results depend on the employee and clinic given to `signInAs`.
 * Some checks read what an earlier step changed or loaded, so the order of steps within a test
 * matters.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { session } from "@/base-business/session";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import type { HostHttpRequest } from "../../host/toolkit/face";
import { ClinicAgent } from "./clinic-agent";
import { ModuleRolesId } from "./clinic-codes";
import { GetOnlineDoctorStatusRsp } from "./online-doctor";

beforeEach(resetHost);
afterEach(signOut);

/** Records the requests from now on; the service still answers them. */
const listen = () => {
  // Call this after signing in, so that the requests of the sign-in aren't counted.
  const requests: HostHttpRequest[] = [];
  answerHttp(async (request) => {
    requests.push(request);
    // The request's own fields serve as the options of the new one, so its method and body are
    // passed on unchanged.
    const reply = await (await developmentService()).fetch(new Request(request.url, request as RequestInit));
    return { status: reply.status, text: await reply.text() };
  });
  return requests;
};

test("a doctor sets his online hours and the signature on online prescriptions", async () => {
  await signInAs("doctor");
  expect((await ClinicAgent.getOnlineDoctorStatus())?.canPrescriptionUseCa).toBe(false);
  expect(await ClinicAgent.updateOnlineDoctorElectronicSignature(session.employeeId!, true)).toBe(true);
  const hours = { autoOnlineStartTime: "08:00:00", autoOnlineEndTime: "20:30:00" };
  const changed = await ClinicAgent.updateOnlineDoctorAutoConfig({ autoOnlineEnable: true, ...hours });
  // The switch goes out as true and comes back as 1. The signature set one step earlier must
  // survive the change of hours.
  expect(changed).toMatchObject({ ...hours, autoOnlineEnable: 1, canPrescriptionUseCa: true });

  // A time without seconds is completed, "07:30" to "07:30:00"; a number isn't accepted as a time
  // and becomes undefined.
  const reply = { status: 0, autoOnlineStartTime: "07:30", autoOnlineEndTime: 72_000 };
  const { autoOnlineStartTime, autoOnlineEndTime } = JsonMapper.deserialize(GetOnlineDoctorStatusRsp, reply);
  expect([autoOnlineStartTime, autoOnlineEndTime]).toEqual(["07:30:00", undefined]);

  // Undefined means that the doctor hasn't confirmed reading yet; afterwards the record has the
  // time as a `Date`.
  expect(await ClinicAgent.getIsCaSignatureRead(session.employeeId!)).toBeUndefined();
  await ClinicAgent.postCaSignatureRead(session.employeeId!);
  expect((await ClinicAgent.getIsCaSignatureRead(session.employeeId!))?.created).toBeInstanceOf(Date);

  // A cashier has no online status, which gives undefined and not an error.
  await signInAs("cashier");
  expect(await ClinicAgent.getOnlineDoctorStatus()).toBeUndefined();
});

test("a patient's mobile number is shown only to employees whom the clinic permits it", async () => {
  const { registration, execution, cashier } = HistoryPermissionModuleType;
  const sees = (type?: HistoryPermissionModuleType, canSeePatientMobileInRegister?: boolean) =>
    PatientInfoMethod.canSeePatientMobile({ type, canSeePatientMobileInRegister });
  await signInAs("travellingDoctor", "riverside");
  // Until the employee's permissions have loaded, the number stays hidden.
  expect(sees(cashier)).toBe(false);
  await ClinicAgent.getEmployeesMeConfig();
  // Registration ignores the loaded permissions here and follows the flag passed in: hidden
  // without it, shown with true. Without a module the number is hidden as well.
  expect([sees(cashier), sees(execution), sees(registration), sees(registration, true), sees()]).toEqual([
    true,
    true,
    false,
    true,
    false,
  ]);
  // The same employee at another clinic: permissions belong to the clinic, so the cashier's view,
  // open at the first, is closed here.
  await signInAs("travellingDoctor", "lakeside");
  const requests = listen();
  await ClinicAgent.getEmployeesMeConfig(true);
  await ClinicAgent.getEmployeesMeConfig(true);
  // One request for two calls. The first still has to ask, although the permissions were loaded at
  // the other clinic; the second uses the kept answer.
  expect(requests.filter(({ url }) => url.endsWith("employees/me"))).toHaveLength(1);
  expect([sees(cashier), sees(execution)]).toEqual([false, true]);
});

test("outside pharmacies can be used only by clinics that have switched them on", async () => {
  await signInAs("doctor");
  // Both fields must be 1. A missing `isSupportAirPharmacy` counts as no support, even with the
  // switch on.
  for (const [config, usable] of [
    [{ isSupportAirPharmacy: 1, openSwitch: 0 }, false],
    [{ openSwitch: 1 }, false],
    [{ isSupportAirPharmacy: 1, openSwitch: 1 }, true],
  ] as const) {
    answerHttp(() => ({ text: JSON.stringify({ data: config }) }));
    expect((await ClinicAgent.getAirPharmacyConfig())?.canUseAirPharmacy).toBe(usable);
  }
});

test("lists the people behind a patient's source, and those with a role", async () => {
  await signInAs("nurse");
  const sources = await ClinicAgent.getPatientRelativeAdvise();
  const namesBehind = (name: string) =>
    sources?.find((source) => source.name === name)?.children?.map((child) => child.name);
  expect(namesBehind("医生推荐")).toEqual(["林知远", "曾慕白"]);
  expect(namesBehind("网络平台")).toEqual(["地图导航", "短视频"]);
  // This source has no people behind it. The helper would also give undefined if the source itself
  // were missing.
  expect(namesBehind("路过")).toBeUndefined();
  // The service picks the employees by role; the method returns its rows as they come.
  const therapists = await ClinicAgent.updateEmployeesConsultant([ModuleRolesId.ROLE_PHYSIOTHERAPIST_ID]);
  expect(therapists.map(({ employeeName }) => employeeName)).toEqual(["吴思源"]);
});
