/*
 * Prices prescriptions at outside pharmacies and handles the clinic's orders there. Both quoting
 * paths derive the scope with `preparationOf` and price the lines with `supplied`: `offer`
 * describes what one pharmacy would charge, and `calculated` prices a form of the charge desk and
 * adds delivery. Orders are then gathered into a pay order, whose id and total go back to the
 * client.
 */
import { PharmacyType } from "../../../src/data/goods/goods-types";
import { DeliveryPayType } from "../../../src/data/patient/patient-codes";
import { area, body, found, type Json, ok, type ServiceContext } from "../../http";
import { product, total } from "../../money";
import { couriersTo, deliveryFeeTo, deliveryRule } from "../../world/charge/couriers";
import {
  isMadeOf,
  type OutsidePharmacy,
  pharmaciesOf,
  pharmacyOf,
  preparationFee,
  preparationOf,
  priceIn,
  usageScopes,
} from "../../world/charge/outside-pharmacies";
import { goodsIdOf } from "../../world/consultation/consultation-forms";
import { Catalogue, type Goods, nameOf } from "../../world/goods/goods";
import { dosesOf, feeOf, PharmacyOrders } from "../../world/pharmacy/pharmacy-orders";
import type { World } from "../../world/world";
import { GoodsRecords } from "../goods/goods-records";
import { requireCashier } from "./cashier-rights";
import { ChargeRequests } from "./charge-requests";

const root = "/charge/air-pharmacy";

/** Outside pharmacies: their offers, their prices and the clinic's orders. */
export function outsidePharmacies(world: World) {
  const catalogue = world.store(Catalogue);
  const orders = world.store(PharmacyOrders);
  const requests = new ChargeRequests(world);
  const records = new GoodsRecords(world);

  /** The goods in the preparation that the form needs, granules or pieces, even if the doctor chose the other one. */
  const asNeeded = (goods: Goods | undefined, form: Json): Goods | undefined => {
    // The scope's goods type and the goods' `cMSpec` are compared directly, so both must use the
    // same set of values.
    const { goodsType: cMSpec } = preparationOf(form).scope;
    // Unknown goods and goods without a `cMSpec` pass through unchanged; a swap is needed just for
    // goods of the other preparation.
    if (!goods?.cMSpec || goods.cMSpec === cMSpec) return goods;
    // The counterpart is the chain's goods with the same name in the needed preparation. Without
    // one the result is undefined, and `supplied` leaves the line out.
    return catalogue.search(goods.chainId, { cMSpec }).find((other) => nameOf(other) === nameOf(goods));
  };

  /** The lines that the pharmacy can supply, at its prices. */
  const supplied = (clinicId: string, form: Json, lines: readonly Json[], doseCount: number): Json[] =>
    lines.flatMap((line) => {
      const goods = asNeeded(catalogue.find(goodsIdOf(line)), form);
      // A line that can't be supplied is dropped, not priced at zero. The result can be shorter
      // than the request, so the two must not be matched by position.
      if (!goods) return [];
      // A missing or unreadable count becomes 0, which keeps the line in the answer instead of
      // spreading NaN into the totals.
      const unitCount = Number(line.unitCount) || 0;
      const unitPrice = priceIn(catalogue, clinicId, form, goods, { unit: line.unit, unitCount });
      const { id: productId, type, subType, medicineCadn } = goods;
      // Both prices are written after the spread, so that they replace the clinic's own prices in
      // the record with the pharmacy's.
      const productInfo = { ...records.goods(clinicId, goods), packagePrice: unitPrice, piecePrice: unitPrice };
      return {
        productId,
        goodsId: productId,
        type,
        subType,
        medicineCadn,
        name: nameOf(goods),
        unit: line.unit,
        unitCount,
        doseCount,
        unitPrice,
        totalPrice: product(unitPrice, unitCount, doseCount),
        productInfo,
      };
    });

  // Builds one pharmacy's quote. An empty request is allowed, as for the virtual pharmacies: it
  // has no lines and one dose, so the total is the preparation fee alone.
  const offer = (c: ServiceContext, { id, name, type, tags }: OutsidePharmacy, request: Json): Json => {
    const { airPharmacyFormItems = [], doseCount = 1 } = request;
    // The pharmacy's id and type come last, so they win over a `vendorId` in the request. Each
    // pharmacy is thus quoted at its own terms, whichever one the client had chosen.
    const form = { ...request, vendorId: id, pharmacyType: type };
    const { scope } = preparationOf(form);
    const orderItems = supplied(c.var.session.clinic.clinicId, form, airPharmacyFormItems, doseCount);
    const processPrice = preparationFee(form, doseCount);
    // The total adds the preparation fee to the lines: a fee of 20 with lines of 30 and 12.5 gives
    // 62.5. The line totals already include the doses, so they must not be multiplied again.
    return {
      vendorId: id,
      vendorName: name,
      pharmacyType: type,
      tags,
      vendorUsageScopeId: `${id}-${scope.id}`,
      usageScopeId: scope.id,
      finishedRate: scope.finishedRate,
      minimum: scope.minimum,
      vendorAvailableMedicalStates: scope.states.map((state) => state.id),
      restrictGoodsTypes: [scope.goodsType],
      businessScopeConfig: {
        usageOptions: named("口服"),
        dosageOptions: named("1日1剂", "2日1剂"),
        freqOptions: named("1日2次", "1日3次"),
        usageLevelOptions: named(...scope.usageLevels),
      },
      orderItems,
      processPrice,
      ingredientPrice: 0,
      totalPrice: total([processPrice, ...orderItems.map(({ totalPrice }) => totalPrice)]),
    };
  };

  return (
    area()
      .get(`${root}/vendors/business-scopes`, (c) => ok(c, { rows: usageScopes.map(scopeRecord) }))
      .post(`${root}/list-available-vendors`, async (c) => {
        const request = await body(c);
        const { scope } = preparationOf(request);
        const able = pharmaciesOf(PharmacyType.air).filter(({ scopeIds }) => scopeIds.includes(scope.id));
        // If the scope can't be made of the requested type of goods, no pharmacy fits and the list
        // is empty.
        const fitting = isMadeOf(scope, request.goodsTypeId) ? able : [];
        // Falls back to the first fitting pharmacy when the requested one is absent or doesn't
        // fit, so a list that isn't empty has a checked entry.
        const chosen = fitting.find(({ id }) => id === request.vendorId) ?? fitting[0];
        return ok(c, { vendors: fitting.map((one) => ({ ...offer(c, one, request), checked: one === chosen })) });
      })
      .get(`${root}/list-virtual-pharmacy-vendors`, (c) =>
        ok(c, { vendors: pharmaciesOf(PharmacyType.virtual).map((one) => offer(c, one, {})) }),
      )
      .get(`${root}/system-config`, (c) => ok(c, { customerServicePhone: "0571-00000009" }))
      .post(`${root}/available-company`, async (c) => {
        const address = await body(c);
        // The fee depends on the clinic and the address, so it is worked out once and shared by
        // all couriers in the list.
        const deliveryPrice = deliveryFeeTo(c.var.session.clinic, address);
        const companies = couriersTo(address.addressProvinceId).map(({ id, name, availablePayTypes }) => {
          return { id, name, deliveryPrice, ruleInfo: deliveryRule, deliveryRuleId: id, payerTypes: availablePayTypes };
        });
        return ok(c, { companies });
      })
      .post(`${root}/calculate`, async (c) => {
        const { forms = [] } = await body(c);
        return ok(c, { forms: forms.map((form: Json) => calculated(c, form)) });
      })

      // orders
      .post(`${root}/pay-orders`, async (c) => {
        requireCashier(c);
        const { clinic } = c.var.session;
        // Missing order ids count as an empty list. The cashier check above comes first because
        // gathering creates the pay order that the next route looks up.
        const { id, totalFee } = orders.gather(clinic, (await body(c)).orderIds ?? []);
        return ok(c, { id, totalFee, accountBalance: orders.balanceOf(clinic) });
      })
      .get(`${root}/pay-orders/:id/orders`, (c) => {
        const payOrder = found(orders.findPayOrder(c.var.session.clinic, c.req.param("id")), "支付单不存在");
        const rows = payOrder.orders.map((order) => {
          const { id, sheet, pharmacy, created } = order;
          return {
            id,
            chargeSheetId: sheet.id,
            patientName: sheet.patient?.name,
            created,
            vendorId: pharmacy.id,
            vendorName: pharmacy.name,
            doseCount: dosesOf(order),
            totalPrice: feeOf(order),
          };
        });
        return ok(c, { orders: rows });
      })
      .get(`${root}/:formId/logistics-trace`, (c) => {
        const order = found(orders.of(c.req.param("formId")), "空中药房订单不存在");
        // The returned sheet isn't used. The call matters because a refusal from it ends the
        // request before delivery details are sent.
        requests.sheet(c, order.sheet.id);
        // An order without delivery details still gets an answer, with an undefined company and
        // number.
        const { deliveryCompany, deliveryOrderNo } = order.form.deliveryInfo ?? {};
        return ok(c, { companyName: deliveryCompany?.name, deliveryOrderNo, traces: orders.tracesOf(order) });
      })
  );

  // Prices one form of the charge desk. Unlike `offer`, it takes the pharmacy from the form and
  // includes delivery.
  function calculated(c: ServiceContext, form: Json): Json {
    const { clinic } = c.var.session;
    const { keyId, vendorId, deliveryInfo, items = [], usageInfo } = form;
    // The usage's dose count wins over the first item's, and 1 is the last resort. If the usage
    // has none and the first item says 7, all lines are priced for 7 doses.
    const doseCount = usageInfo?.doseCount ?? items[0]?.doseCount ?? 1;
    const orderItems = supplied(clinic.clinicId, form, items, doseCount).map(
      ({ goodsId, type, subType, medicineCadn, ...item }) => item,
    );
    const { scope, state } = preparationOf(form);
    // With freight collect the recipient pays the courier, so the fee stays out of this total. A
    // form without delivery details has no fee either.
    const isPaidNow = deliveryInfo && deliveryInfo.deliveryPayType !== DeliveryPayType.freightCollect;
    const deliveryPrice = isPaidNow ? deliveryFeeTo(clinic, deliveryInfo) : 0;
    const couriers = couriersTo(deliveryInfo?.addressProvinceId);
    // An unknown or missing choice falls back to the first courier. This relies on `couriersTo`
    // returning at least one, even when the province is undefined.
    const company = couriers.find(({ id }) => id === deliveryInfo?.logisticsCompanyId) ?? couriers[0]!;
    const goodsTotalPrice = total(orderItems.map(({ totalPrice }) => totalPrice));
    const processPrice = preparationFee(form, doseCount);
    // Goods of 80, preparation of 20 and delivery of 12 give a total of 112. `isCanProcess` is
    // false when the pharmacy isn't found or doesn't offer the scope.
    return {
      keyId,
      vendorId,
      usageScopeId: scope.id,
      medicineStateScopeId: state.id,
      finishedRate: scope.finishedRate,
      orderItems,
      goodsTotalPrice,
      processPrice,
      ingredientPrice: 0,
      deliveryPrice,
      totalPrice: total([goodsTotalPrice, processPrice, deliveryPrice]),
      isCanProcess: !!pharmacyOf(form)?.scopeIds.includes(scope.id),
      orderDeliveryRule: { id: company.id, name: company.name, ruleInfo: deliveryRule, company },
      orderProcessRule: { id: state.id, finishedRate: scope.finishedRate, minimum: scope.minimum },
    };
  }
}

const named = (...names: string[]) => names.map((name) => ({ name }));

/**
 * Turns a scope into a two-level tree: its states become children that point back to it through
 * `parentId`.
 */
const scopeRecord = ({ id, name, states }: (typeof usageScopes)[number]) => ({
  id,
  name,
  moxDisplayName: name,
  isCanProcess: 1,
  children: states.map((state) => ({ id: state.id, name: state.name, moxDisplayName: state.name, parentId: id })),
});
