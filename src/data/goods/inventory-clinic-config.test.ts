/*
 * Checks how the clinic's settings choose a pharmacy and decide who may set prices. One shared
 * `config`, built through `JsonMapper` so that its entries become class instances with their
 * getters, serves the pharmacy tests. The price tests each build a small configuration of their
 * own.
 */
import { expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsTypeId } from "@/data/goods/goods-types";
import { Clinic } from "@/user-center/clinic";
import { InventoryClinicConfig } from "./inventory-clinic-config";

const { medicineWest, medicineChinesePiece, treatment } = GoodsTypeId;
const herbs = [{ id: String(medicineChinesePiece) }];
/**
 * `others` is spread last so that it can override the status: the rule for pharmacy 2 is off, or
 * its lower `sort` would put it before pharmacy 1.
 */
const rule = (no: number, others: object) => ({ status: 1, pharmacy: { no, name: `${no}号` }, ...others });

const config = JsonMapper.deserialize(InventoryClinicConfig, {
  pharmacyList: [{ no: 0, name: "总药房", type: 0 }, { name: "未编号" }, { no: 1, name: "中药房", type: 0 }],
  pharmacyRuleList: [
    rule(0, { innerFlag: 1, sort: 0 }),
    rule(1, { goodsTypes: herbs, sort: 2 }),
    rule(2, { goodsTypes: herbs, sort: 1, status: 0 }),
    rule(3, { departments: [{ id: "emergency" }] }),
    rule(5, { wardAreas: [{ id: "ward" }], goodsTypes: herbs }),
    rule(4, { goodsTypes: [{ id: String(medicineWest), customTypes: [{ id: "dear" }] }] }),
  ],
});

// For herbs in "emergency", the department rule scores 1 + 2 = 3 and beats the herb rule with 1 +
// 1 = 2. Pharmacy 3 isn't in the list, so its name comes from the rule. The ward rule names no
// department and therefore matches none of these queries.
test.each([
  [{ typeId: medicineChinesePiece }, undefined, "中药房"],
  [{ typeId: medicineWest }, undefined, "总药房"],
  [{ typeId: medicineWest, customTypeId: "dear" }, undefined, "4号"],
  [{ typeId: medicineChinesePiece }, "emergency", "3号"],
  [{ typeId: medicineChinesePiece }, "surgery", "中药房"],
])("goods of %o for department %s come from %s", (goodsInfo, departmentId, name) => {
  expect(config.getDefaultPharmacy({ goodsInfo, departmentId })?.name).toBe(name);
});

test("each type has its place in the list, even if no pharmacy dispenses it", () => {
  const names = (found: ({ name?: string } | undefined)[]) => found.map((pharmacy) => pharmacy?.name);
  // Without type ids no rule is consulted: the result is the pharmacies whose `no` is 0 or
  // missing.
  expect(names(config.filterPharmacyListWithGoodsType())).toEqual(["总药房", "未编号"]);
  // Without the default rule, which comes first, nothing is left that applies to treatments.
  const strict = JsonMapper.deserialize(InventoryClinicConfig, {
    ...config,
    pharmacyRuleList: config.pharmacyRuleList!.slice(1),
  });
  expect(names(strict.filterPharmacyListWithGoodsType([treatment, medicineChinesePiece]))).toEqual([
    undefined,
    "中药房",
  ]);
  expect(new InventoryClinicConfig().filterPharmacyListWithGoodsType(treatment)).toEqual([undefined]);
});

// Without a flag both getters are false, so neither can stand for the negation of the other.
test.each([
  [undefined, false, false, false],
  [0, true, false, false],
  [0x88, false, true, true],
])("a chain with flags %s", (chainExternalFlag, supports, refuses, isNonZero) => {
  const { chainReview } = JsonMapper.deserialize(InventoryClinicConfig, { chainReview: { chainExternalFlag } });
  const { isSupportPriceMakeUpMode, isNotSupportPriceMakeUpMode, currentRegionPriceNonZero } = chainReview!;
  expect([isSupportPriceMakeUpMode, isNotSupportPriceMakeUpMode, currentRegionPriceNonZero]).toEqual([
    supports,
    refuses,
    isNonZero,
  ]);
});

// `subSetPrice` must be on in any case; then either all clinics or the branch's own id must be
// allowed.
test.each([
  [{ subSetPriceAllClinics: 1 }, false],
  [{ subSetPrice: 1, subSetPriceAllClinics: 1 }, true],
  [{ subSetPrice: 1, subSetPriceClinics: [{ clinicId: "branch" }] }, true],
  [{ subSetPrice: 1, subSetPriceClinics: [{ clinicId: "other" }] }, false],
])("with %o a branch sets prices: %s", (subClinicPrice, isAllowed) => {
  const clinic = JsonMapper.deserialize(Clinic, { clinicId: "branch" });
  const rules = JsonMapper.deserialize(InventoryClinicConfig, { subClinicPrice }).subClinicPrice!;
  expect(rules.allowsPricesOf(clinic)).toBe(isAllowed);
});
