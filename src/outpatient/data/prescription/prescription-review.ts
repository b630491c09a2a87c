import { JsonMapper, JsonProperty } from "@/common-base-module/json-mapper";
import { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import { IngredientEnum } from "@/data/goods/goods-codes";
import type { PharmacyType } from "@/data/goods/goods-types";
import { controlledSubstancesRule, VerifyLevel } from "../reference/cdss-codes";

/** Two medicines on the sheet that interact. */
export class VerifyItemDetailWestern {
  medicineA?: string;
  medicineB?: string;
  /** their active ingredients */
  innComponentA?: string;
  innComponentB?: string;
  /** a text in which "{A}" and "{B}" stand for the medicines */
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

/** The problem with a medicine, and its place on the sheet. */
export class VerifyItemDetail {
  @JsonProperty({ type: VerifyItemDetailWestern })
  western?: VerifyItemDetailWestern;
  /** the common name of the medicine */
  cadn?: string;
  goodsId?: string;
  /** `keyId` of the line */
  keyId?: string;
  reason?: string;
  /** the controlled ingredients of the medicine */
  prescriptionType?: IngredientEnum[];
  /** the type of prescription: "中西成药处方", "中药处方", "输注处方" or "外治处方" */
  prescriptionName?: string;
  /** the number of the prescription within its type, from 0 */
  index?: number;

  /** The type of prescription that this medicine requires. */
  get psychotropicNarcoticType(): PsychotropicNarcoticTypeEnum {
    return prescriptionTypes[this.prescriptionType?.[0] as IngredientEnum] ?? PsychotropicNarcoticTypeEnum.NONE;
  }
}

/** A problem found by the prescription review. */
export class VerifyItem {
  /** the type of check */
  categary?: string;
  /** the service's code for the severity */
  level?: number;
  name?: string;
  cnName?: string;
  pharmacyType?: PharmacyType;
  /**
   * Sent as JSON text and converted to a record. Other texts, and those about herbal prescriptions, stay as they are.
   */
  @JsonProperty({ fromJson: (detail, item: VerifyItem) => VerifyItem.readDetail(detail, item) })
  detail?: VerifyItemDetail | string;
  /** The original text, in which the medicines are called `goodsId1`, `goodsId2` … */
  __originDetail?: string;

  static readonly verifyItemLevelMaps: Partial<Record<number, VerifyLevel>> = {
    [VerifyLevel.pass]: VerifyLevel.pass,
    [VerifyLevel.tips]: VerifyLevel.tips,
    [VerifyLevel.caution]: VerifyLevel.caution,
    [VerifyLevel.forbid]: VerifyLevel.forbid,
  };

  /** An unknown level counts as `pass`, so that it doesn't stop the doctor. */
  get mapToVerifyLevel(): VerifyLevel {
    return VerifyItem.verifyItemLevelMaps[this.level ?? VerifyLevel.pass] ?? VerifyLevel.pass;
  }

  /** A description of the problem. */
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

/** The result of reviewing a whole sheet. */
export class OutpatientInvoiceVerifyRsp {
  @JsonProperty({ type: Array, clazz: VerifyItem })
  data?: VerifyItem[];

  /** The problems with controlled medicines. */
  get hasControlledSubstancesRule(): VerifyItem[] {
    return (this.data ?? []).filter(({ name }) => name === controlledSubstancesRule);
  }
}
