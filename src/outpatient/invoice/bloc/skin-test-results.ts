import { distinctUntilChanged, EMPTY, map, type Observable, switchMap } from "rxjs";
import type { SkinTest } from "@/charge/data/charge-form-item";
import { skinTestsOf } from "@/charge/data/skin-tests";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { PrescriptionFormItem } from "../../data/prescription/prescription-forms";
import { formsOf, linesOfForm } from "../../utils/sheet-forms";
import type { State } from "./invoice-state";
import type { OpenVisit } from "./open-visit";

/** Shows the doctor how the skin tests of a finished visit have ended, as soon as a nurse has noted it. */
export class SkinTestResults {
  constructor(
    private readonly visit: OpenVisit,
    states: Observable<State>,
  ) {
    states
      .pipe(
        map(({ detailData }) => (detailData?.isVisited && testedLines(detailData).length > 0 ? detailData : undefined)),
        distinctUntilChanged(),
        switchMap((sheet) => (sheet?.patientOrderId ? skinTestsOf(sheet.patientOrderId) : EMPTY)),
      )
      .subscribe((results) => this.take(results))
      .addToDisposableBag(visit);
  }

  private take(results: ReadonlyMap<string, SkinTest>): void {
    for (const line of testedLines(this.visit.sheet)) line.astResult = results.get(line.goodsInfo?.id ?? "");
    this.visit.update();
  }
}

const testedLines = (sheet: OutpatientInvoiceDetail): PrescriptionFormItem[] =>
  formsOf(sheet)
    .flatMap(linesOfForm)
    .filter(({ ast }) => !!ast);
