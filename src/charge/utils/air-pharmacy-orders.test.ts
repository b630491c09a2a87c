/*
 * Checks how orders for an outside pharmacy are brought in line with what that pharmacy answers.
 * `refreshAirPharmacy` asks for prices, writes them into the order and reports what changed;
 * `fixAirPharmacyMedicalState` corrects the state in which the medicine is handed over. The agent
 * is replaced by two mocks, so each test supplies the reply and can look at the request.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { GoodsType } from "@/data/goods/goods-types";
import { ChargeFormStatus, ChargeSourceFormType } from "../data/charge-codes";
import { ChargeForm } from "../data/charge-records";
import { fixAirPharmacyMedicalState, refreshAirPharmacy } from "./air-pharmacy-orders";

/**
 * Vitest moves `vi.mock` above the imports, so the object that its factory returns has to be
 * created even earlier, through `vi.hoisted`.
 */
const agent = vi.hoisted(() => ({ getAirPharmacyCalculate: vi.fn(), getUsageScopes: vi.fn() }));
vi.mock("../data/charge-agent", () => ({ ChargeAgent: agent }));
beforeEach(() => {
  // One test reads the first recorded call and another expects none at all, so calls of earlier
  // cases have to be forgotten.
  agent.getAirPharmacyCalculate.mockReset();
});

/**
 * A complete unpaid order with one medicine and two fees. `json` is spread last, so a case can
 * replace any member or remove it with undefined.
 */
const orderOf = (json: object) =>
  JsonMapper.deserialize(ChargeForm, {
    keyId: "1",
    sourceFormType: ChargeSourceFormType.airPharmacy,
    specification: "中药颗粒",
    vendorId: "v",
    deliveryInfo: { deliveryMobile: "13900000001", deliveryCompany: { id: "sf" }, deliveryFee__: 3 },
    chargeFormItems: [
      { productId: "7", productType: GoodsType.medicine, unitPrice: 2, unitCount: 10, doseCount: 7 },
      { productType: GoodsType.decoctionFee, unitPrice: 20 },
      { productType: GoodsType.deliveryFee, unitPrice: 12 },
    ],
    ...json,
  });
/**
 * The reply that matches `orderOf({})` exactly, so any update in a case comes from its `change`
 * alone.
 */
const prices = { keyId: "1", orderItems: [{ productId: "7", unitPrice: 2 }], processPrice: 20, deliveryPrice: 12 };

// Medicine and processing count as a change of price, while the fee and the company of the
// delivery count as a change of delivery. A processing price of 0 is taken over like any other
// instead of being treated as missing. In the last case the company alone changes, from "sf" to
// "yt", and all prices stay.
test.each([
  [{}, { priceChanged: false, deliveryUpdate: false }, [2, 20, 12]],
  [{ orderItems: [{ productId: "7", unitPrice: 2.5 }] }, { priceChanged: true, deliveryUpdate: false }, [2.5, 20, 12]],
  [{ processPrice: 0 }, { priceChanged: true, deliveryUpdate: false }, [2, 0, 12]],
  [{ deliveryPrice: 15 }, { priceChanged: false, deliveryUpdate: true }, [2, 20, 15]],
  [{ orderDeliveryRule: { company: { id: "yt" } } }, { priceChanged: false, deliveryUpdate: true }, [2, 20, 12]],
])("an order follows its pharmacy: %o", async (change, update, unitPrices) => {
  const form = orderOf({});
  agent.getAirPharmacyCalculate.mockResolvedValue([{ ...prices, ...change }]);
  expect(await refreshAirPharmacy([form])).toEqual(update);
  expect(form.chargeFormItems!.map(({ unitPrice }) => unitPrice)).toEqual(unitPrices);
  // The request has another shape than the form: the two fees aren't sent as items, the 7 doses
  // move from the line to `usageInfo`, and the delivery company is reduced to its id.
  const [sent] = agent.getAirPharmacyCalculate.mock.calls[0]![0].forms;
  expect(sent).toMatchObject({ keyId: "1", goodsTypeId: 15, items: [{ productId: "7" }], usageInfo: { doseCount: 7 } });
  expect(sent.items).toHaveLength(1);
  expect(sent.deliveryInfo).toMatchObject({ logisticsCompanyId: "sf" });
  expect(sent.deliveryInfo).not.toHaveProperty("deliveryFee__");
});

test("nothing is asked about orders that are paid, empty or without a pharmacy", async () => {
  const paid = orderOf({ status: ChargeFormStatus.charged });
  // Each order lacks one thing that a request needs: the first is already paid, the second has no
  // lines, the third has no vendor, and the last has nothing set.
  const orders = [paid, orderOf({ chargeFormItems: [] }), orderOf({ vendorId: undefined }), new ChargeForm()];
  expect(await refreshAirPharmacy(orders)).toEqual({ priceChanged: false, deliveryUpdate: false });
  expect(agent.getAirPharmacyCalculate).not.toHaveBeenCalled();
});

// Usage "6" allows the states "15" and "16". So "16" is kept, while "10" or a missing state
// becomes the first allowed one, "15". With an unknown usage there is nothing to choose from, and
// a charged order mustn't change any more, so both keep "10".
test.each([
  [{ usageScopeId: "6", medicineStateScopeId: "16" }, "16"],
  [{ usageScopeId: "6", medicineStateScopeId: "10" }, "15"],
  [{ usageScopeId: "6" }, "15"],
  [{ usageScopeId: "unknown", medicineStateScopeId: "10" }, "10"],
  [{ usageScopeId: "6", medicineStateScopeId: "10", status: ChargeFormStatus.charged }, "10"],
])("an order of %o is handed over in state %s", async (json, state) => {
  agent.getUsageScopes.mockResolvedValue([{ id: "6", name: "制丸", children: [{ id: "15" }, { id: "16" }] }]);
  const form = orderOf(json);
  await fixAirPharmacyMedicalState([form]);
  expect(form.medicineStateScopeId).toBe(state);
});
