import { actionEvent, BlocEvent } from "./bloc";
import { type ListPage, PagedList } from "./paged-list";
import { WorkingStateBloc } from "./working-state-bloc";

interface WithId {
  id?: string | undefined;
}

export class PagedListState<Row extends WithId> {
  keyword = "";

  constructor(readonly list: PagedList<Row>) {}

  clone(): this {
    return Object.assign(Object.create(Object.getPrototypeOf(this)), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventSearchPatient extends BlocEvent {
  constructor(readonly keyword: string) {
    super();
  }
}

/** The list of one tab of an area, or of a patient search there. */
export abstract class PagedListBloc<Row extends WithId, S extends PagedListState<Row>> extends WorkingStateBloc<S> {
  override readonly innerState: S;
  readonly isSearch: boolean;

  /** Whether a search lists everything until there is a keyword. */
  protected get findsAll(): boolean {
    return false;
  }

  /** With `searchContent` (even an empty one) the list is a search. */
  constructor(State: new (list: PagedList<Row>) => S, searchContent: string | undefined) {
    super();
    this.isSearch = searchContent !== undefined;
    const load = async (offset: number, limit: number) =>
      this.isSearch && !this.innerState.keyword && !this.findsAll
        ? { rows: [], totalCount: 0 }
        : this.query(offset, limit);
    this.innerState = new State(new PagedList(load, () => this.update()));
    this.innerState.keyword = searchContent ?? "";
    void this.dispatch(new _EventInit());
  }

  /** Loads one page of the rows that match the present state. */
  protected abstract query(offset: number, limit: number): Promise<ListPage<Row>>;

  /** Subscribes to everything that changes the rows; called once, before the first load. */
  protected abstract followChanges(): void;

  requestSearchPatient(keyword: string): Promise<void> {
    return this.dispatch(new _EventSearchPatient(keyword));
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    this.followChanges();
    await this.innerState.list.reload();
  }

  @actionEvent(_EventSearchPatient)
  protected async _mapEventSearchPatient({ keyword }: { keyword: string }): Promise<void> {
    this.innerState.keyword = keyword;
    await this.innerState.list.restart();
  }
}
