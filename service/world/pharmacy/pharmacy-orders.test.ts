import { expect, test } from "vitest";
import { ChargeInvoiceType, ChargeSourceFormType, PayMethod } from "../../../src/charge/data/charge-codes";
import { PharmacyType } from "../../../src/data/goods/goods-types";
import { UsageScopeId } from "../../../src/data/medicine/air-pharmacy-codes";
import { createService } from "../../app";
import { Payments } from "../charge/charge-payments";
import { linesOf, needPay } from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { goodsId } from "../goods/example-goods";
import { exampleClinics, examplePeople } from "../people/example-people";
import { People } from "../people/people";
import { Dispensings } from "./dispensings";
import { PharmacyOrders } from "./pharmacy-orders";

test("an outside pharmacy gets orders and money only for what the patient has paid for and keeps", () => {
  const { world } = createService({ log: () => undefined });
  const [charges, orders] = [world.store(Charges), world.store(PharmacyOrders)];
  const clinic = world.store(People).clinic(exampleClinics.riverside.clinicId)!;
  const cashier = world.store(People).employee(examplePeople.cashier.id)!;
  const herb = {
    sourceFormType: ChargeSourceFormType.airPharmacy,
    pharmacyType: PharmacyType.air,
    vendorId: "pharmacy-yunling",
    usageScopeId: UsageScopeId.daFen,
    chargeFormItems: [{ productId: goodsId("astragalus"), unit: "g", unitCount: 100 }],
  };
  const sale = charges.blank(clinic, ChargeInvoiceType.retail);
  const next = charges.revised(sale, { chargeForms: [herb, herb] });
  for (const line of next.forms[1]!.chargeFormItems) line.isLeftOut = true;
  charges.commit(sale, charges.revised(next, {}));
  const items = (amount: number) => ({
    combinedPayItems: [{ payMode: PayMethod.payCash, amount }],
    dataSignature: sale.signature,
  });
  const paid = needPay(sale);
  world.store(Payments).pay(sale, items(paid), cashier);
  const ids = orders.unpaidOf(sale).map(({ id }) => id);
  expect(ids).toHaveLength(1);

  const payOrder = orders.gather(clinic, ids);
  const chargeForms = [{ chargeFormItems: linesOf(sale).filter(({ status }) => status === 1) }];
  world.store(Payments).refund(sale, { chargeForms, ...items(paid) }, cashier);
  expect(() => orders.pay(payOrder, charges)).toThrow("订单金额已变化");
  expect(orders.balanceOf(clinic)).toBe(500);
});

test.each([
  ["the clinic's pharmacy", { pharmacyType: PharmacyType.normal, pharmacyNo: 0 }, 1],
  ["a partner drugstore", { pharmacyType: PharmacyType.coClinic, pharmacyNo: 10 }, 0],
])("what was paid for %s makes so many dispensing sheets", (_, place, count) => {
  const { world } = createService({ log: () => undefined });
  const [charges, people] = [world.store(Charges), world.store(People)];
  const sale = charges.blank(people.clinic(exampleClinics.single.clinicId)!, ChargeInvoiceType.retail);
  const chargeFormItems = [{ productId: goodsId("astragalus", "single"), unit: "g", unitCount: 10, ...place }];
  const chargeForms = [{ sourceFormType: ChargeSourceFormType.chinesePrescription, ...place, chargeFormItems }];
  charges.commit(sale, charges.revised(sale, { chargeForms }));
  const combinedPayItems = [{ payMode: PayMethod.payCash, amount: needPay(sale) }];
  const owner = people.employee(examplePeople.owner.id)!;
  world.store(Payments).pay(sale, { combinedPayItems, dataSignature: sale.signature }, owner);
  expect(world.store(Dispensings).of(sale)).toHaveLength(count);
});
