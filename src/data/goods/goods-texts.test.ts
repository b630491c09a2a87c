/*
 * Pins the texts shown for goods: names, type labels, specs, stock, package contents and the names
 * of codes. Records go in as JSON, are mapped to GoodsInfo, and the result is compared with the
 * exact text, so a changed label or separator has to be changed here too. Which branch a text
 * function takes depends largely on type, subType and cMSpec, so the shared records carry just
 * those. The clinic in session is the only changing state that the tests share; one test sets it
 * and its group clears it afterwards.
 */
import { afterEach, describe, expect, test } from "vitest";
import { session } from "@/base-business/session";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsInfo } from "./goods-info";
import { oddKind } from "./goods-texts";
import { GoodsSubType, GoodsType, GoodsTypeId, goodsTypeIds } from "./goods-types";

const { medicine } = GoodsType;
const goods = (json: object): GoodsInfo => JsonMapper.deserialize(GoodsInfo, json);
const western = { type: medicine, subType: GoodsSubType.medicineWestern };
/**
 * Without this cMSpec the record would still be a herb, but neither pieces nor granules, and the
 * type labels below would differ.
 */
const herb = { type: medicine, subType: GoodsSubType.medicineChinese, cMSpec: "中药饮片" };

// A herb shows only medicineCadn and drops the other name, while other goods put the second name
// in brackets. A _displayName wins over both and is trimmed.
test.each<[string, object, string]>([
  ["both names", { ...western, medicineCadn: "布洛芬片", name: "安康" }, "布洛芬片(安康)"],
  ["the trade name alone", { ...western, name: "安康" }, "安康"],
  ["a herb", { ...herb, medicineCadn: " 甘草 ", name: "炙甘草" }, "甘草"],
  ["a name of its own", { ...western, _displayName: " 退烧药 ", name: "安康" }, "退烧药"],
  ["nothing", {}, ""],
])("name from %s", (_, json, name) => {
  expect(goods(json).displayName).toBe(name);
});

describe("type names", () => {
  afterEach(() => {
    // The session outlives a test. A clinic left here would turn the label of herbal pieces into
    // "配方饮片" in whatever test reads it next.
    session.clinic = undefined;
  });

  test("are the same as in the table of type ids", () => {
    // Type names live in two places, the list by kind and this table, and must agree. The first
    // check leaves typeId out, so a kind missing from the list has to be found through its type
    // and subtype; the second supplies the id directly. The label is also the failure message,
    // which names the row that broke.
    for (const { id, type, subType, cMSpec, label } of goodsTypeIds) {
      expect(goods({ type, subType, cMSpec }).displayTypeName, label).toBe(label);
      expect(goods({ type, subType, cMSpec, typeId: id }).displayTypeName, label).toBe(label);
    }
  });

  test("of herbal pieces depend on the clinic's edition", () => {
    session.clinic = { isDrumelo: true };
    expect(goods(herb).displayTypeName).toBe("配方饮片");
    // The edition changes only the full name, so the short one keeps the general label.
    expect(goods(herb).displayTypeShortName).toBe("中药饮片");
  });

  // The id 999 has no row in the table: goods then fall back to "商品", but a material gets an empty
  // short name. The coarse name doesn't use the table, so that material still gives "物资". Other
  // treatments are neither treatment nor physiotherapy there and end up as "商品".
  test.each<[object, string, string]>([
    [{ ...western, subType: GoodsSubType.medicineChinesePatent }, "中成", "药品"],
    [{ ...herb, cMSpec: "中药颗粒" }, "中药颗粒", "药品"],
    [{ type: GoodsType.material, subType: GoodsSubType.materialMedical }, "物资", "物资"],
    [{ type: GoodsType.treatment, subType: GoodsSubType.treatmentOther }, "其他", "商品"],
    [{ type: GoodsType.goods, typeId: 999 }, "商品", "商品"],
    [{ type: GoodsType.material, typeId: 999 }, "", "物资"],
    [{ type: GoodsType.otherGoods49, typeId: GoodsTypeId.otherGoods49 }, "其他费用", "其他"],
  ])("in short: %o", (json, short, coarse) => {
    const { displayTypeShortName, displayTypeShortNameV2 } = goods(json);
    expect([displayTypeShortName, displayTypeShortNameV2]).toEqual([short, coarse]);
  });
});

// A medicine lacking a unit or its piece count shows nothing, since half a spec would mislead, but
// a material shows a missing pieceNum as 0. A dose needs both number and unit; with the unit alone
// it is left out and the contents stay.
test.each<[string, object, string]>([
  ["the service's own", { ...western, displaySpec: "10ml*6支" }, "10ml*6支"],
  [
    "dose and contents",
    { ...western, medicineDosageNum: 0.25, medicineDosageUnit: "g", pieceNum: 24, pieceUnit: "片", packageUnit: "盒" },
    "0.25g*24片/盒",
  ],
  [
    "contents alone",
    { ...western, medicineDosageUnit: "g", pieceNum: 24, pieceUnit: "片", packageUnit: "盒" },
    "24片/盒",
  ],
  ["nothing without all units", { ...western, medicineDosageNum: 1, medicineDosageUnit: "g", pieceNum: 24 }, ""],
  [
    "a material's size",
    {
      type: GoodsType.material,
      subType: GoodsSubType.materialMedical,
      materialSpec: "5ml",
      pieceUnit: "支",
      packageUnit: "包",
    },
    "5ml*0支/包",
  ],
  ["a herb's unit", { ...herb, pieceUnit: "g" }, "g"],
  ["none for a treatment", { type: GoodsType.treatment, pieceUnit: "次" }, ""],
])("spec: %s", (_, json, spec) => {
  expect(goods(json).packageSpec).toBe(spec);
});

// An empty cMSpec is still a value, so materialSpec isn't consulted; it steps in only when cMSpec
// is absent. Just the leading "中药" is cut, which leaves "材" of "中药材".
test.each([
  [{ cMSpec: "中药饮片" }, "饮片"],
  [{ cMSpec: "", materialSpec: "5ml" }, ""],
  [{ materialSpec: "中药材" }, "材"],
  [{}, ""],
])("short spec of %o", (json, spec) => {
  expect(goods(json).displayCMSpec).toBe(spec);
});

describe("shows stock as text", () => {
  const box = { ...western, packageUnit: "盒", pieceUnit: "片", pieceNum: 12 };

  // The options are isInventory, which switches from sellable to total stock, and canOut, which
  // takes off what is locked. With both, 9 × 12 - 1 = 107 pieces become 8 packages and 11 pieces.
  // Negative pieces appear without their sign, and 0.1 + 0.2 is rounded to hide the floating-point
  // remainder.
  test.each<[string, object, [isInventory?: boolean, canOut?: boolean], string]>([
    ["sellable", { ...box, stockPackageCount: 2, stockPieceCount: 5, packageCount: 9 }, [], "2盒5片"],
    ["total", { ...box, stockPackageCount: 2, packageCount: 9 }, [true], "9盒"],
    ["free to go out", { ...box, packageCount: 9, lockingPieceCount: 1 }, [true, true], "8盒11片"],
    ["over-locked", { ...box, pieceCount: -3 }, [true], "3片"],
    ["no noise", { ...herb, pieceUnit: "g", stockPieceCount: 0.1 + 0.2 }, [], "0.3g"],
    ["none", { ...herb, pieceUnit: "g" }, [true, true], "0g"],
    ["none of a package", { type: GoodsType.package, packageCount: 3 }, [], ""],
    ["none of what is done", { type: GoodsType.examination, subType: GoodsSubType.examinationTest }, [], ""],
  ])("%s", (_, json, options, text) => {
    expect(goods(json).displayStockInfo(...options)).toBe(text);
  });
});

test("a package deal lists its contents and the strictest rules for them", () => {
  // The type matters: without it the goods' own codes would be read and not those of the children.
  // The first child counts in pieces through composeUseDismounting, the others in packages.
  const pack = goods({
    type: GoodsType.package,
    children: [
      {
        name: "镇静片",
        composeUseDismounting: 1,
        composePieceCount: 2,
        pieceUnit: "片",
        dangerIngredient: 5,
        antibiotic: 1,
      },
      { name: "止痛针", composePackageCount: 1, packageUnit: "盒", dangerIngredient: 4, antibiotic: 0 },
      { name: "棉签", composePackageCount: 3, packageUnit: "包", antibiotic: 1 },
    ],
  });
  expect(pack.packageChildrenDisplay).toBe("镇静片(2片)、止痛针(1盒)、棉签(3包)");
  // The codes are bits: 5 is 4 + 1 and gives both, and the 4 of the second child adds nothing new.
  // The third child has no value, which counts as 0 and sets no bit.
  expect(pack.getIngredientArray).toEqual([1, 4]);
  expect(pack._ingredientDisplay).toBe("精I、麻");
  // Level 0 is a real level and must survive the filter, which drops only undefined. The repeated
  // 1 is listed once, in the order in which the children bring it.
  expect(pack.getAntibiotic).toEqual([1, 0]);
  expect(pack._antibioticListDisplay).toBe("限制使用级、非限制使用级");
});

test("codes without a name show nothing", () => {
  const sealed = goods({ storageType: 32, maintainType: 3, otcType: 0, priceType: 2 });
  const { _storageTypeDisplay, _maintainTypeDisplay, _otcTypeDisplay, _priceTypeDisplay, _deviceTypeDisplay } = sealed;
  // Joining turns undefined into an empty text, so the check accepts a member that is undefined or
  // empty, but not the word "undefined" or a bare number.
  expect(
    [_storageTypeDisplay, _maintainTypeDisplay, _otcTypeDisplay, _priceTypeDisplay, _deviceTypeDisplay].join(""),
  ).toBe("");
  // Here 0 has a name of its own, so the lookup mustn't treat it as a missing value.
  expect(goods({ baseMedicineType: 0 })._baseMedicineTypeDisplay).toBe("非基药");
});

test("the insurance can pay for goods with a national code unless they are excluded", () => {
  const coded = { shebao: { nationalCode: "XA01" } };
  expect(goods(coded).isSheBaoGoods).toBe(true);
  // Pay mode 2 overrules the national code, which alone would be enough.
  expect(goods({ ...coded, shebaoPayMode: 2 }).isSheBaoGoods).toBe(false);
  expect(goods({ shebao: { nationalCode: "" } }).isSheBaoGoods).toBe(false);
});

test("a medicine's category is shown with the last main category that contains it", () => {
  // Id 1 is in both main categories, and its second entry has no name. The later match wins even
  // so, which leaves "儿科/" with nothing after the slash.
  const medicineCategory = [
    { category: "抗感染", children: [{ id: "1", category: "青霉素类" }] },
    { category: "儿科", children: [{ id: "1" }, { id: "2", category: "退热" }] },
  ];
  const show = (pharmacologicId: string) => goods({})._pharmacologicDisplay({ medicineCategory, pharmacologicId });
  expect([show("1"), show("2"), show("3")]).toEqual(["儿科/", "儿科/退热", ""]);
});

test("granules among pieces are told apart, and pieces among granules", () => {
  const of = (cMSpec: string) => goods({ ...herb, cMSpec });
  // The outer list is the prescription's form and the inner one the herb's, so the empty texts on
  // the diagonal are the matching pairs. Elsewhere the text names the herb's form, not the
  // prescription's.
  const kinds = ["中药饮片", "中药颗粒"].map((specification) =>
    ["中药饮片", "中药颗粒"].map((cMSpec) => oddKind(of(cMSpec), specification)),
  );
  expect(kinds).toEqual([
    ["", "颗粒"],
    ["饮片", ""],
  ]);
});
