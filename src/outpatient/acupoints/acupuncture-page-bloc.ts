import { Subject, switchMap } from "rxjs";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KivSet } from "@/base-ui/utils/collections";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import type { AcuPointsItem } from "../data/prescription/prescription-forms";
import { CDSSAgent } from "../data/reference/cdss-agent";
import type { AcupunctureNode } from "../data/reference/cdss-records";

class _EventReloadData extends BlocEvent {}
class _EventExportSubmit extends BlocEvent {}
class _EventAddToList extends BlocEvent {
  constructor(
    readonly info: AcupunctureNode,
    readonly isDelete: boolean,
  ) {
    super();
  }
}

export class State {
  loading = false;
  loadError?: unknown;
  /** the tree of points; absent until it is loaded */
  acupunctureItems?: AcupunctureNode[];
  /** A point has one name, wherever it stands in the tree. */
  readonly selectList = new KivSet<AcupunctureNode>([], ({ name }) => name);
  /** the name of the point that was touched last */
  focusKey?: string | undefined;

  clone(): State {
    return this.copyTo(new State());
  }

  copyTo<S extends State>(other: S): S {
    return Object.assign(other, this);
  }
}

/** Published when the point that was touched last is to be brought into view. */
export class ScrollToAcupunctureState extends State {
  static fromState(state: State): ScrollToAcupunctureState {
    return state.copyTo(new ScrollToAcupunctureState());
  }
}

/** Chooses acupuncture points from the tree of the decision support. */
export class AcupuncturePageBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState = new State();
  private readonly _loadDataTrigger = new Subject<void>();

  constructor(private readonly list: readonly AcuPointsItem[]) {
    super();
    this._loadDataTrigger
      .pipe(switchMap(() => this.load()))
      .subscribe((loaded) => {
        Object.assign(this.innerState, loaded, { loading: false });
        this.update();
      })
      .addToDisposableBag(this);
    this.requestReloadData();
  }

  requestReloadData(): void {
    void this.dispatch(new _EventReloadData());
  }
  /** Adds a point, or takes away one that is chosen. `isDelete`: it was tapped as a chosen one. */
  requestAddToList(info: AcupunctureNode, isDelete: boolean): void {
    void this.dispatch(new _EventAddToList(info, isDelete));
  }
  requestExportSubmit(): void {
    void this.dispatch(new _EventExportSubmit());
  }

  @actionEvent(_EventReloadData)
  protected _mapEventReloadData(): void {
    Object.assign(this.innerState, { loading: true, loadError: undefined });
    this.update();
    this._loadDataTrigger.next();
  }

  private async load(): Promise<Partial<State>> {
    try {
      const acupunctureItems = await CDSSAgent.getAcupuncture();
      const { selectList } = this.innerState;
      for (const point of this.list) selectList.add(point);
      return { acupunctureItems };
    } catch (loadError) {
      return { loadError };
    }
  }

  @actionEvent(_EventAddToList)
  protected _mapEventAddToList({ info, isDelete }: _EventAddToList): void {
    const { selectList } = this.innerState;
    const { name = "", __isBodyPosition } = info;
    // a chosen "left shoulder" already includes "shoulder"
    const isCovered = selectList.values().some((chosen) => chosen.name?.endsWith(name));
    if (__isBodyPosition && !isDelete && isCovered) return;
    if (!selectList.delete(info)) selectList.add(info);
    this.innerState.focusKey = name;
    this.emitState(ScrollToAcupunctureState.fromState(this.innerState));
  }

  @actionEvent(_EventExportSubmit)
  protected _mapEventExportSubmit(): void {
    closePageOf(this, this.innerState.selectList.values());
  }
}
