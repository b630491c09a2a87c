/*
 * Asks the user for members of a goods on sheets, in dialogs and on other pages. Each choice gets
 * the state and resolves to the members to change, or to undefined if nothing was chosen, and
 * leaves it to the caller to apply them. Simple lists are built by factories: `textOf` stores the
 * text of the option itself, `codeOf` the number behind it. The names of the choices are taken
 * from the keys of the table, so a new entry can be requested by its key without further
 * registration.
 */
import { BarcodeScanner } from "@/base-ui/host-views/barcode-scanner";
import { RangePicker } from "@/base-ui/pickers/range-picker";
import { type OptionsSheetParams, showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { Range } from "@/base-ui/utils/collections";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import {
  antibioticNames,
  baseMedicineTypeNames,
  deviceTypeNames,
  maintainTypeNames,
  otcTypeNames,
  priceTypeNames,
  profitCategoryTypeNames,
  sheBaoPayModeNames,
} from "@/data/goods/goods-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { WesternMedicine } from "@/data/medicine/usage-tables";
import { userCenter } from "@/user-center/user-center";
import { InventoryBusinessScopeDialog } from "../../options/inventory-business-scope-dialog";
import { InventoryInTagDialog } from "../../options/inventory-in-tag-dialog";
import { InventoryNarcoticsDangerousDrugsReleaseDialog } from "../../options/inventory-narcotics-dangerous-drugs-release-dialog";
import { InventoryStorageConditionDialog } from "../../options/inventory-storage-condition-dialog";
import { SelectPharmacologicalActionFormDialog } from "../../options/select-pharmacological-action-form-dialog";
import { InventorySettingMemberPricePage } from "../../price/inventory-setting-member-price-page";
import { CreateGoodsClientType } from "../data/inventory-goods-bean";
import { MedicineCreateSearchName } from "../search/medicine-create-search-name";
import { type GoodsChanges, isArticle, type MemberOf, specifications } from "./archive-rules";
import type { ArchiveState } from "./archive-state";

/** Asks the user for some members of the goods. Returns undefined if nothing was chosen. */
export type Choice = (state: ArchiveState) => Promise<GoodsChanges | undefined>;

type Look = Omit<OptionsSheetParams, "options">;

/** The index of the option chosen. */
export async function chooseOption(options: string[], current: number, look: Look): Promise<number | undefined> {
  return (await showOptionsBottomSheet({ ...look, options, initialSelectIndexes: [current] }))?.[0];
}

/**
 * Stores the option's own text. For the origin, a goods with 国产 opens at index 1, and choosing
 * index 0 gives { origin: "进口" }. A missing or unlisted text gives the index -1.
 */
const textOf =
  (member: MemberOf<string>, options: string[], look: Look): Choice =>
  async ({ goodsInfo }) => {
    const index = await chooseOption(options, options.indexOf(String(goodsInfo[member])), look);
    return index === undefined ? undefined : { [member]: options[index] };
  };

/**
 * Only the name of a unit is stored in the goods, so the list is reduced to names first.
 */
const unitOf = (member: MemberOf<string>, title: string, units: { name: string }[]): Choice =>
  textOf(
    member,
    units.map(({ name }) => name),
    { title, height: pxToDp(400), crossAxisCount: 4 },
  );

/** `none`: an option that clears the code */
const codeOf =
  (
    member: keyof GoodsInfo,
    title: string,
    names: Readonly<Record<number, string | undefined>>,
    none?: string,
  ): Choice =>
  async ({ goodsInfo }) => {
    // Object.keys gives strings, with whole numbers in ascending order whatever their order in the
    // table. They are turned back into numbers to match the stored code. `codes` and `options` run
    // in parallel, and the clearing option comes last because it has no code.
    const codes = Object.keys(names).map(Number);
    const options = [...codes.map((code) => names[code]!), ...(none ? [none] : [])];
    const index = await chooseOption(options, codes.indexOf(goodsInfo[member] as number), { title });
    // With three codes, the clearing option has index 3, which lies past the end of `codes`, so
    // the member becomes undefined. Its key is still present in the result, and `edit` relies on
    // that to notice a cleared antibiotic level.
    return index === undefined ? undefined : { [member]: codes[index] };
  };

/**
 * Passes on both names of the goods next to the text to search for. The callers differ only in the
 * members they fill with the answer.
 */
async function libraryManufacturer({ medicineCadn, name }: GoodsInfo, key_word?: string): Promise<string | undefined> {
  const client = CreateGoodsClientType.manufacturer;
  return (await MedicineCreateSearchName.show({ client, key_word, cadn: medicineCadn, tradeName: name }))?.displayText;
}

export const ORIGIN_LIST = ["进口", "国产"];

const formUnits =
  "片剂 胶囊剂 颗粒剂 丸剂 散剂 口服液 糖浆剂 注射剂 软膏剂 乳膏剂 凝胶剂 贴剂 栓剂 滴眼剂 喷雾剂 气雾剂 酊剂 洗剂 其他".split(
    " ",
  );

/** All members that are chosen on a sheet, in a dialog or on another page. */
export const choices = {
  // names

  async cadn({ goodsInfo }) {
    const options = { client: CreateGoodsClientType.cadn, key_word: goodsInfo.medicineCadn };
    const hit = await MedicineCreateSearchName.show(options);
    // If nothing was picked, the missing hit itself is returned, so no change is made.
    return hit && { medicineCadn: hit.displayText };
  },
  async tradename({ goodsInfo: { name, medicineCadn } }) {
    const options = { client: CreateGoodsClientType.tradename, key_word: name, cadn: medicineCadn };
    const hit = await MedicineCreateSearchName.show(options);
    return hit && { name: hit.displayText };
  },
  /** The manufacturer usually holds the approval, so both are set. */
  async manufacturerFull({ goodsInfo }) {
    const name = await libraryManufacturer(goodsInfo, goodsInfo.manufacturerFull);
    return name === undefined ? undefined : { manufacturerFull: name, mha: name };
  },
  async mha({ goodsInfo }) {
    const mha = await libraryManufacturer(goodsInfo, goodsInfo.manufacturerFull);
    return mha === undefined ? undefined : { mha };
  },
  async barCode() {
    const barCode = await BarcodeScanner.scan();
    // An empty result counts as no scan, so it can't erase a barcode that is already there.
    return barCode ? { barCode } : undefined;
  },
  async npmnExpiryDate({ goodsInfo: { medicineNmpnStartExpiryDate: start, medicineNmpnEndExpiryDate: end } }) {
    // Without a start date the range begins today, while the end may stay open. Both dates are
    // replaced together.
    const range = await RangePicker.show(new Range(start ?? new Date(), end));
    return range && { medicineNmpnStartExpiryDate: range.start, medicineNmpnEndExpiryDate: range.end };
  },
  // Wrapped in a function because the title depends on the state. The choice is built and run in
  // one go.
  origin: (state) => textOf("origin", ORIGIN_LIST, { title: state.isNew ? "选择进口/国产" : "选择来源" })(state),

  // spec and units

  async specification() {
    const optionDescs = ["示例：50mg * 10片 / 盒", "示例： 1ml : 0.5mg * 8支 / 盒"];
    // The index is stored as the spec type, so the order of `specifications` must match the
    // numbers of `SpecType`. The present spec isn't passed on, hence the -1.
    const specType = await chooseOption(specifications, -1, { title: "请选择规格", optionDescs });
    return specType === undefined ? undefined : { specType };
  },
  dosageUnit: (state) =>
    unitOf("medicineDosageUnit", state.isNew ? "选择单位" : "选择剂量单位", WesternMedicine.dosageUnit)(state),
  volumeUnit: (state) => unitOf("medicineDosageUnit", "选择单位", WesternMedicine.dosageUnit)(state),
  componentUnit: (state) => unitOf("componentContentUnit", "选择单位", WesternMedicine.dosageUnit)(state),
  antibioticUnit: (state) => unitOf("unitOfAntibiotic", "选择单位", WesternMedicine.dosageFormUnit)(state),
  // Each kind of goods has its own list of units. Chinese medicine is handled first, so the test
  // for articles decides only between the other two.
  pieceUnit(state) {
    const { goodsInfo } = state;
    if (goodsInfo.isChineseMedicine)
      return unitOf("pieceUnit", "选择计价单位", WesternMedicine.medicinePricingUnit)(state);
    if (isArticle(goodsInfo)) return unitOf("pieceUnit", "选择最小单位", WesternMedicine.materialDosageFormUnit)(state);
    return unitOf("pieceUnit", "选择制剂单位", WesternMedicine.medicineDosageFormUnit)(state);
  },
  packageUnit(state) {
    const { materialAndCommodityUnit, materialDosageFormUnit, materialUnit } = WesternMedicine;
    // New goods share one list of package units, whatever their type. Only for existing goods does
    // the type decide.
    if (state.isNew) return unitOf("packageUnit", "选择单位", materialAndCommodityUnit)(state);
    const units = isArticle(state.goodsInfo) ? materialDosageFormUnit : materialUnit;
    return unitOf("packageUnit", "选择包装单位", units)(state);
  },

  // classification

  async customType({ secondaryClassification: types, goodsInfo }) {
    const names = types.map(({ name = "" }) => name);
    const current = types.findIndex(({ id }) => id === goodsInfo.customTypeId);
    // The option to clear is offered only if there is something to clear.
    const options = goodsInfo.customTypeId ? [...names, "不指定"] : names;
    const index = await chooseOption(options, current, { title: "请选择二级分类", emptyText: "未设置二级分类" });
    // With three types, 不指定 has index 3, where `types` has no element, so the id and the name are
    // cleared together.
    return index === undefined ? undefined : { customTypeId: types[index]?.id, customTypeName: types[index]?.name };
  },
  dosageForm: textOf("medicineDosageForm", formUnits, { title: "请选择剂型" }),
  otcType: codeOf("otcType", "请选择处方药/OTC", otcTypeNames),
  antibiotic: codeOf("antibiotic", "请选择抗菌药物级别", antibioticNames, "非抗菌药物"),
  baseMedicineType: codeOf("baseMedicineType", "请选择基药类型", baseMedicineTypeNames),
  deviceType: codeOf("deviceType", "请选择器械分类", deviceTypeNames),
  maintainType: codeOf("maintainType", "请选择养护分类", maintainTypeNames),
  profitCategoryType: codeOf("profitCategoryType", "请选择利润分类", profitCategoryTypeNames),
  async dangerIngredient({ goodsInfo }) {
    const dangerIngredient = await InventoryNarcoticsDangerousDrugsReleaseDialog.show(goodsInfo);
    // Only undefined means that nothing was chosen. Another falsy answer, such as 0, is still
    // stored.
    return dangerIngredient === undefined ? undefined : { dangerIngredient };
  },
  async pharmacologic({ goodsInfo }) {
    const type = goodsInfo.displayPharmacologicSource().pharmacologicSourceType;
    const chosen = await SelectPharmacologicalActionFormDialog.show({
      type,
      pharmacologicId: goodsInfo.pharmacologicId,
    });
    // A source without a subtype isn't enough, because the id that is stored is that of the
    // subtype.
    if (!chosen?.subTypeId) return undefined;
    return { pharmacologicId: chosen.subTypeId, pharmacologicsName: `${chosen.sourceTypeName}/${chosen.subTypeName}` };
  },
  async businessScope({ goodsInfo }) {
    const scopes = await InventoryBusinessScopeDialog.show({ businessScopeItem: goodsInfo.businessScopeList });
    // An empty list changes nothing here, unlike in `tags`.
    return scopes?.length ? { businessScopeList: scopes } : undefined;
  },
  async storage({ goodsInfo }) {
    const storage = await InventoryStorageConditionDialog.show({ storage: goodsInfo.storage });
    return storage ? { storage } : undefined;
  },
  async tags({ goodsInfo, list }) {
    const tags = (await InventoryInTagDialog.show({ selectTagList: goodsInfo.goodsTagList ?? [], list }))
      ?.selectTagList;
    // An empty list is truthy, so removing the last tag counts as a change. The ids are rebuilt
    // from the same tags, and a missing id still takes a place, so both lists keep the same length
    // and order.
    return tags && { goodsTagList: tags, goodsTagIdList: tags.map(({ tagId }) => tagId ?? "") };
  },

  // prices

  priceType: codeOf("priceType", "请选择定价模式", priceTypeNames),
  shebaoPayMode: codeOf("shebaoPayMode", "请选择医保支付方式", sheBaoPayModeNames),
  async feeType({ feeTypesList: types, goodsInfo }) {
    const names = types.map(({ name }) => name);
    const current = types.findIndex(({ feeTypeId }) => String(feeTypeId) === String(goodsInfo.feeTypeId));
    const index = await chooseOption(names, current, { title: "请选择费用类型", emptyText: "未设置费用类型" });
    // The id and the name are taken at the same index, so they can't drift apart.
    return index === undefined ? undefined : { feeTypeId: types[index]?.feeTypeId, feeTypeName: names[index] };
  },
  async memberPrice({ goodsInfo, isNew, canAdjustPrice, priceRules }) {
    // New goods may set prices in every case. For existing ones the clinic must not be a normal
    // one, and the price rules must allow it as well. A missing clinic counts as not normal.
    const multiPriceList = await InventorySettingMemberPricePage.show({
      goodsInfo,
      memberPriceList: goodsInfo.multiPriceList,
      editType: isNew ? undefined : "edit",
      canSetPrice: isNew || (!userCenter.clinic?.isNormalClinic && priceRules.showSubSetPrice),
      canAdjustPrice,
    });
    return multiPriceList && { multiPriceList };
  },
} satisfies Record<string, Choice>;

/**
 * `satisfies` checks every entry against `Choice` but keeps the exact keys, so this is a union of
 * names and a misspelled one fails to compile.
 */
export type ChoiceName = keyof typeof choices;
