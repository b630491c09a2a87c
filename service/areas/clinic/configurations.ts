/*
 * Answers the settings requests of a clinic, partly with fixed values and partly from the stores.
 * Clinic settings are read by the session's clinicId, while member types and the approval entry go
 * by its chainId. The stores are fetched once, when the routes are built, or inside a handler, but
 * their contents are read on each request, so changes made elsewhere show up. The largest answer,
 * /goods/config, brings together pharmacies, chain review, prices, stock rules and tax rates.
 */
import { GoodsTypeId, goodsTypeIds } from "../../../src/data/goods/goods-types";
import { area, body, type Json, ok, page } from "../../http";
import { Properties } from "../../world/clinic/properties";
import { isStocked } from "../../world/goods/goods";
import { goodsBusinessScopes } from "../../world/goods/goods-options";
import { PriceChanges } from "../../world/goods/price-changes";
import { MemberTypes } from "../../world/patients/member-types";
import { exampleClinics } from "../../world/people/example-people";
import { ChainReviews } from "../../world/stock/chain-reviews";
import { Pharmacies } from "../../world/stock/pharmacies";
import { stockRules } from "../../world/stock/stock";
import type { World } from "../../world/world";

/**
 * Built once when the module loads and shared by all clinics, since it depends only on the goods
 * types. Types that aren't stocked get no entry.
 */
const inOutTaxList = goodsTypeIds.filter(isStocked).map(({ id: typeId }) => {
  // Chinese medicine pieces get 9 and every other stocked type 13, with the same rate for buying
  // and selling.
  const rate = typeId === GoodsTypeId.medicineChinesePiece ? 9 : 13;
  return { typeId, inTaxRat: rate, outTaxRat: rate };
});

/** Settings that the client loads when it enters a clinic. No call changes them. */
export function configurations(world: World) {
  const pharmacies = world.store(Pharmacies);
  const properties = world.store(Properties);

  return area()
    .get("/clinics/current/config", (c) => ok(c, { manageTaxRat: 0, medicineInTaxRat: 13, medicineOutTaxRat: 13 }))
    .get("/clinics/reg-and-therapy/config", (c) =>
      ok(c, { regFeeChargeNow: 1, signInChargeNow: 1, regsShowVisitSource: 1 }),
    )
    .get("/clinics/air-pharmacy/config", (c) => {
      // Everything here describes the session's own clinic. The switch is closed for the riverside
      // example clinic and open for the others, though the pharmacy counts as supported in all of
      // them.
      const { clinicId, name, addressProvinceId, addressCityId } = c.var.session.clinic;
      return ok(c, {
        clinicId,
        clinicName: name,
        addressProvinceId,
        addressCityId,
        openSwitch: clinicId === exampleClinics.riverside.clinicId ? 0 : 1,
        isSupportAirPharmacy: 1,
      });
    })
    .get("/charge/config/available", (c) =>
      ok(c, properties.read("clinic", c.var.session.clinic.clinicId, "chargeConfig")),
    )
    .post("/charge/product-type-match/business-keys", async (c) => {
      // Without businessKeys the list is empty and no rule matches, so the answer has no rows
      // rather than all of them.
      const { businessKeys = [] } = await body(c);
      const rules = properties.read("clinic", c.var.session.clinic.clinicId, "bargainingRules") as Json[];
      return ok(c, { rows: rules.filter(({ businessKey }) => businessKeys.includes(businessKey)) });
    })
    .get("/crm/patients/member/type/list", (c) => {
      // also for those who set members' prices, but know no patients
      const { items, ...position } = page(c, world.store(MemberTypes).of(c.var.session.clinic.chainId), 10);
      // The client knows points as pointsAutoUpdate, and other fields of a member type are left
      // out. The position from page is passed on beside the rows.
      return ok(c, {
        rows: items.map(({ id, name, points }) => ({ id, name, pointsAutoUpdate: points })),
        ...position,
      });
    })
    .get("/goods/config", (c) => {
      const { clinicId } = c.var.session.clinic;
      // This list drives the flag and the rules below. The pharmacyList in the answer is a
      // different one, made of the stocked pharmacies followed by the partners.
      const pharmacyList = pharmacies.of(clinicId);
      // The flag is 20 from two pharmacies on and 10 for one or none. Rules follow the order of
      // the list: the first gets innerFlag 1 and sort 0, the second innerFlag 0 and sort 1. In
      // chainReview the fixed priceMode and chainExternalFlag come after the spread, so they win
      // over fields of the same name in the store.
      return ok(c, {
        pharmacyList: [...pharmacies.stockedBy(clinicId), ...pharmacies.partnersOf(clinicId)],
        openPharmacyFlag: pharmacyList.length > 1 ? 20 : 10,
        pharmacyRuleList: pharmacyList.map((pharmacy, index) => ({
          id: `${clinicId}-pharmacy-rule-${pharmacy.no}`,
          innerFlag: index === 0 ? 1 : 0,
          status: 1,
          sort: index,
          sceneType: 0,
          departments: [],
          goodsTypes: pharmacies.ownTypesOf(pharmacy).map((id) => ({ id: String(id) })),
          pharmacy: { no: pharmacy.no, name: pharmacy.name, pharmacyType: pharmacy.type },
        })),
        chainReview: {
          ...world.store(ChainReviews),
          priceMode: 2,
          chainExternalFlag: 0,
        },
        subClinicPrice: world.store(PriceChanges).subClinicPrice,
        stockGoodsConfig: { clinicId, ...stockRules },
        inOutTaxList,
      });
    })
    .get("/goods/dictionary-info", (c) =>
      ok(c, { organBusinessScopeList: [], goodsBusinessScopeList: goodsBusinessScopes, supplierBusinessScopeList: [] }),
    )
    .get("/goods/approval-settings", (c) =>
      ok(c, [
        {
          id: `${c.var.session.clinic.chainId}-approval-price`,
          business: "marketingPriceAdjustment",
          approvalName: "调价申请",
          approvalDesc: "商品调价前需要审批",
          canClose: 1,
          status: 0,
        },
      ]),
    )
    .get("/goods/virtual-pharmacy/config", (c) => ok(c, { isVirtualPharmacyOpen: 0 }));
}
