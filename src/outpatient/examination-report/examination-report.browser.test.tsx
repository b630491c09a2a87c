/*
 * Opens the report page in a browser and checks the text a user sees, with the service's answers
 * mocked. The page is reached by navigation, so a navigator must be drawn before each test; the
 * mocks are taken off again afterwards.
 */
import { Text } from "@host";
import { draw } from "@testing/draw";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ReportType } from "@/data/examination/report-type";
import { OutpatientAgent } from "../data/outpatient-agent";
import { OphthalmicReport } from "./ophthalmic-report";

beforeEach(() => {
  draw(<KIVNavigator initialRoute={{ page: <Text>page</Text> }} />);
});
afterEach(() => vi.restoreAllMocks());

test("a report marks what lies outside its range, and says when there is none yet", async () => {
  const query = vi.spyOn(OutpatientAgent, "queryExaminations");
  // 11.2 lies above the max of 9.5, so the row has to carry the upward arrow.
  const items = [{ name: "白细胞计数", value: "11.2", ref: '{"min":3.5,"max":9.5}' }];
  query.mockResolvedValueOnce({ name: "血常规", items });
  void OphthalmicReport.show({ examinationSheetId: "1" });
  await expect.element(page.getByText("3.5 ~ 9.5")).toBeVisible();
  await expect.element(page.getByText("↑")).toBeVisible();
  // Only a name comes back here: no results, texts, pictures or tables, which is what brings up
  // the message.
  query.mockResolvedValueOnce({ name: "心电图" });
  void OphthalmicReport.show({ examinationSheetId: "2" });
  await expect.element(page.getByText("报告还没有出来")).toBeVisible();
});

test("an examination's report of the newer form has its measurements in a table", async () => {
  const row = { name: "心室率", children: [{ name: "结果", valueQuantity: 84, unit: "次/分" }] };
  const tables = [{ name: "心率", children: [row] }];
  vi.spyOn(OutpatientAgent, "queryExaminations").mockResolvedValue({ reportTime: new Date(), tables });
  vi.spyOn(OutpatientAgent, "fetchExaminationReportVersion").mockResolvedValue({ examinationVersion: 2 });
  // Without the check type the version isn't asked for, stays 0 and keeps the table out.
  void OphthalmicReport.show({ examinationSheetId: "1", type: ReportType.check });
  await expect.element(page.getByText("84次/分")).toBeVisible();
});
