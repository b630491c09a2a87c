import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import type { Employee } from "@/data/employee";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import type { Patient } from "@/data/patient/patient";
import { notBuiltYet } from "@/outpatient/invoice/bloc/not-built-yet";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingSheet } from "../../data/dispensing-sheet";
import type { ReDispenseCheckDetail } from "../../data/re-dispense-records";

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

/** The pages and dialogs that the dispensing sheet opens. Each answers nothing when it is closed. */
export const sheetPages = {
  /** Takes medicines back, and answers anything once some came. */
  refund: async (options: { invoiceDetail: DispensingSheet; isWholeSheetOperateEnabled: boolean }): Promise<unknown> =>
    (await import("../../dialogs/drug-refund-dialog")).createDrugRefundNewDialog(options),
  audit: (_options: StepOptions): Promise<StepChoice | undefined> => notBuiltYet("审方"),
  compound: (_options: StepOptions): Promise<StepChoice | undefined> => notBuiltYet("调配"),
  process: (_options: StepOptions): Promise<StepChoice | undefined> => notBuiltYet("加工"),
  /** Which of the chosen lines go into the parcel now. */
  deliveryItems: async (options: { dispenseDetail: DispensingSheet }): Promise<DispensingForm[] | undefined> =>
    (await import("../../dialogs/select-drug-delivery-items-dialog")).SelectDrugDeliveryItemsDialog.show(options),
  /** `dispensingForms`: what the patient gets of the visit's other sheets. */
  confirmDelivery: (_options: {
    patient: Patient | undefined;
    deliveryInfo: DeliveryInfo | undefined;
    dispensingForms: readonly DispensingSheet[];
  }): Promise<DialogIndex | undefined> => showQueryDialog("是否完成发货？"),
  /** Answers the calculation to go by. */
  reDispense: async ({
    dispensingCheckDetail,
  }: {
    dispensingCheckDetail: ReDispenseCheckDetail;
  }): Promise<ReDispenseCheckDetail | undefined> =>
    (await showQueryDialog("是否需要重新发药？")) === DialogIndex.positive ? dispensingCheckDetail : undefined,
};
