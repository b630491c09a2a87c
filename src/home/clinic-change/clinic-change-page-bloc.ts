/*
 * Loads the employee's clinics, turns them into rows grouped by chain, and keeps what the list
 * page needs for searching and choosing. Requests become events, and each event has one handler
 * that changes the single `innerState`. The handlers that affect the display yield a clone of it.
 * Choosing a clinic yields no state, because it ends in a switch, a closed page or another page.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import type { Clinic } from "@/user-center/clinic";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { ClinicNodeType } from "@/user-center/clinic-codes";
import { mayCloseAllPages, openHome } from "@/user-center/first-page";
import { userCenter } from "@/user-center/user-center";
import { changeClinic } from "./change-clinic";

/** A row of the clinic list. */
export class ClinicDisplayItemData {
  constructor(
    readonly clinicId: string,
    readonly title: string,
    readonly clinic: Clinic,
    readonly type: ClinicNodeType,
    /** whether it is the last clinic of its chain */
    readonly isGroupLast = false,
    readonly namePy?: string,
    readonly namePyFirst?: string,
  ) {}

  /**
   * A clinic without pinyin is matched by its title alone, since a missing text counts as no
   * match.
   */
  matches(keyword: string): boolean {
    const wanted = keyword.toLocaleLowerCase();
    return [this.title, this.namePy, this.namePyFirst].some((text) => text?.toLocaleLowerCase().includes(wanted));
  }
}

/** The rows, grouped by chain in the service's order. Head offices come first. */
export function toDisplayItems(clinics: readonly Clinic[]): ClinicDisplayItemData[] {
  // `||` also treats an empty `chainId` as absent, so such a clinic forms a group of its own.
  const chainOf = ({ chainId, clinicId }: Clinic) => chainId || clinicId;
  // A Set keeps the order of first insertion, so a chain stands where its first clinic stood: the
  // chains a, single, a, a give a, single.
  return [...new Set(clinics.map(chainOf))].flatMap((id) => {
    const chain = clinics.filter((clinic) => chainOf(clinic) === id);
    // The sort is stable, so the branches keep the service's order behind the head office. It
    // works in place, but on the array that `filter` made, so the caller's list is untouched.
    chain.sort((one, other) => Number(other.isChainAdminClinic) - Number(one.isChainAdminClinic));
    return chain.map(
      (clinic, index) =>
        new ClinicDisplayItemData(
          clinic.clinicId ?? "",
          clinic.name || clinic.displayName,
          clinic,
          clinic.nodeType ?? ClinicNodeType.single,
          index === chain.length - 1,
          clinic.namePy,
          clinic.namePyFirst,
        ),
    );
  });
}

export class State extends BaseLoadingState {
  override loading = true;
  chosenClinicId = userCenter.clinic?.clinicId;
  dataList?: ClinicDisplayItemData[];
  /** the rows that match the search */
  matchDataList?: ClinicDisplayItemData[];
  showSearch = false;

  /**
   * The copy is shallow and also takes over `chosenClinicId`, so the value that `new State()` has
   * just read is replaced by the one from the start.
   */
  clone(): State {
    return Object.assign(new State(), this);
  }
}

class _EventInit extends BlocEvent {}
class _EventUpdateSearchState extends BlocEvent {}
class _EventRequestSwitchClinic extends BlocEvent {
  constructor(readonly clinic: Clinic) {
    super();
  }
}
class _EventFilterSearchContent extends BlocEvent {
  constructor(readonly text: string) {
    super();
  }
}

export class ClinicChangePageBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();

  constructor(readonly jumpUrl?: string) {
    super();
    this.requestLoad();
  }

  requestLoad() {
    return this.dispatch(new _EventInit());
  }
  requestUpdateSearchState() {
    return this.dispatch(new _EventUpdateSearchState());
  }
  requestSwitchClinic(clinic: Clinic) {
    return this.dispatch(new _EventRequestSwitchClinic(clinic));
  }
  requestFilterSearchContent(text: string) {
    return this.dispatch(new _EventFilterSearchContent(text));
  }

  @actionEvent(_EventInit)
  protected async *_mapEventInit(): AsyncIterable<State> {
    const state = this.innerState;
    state.startLoading();
    yield state.clone();
    try {
      state.dataList = toDisplayItems(await ClinicAgent.getClinicList());
      // Both lists start as the same array, so every row shows until a search narrows it.
      state.matchDataList = state.dataList;
      state.stopLoading();
    } catch (error) {
      state.setLoadingError(error);
    }
    yield state.clone();
  }

  @actionEvent(_EventUpdateSearchState)
  protected async *_mapEventUpdateSearchState(): AsyncIterable<State> {
    this.innerState.showSearch = true;
    yield this.innerState.clone();
  }

  @actionEvent(_EventFilterSearchContent)
  protected async *_mapEventFilterSearchContent({ text }: _EventFilterSearchContent): AsyncIterable<State> {
    const { dataList } = this.innerState;
    // Filters the full list, not the last result, so that deleting letters brings rows back. Empty
    // text restores the full list.
    this.innerState.matchDataList = text ? dataList?.filter((item) => item.matches(text)) : dataList;
    yield this.innerState.clone();
  }

  @actionEvent(_EventRequestSwitchClinic)
  protected async _mapEventRequestSwitchClinic({ clinic }: _EventRequestSwitchClinic): Promise<void> {
    // Only a different clinic needs a switch. For the current one, the page closes, or `jumpUrl`
    // opens if there is one and the user agrees to close all pages.
    if (clinic.clinicId !== userCenter.clinic?.clinicId) await changeClinic(clinic, this.jumpUrl);
    // the employee is there already
    else if (!this.jumpUrl) closePageOf(this);
    else if (await mayCloseAllPages()) openHome(this.jumpUrl);
  }
}
