import type { DialogIndex } from "@/base-ui/dialog/confirm-dialog";
import { openLate } from "@/base-ui/toast/load-to-open";
import type { Employee } from "@/data/employee";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingSheet } from "../../data/dispensing-sheet";
import type { ReDispenseCheckDetail } from "../../data/re-dispense-records";
import type { DrugRefundOptions } from "../../dialogs/drug-refund-bloc";
import type { DeliveryConfirmationOptions } from "../../dialogs/pharmacy-dialog";

/** Options for a step that some of the sheet's prescriptions have to pass. */
export interface StepOptions {
  invoiceDetail: DispensingSheet;
  /** Whether all prescriptions must pass the step together. */
  isWholeSheetOperateEnabled: boolean;
  /** the employees to choose from */
  employeeList: readonly Employee[];
}

export interface StepChoice {
  /** the chosen prescriptions, with the time when the patient collects each */
  forms: DispensingForm[];
  operatorIds: string[];
}

type StepDialogs = typeof import("../../dialogs/pharmacy-dialog").PharmacyDialog;

const stepDialog = <Answer,>(open: (dialogs: StepDialogs) => Promise<Answer>): Promise<Answer | undefined> =>
  openLate(
    () => import("../../dialogs/pharmacy-dialog"),
    ({ PharmacyDialog }) => open(PharmacyDialog),
  );

/** The pages and dialogs that the dispensing sheet opens. Each answers nothing when it is closed. */
export const sheetPages = {
  /** Takes medicines back. Answers undefined if none were returned. */
  refund: (options: DrugRefundOptions): Promise<unknown> =>
    openLate(
      () => import("../../dialogs/drug-refund-dialog"),
      ({ createDrugRefundNewDialog }) => createDrugRefundNewDialog(options),
    ),
  audit: (options: StepOptions): Promise<StepChoice | undefined> => stepDialog((dialogs) => dialogs.show(options)),
  compound: (options: StepOptions): Promise<StepChoice | undefined> =>
    stepDialog((dialogs) => dialogs.showCompoundDialog(options)),
  process: (options: StepOptions): Promise<StepChoice | undefined> =>
    stepDialog((dialogs) => dialogs.showProcessedDialog(options)),
  /** Asks which of the chosen lines are sent with the parcel. */
  deliveryItems: (options: { dispenseDetail: DispensingSheet }): Promise<DispensingForm[] | undefined> =>
    openLate(
      () => import("../../dialogs/select-drug-delivery-items-dialog"),
      ({ SelectDrugDeliveryItemsDialog }) => SelectDrugDeliveryItemsDialog.show(options),
    ),
  confirmDelivery: (options: DeliveryConfirmationOptions): Promise<DialogIndex | undefined> =>
    stepDialog((dialogs) => dialogs.showDeliveryConfirmationDialog(options)),
  /** Answers the calculation to go by. */
  reDispense: (options: { dispensingCheckDetail: ReDispenseCheckDetail }): Promise<ReDispenseCheckDetail | undefined> =>
    openLate(
      () => import("../../dialogs/dispensing-re-send-dialog"),
      ({ DispensingReSendDialog }) => DispensingReSendDialog.show(options),
    ),
};
