/*
 * Offers two small fixed vocabularies for searching and a short list of medicines. At module load,
 * each block of terms is split into entries with an id and pinyin, so a search only filters and
 * trims them. The medicines are plain records that share one type and subtype.
 */
import { GoodsSubType, GoodsType } from "../../../src/data/goods/goods-types";
import { matches, withPinyin } from "../../pinyin";

/**
 * Ids are positions counted from 1 within one block, and line breaks separate terms just as spaces
 * do: the eleventh syndrome, first on the second row, gets "11". Inserting a term in the middle
 * shifts the ids after it, and both dictionaries have an id "1".
 */
const terms = (text: string) => text.split(/\s+/).map((name, index) => withPinyin({ id: String(index + 1), name }));

/** Terms of Chinese medicine, by the client's name for each dictionary. */
const dictionaries: Record<string, ReturnType<typeof terms>> = {
  "tcm-syndrome": terms(
    `风寒束表证 风热犯表证 暑湿袭表证 风热犯肺证 风寒袭肺证 痰热壅肺证 痰湿蕴肺证 燥邪伤肺证 肺脾气虚证 肺肾阴虚证
     脾胃虚弱证 脾胃湿热证 脾肾阳虚证 食滞胃肠证 肝胃不和证 肝郁脾虚证 肝郁气滞证 肝阳上亢证 肝肾阴虚证 肝胆湿热证
     心脾两虚证 心肾不交证 心血瘀阻证 气血两虚证 气滞血瘀证 气阴两虚证 痰瘀互结证 寒湿痹阻证 风寒湿痹证 湿热下注证`,
  ),
  "tcm-therapy": terms(
    `疏风散寒 疏风清热 辛温解表 辛凉解表 清热化痰 宣肺止咳 燥湿化痰 润肺止咳 补肺益气 滋阴润肺
     健脾益气 健脾和胃 清热利湿 温补脾肾 消食导滞 疏肝和胃 疏肝健脾 疏肝解郁 平肝潜阳 滋补肝肾
     补益心脾 交通心肾 养血安神 活血化瘀 益气养血 益气养阴 行气活血 祛风除湿 温经散寒 通络止痛`,
  ),
};

/**
 * A dictionary name without an entry gives an empty list. The pinyin serves only the matching and
 * is left out of the result.
 */
export const searchTerms = (dictionary: string, keyword: string | undefined) =>
  (dictionaries[dictionary] ?? [])
    .filter((term) => matches(keyword, term))
    .map(({ id, name }) => ({ id, name, type: dictionary }));

const westernMedicine = { medicineType: GoodsType.medicine, medicineSubType: GoodsSubType.medicineWestern };

/** Medicines that exist but that no example clinic has. Bar codes that begin with 29 aren't used on real packages. */
export const marketMedicines = [
  {
    id: "market-loratadine",
    name: "氯雷他定片",
    medicineCadn: "氯雷他定片",
    medicineTradeName: "",
    medicineBarCode: "2900000000018",
    medicineApprovedCode: "国药准字H00000001",
    medicineManufacturer: "江畔制药有限公司",
    medicineSpec: "10mg*6片/盒",
    medicineDosageForm: "片剂",
    medicineDosageNum: 10,
    medicineDosageUnit: "mg",
    medicineDosageFormNum: 6,
    medicineDosageFormUnit: "片",
    medicinePackageUnit: "盒",
    ...westernMedicine,
  },
  {
    id: "market-omeprazole",
    name: "奥美拉唑肠溶胶囊",
    medicineCadn: "奥美拉唑肠溶胶囊",
    medicineTradeName: "",
    medicineBarCode: "2900000000025",
    medicineApprovedCode: "国药准字H00000002",
    medicineManufacturer: "柳荫药业有限公司",
    medicineSpec: "20mg*14粒/瓶",
    medicineDosageForm: "胶囊剂",
    medicineDosageNum: 20,
    medicineDosageUnit: "mg",
    medicineDosageFormNum: 14,
    medicineDosageFormUnit: "粒",
    medicinePackageUnit: "瓶",
    ...westernMedicine,
  },
];
