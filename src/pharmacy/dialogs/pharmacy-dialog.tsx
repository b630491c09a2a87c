/*
 * Opens the bottom sheets for auditing, preparing and processing prescriptions, and the question
 * asked before a shipment is completed. The three steps share showStep and differ in which forms
 * count as waiting, in what a row shows in addition, and in whether one or several people can be
 * named. The methods return what was chosen and leave acting on it to the caller.
 */
import { type DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { SingleSelectionDialog } from "@/base-ui/widgets/selection/single-selection-dialog";
import type { Employee } from "@/data/employee";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import type { Patient } from "@/data/patient/patient";
import type { DispensingForm } from "../data/dispensing-form";
import type { DispensingSheet } from "../data/dispensing-sheet";
import { AuditedStatus, ProcessedStatus } from "../data/pharmacy-codes";
import type { StepChoice, StepOptions } from "../sheet/bloc/sheet-pages";
import { SearchDispenserPage } from "../sheet/search-dispenser-page";
import { CompleteShipmentConfirmationView } from "./complete-shipment-confirmation-view";
import { type PharmacyDialogContentProps, PharmacyDialogContentView } from "./pharmacy-dialog-content-view";

export interface DeliveryConfirmationOptions {
  patient: Patient | undefined;
  deliveryInfo: DeliveryInfo | undefined;
  /** the visit's other medicines */
  dispensingForms: readonly DispensingSheet[];
}

/**
 * Takes the sheet out of the options, because the view gets only the forms that isWaiting accepts
 * and a function for their titles. A sheet without forms gives an empty list.
 */
function showStep(
  step: string,
  { invoiceDetail, ...options }: StepOptions,
  isWaiting: (form: DispensingForm) => boolean,
  {
    isForSeveral,
    ...more
  }: { isForSeveral?: boolean } & Pick<PharmacyDialogContentProps, "hasPickUpTime" | "summaryOf"> = {},
): Promise<StepChoice | undefined> {
  const { employeeList } = options;
  return showBottomSheet<StepChoice>(
    <PharmacyDialogContentView
      {...{ step, ...more, ...options }}
      forms={invoiceDetail.dispensingForms?.filter(isWaiting) ?? []}
      titleOf={(form) => invoiceDetail.titleOf(form)}
      chooseOperators={(role, chosen) =>
        isForSeveral
          ? SearchDispenserPage.show({ employeeList, combineEmployeeInfo: chosen, role })
          : chooseOne(role, employeeList, chosen)
      }
    />,
  );
}

/**
 * Wraps the dialog for a single choice so that it answers with a list, as the search page for
 * several people does. Only the first of the employees chosen so far is marked, and -1 marks none.
 * The mark is found by identity, so that employee has to be an object from the list.
 */
async function chooseOne(
  title: string,
  list: readonly Employee[],
  [chosen]: readonly Employee[],
): Promise<readonly Employee[] | undefined> {
  // Stays undefined if the dialog ends without a selection, which tells the content view to keep
  // its operators.
  let answer: Employee[] | undefined;
  await SingleSelectionDialog({
    list,
    title,
    filed: "employeeName",
    initIndex: chosen ? list.indexOf(chosen) : -1,
    onSelected: (index) => {
      answer = [list[index]!];
    },
  });
  return answer;
}

/** A prescription can be prepared once it is audited. */
const matches =
  (matchStatus: AuditedStatus) =>
  ({ auditedStatus }: DispensingForm): boolean =>
    auditedStatus === matchStatus;

/** The dialogs of a dispensing sheet, for its steps and for sending a parcel. */
export class PharmacyDialog {
  static show(options: StepOptions): Promise<StepChoice | undefined> {
    return showStep("审方", options, matches(AuditedStatus.wait));
  }

  /**
   * Works on forms whose audit is finished, so a form that show still offers for auditing can't
   * appear here.
   */
  static showCompoundDialog(options: StepOptions): Promise<StepChoice | undefined> {
    return showStep("调配", options, matches(AuditedStatus.finish), {
      isForSeveral: true,
      summaryOf: (form) => form.__formCompoundSummaryInfo,
    });
  }

  /**
   * Goes by the processing status alone and doesn't look at the audit. It is the one step that
   * asks for a collection time.
   */
  static showProcessedDialog(options: StepOptions): Promise<StepChoice | undefined> {
    const isWaiting = (form: DispensingForm) => form.processedStatus === ProcessedStatus.wait;
    return showStep("加工", options, isWaiting, { hasPickUpTime: true });
  }

  static showDeliveryConfirmationDialog(options: DeliveryConfirmationOptions): Promise<DialogIndex | undefined> {
    const { patient, deliveryInfo, dispensingForms } = options;
    const content = (
      <CompleteShipmentConfirmationView
        patient={patient}
        deliveryInfo={deliveryInfo}
        otherDispensingSheets={dispensingForms}
      />
    );
    return showQueryDialog("是否完成发货？", content);
  }
}
