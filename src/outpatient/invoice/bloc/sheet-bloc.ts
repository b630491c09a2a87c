import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Bloc, type EventHandler } from "@/bloc/bloc";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { VisitLocks } from "@/data/patient-order/visit-locks";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { _EventUpdate } from "./invoice-events";
import { ScrollToFocusItemState, State } from "./invoice-state";

/** What all parts of the consultation sheet's BLoC build on: the sheet at hand, and who may change it now. */
export abstract class SheetBloc extends Bloc<State> {
  /** edited since it was loaded or stored */
  hasChanged = false;
  protected readonly innerState = new State();
  protected readonly slowStep = new OneRequest();
  protected readonly locks = new VisitLocks((key, lock) => {
    const wasLocked = this.innerState.outpatientLocking;
    const { chargeSheet } = PatientOrderLockType;
    Object.assign(this.innerState, key === chargeSheet ? { chargeLockDetail: lock } : { lockDetail: lock });
    this.update();
    if (wasLocked && !this.innerState.outpatientLocking) this.becameFree();
  });

  constructor() {
    super();
    this.addDisposable(this.locks);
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
    yield this.innerState.clone();
  }

  /** Whoever kept the doctor from editing has done. */
  protected abstract becameFree(): void;

  protected scrollTo(focusItemKey: State["focusItemKey"]): void {
    this.innerState.focusItemKey = focusItemKey;
    this.emitState(ScrollToFocusItemState.fromState(this.innerState));
  }

  protected get sheet(): OutpatientInvoiceDetail {
    return this.innerState.detailData!;
  }

  protected get medicalRecord(): MedicalRecord {
    this.sheet.medicalRecord ??= new MedicalRecord();
    return this.sheet.medicalRecord;
  }

  protected changed(): void {
    this.hasChanged = true;
    this.update();
  }

  protected recordChanged(): void {
    this.innerState.isMedicalChanged = true;
    this.changed();
  }

  /** The medical record can be changed. */
  protected get canEditRecord(): boolean {
    return this.innerState.notLockingIsEditing && !this.innerState.disableUpdateMedicalRecord;
  }

  /** What will be charged can be changed: nobody works on the bill. */
  protected get canEditOrders(): boolean {
    return this.innerState.notLockingIsEditing && !this.innerState.orderIsLocking;
  }
}
