import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { VisitLocks } from "@/data/patient-order/visit-locks";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { ScrollToFocusItemState, State } from "./invoice-state";

/** What all parts of the consultation sheet's BLoC build on: the sheet at hand, and who may change it now. */
export abstract class OutpatientSheetBloc extends DeferredUpdateBloc<State> {
  /** edited since it was loaded or stored */
  hasChanged = false;
  protected readonly innerState = new State();
  protected readonly slowStep = new SureRequest();
  protected readonly locks = new VisitLocks((key, lock) => {
    const { outpatientLocking, orderIsLocking } = this.innerState;
    const { chargeSheet } = PatientOrderLockType;
    Object.assign(this.innerState, key === chargeSheet ? { chargeLockDetail: lock } : { lockDetail: lock });
    this.update();
    if (outpatientLocking && !this.innerState.outpatientLocking) this.becameFree();
    if (orderIsLocking && !this.innerState.orderIsLocking) void this.followPayment();
  });

  constructor() {
    super();
    this.addDisposable(this.locks);
  }

  /** Called when the employee who had locked the sheet has finished. */
  protected abstract becameFree(): void;

  /** Called when whoever worked on the bill has finished: it may be paid now. */
  protected abstract followPayment(): Promise<void>;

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
    const { notLockingIsEditing, allowEditMedicalRecord, disableUpdateMedicalRecord } = this.innerState;
    return notLockingIsEditing && allowEditMedicalRecord && !disableUpdateMedicalRecord;
  }

  /** Whether prescriptions and products can be changed, which isn't possible while somebody works on the bill. */
  protected get canEditOrders(): boolean {
    return this.innerState.notLockingIsEditing && !this.innerState.orderIsLocking;
  }
}
