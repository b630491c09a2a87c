/*
 * Checks how `MedicalRecord` turns stored histories, examinations and diagnoses into display texts
 * and editable entries. Most cases pass a plain object through `record` and read getters of the
 * resulting instance, so mapping, parsing and formatting are tested together; the diagnosis cases
 * call `diagnosisFromJson` directly. The expected texts are exact down to separators and trailing
 * punctuation, because the same conversions also produce stored texts.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { diagnosisFromJson, MedicalRecord } from "./medical-record";

const record = (json: object) => JsonMapper.deserialize(MedicalRecord, json);

test.each([
  [
    "questions alone",
    '[{"label":"发热","value":1},{"label":"咳嗽","value":0},{"label":"旅居"}]',
    3,
    "发热（是）；咳嗽（否）；旅居",
  ],
  ["free text", "14天内无旅居史", 1, "14天内无旅居史"],
  ["a whole form", '{"patientChecked":true,"symptomList":[{"label":"旅居","value":"否"}]}', 1, "旅居（否）；"],
  ["no list and no form", "5", 0, ""],
])("an epidemiological history is read from %s", (_, epidemiologicalHistory, questions, text) => {
  const { __EpidemiologicalHistoryObj: history, displayEpidemiologicalHistory } = record({ epidemiologicalHistory });
  expect(history?.symptomList).toHaveLength(questions);
  expect(history?.suspiciousList).toEqual([]);
  // The stored form's members are spread over defaults, so this stays false unless the form sets
  // it. The text "5" is valid JSON but neither a list nor a form, which leaves just the defaults.
  expect(history?.patientChecked).toBe(text === "旅居（否）；");
  expect(displayEpidemiologicalHistory).toBe(text);
});

test("the summary lists what the doctor has entered, with structured histories as texts", () => {
  const suspicious = [
    { label: "发热", value: "无" },
    { label: "干咳", value: "有" },
  ];
  // The first item takes its text from the suspicious list, where a single "有" adds the warning.
  // The value "0" becomes 否, and the unanswered last question still gets its "；".
  const symptomList = [{ label: "陪同者", isSuspicious: true }, { label: "旅居史", value: "0" }, { label: "聚集发病" }];
  const { medicalRecordDisplayName } = record({
    chiefComplaint: "咳嗽3天",
    pastHistory: "",
    obstetricalHistory: [
      "经量适中",
      { type: "pregnant", pregnantCount: 2, birthCount: 0 },
      { type: "menstruation", menophaniaAge: 13, menstruationDays: [5, 7], menstrualCycle: [28, 28] },
    ],
    epidemiologicalHistory: JSON.stringify({ suspiciousList: suspicious, symptomList }),
    auxiliaryExaminations: [{ value: "血常规" }, { toothNos: [11] }, { value: "胸片" }],
    doctorAdvice: "多饮水<br>卧床休息",
  });
  expect(medicalRecordDisplayName).toBe(
    "[主诉] 咳嗽3天," +
      "[月经婚育史] 经量适中，孕2 产0，初潮年龄:13，行经天数:5~7，月经周期:28," +
      "[流行病史] 陪同者发热（无），干咳（有），需密切关注和引导新冠肺炎排查。旅居史（否）；聚集发病；," +
      "[辅助检查] 血常规、胸片," +
      "[医嘱] 多饮水\n卧床休息",
  );
  // "{}" is a form without questions, so its text is empty and the field drops out, as does the
  // empty list.
  expect(record({ obstetricalHistory: [], epidemiologicalHistory: "{}" }).medicalRecordDisplayName).toBe("");
  expect(record({ obstetricalHistory: "孕1产1" }).medicalRecordDisplayName).toBe("[月经婚育史] 孕1产1");
});

test.each([
  ["已婚，孕1产1", ["已婚，孕1产1"]],
  ['["<b>已婚</b>",{"type":"pregnant","pregnantCount":1}]', ["已婚", { type: "pregnant", pregnantCount: 1 }]],
  [undefined, []],
])("the obstetrical history %j is edited as %j", (obstetricalHistory, entries) => {
  // Text that isn't JSON stays one entry, even with a comma in it.
  expect(record({ obstetricalHistory }).obstetricalEntries).toEqual(entries);
});

test("an eye examination shows the part of the eye, then the right eye before the left", () => {
  const items = [
    { name: "角膜", leftEyeValue: "水肿", rightEyeValue: "透明" },
    { name: "晶体" },
    { leftEyeValue: "&lt;0.1" },
  ];
  // 晶体 has no value for either eye, so it gets no line.
  expect(record({ eyeExamination: { items } }).eyeExaminationStr).toBe(
    "角膜：右眼（OD）透明；左眼（OS）水肿\n左眼（OS）<0.1",
  );
  expect(record({}).eyeExaminationStr).toBe("");
});

test("finds notifiable diseases in the diagnoses of all teeth", () => {
  const extendDiagnosisInfos = [
    { toothNos: [11], value: [{ name: "龋齿" }, { name: "手足口病" }] },
    {},
    { value: [{ name: "肺结核" }, { name: "霍乱 " }, { name: "" }] },
  ];
  const found = record({ extendDiagnosisInfos });
  // Names are compared exactly: "霍乱 " with its trailing space isn't matched, though the display
  // text below keeps it.
  expect(found.includeInfectiousDiseasesList).toEqual({ classA: [], classB: ["肺结核"], classC: ["手足口病"] });
  expect(found.includeInfectiousDiseasesList.hasInfectiousDiseases).toBe(true);
  expect(found.showDentistryDiagnosisInfosText).toBe("龋齿、手足口病;;肺结核、霍乱 ");
  expect(record({}).includeInfectiousDiseasesList.hasInfectiousDiseases).toBe(false);
});

test("dental examinations show the teeth before the finding", () => {
  const dentistryExaminations = [{ toothNos: [11, 12], value: "叩痛" }, {}, { toothNos: [21] }];
  // The row without a finding shows just its tooth, and the empty row adds nothing.
  expect(record({ dentistryExaminations }).dentistryExaminationsStr).toBe("11、12 叩痛21");
  expect(record({}).dentistryExaminationsStr).toBeUndefined();
});

test.each([
  ["1.感冒，2. 咳嗽", "感冒、咳嗽"],
  ["感冒，咳嗽", "感冒，咳嗽"],
  ["1.发热38.5℃，2.咳嗽", "发热38.5℃、咳嗽"],
  ['["感冒","咳嗽"]', "感冒、咳嗽"],
  [["感冒"], "感冒"],
  [[], ""],
  [undefined, ""],
])("the diagnosis %o reads %s", (value, text) => {
  // In "38.5" a digit follows the dot, so it isn't taken as numbering. Without numbering, a comma
  // doesn't split the text.
  expect(diagnosisFromJson(value)).toBe(text);
});
