/*
 * Takes one Chinese prescription from the example data through the pharmacy's steps and checks
 * after each one whether it can be refunded. Auditing alone leaves the refund open, compounding
 * closes it, and undoing the compounding opens it again.
 */
import { expect, test } from "vitest";
import { ChargeSourceFormType, RefundRestrictionStatus } from "../../../src/charge/data/charge-codes";
import { createService } from "../../app";
import { exampleClinics, examplePeople } from "../people/example-people";
import { People } from "../people/people";
import { formSteps, formsOf } from "../pharmacy/dispensing-steps";
import { Dispensings } from "../pharmacy/dispensings";
import { Preparations } from "../pharmacy/preparations";
import { Charges } from "./charges";
import { refundRestrictionOf, requireRefundable } from "./refund-checks";

test("herbs that are put together aren't refunded until the pharmacy has taken that back", () => {
  const { world } = createService({ log: () => undefined });
  const manager = world.store(People).employee(examplePeople.manager.id)!;
  // The example data needs a sheet at this clinic with a Chinese prescription form whose audited
  // status is 1; without one, the destructuring throws before anything is checked.
  const { dispensing, form } = world
    .store(Charges)
    .list(exampleClinics.lakeside.clinicId, {})
    .flatMap((sheet) => world.store(Dispensings).of(sheet))
    .flatMap((one) => formsOf(one).map((herbs) => ({ dispensing: one, form: herbs })))
    .find(
      (one) =>
        one.form.sourceFormType === ChargeSourceFormType.chinesePrescription &&
        formSteps(one.dispensing, one.form).auditedStatus === 1,
    )!;
  const preparations = world.store(Preparations);
  // A function, because toThrow has to call it itself and each call must see the pharmacy's
  // current state.
  const refund = () => requireRefundable(world, dispensing.sheet, [form]);

  preparations.finish(dispensing, "audited", [form.id], [], manager);
  expect(refund).not.toThrow();
  preparations.finish(dispensing, "compounded", [form.id], [], manager);
  expect(refundRestrictionOf(world, dispensing.sheet, form)).toBe(RefundRestrictionStatus.deployment);
  expect(refund).toThrow("处方已调配，若需退费请先至药房撤销调配");
  preparations.undo(dispensing, "compounded", manager);
  expect(refund).not.toThrow();
});
