import type { DialogIndex } from "@/base-ui/dialog/confirm-dialog";
import type { Employee } from "@/data/employee";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingSheet } from "../../data/dispensing-sheet";
import type { ReDispenseCheckDetail } from "../../data/re-dispense-records";
import type { DrugRefundOptions } from "../../dialogs/drug-refund-bloc";
import type { DeliveryConfirmationOptions } from "../../dialogs/pharmacy-dialog";

/** A step for some of the sheet's prescriptions. */
export interface StepOptions {
  invoiceDetail: DispensingSheet;
  /** All prescriptions pass it together. */
  isWholeSheetOperateEnabled: boolean;
  /** who may be named */
  employeeList: readonly Employee[];
}

export interface StepChoice {
  /** as they were chosen, with the time at which the patient fetches each */
  forms: DispensingForm[];
  operatorIds: string[];
}

const stepDialogs = async () => (await import("../../dialogs/pharmacy-dialog")).PharmacyDialog;

/** The pages and dialogs that the dispensing sheet opens. Each answers nothing when it is closed. */
export const sheetPages = {
  /** Takes medicines back, and answers anything once some came. */
  refund: async (options: DrugRefundOptions): Promise<unknown> =>
    (await import("../../dialogs/drug-refund-dialog")).createDrugRefundNewDialog(options),
  audit: async (options: StepOptions): Promise<StepChoice | undefined> => (await stepDialogs()).show(options),
  compound: async (options: StepOptions): Promise<StepChoice | undefined> =>
    (await stepDialogs()).showCompoundDialog(options),
  process: async (options: StepOptions): Promise<StepChoice | undefined> =>
    (await stepDialogs()).showProcessedDialog(options),
  /** Which of the chosen lines go into the parcel now. */
  deliveryItems: async (options: { dispenseDetail: DispensingSheet }): Promise<DispensingForm[] | undefined> =>
    (await import("../../dialogs/select-drug-delivery-items-dialog")).SelectDrugDeliveryItemsDialog.show(options),
  confirmDelivery: async (options: DeliveryConfirmationOptions): Promise<DialogIndex | undefined> =>
    (await stepDialogs()).showDeliveryConfirmationDialog(options),
  /** Answers the calculation to go by. */
  reDispense: async (options: {
    dispensingCheckDetail: ReDispenseCheckDetail;
  }): Promise<ReDispenseCheckDetail | undefined> =>
    (await import("../../dialogs/dispensing-re-send-dialog")).DispensingReSendDialog.show(options),
};
