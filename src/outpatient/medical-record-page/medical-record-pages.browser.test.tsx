/*
 * Drives the record pages in a browser with keyboard, taps and touches, and checks what each page
 * gives back through the promise of its `show`. Every test begins on a newly drawn navigator,
 * opens a page on it and confirms with 确定; tests that type at once wait for the input's focus
 * first, or the keys would go astray. Calls to the server are replaced by mocks, so a test decides
 * what is found and when a search fails.
 */
import { Text } from "@host";
import { draw, finger, labelled } from "@testing/draw";
import { goBack, tap, tapAt } from "@testing/user";
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ShebaoAgent } from "@/data/shebao/shebao-agent";
import { OutpatientAgent } from "../data/outpatient-agent";
import { SuggestService } from "../data/reference/suggest-service";
import { SyndromeInputPage } from "./chinese-terms-input-pages";
import { DefaultOralExaminationInputPage } from "./default-oral-examination-input-page";
import { DentistryDiagnosisInputPage } from "./dentistry-diagnosis-input-page";
import { OutpatientDiagnosisInputPage } from "./outpatient-diagnosis-input-page";
import { OutpatientObstetricalHistoryInputPage } from "./outpatient-obstetrical-history-input-page";
import { PrescriptionInputPage } from "./prescription-input-page";
import { RecordTextInputPage } from "./record-text-input-page";

beforeEach(() => {
  draw(<KIVNavigator initialRoute={{ page: <Text>page</Text> }} />);
});

test("diagnoses are found by what is typed, and the next can be typed at once", async () => {
  const search = vi.spyOn(ShebaoAgent, "getDiseasesSearchList");
  // The name is built from the word asked for, so 支气管炎 is offered only if 支 alone is searched and
  // not the whole text 高血压病、支.
  search.mockImplementation(async (word) => ({ diagnosisInfos: [{ name: `${word}气管炎` }] }));
  const diagnosis = OutpatientDiagnosisInputPage.show({ diagnosis: "高血压病" });
  const input = page.getByPlaceholder("请输入诊断");
  await expect.element(input).toHaveFocus();
  await userEvent.keyboard("支");
  await tap("支气管炎");
  await expect.element(input).toHaveValue("高血压病、支气管炎、");
  await expect.element(page.getByText("支气管炎", { exact: true })).not.toBeInTheDocument();

  // A failing search must not keep typed text from being confirmed. Neither Enter nor the closing
  // 。 leaves a trace in the answer, which ends in 上火.
  search.mockRejectedValue(new Error("no network"));
  await userEvent.keyboard("{Enter}上火。");
  await tap("确定");
  expect(await diagnosis).toBe("高血压病、支气管炎、上火");
});

test("a tap above the panel or the way back doesn't throw away what was typed", async () => {
  const text = RecordTextInputPage.show({ title: "现病史", text: "咳嗽" });
  await expect.element(page.getByPlaceholder("请输入现病史")).toHaveFocus();
  await userEvent.keyboard("{End}三天");
  // This point lies above the panel. Since something was typed, the tap brings up a question, as
  // the way back does, and 取消 returns to the text.
  await tapAt(195, 40);
  await tap("取消");
  await goBack();
  await tap("取消");
  await tap("确定");
  expect(await text).toBe("咳嗽三天");

  // With nothing changed the same tap closes the page without a question, and `undefined` tells
  // that apart from an emptied text.
  const untouched = RecordTextInputPage.show({ title: "现病史", text: "咳嗽" });
  await expect.element(page.getByPlaceholder("请输入现病史")).toHaveFocus();
  await tapAt(195, 40);
  expect(await untouched).toBeUndefined();
});

test("teeth are chosen on the chart, findings by chips", async () => {
  const examination = DefaultOralExaminationInputPage.show({});
  // The touch starts and ends in the middle of the tooth, so it is a tap and no drag.
  const touch = async (tooth: number) => {
    const { x, y, width, height } = labelled(String(tooth)).getBoundingClientRect();
    await finger([x + width / 2, y + height / 2], [x + width / 2, y + height / 2]);
  };
  // once the panel has come to its place
  await tap("牙齿");
  await touch(46);
  await tap("残根");
  // 11 gets no finding before 46 is touched again, so it is missing from the result, and 叩痛 joins
  // 残根 on 46.
  await touch(11);
  await touch(46);
  await tap("叩痛");
  await tap("牙周");
  await tap("牙龈出血");
  await tap("确定");
  // Sides are those of the chart as seen, so 46 is number 6 at the bottom left. The finding under
  // 牙周 is stored without teeth, although 46 was chosen last.
  expect(JSON.parse(await examination)).toEqual([
    { positions: [{ position: "bottomLeft", dataNo: [6] }], describes: ["残根", "叩痛"] },
    { positions: [], describes: ["牙龈出血"] },
  ]);
});

test("formulas are found among the doctor's templates", async () => {
  const search = vi.spyOn(OutpatientAgent, "searchTemplateV2");
  // The second row is a folder and not a formula, so it must not be offered although its name
  // matches.
  search.mockResolvedValue({
    total: 2,
    rows: [
      { id: "1", name: "桂枝汤" },
      { name: "桂枝类方", isFolder: 1 },
    ] as any,
  });
  const formula = PrescriptionInputPage.show({ text: "二陈汤" });
  await expect.element(page.getByPlaceholder("请输入方药")).toHaveFocus();
  await userEvent.keyboard("{End}，桂枝");
  await expect.element(page.getByText("桂枝汤")).toBeVisible();
  expect(page.getByText("桂枝类方").elements()).toEqual([]);
  await tap("桂枝汤");
  // The picked 桂枝汤 has replaced the typed 桂枝 and is followed by a comma, so the next formula can
  // be typed directly.
  await userEvent.keyboard("麻黄10g、桂枝6g。");
  await tap("确定");
  expect(await formula).toBe("二陈汤，桂枝汤，麻黄10g、桂枝6g。");
  expect(search).toHaveBeenCalledWith("prescription", { keyword: "桂枝", offset: 0, limit: 10 });
  // In a prescription 、 doesn't begin a new word: the keyword is everything after the last comma,
  // with its closing 。.
  expect(search.mock.lastCall?.[1]).toMatchObject({ keyword: "麻黄10g、桂枝6g。" });
});

test("syndromes are completed from the dictionary, and none are offered for another word", async () => {
  const search = vi.spyOn(SuggestService, "suggestSearch");
  search.mockImplementation(async ({ keyword }) => ({ hits: [{ name: `${keyword}犯肺证` }] }));
  const syndrome = SyndromeInputPage.show({ text: "脾虚湿盛证" });
  await expect.element(page.getByPlaceholder("请输入辨证")).toHaveFocus();
  await userEvent.keyboard("{End}，风热");
  await tap("风热犯肺证");
  // From here on the search fails. What was found for 风热 has to leave the list all the same, or it
  // would be offered for 痰.
  search.mockRejectedValue(new Error("no network"));
  await userEvent.keyboard("痰");
  // Waits until 痰 has been asked for, so that the check below can't pass too early.
  await expect.poll(() => search.mock.lastCall?.[0]).toMatchObject({ keyword: "痰", client: "tcm-syndrome" });
  await expect.element(page.getByText("风热犯肺证", { exact: true })).not.toBeInTheDocument();
  await tap("确定");
  expect(await syndrome).toBe("脾虚湿盛证，风热犯肺证，痰");
});

test("the diagnoses of teeth keep their codes, and one with the same code gives way", async () => {
  const caries = { name: "龋病", code: "K02.9" };
  const pulpitis = { name: "牙髓炎", code: "K04.0" };
  // Shares its code with 牙髓炎 and therefore takes its place at the front, while 龋病 keeps K02.9
  // although only names stand in the text.
  const found = { name: "急性牙髓炎", code: "K04.0" };
  vi.spyOn(ShebaoAgent, "getDiseasesSearchList").mockResolvedValue({ diagnosisInfos: [found] });
  const value = { toothNos: [46], value: [pulpitis, caries] };
  const row = DentistryDiagnosisInputPage.show({ diagnosisInfos: value });
  const input = page.getByPlaceholder("请输入诊断");
  await expect.element(input).toHaveFocus();
  await userEvent.keyboard("急性");
  await tap("急性牙髓炎");
  await expect.element(input).toHaveValue("急性牙髓炎、龋病、");
  await userEvent.keyboard("牙石");
  await tap("确定");
  // 牙石 is typed and never picked, so it is answered with an empty code.
  const calculus = { name: "牙石", code: "", type: 0, hint: "" };
  expect(await row).toEqual({ toothNos: [46], value: [found, caries, calculus] });
  expect(value.value).toEqual([pulpitis, caries]);
});

test("the menstrual history is filled in by chips and numbers, in whichever order", async () => {
  const history = OutpatientObstetricalHistoryInputPage.show({ obstetricalHistoryOrigin: ["未婚"] });
  await tap("已婚");
  await tap("孕2");
  // The most days are entered before the fewest, yet the answer is [5, 7]: the field decides the
  // position, not the order of typing. Likewise 产1, tapped after the numbers, still joins 孕2 in
  // one entry, and 已婚 replaces 未婚.
  await userEvent.click(page.getByLabelText("行经天数最多"));
  await userEvent.keyboard("7");
  await userEvent.click(page.getByLabelText("行经天数最少"));
  await userEvent.keyboard("5");
  await userEvent.click(page.getByLabelText("初潮年龄", { exact: true }));
  await userEvent.keyboard("13");
  await tap("产1");
  await tap("确定");
  expect(await history).toEqual([
    "已婚",
    { type: "pregnant", pregnantCount: 2, birthCount: 1 },
    { type: "menstruation", menophaniaAge: 13, menstruationDays: [5, 7] },
  ]);
});
