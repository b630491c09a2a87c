import type { SkinTest } from "@/charge/data/charge-form-item";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import type { PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { formsOf, linesOfForm } from "../utils/sheet-forms";

/** The medicines for which the doctor has asked for a skin test. */
export const testedLines = (sheet: OutpatientInvoiceDetail): PrescriptionFormItem[] =>
  formsOf(sheet)
    .flatMap(linesOfForm)
    .filter(({ ast }) => !!ast);

/** `results` are those of the visit, by the id of the goods. */
export function takeSkinTests(sheet: OutpatientInvoiceDetail, results: ReadonlyMap<string, SkinTest>): void {
  for (const line of testedLines(sheet)) line.astResult = results.get(line.goodsInfo?.id ?? "");
}
