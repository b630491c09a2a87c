/*
 * Checks the title and menu that a sheet gets in a given state, and when a prescription has the
 * type that a finding asks for. The helpers turn plain JSON into real model objects, so members
 * that the models derive take part too. Expected texts are the labels a user sees, so rewording
 * one in the bar breaks a test here.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { VerifyItemDetail } from "@/outpatient/data/prescription/prescription-review";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { State } from "../bloc/invoice-state";
import { hasRightType } from "./review-section";
import { menuOf, titleOf } from "./sheet-bar";

const sheetOf = (json: object) => JsonMapper.deserialize(OutpatientInvoiceDetail, json);
/**
 * The walk-in flag belongs to the state, the other members to the sheet. When no others are given
 * there is no sheet at all, as in the row with undefined.
 */
const stateOf = ({ isWalkIn, ...json }: { isWalkIn?: boolean; [member: string]: unknown } = {}, isEditing = true) => {
  const detailData = Object.keys(json).length > 0 ? sheetOf(json) : undefined;
  return Object.assign(new State(), { isEditing, isWalkIn: !!isWalkIn, detailData }) as State;
};

const waiting = { id: "1", status: 0, patientOrderId: "2" };
const visited = { id: "1", status: 1, patientOrderId: "2", patient: { id: "3" } };

// Labels are joined with spaces, so a row fixes their order too. The draft in the second row has
// no patientOrderId and so gets neither 完成预诊 nor 删除草稿.
test.each<[Record<string, unknown> | undefined, boolean, string, string]>([
  [undefined, false, "", ""],
  [{ draftId: "4", isWalkIn: true }, true, "接诊", "费用预览 添加处方 门诊设置 删除接诊"],
  [waiting, true, "接诊", "费用预览 添加处方 完成预诊 门诊设置"],
  [{ ...waiting, draftId: "4" }, true, "接诊", "费用预览 添加处方 完成预诊 门诊设置 删除草稿"],
  [{ ...waiting, isWalkIn: true }, true, "接诊", "费用预览 添加处方 完成预诊 门诊设置 删除接诊"],
  [{ ...waiting, isOnline: 1 }, true, "网络接诊", "费用预览 添加处方 门诊设置"],
  [{ ...visited, isOnline: 1 }, false, "网络接诊", "扫码支付 预约复诊 费用预览"],
  [visited, false, "门诊单", "扫码支付 预约复诊 费用预览"],
  [{ ...visited, productForms: [{ chargeStatus: 1 }] }, false, "门诊单", "预约复诊 费用预览"],
  [visited, true, "编辑门诊单", "预约复诊 费用预览 添加处方 门诊设置"],
])("the sheet %o, edited: %s, is called %s and offers %s", (sheet, isEditing, title, actions) => {
  const state = stateOf(sheet, isEditing);
  expect(titleOf(state)).toBe(title);
  expect(
    menuOf(state)
      .map(({ text }) => text)
      .join(" "),
  ).toBe(actions);
});

test("a sheet can't be deleted while somebody else has it locked", () => {
  const state = stateOf(waiting);
  state.lockDetail = Object.assign({} as NonNullable<State["lockDetail"]>, { status: 1, employeeId: "other" });
  expect(menuOf(state).map(({ text }) => text)).toEqual(["费用预览"]);
});

test("a finding about a controlled medicine knows whether its prescription has the right type", () => {
  // Index 1 picks the second Western form, which has no type, so the answer is false. Index 3 lies
  // past the single infusion form and gives false as well.
  const sheet = sheetOf({
    prescriptionWesternForms: [{ psychotropicNarcoticType: 1 }, {}],
    prescriptionInfusionForms: [{ psychotropicNarcoticType: 1 }],
  });
  const isRight = (prescriptionName: string, index?: number) =>
    hasRightType(sheet, JsonMapper.deserialize(VerifyItemDetail, { prescriptionName, index, prescriptionType: [1] }));
  expect([isRight("中西成药处方"), isRight("中西成药处方", 1), isRight("输注处方", 0)]).toEqual([true, false, true]);
  expect([isRight("输注处方", 3), isRight("别的处方")]).toEqual([false, false]);
});
