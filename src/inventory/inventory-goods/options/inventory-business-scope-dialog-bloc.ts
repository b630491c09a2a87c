/*
 * Keeps the state of a two-level choice of business scopes: the loaded tree, the open first-level
 * scope with its children, and the selection. Requests are dispatched as events, the handlers
 * change the one inner state, and views receive clones of it. Loading starts in the constructor
 * and can be requested again, which opens the branch that holds the first selected scope.
 */
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { BusinessScopeList } from "@/user-center/business-scope";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";

export class State extends BaseLoadingState {
  firstLevelClassification: BusinessScopeList[] = [];
  /** the scopes below the open first-level scope */
  secondLevelClassification: BusinessScopeList[] = [];
  /** the selection: first all scopes of the goods, after the first choice only the chosen one */
  businessScopeId: BusinessScopeList[] | undefined;
  firstClassScopeId: string | undefined;

  clone(): State {
    // The copy is shallow, so clones share their arrays with the inner state. Handlers therefore
    // assign new arrays and don't change the present ones in place.
    return Object.assign(new State(), this);
  }
}

/** Drugstores use another name for herbal pieces. */
function _replaceChineseHerbalSlice(scope: BusinessScopeList, parentName?: string): void {
  // `&&=` leaves a missing or empty name as it is. The names must be replaced before the next
  // line, which builds the shown name from them.
  for (const field of ["name", "displayName"] as const)
    scope[field] &&= scope[field].replaceAll("中药饮片", "配方饮片");
  scope._displayName = parentName ? `${parentName}/${scope.name}` : scope.name;
  // Children receive the parent's name after its replacement, so 毒性中药饮片 below 中药饮片 becomes
  // 配方饮片/毒性配方饮片. Only the direct parent is put in front, also on deeper levels.
  for (const child of scope.children ?? []) _replaceChineseHerbalSlice(child, scope.name);
}

/** Sets the names shown on goods pages, which begin with the parent's name. */
export function _combineBusinessScopeName(scopes: BusinessScopeList[], isDrugstore: boolean): void {
  for (const scope of scopes) {
    if (isDrugstore) {
      _replaceChineseHerbalSlice(scope);
      continue;
    }
    scope._displayName = scope.name;
    for (const child of scope.children ?? []) child._displayName = `${scope.name}/${child.name}`;
  }
}

class _EventInit extends BlocEvent {}
class _EventSelectSourceType extends BlocEvent {
  constructor(readonly scope: BusinessScopeList) {
    super();
  }
}
class _EventSelectSubtype extends _EventSelectSourceType {}

export class InventoryBusinessScopeDialogBloc extends WorkingStateBloc<State> {
  protected readonly innerState = new State();

  constructor(businessScopeItem: BusinessScopeList[] | undefined) {
    super();
    // The selection must be set before the load, which uses it to find the branch to open.
    this.innerState.businessScopeId = businessScopeItem;
    this.innerState.startLoading();
    void this.requestLoad();
  }

  requestLoad(): Promise<void> {
    return this.dispatch(new _EventInit());
  }
  requestSelectSourceType(scope: BusinessScopeList): Promise<void> {
    return this.dispatch(new _EventSelectSourceType(scope));
  }
  requestSelectSubtype(scope: BusinessScopeList): Promise<void> {
    return this.dispatch(new _EventSelectSubtype(scope));
  }

  @actionEvent(_EventInit)
  protected async *_mapEventInit(): AsyncGenerator<State> {
    const state = this.innerState;
    state.startLoading();
    yield state.clone();
    try {
      const dictionary = userCenter.clinicDictionaryInfo ?? (await ClinicAgent.queryClinicDictionaryInfo());
      // copied, because other pages use the same dictionary
      const scopes = (dictionary?.goodsBusinessScopeList ?? []).map((scope) => JsonMapper.copy(scope));
      _combineBusinessScopeName(scopes, !!userCenter.clinic?.isDrumelo);
      state.firstLevelClassification = scopes;
      // Only the first selected scope decides what opens. It may be a first-level scope or a
      // direct child of one; if it is found in neither place, nothing opens and the second list is
      // empty.
      const chosenId = state.businessScopeId?.[0]?.id;
      this.open(scopes.find((scope) => [scope, ...(scope.children ?? [])].some(({ id }) => id === chosenId)));
      state.stopLoading();
    } catch (error) {
      // The error is kept in the state instead of being thrown, so the last yield reports success
      // and failure alike.
      state.setLoadingError(error);
    }
    yield state.clone();
  }

  @actionEvent(_EventSelectSourceType)
  protected _mapEventSelectSourceType({ scope }: _EventSelectSourceType): void {
    // A scope with children is only opened and the selection stays, while a scope without children
    // is itself the choice.
    if (!scope.children?.length) this.innerState.businessScopeId = [scope];
    this.open(scope);
    this.update();
  }

  @actionEvent(_EventSelectSubtype)
  protected _mapEventSelectSubtype({ scope }: _EventSelectSubtype): void {
    const state = this.innerState;
    // A subtype counts only while the second list shows its siblings. If another first-level scope
    // was opened in between, the selection stays as it was.
    if (scope.parentId === state.secondLevelClassification[0]?.parentId) {
      state.businessScopeId = [scope];
      state.firstClassScopeId = scope.parentId;
    }
    this.emitState(state.clone());
  }

  private open(scope: BusinessScopeList | undefined): void {
    this.innerState.firstClassScopeId = scope?.id;
    this.innerState.secondLevelClassification = scope?.children ?? [];
  }
}
