/*
 * Draws three cards of the execution form: who did what, the switches for the effect, and care at
 * home. The cards hold no state of their own. They read the bloc's current state, and each tap
 * goes back as a request, whose result shows with the next state.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { RadioButtonGroup } from "@/base-ui/settings/radio-box";
import { KivText } from "@/base-ui/views/kiv-text";
import { MoneyRow } from "@/charge/pay/money-row";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { type ExecuteProductMap, isChecked, rowsOf } from "../execute-sheet/execute-choice";
import type { ExecutedLine } from "../records/executed-items";
import type { PatientOrderExecutePageBloc } from "./patient-order-execute-page-bloc";

interface CardProps {
  bloc: PatientOrderExecutePageBloc;
}

/**
 * Turns each checked row into one line. A row's items are joined into one name, while the id comes
 * from its first item and the count from its first usage, so a row needs at least one of both. A
 * first usage with count 2 shows as "2次".
 */
export const chosenLines = (choice: ExecuteProductMap): ExecutedLine[] =>
  rowsOf(choice)
    .filter(isChecked)
    .map(({ items, usages }) => ({
      id: items[0]!.compareKey(),
      name: items.map(({ displayName, teethText }) => joinTexts([displayName, teethText])).join("、"),
      count: `${usages[0]!.count}次`,
    }));

/** The card with the executed items and the people who did them. */
export function ExecutionCard({ bloc, lines }: CardProps & { lines: readonly ExecutedLine[] }): ReactNode {
  // Without shouldChange, the rows for executors and items get no onClick and can only be read;
  // the comment can be changed in either case.
  const { executors, shouldChange, effectComment } = bloc.currentState;
  return (
    <SheetCard>
      <MedicalRecordItem
        title="执行人"
        content={executors.map(({ name }) => name).join("、")}
        onClick={shouldChange ? () => bloc.requestChangeExecutor() : undefined}
      />
      <MedicalRecordItem
        title="执行项目"
        contentView={
          <View style={{ gap: Sizes.dp8 }}>
            {lines.map(({ id, name, count }) => (
              <View key={id} style={{ flexDirection: "row", gap: Sizes.dp12 }}>
                <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{name}</KivText>
                <KivText style={TextStyles.t16NT1}>{count}</KivText>
              </View>
            ))}
          </View>
        }
        onClick={shouldChange ? () => bloc.requestChangeExecuteProduct() : undefined}
      />
      <MedicalRecordItem title="备注" content={effectComment} onClick={() => bloc.requestModifyEffectContent()} />
    </SheetCard>
  );
}

/** The card with the switches for describing the effect and showing it to the patient. */
export function RecordCard({ bloc }: CardProps): ReactNode {
  // The switches don't pass on their new value. The bloc flips its own, and `checked` follows with
  // the next state.
  const { effectStatus, showPatientVisibleSwitch, effectVisibleForPatientStatus } = bloc.currentState;
  return (
    <SheetCard>
      <MoneyRow title="执行记录">
        <KivSwitch checked={effectStatus} onChange={() => bloc.requestChangeEffectStatus()} />
      </MoneyRow>
      {showPatientVisibleSwitch && (
        <MoneyRow title="执行记录患者可见">
          <KivSwitch
            checked={effectVisibleForPatientStatus}
            onChange={() => bloc.requestChangeEffectVisibleForPatientStatus()}
          />
        </MoneyRow>
      )}
    </SheetCard>
  );
}

/**
 * The labels also serve as the values by which the radio buttons know the picked one.
 */
const [atHome, inClinic] = ["上门护理", "店内护理"];

/**
 * Whether long-term care was given at the patient's home, and where. If the effect is described, the place is always
 * recorded; otherwise only care at home.
 */
export function HomeCareCard({ bloc }: CardProps): ReactNode {
  // The rows for address and times appear under the same condition under which missingOf demands
  // them and effectOf sends them. A time that isn't chosen yet leaves its row empty.
  const { effectStatus, needHomeCare, homeCareAddress, homeCareStartTime, homeCareEndTime } = bloc.currentState;
  // Serves the radio buttons and the switch alike, since both choose between two states. What the
  // control reports is ignored, so a third way of care would need the picked label here.
  const toggle = () => bloc.requestChangeNeedHomeCareEffectStatus();
  return (
    <SheetCard>
      {effectStatus ? (
        <MoneyRow title="执行方式">
          <RadioButtonGroup labels={[atHome, inClinic]} picked={needHomeCare ? atHome : inClinic} onChanged={toggle} />
        </MoneyRow>
      ) : (
        <MoneyRow title="上门护理记录">
          <KivSwitch checked={needHomeCare} onChange={toggle} />
        </MoneyRow>
      )}
      {needHomeCare && (
        <>
          <MedicalRecordItem
            title="上门地址"
            content={homeCareAddress}
            onClick={() => bloc.requestModifyHomeCareAddress()}
          />
          <MedicalRecordItem
            title="开始时间"
            content={homeCareStartTime?.format("yyyy-MM-dd HH:mm")}
            onClick={() => bloc.requestModifyHomeCareStartTime()}
          />
          <MedicalRecordItem
            title="结束时间"
            content={homeCareEndTime?.format("yyyy-MM-dd HH:mm")}
            onClick={() => bloc.requestModifyHomeCareEndTime()}
          />
        </>
      )}
    </SheetCard>
  );
}
