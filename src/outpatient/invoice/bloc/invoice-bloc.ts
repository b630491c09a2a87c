import type { OutpatientConfig } from "@/data/medical-record/field-config";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { ActionsBloc } from "./actions-bloc";
import * as events from "./invoice-events";

export { ScrollToFocusItemState, State } from "./invoice-state";

/** What is opened: a sheet of the service, a local draft, a sheet handed over whole, or, without any of them, a new one. */
export interface InvoiceOptions {
  outpatientId?: string | undefined;
  draftId?: string | undefined;
  registrationSheetId?: string | undefined;
  createNew?: boolean | undefined;
  detailData?: OutpatientInvoiceDetail | undefined;
}

/** The doctor's consultation sheet, from the moment it is opened until the visit ends or the page is left. */
export class OutPatientInvoicePageBloc extends ActionsBloc {
  constructor(readonly _options: InvoiceOptions = {}) {
    super();
    this.requestLoad();
  }

  /** Also after a failed load. */
  requestLoad(): void {
    void this.dispatch(new events._EventInit());
  }
  /** `needConform`: asks first when something was changed. */
  requestFreshInit(needConform = false): void {
    void this.dispatch(new events._EventFreshInit(needConform));
  }
  requestChangeSetting(config: OutpatientConfig): void {
    void this.dispatch(new events._EventChangeSetting(config));
  }

  /** Takes a finished sheet back into editing. */
  requestModifyTap(): void {
    void this.dispatch(new events._EventModifyTap());
  }
  /** Leaves the page; what was begun stays as a draft. */
  requestBack(): void {
    void this.dispatch(new events._EventBack());
  }
  /** Ends the visit. While the bill is being paid, only the medical record is stored. */
  submitChanges(): void {
    const { notLockingIsEditing, orderIsLocking, canEditMedical } = this.innerState;
    if (!notLockingIsEditing) return;
    const isRecordOnly = orderIsLocking && canEditMedical;
    void this.dispatch(isRecordOnly ? new events._EventSaveMedical() : new events._EventFinishTap());
  }
  requestPreOutpatient(): void {
    void this.dispatch(new events._EventPreOutpatient());
  }
  requestDeleteOutpatient(): void {
    void this.dispatch(new events._EventDeleteOutpatient());
  }
  requestDeleteDraft(): void {
    void this.dispatch(new events._EventDeleteDraft());
  }
}
