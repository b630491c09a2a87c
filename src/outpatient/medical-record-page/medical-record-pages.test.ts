/*
 * Checks the text rules of the record pages and the classes behind them without drawing anything.
 * Pages are constructed with plain props, and `textAfter` plays chips and typing into them, so a
 * table row reads as the text before, the steps and the text after. The tests of the screening and
 * the oral examination work on `EpidemiologicalAnswers` and `OralExamination` directly and look at
 * their stored form too, since that is what a reopened record starts from.
 */
import { describe, expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { MedicalRecordUtils } from "@/data/medical-record/medical-record-utils";
import type { BaseMedicalRecordPage } from "./base-medical-record-page";
import { ChiefComplaintInputPage, DentistryChiefComplaintInputPage } from "./chief-complaint-input-page";
import { EpidemiologicalAnswers, screeningQuestions, suspiciousSymptoms } from "./epidemiological-answers";
import { AllergicHistoryInputPage } from "./history-input-pages";
import { OralExamination } from "./oral-examination";
import { OutpatientDiagnosisInputPage } from "./outpatient-diagnosis-input-page";
import { OutpatientObstetricalHistoryInputPage } from "./outpatient-obstetrical-history-input-page";
import { OutpatientPastHistoryInputPage } from "./outpatient-past-history-input-page";
import { OutpatientPhysicalExaminationInputPage } from "./outpatient-physical-examination-input-page";
import { formatTongueValue } from "./physical-examination-findings";
import { replaceTypedWord, tidyPieces } from "./record-pieces";

/** Taps chips, written "type:text", one after the other. A text without a type is typed at the end. */
function textAfter(page: BaseMedicalRecordPage<any>, ...steps: string[]): string {
  for (const step of steps) {
    // Reversed, the text comes first and a missing type is `undefined`: symptom:头痛 gives 头痛 and
    // symptom, while ，皮试阳性 gives only a text. A step can't have a colon within its text.
    const [info, type] = step.split(":").reverse();
    if (type) page.handleSelectChip({ type, info });
    else page.handleChangeInputValue(page.inputValue + info);
  }
  return page.inputValue;
}

describe("chips of the chief complaint", () => {
  // A duration belongs to the symptom at the end: 头痛 becomes 头痛3天, and after the typed 夜里咳。 it
  // takes the place of the full stop. In the last row the second 咳嗽 becomes 咳嗽3天, which the text
  // already has, so one of them remains.
  test.each([
    ["发热，咳嗽", ["symptom:头痛", "common:3天"], "发热，咳嗽，头痛3天"],
    ["发热", ["symptom:发热"], "发热"],
    ["", ["common:3天"], "3天"],
    ["发热", ["，夜里咳。", "common:3天", "symptom:头痛"], "发热，夜里咳3天，头痛"],
    ["咳嗽3天，咳嗽", ["common:3天"], "咳嗽3天"],
  ])("change %j by %j", (chiefComplaint, steps, text) => {
    expect(textAfter(new ChiefComplaintInputPage({ chiefComplaint }), ...steps)).toBe(text);
  });

  // Position, tooth, symptom and duration run together while they come in this order. 右下 after 后牙
  // begins a new phrase, a symptom doesn't join a bare position, and a second duration stands on
  // its own.
  test.each([
    [["toothPos:左上", "toothLabel:后牙", "symptoms:自发痛", "timeList:3天"], "左上后牙自发痛3天"],
    [["toothPos:左上", "toothLabel:后牙", "toothPos:右下", "symptoms:松动"], "左上后牙，右下，松动"],
    [["symptoms:松动", "timeList:1周", "timeList:3天", "requirementsList:要求拔牙"], "松动1周，3天，要求拔牙"],
  ])("make phrases about teeth: %j", (steps, text) => {
    expect(textAfter(new DentistryChiefComplaintInputPage({}), ...steps)).toBe(text);
  });
});

// Illnesses gather in the one phrase with 既往有, even when others follow it: 贫血 goes behind 痛风 and
// before ，吸烟. An illness, allergy or habit already there isn't repeated, a doubled comma becomes
// one, and ； within the text stays.
test.each([
  ["体健", ["past:高血压", "past:糖尿病", "allergy:青霉素", "past:高血压"], "体健，既往有高血压、糖尿病，青霉素过敏"],
  ["患者既往有痛风，吸烟", ["past:贫血", "past:痛风", "personal:吸烟"], "患者既往有痛风、贫血，吸烟"],
  ["海鲜过敏；乏力。", ["allergy:花粉", "past:贫血"], "海鲜过敏；乏力，花粉过敏，既往有贫血"],
  ["体健，，青霉素过敏", ["allergy:青霉素", "normal:否认输血史"], "体健，青霉素过敏，否认输血史"],
])("the past history %j changes by %j", (text, steps, changed) => {
  expect(textAfter(new OutpatientPastHistoryInputPage({ text }), ...steps)).toBe(changed);
});

test("allergies are written by name, each once", () => {
  // The line feed at the end must not hide that 青霉素过敏 is already there.
  const page = new AllergicHistoryInputPage({ text: "青霉素过敏\n" });
  expect(textAfter(page, "allergy:海鲜", "allergy:青霉素", "，皮试阳性")).toBe("青霉素过敏，海鲜过敏，皮试阳性");
});

// Two pressures form one pair with the higher in front, so 80 and 120 give 120/80, and a later
// pair replaces the first. A new temperature replaces the old one, but 呼吸:18 leaves 呼吸音粗 alone
// although both begin alike. Findings of one part are joined by 、, and 苔腻 with 苔黄 becomes 苔黄腻.
test.each([
  [["血压:130", "血压:80", "体温:36.5", "体温:37.0"], "血压130/80mmHg，体温37.0℃"],
  [["血压:130", "血压:80", "血压:130", "血压:90"], "血压130/90mmHg"],
  [["血压:80", "血压:120"], "血压120/80mmHg"],
  [["呼吸音粗", "呼吸:18", "呼吸:20"], "呼吸音粗，呼吸20次/分"],
  [["咽部:充血", "咽部:水肿", "咽部:充血", "一般:精神可"], "咽部充血、水肿，精神可"],
  [["舌苔:苔腻", "舌苔:苔黄", "舌苔:苔黄", "舌苔:苔厚"], "苔黄腻，苔厚"],
])("the physical examination collects %j", (steps, text) => {
  expect(textAfter(new OutpatientPhysicalExaminationInputPage({}), ...steps)).toBe(text);
});

// 苔 is said once, and the colour goes first even when the texture was chosen before it.
test("a tongue's coating is named by colour, then by texture", () => {
  expect(formatTongueValue("苔厚", "苔白")).toBe("苔白厚");
  expect(formatTongueValue("舌红", "少津")).toBe("舌红少津");
});

// The typed word is what follows the last mark, and a comma between names is rewritten as 、. If
// the found name is already in the text, as in the fourth row, nothing changes and the typed 支
// stays.
test.each([
  ["高血压病、支", "急性支气管炎", "高血压病、急性支气管炎"],
  ["支", "支气管炎", "支气管炎"],
  ["支气管炎，支", "支气管哮喘", "支气管炎、支气管哮喘"],
  ["支气管炎、支", "支气管炎", "支气管炎、支"],
  ["支气管炎、", "肺炎", "支气管炎、肺炎"],
])("in %j the found name %j takes the place of what was typed", (text, name, changed) => {
  expect(replaceTypedWord(text, name, "、")).toBe(changed);
});

// The comma and the line break after it make one 、 and not two, while the space within 发热 待查
// doesn't divide the name.
test("diagnoses that another program has put on lines of their own open as single names", () => {
  const page = new OutpatientDiagnosisInputPage({ diagnosis: "感冒，<br/>发热&nbsp;待查" });
  expect(page.inputValue).toBe("感冒、发热 待查");
});

// The letters of the break tag also occur in the names. Stripping them one by one, and not as
// whole tags, would take the b from 2型糖尿病b and the r from r波异常.
test("tidying takes marks and markup away at the ends of names, and no letters", () => {
  expect(tidyPieces("、<br/>维生素b缺乏、、2型糖尿病b。<br>、r波异常，", "、")).toBe(
    "维生素b缺乏、2型糖尿病b、r波异常",
  );
});

// 孕 and 产 share one phrase with 孕 in front, and a new number replaces the old: 孕3, 产1, 孕2 end as
// 孕2 产1. With 产1 alone the part before the space is empty, hence the leading space in the first
// row. In the third row 已婚 removes 未婚 and goes to the end, and the 体健 typed again is dropped.
test.each([
  [[], ["fertility:产1"], " 产1"],
  [["已婚"], ["fertility:孕3", "menses:量多", "fertility:产1", "fertility:孕2"], "已婚，孕2 产1，量多"],
  [["未婚", "体健"], ["marital:已婚", "，体健", "fertility:孕0"], "体健，已婚，孕0"],
  [[{ type: "menstruation", menstruationDays: [5, 7] }], ["，孕1", "fertility:产1"], "行经天数:5~7，孕1 产1"],
] as const)("the menstrual and fertility history %j changes by %j", (obstetricalHistoryOrigin, steps, text) => {
  // The page gets a clone, and the comparison at the end shows that it leaves the history handed
  // to it unchanged.
  const history = structuredClone(obstetricalHistoryOrigin) as never;
  const page = new OutpatientObstetricalHistoryInputPage({ obstetricalHistoryOrigin: history });
  // The page is never mounted, so there is nothing that `setState` could redraw.
  vi.spyOn(page, "setState").mockReturnValue();
  expect(textAfter(page, ...steps)).toBe(text);
  expect(history).toEqual(obstetricalHistoryOrigin);
});

test("a confirmed history keeps what only other programs read", () => {
  const pop = vi.spyOn(KIVNavigator, "pop").mockReturnValue(undefined as never);
  const menstruation = { type: "menstruation", menopauseAge: 50, menopauseTab: 1 } as const;
  new OutpatientObstetricalHistoryInputPage({ obstetricalHistoryOrigin: ["已婚", menstruation] }).saveInputValue();
  expect(pop).toHaveBeenCalledWith(["已婚", menstruation]);
});

describe("the epidemiological screening", () => {
  // Takes the way of an opened record, through the mapper, so that the tests also show that
  // `toText` can be read back.
  const stored = (text: string) =>
    JsonMapper.deserialize(MedicalRecord, { epidemiologicalHistory: text }).__EpidemiologicalHistoryObj;
  const display = (answers: EpidemiologicalAnswers) =>
    MedicalRecordUtils.getEpidemiologicalHistoryStr(stored(answers.toText()));
  const [firstQuestion, secondQuestion] = screeningQuestions.labels as [string, string];

  test("stores answers with the persons whom they are about", () => {
    const answers = new EpidemiologicalAnswers();
    // Answers are given out of order, 干咳 before 发热 and the second question before the first. The
    // text follows the order of the labels.
    answers.answer(screeningQuestions, secondQuestion, "否");
    answers.answer(suspiciousSymptoms, "干咳", "有");
    answers.answer(suspiciousSymptoms, "发热", "无");
    answers.answer(screeningQuestions, firstQuestion, "是");
    expect(display(answers)).toBe(
      `发热（无），干咳（有），需密切关注和引导新冠肺炎排查。${firstQuestion}（是）；${secondQuestion}（否）；`,
    );

    // Built from the stored text, so it shares nothing with `answers`, whose own display is
    // checked once more at the end.
    const reopened = new EpidemiologicalAnswers(stored(answers.toText()));
    reopened.choosePersons({ attendantChecked: true });
    reopened.answerNoToAll(suspiciousSymptoms);
    expect(reopened.isNoToAll(suspiciousSymptoms)).toBe(true);
    expect(reopened.isNoToAll(screeningQuestions)).toBe(false);
    expect(display(reopened)).toMatch(/^患者（及陪同者）发热（无），.*嗅觉味觉减退（无）。14天/);
    expect(display(answers)).toMatch(/^发热（无），干咳（有）/);
  });

  test("is empty without an answer, whoever is chosen", () => {
    const answers = new EpidemiologicalAnswers();
    answers.choosePersons({ patientChecked: false, attendantChecked: true });
    // Setting 发热 and taking it back leaves behind the entry that names the persons. It doesn't
    // count as an answer, so the text is empty.
    answers.answer(suspiciousSymptoms, "发热", "有");
    answers.answer(suspiciousSymptoms, "发热");
    expect(answers.toText()).toBe("");
  });

  test("reads the answers out of an old record's text, and leaves free text whole", () => {
    // The question contains a comma at which the reading splits it, and unless the two parts were
    // joined again its answer couldn't be found. The narrow bracket before 否 is read as well and
    // displayed as a wide one.
    const text = `患者可疑症状排查：发热（无），干咳（有），需密切关注和引导新冠肺炎排查。${secondQuestion}(否）；外出务工`;
    const answers = new EpidemiologicalAnswers(stored(text));
    expect(answers.answerTo(suspiciousSymptoms, "干咳")).toBe("有");
    expect(answers.answerTo(screeningQuestions, secondQuestion)).toBe("否");
    expect(display(answers)).toBe(`${text.replace("(", "（")}；`);
    // Without an answer in brackets the text isn't taken apart, not even at its comma, and remains
    // one entry.
    expect(new EpidemiologicalAnswers(stored("未外出，无接触")).others).toMatchObject([{ label: "未外出，无接触" }]);
  });

  test("keeps what older records say otherwise until it is taken out", () => {
    const answers = new EpidemiologicalAnswers(
      stored(
        JSON.stringify([
          { label: firstQuestion, value: 0 },
          { label: "旅居史", value: 1 },
        ]),
      ),
    );
    // The stored 0 is a number, but as a key it becomes "0" and is read as 否; likewise 1 becomes
    // 是.
    expect(answers.answerTo(screeningQuestions, firstQuestion)).toBe("否");
    expect(answers.others).toEqual([{ label: "旅居史", value: "是" }]);
    // `remove` compares objects, so it needs the very entry that `others` returns and not an equal
    // one.
    answers.remove(answers.others[0]!);
    expect(answers.others).toEqual([]);

    // 胸闷 isn't among the symptoms asked, so if it stayed, the record would still say 有 after
    // everything was denied.
    const older = new EpidemiologicalAnswers({ suspiciousList: [{ label: "胸闷", value: "有" }] });
    older.answerNoToAll(suspiciousSymptoms);
    expect(older.toText()).not.toContain("胸闷");
  });
});

describe("the oral examination", () => {
  const caries = {
    positions: [
      { position: "topRight", dataNo: [1, 2] },
      { position: "bottomRight", dataNo: [6] },
    ],
    describes: ["龋坏"],
  } as const;
  // Cloned for each test, because findings are added to the open examination while `caries` also
  // serves as the expected value. The second entry has no teeth and so becomes the text.
  const open = () => new OralExamination([structuredClone(caries) as never, { describes: ["牙龈红肿", "牙石"] }]);

  test("gathers findings for the teeth chosen last, and others as text", () => {
    const examination = open();
    // Quadrant and number make up a tooth's number: topRight with 1 and 2 gives 21 and 22,
    // bottomRight with 6 gives 36.
    expect(examination.allToothNos).toEqual([21, 22, 36]);
    expect(examination.text).toBe("牙龈红肿，牙石");

    // `choose` takes all chosen teeth and not just the new one. 46 and 47 come before any finding
    // and form one group; 11 comes after 残根, so it begins another, which has no finding at the end
    // and isn't stored.
    examination.choose([21, 22, 36, 46]);
    examination.choose([21, 22, 36, 46, 47]);
    examination.describe("残根");
    examination.describe("残根");
    examination.choose([21, 22, 36, 46, 47, 11]);
    // The text handed in replaces 牙龈红肿，牙石, and its closing comma is dropped.
    expect(JSON.parse(examination.toJson("口腔卫生差，"))).toEqual([
      caries,
      { positions: [{ position: "bottomLeft", dataNo: [6, 7] }], describes: ["残根"] },
      { positions: [], describes: ["口腔卫生差"] },
    ]);
  });

  test("goes on with a tooth's findings when it is tapped again, and drops one that has none yet", () => {
    const examination = open();
    examination.choose([21, 22, 36, 11]);
    examination.choose([21, 22, 36]);
    expect(examination.allToothNos).toEqual([21, 22, 36]);
    // 36 is missing from the chosen teeth, as after a second tap on it. Its group already has a
    // finding, so the tooth stays, and 叩痛 goes to that group.
    examination.choose([21, 22]);
    examination.describe("叩痛");
    expect(JSON.parse(examination.toJson(""))).toEqual([{ ...caries, describes: ["龋坏", "叩痛"] }]);
    // Removes the whole group with its three teeth and not 36 alone, so nothing is left to store.
    examination.remove(examination.current!);
    expect([examination.allToothNos, examination.toJson("")]).toEqual([[], "[]"]);
  });
});
