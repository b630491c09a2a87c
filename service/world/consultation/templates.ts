/*
 * Keeps folders and templates together in one flat list in memory, where a folder is a node
 * without content and `parentId` links a node to its folder. The constructor turns the examples
 * into nodes, for which it already needs the world's people and goods. Members add theirs through
 * `save`, which checks the request and strips what belongs to a visit before `add` stores the
 * node. The owner's id, which `ownerOf` derives from the category, is written by `add` and
 * compared by `visibleTo`, so both must keep using the same rule.
 */
import { sourceFormTypeOf } from "../../../src/charge/data/source-form-type";
import { GoodsSubType, GoodsType, GoodsTypeId } from "../../../src/data/goods/goods-types";
import { ExternalPRUsageTypeEnum } from "../../../src/data/medicine/external-treatment";
import {
  OutpatientTemplateType,
  PrescriptionTemplateSubType,
  PrescriptionTemplateType,
} from "../../../src/outpatient/data/reference/template-codes";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { withPinyin } from "../../pinyin";
import { goodsId } from "../goods/example-goods";
import { Catalogue, nameOf } from "../goods/goods";
import { exampleClinics, examplePeople } from "../people/example-people";
import { type Clinic, type Employee, type Member, People } from "../people/people";
import type { World } from "../world";
import { lineOf, orderedForms } from "./consultation-forms";
import { type ExampleTemplate, exampleTemplates } from "./example-templates";

interface Place {
  type: OutpatientTemplateType;
  category: PrescriptionTemplateType;
  /** the id of the folder; undefined at the top level */
  parentId?: string | undefined;
}

/** A folder or a template. */
export interface TemplateNode extends Place {
  id: string;
  name: string;
  namePy: string;
  namePyFirst: string;
  /** undefined for templates that everybody can use */
  chainId?: string | undefined;
  /**
   * The id of an employee, a clinic or a chain, depending on `category`; undefined for the
   * system's.
   */
  ownerId?: string | undefined;
  /**
   * Who made it, which for templates of a clinic or chain isn't the owner.
   */
  author?: Employee | undefined;
  created: Date;
  /** how often it was put on a sheet */
  uses: number;
  subType?: PrescriptionTemplateSubType | undefined;
  /** undefined for folders */
  content?: TemplateContent | undefined;
}

export interface TemplateContent {
  source?: string | undefined;
  effect?: string | undefined;
  majorDisease?: string | undefined;
  revision?: string | undefined;
  /** lists of forms, as on a consultation sheet */
  detail: Json;
}

/** Templates of prescriptions and treatments, in folders. */
export class Templates {
  /**
   * Only ever appended to, which gives `visibleTo` its order.
   */
  private readonly nodes: TemplateNode[] = [];

  constructor(private readonly world: World) {
    for (const example of exampleTemplates) this.addExample(example);
  }

  /** The folders and templates that a member can use, in the order in which they were created. */
  visibleTo(member: Member, type?: OutpatientTemplateType): TemplateNode[] {
    // Compares the owner with the member's own id for that category: the employee for personal
    // nodes, the clinic or chain for shared ones. For the system's both sides are undefined and so
    // equal. The chain is checked too, because an employee's id alone would show personal
    // templates in another chain.
    return this.nodes.filter(
      (node) =>
        (!type || node.type === type) &&
        node.ownerId === ownerOf(member, node.category) &&
        (!node.chainId || node.chainId === member.clinic.chainId),
    );
  }

  /**
   * Adds a new node on each call and never replaces one. Without `content` the node is a folder.
   */
  save(member: Member, name: string, place: Place, content?: TemplateContent): TemplateNode {
    // Nodes of this category have no owner, so one saved here would be visible to the whole chain.
    if (place.category === PrescriptionTemplateType.system) throw new ServiceError(403, "系统模板不能修改");
    // `every` is true for an empty list, so content without any form is refused like forms without
    // lines.
    if (content && orderedForms(content.detail).every(({ lines }) => lines.length === 0))
      throw new ServiceError(400, "未添加任何项目");
    const { parentId } = place;
    // The parent must be a folder, not a template, and of the same category. Searching only what
    // is visible, and of the same type, makes someone else's folder look as if it didn't exist.
    const isFolder = (node: TemplateNode) => node.id === parentId && !node.content && node.category === place.category;
    if (parentId && !this.visibleTo(member, place.type).some(isFolder)) throw new ServiceError(404, "目录不存在");
    return this.add(name, place, member, content && { ...content, detail: withoutVisit(content.detail) });
  }

  /**
   * Without an owner, as for the system's examples, the chain, owner and author stay undefined and
   * everybody sees the node.
   */
  private add(name: string, place: Place, owner?: Member, content?: TemplateContent): TemplateNode {
    const node: TemplateNode = {
      ...withPinyin({ name }),
      ...place,
      id: newId(),
      chainId: owner?.clinic.chainId,
      ownerId: owner && ownerOf(owner, place.category),
      author: owner?.employee,
      created: this.world.now(),
      uses: 0,
      subType: content && subTypeOf(content.detail),
      content,
    };
    this.nodes.push(node);
    return node;
  }

  private addExample(example: ExampleTemplate): void {
    const { name, folder, category, type = OutpatientTemplateType.prescription, subType } = example;
    const { source, effect, majorDisease, revision } = example;
    const owner = this.exampleOwner(example);
    const place: Place = { type, category };
    if (folder) {
      // Folders are found by name and category: 四君子汤 creates 补益剂 and 四物汤 reuses it.
      const known = this.nodes.find((node) => node.name === folder && !node.content && node.category === category);
      place.parentId = (known ?? this.add(folder, place, owner)).id;
    }
    // The folder is stored by now, so it precedes its templates in the list.
    const detail = this.exampleDetail(example, owner?.clinic);
    const node = this.add(name, place, owner, { source, effect, majorDisease, revision, detail });
    // 桂枝汤 thus becomes classical, although its herbs alone would make it chinese.
    node.subType = subType ?? node.subType;
  }

  private exampleOwner({ clinic, person }: ExampleTemplate): Member | undefined {
    if (!clinic) return undefined;
    const people = this.world.store(People);
    const { clinicId } = exampleClinics[clinic];
    // Without a person the first of the staff becomes the author. For clinic and chain templates
    // `ownerOf` reads only the clinic from this member, so it doesn't matter who that is.
    return person ? people.member(examplePeople[person].id, clinicId) : people.staffOf(clinicId)[0];
  }

  private exampleDetail(example: ExampleTemplate, clinic: Clinic | undefined): Json {
    const { herbs, doses = 3, western, points, products } = example;
    const catalogue = this.world.store(Catalogue);
    // The `!` asserts that the goods exist, so each key in the examples must lead to goods in the
    // catalogue.
    const line = (key: Parameters<typeof goodsId>[0], members: Json) =>
      lineOf(catalogue.find(goodsId(key, example.clinic))!, members);
    if (herbs) {
      const usage = { usage: "煎服", dailyDosage: "1日1剂", freq: "1日3次", usageLevel: "每次150ml" };
      const prescriptionFormItems = herbs.split(" ").map((text) => this.herb(text, clinic));
      return {
        prescriptionChineseForms: [{ specification: "中药饮片", doseCount: doses, ...usage, prescriptionFormItems }],
      };
    }
    if (western) {
      const prescriptionFormItems = western.map(([key, unitCount, usage]) => line(key, { unitCount, ...usage }));
      return { prescriptionWesternForms: [{ prescriptionFormItems }] };
    }
    if (points) {
      const acupoints = points.split(" ").map((name) => ({ name, position: "双", type: 1 }));
      // Units are points times two sides times three sessions: 肾俞 and 委中 give 2 * 2 * 3 = 12.
      const course = { unit: "次", unitCount: acupoints.length * 2 * 3, dosage: "3", freq: "qd", acupoints };
      const kind = { usageType: ExternalPRUsageTypeEnum.zhenCi, usageSubType: 1 };
      return { prescriptionExternalForms: [{ ...kind, prescriptionFormItems: [line("acupuncture", course)] }] };
    }
    const lines = (products ?? []).map(([key, unitCount]) => line(key, { unit: "次", unitCount }));
    // One form for each type among the lines, in order of first appearance, because a `Set` keeps
    // the order of insertion.
    return {
      productForms: [...new Set(lines.map(sourceFormTypeOf))].map((sourceFormType) => ({
        sourceFormType,
        productFormItems: lines.filter((item) => sourceFormTypeOf(item) === sourceFormType),
      })),
    };
  }

  /** Reads a herb from a text like "桂枝9". The system's templates may name herbs that the clinic doesn't have. */
  private herb(text: string, clinic: Clinic | undefined): Json {
    // Splits at the first digit. A text of another shape leaves the name empty and makes the
    // quantity NaN, so herbs must be written without inner spaces or units.
    const [, name = "", grams] = /^(\D+)([\d.]+)$/.exec(text) ?? [];
    const members = { unit: "g", unitCount: Number(grams) };
    const pieces = { typeIds: [GoodsTypeId.medicineChinesePiece] };
    // Without a clinic there is no chain to search, and the herb is described by its name alone.
    const goods = clinic && this.world.store(Catalogue).search(clinic.chainId, pieces);
    // The name must match exactly; a similar piece isn't taken instead.
    const known = goods?.find((item) => nameOf(item) === name);
    if (known) return lineOf(known, members);
    const kind = { type: GoodsType.medicine, subType: GoodsSubType.medicineChinese, cMSpec: "中药饮片" };
    return { displayName: name, medicineCadn: name, ...kind, pieceUnit: "g", ...members };
  }
}

/**
 * The system's category falls through to undefined, on which `visibleTo` relies.
 */
function ownerOf({ employee, clinic }: Member, category: PrescriptionTemplateType): string | undefined {
  if (category === PrescriptionTemplateType.personal) return employee.id;
  if (category === PrescriptionTemplateType.clinic) return clinic.clinicId;
  return category === PrescriptionTemplateType.chain ? clinic.chainId : undefined;
}

/**
 * Everything without Chinese forms counts as western, including acupuncture and products.
 */
const subTypeOf = ({ prescriptionChineseForms }: Json) =>
  prescriptionChineseForms?.length ? PrescriptionTemplateSubType.chinese : PrescriptionTemplateSubType.western;

/** Members that belong to one patient or to a payment. They are removed from templates. */
const ofVisit = [
  ...["id", "chargeStatus", "deliveryInfo", "contactMobile", "batchInfos", "astResult", "medicinePriceInfo"],
  ...["totalPrice", "receivableFee", "receivedPrice", "refundedFee", "fractionPrice", "currentUnitPrice"],
  ...["expectedUnitPrice", "expectedTotalPrice", "expectedTotalPriceRatio", "totalPriceRatio", "formFlatPrice"],
  ...["sheetFlatPrice", "isUnitPriceChanged", "isTotalPriceChanged", "unitAdjustmentFeeLastModifiedBy"],
];

function withoutVisit(detail: Json): Json {
  // Members are deleted in place below, so without the clone the caller's sheet would lose its ids
  // and prices.
  const copy: Json = structuredClone(detail);
  for (const { form, lines } of orderedForms(copy)) {
    // Reaches the forms and their lines but not objects nested in them.
    for (const part of [form, ...lines]) for (const member of ofVisit) delete part[member];
  }
  return copy;
}
