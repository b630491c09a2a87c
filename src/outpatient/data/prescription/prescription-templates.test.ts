/*
 * Exercises the template agents against the example service, from search and catalogue browsing to
 * saving and access by other doctors. Most tests take a folder or template id from one call and
 * pass it to the next, so their steps depend on order. The result of a call also depends on who is
 * signed in at that moment, which two tests use by switching doctors halfway. Ordinary catalogues
 * are read level by level, while a hospital's tree arrives with its templates already inside the
 * folders.
 */
import { goodsId } from "@service/world/goods/example-goods";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { HospitalCatalogueAgent } from "../reference/hospital-catalogue-agent";
import { OutpatientTemplateAgent } from "../reference/template-agent";
import {
  CataloguesItem,
  OutpatientTemplateType,
  PrescriptionTemplate,
  PrescriptionTemplateInfo,
  PrescriptionTemplateSubType,
  PrescriptionTemplateType,
} from "./prescription-templates";

const { prescription, diagnosisTreatment } = OutpatientTemplateType;
const { personal, clinic, chain, system } = PrescriptionTemplateType;

// The host is reset before the sign-in, so that each test begins with a new session as the same
// doctor.
beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(signOut);

const names = (rows: { name?: string }[] | undefined) => rows?.map(({ name }) => name);
/**
 * Goes through the mapper because nested lists must become form and line objects; a plain literal
 * would lack their methods.
 */
const contentOf = (json: object) => JsonMapper.deserialize(PrescriptionTemplateInfo, json);

test("a template's content can be read by two names", () => {
  const template = new PrescriptionTemplate();
  // Written by one name and read by the other. The JSON has only `detail`, so the content isn't
  // sent twice.
  template.prInfo = contentOf({ productForms: [{}] });
  expect(template.detail?.productForms).toHaveLength(1);
  expect(JSON.parse(JSON.stringify(template))).toEqual({ detail: { productForms: [{}] } });
  // Only the number 1 makes a folder; a missing value counts as a template.
  expect([1, 0, undefined].map((isFolder) => Object.assign(new CataloguesItem(), { isFolder }).folder)).toEqual([
    true,
    false,
    false,
  ]);
});

test("templates are found by name, initials, owner and type, most used first", async () => {
  const { classical } = PrescriptionTemplateSubType;
  const search = async (options?: Parameters<typeof OutpatientTemplateAgent.searchTemplate>[0]) =>
    names((await OutpatientTemplateAgent.searchTemplate(options)).list);
  expect(await search({ types: [personal], subTypes: PrescriptionTemplateSubType.all })).toEqual([
    "失眠调理方",
    "上呼吸道感染",
  ]);
  // GZT are the pinyin initials of 桂枝汤.
  expect(await search({ keyword: "GZT" })).toEqual(["桂枝汤"]);
  // An offset of 1 skips the first match, and the limit keeps the next two.
  expect(await search({ subTypes: [classical], offset: 1, limit: 2 })).toEqual(["小柴胡汤", "四君子汤"]);

  // This search answers in `rows` with a total, whereas `searchTemplate` answers in `list`.
  const { rows, total } = await OutpatientTemplateAgent.searchTemplateV2(prescription, { keyword: "方" });
  expect([names(rows), total]).toEqual([["失眠调理方"], 1]);
  const [used] = (await OutpatientTemplateAgent.searchTemplate({ keyword: "四物汤" })).list!;
  // One use is enough to move the template to the front of an unfiltered search. It comes last
  // because it could change the orders expected above.
  await OutpatientTemplateAgent.templateApply(prescription, used!.id!);
  expect((await search())![0]).toBe("四物汤");
});

test("a catalogue is loaded folder by folder", async () => {
  const tree = await OutpatientTemplateAgent.templatesFolderTree(prescription, system);
  expect(names(tree?.children)).toEqual(["解表剂", "和解剂", "补益剂"]);
  // The last of the three folders, 补益剂, whose id then selects the level to load.
  const folder = tree!.children!.at(-1)!;
  expect(folder.folderIdWithNameList).toEqual({ id: folder.id, name: "补益剂" });
  const level = await OutpatientTemplateAgent.templatesCatalogueList(prescription, {
    category: system,
    parentId: folder.id,
  });
  expect(names(level?.catalogues)).toEqual(["四君子汤", "四物汤"]);
  const template = await OutpatientTemplateAgent.getTemplateDetail(prescription, level!.catalogues![0]!.id!);
  expect(template).toMatchObject({ source: "《太平惠民和剂局方》", effect: "益气健脾" });
  // Calling a method on the form also shows that the loaded content was converted to classes,
  // since plain JSON has no methods.
  expect(template!.detail!.prescriptionChineseForms![0]!.computePrescriptionDosageWeight()).toBe(33);
});

test("a saved template belongs to the doctor, and contains no data of the patient or bill", async () => {
  // Without a category the call returns folders that accept personal templates, as the save below
  // relies on.
  const folder = (await OutpatientTemplateAgent.templatesFolderTree(prescription))!.children![0]!;
  const line = { goodsId: goodsId("amoxicillin"), unit: "盒", unitCount: 2, usage: "口服" };
  // Mixes what a template should keep, such as usage and quantity, with ids, charge data and a
  // phone number that must be gone after saving.
  const detail = contentOf({
    prescriptionWesternForms: [
      {
        id: "form",
        chargeStatus: 1,
        receivedPrice: 9,
        specification: "成药",
        prescriptionFormItems: [{ ...line, id: "line", chargeStatus: 1, unitPrice: 1, expectedTotalPrice: 2 }],
      },
    ],
    prescriptionChineseForms: [
      { contactMobile: "13900000000", prescriptionFormItems: [{ goodsId: goodsId("astragalus"), unitCount: 9 }] },
    ],
  });
  const request = { name: "咽炎", parentId: folder.id!, category: personal, effect: "利咽", detail };
  const { id } = (await OutpatientTemplateAgent.saveTemplate(prescription, request))!;

  const saved = await OutpatientTemplateAgent.getTemplateDetail(prescription, id!);
  expect(saved).toMatchObject({ name: "咽炎", effect: "利咽" });
  // The line was sent with a unit price of 1 but comes back with 12.8 and a `goodsInfo`, so a
  // template doesn't preserve the price it was saved with.
  expect(saved!.detail!.prescriptionWesternForms).toMatchObject([
    {
      specification: "成药",
      prescriptionFormItems: [{ ...line, unitPrice: 12.8, goodsInfo: { displayName: "阿莫西林胶囊" } }],
    },
  ]);
  // `toMatchObject` ignores additional members, so the whole text is searched, at every depth. The
  // quotes around form and line restrict the match to the two ids; otherwise
  // `prescriptionFormItems` could not be told apart from them.
  expect(JSON.stringify(saved)).not.toMatch(/13900000000|"(form|line)"|chargeStatus|receivedPrice|expectedTotalPrice/);

  await signInAs("travellingDoctor", "riverside");
  // Another doctor gets the same message as for a template that doesn't exist, even with the right
  // id.
  await expect(OutpatientTemplateAgent.getTemplateDetail(prescription, id!)).rejects.toThrow("模板不存在");
});

// Each row spoils one member of a valid request. A product form without lines counts as no
// content, and a name of one space counts as missing.
test.each([
  ["目录不存在", { category: chain }],
  ["系统模板不能修改", { category: system }],
  ["未添加任何项目", { detail: contentOf({ productForms: [{}] }) }],
  ["请输入模板名称", { name: " " }],
])("no template is saved: %s", async (message, wrong) => {
  const [folder] = (await OutpatientTemplateAgent.templatesFolderTree(prescription))!.children!;
  const detail = contentOf({ productForms: [{ productFormItems: [{}] }] });
  // `wrong` is spread last so that it replaces the valid value. The folder is from the personal
  // catalogue, which is why the category `chain` can't find it.
  const request = { name: "咽炎", parentId: folder!.id!, category: personal, detail, ...wrong };
  await expect(OutpatientTemplateAgent.saveTemplate(prescription, request)).rejects.toThrow(message);
});

test("a clinic's templates for treatments are shared only within the clinic", async () => {
  const found = await OutpatientTemplateAgent.searchTemplateV2(diagnosisTreatment, { scope: clinic });
  expect(names(found.rows)).toEqual(["颈椎病理疗"]);
  // A function, because the same request is repeated after the second sign-in and must be answered
  // for that clinic.
  const shared = async () => {
    const level = await OutpatientTemplateAgent.templatesCatalogueList(diagnosisTreatment, { category: clinic });
    return names(level?.catalogues);
  };
  expect(await shared()).toEqual(["颈椎病理疗"]);
  await signInAs("travellingDoctor", "lakeside");
  expect(await shared()).toEqual([]);
});

test("a hospital's catalogue is loaded completely, and each template separately", async () => {
  const catalogue = { type: prescription, category: personal };
  const root = await HospitalCatalogueAgent.templatesFolderTree(catalogue);
  // Unlike the ordinary folder tree, `children` here holds templates too: the count of 2 matches
  // the two names below.
  expect(root?.children).toMatchObject([{ name: "内科常用", isFolder: 1, childrenCount: 2 }]);
  expect(names(root!.children![0]!.children)).toEqual(["失眠调理方", "上呼吸道感染"]);

  // Without a `parentId` the folder is created at the top level.
  const folder = await HospitalCatalogueAgent.saveTemplate({ ...catalogue, name: "儿科", isFolder: 1 });
  const detail = contentOf({ prescriptionChineseForms: [{ prescriptionFormItems: [{ displayName: "陈皮" }] }] });
  // The file has no name of its own; when loaded again it bears the name of its catalogue entry,
  // 咳嗽.
  const file = Object.assign(new PrescriptionTemplate(), { effect: "化痰", detail });
  const saved = await HospitalCatalogueAgent.saveTemplate({
    ...catalogue,
    name: "咳嗽",
    parentId: folder!.id!,
    file,
  });
  const level = await HospitalCatalogueAgent.templatesCatalogueList({ ...catalogue, parentId: folder!.id! });
  // The initials "ks" were not in the request; they are derived from the name 咳嗽 when it is saved.
  expect(level?.children).toMatchObject([{ id: saved!.id, namePyFirst: "ks", createdByName: "林知远" }]);
  // The content is read from the entry loaded by its id, where `created` must also have become a
  // `Date`.
  const node = await HospitalCatalogueAgent.templatesFolderTreeById(saved!.id!);
  expect(node).toMatchObject({ created: expect.any(Date), file: { name: "咳嗽", effect: "化痰" } });
  expect(node!.file!.detail!.prescriptionChineseForms![0]!.prescriptionFormItems).toHaveLength(1);
});
