import { distinctUntilChanged, EMPTY, map, type Observable, switchMap } from "rxjs";
import { skinTestsOf } from "@/charge/data/skin-tests";
import { takeSkinTests, testedLines } from "../../orders/skin-tests";
import type { State } from "./invoice-state";
import type { OpenVisit } from "./open-visit";

/** Shows the doctor how the skin tests of a finished visit have ended, as soon as a nurse has noted it. */
export class SkinTestResults {
  constructor(visit: OpenVisit, states: Observable<State>) {
    states
      .pipe(
        map(({ detailData }) => (detailData?.isVisited && testedLines(detailData).length > 0 ? detailData : undefined)),
        distinctUntilChanged(),
        switchMap((sheet) => (sheet?.patientOrderId ? skinTestsOf(sheet.patientOrderId) : EMPTY)),
      )
      .subscribe((results) => {
        takeSkinTests(visit.sheet, results);
        visit.update();
      })
      .addToDisposableBag(visit);
  }
}
