/*
 * Holds the logic for choosing treatments: loading them, filtering by keyword, ticking and
 * confirming. The request methods only dispatch events, and the handler marked with the matching
 * event does the work. Handlers change the one private `innerState` and yield clones of it, so the
 * page never receives the working copy. Confirming yields no state but closes the page with the
 * result.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { DentistryAgent } from "../data/dentistry-agent";
import type { RegistrationType } from "../data/registration-codes";
import type { RegistrationProduct } from "../data/registration-records";

export interface SearchProjectOptions {
  doctorId?: string | undefined;
  /** the treatments chosen before */
  defaultProducts?: readonly RegistrationProduct[] | undefined;
  registrationType: RegistrationType;
}

class _EventInit extends BlocEvent {}
class _EventSearch extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}
class _EventChangeSelectState extends BlocEvent {
  constructor(readonly product: RegistrationProduct) {
    super();
  }
}
class _EventConfirm extends BlocEvent {}

export class State extends BaseLoadingState {
  /**
   * Starts as true, so that the state counts as loading even before the first event is handled.
   */
  override loading = true;
  keyword = "";
  /** all that can be booked with the doctor */
  products: readonly RegistrationProduct[] = [];
  /** the chosen treatments by id */
  selectProduct: ReadonlyMap<string | undefined, RegistrationProduct> = new Map();

  clone(): State {
    // The copy is shallow: clones share the map and the array with `innerState`. Handlers must
    // therefore replace these collections and not alter them in place.
    return Object.assign(new State(), this);
  }

  /** The treatments that match the keyword. */
  get productList(): RegistrationProduct[] {
    const { keyword } = this;
    // An empty keyword matches everything. A treatment without a name counts as "" and disappears
    // as soon as something is typed.
    return this.products.filter(({ displayName = "" }) => displayName.toLowerCase().includes(keyword.toLowerCase()));
  }
}

/** Lets the user choose the treatments for an appointment. */
export class DentistrySearchProjectBloc extends Bloc<State> {
  private readonly innerState = new State();

  constructor(private readonly options: SearchProjectOptions) {
    super();
    const { defaultProducts = [] } = options;
    // Has to happen before the first event, so that earlier choices are ticked from the start.
    // Entries with the same id merge into one, and the last of them stays.
    this.innerState.selectProduct = new Map(defaultProducts.map((product) => [product.id, product]));
    void this.dispatch(new _EventInit());
  }

  initialState(): State {
    return this.innerState.clone();
  }

  requestInit(): void {
    // Loads the list again but leaves the keyword and the choices untouched.
    void this.dispatch(new _EventInit());
  }
  requestSearch(keyword: string): void {
    void this.dispatch(new _EventSearch(keyword));
  }
  requestChangeSelectState(product: RegistrationProduct): void {
    void this.dispatch(new _EventChangeSelectState(product));
  }
  requestConfirm(): void {
    void this.dispatch(new _EventConfirm());
  }

  @actionEvent(_EventInit)
  protected async *_mapEventInit(): AsyncIterable<State> {
    const { innerState } = this;
    const { doctorId: employeeId, registrationType } = this.options;
    innerState.startLoading();
    // Yielded before the request, so that the page can show the loading status while it waits.
    yield innerState.clone();
    try {
      innerState.products = await DentistryAgent.getDentistryClinicProduct({ employeeId, registrationType });
      innerState.stopLoading();
    } catch (error) {
      // The products and choices remain as they were before the failed attempt.
      innerState.setLoadingError(error);
    }
    yield innerState.clone();
  }

  @actionEvent(_EventSearch)
  protected async *_mapEventSearch({ keyword }: _EventSearch): AsyncIterable<State> {
    // Filtering happens in `productList` on the data already loaded, so typing sends no request.
    this.innerState.keyword = keyword.trim();
    yield this.innerState.clone();
  }

  @actionEvent(_EventChangeSelectState)
  protected async *_mapEventChangeSelectState({ product }: _EventChangeSelectState): AsyncIterable<State> {
    const selected = new Map(this.innerState.selectProduct);
    // `delete` returns true if the treatment was chosen, and then it is simply gone. Otherwise it
    // is added, so two taps on the same row cancel out.
    if (!selected.delete(product.id)) selected.set(product.id, product);
    this.innerState.selectProduct = selected;
    yield this.innerState.clone();
  }

  /** Returns the clinic's own records of the treatments, because they include the duration. */
  @actionEvent(_EventConfirm)
  protected async _mapEventConfirm(): Promise<void> {
    // The search runs over all products and not the filtered ones, so a keyword cannot affect the
    // answer. A choice that the list does not contain is returned as it was given. The order is
    // that of the map: earlier choices first, then new ones as they were ticked.
    const { products, selectProduct } = this.innerState;
    const chosen = [...selectProduct.values()];
    closePageOf(
      this,
      chosen.map((product) => products.find(({ id }) => id === product.id) ?? product),
    );
  }
}
