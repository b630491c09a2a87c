/*
 * Drives two pharmacy dialogs in a real browser, by tapping the texts that a user sees. The first
 * test opens the processing step twice, with free ticks and then for the whole sheet, and compares
 * the answers. The second one chooses another batch for returned medicines while the calculation
 * is held back, to show that confirming waits for its result.
 */
import { drawNavigator } from "@testing/draw-navigator";
import { quiet, tap } from "@testing/user";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import { Completer } from "@/common-base-module/async";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { DispensingSheet } from "../data/dispensing-sheet";
import { ProcessedStatus } from "../data/pharmacy-codes";
import { PharmacyDataAgent } from "../data/pharmacy-data-agent";
import { ReDispenseCheckDetail } from "../data/re-dispense-records";
import { DispensingReSendDialog } from "./dispensing-re-send-dialog";
import { PharmacyDialog } from "./pharmacy-dialog";

// The dialogs are shown through the navigator, so it has to be drawn before a test opens one.
beforeEach(() => {
  drawNavigator();
});
afterEach(() => vi.restoreAllMocks());

test("prescriptions that wait pass a step, as a whole where the clinic says so", async () => {
  const { wait, finish } = ProcessedStatus;
  const { chinesePrescription, externalPrescription } = ChargeSourceFormType;
  const form = (id: string, sourceFormType: ChargeSourceFormType, processedStatus = wait) => ({
    id,
    sourceFormType,
    processedStatus,
    dispensingFormItems: [],
  });
  // Of the three forms, the one called ready is already processed, so the dialog offers just herbs
  // and plaster.
  const open = (isWholeSheetOperateEnabled: boolean) => {
    const dispensingForms = [
      form("herbs", chinesePrescription),
      form("plaster", externalPrescription),
      form("ready", chinesePrescription, finish),
    ];
    return PharmacyDialog.showProcessedDialog({
      invoiceDetail: JsonMapper.deserialize(DispensingSheet, { dispensingForms }),
      employeeList: [{ employeeId: "chen", employeeName: "陈柏年" }] as any,
      isWholeSheetOperateEnabled,
    });
  };
  // Both forms start out ticked, so tapping their titles unticks them, and finishing then has
  // nothing to submit. The sheet stays open with the warning.
  let answer = open(false);
  for (const text of ["中药处方一", "外治处方", "完成加工"]) await tap(text);
  await expect.element(page.getByText("请选择处方")).toBeVisible();
  // setting the time also selects the prescription
  await quiet();
  // The first date button belongs to the herbs. Setting its time ticks that form alone, which is
  // why the answer below has herbs but not plaster.
  await page.getByText("选择日期").first().click();
  await tap("确定");
  await expect.element(page.getByText("今天")).toBeVisible();
  await tap("加工人");
  await tap("陈柏年");
  await tap("完成加工");
  expect(await answer).toMatchObject({
    forms: [{ id: "herbs", takeMedicationTime: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d$/) }],
    operatorIds: ["chen"],
  });

  // For a whole sheet the tap on the first title changes nothing, so both waiting forms come back.
  answer = open(true);
  for (const text of ["中药处方一", "完成加工"]) await tap(text);
  expect((await answer)!.forms.map(({ id }) => id)).toEqual(["herbs", "plaster"]);
});

test("returned medicines are handed out by the latest calculation, and not without one", async () => {
  const batch = (batchNo: string) => ({ batchId: batchNo, batchNo, unit: "盒", stockUnitCount: 5 });
  // Builds a calculation in which the two boxes come from the given batch, while A1 and B2 are
  // both offered with five in stock. The second line goes back to its original batch and must not
  // be listed.
  const detail = (batchNo: string) =>
    JsonMapper.deserialize(ReDispenseCheckDetail, {
      id: "sheet",
      dispensingSheetCalculateResult: {
        canReDispense: true,
        dispensingForms: [
          {
            dispensingFormItems: [
              {
                id: "line",
                name: "阿莫西林胶囊",
                unit: "盒",
                unitCount: 2,
                reDispenseByOriginBatch: false,
                dispenseBatches: [{ ...batch(batchNo), unitCount: 2 }],
                alternativeBatches: [batch("A1"), batch("B2")],
              },
              { id: "other", name: "布洛芬", reDispenseByOriginBatch: true },
            ],
          },
        ],
      },
    });
  // Left unresolved until the test decides, so that the dialog can be used while a calculation is
  // still running.
  const calculation = new Completer<ReDispenseCheckDetail>();
  const calculate = vi.spyOn(PharmacyDataAgent, "reDispenseDetailCalculate").mockReturnValue(calculation.promise);
  const answered = vi.fn();
  void DispensingReSendDialog.show({ dispensingCheckDetail: detail("A1") }).then(answered);
  await expect.element(page.getByText("批号A1 2盒")).toBeVisible();
  await expect.element(page.getByText("布洛芬")).not.toBeInTheDocument();

  await tap("阿莫西林胶囊");
  // Tapping the chosen batch gives it up, which leaves two boxes without a batch. Saving is
  // refused until B2 takes them.
  await tap("批号A1");
  await tap("保存");
  await expect.element(page.getByText("还差2盒").last()).toBeVisible();
  await tap("批号B2");
  await tap("保存");
  await vi.waitFor(() => expect(calculate).toHaveBeenCalled());
  // The second argument of the latest call is the request, which has to carry the new batch with
  // the full count of 2.
  const [line] = calculate.mock.lastCall![1]!.dispensingForms![0]!.dispensingFormItems!;
  expect(line!.dispenseBatches).toMatchObject([{ batchId: "B2", unitCount: 2 }]);

  // The calculation is still pending here, so this tap must not close the dialog with the outdated
  // detail for A1.
  await tap("确定");
  expect(answered).not.toHaveBeenCalled();
  const latest = detail("B2");
  calculation.resolve(latest);
  await expect.element(page.getByText("批号B2 2盒")).toBeVisible();
  await tap("确定");
  await vi.waitFor(() => expect(answered).toHaveBeenCalledWith(latest));
});
