import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type { OutpatientInvoiceDetail } from "../consultation-sheet";
import { OutpatientInvoiceVerifyRsp } from "../prescription/prescription-review";
import {
  type AcupunctureData,
  type AcupunctureNode,
  type CDSSMedicineSuggestUsage,
  GetAiDiagnosisRspDate,
  GetDiagnosisRsp,
  SuggestDiseaseItem,
} from "./cdss-records";

interface MedicineUsageQuery {
  medicineCadn?: string | undefined;
  goodsId?: string | undefined;
  type?: number | undefined;
  /** in years */
  age?: number | undefined;
  /** in kilograms */
  weight?: number | string | undefined;
  sex?: string | undefined;
  usageFrom?: number | undefined;
}

interface PersonQuery {
  sex?: string | undefined;
  [member: string]: unknown;
}

/** Requests to the service's clinical decision support. */
export class CDSSAgent {
  /** The usual usage of a medicine for a patient of this age, weight and sex. */
  static getMedicineUsage(query: MedicineUsageQuery): Promise<CDSSMedicineSuggestUsage> {
    const { medicineCadn = "", goodsId = "", type = "", weight = "", sex = "", age = "", usageFrom = 0 } = query;
    const queryParameters = { medicineCadn, goodsId, type, weight, sex, age, usageFrom };
    return KIVApiNetwork.get("cdss/medicine/usage", { queryParameters, useBody: true });
  }

  /** Possible diagnoses for the complaint `q`. */
  static async getDiagnosis({ q = "", sex, age }: PersonQuery & { q?: string; age?: number }) {
    const options = { queryParameters: { q, sex: sexCode(sex), age }, useBody: true, clazz: GetDiagnosisRsp };
    const rsp = await KIVApiNetwork.get("cdss/diagnosis", options);
    return Object.assign(new GetAiDiagnosisRspDate(), { list: rsp.data });
  }

  /** Possible diagnoses of Chinese medicine, with prescriptions. */
  static getChineseDiagnosis(query: PersonQuery): Promise<GetAiDiagnosisRspDate | undefined> {
    const queryParameters = { ...query, sex: sexCode(query.sex) };
    return KIVApiNetwork.get("cdss/prescription", {
      queryParameters,
      clearUndefined: true,
      clazz: GetAiDiagnosisRspDate,
    });
  }

  /** Has all prescriptions of a sheet reviewed. */
  static outpatientVerify(
    sheet: OutpatientInvoiceDetail,
    isControlledSubstances = false,
  ): Promise<OutpatientInvoiceVerifyRsp> {
    const body = { isControlledSubstances, ...sheet };
    return KIVApiNetwork.post("cdss/outpatient/verify", { body, useBody: true, clazz: OutpatientInvoiceVerifyRsp });
  }

  static async getSuggestDisease(q = ""): Promise<SuggestDiseaseItem[]> {
    const hits = await KIVApiNetwork.get<object[]>("cdss/suggests/disease", { queryParameters: { q } });
    return hits.map((hit) => JsonMapper.deserialize(SuggestDiseaseItem, hit));
  }

  /** The points of the meridians, then those by school, then those by region of the body. */
  static async getAcupuncture(): Promise<AcupunctureNode[]> {
    const { data } = await KIVApiNetwork.get<AcupunctureData>("cdss/acupuncture", { useBody: true });
    const { acupuncture = [], schoolAcupuncture, bodyPosition } = data ?? {};
    const nodes = [...acupuncture];
    if (schoolAcupuncture) {
      nodes.push({ id: "", name: "流派选穴", type: 0, children: schoolAcupuncture.flatMap(pointsOfSchool) });
    }
    if (bodyPosition) nodes.push(markBodyPositions(bodyPosition));
    return nodes;
  }
}

function sexCode(sex: string | undefined): string | undefined {
  return sex === "男" ? "male" : sex === "女" ? "female" : sex;
}

function pointsOfSchool({ name, children = [] }: AcupunctureNode): AcupunctureNode[] {
  const heading = { id: "", name, children: [], type: 0, __isSecondary: true };
  // if a school has its own name for a point, the common name follows in brackets
  const points = children.map((point) => ({ ...point, name: /\((.*?)\)/.exec(point.name ?? "")?.[1] ?? point.name }));
  return [heading, ...points];
}

/** Marks the nodes of the tree: regions, their parts, and points. */
function markBodyPositions(node: AcupunctureNode, depth = 0): AcupunctureNode {
  const children = depth < 2 ? node.children?.map((child) => markBodyPositions(child, depth + 1)) : node.children;
  return { ...node, children, __isBodyPosition: true };
}
