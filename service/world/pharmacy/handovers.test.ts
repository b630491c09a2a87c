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

test("a box stays a box in the stock when its contents are corrected before it goes out, or comes back", async () => {
  const service = createService({ log: () => undefined });
  const { world } = service;
  const [charges, people, stock] = [world.store(Charges), world.store(People), world.store(Stock)];
  const clinic = people.clinic(exampleClinics.riverside.clinicId)!;
  const cashier = people.employee(examplePeople.cashier.id)!;
  const id = goodsId("cefixime");
  const sell = () => {
    const sale = charges.blank(clinic, ChargeInvoiceType.retail);
    const chargeFormItems = [{ productId: id, unit: "盒", unitCount: 1 }];
    const chargeForms = [{ sourceFormType: ChargeSourceFormType.westernPrescription, chargeFormItems }];
    charges.commit(sale, charges.revised(sale, { chargeForms }));
    const combinedPayItems = [{ payMode: PayMethod.payCash, amount: needPay(sale) }];
    world.store(Payments).pay(sale, { combinedPayItems, dataSignature: sale.signature }, cashier);
    const [dispensing] = world.store(Dispensings).of(sale);
    return {
      dispensing: dispensing!,
      forms: [{ dispensingFormItems: [{ id: dispensing!.items[0]!.id, unitCount: 1 }] }],
    };
  };
  const handovers = world.store(Handovers);
  const [given, waiting] = [sell(), sell()];
  handovers.handOver(given.dispensing, { dispensingForms: given.forms }, cashier);

  const keeper = signIn(service, "stockKeeper");
  const inBoxes = async (pieces: number) => pieces / (await keeper.get(`goods/${id}`)).pieceNum;
  const room = { clinicId: clinic.clinicId };
  const boxes = () => inBoxes(stock.levelOf(stock.batchesOf(id, room)).total);
  const usedBoxes = () => inBoxes(stock.dailyUse(id, room));
  const [before, used] = [await boxes(), await usedBoxes()];
  await keeper.put(`goods/${id}`, { ...(await keeper.get(`goods/${id}`)), pieceNum: 3, force: true });
  expect([await boxes(), await usedBoxes()]).toEqual([before, expect.closeTo(used)]);
  handovers.handOver(waiting.dispensing, { dispensingForms: waiting.forms }, cashier);
  expect(await boxes()).toBe(before - 1);
  handovers.takeBack(given.dispensing, given.forms, cashier);
  expect(await boxes()).toBe(before);
});
