/*
 * Drives the bag sheet and the processing view in a real browser, the way a user would, and
 * compares what their promises resolve to. Each test opens a dialog without awaiting it, works
 * through its fields and buttons, and awaits the answer last, since the promise settles when the
 * dialog closes. The processing tests replace the request for the clinic's rules with a spy.
 */
import { Text } from "@host";
import { labelled } from "@testing/draw";
import { drawNavigator } from "@testing/draw-navigator";
import { quiet, tap } from "@testing/user";
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { MedicineScopeId } from "@/data/medicine/air-pharmacy-codes";
import {
  ChinesePrescriptionProcessingInfoRsp,
  ChinesePrescriptionUsage,
} from "@/outpatient/data/prescription/prescription-forms";
import { ChinesePrescriptionProcessView } from "../processing/chinese-prescription-process-view";
import { ChineseAirPharmacyBagsDialog } from "./chinese-air-pharmacy-bags-dialog";

// The dialogs open on and close through the navigator, so one has to be drawn before a test calls
// show.
beforeEach(() => {
  drawNavigator(<Text>page</Text>);
});

/**
 * A real instance rather than a plain object, so that whatever the class defines is there; the
 * second argument can add or override fields.
 */
const usage = (count: number, bags = {}) => Object.assign(new ChinesePrescriptionUsage(), { count }, bags);

async function type(field: number, text: string): Promise<void> {
  // Fields are found by position: 0 is the bags for one dose, 1 is the total.
  const input = page.getByRole("textbox").nth(field);
  await userEvent.click(input);
  // Selects the present text first, so that the typed text replaces it instead of being added to
  // it.
  await userEvent.keyboard(`{Control>}a{/Control}${text}`);
}

test("the bags for one dose and the total number of bags determine each other", async () => {
  const { daiJian, zhiJian } = MedicineScopeId;
  const medicalStateList = [
    { medicalStatId: daiJian, medicalStatName: "代煎" },
    { medicalStatId: zhiJian, medicalStatName: "自煎" },
  ];
  const chinesePrescriptionUsage = usage(7, { medicineStateScopeId: daiJian });
  const bags = ChineseAirPharmacyBagsDialog.show({ chinesePrescriptionUsage, medicalStateList });
  // The usage carries no bag counts yet, so confirming has to be refused and the sheet stays open
  // for the steps below.
  await tap("确定");
  await expect.element(page.getByText("不能为空")).toBeVisible();
  // For 7 doses, 7 × 2.55 = 17.85, and the total is expected as the whole number 18. The other way
  // round, 20 / 7 = 2.857 is expected as 2.9.
  await type(0, "2.55");
  await userEvent.click(page.getByRole("textbox").nth(1));
  await expect.element(page.getByRole("textbox").nth(1)).toHaveValue("18");
  await type(1, "20");
  await tap("确认");
  await expect.element(page.getByRole("textbox").nth(0)).toHaveValue("2.9");
  await tap("确定");
  expect(await bags).toMatchObject({ selectIndex: 0, processBagUnitCount: 2.9, totalProcessCount: 20 });

  const state = ChineseAirPharmacyBagsDialog.show({ chinesePrescriptionUsage, medicalStateList });
  // No confirming tap follows, because this state has no bags and closes the sheet by itself.
  await tap("自煎");
  expect(await state).toMatchObject({ selectIndex: 1 });
});

test("herbs are processed in one of the clinic's ways, and in its first kind until another is chosen", async () => {
  const children = ["机器煎药", "人工煎药"].map((name, index) => ({ name, type: 1, subType: index + 1 }));
  // The first request fails and later ones succeed, so the retry further down has something to
  // recover from.
  const rules = vi.spyOn(ChargeAgent, "getProcessRules").mockRejectedValueOnce(new Error("no network"));
  rules.mockResolvedValue([{ name: "煎药", type: 1, children }]);
  const chinesePrescriptionUsage = usage(5, { dailyDosage: { name: "1日1剂" }, freq: { name: "1日3次" } });
  const process = new ChinesePrescriptionProcessingInfoRsp();
  const processing = ChinesePrescriptionProcessView.show({ chinesePrescriptionUsage, process });
  await expect.element(page.getByText("由药房加工")).toBeVisible();
  await quiet();
  labelled("已关闭").click();
  await tap("加载失败，点击重试");
  await tap("确定");
  await expect.element(page.getByText("请选择加工方式")).toBeVisible();
  // Choosing the way also takes its first child, hence 机器煎药 with subtype 1 in the answer.
  await tap("煎药");
  // the number of bags doesn't depend on the way of processing; a typed total is always kept
  for (const total of ["10", "0"]) {
    // Typing 0 has to end at 10 as well, so a zero doesn't replace the count. With 5 doses, 10
    // bags make the 2 for each dose that are expected below.
    await type(1, total);
    await tap("确认");
    await expect.element(page.getByRole("textbox").nth(1)).toHaveValue("10");
  }
  await tap("确定");
  expect(await processing).toMatchObject({
    isDecoction: true,
    usageType: 1,
    usageSubType: 1,
    processName: "机器煎药",
    processBagUnitCount: 2,
    totalProcessCount: 10,
  });
});

test("if the clinic has no rules for processing, the default is chosen", async () => {
  vi.spyOn(ChargeAgent, "getProcessRules").mockResolvedValue([]);
  // Processing is already on here, so no switch has to be pressed before confirming.
  const process = Object.assign(new ChinesePrescriptionProcessingInfoRsp(), { isDecoction: true });
  const processing = ChinesePrescriptionProcessView.show({ chinesePrescriptionUsage: usage(5, {}), process });
  await tap("确定");
  expect(await processing).toMatchObject({ isDecoction: true, usageType: 999, processName: "加工" });
});
