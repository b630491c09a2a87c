/*
 * Shows what the prescription review objected to, and offers the remedies that are possible on the
 * spot. Findings that pass are dropped; each of the others is traced to its form on the sheet, and
 * if that form may still be changed, the finding gets a button that sets the prescription type.
 * Otherwise it is only shown. A last panel asks for the doctor's second signature when the state
 * calls for it. All actions are requests to the sheet's BLoC.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { Toast } from "@/base-ui/toast/toast";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { type VerifyItem, VerifyItemDetail } from "@/outpatient/data/prescription/prescription-review";
import { VerifyLevel } from "@/outpatient/data/reference/cdss-codes";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { formsNamed } from "../../orders/sheet-orders";
import { canChange } from "./prescription-sections";
import { useSheetBloc } from "./sheet-context";

interface HandlePanelProps {
  children: ReactNode;
  /** the action below what was found */
  handleText: string;
  /** greys the action out: it has been done */
  disable?: boolean | undefined;
  onHandle: () => void;
}

/**
 * Wraps what was found and puts one action under it. The disable flag changes only the style of
 * the action's text.
 */
const HandlePanel = ({ children, handleText, disable, onHandle }: HandlePanelProps): ReactNode => (
  <View style={{ marginVertical: Sizes.dp4, borderRadius: Sizes.dp4, backgroundColor: Colors.Y4 }}>
    <View style={{ padding: Sizes.dp10 }}>{children}</View>
    <KivView style={{ ...KIVStyles.centerChild, ...KIVStyles.topLine, height: Sizes.dp40 }} onClick={onHandle}>
      <KivText style={disable ? TextStyles.t16NT2 : TextStyles.t16NM}>{handleText}</KivText>
    </KivView>
  </View>
);

/**
 * A finding points to its form by the name of a group and a place in it: index 1 means the second
 * form, and a missing index the first. The result is undefined if the sheet has no such group or
 * place.
 */
const formOf = (sheet: OutpatientInvoiceDetail, { prescriptionName, index = 0 }: VerifyItemDetail) =>
  formsNamed(sheet, prescriptionName)?.[index];

/** Whether the prescription has the type that its controlled medicine needs. */
export const hasRightType = (sheet: OutpatientInvoiceDetail, detail: VerifyItemDetail): boolean =>
  formOf(sheet, detail)?.psychotropicNarcoticType === detail.psychotropicNarcoticType;

/**
 * Only forbid is red. The passing level never gets here, as AIJudge filters it out first.
 */
const levelColors = (level: VerifyLevel): string => (level === VerifyLevel.forbid ? Colors.R2 : Colors.Y2);

/**
 * The level must have an entry in nameMaps: the exclamation mark only quiets the type check, it
 * supplies no text.
 */
const Finding = ({ finding }: { finding: VerifyItem }): ReactNode => (
  <View style={{ flexDirection: "row", alignItems: "flex-start", gap: Sizes.dp8, paddingVertical: Sizes.dp4 }}>
    <View style={{ paddingTop: Sizes.dp1 }}>
      <StatusTag text={VerifyLevel.nameMaps[finding.mapToVerifyLevel]!} color={levelColors(finding.mapToVerifyLevel)} />
    </View>
    <KivText style={[TextStyles.t14NT1, { flex: 1 }]}>{finding.reasonText}</KivText>
  </View>
);

/** What the prescription review has found, and what can be done about it at once. */
export function AIJudge(): ReactNode {
  const bloc = useSheetBloc();
  const { currentState: state } = bloc;
  const { aiVerify, detailData, notLockingIsEditing, needDoubleSign } = state;
  // Before a review has come in there is no data, which gives an empty list and so no card.
  const findings = (aiVerify?.data ?? []).filter(({ mapToVerifyLevel }) => mapToVerifyLevel !== VerifyLevel.pass);
  // Without findings the whole card is left out, so the panel for the second signature appears
  // only together with at least one finding.
  if (!detailData || findings.length === 0) return null;
  const details = (
    <KivText
      style={[TextStyles.t14NM, { paddingVertical: Sizes.dp10 }]}
      onClick={() => bloc.requestViewAiVerifyResult()}
    >
      查看详情
    </KivText>
  );
  // The signature needs a doctor, so a sheet without one gets a warning and no request is sent.
  const sign = () => {
    if (!detailData.doctorId) void Toast.show("请选择医生", { warning: true });
    else bloc.requestViewAiVerifyDoubleSignResult(needDoubleSign);
  };
  return (
    <SheetCard title="处方审核" tools={details}>
      <View scrollName={OutpatientContentRefKey.review} />
      <View style={{ paddingVertical: Sizes.dp6 }}>
        {findings.map((finding, index) => {
          const { detail } = finding;
          // All three must hold: a detail of the right class, the name of the prescription and the
          // type to set. Keep this and detail as constants, since TypeScript then carries the
          // instanceof check over to the later uses of detail.
          const canSetType =
            detail instanceof VerifyItemDetail && detail.prescriptionName && detail.psychotropicNarcoticType;
          const form = canSetType && formOf(detailData, detail);
          // Covers three cases at once: no type to set, a form that is no longer on the sheet, and
          // one that is locked or paid. The finding stays visible in each of them, just without
          // the button.
          if (!form || !canChange(state, form)) return <Finding key={index} finding={finding} />;
          return (
            <HandlePanel
              key={index}
              handleText="快速设置"
              disable={hasRightType(detailData, detail)}
              onHandle={() => bloc.requestChangePrescriptionType(detail)}
            >
              <Finding finding={finding} />
            </HandlePanel>
          );
        })}
        {notLockingIsEditing && needDoubleSign && (
          <HandlePanel handleText="双签确认" onHandle={sign}>
            <KivText style={TextStyles.t14NT1}>处方存在用药风险，继续使用须医生再次签名</KivText>
          </HandlePanel>
        )}
      </View>
    </SheetCard>
  );
}
