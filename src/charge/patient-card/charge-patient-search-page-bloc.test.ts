/*
 * Follows a cashier who adds another person's card to a sheet: from the patient's own cards,
 * through searches by mobile number, to choosing the found card and dropping it again. The steps
 * build on one another in a single bloc, and `chosenCards` is what would go back to the sheet.
 */
import { examplePatients } from "@service/world/patients/example-patients";
import { signInAs, signOut } from "@testing/sign-in";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { Patient } from "@/data/patient/patient";
import { ChargeAgent } from "../data/charge-agent";
import { PatientCardPromotion } from "../data/promotion-records";
import { ChargePatientSearchPageBloc } from "./charge-patient-search-page-bloc";

beforeEach(() => signInAs("cashier"));
afterEach(async () => {
  vi.restoreAllMocks();
  await signOut();
});

const { hypertensive, worker } = examplePatients;

test("a sheet uses the patient's cards and those of others, whose whole number is known", async () => {
  // The card as the sheet already holds it. One of its items is unchecked, which the result below
  // must preserve.
  const known = JsonMapper.deserialize(PatientCardPromotion, {
    id: "card-acupuncture",
    name: "针灸调理次卡",
    checked: true,
    deductItems: [{ id: "a", checked: false }],
  });
  const patient = JsonMapper.deserialize(Patient, { id: hypertensive.id });
  const bloc = new ChargePatientSearchPageBloc({ patient, patientCardPromotions: [known] });
  // Reads the state anew on each call, as an object kept from before would not show later changes.
  const state = () => bloc.currentState;
  await expect.poll(() => state().patientCardList).toMatchObject([{ id: "card-acupuncture", checked: true }]);

  const search = vi.spyOn(ChargeAgent, "getOtherPatientCardListByMobile");
  // Neither is a whole number: the first stops after ten digits, the second has a 2 as its first
  // digit.
  for (const text of [worker.mobile.slice(0, 10), `2${worker.mobile.slice(1)}`]) {
    bloc.requestSearchPatientCardList(text);
    // Waits until the bloc has taken the text. Otherwise the check that no search was made could
    // pass too early.
    await expect.poll(() => state().mobile).toBe(text);
  }
  expect(search).not.toHaveBeenCalled();
  expect(state().isShowOtherPatientCard).toBe(false);

  bloc.requestSearchPatientCardList(worker.mobile);
  await expect.poll(() => state().otherPatientCardList).toMatchObject([{ id: "card-massage" }]);
  bloc.requestSelectOtherCard(state().otherPatientCardList[0]!);
  await expect.poll(() => state().selectedOtherCard).toHaveLength(1);
  expect(bloc.chosenCards()).toMatchObject([
    // the sheet's earlier choice is kept
    { id: "card-acupuncture", checked: true, deductItems: [{ id: "a", checked: false }] },
    { id: "card-massage", name: "推拿次卡", checked: true },
  ]);

  // Emptying the search clears the cards found but not those already selected, so the next line
  // can still reach the card.
  bloc.requestSearchPatientCardList("");
  // Selecting a selected card again unchecks it.
  bloc.requestSelectOtherCard(state().selectedOtherCard[0]!);
  // the card stays in the list, so that the cashier can save that it isn't used any more
  await expect.poll(() => state().selectedOtherCard).toMatchObject([{ id: "card-massage", checked: false }]);
  expect(bloc.chosenCards().at(-1)).toMatchObject({ id: "card-massage", checked: false });
  expect(state().otherPatientCardList).toEqual([]);
  bloc.dispose();
});
