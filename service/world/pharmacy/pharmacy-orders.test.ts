/*
 * Follows sales from the patient's payment to what the pharmacy side gets: orders paid from the
 * clinic's wallet for outside pharmacies, and dispensing sheets for the clinic's own. Payments and
 * refunds decide which orders exist, and the clinic pays them in a separate step. Each test
 * creates its own service, so wallets and orders start afresh.
 */
import { expect, test } from "vitest";
import { ChargeInvoiceType, ChargeSourceFormType, PayMethod } from "../../../src/charge/data/charge-codes";
import { PharmacyType } from "../../../src/data/goods/goods-types";
import { UsageScopeId } from "../../../src/data/medicine/air-pharmacy-codes";
import { createService } from "../../app";
import { total } from "../../money";
import { Payments } from "../charge/charge-payments";
import { type ChargeLine, linesOf, needPay } from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { isFee } from "../charge/outside-pharmacies";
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
  // The second form is left out as a whole, so it must not lead to an order. Revising once more
  // works out the sale with the flags set.
  for (const line of next.forms[1]!.chargeFormItems) line.isLeftOut = true;
  charges.commit(sale, charges.revised(next, {}));
  // Reads the signature at the time of the call, because the sale changes between payments and
  // refunds.
  const items = (amount: number) => ({
    combinedPayItems: [{ payMode: PayMethod.payCash, amount }],
    dataSignature: sale.signature,
  });
  const payments = world.store(Payments);
  const order = () => {
    payments.pay(sale, items(needPay(sale)), cashier);
    const ids = orders.unpaidOf(sale).map(({ id }) => id);
    // Exactly one: the left-out form gets no order, and an order that is already paid would not be
    // listed.
    expect(ids).toHaveLength(1);
    return orders.gather(clinic, ids);
  };
  const giveBack = (isGivenBack: (line: ChargeLine) => boolean) => {
    const chargeFormItems = linesOf(sale).filter((line) => line.status === 1 && isGivenBack(line));
    // The refunded money is the sum of the chosen lines, so that amount and lines agree.
    const money = total(chargeFormItems.map(({ receivableFee }) => receivableFee));
    payments.refund(sale, { chargeForms: [{ chargeFormItems }], ...items(money) }, cashier);
  };

  const payOrder = order();
  // Only fees remain. Without herbs there is nothing to send, so the order is dropped although the
  // fees are still paid.
  giveBack((line) => !isFee(line));
  expect(orders.unpaidOf(sale)).toEqual([]);
  // The pay order gathered earlier still holds its old total, while its lines now come to 0. The
  // mismatch is noticed before the wallet is touched, so the balance stays at 500.
  expect(() => orders.pay(payOrder, charges)).toThrow("订单金额已变化");
  expect(orders.balanceOf(clinic)).toBe(500);
  giveBack(isFee);

  // what was sent and came back has to be ordered anew
  charges.commit(sale, charges.renewed(sale));
  orders.pay(order(), charges);
  // Paying the order noted its lines as dispensed, and dispensed quantities can't be refunded.
  // Setting them to 0 stands for the parcel coming back.
  charges.setDispensed(sale, new Map(linesOf(sale).map(({ id }) => [id, 0])));
  giveBack(() => true);
  charges.commit(sale, charges.renewed(sale));
  // Succeeds only if the refund made the store forget the paid order. Had it been kept for the
  // same form, it would still count as paid and no unpaid order would be found.
  order();
});

test.each([
  ["the clinic's pharmacy", { pharmacyType: PharmacyType.normal, pharmacyNo: 0 }, 1],
  ["a partner drugstore", { pharmacyType: PharmacyType.coClinic, pharmacyNo: 10 }, 0],
])("what was paid for %s makes so many dispensing sheets", (_, place, count) => {
  const { world } = createService({ log: () => undefined });
  const [charges, people] = [world.store(Charges), world.store(People)];
  const sale = charges.blank(people.clinic(exampleClinics.single.clinicId)!, ChargeInvoiceType.retail);
  // The place is set on the line as well as on its form, so both name the same pharmacy.
  const chargeFormItems = [{ productId: goodsId("astragalus", "single"), unit: "g", unitCount: 10, ...place }];
  const chargeForms = [{ sourceFormType: ChargeSourceFormType.chinesePrescription, ...place, chargeFormItems }];
  charges.commit(sale, charges.revised(sale, { chargeForms }));
  const combinedPayItems = [{ payMode: PayMethod.payCash, amount: needPay(sale) }];
  const owner = people.employee(examplePeople.owner.id)!;
  world.store(Payments).pay(sale, { combinedPayItems, dataSignature: sale.signature }, owner);
  // Both sales are paid in full, so only the pharmacy makes the difference between one sheet and
  // none.
  expect(world.store(Dispensings).of(sale)).toHaveLength(count);
});
