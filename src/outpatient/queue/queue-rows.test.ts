/*
 * Checks the two pure functions behind a queue row: how drafts are merged into the service's rows,
 * and which parts make up a row's second line.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { OutpatientListItem } from "../data/outpatient-replies";
import { visitSummary, withDrafts } from "./queue-rows";

test("a draft stands for its sheet, also when the visit has ended elsewhere", () => {
  // The index becomes the status, so sheet "2" has status 1, a finished visit, and its draft must
  // still replace it. The drafts come first in their own order, then the rows without one.
  const rows = ["1", "2", "3"].map((id, status) => JsonMapper.deserialize(OutpatientListItem, { id, status }));
  const drafts = ["1", "2", undefined].map(
    (id, index) => ({ id, draftId: `draft ${index}` }) as OutpatientInvoiceDetail,
  );
  expect(withDrafts(rows, drafts).map(({ id, draftId }) => [id, draftId])).toEqual([
    ["1", "draft 0"],
    ["2", "draft 1"],
    [undefined, "draft 2"],
    ["3", undefined],
  ]);
});

test.each([
  [{ registration: { orderNo: 8 }, revisitStatus: 2 }, "8号，复诊"],
  [{ registration: { orderNo: 7 }, revisitStatus: 1, medicalRecord: { diagnosis: "过敏性鼻炎" } }, "7号，过敏性鼻炎"],
  [{ medicalRecord: { diagnosis: "失眠", syndrome: "心脾两虚证", chiefComplaint: "入睡困难" } }, "失眠，心脾两虚证"],
  [{ medicalRecord: { extendDiagnosisInfos: [{ toothNos: [46], value: [{ name: "龋病" }] }] } }, "龋病"],
  [{ revisitStatus: 1, medicalRecord: { extendDiagnosisInfos: [{ toothNos: [46] }, { toothNos: [11] }] } }, "初诊"],
  [{ revisitStatus: 1, medicalRecord: { chiefComplaint: "咳嗽3天" } }, "咳嗽3天"],
  [{ doctorId: "own", doctorName: "林知远", revisitStatus: 2 }, "复诊"],
  [{ doctorId: "other", doctorName: "曾慕白", registration: { orderNo: 3 }, revisitStatus: 2 }, "3号，曾慕白，复诊"],
  [{}, ""],
])("the second line of a row: %#", (row, text) => {
  // "own" is the signed-in doctor, whose name is left out. The complaint appears only without a
  // diagnosis, and "初诊" only when nothing else is known.
  expect(visitSummary(JsonMapper.deserialize(OutpatientListItem, row), "own")).toBe(text);
});
