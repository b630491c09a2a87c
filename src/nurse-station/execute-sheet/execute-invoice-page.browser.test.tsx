/*
 * Runs the page of an execution sheet in a real browser and checks what a nurse sees and can tap.
 * `open` replaces the requests with spies, draws a navigator and puts the page on top of a first
 * page. A test then taps, changes what the service will answer, or sends a charge message, and
 * waits for the text that must follow. The BLoC, its dialogs and its reloads run for real, so the
 * tests cover the way from a tap to the redrawn sheet.
 */
import { Text, View } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ChargeAgent } from "@/charge/data/charge-agent";
import {
  ChargeFormItemStatus,
  ChargeInvoiceType,
  ChargeSourceFormType,
  ChargeStatus,
} from "@/charge/data/charge-codes";
import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiError } from "@/net/api-errors";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { AstExecuteRsp, GetExecuteRecordRsp } from "../data/execute-records";
import { ChargeExecuteStatus } from "../data/nurse-codes";
import { PatientOrderDataAgent } from "../data/patient-order-data-agent";
import { ExecuteInvoicePage } from "./execute-invoice-page";

// The spies sit on shared agents and would otherwise answer in the next test.
afterEach(() => vi.restoreAllMocks());

/**
 * Waits until the text appears, so tests also use it to wait for a load. The match is exact, so 皮试
 * isn't found inside a longer text.
 */
const see = (text: string) => expect.element(page.getByText(text, { exact: true })).toBeVisible();

/**
 * Opens the page with one form. `fields` override the defaults of the sheet, and `items` may be a
 * single line or several.
 */
function open(fields: object, items: object | object[], sourceFormType = ChargeSourceFormType.westernPrescription) {
  // `change` is spread last into each line, so it wins over the item and applies to all lines. The
  // mapper makes class instances, as the page needs their getters.
  const sheetWith = (change: object) =>
    JsonMapper.deserialize(ChargeInvoiceDetailData, {
      id: "sheet",
      type: ChargeInvoiceType.therapy,
      status: ChargeStatus.unCharged,
      ...fields,
      chargeForms: [
        {
          id: "form",
          sourceFormType,
          chargeFormItems: [items].flat().map((item) => ({
            ...{ id: "line", name: "阿莫西林胶囊", unitCount: 1, unit: "盒" },
            ...item,
            ...change,
          })),
        },
      ],
    });
  vi.spyOn(ChargeAgent, "canShowChargePush").mockResolvedValue(false);
  const load = vi.spyOn(PatientOrderDataAgent, "getPatientOrderDetailInfo").mockResolvedValue(sheetWith({}));
  draw(
    <View style={{ flex: 1 }}>
      <KIVNavigator initialRoute={{ page: <Text>first page</Text>, routeName: "first" }} />
    </View>,
  );
  // The page lies above another one, so a test can see that it has closed.
  void KIVNavigator.navigateToPage(<ExecuteInvoicePage orderId="sheet" />);
  // Changes only what the next read returns; the page shows it after a reload.
  return { change: (change: object) => load.mockResolvedValue(sheetWith(change)) };
}

test("a skin test is noted down, and shows on the medicine", async () => {
  const { change } = open({}, { ast: 1 });
  // The save also switches what the service returns, so the result can appear only if the page
  // reloads after saving.
  const save = vi.spyOn(PatientOrderDataAgent, "astExecute").mockImplementation(async (_id, result, description) => {
    change({ astResult: { result, description } });
    return new AstExecuteRsp();
  });
  await tap("皮试");
  await tap("阳性");
  await tap("确定");
  await see("阳性(+)");
  expect(save.mock.calls).toEqual([["line", "阳性", expect.stringMatching(/^执行人：.*，时间：\d{4}-\d\d-\d\d$/)]]);
});

test("the preset answer doesn't replace what a colleague has found meanwhile", async () => {
  const { change } = open({}, { ast: 1 });
  const save = vi.spyOn(PatientOrderDataAgent, "astExecute").mockResolvedValue(new AstExecuteRsp());
  await tap("皮试");
  // Comes after the dialog has opened and before it is confirmed: the nurse saw no result, but the
  // read before saving finds 阳性.
  change({ astResult: { result: "阳性", description: "执行人：赵雨桐" } });
  await tap("确定");
  await see("已有皮试结果：阳性");
  await tap("保留");
  // The kept result appears though nothing was saved, because the page reloads in that case too.
  await see("阳性(+)");
  expect(save).not.toHaveBeenCalled();
});

/** an infusion that is due three times */
const infused = { groupId: 1, needExecutive: 1, executeStatus: 1, usageInfo: { executedTotalCount: 3 } };

test("an infusion goes on without the medicine that was refunded", async () => {
  const { charged, refunded } = ChargeFormItemStatus;
  const saline = { ...infused, id: "saline", name: "氯化钠注射液", status: charged, executedUnitCount: 1 };
  const penicillin = { ...infused, id: "penicillin", name: "青霉素", status: refunded, ast: 1 };
  open({ status: ChargeStatus.charged }, [saline, penicillin], ChargeSourceFormType.infusionPrescription);
  // Waiting for this text first gives the next check its meaning, since 皮试 is also absent while
  // the page is still loading.
  await see("已执行1/3次");
  await expect.element(page.getByText("皮试")).not.toBeInTheDocument();
  await expect.element(page.getByLabelText("执行氯化钠注射液")).toBeVisible();
});

test("what the cashier refunds while the sheet is open can't be carried out any more", async () => {
  const { charged, refunded } = ChargeFormItemStatus;
  const saline = { ...infused, name: "氯化钠注射液", status: charged };
  const { change } = open({ status: ChargeStatus.charged }, saline, ChargeSourceFormType.infusionPrescription);
  const execute = page.getByLabelText("执行氯化钠注射液");
  // The button must have been there, or its absence at the end would prove nothing.
  await expect.element(execute).toBeVisible();
  change({ status: refunded });
  // The page ignores messages for other sheets, so the id must be that of the loaded one.
  onlineMessageManager.chargeMsgObserver.next({ chargeSheetId: "sheet" });
  await expect.element(execute).not.toBeInTheDocument();
});

test("a sheet that a colleague deletes isn't shown any more, unlike one that can't be read just now", async () => {
  open({}, { ast: 1 });
  await see("皮试");
  // `open` has already put a spy here; this only gets hold of it.
  const load = vi.mocked(PatientOrderDataAgent.getPatientOrderDetailInfo);
  // The order matters: after the 500 the sheet must still be there, and the 404 then removes it.
  for (const [code, text] of [
    [500, "皮试"],
    [404, "执行单不存在"],
  ] as const) {
    // Clearing the calls makes the wait below count only the read of this round.
    load.mockClear().mockRejectedValue(new KIVApiError(code, "执行单不存在", {}, "", ""));
    onlineMessageManager.chargeMsgObserver.next({ chargeSheetId: "sheet" });
    // 皮试 is visible before the failed read as well, so without this wait the first round could
    // pass too early.
    await vi.waitFor(() => expect(load).toHaveBeenCalled());
    await see(text);
  }
});

test("a freshly prepared plaster tells what goes into it", async () => {
  const externalGoodsItems = [
    { name: "白芥子", unitCount: 3, unit: "g" },
    { name: "细辛", unitCount: 1.5, unit: "g" },
  ];
  const acupoints = [{ name: "肺俞", position: "双" }];
  open(
    {},
    { name: "穴位贴敷", unit: "贴", status: 0, acupoints, externalGoodsItems },
    ChargeSourceFormType.externalPrescription,
  );
  // Each ingredient is followed directly by its amount and unit, and 、 joins them.
  await see("白芥子3g、细辛1.5g");
  await see("双｜肺俞");
});

test("a sheet of the nurses' own can be deleted until somebody has begun with it", async () => {
  open({}, {});
  const remove = vi.spyOn(PatientOrderDataAgent, "deleteExecuteInvoice").mockResolvedValue();
  // The sheet must be loaded before the menu can offer its deletion.
  await see("阿莫西林胶囊");
  await page.getByLabelText("更多").click();
  await tap("删除");
  await see("确定删除执行单？");
  // The first tap only opened the question; this one confirms it.
  await tap("删除");
  await see("first page");
  expect(remove.mock.calls).toEqual([["sheet"]]);
});

test("another clinic's sheet names the clinic and has no skin tests", async () => {
  // The sheet has no clinic id of its own, so the page takes it from the history. It differs from
  // the employee's clinic, which makes the sheet a foreign one.
  const history = Object.assign(new GetExecuteRecordRsp(), { chargeSheetCreateClinicId: "other" });
  vi.spyOn(PatientOrderDataAgent, "getExecuteRecordList").mockResolvedValue(history);
  open({ clinicName: "湖滨诊所" }, { ast: 1 });
  await see("开单门店：湖滨诊所");
  await expect.element(page.getByText("皮试")).not.toBeInTheDocument();
  await expect.element(page.getByText("修改")).not.toBeInTheDocument();
});

test("who may not look up finished sheets sees only those in which he took part", async () => {
  // The switch for finished sheets is missing, which counts as off, so the history decides.
  vi.spyOn(ClinicAgent, "getEmployeesMeConfig").mockResolvedValue({ employeeDataPermission: { nurse: {} } });
  const executeRecords = [{ executors: [{ id: "somebody else" }] }];
  const history = JsonMapper.deserialize(GetExecuteRecordRsp, { executeRecords });
  vi.spyOn(PatientOrderDataAgent, "getExecuteRecordList").mockResolvedValue(history);
  // The limit holds only for executed sheets, so the status is needed for the refusal.
  open({ executeStatus: ChargeExecuteStatus.EXECUTION_ORDER_STATUS_EXECUTED }, {});
  await see("未参与过执行，无查看权限");
  await expect.element(page.getByLabelText("更多")).not.toBeInTheDocument();
});

test("a sheet that the employee may not see offers no retry", async () => {
  open({}, {});
  const refusal = new KIVApiError(403, "refused", {}, "nurse/sheet", "GET");
  // `open` sets its own answer for this request, so the refusal has to replace it afterwards,
  // before the page reads the sheet.
  vi.mocked(PatientOrderDataAgent.getPatientOrderDetailInfo).mockRejectedValue(refusal);
  await see("未参与过执行，无查看权限");
  await expect.element(page.getByText("点击刷新")).not.toBeInTheDocument();
});
