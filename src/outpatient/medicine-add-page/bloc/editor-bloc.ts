import { Bloc, type EventHandler } from "@/bloc/bloc";
import { Completer } from "@/common-base-module/async";
import type { GoodsInfo } from "@/data/goods/goods-info";
import type { MedicineAddGroup, MedicineUsageParams } from "../../data/medicine-usage-params";
import type { ChinesePrescriptionProcessingInfoRsp } from "../../data/prescription-forms";
import { _EventUpdate } from "./medicine-add-events";
import { ScrollToFocusItemState, State } from "./medicine-add-state";

export interface MedicineAddOptions {
  medicineUsageParams: MedicineUsageParams;
  /** whose goods are searched; absent: the current clinic */
  searchClinicId?: string | undefined;
  /** decides which pharmacy dispenses a medicine */
  departmentId?: string | undefined;
  /** how the herbs are processed */
  process?: ChinesePrescriptionProcessingInfoRsp | undefined;
}

/** What all parts of the editor's BLoC build on. */
export abstract class EditorBloc extends Bloc<State> {
  /** The doctor has changed the prescription. */
  hasChanged = false;
  protected readonly innerState = new State();

  constructor(protected readonly options: MedicineAddOptions) {
    super();
  }

  initialState(): State {
    return this.innerState.clone();
  }

  /** Handlers are bound by `actionEvent`, each where its subject stands. */
  createEventHandlers(): Map<any, EventHandler<State>> {
    return new Map<any, EventHandler<State>>([[_EventUpdate, this._mapEventUpdate]]);
  }

  /** Publishes what handlers have changed in place. */
  update(): void {
    void this.dispatch(new _EventUpdate());
  }

  private async *_mapEventUpdate(): AsyncIterable<State> {
    // an infusion's number is its place
    if (this.innerState.isInfusionPrescription) {
      this.innerState.groups.forEach((group, index) => {
        group.groupId = index + 1;
      });
    }
    yield this.innerState.clone();
  }

  protected changed(): void {
    this.hasChanged = true;
    this.update();
  }

  /** Brings a line into view, and has it take the input focus. */
  protected focus(group: MedicineAddGroup, medicine: GoodsInfo): void {
    const focused = { currentFocusGroup: group, currentFocusItem: medicine, pendingActiveFocusItem: new Completer() };
    Object.assign(this.innerState, focused);
    this.emitState(ScrollToFocusItemState.fromState(this.innerState));
  }
}
