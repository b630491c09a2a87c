/*
 * Checks that handing out and taking back move the right number of pieces when the goods change
 * after the sale, and that an open balance blocks the handover. Each test sells through one shared
 * service, so stock and changes to the goods carry over from one test to the next.
 */
import { expect, test } from "vitest";
import { ChargeInvoiceType, ChargeSourceFormType, PayMethod } from "../../../src/charge/data/charge-codes";
import { createService } from "../../app";
import { signIn } from "../../testing";
import { Payments } from "../charge/charge-payments";
import { needPay } from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { goodsId } from "../goods/example-goods";
import { exampleClinics, examplePeople } from "../people/example-people";
import { People } from "../people/people";
import { Stock } from "../stock/stock";
import { Dispensings } from "./dispensings";
import { Handovers } from "./handovers";

const service = createService({ log: () => undefined });
const { world } = service;
const people = world.store(People);
const clinic = people.clinic(exampleClinics.riverside.clinicId)!;
const cashier = people.employee(examplePeople.cashier.id)!;
const handovers = world.store(Handovers);
const id = goodsId("cefixime");

/** Sells a box or a piece, for this part of the price. */
function sell(part = 1, unit = "盒") {
  const charges = world.store(Charges);
  const sale = charges.blank(clinic, ChargeInvoiceType.retail);
  const chargeFormItems = [{ productId: id, unit, unitCount: 1 }];
  const chargeForms = [{ sourceFormType: ChargeSourceFormType.westernPrescription, chargeFormItems }];
  charges.commit(sale, charges.revised(sale, { chargeForms }));
  // The defaults are worked out at each call, so a later pay() settles what is still open then,
  // with the signature the sale has by that time.
  const pay = (amount = needPay(sale), payMode = PayMethod.payCash) =>
    world
      .store(Payments)
      .pay(sale, { combinedPayItems: [{ payMode, amount }], dataSignature: sale.signature }, cashier);
  pay(needPay(sale) * part);
  const dispensing = world.store(Dispensings).of(sale)[0]!;
  return { pay, dispensing, forms: [{ dispensingFormItems: [{ id: dispensing.items[0]!.id, unitCount: 1 }] }] };
}

test("a box stays a box in the stock when its contents are corrected before it goes out, or comes back", async () => {
  const stock = world.store(Stock);
  // One box goes out before the change of contents and one after it, so both orders are covered.
  const [given, waiting] = [sell(), sell()];
  handovers.handOver(given.dispensing, { dispensingForms: given.forms }, cashier);

  const keeper = signIn(service, "stockKeeper");
  // Stock is counted in pieces. Reading pieceNum anew each time divides by the current box size,
  // so the results stay comparable after the change.
  const inBoxes = async (pieces: number) => pieces / (await keeper.get(`goods/${id}`)).pieceNum;
  const room = { clinicId: clinic.clinicId };
  const boxes = () => inBoxes(stock.levelOf(stock.batchesOf(id, room)).total);
  const usedBoxes = () => inBoxes(stock.dailyUse(id, room));
  // Measured after the first box has left, so bringing it back later gives one box more than the
  // level at that point.
  const [before, used] = [await boxes(), await usedBoxes()];
  await keeper.put(`goods/${id}`, { ...(await keeper.get(`goods/${id}`)), pieceNum: 3, force: true });
  // The daily use is a quotient that may differ in the last decimals, hence closeTo.
  expect([await boxes(), await usedBoxes()]).toEqual([before, expect.closeTo(used)]);
  handovers.handOver(waiting.dispensing, { dispensingForms: waiting.forms }, cashier);
  expect(await boxes()).toBe(before - 1);
  handovers.takeBack(given.dispensing, given.forms, cashier);
  // before - 1 + 1: the box sold with the old contents comes back as one whole box of the new
  // size.
  expect(await boxes()).toBe(before);
});

test("a piece that was sold stays one when the goods' pieces get another name", async () => {
  const { dispensing, forms } = sell(1, "片");
  const keeper = signIn(service, "stockKeeper");
  await keeper.put(`goods/${id}`, { ...(await keeper.get(`goods/${id}`)), pieceUnit: "粒", force: true });
  // Renaming the piece leaves pieceNum alone, so plain piece totals can be compared.
  const pieces = () =>
    world.store(Stock).levelOf(world.store(Stock).batchesOf(id, { clinicId: clinic.clinicId })).total;
  const before = pieces();
  // The item still carries the old unit name, which matches neither unit of the goods now. Taken
  // for a box, it would cost 3 pieces instead of 1, as the first test left pieceNum at 3.
  handovers.handOver(dispensing, { dispensingForms: forms }, cashier);
  expect(pieces()).toBe(before - 1);
});

test("who has paid a part of the price gets his medicine with the rest of it", () => {
  const { pay, dispensing, forms } = sell(0.5);
  const handOut = () => handovers.handOver(dispensing, { dispensingForms: forms }, cashier);
  // Half of 28.50 is paid, so 14.25 is open. The refusal comes before any change, so the same
  // request works after the rest is paid.
  expect(handOut).toThrow("还有14.25元未收");
  pay();
  handOut();
});
