/*
 * Shows the products of all forms as one card with one total. The forms are flattened into pairs
 * of a line and its form, because the form is still needed for each row: it carries the charge
 * status and decides whether the line is open. A tap on an open line hands that line to the BLoC's
 * requestAddProduct.
 */
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { StatusTag } from "@/base-ui/views/status-mark";
import { ToothCross } from "@/base-ui/widgets/tooth/tooth-cross";
import { add } from "@/data/goods/quantities";
import type { PrescriptionFormItem, PrescriptionProductForm } from "@/outpatient/data/prescription/prescription-forms";
import { Colors } from "@/theme/colors";
import { amountOf, productNoteText } from "../../orders/line-texts";
import { isOpenLine } from "../../utils/expected-prices";
import { LineRow, takenOutText } from "./prescription-lines";
import { ChargeTag, Price } from "./prescription-sections";
import { useSheetBloc } from "./sheet-context";

/**
 * What happened to the line itself outranks the state of its form, so a line that was taken out
 * never shows the charge tag. An open line needs no mark at all.
 */
function marksOf(form: PrescriptionProductForm, line: PrescriptionFormItem): ReactNode {
  const takenOut = takenOutText(line);
  if (takenOut) return <StatusTag text={takenOut} color={Colors.R2} />;
  return isOpenLine(form, line) ? null : <ChargeTag form={form} />;
}

/** Treatments, examinations, materials and other goods. The service keeps a form for each kind, the doctor has one list. */
export function ProductForms({ forms = [] }: { forms: PrescriptionProductForm[] | undefined }): ReactNode {
  const bloc = useSheetBloc();
  // A row reacts to a tap only if both tests pass: canChange for the sheet and the whole form,
  // isOpenLine for the single line.
  const state = bloc.currentState;
  // Forms without items add no pairs, so the check below also covers a sheet whose forms are all
  // empty.
  const lines = forms.flatMap((form) => (form.productFormItems ?? []).map((line) => ({ form, line })));
  if (lines.length === 0) return null;
  // unpaid products can be changed even when nothing can be added any more
  const canChange = (form: PrescriptionProductForm) =>
    state.notLockingIsEditing && !state.orderIsLocking && state.isFormOpen(form);
  // Adds up the totals of the forms, not the prices of the lines shown.
  const total = add(...forms.map(({ displayTotalPrice }) => displayTotalPrice));
  return (
    <SheetCard title="诊疗项目" tools={state.showTotalPrice && <Price price={total} />}>
      {lines.map(({ form, line }, index) => (
        <LineRow
          key={line.keyId ?? index}
          line={line}
          isFirst={index === 0}
          note={productNoteText(line)}
          amount={amountOf(line)}
          marks={marksOf(form, line)}
          onClick={canChange(form) && isOpenLine(form, line) ? (item) => bloc.requestAddProduct({ item }) : undefined}
        >
          {line.toothNos?.length ? (
            <ToothCross toothNos={line.toothNos} width={state.toothNosMaxWidthWithProduct} />
          ) : null}
        </LineRow>
      ))}
    </SheetCard>
  );
}
