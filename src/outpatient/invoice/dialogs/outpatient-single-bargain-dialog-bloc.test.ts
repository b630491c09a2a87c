/*
 * Checks the bargaining bloc with example patients, and the rules for who may bargain and who sees
 * which prices. The first tests open a bloc on a patient's sheet, wait until its calculation has
 * ended and compare the prices. The later ones need no bloc: they fill a form or a State by hand
 * and read the results. The open bloc is kept in a shared variable so that it can be disposed
 * after the test.
 */
import { examplePeople } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { errorSummary } from "@/base-business/error-text";
import { BargainingBusinessKey, MatchType } from "@/charge/data/charge-codes";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PharmacyType } from "@/data/goods/goods-types";
import { subtract } from "@/data/goods/quantities";
import type { ChargeConfig } from "@/data/settings/charge-config";
import { OutpatientDataPermissionGoodsPriceType } from "@/data/settings/setting-codes";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { PrescriptionChineseForm } from "../../data/prescription/prescription-forms";
import { priceOfSheet } from "../../utils/sheet-forms";
import { OutpatientSingleBargainDialogBloc, State } from "./outpatient-single-bargain-dialog-bloc";
import { regularPriceOfForm, regularPriceOfSheet } from "./regular-prices";

failOnLeaks();

let bloc: OutpatientSingleBargainDialogBloc | undefined;
beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(async () => {
  bloc?.dispose();
  vi.restoreAllMocks();
  await signOut();
});

const sheetOf = async (name: string) => {
  const { result = [] } = (await OutpatientAgent.getOutpatientList())!;
  return OutpatientAgent.getOutpatientInvoiceDetail(result.find(({ patient }) => patient?.name === name)!.id!);
};
const calculated = () => vi.waitFor(() => expect(bloc!.currentState.calculating).toBe(false));
const open = async (name: string) => {
  bloc = new OutpatientSingleBargainDialogBloc(await sheetOf(name));
  // calculating starts as false, so a check made straight after construction could pass before the
  // first calculation has begun. This pause lets the init event start it.
  await Promise.resolve();
  await calculated();
  return bloc.currentState.detailData;
};

test("one bargain is in force at a time, and the service works out what follows", async () => {
  const sheet = await open("孙国强");
  const form = sheet.prescriptionWesternForms![0]!;
  const line = form.prescriptionFormItems![0]!;
  const regular = regularPriceOfForm(form);
  // Returns the prices of line, form and sheet in that order, first as shown and then as expected.
  // All three are the bloc's own objects, changed in place, so they needn't be fetched again.
  const bargain = async (...wish: Parameters<OutpatientSingleBargainDialogBloc["requestBargain"]>) => {
    await bloc!.requestBargain(...wish);
    await calculated();
    const shown = [line.totalPrice, form.totalPrice, priceOfSheet(sheet)];
    return { shown, expected: [line.expectedTotalPrice, form.expectedTotalPrice, sheet.expectedTotalPrice] };
  };
  // What the form costs apart from this line; it stays the same when the line becomes 50.
  const others = subtract(regular, line.totalPrice);
  // The line cost 52.8, so 50 lowers the sheet by 2.8.
  expect(await bargain({ line, part: "totalPrice" }, 50)).toEqual({
    shown: [50, 50 + others, subtract(regularPriceOfSheet(sheet), 2.8)],
    expected: [50, undefined, undefined],
  });
  expect(line.unitAdjustmentFeeLastModifiedBy).toBe(examplePeople.doctor.id);
  // The line's wish is lifted and its price is back at 52.8, while the form now costs 100. The
  // sheet's 123 leaves 23 for everything else.
  expect(await bargain({ form }, 100)).toMatchObject({
    shown: [52.8, 100, 123],
    expected: [undefined, 100, undefined],
  });
  // Now the form's wish is lifted as well, so it shows its regular price again within a sheet of
  // 120.
  expect(await bargain("sheet", 120)).toMatchObject({
    shown: [52.8, regular, 120],
    expected: [undefined, undefined, 120],
  });

  const calculate = vi.spyOn(OutpatientAgent, "chargeCalculate").mockRejectedValueOnce("offline");
  // 120 is already the sheet's expected price, so the request ends before any calculation and the
  // prepared rejection stays waiting for the next call.
  await bloc!.requestBargain("sheet", 120);
  expect(calculate).not.toHaveBeenCalled();
  expect((await bargain("registrationFee", 10)).expected).toEqual([undefined, undefined, undefined]);
  expect(errorSummary(bloc!.currentState.calculateFailed)).toBe("offline");
  // A repeated registration fee isn't treated as a repetition, so the same 10 starts a new
  // calculation, which succeeds and clears the failure.
  await bargain("registrationFee", 10);
  expect([priceOfSheet(sheet), bloc!.currentState.calculateFailed]).toEqual([10 + regular + 8, undefined]);

  // the service grants less than was requested
  calculate.mockImplementationOnce(async (sent) => Object.assign(JsonMapper.copy(sent), { expectedTotalPrice: 115 }));
  expect(await bargain("sheet", 110)).toMatchObject({ shown: [52.8, regular, 115] });
});

test.each(["孙国强", "王小满", "何美玲"])("the regular price is known without asking: %s", async (name) => {
  const sheet = await open(name);
  // With an adjustment of -3, for example, a price of 120 stands for a regular 123.
  expect(regularPriceOfSheet(sheet)).toBe(subtract(priceOfSheet(sheet), sheet.adjustmentFee));
});

test("an outside pharmacy's regular price has its parcel, also while a price for the whole prescription is agreed", () => {
  // Medicine is 10 × 2.17 × 7 = 151.9; with 21 for processing that is 172.9, so the total of 184.9
  // holds another 12 that has no field here.
  const form = JsonMapper.deserialize(PrescriptionChineseForm, {
    ...{ pharmacyType: PharmacyType.air, doseCount: 7, processPrice: 21, totalPrice: 184.9 },
    medicinePriceInfo: { totalPrice: 151.9 },
    prescriptionFormItems: [{ unitCount: 10, sourceUnitPrice: 2.17, totalPrice: 151.9 }],
  });
  // 150 - 117 = 33 is the part beyond the medicine, the same as 184.9 - 151.9. The regular
  // medicine of 151.9 plus 33 gives 184.9 again.
  const bargain = { expectedTotalPrice: 150, totalPrice: 150, medicinePriceInfo: { totalPrice: 117 } };
  // The array is evaluated from left to right: the first price is taken before Object.assign
  // changes the same form.
  const prices = [regularPriceOfForm(form), regularPriceOfForm(Object.assign(form, bargain))];
  expect(prices).toEqual([184.9, 184.9]);
});

const rule = (typeRefId: string) => ({
  businessKey: BargainingBusinessKey.outpatientAdjustEmployeeMatch,
  productTypeMatches: [{ type: MatchType.EMPLOYEE, typeRefId }],
});
const on = { doctorSingleBargainSwitch: 1, doctorBargainSwitch: 1, doctorRegisteredBargainSwitch: 1 };
// The booleans stand for lines, prescriptions and registration in that order. The bargainer is
// "a", so with doctorAssignEmployeeBargain set, a rule for "b" refuses all three and a rule for
// "a" grants them; the case without rules is tried with a manager.
test.each<[string, ChargeConfig | undefined, object, boolean[]]>([
  ["nothing is known yet", undefined, {}, [false, true, true]],
  ["all is on", on, {}, [true, true, true]],
  [
    "all is off",
    { doctorBargainSwitch: 0, doctorRegisteredBargainSwitch: 0 },
    { isManager: true },
    [false, false, false],
  ],
  [
    "others are named",
    { ...on, doctorAssignEmployeeBargain: 1 },
    { bargainingRules: [rule("b")] },
    [false, false, false],
  ],
  [
    "the doctor is named",
    { ...on, doctorAssignEmployeeBargain: 1 },
    { bargainingRules: [rule("a")] },
    [true, true, true],
  ],
  ["nobody is named", { ...on, doctorAssignEmployeeBargain: 1 }, { isManager: true }, [true, true, true]],
])("who may bargain over lines, prescriptions and the registration: %s", (_case, chargeConfig, who, allowed) => {
  const state = new State(new OutpatientInvoiceDetail());
  state.bargainer = { employeeId: "a", ...(chargeConfig && { chargeConfig }), ...who } as State["bargainer"];
  const { hasSingleBargainPermission, doctorShouldBargain, hasRegistrationFeeBargainPermission } = state;
  expect([hasSingleBargainPermission, doctorShouldBargain, hasRegistrationFeeBargainPermission]).toEqual(allowed);
});

// A missing permission behaves like allowedTotalPrice: sums are shown, the prices of lines aren't.
test.each([
  [undefined, false, true],
  [OutpatientDataPermissionGoodsPriceType.allowedTotalPrice, false, true],
  [OutpatientDataPermissionGoodsPriceType.allowedAll, true, true],
  [OutpatientDataPermissionGoodsPriceType.notAllowed, false, false],
])("which prices show with the permission %s", (goodsPrice, ofLines, ofForms) => {
  const employeesMeConfig = { employeeDataPermission: { outpatient: { goodsPrice } } };
  const state = Object.assign(new State(new OutpatientInvoiceDetail()), { employeesMeConfig });
  expect([state.doctorShouldSingleGoodsBargain, state.doctorShouldViewPrescriptionFromTotal]).toEqual([
    ofLines,
    ofForms,
  ]);
});
