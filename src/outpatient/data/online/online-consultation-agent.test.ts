/*
 * Follows one online consultation through `OutpatientAgent`, from its row in the doctor's list to
 * its end. The row leads to the chat, the chat to the sheet, and the sheet to the consultation and
 * its questionnaire. The steps build on each other, so their order matters: the additional minutes
 * and the visit must come before the end, after which the consultation can't be finished again.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { OutpatientAgent } from "../outpatient-agent";
import { OutpatientConsultationStatus, OutpatientTabId } from "../outpatient-codes";

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(signOut);

/**
 * Requests the list anew at each call, so a later call sees the changed status.
 */
const online = async () => (await OutpatientAgent.getOutpatientList({ tab: OutpatientTabId.online }))!.result!;

test("a chat opens its sheet and questionnaires until the doctor ends the consultation", async () => {
  const [row] = await online();
  expect(row).toMatchObject({ patient: { name: "李婉清" }, consultation: { unReadCount: 2, statusName: "咨询中" } });
  const { conversationId } = row!.consultation!;
  const sheet = (await OutpatientAgent.getOutpatientDetailByConversionId(conversationId!))!;
  expect(sheet).toMatchObject({ id: row!.id, isOnline: 1 });
  const { id: consultationId, questionSheet } = sheet.consultationSheet!;

  const answered = (await OutpatientAgent.getConsultationQuestion(questionSheet!.id!))!;
  const [first] = answered.formDetail!.components;
  expect(first).toMatchObject({ labelWithType: "哪里不舒服？持续多久了？(问答)" });
  // Answers are stored by the `_id` of the form's component, not by its label or position.
  expect(answered.formDataDetail!.values![first!._id!]).toEqual({ formatValue: "咳嗽一周，夜间咽痒" });

  const forms = await OutpatientAgent.getConsultationQuestionForms("女");
  expect(forms.map(({ name }) => name)).toEqual(["通用问诊单", "女性健康问诊单"]);
  expect(await OutpatientAgent.getConsultationQuestionForms("男")).toHaveLength(1);
  const sent = (await OutpatientAgent.sendConsultationQuestion(consultationId!, forms[1]!.id!))!;
  // A questionnaire that was just sent has no answers yet.
  expect((await OutpatientAgent.getConsultationQuestion(sent.id!))!.formDataDetail).toBeUndefined();

  await OutpatientAgent.consultationPromotion(consultationId!, 30);
  // Additional minutes add up: 30 and then 10 give 40, the total that the sheet still shows after
  // the end.
  expect(await OutpatientAgent.consultationPromotion(consultationId!, 10)).toBe(40);
  expect(await OutpatientAgent.updateConsultationOutpatientVisible(sheet.id!, true)).toBe(true);
  expect(await OutpatientAgent.updateConsultationOutpatientVisible(sheet.id!, false)).toBe(false);

  // Saving the sheet is what turns the consultation's status to visited.
  await OutpatientAgent.updateOutpatientInvoice(sheet);
  expect((await online()).find(({ id }) => id === sheet.id)!.consultation!.status).toBe(
    OutpatientConsultationStatus.visited,
  );
  await OutpatientAgent.finishConsultation(sheet.id!);
  const ended = (await OutpatientAgent.getOutpatientInvoiceDetail(sheet.id!)).consultationSheet!;
  expect([ended.isFinish(), ended.promotionServiceTime]).toEqual([true, 40]);
  await expect(OutpatientAgent.finishConsultation(sheet.id!)).rejects.toThrow("咨询已结束");
});
