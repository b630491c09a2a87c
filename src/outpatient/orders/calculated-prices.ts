import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { PrescriptionChineseForm } from "../data/prescription/prescription-forms";
import { isBilled } from "../utils/expected-prices";
import { formsOf, linesOfForm } from "../utils/sheet-forms";

const formPrices = [
  ...(["totalPrice", "medicinePriceInfo", "processPrice", "ingredientPrice", "sheetFlatPrice"] as const),
  "canAdjustmentMinFee",
] as const;
const linePrices = [
  ...(["unitPrice", "sourceUnitPrice", "currentUnitPrice", "totalPrice", "fractionPrice"] as const),
  ...(["formFlatPrice", "sheetFlatPrice"] as const),
  // granules that were prescribed by the weight of the herbs
  "unitCount",
] as const;

/** Copies the calculated prices to the sheet. Lines added in the meantime get theirs with the next calculation. */
export function takePrices(sheet: OutpatientInvoiceDetail, calculated: OutpatientInvoiceDetail): void {
  take(sheet, calculated, ["registrationFee"]);
  // what was agreed before the first payment still holds for that
  if (sheet.expectedTotalPrice != null || !isBilled(sheet)) take(sheet, calculated, ["adjustmentFee"]);
  const forms = byKey(formsOf(calculated));
  for (const form of formsOf(sheet)) {
    const pricedForm = forms.get(form.keyId);
    if (!pricedForm) continue;
    take(form, pricedForm, formPrices);
    // an outside pharmacy's fee is part of its offer; the clinic's own fee disappears when it doesn't process the herbs
    if (form instanceof PrescriptionChineseForm && !form.pharmacyType)
      form.processPrice = (pricedForm as PrescriptionChineseForm).processPrice;
    const lines = byKey(linesOfForm(pricedForm));
    for (const line of linesOfForm(form)) take(line, lines.get(line.keyId), linePrices);
  }
}

const wishes = ["expectedTotalPrice", "expectedUnitPrice", "expectedTotalPriceRatio"] as const;

/**
 * Replaces requested prices by those that the service has accepted. Don't call it if others were requested meanwhile.
 */
export function takeGrants(sheet: OutpatientInvoiceDetail, calculated: OutpatientInvoiceDetail): void {
  const partsOf = (one: OutpatientInvoiceDetail) => formsOf(one).flatMap((form) => [form, ...linesOfForm(form)]);
  const granted = byKey(partsOf(calculated));
  for (const part of [sheet, ...partsOf(sheet)] as Wishes[]) {
    const source: Wishes | undefined = part === sheet ? calculated : granted.get(part.keyId);
    take(
      part,
      source,
      wishes.filter((wish) => part[wish] != null),
    );
  }
}

type Wishes = { keyId?: string } & Partial<Record<(typeof wishes)[number], number>>;

const byKey = <T extends { keyId?: string }>(parts: readonly T[]) => new Map(parts.map((part) => [part.keyId, part]));

function take(target: object, source: object | undefined, members: readonly string[]): void {
  for (const member of members) {
    const value = (source as any)?.[member];
    if (value != null) (target as any)[member] = value;
  }
}
