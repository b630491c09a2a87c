import { Subject } from "rxjs";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { PatientSource } from "@/data/patient/patient";
import { CrmAgent } from "@/patients/data/crm-agent";
import { ClinicAgent } from "@/user-center/clinic-agent";
import type { PatientSourceNode } from "@/user-center/clinic-settings-agent";
import { nobody, type PatientsFound, searchPatients } from "./patient-search";

/** Kinds of sources that name a person. */
export enum SourceType {
  REFERRAL_DOCTOR = "转诊医生",
  DOCTOR_ADVISE = "医生推荐",
  DOCTOR_GUIDE_ADVISE = "员工推荐",
  CUSTOMER_ADVISE = "顾客推荐",
}

export const kindsWithPeople: readonly string[] = Object.values(SourceType);

/** Whether a type also needs a person or a choice. */
export function hasSubType({ name, children }: PatientSourceNode): boolean {
  return kindsWithPeople.includes(name) || !!children?.length;
}

const personNode = ({ id = "", name = "", namePy = "", namePyFirst = "" }) => ({ id, name, namePy, namePyFirst });

/** Adds the clinic's doctors or employees to the sources that need them, if the service doesn't list any. */
async function withPeople(type: PatientSourceNode): Promise<PatientSourceNode> {
  const { DOCTOR_ADVISE, DOCTOR_GUIDE_ADVISE } = SourceType;
  if (type.children?.length || ![DOCTOR_ADVISE, DOCTOR_GUIDE_ADVISE].includes(type.name as SourceType)) return type;
  const ofDoctors = type.name === DOCTOR_ADVISE;
  const people = ofDoctors ? ClinicAgent.getCurrentDoctors(true) : ClinicAgent.getClinicEmployeesSimpleInfo(true);
  return { ...type, children: (await people).map(personNode) };
}

/** The clinic's sources, with whatever else the service lists of each. */
async function loadPatientSources(): Promise<readonly PatientSourceNode[]> {
  const [types, details] = await Promise.all([
    CrmAgent.getPatientSourceTypes(),
    ClinicAgent.getPatientRelativeAdvise().catchIgnore(),
  ]);
  return (types as PatientSourceNode[]).map((type) => {
    const children = type.children?.length ? type.children : details?.find(({ id }) => id === type.id)?.children;
    return { ...type, ...(children && { children }) };
  });
}

export type LoadSourceTypes = () => Promise<readonly PatientSourceNode[] | undefined>;

export interface State {
  /** none until they are loaded */
  sourceTypes?: readonly PatientSourceNode[] | undefined;
  loadError?: unknown;
  /** the source as chosen so far */
  currentSource: PatientSource;
  /** for the customer who recommended the clinic */
  customers: PatientsFound;
  /** counts the taps on types: each begins the search anew */
  round: number;
}

/** the person or choice behind a source */
export type SourceParty = Pick<PatientSourceNode, "id" | "name" | "relatedType">;

class _EventInit extends BlocEvent {}
class _EventSelectPrimaryType extends BlocEvent {
  constructor(readonly data: PatientSourceNode) {
    super();
  }
}
class _EventSelectSubtype extends BlocEvent {
  constructor(readonly data: SourceParty) {
    super();
  }
}
class _EventSearchCustomerName extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}

/** Builds a source from a type and what stands behind it. The dialog closes as soon as both are known. */
export class PatientSourceTypeSelectDialogBloc extends Bloc<State> {
  private readonly customerNames = new Subject<string>();

  constructor(
    private readonly source = new PatientSource(),
    private readonly loadTypes: LoadSourceTypes = loadPatientSources,
  ) {
    super();
    this.customerNames
      .pipe(searchPatients())
      .subscribe((found) => this.change({ customers: { ...this.currentState.customers, ...found } }))
      .addToDisposableBag(this);
    void this.dispatch(new _EventInit());
  }

  override initialState(): State {
    return { currentSource: this.source, customers: nobody, round: 0 };
  }

  /** Loads the types, once more after a failure. */
  requestInit(): void {
    void this.dispatch(new _EventInit());
  }
  requestSelectPrimaryType(data: PatientSourceNode): void {
    void this.dispatch(new _EventSelectPrimaryType(data));
  }
  requestSelectSubtype(data: SourceParty): void {
    void this.dispatch(new _EventSelectSubtype(data));
  }
  requestSearchCustomerName(keyword: string): void {
    void this.dispatch(new _EventSearchCustomerName(keyword));
  }

  private change(changes: Partial<State>): void {
    this.emitState({ ...this.currentState, ...changes });
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    this.change({ loadError: undefined });
    try {
      const types = (await this.loadTypes()) ?? [];
      this.change({ sourceTypes: await Promise.all(types.map(withPeople)) });
    } catch (loadError) {
      this.change({ loadError });
    }
  }

  @actionEvent(_EventSelectPrimaryType)
  protected async _mapEventSelectPrimaryType({ data }: _EventSelectPrimaryType): Promise<void> {
    const { id, name } = data;
    const currentSource = Object.assign(new PatientSource(), { id, name });
    if (!hasSubType(data)) return closePageOf(this, currentSource);
    this.customerNames.next("");
    this.change({ currentSource, customers: nobody, round: this.currentState.round + 1 });
  }

  @actionEvent(_EventSelectSubtype)
  protected async _mapEventSelectSubtype({ data }: _EventSelectSubtype): Promise<void> {
    const { id, name } = this.currentState.currentSource;
    const { relatedType, id: sourceFrom, name: sourceFromName } = data;
    closePageOf(this, Object.assign(new PatientSource(), { id, name, relatedType, sourceFrom, sourceFromName }));
  }

  @actionEvent(_EventSearchCustomerName)
  protected async _mapEventSearchCustomerName({ keyword }: _EventSearchCustomerName): Promise<void> {
    this.customerNames.next(keyword);
  }
}
