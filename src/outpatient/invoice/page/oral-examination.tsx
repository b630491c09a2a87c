/*
 * Turns the stored text of an oral examination, a JSON list of findings, into a wrapping row of
 * tooth crosses and descriptions.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { ToothCross } from "@/base-ui/widgets/tooth/tooth-cross";
import type { OralExaminationItem } from "@/data/medical-record/record-parts";
import { toothNosOf } from "@/data/medical-record/tooth-positions";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** Findings, each behind the teeth that have it. */
export function OralExamination({ text }: { text: string }): ReactNode {
  // The text is parsed in each drawing; nothing is kept between them.
  const findings = StringUtils.jsonList<OralExaminationItem>(text);
  return (
    <View style={{ flexDirection: "row", flexWrap: "wrap", alignItems: "center", rowGap: Sizes.dp4 }}>
      {findings.map((finding, index) => {
        // A finding without teeth gets no cross, only its words. Descriptions within one finding
        // are joined by a plain comma, and a full-width one follows each finding but the last: [a,
        // b] and [c] read as "a,b，" and "c". The key can be the index because the list is only
        // displayed.
        const toothNos = toothNosOf(finding);
        return (
          <View key={index} style={{ flexDirection: "row", alignItems: "center", maxWidth: "100%" }}>
            {toothNos.length > 0 && <ToothCross toothNos={toothNos} />}
            <KivText style={[TextStyles.t16NT1, { flexShrink: 1 }]}>
              {(finding.describes ?? []).join(",") + (index < findings.length - 1 ? "，" : "")}
            </KivText>
          </View>
        );
      })}
    </View>
  );
}
