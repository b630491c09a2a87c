/*
 * Follows a visit's skin tests as a doctor while a nurse notes a result at the development
 * service. The line that needs a test is prepared directly in the service's data, then the
 * subscription starts, and only then is the result sent. This order shows that the result arrives
 * by itself, without another request from the test.
 */
import { signIn } from "@service/testing";
import { linesOf } from "@service/world/charge/charge-sheets";
import { Charges } from "@service/world/charge/charges";
import { exampleClinics } from "@service/world/people/example-people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ChargeSourceFormType, ExecuteInfusionSkinTestStatus } from "./charge-codes";
import { skinTestsOf } from "./skin-tests";

failOnLeaks();
beforeEach(resetHost);
afterEach(() => signOut());

test("a doctor learns what a nurse notes", async () => {
  const service = await developmentService();
  await signInAs("doctor");
  const isInfusion = ({ sourceFormType }: { sourceFormType: ChargeSourceFormType }) =>
    sourceFormType === ChargeSourceFormType.infusionPrescription;
  const bill = service.world
    .store(Charges)
    .list(exampleClinics.riverside.clinicId, {})
    .find(({ forms }) => forms.some(isInfusion))!;
  // The other forms are left out first, so that the first line is one of an infusion.
  const line = linesOf({ forms: bill.forms.filter(isInfusion) })[0]!;
  line.ast = ExecuteInfusionSkinTestStatus.needSkin;

  const told = vi.fn();
  const following = skinTestsOf(bill.order!.id).subscribe(told);
  // Waiting for the empty first answer matters: if the nurse's note came earlier, the first read
  // could already contain it and prove nothing about later news.
  await vi.waitFor(() => expect(told).toHaveBeenCalledWith(new Map()));
  const test = { result: "阳性", description: "执行人：赵雨桐" };
  await signIn(service, "nurse").put(`nurse/ast/${line.id}`, test);
  // The note is sent for the line's id, but the results are keyed by the id of its goods.
  await vi.waitFor(() => expect(told).toHaveBeenLastCalledWith(new Map([[line.productId, test]])));
  following.unsubscribe();
});
