import type { DialogIndex } from "@/base-ui/dialog/confirm-dialog";
import { openedOnce } from "@/base-ui/navigator/opened-once";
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

const stepDialogs = async () => (await import("../../dialogs/pharmacy-dialog")).PharmacyDialog;

/** The pages and dialogs that the dispensing sheet opens. Each answers nothing when it is closed. */
export const sheetPages = openedOnce({
  /** Takes medicines back. Answers undefined if none were returned. */
  refund: async (options: DrugRefundOptions): Promise<unknown> =>
    (await import("../../dialogs/drug-refund-dialog")).createDrugRefundNewDialog(options),
  audit: async (options: StepOptions): Promise<StepChoice | undefined> => (await stepDialogs()).show(options),
  compound: async (options: StepOptions): Promise<StepChoice | undefined> =>
    (await stepDialogs()).showCompoundDialog(options),
  process: async (options: StepOptions): Promise<StepChoice | undefined> =>
    (await stepDialogs()).showProcessedDialog(options),
  /** Asks which of the chosen lines are sent with the parcel. */
  deliveryItems: async (options: { dispenseDetail: DispensingSheet }): Promise<DispensingForm[] | undefined> =>
    (await import("../../dialogs/select-drug-delivery-items-dialog")).SelectDrugDeliveryItemsDialog.show(options),
  confirmDelivery: async (options: DeliveryConfirmationOptions): Promise<DialogIndex | undefined> =>
    (await stepDialogs()).showDeliveryConfirmationDialog(options),
  /** Answers the calculation to go by. */
  reDispense: async (options: {
    dispensingCheckDetail: ReDispenseCheckDetail;
  }): Promise<ReDispenseCheckDetail | undefined> =>
    (await import("../../dialogs/dispensing-re-send-dialog")).DispensingReSendDialog.show(options),
});
