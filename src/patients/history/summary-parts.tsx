/*
 * Provides the stateless headings, paragraphs and label-value rows from which the summaries are
 * composed.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** Components for the summaries in this folder. */
export const SummaryTitle = ({ title }: { title: string }): ReactNode => (
  <KivText style={TextStyles.t14MT1}>{title}</KivText>
);

export const SummaryText = ({ text }: { text: string | undefined }): ReactNode => (
  <KivText style={TextStyles.t14NT2}>{text}</KivText>
);

/**
 * Only a plain string gets the right-aligned text that may shrink, so that a long value wraps
 * beside its label. Other children, such as a picture list, are placed as they are, and an
 * undefined child leaves just the label.
 */
export const SummaryRow = ({ title, children }: { title: string; children?: ReactNode }): ReactNode => (
  <View style={{ flexDirection: "row", justifyContent: "space-between", gap: Sizes.dp12 }}>
    <KivText style={TextStyles.t14NT2}>{title}</KivText>
    {typeof children === "string" ? (
      <KivText style={[TextStyles.t14NT2, { flexShrink: 1, textAlign: "right" }]}>{children}</KivText>
    ) : (
      children
    )}
  </View>
);
