/*
 * Turns the answer of the prescription review into a bottom sheet. The dialog takes the findings
 * out of the answer and draws one block for each, in the order received; a block gets its tag from
 * the finding's level and its texts from the finding's detail, which can be a structured
 * explanation or a bare text. Nothing is kept between calls.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import {
  type OutpatientInvoiceVerifyRsp,
  type VerifyItem,
  VerifyItemDetail,
} from "@/outpatient/data/prescription/prescription-review";
import { VerifyLevel } from "@/outpatient/data/reference/cdss-codes";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/**
 * Levels other than forbid and caution give undefined, so StatusTag gets no colour from here for
 * them.
 */
const levelColor = (level: VerifyLevel): string | undefined =>
  level === VerifyLevel.forbid ? Colors.R2 : level === VerifyLevel.caution ? Colors.Y2 : undefined;

/** The reason for a finding, and what can be done about it. */
function explanationOf({ detail }: VerifyItem): [text: string, more: string[]] {
  // A detail without structure is itself the explanation: "x" gives ["x", []], and a missing
  // detail gives an empty text without further lines.
  if (!(detail instanceof VerifyItemDetail)) return [detail ?? "", []];
  const { reason, western } = detail;
  const { mechanism, measures } = western ?? {};
  // The first choice uses || so that an empty reason also falls through to displayErrorInfo. A
  // missing mechanism or measure is dropped by the filter: with measures alone, the list holds
  // just the 建议 line.
  return [
    reason || western?.displayErrorInfo || "",
    [mechanism && `机制：${mechanism}`, measures && `建议：${measures}`].filter((text) => !!text) as string[],
  ];
}

function Finding({ finding, isFirst }: { finding: VerifyItem; isFirst: boolean }): ReactNode {
  const level = finding.mapToVerifyLevel;
  const [text, more] = explanationOf(finding);
  return (
    <View
      style={{
        ...(!isFirst && KIVStyles.topLine),
        marginLeft: Sizes.listHorizontalMargin,
        paddingRight: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp12,
        gap: Sizes.dp4,
      }}
    >
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
        <StatusTag text={VerifyLevel.nameMaps[level]!} color={levelColor(level)} />
        <KivText style={TextStyles.t14NT2}>{finding.cnName}</KivText>
      </View>
      <KivText style={TextStyles.t16NT1}>{text}</KivText>
      {more.map((line) => (
        <KivText key={line} style={TextStyles.t14NT2}>
          {line}
        </KivText>
      ))}
    </View>
  );
}

/** All that the prescription review has found, with its reasons. */
export class OutpatientAiVerifyDialog {
  /**
   * Without an answer or without data the list is empty, and the sheet still opens with its title
   * bar.
   */
  static show(aiVerify: OutpatientInvoiceVerifyRsp | undefined): Promise<unknown> {
    const findings = aiVerify?.data ?? [];
    return showBottomSheet(
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1 }}>
        {BottomSheetHelper.createTitleBar("处方审核", true)}
        <KivScrollView>
          {findings.map((finding, index) => (
            <Finding key={index} finding={finding} isFirst={index === 0} />
          ))}
        </KivScrollView>
        <SafeAreaBottomView />
      </View>,
    );
  }
}
