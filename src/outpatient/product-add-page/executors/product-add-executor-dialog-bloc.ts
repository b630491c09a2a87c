/*
 * Holds the choice of doctor and nurse for each product while the dialog is open, and closes the
 * page with it on saving. The choices are kept in copies of the opener's maps, so leaving without
 * saving changes nothing there. The people to choose from are loaded once at the start; until
 * then, or if that fails, only `nobody` is offered. A choice applies to one product or to the
 * checked ones, and in batch mode saving just ends that mode.
 */
import { errorSummary } from "@/base-business/error-text";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ClinicAgent } from "@/user-center/clinic-agent";

/** A doctor or nurse who carries a product out. An empty id means nobody in particular. */
export interface Executor {
  id?: string | undefined;
  name?: string | undefined;
  /** the doctor's department; there may be several */
  departmentId?: string | undefined;
  departmentName?: string | undefined;
}

/** Maps the products' `scrollKey` to people. */
export interface Executors {
  doctorList: Map<string, Executor>;
  nurseList: Map<string, Executor>;
}

export interface ExecutorOptions extends Executors {
  goodsInfoList: readonly GoodsInfo[];
}

/**
 * The id is "" and not undefined, so that "nobody in particular" differs from "not chosen yet".
 * One object serves both lists and any product it is chosen for, so it must not be modified.
 */
const nobody: Executor = { id: "", name: "" };

class _EventInit extends BlocEvent {}
class _EventChangeMode extends BlocEvent {}
class _EventSaveInfo extends BlocEvent {}
class _EventChangeBatchList extends BlocEvent {
  constructor(readonly goodsInfo: GoodsInfo) {
    super();
  }
}
/**
 * Doctor and nurse events carry the same data but need classes of their own, because `actionEvent`
 * ties a handler to a class.
 */
abstract class ChangeExecutorEvent extends BlocEvent {
  constructor(
    readonly executor: Executor,
    /** without it, the change applies to all checked products */
    readonly productInfo: GoodsInfo | undefined,
  ) {
    super();
  }
}
class _EventChangeDoctor extends ChangeExecutorEvent {}
class _EventChangeNurse extends ChangeExecutorEvent {}

export class State {
  /** Whether one choice applies to all checked products. */
  isBatchEdit = false;
  /**
   * Holds `scrollKey`s. They remain after batch mode ends, but entering it again checks every
   * product anew.
   */
  readonly currentGoodsInfoBatchList = new Set<string>();
  /** the people to choose from; a doctor is listed once for each department */
  doctorList: Executor[] = [nobody];
  nurseList: Executor[] = [nobody];
  readonly currentDoctorList: Map<string, Executor>;
  readonly currentNurseList: Map<string, Executor>;

  constructor({ doctorList, nurseList }: Executors) {
    // The maps are copied, the people in them are shared. That works because a choice replaces an
    // entry and never alters an `Executor`.
    this.currentDoctorList = new Map(doctorList);
    this.currentNurseList = new Map(nurseList);
  }

  /**
   * A shallow copy that bypasses the constructor. The set and the maps are shared with the
   * original, so later choices show up in earlier copies too.
   */
  clone(): State {
    return Object.assign(Object.create(State.prototype), this);
  }
}

/** Asks who carries products out, one by one or for several at once. */
export class ProductAddExecutorDialogBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState: State;

  constructor(private readonly options: ExecutorOptions) {
    super();
    // The state has to exist before the event is dispatched, since its handler fills the lists.
    this.innerState = new State(options);
    void this.dispatch(new _EventInit());
  }

  requestChangeMode(): void {
    void this.dispatch(new _EventChangeMode());
  }
  requestChangeBatchList(goodsInfo: GoodsInfo): void {
    void this.dispatch(new _EventChangeBatchList(goodsInfo));
  }
  requestChangeDoctor(doctor: Executor, productInfo?: GoodsInfo): void {
    void this.dispatch(new _EventChangeDoctor(doctor, productInfo));
  }
  requestChangeNurse(nurse: Executor, productInfo?: GoodsInfo): void {
    void this.dispatch(new _EventChangeNurse(nurse, productInfo));
  }
  requestSaveInfo(): void {
    void this.dispatch(new _EventSaveInfo());
  }

  @actionEvent(_EventInit)
  protected async _mapEventInit(): Promise<void> {
    try {
      // `Promise.all` rejects as soon as one request fails, so either both lists are replaced or
      // neither is.
      const [doctors, nurses] = await Promise.all([
        ClinicAgent.getClinicAllDoctorsRegfee(),
        ClinicAgent.getClinicNurseList(),
      ]);
      this.innerState.doctorList = [
        nobody,
        ...doctors.map(({ doctorId: id, doctorName: name, departmentId, departmentName }) => {
          return { id, name, departmentId, departmentName };
        }),
      ];
      this.innerState.nurseList = [nobody, ...nurses.map(({ employeeId: id, employeeName: name }) => ({ id, name }))];
      this.update();
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  }

  @actionEvent(_EventChangeMode)
  protected _mapEventChangeMode(): void {
    const { innerState } = this;
    innerState.isBatchEdit = !innerState.isBatchEdit;
    if (innerState.isBatchEdit) {
      for (const { scrollKey } of this.options.goodsInfoList) innerState.currentGoodsInfoBatchList.add(scrollKey);
    }
    this.update();
  }

  @actionEvent(_EventChangeBatchList)
  protected _mapEventChangeBatchList({ goodsInfo: { scrollKey } }: _EventChangeBatchList): void {
    const { currentGoodsInfoBatchList: checked } = this.innerState;
    // `delete` answers false if the key wasn't there, which makes this a toggle: checked becomes
    // unchecked and the reverse.
    if (!checked.delete(scrollKey)) checked.add(scrollKey);
    this.update();
  }

  @actionEvent(_EventChangeDoctor)
  protected _mapEventChangeDoctor({ executor, productInfo }: _EventChangeDoctor): void {
    this.change(this.innerState.currentDoctorList, executor, productInfo);
  }

  @actionEvent(_EventChangeNurse)
  protected _mapEventChangeNurse({ executor, productInfo }: _EventChangeNurse): void {
    this.change(this.innerState.currentNurseList, executor, productInfo);
  }

  private change(current: Map<string, Executor>, executor: Executor, product: GoodsInfo | undefined): void {
    // With no product given and none checked, the loop has nothing to do and the choice is
    // dropped.
    for (const key of product ? [product.scrollKey] : this.innerState.currentGoodsInfoBatchList) {
      current.set(key, executor);
    }
    this.update();
  }

  /** Ends the choice for several products, or else closes the dialog. */
  @actionEvent(_EventSaveInfo)
  protected _mapEventSaveInfo(): void {
    const { isBatchEdit, currentDoctorList: doctorList, currentNurseList: nurseList } = this.innerState;
    // From batch mode, saving takes two steps: the first returns to the single products with the
    // choices kept, the second closes the dialog.
    if (isBatchEdit) this.requestChangeMode();
    else closePageOf(this, { doctorList, nurseList } satisfies Executors);
  }
}
