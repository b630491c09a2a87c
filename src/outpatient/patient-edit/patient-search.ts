import {
  catchError,
  debounceTime,
  from,
  map,
  merge,
  type Observable,
  type OperatorFunction,
  of,
  switchMap,
  takeUntil,
  timer,
} from "rxjs";
import type { Patient } from "@/data/patient/patient";
import { PatientAgent } from "@/data/patient/patient-agent";

/** The state of a search for patients. */
export interface PatientsFound {
  loading: boolean;
  loadError: unknown;
  /** it has ended, and found nobody */
  noData: boolean;
  detailData: readonly Patient[];
}

export const nobody: PatientsFound = { loading: false, loadError: undefined, noData: false, detailData: [] };

const typingPause = 300;
/** Milliseconds before a search shows that it is loading. */
const patience = 300;

/** Searches for what is typed, once the typing pauses. Only the latest search counts. */
export function searchPatients(): OperatorFunction<string, Partial<PatientsFound>> {
  return (keywords) =>
    keywords.pipe(
      debounceTime(typingPause),
      switchMap((keyword) => (keyword.trim() ? search(keyword.trim()) : of(nobody))),
    );
}

function search(keyword: string): Observable<Partial<PatientsFound>> {
  const reply = from(PatientAgent.queryPatients(keyword)).pipe(
    map(({ rows = [] }) => ({ ...nobody, noData: rows.length === 0, detailData: rows })),
    catchError((loadError) => of({ ...nobody, loadError })),
  );
  const slow = timer(patience).pipe(
    takeUntil(reply),
    map(() => ({ loading: true })),
  );
  return merge(reply, slow);
}
