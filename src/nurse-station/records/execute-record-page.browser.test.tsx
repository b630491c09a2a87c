/*
 * Runs the history page and the dialogs for effects and executors in a real browser. Each test
 * draws a navigator, opens a page or dialog on it and taps texts as a user would. Where data is
 * loaded, spies answer in place of the agents. A dialog's promise is kept while the test taps, and
 * awaited at the end for the answer.
 */
import { Text, View } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { GetExecuteRecordRsp } from "../data/execute-records";
import { ExecuteRecordItemStatus } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { CopyExecuteEffectGroupDialog } from "../effects/copy-execute-effect-group-dialog";
import { SearchExecutorDialog } from "../effects/search-executor-dialog";
import { TreatmentInfoInputPage } from "../effects/treatment-info-input-page";
import { TreatmentSiteDialog } from "../effects/treatment-site-dialog";
import { ExecuteRecordPage } from "./execute-record-page";

// The spies sit on shared agents, so a reply left in place would reach the next test.
afterEach(() => vi.restoreAllMocks());

/**
 * Pages and dialogs open on this navigator, so call it before showing one.
 */
const start = () =>
  draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <Text>first page</Text>, routeName: "first" }} />
    </View>,
  );
/**
 * Without `exact`, a text would also be found inside longer ones, as “针刺” is in “针刺治疗”.
 */
const see = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();

const effect = { id: "effect", treatmentMethod: "针刺", treatmentSite: "肾俞，委中" };
/**
 * Builds a whole reply in which only the status varies. The times are taken from now, so that the
 * page can speak of “今天” on whatever day the test runs.
 */
const history = (status: ExecuteRecordItemStatus) =>
  JsonMapper.deserialize(GetExecuteRecordRsp, {
    chargeSheetOwnerName: "林知远",
    chargeSheetOwnerDepartmentName: "针灸科",
    chargeSheetCreated: new Date().toISOString(),
    executeRecords: [
      {
        id: "record",
        executeDate: new Date().toISOString(),
        lastModifiedDate: new Date().toISOString(),
        executors: [{ id: "1", name: "吴思源" }],
        executeEffect: "无不适<br/>嘱休息",
        items: [{ id: "1", executeItemName: "针刺治疗", count: 1, unit: "次" }],
        effects: [effect],
        status,
        canModify: true,
        canceledEmployeeName: "赵雨桐",
      },
    ],
  });

test("an execution can be undone in the edit mode, and then tells who did it", async () => {
  const { executed, canceled } = ExecuteRecordItemStatus;
  const load = vi.spyOn(PatientOrderDataAgent, "getExecuteRecordList").mockResolvedValue(history(executed));
  // The order matters: the next load must already answer with the cancelled record when the
  // publisher fires, or the page would load the old one again. Returning true is what
  // `undoExecution` takes for success.
  const undo = vi.spyOn(PatientOrderDataAgent, "undoExecuteRecordV2").mockImplementation(async () => {
    load.mockResolvedValue(history(canceled));
    PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
    return true;
  });
  start();
  void KIVNavigator.navigateToPage(<ExecuteRecordPage detailData={new ChargeInvoiceDetailData()} />);
  await see("针刺治疗");
  await see("林知远 - 针灸科");
  // empty texts aren't shown
  await see("方法：");
  await expect.element(page.getByText("附件：")).not.toBeInTheDocument();
  // Undoing isn't offered until the edit mode is on, although the record could be undone.
  await expect.element(page.getByText("撤销执行")).not.toBeInTheDocument();
  await tap("编辑");
  await tap("撤销执行");
  await see("撤销这次执行？");
  await tap("撤销");
  // The first reply had the executed status, so this text proves that the page has loaded again by
  // itself.
  await see("赵雨桐：在今天撤销了此次执行");
  // Comparing all the calls also shows that the undo was sent once, with the record's id.
  expect(undo.mock.calls).toEqual([["record"]]);
});

test("texts of an effect are put together from chips, or copied", async () => {
  start();
  // The text given at the start is kept, and the tapped chip is added after a “，”.
  const response = TreatmentInfoInputPage.show({ title: "治疗反应", text: "酸，麻", labels: [["胀", "痛"], ["出痧"]] });
  await tap("胀");
  await tap("确定");
  expect(await response).toBe("酸，麻，胀");

  const labels = [
    { name: "身体部位", list: ["肩部", "膝部"] },
    { name: "四肢穴位", list: ["合谷", "委中"] },
  ];
  const site = TreatmentSiteDialog.show({ text: "颈部", labels });
  // Of the sides, “左侧” is in the result and “右侧” isn't, and it stands right before “肩部” without a
  // separator. The “颈部” from the start is gone.
  for (const name of ["左侧", "右侧", "肩部", "膝部"]) await tap(name);
  await tap("四肢穴位");
  // Tapped twice, the point still appears once in the result: the second tap neither removes nor
  // repeats it.
  for (const name of ["委中", "委中"]) await tap(name);
  await tap("确定");
  expect(await site).toBe("左侧肩部，膝部，委中");

  const { executeRecords = [] } = history(ExecuteRecordItemStatus.executed);
  const copied = CopyExecuteEffectGroupDialog.show({ executeDetailInfos: executeRecords });
  await see("肾俞，委中");
  await tap("复制");
  // The copied effect may have more fields than the sample, which `toMatchObject` allows.
  expect(await copied).toMatchObject(effect);
});

test("executors stay chosen while others are searched for", async () => {
  const rows = [
    { id: "1", name: "安宁", namePy: "anning", namePyFirst: "an" },
    { id: "2", name: "白杨", namePy: "baiyang", namePyFirst: "by" },
    { id: "3", name: "陈晨", namePy: "chenchen", namePyFirst: "cc" },
  ];
  vi.spyOn(ClinicAgent, "getClinicEmployeesSimpleInfo").mockResolvedValue(rows);
  start();
  // Chosen beforehand by id alone: “3” gets its name from the loaded rows, while “gone” is in none
  // of them and is missing from the answer.
  const answer = SearchExecutorDialog.show({ employees: [{ id: "3" }, { id: "gone" }] });
  await see("安宁");
  // Capitals match the initials “by”; the full spelling “baiyang” doesn't contain them.
  await page.getByPlaceholder("输入姓名或姓名字母搜索").fill("BY");
  await expect.element(page.getByText("陈晨")).not.toBeInTheDocument();
  await tap("白杨");
  // The count of 2 includes 陈晨, whom the search has hidden. In the answer 白杨 comes first although
  // chosen later, as in the rows.
  await tap("确定(2)");
  expect((await answer)!.map(({ name }) => name)).toEqual(["白杨", "陈晨"]);
});
