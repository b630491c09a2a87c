import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import { IngredientEnum } from "@/data/goods/goods-codes";
import type { PharmacyType } from "@/data/goods/goods-types";
import { controlledSubstancesRule, VerifyLevel } from "../reference/cdss-codes";

export { VerifyLevel } from "../reference/cdss-codes";

/** Two medicines of the sheet that act on each other. */
export class VerifyItemDetailWestern {
  medicineA?: string;
  medicineB?: string;
  /** their active components */
  innComponentA?: string;
  innComponentB?: string;
  /** names the medicines as "{A}" and "{B}" */
  influence?: string;
  level?: VerifyLevel;
  mechanism?: string;
  /** what the doctor can do about it */
  measures?: string;

  get displayErrorInfo(): string {
    const { influence, medicineA, medicineB, level } = this;
    if (!influence || !medicineA || !medicineB) return "";
    const text = influence.replaceAll("{A}", medicineA).replaceAll("{B}", medicineB);
    return `${text}（风险等级：${VerifyLevel.nameMaps[level ?? VerifyLevel.pass]}）`;
  }
}

const prescriptionTypes: Partial<Record<IngredientEnum, PsychotropicNarcoticTypeEnum>> = {
  [IngredientEnum.JING_1]: PsychotropicNarcoticTypeEnum.JING1,
  [IngredientEnum.JING_2]: PsychotropicNarcoticTypeEnum.JING2,
  [IngredientEnum.MA]: PsychotropicNarcoticTypeEnum.MAZUI,
  [IngredientEnum.DU]: PsychotropicNarcoticTypeEnum.DU,
};

/** What is wrong with a medicine, and where it stands on the sheet. */
export class VerifyItemDetail {
  @JsonProperty({ type: VerifyItemDetailWestern })
  western?: VerifyItemDetailWestern;
  /** the medicine's common name */
  cadn?: string;
  goodsId?: string;
  /** of the line */
  keyId?: string;
  reason?: string;
  /** the controlled ingredients of the medicine */
  prescriptionType?: IngredientEnum[];
  /** the kind of its prescription: 中西成药处方, 中药处方, 输注处方 or 外治处方 */
  prescriptionName?: string;
  /** which one of that kind, from 0 */
  index?: number;

  /** The type that a prescription with this medicine must have. */
  get psychotropicNarcoticType(): PsychotropicNarcoticTypeEnum {
    return prescriptionTypes[this.prescriptionType?.[0] as IngredientEnum] ?? PsychotropicNarcoticTypeEnum.NONE;
  }
}

/** One finding of the prescription review. */
export class VerifyItem {
  /** the kind of check */
  categary?: string;
  /** the service's code */
  level?: number;
  name?: string;
  cnName?: string;
  pharmacyType?: PharmacyType;
  /** JSON text as it comes. Texts that are no JSON, and the reasons about a herbal prescription, stay texts. */
  @JsonProperty({ fromJson: (detail, item: VerifyItem) => VerifyItem.readDetail(detail, item) })
  detail?: VerifyItemDetail | string;
  /** The text as it came. In it the medicines of one finding are `goodsId1`, `goodsId2` … */
  __originDetail?: string;

  static readonly verifyItemLevelMaps: Partial<Record<number, VerifyLevel>> = {
    [VerifyLevel.pass]: VerifyLevel.pass,
    [VerifyLevel.tips]: VerifyLevel.tips,
    [VerifyLevel.caution]: VerifyLevel.caution,
    [VerifyLevel.forbid]: VerifyLevel.forbid,
  };

  /** A level that this client doesn't know is no reason to stop a doctor. */
  get mapToVerifyLevel(): VerifyLevel {
    return VerifyItem.verifyItemLevelMaps[this.level ?? VerifyLevel.pass] ?? VerifyLevel.pass;
  }

  /** What is wrong, in words. */
  get reasonText(): string {
    const { detail } = this;
    if (!(detail instanceof VerifyItemDetail)) return detail ?? "";
    return detail.reason || detail.western?.displayErrorInfo || "";
  }

  static fromJson(text: string): VerifyItemDetail | string {
    let detail: any;
    try {
      detail = JSON.parse(text);
    } catch {
      return text;
    }
    if (typeof detail !== "object" || detail === null) return text;
    if (detail.chinese) return detail.chinese.map(({ reason }: { reason?: string }) => reason).join("\n");
    return JsonMapper.deserialize(VerifyItemDetail, detail);
  }

  private static readDetail(detail: unknown, item: VerifyItem): unknown {
    if (typeof detail !== "string") return detail;
    item.__originDetail = detail;
    return VerifyItem.fromJson(detail);
  }
}

/** What the review of a whole sheet found. */
export class OutpatientInvoiceVerifyRsp {
  @JsonProperty({ type: Array, clazz: VerifyItem })
  data?: VerifyItem[];

  /** The findings about controlled substances. */
  get hasControlledSubstancesRule(): VerifyItem[] {
    return (this.data ?? []).filter(({ name }) => name === controlledSubstancesRule);
  }
}
