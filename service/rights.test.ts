/*
 * Checks who may make which calls. The table test lets each of five people call a path with a
 * made-up record and compares those who weren't refused with the expected list. The second test
 * takes a real visit and tries to lock it from another clinic and from its own.
 */
import { expect, test } from "vitest";
import { createService } from "./app";
import { Refusal, signIn } from "./testing";
import { Charges } from "./world/charge/charges";
import { exampleClinics, type PersonKey } from "./world/people/example-people";

/**
 * The expected lists in the table must keep this order, because the result is filtered from this
 * array and `toEqual` compares positions.
 */
const people = ["doctor", "cashier", "pharmacist", "nurse", "stockKeeper"] as const;

/** Calls about records that don't exist. They are answered 403 only if the employee has no right to make them. */
test.each<[string, PersonKey[]]>([
  ["GET crm/patients/1", ["doctor", "cashier", "pharmacist", "nurse"]],
  ["PUT patients/1", ["doctor", "cashier", "pharmacist", "nurse"]],
  ["GET outpatients/1", ["doctor", "cashier", "pharmacist", "nurse"]],
  ["PUT outpatients/1", ["doctor"]],
  ["PUT outpatients/medical-record/1", ["doctor"]],
  ["GET charge/1", ["doctor", "cashier", "pharmacist", "nurse"]],
  ["PUT charge/patientorders/1/lock", ["doctor", "cashier", "pharmacist", "nurse"]],
  ["GET pharmacy/dispensings/1", ["doctor", "cashier", "pharmacist", "nurse"]],
  ["PUT pharmacy/dispensings/1/dispense", ["pharmacist"]],
  ["PUT registrations/manage/1", ["doctor", "cashier", "pharmacist", "nurse"]],
  ["GET goods/stocks/in/orders/1", ["stockKeeper"]],
  ["PUT goods/stocks/in/orders/1/revoke", ["stockKeeper"]],
  ["PUT property?scope=clinic&key=chargeConfig.refundCheckSwitch", []],
  ["PUT property?scope=cli_emp&key=field", [...people]],
])("%s is for %s", async (call, allowed) => {
  const service = createService({ log: () => {} });
  const [method, path] = call.split(" ") as ["GET" | "PUT", string];
  const mayCall = async (person: PersonKey) => {
    const asker = signIn(service, person);
    // Turns a rejected call into a value, so that one person's error doesn't end the whole
    // `Promise.all`.
    const answer = await (method === "GET" ? asker.get(path) : asker.put(path, {})).catch((error) => error);
    // Only a 403 counts as a refusal. An employee who gets 404 for the absent record has passed
    // the check of rights.
    return !(answer instanceof Refusal && answer.status === 403);
  };
  const answers = await Promise.all(people.map(mayCall));
  expect(people.filter((_, index) => answers[index])).toEqual(allowed);
});

test("only the clinic that a visit belongs to locks it", async () => {
  const service = createService({ log: () => {} });
  const { order } = service.world
    .store(Charges)
    .list(exampleClinics.riverside.clinicId, {})
    .find((sheet) => sheet.order)!;
  // Two routes lead to a lock, and both must refuse strangers. The calls start as soon as the
  // array is built, not when they are awaited.
  const lock = (clinic: "riverside" | "lakeside") => [
    signIn(service, "manager", clinic).put(`charge/patientorders/${order!.id}/lock`),
    signIn(service, "manager", clinic).post(`patientorders/${order!.id}/lock?businessKey=charge.sheet`),
  ];
  for (const call of lock("lakeside")) await expect(call).rejects.toMatchObject({ status: 403 });
  await Promise.all(lock("riverside"));
});
