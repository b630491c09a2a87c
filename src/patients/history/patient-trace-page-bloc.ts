/*
 * Holds a patient's history, which a `PagedList` loads in pages of 30. The list gets two
 * callbacks: `query` fetches the rows and notes the total in the state, and `update` reports a
 * change.
 */
import { type ListPage, PagedList } from "@/bloc/paged-list";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import type { Patient } from "@/data/patient/patient";
import { CrmAgent } from "../data/crm-agent";
import type { PatientTrace } from "../data/patient-traces";

export class State {
  traceCount = 0;

  constructor(
    readonly patient: Patient,
    readonly traces: PagedList<PatientTrace>,
  ) {}

  /**
   * `Object.assign` carries over `traceCount`, which the constructor would leave at 0. The copy
   * shares the same list.
   */
  clone(): State {
    return Object.assign(new State(this.patient, this.traces), this);
  }
}

/** The history of one patient. */
export class PatientTracePageBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;

  constructor(patient: Patient) {
    super();
    const traces = new PagedList<PatientTrace>(
      (offset, limit) => this.query(offset, limit),
      () => this.update(),
      30,
    );
    // Has to come before `reload`, since `query` takes the patient from `innerState`.
    this.innerState = new State(patient, traces);
    traces.follow().addToDisposableBag(this);
    void traces.reload();
  }

  private async query(offset: number, limit: number): Promise<ListPage<PatientTrace>> {
    const { patient } = this.innerState;
    const { result = [], totalCount } = (await CrmAgent.getPatientsTrace(patient.id!, offset, limit)) ?? {};
    this.innerState.traceCount = totalCount ?? 0;
    return { rows: result, totalCount };
  }
}
