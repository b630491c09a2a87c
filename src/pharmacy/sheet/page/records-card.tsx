/*
 * Draws two cards of a dispensing sheet: the doctor's advice, and the history of operations. Both
 * read the bloc's current state and disappear if there is nothing to show. The history is folded
 * or unfolded by a flag in the bloc, so a tap sends a request and the next state brings the new
 * look. Folded, it sums up the first record; unfolded, it lists each record with its medicines.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import type { DrugOperationRecord, DrugOperationRecordDetail } from "../../data/operation-records";
import { useSheetBloc } from "./sheet-context";

/** The doctor's advice to the patient. */
export function DoctorAdviceSection(): ReactNode {
  const { doctorAdvice } = useSheetBloc().currentState.invoiceDetail ?? {};
  if (!doctorAdvice) return null;
  return (
    <SheetCard title="医嘱事项">
      <KivText style={[TextStyles.t16NT1, { paddingVertical: Sizes.dp11 }]}>
        {StringUtils.readable(doctorAdvice)}
      </KivText>
    </SheetCard>
  );
}

/** The medicines of an operation, with one line for each prescription. */
export const otherSourceFormTypeContent = ({ forms = [] }: DrugOperationRecordDetail): string =>
  forms.map((form) => form.defaultSourceForm).join("");

/** What was done to the sheet, the latest first. */
export function OperationRecordsSection(): ReactNode {
  const bloc = useSheetBloc();
  const { operationRecords, operationRecordsSelected: isUnfolded } = bloc.currentState;
  // This check also makes the non-null assertion on the latest record below valid.
  if (operationRecords.length === 0) return null;
  // Relies on the order of the records in the state; nothing is sorted here.
  const [latest] = operationRecords;
  // While the list is unfolded, the title line reads 收起 in place of the summary, as the latest
  // record then appears as the first row.
  return (
    <SheetCard>
      <MedicalRecordItem
        title="操作记录"
        content={isUnfolded ? "收起" : summaryOf(latest!)}
        onClick={() => bloc.requestChangeOperationRecordsStatus(!isUnfolded)}
      />
      {isUnfolded && operationRecords.map((record) => <RecordRow key={record.id} record={record} />)}
    </SheetCard>
  );
}

/**
 * Gives for example 05-03 09:05, a space, the operator's name and the content directly after it.
 * The year is left out, and a missing part adds no placeholder.
 */
const summaryOf = ({ created, operatorName = "", content = "" }: DrugOperationRecord): string =>
  `${created?.format("MM-dd HH:mm") ?? ""} ${operatorName}${content}`;

function RecordRow({ record }: { record: DrugOperationRecord }): ReactNode {
  // The texts of the forms are joined without a separator, so breaks between prescriptions have to
  // be part of those texts. Trimming comes last to remove breaks left at the ends; if nothing
  // remains, the line is omitted below.
  const detail = record.detail && StringUtils.stringBr2N(otherSourceFormTypeContent(record.detail)).trim();
  return (
    <View style={{ ...KIVStyles.topLine, paddingVertical: Sizes.dp8 }}>
      <View style={{ flexDirection: "row", gap: Sizes.dp8 }}>
        <KivText
          style={[TextStyles.t16NT1, { flex: 1 }]}
        >{`${record.content ?? ""}　${record.operatorName ?? ""}`}</KivText>
        <KivText style={[TextStyles.t14NT3, { lineHeight: Sizes.dp22 }]}>
          {record.created?.format("MM-dd HH:mm")}
        </KivText>
      </View>
      {detail ? <KivText style={TextStyles.t14NT2}>{detail}</KivText> : null}
    </View>
  );
}
