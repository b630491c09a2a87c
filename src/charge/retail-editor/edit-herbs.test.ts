/*
 * Checks how herbs travel from a sale's form into the doctors' editor and back. The editor page is
 * a mock whose implementations play the user: they close it, change the group they were given, or
 * hand over a draft while it is open. The conversion and merging in between are the real code. The
 * herbs are searched by name, after the host was reset and a cashier signed in.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { PharmacyType } from "@/data/goods/goods-types";
import { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { MedicineUsageInput } from "@/outpatient/data/medicine/medicine-usage-params";
import type { MedicineAddPageProps } from "@/outpatient/prescription-editor/page/medicine-add-page";
import { ChargeSourceFormType } from "../data/charge-codes";
import { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import { ChargeUsageInfo } from "../data/usage-info";
import type { OpenBill } from "../sheet/bloc/open-bill";
import { createChargeFormItem } from "../utils/item-conversion";
import { editHerbs } from "./edit-herbs";

/**
 * Vitest moves vi.mock above the imports, so the object its factory uses has to come from
 * vi.hoisted; an ordinary constant might not be initialised yet.
 */
const editor = vi.hoisted(() => ({ show: vi.fn() }));
// This also covers the dynamic import with which editHerbs loads the page.
vi.mock("@/outpatient/prescription-editor/page/medicine-add-page", () => ({ MedicineAddPage: editor }));

beforeEach(async () => {
  resetHost();
  await signInAs("cashier");
});
afterEach(() => signOut());

const herb = async (name: string) => (await GoodsAgent.searchChineseMedicine(name))[0]!;

test("the herbs of a sale come back from their editor, perhaps for another pharmacy", async () => {
  const line = createChargeFormItem(await herb("黄芪"), { unit: "g", count: 10, dosageCount: 3 });
  // The agreed price of 3 belongs to three doses and has to disappear when the count changes. The
  // id shows later that this very line was kept.
  Object.assign(line, { id: "line", expectedTotalPrice: 3 });
  const form = Object.assign(new ChargeForm(), {
    sourceFormType: ChargeSourceFormType.chinesePrescription,
    specification: "中药饮片",
    chargeFormItems: [line],
    usageInfo: Object.assign(new ChargeUsageInfo(), { usage: "煎服", freq: "1日2次" }),
  });

  // An undefined answer means that the editor was closed without saving, so the form has to keep
  // its line.
  editor.show.mockResolvedValueOnce(undefined);
  expect(await editHerbs(form)).toBe(false);
  expect(form.chargeFormItems).toEqual([line]);

  const angelica = await herb("当归");
  // The expectations inside check what the editor receives. The changes are then made to that same
  // group, which goes back as the answer.
  editor.show.mockImplementationOnce(async ({ medicineUsageParams }: MedicineAddPageProps) => {
    const [group] = medicineUsageParams.medicines!;
    const { selectedMedicines, inputUsages, chinesePrescriptionUsage: usage } = group!;
    expect(usage).toMatchObject({ count: 3, usage: { name: "煎服" }, freq: { name: "1日2次" } });
    expect(inputUsages.get(selectedMedicines[0]!)).toMatchObject({ unit: "g", unitCount: 10 });
    selectedMedicines.push(Object.assign(angelica, { keyId: "new" }));
    inputUsages.set(angelica, Object.assign(new MedicineUsage(), { unit: "g", unitCount: 6 }));
    Object.assign(usage!, { count: 5, pharmacyType: PharmacyType.air, vendorId: "vendor" });
    return Object.assign(new MedicineUsageInput(), { medicines: [group] });
  });
  expect(await editHerbs(form)).toBe(true);
  expect(form).toMatchObject({ isAirPharmacy: true, vendorId: "vendor", doseCount: 5, usageInfo: { usage: "煎服" } });
  // The first herb is recognised by its key and goods, so its line keeps the id. The second has a
  // key that the form doesn't know and becomes a new line.
  expect(form.chargeFormItems).toMatchObject([
    // the bargained price for three doses doesn't apply to five
    { id: "line", unitCount: 10, doseCount: 5, expectedTotalPrice: undefined },
    { displayName: "当归", unitCount: 6, doseCount: 5, localAdd: true },
  ]);
});

test("a sale's draft has the herbs that are still in their editor", async () => {
  const [astragalus, angelica] = [await herb("黄芪"), await herb("当归")];
  const line = createChargeFormItem(astragalus, { unit: "g", count: 10, dosageCount: 3 });
  const { chinesePrescription } = ChargeSourceFormType;
  const formula = () =>
    Object.assign(new ChargeForm(), { keyId: "formula", sourceFormType: chinesePrescription, chargeFormItems: [line] });
  // The second draft has its own form object with the same key, so the formula can only be found
  // there by key, not by identity.
  const edited = formula();
  // One draft lacks the formula and the other has it, so putFormula has to append in the first and
  // replace in the second.
  const drafts = [[], [formula()]].map((chargeForms) => Object.assign(new ChargeInvoiceDetailData(), { chargeForms }));
  // The answer is handed over only through `whileWriting`. The function itself returns nothing, as
  // if the editor had been closed without saving.
  editor.show.mockImplementationOnce(async ({ medicineUsageParams, whileWriting }: MedicineAddPageProps) => {
    const [group] = medicineUsageParams.medicines!;
    group!.selectedMedicines.push(Object.assign(angelica, { keyId: "new" }));
    group!.inputUsages.set(angelica, Object.assign(new MedicineUsage(), { unit: "g", unitCount: 6 }));
    const answer = Object.assign(new MedicineUsageInput(), { medicines: [group] });
    await whileWriting!(
      async () => undefined,
      () => answer,
    );
  });
  // Plays the sale by writing every draft at once, without opening anything. The second argument
  // can be undefined because the editor's callback above ignores it.
  const whileWriting: OpenBill["whileWriting"] = async (_open, put) => {
    for (const draft of drafts) put(draft, undefined as never);
    return undefined;
  };
  expect(await editHerbs(edited, { sale: { whileWriting } })).toBe(false);
  // The drafts have two herbs, but the form still has one, because the merge worked on copies.
  expect(edited.chargeFormItems).toEqual([line]);
  for (const { chargeForms } of drafts)
    expect(chargeForms).toMatchObject([{ keyId: "formula", chargeFormItems: [{}, { displayName: "当归" }] }]);
});
