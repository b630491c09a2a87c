/*
 * Runs the usage page of a herbal prescription in a browser and checks what it answers when 完成 is
 * tapped. Each test opens the page over an empty navigator with the same kind of usage, taps and
 * types as a doctor would, and then awaits the promise that `show` returned at the start. The
 * rules for processing come from a spy, so the names and numbers in the tests are their own.
 */
import { Text } from "@host";
import { drawNavigator } from "@testing/draw-navigator";
import { quiet, tap } from "@testing/user";
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { ChargeAgent } from "@/charge/data/charge-agent";
import {
  ChinesePrescriptionProcessingInfoRsp,
  ChinesePrescriptionUsage,
} from "@/outpatient/data/prescription/prescription-forms";
import { MedicineChinesePanelType } from "./herbal-usage";
import {
  type HerbalUsageOptions,
  MedicineChinesePrescriptionEditPage,
} from "./medicine-chinese-prescription-edit-page";

// The page is opened through the navigator, so one has to be drawn before each test.
beforeEach(() => {
  drawNavigator(<Text>page</Text>);
});

/**
 * Builds a new usage each time, because the page may write into the object it gets, as the test of
 * whole doses shows.
 */
const decoction = () =>
  Object.assign(new ChinesePrescriptionUsage(), {
    count: 5,
    usage: { name: "煎服" },
    dailyDosage: { name: "1日1剂" },
    freq: { name: "1日3次" },
    usageLevel: { name: "每次150ml" },
    requirement: "饭后温服",
  });

// The order of the taps follows the tabs: each choice brings up the tab on which the next text is
// found.
test("a choice leads to the next tab, and leaves what was written on the others", async () => {
  const chosen = MedicineChinesePrescriptionEditPage.show({ chinesePrescriptionUsage: decoction() });
  await tap("制丸");
  // pills have no daily dose
  await tap("约服10天");
  await tap("1日2次");
  // Waits until the page has settled, so that the last 其他 is the one on the tab that has just
  // opened.
  await quiet();
  await page.getByText("其他").last().click();
  await userEvent.fill(page.getByRole("textbox").last(), "每次8粒");
  await tap("确定");
  await tap("忌食辛辣");
  // 忌食辛辣 is tapped before and after this one. The second tap takes it away again, so only 忌食生冷 is
  // added to the remark that was there.
  await tap("忌食生冷");
  await tap("忌食辛辣");
  await tap("完成");
  expect((await chosen)!.medicine).toMatchObject({
    count: 5,
    usage: { name: "制丸" },
    usageDays: { name: "约服10天" },
    freq: { name: "1日2次" },
    usageLevel: { name: "每次8粒" },
    requirement: "饭后温服，忌食生冷",
  });
});

test("another usage comes with its usual course, as far as the pharmacy offers it", async () => {
  // Opens the page anew with an optional limit on the choices, changes only the usage to 制膏, and
  // returns what the other tabs hold afterwards.
  const courseOf = async (accepted?: HerbalUsageOptions["accepted"]) => {
    const chosen = MedicineChinesePrescriptionEditPage.show({ chinesePrescriptionUsage: decoction(), accepted });
    await tap("制膏");
    await tap("完成");
    const { dailyDosage, freq, usageLevel, requirement } = (await chosen)!.medicine;
    return [dailyDosage?.name, freq?.name, usageLevel?.name, requirement];
  };
  // The daily dose of the old usage is gone and the frequency and the amount are replaced, but the
  // remark stays.
  expect(await courseOf()).toEqual([undefined, "1日2次", "每次15g", "饭后温服"]);
  // The usual 1日2次 is not among the offered frequencies, so none is set. No list is given for the
  // amount, so 每次15g is still filled in.
  const accepted = { usageOptions: [{ name: "制膏" }], freqOptions: [{ name: "1日1次" }] };
  expect(await courseOf(accepted)).toEqual([undefined, undefined, "每次15g", "饭后温服"]);
});

test("doses are whole; each way of processing begins with its usual bags", async () => {
  // The types count from 1, so 煎药 is 1 and 制膏 is 2, the one with which the page opens.
  const rules = ["煎药", "制膏"].map((name, index) => ({ name, type: index + 1 }));
  vi.spyOn(ChargeAgent, "getProcessRulesSync").mockReturnValue(rules);
  const chinesePrescriptionUsage = decoction();
  const chosen = MedicineChinesePrescriptionEditPage.show({
    tabType: MedicineChinesePanelType.TOTAL_DOSE,
    chinesePrescriptionUsage,
    process: Object.assign(new ChinesePrescriptionProcessingInfoRsp(), { isDecoction: true, usageType: 2 }),
  });
  // the keyboard opens by itself after a while
  await expect.element(page.getByRole("textbox")).toHaveFocus();
  // The field takes no decimals, so 7.2 ends up as 7.
  await userEvent.keyboard("7.2");
  await tap("确认");
  // The count is already in the object that was passed in, before 完成 is tapped.
  expect(chinesePrescriptionUsage.count).toBe(7);
  await tap("加工");
  await tap("煎药");
  await tap("完成");
  // No bags were given at the start, so the 3 comes from the change to 煎药.
  expect((await chosen)!.process).toMatchObject({ usageType: 1, processBagUnitCount: 3 });
});

test("a second tap on the chosen way of processing leaves its kind", async () => {
  // Both kinds share the type of their parent and differ only in `subType`.
  const children = ["机器煎药", "人工煎药"].map((name, index) => ({ name, type: 1, subType: index + 1 }));
  vi.spyOn(ChargeAgent, "getProcessRulesSync").mockReturnValue([{ name: "煎药", type: 1, children }]);
  const chosen = MedicineChinesePrescriptionEditPage.show({
    tabType: MedicineChinesePanelType.PROCESS,
    chinesePrescriptionUsage: decoction(),
    process: Object.assign(new ChinesePrescriptionProcessingInfoRsp(), { isDecoction: true, usageType: 2 }),
  });
  // The third tap hits 煎药 while 人工煎药 is chosen below it. It must not reset the kind, so
  // `usageSubType` is still 2.
  for (const text of ["煎药", "人工煎药", "煎药", "完成"]) await tap(text);
  expect((await chosen)!.process).toMatchObject({ usageType: 1, usageSubType: 2, processName: "人工煎药" });
});
