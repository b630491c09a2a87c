/*
 * Checks what pages show from registration records: order numbers, waiting times, names, the
 * pre-diagnosis, revisits and places. Most tests deserialize a small JSON object into a record
 * class and compare its computed members, so absent fields are part of what is tested. Two tests
 * need more than a record: the order numbers also depend on the signed-in clinic, and the filter
 * for categories runs through `RegistrationAgent` with a replaced network call. State changed on
 * the way is put back afterwards.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { userCenter } from "@/user-center/user-center";
import { TherapyAppointmentRegistration } from "../therapy/therapy-records";
import { ScheduleDetailDepartment, ScheduleDetailDepartmentCell } from "./board-records";
import { RegistrationDoctorEnableCategories } from "./fee-records";
import { RegistrationAgent } from "./registration-agent";
import { RegistrationDetail, RegistrationFormItem } from "./registration-records";
import { GetOutpatientRevisitStatusRsp } from "./registration-replies";
import { RegistrationDesignatedTime } from "./schedule-records";

beforeEach(resetHost);
// Also runs after a failed test, so the dentist signed in for the order numbers doesn't stay for
// the next test.
afterEach(() => signOut());

const line = (json: object) => JsonMapper.deserialize(RegistrationFormItem, json);
const detail = (json: object) => JsonMapper.deserialize(RegistrationDetail, json);

// Numbers have at least two digits, so 9 becomes "09号", and 0 means that there is no number and
// shows nothing. The plus replaces the padding: "+9号", not "+09号".
test("numbers beyond the schedule have a plus, but not on appointments nor with the upgraded registration", async () => {
  const numbers = (json: object) => [0, 9, 99, 100, 1000].map((no) => line(json).getDisplayOrderNumber(no));
  const plain = ["", "09号", "99号", "100号", "1000号"];
  expect(numbers({ isAdditional: 0 })).toEqual(plain);
  expect(numbers({ isAdditional: 1 })).toEqual(["", "+9号", "+99号", "+100号", "+1000号"]);
  expect(numbers({ isAdditional: 1, isReserved: 1 })).toEqual(plain);
  // Must come after the checks above, because from here on the same additional line loses its
  // plus.
  await signInAs("dentist");
  expect(userCenter.isAllowedRegUpgrade).toBe(true);
  expect(numbers({ isAdditional: 1 })).toEqual(plain);
});

test("the waiting time counts from the arrival, the time with the doctor from its beginning", () => {
  // Month 2 is March. Times are local, but only their differences count, so the time zone of the
  // machine doesn't matter.
  const at = (minute: number, second = 0) => new Date(2026, 2, 10, 9, minute, second).toISOString();
  const minutes = (json: object) => line({ currentTime: at(30), created: at(5), ...json }).statusDuration;
  expect(minutes({})).toBe(25);
  // From 9:19:30 to 9:30 are 10.5 minutes, shown as 11.
  expect(minutes({ diagnosingTime: at(19, 30) })).toBe(11);
  expect(minutes({ isReserved: 1, signInTime: at(10) })).toBe(20);
  // An appointment without an arrival counts from the estimated time, and is negative until then:
  // 9:30 is 15 minutes before 9:45.
  expect(minutes({ isReserved: 1, estimatedDiagnoseTime: at(45) })).toBe(-15);
  // Only `Date` is faked, to the same 9:30 as `currentTime`. With neither arrival nor estimate the
  // result is 0, not the 25 minutes since `created`.
  vi.useFakeTimers({ toFake: ["Date"], now: new Date(at(30)) });
  expect(minutes({ isReserved: 1 })).toBe(0);
  vi.useRealTimers();
});

test("doctor and department are joined correctly if one of them is missing", () => {
  const names = ({ displayDoctorName, displayDoctorDepartName }: RegistrationFormItem) => [
    displayDoctorName,
    displayDoctorDepartName,
  ];
  expect(names(line({ departmentName: "内科", doctorName: "甲" }))).toEqual(["内科-甲", "甲-内科"]);
  expect(names(line({ departmentName: "口腔科" }))).toEqual(["口腔科-不指定医生", "不指定医生-口腔科"]);
  expect(names(line({}))).toEqual(["不指定医生", "不指定医生"]);
  // Unlike on the registration item, a missing doctor gets no placeholder here, and the dash
  // stays.
  expect(detail({ referralSource: { departmentName: "内科" } }).displayReferralSourceDoctorDepartName).toBe("-内科");
});

test("the pre-diagnosis is shown in one line", () => {
  const dentistryExaminations = [{ toothNos: [11, 12], value: "龋齿" }, { value: "牙龈红肿" }, {}];
  const { dentistryExaminationsStr, dentistryPreDiagnosisInfo } = detail({
    chiefComplaint: "牙痛<br/>3天",
    presentHistory: " ",
    epidemiologicalHistory: "去过外地",
    dentistryExaminations,
  });
  expect(dentistryExaminationsStr).toBe("11、12 龋齿 牙龈红肿");
  // The blank history leaves no gap, `<br/>` becomes a line break, and "； " separates the
  // histories from the examinations.
  expect(dentistryPreDiagnosisInfo).toBe("牙痛\n3天 去过外地； 11、12 龋齿 牙龈红肿");
  expect(detail({}).dentistryPreDiagnosisInfo).toBe("");
  expect([3, 1].map((type) => detail({ chargeSheetQueryExceptionType: type }).isSheBaoAbnormal)).toEqual([false, true]);
});

test("revisits within a number of days are counted by calendar days", () => {
  const last = JsonMapper.deserialize(GetOutpatientRevisitStatusRsp, {
    lastDiagnosedTime: new Date(2026, 2, 7, 23, 50).toISOString(),
  });
  const isFirst = (effectiveDays: number, day = 10) =>
    last.isFirstRevisitWithinDays({ reserveDate: new Date(2026, 2, day, 0, 5), effectiveDays });
  // From the 7th at 23:50 to the 10th at 0:05 is little more than two days, but three calendar
  // days. That is no longer within 3 days, so it counts as a first visit, but it is within 4.
  expect([isFirst(0), isFirst(3), isFirst(4), isFirst(3, 9), isFirst(1, 7)]).toEqual([true, true, false, false, false]);
  expect(new GetOutpatientRevisitStatusRsp().isFirstRevisitWithinDays({ effectiveDays: 9 })).toBe(true);
});

test("a therapy appointment shows its time as far as it is known", () => {
  const time = (json: object) => JsonMapper.deserialize(TherapyAppointmentRegistration, json).timeText;
  const reserveStart = "09:00";
  expect([time({}), time({ reserveStart }), time({ reserveStart, reserveDate: "2026-03-11" })]).toEqual([
    ...[undefined, "09:00", "2026-03-11 09:00"],
  ]);
});

test("of a doctor's categories on a day, only the requested one's places are offered", async () => {
  const interval = (registrationCategory: number) => ({
    registrationCategory,
    scheduleIntervals: [{ start: "09:00" }],
  });
  const answer = {
    categoryScheduleIntervals: [interval(0), { ...interval(1), scheduleIntervals: [{ start: "10:00" }] }],
  };
  // Deserializes on each call, because the agent overwrites `categoryScheduleIntervals` in the
  // record it receives. With a shared record, asking for category 1 would leave nothing of
  // category 0 for the second call.
  vi.spyOn(KIVApiNetwork, "get").mockImplementation(
    async () => JsonMapper.deserialize(RegistrationDesignatedTime, answer) as any,
  );
  const startOf = async (registrationCategory: number) => {
    const wanted = { doctorId: "1", departmentId: "", workingDate: new Date(), registrationCategory };
    return (await RegistrationAgent.getRegistrationDesignatedTime(wanted))!.getScheduleIntervals()![0]!.start;
  };
  expect([await startOf(1), await startOf(0)]).toEqual(["10:00", "09:00"]);
  vi.restoreAllMocks();
});

test("places, times and categories can be missing", () => {
  const { rangeDisplay, registrationCategoryDisplay } = JsonMapper.deserialize(ScheduleDetailDepartment, {
    start: "08:00",
  });
  expect([rangeDisplay, registrationCategoryDisplay]).toEqual(["08:00~", "普通门诊"]);
  const cell = (json: object) => JsonMapper.deserialize(ScheduleDetailDepartmentCell, json).isIrreducible;
  const remark = (visitSourceRemark: string) => ({ existedRegistration: { visitSourceRemark } });
  // The mark only counts with its brackets, and may follow other text.
  expect([cell({}), cell(remark("不可插约")), cell(remark("老人【不可插约】"))]).toEqual([false, false, true]);
  const categories = (enableCategories?: number[]) =>
    JsonMapper.deserialize(RegistrationDoctorEnableCategories, { enableCategories }).enableRegistrationCategories;
  // The same category twice is no choice, so `[0, 0]` answers false although it has two entries.
  expect([categories(), categories([]), categories([0, 0]), categories([0, 1])]).toEqual([false, false, false, true]);
});
