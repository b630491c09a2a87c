/*
 * Checks which rows summaryLines gives for a registration and how their texts are put together.
 * Each case goes as a plain object through JsonMapper, so the display getters of the real records
 * take part.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { DentistryConfig } from "@/data/settings/dentistry-config";
import { RegistrationCategory } from "../data/registration-codes";
import { RegistrationDetail } from "../data/registration-records";
import { summaryLines } from "./registration-summary-rows";

// summaryLines asks userCenter about the clinic, so someone has to be signed in.
beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
});
afterEach(signOut);

/**
 * Makes an object of title and text, so order, maxLines and moved are not checked here.
 */
const linesOf = (registration: object) => {
  const detail = JsonMapper.deserialize(RegistrationDetail, registration);
  const registrationConfig = Object.assign(new DentistryConfig(), { isOpenReserveProduct: 1 });
  const lines = summaryLines({ detail, registrationConfig, timeText: "上午 03号" });
  return Object.fromEntries(lines.map(({ title, text }) => [title, text]));
};

test("a registration of which little is known shows who sees the patient, when and where", () => {
  // The comparison is exact: projects are switched on, yet no row for them appears without a
  // product name.
  expect(linesOf({ registrationFormItem: { reserveDate: "2026-03-10" }, revisitStatus: 1 })).toEqual({
    医生: "不指定医生 初诊",
    时间: "2026-03-10 上午 03号",
    诊室: "无",
  });
  // A remark alone gives no rows, as there is no form item.
  expect(linesOf({ visitSourceRemark: "轮椅" })).toEqual({});
});

test("it tells where the patient comes from, and what was asked before; not when only medicine is fetched", () => {
  const registration = {
    registrationFormItem: { doctorName: "林知远", departmentName: "中医科", consultingRoomName: "2诊室" },
    referralSource: { doctorName: "唐子墨", departmentName: "内科" },
    visitSourceName: "朋友介绍",
    visitSourceFromName: "何美玲",
    chiefComplaint: "咳嗽3天",
    pastHistory: "高血压",
  };
  // The two spaces before "转出" surround the missing day of referral, and the space after "中医科"
  // comes before an empty kind of visit.
  expect(linesOf(registration)).toMatchObject({
    来源: "唐子墨-内科  转出",
    医生: "林知远-中医科 ",
    诊室: "2诊室",
    推荐: "朋友介绍-何美玲",
    预诊: "咳嗽3天 高血压",
  });
  const { registrationFormItem: line } = registration;
  // The complaint and past history are still there; only the category differs.
  const convenience = { ...line, registrationCategory: RegistrationCategory.convenience };
  expect(linesOf({ ...registration, registrationFormItem: convenience })).not.toHaveProperty("预诊");
});
