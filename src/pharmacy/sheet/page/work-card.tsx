/*
 * Draws the card about the work on a sheet: who dispenses it, which checks are done, and which
 * forms need processing. While the sheet is open, the dispensers are the current selection and can
 * be changed by a tap; afterwards they are the recorded ones. The checks and their undo come from
 * checksOf, and both undo and selection go back to the bloc as requests.
 */
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { StatusTag } from "@/base-ui/views/status-mark";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DrugInvoicePageBloc } from "../bloc/drug-invoice-page-bloc";
import { SearchDispenserPage } from "../search-dispenser-page";
import { checksOf } from "./sheet-actions";
import { useSheetBloc } from "./sheet-context";

/** The card with the employees who work on the sheet, and its checks. */
export function WorkCard(): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const { invoiceDetail: sheet } = state;
  const checks = checksOf(state);
  const { dispensingForms: forms = [] } = sheet ?? {};
  const processed = forms.filter((form) => form.needsProcessing);
  // Counts all Chinese prescriptions, not just the processed ones. With exactly one it is clear
  // which is meant; with two, each processing line starts with the title of its form.
  const isOnlyFormula = forms.filter((form) => form.isChinesePrescription).length === 1;
  const isOpen = !!sheet?.isWaiting && state.canEditPage;
  // Before dispensing, the names exist just as a selection in the state; the sheet itself names
  // the employees afterwards.
  const names = isOpen
    ? state.selectDispenser.map(({ employeeName }) => employeeName)
    : (sheet?.dispensedByEmployee?.map(({ name }) => name) ?? []);
  // An open sheet keeps the card even without names, as the dispensers are chosen there.
  if (!isOpen && names.length + checks.length + processed.length === 0) return null;
  // The undo method is called on the bloc itself, so that it keeps its this.
  return (
    <SheetCard>
      {(isOpen || names.length > 0) && (
        <MedicalRecordItem
          title="发药人"
          content={names.join("、")}
          onClick={isOpen ? () => void chooseDispensers(bloc) : undefined}
        />
      )}
      {checks.map(({ title, isDone, undo }) => (
        <MedicalRecordItem
          key={title}
          title={title}
          content={isDone ? `已${title}` : `待${title}`}
          contentColor={isDone ? undefined : Colors.Y2}
          afterContent={undo && <TextButton text={`取消${title}`} onClick={() => bloc[undo]()} />}
        />
      ))}
      {processed.map((form) => (
        <MedicalRecordItem
          key={form.id}
          title="加工"
          content={joinTexts([!isOnlyFormula && sheet?.titleOf(form), processingText(form)])}
          afterContent={
            <StatusTag text={form.isProcessed ? "已加工" : "待加工"} color={form.isProcessed ? undefined : Colors.Y2} />
          }
        />
      ))}
    </SheetCard>
  );
}

/**
 * Opens the search page with the present selection and waits for the answer. Leaving without a
 * result keeps the selection as it was.
 */
async function chooseDispensers(bloc: DrugInvoicePageBloc): Promise<void> {
  const { drugDoctorList, selectDispenser } = bloc.currentState;
  const chosen = await SearchDispenserPage.show({ employeeList: drugDoctorList, combineEmployeeInfo: selectDispenser });
  if (chosen) bloc.requestConfirmSelectDispenser(chosen);
}

/**
 * A form without a process name reads 加工, and the time of collection is added just if one is set.
 */
const processingText = (form: DispensingForm): string =>
  joinTexts([form.processName || "加工", !!form.takeMedicationTime && `${form.displayWithdrawalTimeStr}取药`]);

/**
 * The button is dp44 high for tapping, but its negative margins of dp11 above and below leave dp22
 * in the layout, so the line doesn't grow.
 */
const TextButton = ({ text, onClick }: { text: string; onClick(): void }): ReactNode => (
  <KivButton
    text={text}
    textStyle={TextStyles.t14NM}
    style={{
      height: Sizes.dp44,
      marginVertical: -Sizes.dp11,
      marginRight: -Sizes.dp8,
      padding: 0,
      paddingHorizontal: Sizes.dp8,
    }}
    onClick={onClick}
  />
);
