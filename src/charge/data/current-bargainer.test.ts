/*
 * Runs `currentBargainer` against the development service with three accounts of one clinic. The
 * settings are written once, then each sign-in is followed by a fresh look at the rights, which
 * shows how the list of names and the manager's role work together.
 */
import { Properties } from "@service/world/clinic/properties";
import { signInAs } from "@testing/sign-in";
import { developmentService } from "@testing/toolkit";
import { expect, test } from "vitest";
import { userCenter } from "@/user-center/user-center";
import { canBargainSheet, isDoctorChosen } from "./bargaining";
import { BargainingBusinessKey, MatchType } from "./charge-codes";
import { currentBargainer } from "./current-bargainer";

test("if the clinic lists who may bargain, only they and the managers may", async () => {
  await signInAs("cashier", "riverside");
  // Taken while the cashier is signed in, so the rule below keeps the cashier's id after the later
  // sign-ins.
  const { employee, clinic } = userCenter;
  const settings = (await developmentService()).world.store(Properties);
  const set = (key: string, value: unknown) => settings.write("clinic", clinic!.clinicId!, key, value);
  set("chargeConfig.assignEmployeeBargain", 1);
  set("chargeConfig.doctorAssignEmployeeBargain", 1);
  // Names the cashier under the cashier's key only. That is why the sheet may be changed but
  // `isDoctorChosen` stays false, although both restrictions are on.
  set("bargainingRules", [
    {
      businessKey: BargainingBusinessKey.adjustEmployeeMatch,
      productTypeMatches: [{ type: MatchType.EMPLOYEE, typeRefId: employee!.id }],
    },
  ]);

  const rights = async () => {
    const who = await currentBargainer();
    return [canBargainSheet(who), isDoctorChosen(who)];
  };
  expect(await rights()).toEqual([true, false]);
  await signInAs("doctor", "riverside");
  expect(await rights()).toEqual([false, false]);
  // The manager is on no list and still gets both rights.
  await signInAs("manager", "riverside");
  expect(await rights()).toEqual([true, true]);
});
