/*
 * Runs the follow-up agent against a simulated host: listing with filters, finishing, stopping and
 * templates. What a request returns depends on who is signed in, so tests switch employees midway
 * to check permissions, notifications and the separation of clinics. The host is reset before each
 * test, since finishing or stopping a follow-up can't be repeated.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { subDays } from "date-fns";
import { afterEach, beforeEach, expect, test } from "vitest";
import { session } from "@/base-business/session";
import { MsgCategory } from "@/data/notifications/message-codes";
import { NotificationDataManager } from "@/data/notifications/notification-data-manager";
import { RevisitAgent, type RevisitListOptions } from "./revisit-agent";
import {
  ModifyRevisitCancelType,
  ModifyRevisitStatus,
  RevisitStatus,
  RevisitTab,
  RevisitTemplateType,
  RevisitType,
  stopReasonOptions,
} from "./revisit-codes";

beforeEach(resetHost);
afterEach(signOut);

/**
 * The agent's result may be undefined; the assertion makes a test fail at once in that case.
 */
const list = async (options: RevisitListOptions) => (await RevisitAgent.getRevisitRecordList(options))!;
const patientsOf = async (options: RevisitListOptions) =>
  (await list(options)).result!.map(({ patient }) => patient!.name);
const { waiting, done, notifiedToMe } = RevisitTab;

test("lists a clinic's follow-ups by state, part of the list, days and patient", async () => {
  await signInAs("doctor");
  const today = await list({ tab: waiting, revisitType: RevisitType.wait });
  // The counters reach beyond the chosen part of the list: `totalCount` is 2 for the filter, while
  // the 2 of today and the 1 overdue add up to 3.
  expect(today).toMatchObject({ totalCount: 2, todayTotalCount: 2, expireTotalCount: 1, retailTotalCount: 3 });
  expect(await patientsOf({ tab: waiting, revisitType: RevisitType.overdue })).toEqual(["吴桂芳"]);
  expect(await patientsOf({ tab: waiting, keyword: "sgq" })).toEqual(["孙国强", "孙国强"]);
  expect(await patientsOf({ tab: done })).toEqual(["张伟", "王小满", "张伟"]);
  const beginDate = subDays(new Date(), 4);
  // Given days take precedence over `revisitType`, so `leave` has no effect here. The begin date
  // keeps the first two of the three finished follow-ups.
  expect(await patientsOf({ tab: done, revisitType: RevisitType.leave, beginDate })).toEqual(["张伟", "王小满"]);
  expect(await patientsOf({ tab: notifiedToMe })).toEqual(["张伟"]);
  expect(await patientsOf({ tab: waiting, offset: 1, limit: 1 })).toHaveLength(1);

  await signInAs("travellingDoctor", "lakeside");
  expect(await patientsOf({ tab: waiting })).toEqual(["林秀英"]);
});

test("a follow-up can be finished only once, and colleagues are notified", async () => {
  // This sign-in only serves to read the nurse's id from the session, which has to happen before
  // the doctor signs in.
  await signInAs("nurse");
  const colleague = { id: session.employeeId!, name: "赵雨桐" };
  await signInAs("doctor");
  const [followUp] = (await list({ tab: waiting, keyword: "孙国强" })).result!;
  Object.assign(followUp!, { revisitMode: 1, result: "晨起血压正常", notifyEmployeeList: [colleague] });
  await signInAs("pharmacist");
  // The record was loaded by the doctor, but the permission is checked for whoever finishes it.
  // The refused attempt must leave the follow-up open, or the doctor couldn't finish it below.
  await expect(RevisitAgent.finishRevisitRecord(followUp!)).rejects.toThrow("您没有随访的权限");
  await signInAs("doctor");
  const finished = (await RevisitAgent.finishRevisitRecord(followUp!))!;
  expect(finished).toMatchObject({ status: RevisitStatus.visited, notifyEmployeeList: [colleague] });
  expect(finished.getRevisitModeDisplay).toBe("电话随访");
  // The test enters no `executeTime`, so the agent falls back to today. Only the day is sent,
  // hence the comparison without the time.
  expect(finished.executeTime!.toDateString()).toBe(new Date().toDateString());
  expect(await RevisitAgent.getRevisitRecordDetail(followUp!.id!)).toEqual(finished);
  await expect(RevisitAgent.finishRevisitRecord(followUp!)).rejects.toThrow("该随访已完成");

  // The nurse was put into `notifyEmployeeList`, so the follow-up must appear both in her list and
  // as a to-do message with the result and a link to it.
  await signInAs("nurse");
  expect(await patientsOf({ tab: notifiedToMe })).toEqual(["孙国强"]);
  const todos = await NotificationDataManager.getNewMsgList({ category: MsgCategory.categoryTodo });
  expect(todos!.messageList![0]!.messageBody!.content).toContain("晨起血压正常");
  expect(todos!.messageList![0]!.messageBody!.link).toBe(`kiv://revisit/sheet?id=${finished.id}`);
});

test("when a follow-up is stopped, the reason's index in the list is sent", async () => {
  // The values must equal the positions 0 to 3; reordering the options without adapting them would
  // send a different reason.
  expect(stopReasonOptions.map(({ value }) => value)).toEqual([0, 1, 2, 3]);
  await signInAs("doctor");
  const [followUp] = (await list({ tab: waiting, keyword: "孙国强" })).result!;
  const stop = { id: followUp!.id!, status: ModifyRevisitStatus.cancel, cancelType: ModifyRevisitCancelType.delayTask };
  expect(await RevisitAgent.modifyRevisitRecordDetail(stop)).toMatchObject({ status: RevisitStatus.stop });
  await expect(RevisitAgent.modifyRevisitRecordDetail(stop)).rejects.toThrow("该随访已终止");
});

test("a clinic has its own templates with unique names", async () => {
  await signInAs("doctor");
  const type = RevisitTemplateType.result;
  const first = (await RevisitAgent.getRevisitResultTemplate({ type }))!;
  expect(first).toMatchObject({ limit: 10, totalCount: 12 });
  // With 12 templates and the default limit of 10, the second page starts at offset 10 and holds
  // the remaining 2.
  expect((await RevisitAgent.getRevisitResultTemplate({ type, offset: 10 }))!.result).toHaveLength(2);

  await RevisitAgent.postSaveTemplate({ type, name: "睡眠好转", content: "每晚能睡6小时。" });
  // The newest template comes first, so the one just saved is at index 0.
  const [newest] = (await RevisitAgent.getRevisitResultTemplate({ type }))!.result!;
  expect(newest).toMatchObject({ name: "睡眠好转", createdByName: "林知远", isSysTemplate: 0 });
  // Not awaited here, because the next line expects the rejection and looks at its `msg`.
  const again = RevisitAgent.postSaveTemplate({ type, name: "睡眠好转", content: "…" });
  await expect(again).rejects.toMatchObject({ msg: "已有同名模板，请换一个名称" });
  await signInAs("owner");
  // Still 12, not 13: the template saved by the doctor isn't in the list that this sign-in gets.
  expect((await RevisitAgent.getRevisitResultTemplate({ type }))!.totalCount).toBe(12);
});
