/*
 * Holds the fixed goods with which the catalogue starts, along with their subtypes, the prices of
 * branches and the functions that form ids. Small builders set the defaults for a kind of goods,
 * and an entry's own members are spread over them, so whatever is written later wins. The
 * constructor of Catalogue walks the table once per chain and numbers the entries by their
 * position in it. Short ids and bar codes come from that number, so an entry inserted in the
 * middle changes those of all entries after it. The keys matter too, because they are part of the
 * goods' ids.
 */
import {
  AntibioticEnum,
  IngredientEnum,
  MaintainTypeEnum,
  MedicalMaterialDeviceType,
  OtcTypeEnum,
  StorageTypeEnum,
} from "../../../src/data/goods/goods-codes";
import { GoodsInfoV2DisableStatus, GoodsTypeId } from "../../../src/data/goods/goods-types";
import type { Json } from "../../http";
import { type ClinicKey, exampleClinics } from "../people/example-people";

/** An example goods with its stock. */
export interface ExampleGoods extends Json {
  /**
   * The only statement of what kind of goods this is: `kindOf` looks up `type`, `subType` and
   * `cMSpec` from it when the record is made, and `isStocked` then judges by that `type`. Members
   * not declared here, such as `antibiotic` or `shebao`, are copied into the record as they are,
   * while `exampleRecord` takes out `stock`, `cost`, `sold`, `contents` and `clinic`.
   */
  typeId: GoodsTypeId;
  /** the price of a package; herbs only have `piecePrice` */
  packagePrice?: number;
  /** Its batches: the quantity in packages or grams, and the months until the batch expires. */
  stock?: readonly (readonly [count: number, months: number])[];
  /** the cost of a package, or of a gram */
  cost?: number;
  /** the quantity sold in the last month, in the units of `stock` */
  sold?: number;
  /**
   * What a package consists of. `goods` is a key of `exampleGoods`, but typed as a plain string,
   * so the compiler doesn't notice a misspelt one. `exampleRecord` turns each item into a child
   * with an id in the same chain: `{ goods: "nebulization", count: 2 }` becomes the chain's id for
   * nebulization with a `composePackageCount` of 2.
   */
  contents?: readonly { goods: string; count: number }[];
  /** Only this clinic has it. */
  clinic?: ClinicKey;
}

/**
 * Price and cost are for a whole package. Because `others` comes last, an entry can replace the
 * defaults, as omeprazole does with its bottle and ibuprofen with its `otcType`. `displaySpec` is
 * written by hand, since `exampleRecord` doesn't calculate it; it should agree with `pieceNum` and
 * the dose. For amoxicillin, 0.25 g and 24 pieces in a box match "0.25g*24粒/盒", which is also what
 * `specText` would produce when a changed specification is saved.
 */
const medicine = (
  medicineCadn: string,
  displaySpec: string,
  packagePrice: number,
  cost: number,
  others: Omit<ExampleGoods, "typeId">,
): ExampleGoods => ({
  typeId: GoodsTypeId.medicineWest,
  medicineCadn,
  displaySpec,
  packagePrice,
  cost,
  packageUnit: "盒",
  otcType: OtcTypeEnum.prescription,
  ...others,
});

/** Medicine that is also sold by the tablet. */
const tablets = (pieceNum: number, pieceUnit = "片") => ({ pieceNum, pieceUnit, dismounting: 1 });
/**
 * The amount in one piece, which may be a strength or a volume: 0.25 g for a capsule, 250 ml for a
 * bottle of infusion. The number and its unit belong together, because `specText` writes the unit
 * only behind a number that isn't zero.
 */
const dose = (medicineDosageNum: number, medicineDosageUnit: string) => ({ medicineDosageNum, medicineDosageUnit });

/**
 * Takes the same arguments as `medicine`, whose parameter types it borrows, so both signatures
 * change together. The type id travels inside `others` and replaces the western one only because
 * `medicine` spreads `others` after its own members. The other defaults stay in force: salvia
 * names no `otcType` and is therefore a prescription medicine, while isatis sets both its unit and
 * its `otcType`.
 */
const patent = (...[name, spec, price, cost, others]: Parameters<typeof medicine>): ExampleGoods =>
  medicine(name, spec, price, cost, { typeId: GoodsTypeId.medicineChinesePatent, ...others });

/** Herbs that are sold by the gram. */
const herb = (
  medicineCadn: string,
  piecePrice: number,
  cost: number,
  grams: number,
  others: Json = {},
): ExampleGoods => ({
  typeId: GoodsTypeId.medicineChinesePiece,
  medicineCadn,
  piecePrice,
  cost,
  pieceUnit: "g",
  manufacturer: "杏林饮片厂",
  stock: grams ? [[grams, 18]] : [],
  sold: grams / 4,
  ...others,
});

/**
 * Starts from a herb with 2000 g, which gives one batch that expires in 18 months and 2000 / 4 =
 * 500 g sold in the last month. Type and manufacturer must follow the spread, or those of the raw
 * herb would remain. A granule may share its name with the raw herb, like 黄芪, so a search by name
 * alone can't separate them; the type can. `piecePrice` is given per gram and is not derived from
 * `eqCoefficient`.
 */
const granule = (medicineCadn: string, eqCoefficient: number, piecePrice: number, cost: number): ExampleGoods => ({
  ...herb(medicineCadn, piecePrice, cost, 2000),
  typeId: GoodsTypeId.medicineChineseGranule,
  eqCoefficient,
  manufacturer: "本草颗粒厂",
});

/**
 * Materials and retail goods carry `name` and `materialSpec` where medicines have `medicineCadn`
 * and `displaySpec`; `nameOf` and the goods library accept both forms. Cost, stock and piece count
 * have no defaults here and come from `others`. With `tablets`, the price of a piece follows from
 * that of the package: a box of 100 syringes for 60 makes 0.6 each. The prescription paper has a
 * price of 0 and sets `isSell` to 0, which replaces the 1 that `exampleRecord` assumes.
 */
const article = (
  typeId: GoodsTypeId,
  name: string,
  materialSpec: string,
  packagePrice: number,
  others: Json,
): ExampleGoods => ({
  typeId,
  name,
  materialSpec,
  packagePrice,
  packageUnit: "包",
  manufacturer: "安和卫材",
  ...others,
});

/**
 * Services have no piece count, so `exampleRecord` sets `pieceNum` to 1, and no `dismounting`, so
 * they get no `piecePrice` and are priced by `packagePrice` alone. The unit can be replaced
 * through `others`, as in `{ ...dental, packageUnit: "颗" }`. That there is no `stock` here doesn't
 * make a goods unstocked: `isStocked` decides by the type.
 */
const service = (typeId: GoodsTypeId, name: string, packagePrice: number, others: Json = {}): ExampleGoods => ({
  typeId,
  name,
  packagePrice,
  packageUnit: "次",
  ...others,
});

/** Medicine in the catalogue of the medical insurance. Grade 1 is covered completely, grade 2 partly. */
const insured = (nationalCode: string, medicalFeeGrade: number) => ({ shebao: { nationalCode, medicalFeeGrade } });
/**
 * Spread into the materials that share this level; the swabs set a different one themselves.
 */
const medicalDevice = { deviceType: MedicalMaterialDeviceType.LEVEL_B };
/**
 * The id must be one of those in `exampleCustomTypes`, and that subtype's `typeId` should be the
 * type of the goods, here treatment. Both sides are plain strings, so renaming one means renaming
 * the other; a search by `customTypeIds` compares exactly this member.
 */
const acupuncture = { customTypeId: "custom-acupuncture" };
/**
 * Works like `acupuncture`, for the subtype of nursing procedures. Entries that need nothing else
 * pass the object itself, which is harmless because `service` only spreads it.
 */
const care = { customTypeId: "custom-care" };
/**
 * `as const` keeps the literal type "dental"; otherwise it would widen to string, which is not a
 * `ClinicKey`. The catalogue resolves the key to the clinic's chain, puts these goods before the
 * common ones there and leaves them out of the other chains. Their numbers still come from their
 * places in the whole table, so coming first doesn't change their short ids or bar codes.
 */
const dental = { clinic: "dental" } as const;

/**
 * The goods of a small clinic of Chinese and western medicine. Each chain has its own copies, whose ids come from
 * `goodsId`.
 */
export const exampleGoods = {
  amoxicillin: medicine("阿莫西林胶囊", "0.25g*24粒/盒", 12.8, 6.9, {
    ...tablets(24, "粒"),
    ...dose(0.25, "g"),
    ...insured("YB0001", 1),
    manufacturer: "青山制药",
    antibiotic: AntibioticEnum.no,
    customTypeId: "custom-antibiotics",
    stock: [
      [12, 5],
      [60, 19],
    ],
    sold: 36,
  }),
  cefixime: medicine("头孢克肟分散片", "0.1g*6片/盒", 28.5, 15.2, {
    pieceNum: 6,
    pieceUnit: "片",
    ...dose(0.1, "g"),
    ...insured("YB0002", 2),
    manufacturer: "青山制药",
    antibiotic: AntibioticEnum.yes,
    customTypeId: "custom-antibiotics",
    stock: [[40, 14]],
    sold: 15,
  }),
  azithromycin: medicine("阿奇霉素片", "0.25g*6片/盒", 22, 11.4, {
    ...tablets(6),
    ...dose(0.25, "g"),
    manufacturer: "江南药业",
    antibiotic: AntibioticEnum.no,
    customTypeId: "custom-antibiotics",
    // sold out
    stock: [],
    sold: 8,
  }),
  ibuprofen: medicine("布洛芬缓释胶囊", "0.3g*20粒/盒", 18.6, 9.8, {
    name: "舒宁",
    ...tablets(20, "粒"),
    ...dose(0.3, "g"),
    manufacturer: "江南药业",
    otcType: OtcTypeEnum.CLASS_A_OTC,
    stock: [[35, 21]],
    sold: 20,
  }),
  paracetamol: medicine("对乙酰氨基酚片", "0.5g*12片/盒", 6.5, 2.6, {
    ...tablets(12),
    ...dose(0.5, "g"),
    manufacturer: "青山制药",
    otcType: OtcTypeEnum.CLASS_B_OTC,
    stock: [
      [5, -1],
      [8, 2],
      [30, 16],
    ],
    sold: 18,
  }),
  loratadine: medicine("氯雷他定片", "10mg*6片/盒", 15.9, 7.7, {
    ...tablets(6),
    ...dose(10, "mg"),
    manufacturer: "江南药业",
    otcType: OtcTypeEnum.CLASS_A_OTC,
    stock: [[24, 11]],
    sold: 6,
  }),
  smectite: medicine("蒙脱石散", "3g*10袋/盒", 16.8, 8.1, {
    ...tablets(10, "袋"),
    ...dose(3, "g"),
    manufacturer: "青山制药",
    otcType: OtcTypeEnum.CLASS_A_OTC,
    stock: [[20, 15]],
    sold: 7,
  }),
  omeprazole: medicine("奥美拉唑肠溶胶囊", "20mg*14粒/瓶", 19.8, 8.6, {
    ...tablets(14, "粒"),
    ...dose(20, "mg"),
    packageUnit: "瓶",
    manufacturer: "青山制药",
    stock: [[26, 17]],
    sold: 14,
  }),
  metformin: medicine("盐酸二甲双胍片", "0.5g*20片/盒", 9.6, 4.1, {
    ...tablets(20),
    ...dose(0.5, "g"),
    ...insured("YB0003", 1),
    manufacturer: "江南药业",
    customTypeId: "custom-chronic",
    stock: [[80, 22]],
    sold: 45,
  }),
  amlodipine: medicine("苯磺酸氨氯地平片", "5mg*7片/盒", 13.2, 5.5, {
    ...tablets(7),
    ...dose(5, "mg"),
    ...insured("YB0004", 1),
    manufacturer: "江南药业",
    customTypeId: "custom-chronic",
    stock: [[90, 20]],
    sold: 60,
  }),
  atorvastatin: medicine("阿托伐他汀钙片", "20mg*7片/盒", 32, 18.4, {
    ...tablets(7),
    ...dose(20, "mg"),
    manufacturer: "青山制药",
    customTypeId: "custom-chronic",
    // runs out within days
    stock: [[3, 13]],
    sold: 30,
  }),
  ambroxol: medicine("盐酸氨溴索口服溶液", "100ml/瓶", 21.5, 12.3, {
    pieceNum: 1,
    pieceUnit: "瓶",
    packageUnit: "瓶",
    ...dose(100, "ml"),
    manufacturer: "江南药业",
    otcType: OtcTypeEnum.CLASS_A_OTC,
    stock: [[18, 9]],
    sold: 9,
  }),
  budesonide: medicine("吸入用布地奈德混悬液", "2ml:1mg*5支/盒", 68, 47, {
    ...tablets(5, "支"),
    ...dose(1, "mg"),
    manufacturer: "江南药业",
    gspModifyStatus: 1,
    stock: [[15, 10]],
    sold: 5,
  }),
  glucose: medicine("5%葡萄糖注射液", "250ml:12.5g/瓶", 5.2, 2.2, {
    pieceNum: 1,
    pieceUnit: "瓶",
    packageUnit: "瓶",
    ...dose(250, "ml"),
    manufacturer: "青山制药",
    stock: [[120, 18]],
    sold: 50,
  }),
  saline: medicine("0.9%氯化钠注射液", "250ml:2.25g/瓶", 4.8, 1.9, {
    pieceNum: 1,
    pieceUnit: "瓶",
    packageUnit: "瓶",
    ...dose(250, "ml"),
    manufacturer: "青山制药",
    stock: [[150, 18]],
    sold: 70,
  }),
  ceftriaxone: medicine("注射用头孢曲松钠", "1g/支", 8.9, 3.6, {
    pieceNum: 1,
    pieceUnit: "支",
    packageUnit: "支",
    ...dose(1, "g"),
    manufacturer: "青山制药",
    antibiotic: AntibioticEnum.yes,
    customTypeId: "custom-antibiotics",
    stock: [[60, 12]],
    sold: 25,
  }),
  dexamethasone: medicine("地塞米松磷酸钠注射液", "1ml:5mg*10支/盒", 11, 4.4, {
    ...tablets(10, "支"),
    ...dose(5, "mg"),
    manufacturer: "江南药业",
    stock: [[10, 14]],
    sold: 3,
  }),
  insulin: medicine("门冬胰岛素注射液", "3ml:300单位/支", 62, 49.5, {
    pieceNum: 1,
    pieceUnit: "支",
    packageUnit: "支",
    ...dose(300, "单位"),
    manufacturer: "江南药业",
    customTypeId: "custom-chronic",
    storageType: StorageTypeEnum.COLD,
    maintainType: MaintainTypeEnum.VIP,
    storage: "2-8℃冷藏",
    stock: [[12, 4]],
    sold: 6,
  }),
  diazepam: medicine("地西泮片", "2.5mg*20片/盒", 4.6, 1.7, {
    ...tablets(20),
    ...dose(2.5, "mg"),
    manufacturer: "青山制药",
    dangerIngredient: IngredientEnum.JING_2,
    maintainType: MaintainTypeEnum.VIP,
    stock: [[10, 16]],
    sold: 2,
  }),
  tramadol: medicine("盐酸曲马多缓释片", "0.1g*10片/盒", 24.8, 13, {
    ...tablets(10),
    ...dose(0.1, "g"),
    manufacturer: "青山制药",
    dangerIngredient: IngredientEnum.JING_2,
    maintainType: MaintainTypeEnum.VIP,
    stock: [[6, 15]],
    sold: 1,
  }),
  pseudoephedrine: medicine("复方盐酸伪麻黄碱缓释胶囊", "8粒/盒", 14.5, 7.2, {
    pieceNum: 8,
    pieceUnit: "粒",
    manufacturer: "江南药业",
    otcType: OtcTypeEnum.CLASS_A_OTC,
    dangerIngredient: IngredientEnum.MA_HUANG_JIAN,
    stock: [[9, 13]],
    sold: 4,
  }),
  /** taken off the shelf */
  eyeDrops: medicine("氯霉素滴眼液", "8ml:20mg/支", 3.2, 1.1, {
    pieceNum: 1,
    pieceUnit: "支",
    packageUnit: "支",
    manufacturer: "江南药业",
    v2DisableStatus: GoodsInfoV2DisableStatus.immediately,
    disableSell: 1,
    stock: [[4, 7]],
  }),

  isatis: patent("板蓝根颗粒", "10g*20袋/包", 13.8, 6.2, {
    ...tablets(20, "袋"),
    ...dose(10, "g"),
    packageUnit: "包",
    ...insured("YB0005", 1),
    manufacturer: "杏林中药厂",
    otcType: OtcTypeEnum.CLASS_B_OTC,
    stock: [
      [25, 8],
      [15, 20],
    ],
    sold: 22,
  }),
  patchouli: patent("藿香正气口服液", "10ml*10支/盒", 17.5, 8.8, {
    ...tablets(10, "支"),
    ...dose(10, "ml"),
    manufacturer: "杏林中药厂",
    otcType: OtcTypeEnum.CLASS_A_OTC,
    stock: [
      [20, 3],
      [20, 17],
    ],
    sold: 12,
  }),
  rehmanniaPills: patent("六味地黄丸", "200丸/瓶", 16, 7.5, {
    pieceNum: 200,
    pieceUnit: "丸",
    packageUnit: "瓶",
    manufacturer: "杏林中药厂",
    otcType: OtcTypeEnum.CLASS_A_OTC,
    stock: [[30, 24]],
    sold: 10,
  }),
  bupleurumGranules: patent("小柴胡颗粒", "10g*10袋/盒", 15.6, 7.1, {
    ...tablets(10, "袋"),
    ...dose(10, "g"),
    manufacturer: "杏林中药厂",
    otcType: OtcTypeEnum.CLASS_A_OTC,
    stock: [[22, 14]],
    sold: 11,
  }),
  salvia: patent("复方丹参片", "60片/瓶", 11.9, 5.3, {
    ...tablets(60),
    packageUnit: "瓶",
    manufacturer: "杏林中药厂",
    customTypeId: "custom-patent-heart",
    stock: [[28, 18]],
    sold: 9,
  }),

  astragalus: herb("黄芪", 0.12, 0.06, 8000),
  codonopsis: herb("党参", 0.18, 0.1, 6000),
  atractylodes: herb("白术", 0.11, 0.06, 5000),
  poria: herb("茯苓", 0.08, 0.045, 7000),
  liquorice: herb("甘草", 0.09, 0.05, 6000),
  friedLiquorice: herb("炙甘草", 0.11, 0.06, 3000),
  angelica: herb("当归", 0.16, 0.09, 5000),
  ligusticum: herb("川芎", 0.09, 0.05, 4000),
  whitePeony: herb("白芍", 0.09, 0.05, 5000),
  rehmannia: herb("熟地黄", 0.07, 0.035, 4500),
  bupleurum: herb("柴胡", 0.28, 0.17, 2500),
  scutellaria: herb("黄芩", 0.12, 0.07, 3500),
  tangerinePeel: herb("陈皮", 0.06, 0.03, 4000),
  pinellia: herb("法半夏", 0.22, 0.13, 2000),
  cinnamonTwig: herb("桂枝", 0.05, 0.02, 3000),
  honeysuckle: herb("金银花", 0.35, 0.21, 1500),
  jujube: herb("大枣", 0.04, 0.02, 4000),
  aconite: herb("制附子", 0.2, 0.11, 800, { dangerIngredient: IngredientEnum.DU }),
  /** almost gone */
  sourJujubeSeed: herb("酸枣仁", 1.15, 0.82, 60, { sold: 400 }),
  /** sold out */
  notoginseng: herb("三七粉", 0.95, 0.6, 0),
  astragalusGranule: granule("黄芪", 4, 0.62, 0.33),
  atractylodesGranule: granule("白术", 4, 0.55, 0.3),
  poriaGranule: granule("茯苓", 10, 0.9, 0.5),
  liquoriceGranule: granule("甘草", 5, 0.52, 0.28),
  angelicaGranule: granule("当归", 3, 0.68, 0.37),
  bupleurumGranule: granule("柴胡", 6, 1.9, 1.1),

  syringe: article(GoodsTypeId.materialMedical, "一次性使用无菌注射器", "5ml", 60, {
    ...medicalDevice,
    ...tablets(100, "支"),
    packageUnit: "盒",
    cost: 32,
    stock: [[12, 24]],
    sold: 4,
  }),
  infusionSet: article(GoodsTypeId.materialMedical, "一次性使用输液器", "带针", 45, {
    ...medicalDevice,
    ...tablets(25, "套"),
    // costs more than it sells for
    cost: 46.5,
    stock: [[10, 20]],
    sold: 3,
  }),
  swabs: article(GoodsTypeId.materialMedical, "医用棉签", "10cm", 3.5, {
    ...tablets(50, "支"),
    deviceType: MedicalMaterialDeviceType.LEVEL_A,
    cost: 1.2,
    stock: [[60, 22]],
    sold: 20,
  }),
  mask: article(GoodsTypeId.materialMedical, "医用外科口罩", "成人", 8, {
    ...medicalDevice,
    ...tablets(10, "只"),
    cost: 3,
    stock: [[40, 18]],
    sold: 16,
  }),
  alcohol: article(GoodsTypeId.materialDisinfectant, "75%酒精消毒液", "500ml", 12, {
    pieceNum: 1,
    pieceUnit: "瓶",
    packageUnit: "瓶",
    cost: 5.5,
    stock: [[25, 12]],
    sold: 8,
  }),
  prescriptionPaper: article(GoodsTypeId.materialLogistics, "处方笺", "A5", 0, {
    pieceNum: 100,
    pieceUnit: "张",
    packageUnit: "本",
    isSell: 0,
    cost: 6,
    stock: [[30, 120]],
    sold: 5,
  }),
  pearSyrup: article(GoodsTypeId.goodsHomemade, "秋梨膏", "200g", 48, {
    pieceNum: 1,
    pieceUnit: "瓶",
    packageUnit: "瓶",
    manufacturer: "本诊所",
    cost: 21,
    stock: [[14, 5]],
    sold: 6,
  }),
  vitaminTablets: article(GoodsTypeId.goodsHealthFood, "维生素C咀嚼片", "1.2g", 58, {
    pieceNum: 60,
    pieceUnit: "片",
    packageUnit: "瓶",
    manufacturer: "康禾食品",
    cost: 27,
    v2DisableStatus: GoodsInfoV2DisableStatus.afterSale,
    stock: [[16, 16]],
    sold: 3,
  }),
  footBath: article(GoodsTypeId.goodsOther, "艾草足浴包", "30g", 39.9, {
    ...tablets(15, "袋"),
    manufacturer: "康禾食品",
    cost: 16,
    stock: [[20, 20]],
    sold: 7,
  }),

  bloodCount: service(GoodsTypeId.examination, "血常规", 20),
  urinalysis: service(GoodsTypeId.examination, "尿常规", 15),
  crp: service(GoodsTypeId.examination, "C反应蛋白测定", 30),
  bloodSugar: service(GoodsTypeId.examination, "血糖测定", 8),
  ecg: service(GoodsTypeId.examinationTest, "心电图", 30),
  ultrasound: service(GoodsTypeId.examinationTest, "腹部彩超", 120),

  acupuncture: service(GoodsTypeId.treatment, "针刺治疗", 80, acupuncture),
  moxibustion: service(GoodsTypeId.treatment, "艾灸", 60, acupuncture),
  cupping: service(GoodsTypeId.treatment, "拔罐", 40, acupuncture),
  scraping: service(GoodsTypeId.treatment, "刮痧", 50, acupuncture),
  herbalPatch: service(GoodsTypeId.treatment, "穴位贴敷", 25, { ...acupuncture, packageUnit: "贴" }),
  injection: service(GoodsTypeId.treatment, "肌内注射", 5, care),
  infusion: service(GoodsTypeId.treatment, "静脉输液", 18, care),
  nebulization: service(GoodsTypeId.treatment, "雾化吸入", 22, care),
  woundCare: service(GoodsTypeId.treatment, "清创换药", 45, care),
  massage: service(GoodsTypeId.treatmentPhysiotherapy, "推拿治疗", 98),
  electrotherapy: service(GoodsTypeId.treatmentPhysiotherapy, "中频脉冲电治疗", 35),
  nursing: service(GoodsTypeId.nurseProduct, "二级护理", 12, { packageUnit: "日" }),
  moleRemoval: service(GoodsTypeId.surgery, "体表肿物切除术", 380),
  recordCopy: service(GoodsTypeId.otherGoods49, "病历复印费", 2, { packageUnit: "份" }),
  coldPackage: service(GoodsTypeId.package, "感冒调理套餐", 99, {
    packageUnit: "份",
    contents: [
      { goods: "bloodCount", count: 1 },
      { goods: "cupping", count: 1 },
      { goods: "nebulization", count: 2 },
      { goods: "isatis", count: 1 },
    ],
  }),

  scaling: service(GoodsTypeId.treatment, "超声波洁牙", 180, dental),
  filling: service(GoodsTypeId.treatment, "树脂充填", 260, { ...dental, packageUnit: "颗" }),
  rootCanal: service(GoodsTypeId.treatment, "根管治疗", 680, { ...dental, packageUnit: "颗" }),
  extraction: service(GoodsTypeId.treatment, "普通拔牙", 200, { ...dental, packageUnit: "颗" }),
  fissureSealing: service(GoodsTypeId.treatment, "窝沟封闭", 90, { ...dental, packageUnit: "颗" }),
  dentalFilm: service(GoodsTypeId.examinationTest, "根尖片", 35, { ...dental, packageUnit: "张" }),
} satisfies Record<string, ExampleGoods>;

/**
 * The table is checked with `satisfies` instead of a type annotation, so its literal keys survive
 * here. Annotated as a `Record<string, ExampleGoods>`, this type would be just string, and a
 * misspelt key in `exampleBranchPrices` or in a call of `goodsId` would compile.
 */
export type GoodsKey = keyof typeof exampleGoods;

/** The clinics' own subtypes of goods. */
export const exampleCustomTypes = [
  { id: "custom-antibiotics", typeId: GoodsTypeId.medicineWest, name: "抗菌药" },
  { id: "custom-chronic", typeId: GoodsTypeId.medicineWest, name: "慢病用药" },
  { id: "custom-patent-heart", typeId: GoodsTypeId.medicineChinesePatent, name: "心脑血管" },
  { id: "custom-acupuncture", typeId: GoodsTypeId.treatment, name: "针灸外治" },
  { id: "custom-care", typeId: GoodsTypeId.treatment, name: "护理操作" },
];

/** Prices that a branch has set for itself. */
export const exampleBranchPrices: { clinic: ClinicKey; goods: GoodsKey; packagePrice: number; piecePrice?: number }[] =
  [
    { clinic: "lakeside", goods: "amoxicillin", packagePrice: 13.8, piecePrice: 0.58 },
    { clinic: "lakeside", goods: "acupuncture", packagePrice: 100 },
    { clinic: "lakeside", goods: "massage", packagePrice: 118 },
  ];

/**
 * The one place where a chain and a key become an id: "c1" and "isatis" give "c1-isatis". The
 * records, the children of packages and `goodsId` all rely on it, so they find each other without
 * a lookup. The ids are the same at every start, unlike those of newly saved goods, which come
 * from `newId`. `goods` is a plain string because `exampleRecord` passes keys from
 * `Object.entries`.
 */
export const goodsIdIn = (chainId: string, goods: string) => `${chainId}-${goods}`;

/** The id of an example in the catalogue of the clinic's chain. */
export const goodsId = (goods: GoodsKey, clinic: ClinicKey = "riverside") =>
  goodsIdIn(exampleClinics[clinic].chainId, goods);
