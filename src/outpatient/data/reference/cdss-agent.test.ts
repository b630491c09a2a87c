/*
 * Checks the clinical decision support calls against the example service: suggested usage and
 * diagnoses, the prescription review and the acupuncture tree. The review test builds a sheet
 * whose medicines conflict with the patient, the type of prescription and each other, then
 * compares the findings in order. Reading a finding's detail is also tested without the service,
 * as its text can take several forms.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { examplePatients } from "@service/world/patients/example-patients";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import { OutpatientInvoiceDetail } from "../consultation-sheet";
import { VerifyItem, VerifyItemDetail } from "../prescription/prescription-review";
import { CDSSAgent } from "./cdss-agent";
import { VerifyLevel } from "./cdss-codes";

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(signOut);

test("the suggested usage of a medicine depends on the patient's age and weight", async () => {
  // The medicine stays the same, so differences between the answers come from the person alone.
  const ask = (person: object) => CDSSAgent.getMedicineUsage({ goodsId: goodsId("cefixime"), ...person });
  expect(await ask({ age: 40 })).toMatchObject({ usage: "口服", dosage: "0.1", dosageUnit: "g", freq: "bid" });
  expect(await ask({ age: 5, weight: 18 })).toMatchObject({ dosage: "0.03" });
  // An unknown medicine is no error: the call resolves, and the answer just lacks a usage.
  expect(await CDSSAgent.getMedicineUsage({ medicineCadn: "没有的药" })).not.toHaveProperty("usage");
});

test("suggested diagnoses match the complaint and sex, and their prescriptions can be added like templates", async () => {
  const names = async (q: string, sex: string) =>
    (await CDSSAgent.getDiagnosis({ q, sex, age: 30 })).list!.map(({ diseaseName }) => diseaseName);
  expect(await names("咳嗽伴咳痰3天", "男")).toEqual(["急性支气管炎", "急性上呼吸道感染"]);
  expect(await names("痛经2天", "女")).toEqual(["痛经"]);
  // The same complaint gives an empty list for the other sex, not a missing one.
  expect(await names("痛经2天", "男")).toEqual([]);

  const { list } = (await CDSSAgent.getChineseDiagnosis({ syndrome: "心脾两虚证", sex: "女", age: undefined }))!;
  // The suggestion is converted to a template and read through `prInfo`, the other name of
  // `detail`, so it can be used like a saved template.
  const [form] = list![0]!.prescriptionExam![0]!.tansExam2TemplateDetail().prInfo!.prescriptionChineseForms!;
  expect(form!.doseCount).toBe(1);
  expect(form!.prescriptionFormItems![0]).toMatchObject({ displayName: "酸枣仁", unit: "g", unitCount: 15 });
  expect((await CDSSAgent.getSuggestDisease("gxy"))[0]!.source).toMatchObject({ diseaseName: "高血压病" });
});

test("the review finds medicines that the patient must not take, and those that interact", async () => {
  // The key of the example medicine doubles as the `keyId` of its line, so a finding can be traced
  // back to its line.
  const lines = (...goods: Parameters<typeof goodsId>[0][]) =>
    goods.map((key) => ({ keyId: key, goodsId: goodsId(key), unitCount: 1 }));
  // Only the patient's id is given, so the allergy must come from the stored record. The second
  // form is marked as `JING2` and the herbal form has no mark, which decides how severe the
  // findings about controlled medicines are.
  const sheet = JsonMapper.deserialize(OutpatientInvoiceDetail, {
    patient: { id: examplePatients.allergic.id },
    prescriptionWesternForms: [
      { prescriptionFormItems: lines("amoxicillin") },
      {
        psychotropicNarcoticType: PsychotropicNarcoticTypeEnum.JING2,
        prescriptionFormItems: lines("tramadol", "diazepam"),
      },
    ],
    prescriptionChineseForms: [{ prescriptionFormItems: lines("aconite", "pinellia") }],
  });
  const review = await CDSSAgent.outpatientVerify(sheet);
  // A detail is either a record or plain text. A record about an interaction has no `cadn`, so its
  // composed sentence is taken instead.
  const findings = review.data!.map(({ cnName, mapToVerifyLevel, detail }) => {
    return [
      cnName,
      mapToVerifyLevel,
      detail instanceof VerifyItemDetail ? (detail.cadn ?? detail.western?.displayErrorInfo) : detail,
    ];
  });
  const { forbid, tips } = VerifyLevel;
  // The order counts: everything forbidden precedes the tips. Tramadol and diazepam only give tips
  // because their form has the matching type, while aconite is forbidden on an unmarked form.
  expect(findings).toEqual([
    ["管制药品", forbid, "制附子"],
    ["过敏史", forbid, "阿莫西林胶囊"],
    ["药物相互作用", forbid, "盐酸曲马多缓释片与地西泮片合用可加重中枢抑制，有呼吸抑制的风险（风险等级：禁用）"],
    ["配伍禁忌", forbid, "制附子反法半夏，属于十八反"],
    ["管制药品", tips, "盐酸曲马多缓释片"],
    ["管制药品", tips, "地西泮片"],
  ]);
  const [aconite, tramadol] = review.hasControlledSubstancesRule.map(({ detail }) => detail as VerifyItemDetail);
  // `index` counts within a type of prescription: the herbal form is third on the sheet but has 0,
  // and tramadol's form has 1, after the one with amoxicillin.
  expect(aconite).toMatchObject({
    prescriptionName: "中药处方",
    index: 0,
    psychotropicNarcoticType: PsychotropicNarcoticTypeEnum.DU,
  });
  expect(tramadol).toMatchObject({ prescriptionName: "中西成药处方", index: 1, keyId: "tramadol" });
  // With the second argument set, three of the six findings remain.
  expect((await CDSSAgent.outpatientVerify(sheet, true)).data).toHaveLength(3);
});

// "12" is valid JSON but not an object, so it stays text and doesn't become a number. Herbal
// reasons are joined with line breaks.
test.each([
  ['{"chinese":[{"reason":"一"},{"reason":"二"}]}', "一\n二"],
  ["请核对剂量", "请核对剂量"],
  ["12", "12"],
  ['{"cadn":"布洛芬"}', expect.any(VerifyItemDetail)],
])("the detail %s of a finding is read, and kept as it came", (text, detail) => {
  // Level 99 isn't in the map of known levels and therefore counts as `pass`.
  expect(JsonMapper.deserialize(VerifyItem, { detail: text, level: 99 })).toMatchObject({
    detail,
    __originDetail: text,
    mapToVerifyLevel: VerifyLevel.pass,
  });
});

test("acupuncture points are listed by meridian, then by school, then by region of the body", async () => {
  const tree = await CDSSAgent.getAcupuncture();
  // An array must match in length, so the empty objects state that this meridian has exactly seven
  // points.
  expect(tree[0]).toMatchObject({ name: "手太阴肺经", children: [{ name: "中府", type: 1 }, {}, {}, {}, {}, {}, {}] });
  const [schools, body] = tree.slice(-2);
  // A school's heading stands in the same list as its points, directly before them, and is
  // recognised by `__isSecondary`.
  expect(schools!.children!.slice(0, 2)).toMatchObject([{ name: "头针", __isSecondary: true }, { name: "百会" }]);
  // Regions are one level deeper. 百会 appears here again, now marked as found by its position on
  // the body.
  expect(body!.children![0]!.children![0]).toMatchObject({ name: "百会", __isBodyPosition: true });
  // An answer with meridians alone must not gain empty entries for schools or regions.
  answerHttp(() => ({ text: '{"data":{"acupuncture":[{"name":"任脉"}]}}' }));
  expect(await CDSSAgent.getAcupuncture()).toEqual([{ name: "任脉" }]);
});
