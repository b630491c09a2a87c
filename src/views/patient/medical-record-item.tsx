import { View } from "@host";
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface MedicalRecordItemProps {
  title: string;
  content?: string | undefined;
  /** a warning in the text itself */
  contentColor?: string | undefined;
  /** in place of the text */
  contentView?: ReactNode;
  /** a mark at the right end of the text */
  afterContent?: ReactNode;
  /** must be filled in, and isn't */
  error?: boolean | undefined;
  /** the name by which the page scrolls to the row */
  scrollName?: string | undefined;
  onClick?: (() => void) | undefined;
}

/** four characters, and the gap to the value */
const labelWidth = pxToDp(76);

/** A row of the medical record: label, text, and an arrow when a tap edits it. */
export function MedicalRecordItem(props: MedicalRecordItemProps): ReactNode {
  const { title, content, contentColor = Colors.T1, contentView, afterContent, error, scrollName, onClick } = props;
  return (
    <KivButton
      airTestKey={title}
      scrollName={scrollName}
      pressColor={Colors.buttonPressed}
      onClick={onClick}
      style={{
        flexDirection: "row",
        alignItems: "flex-start",
        justifyContent: "flex-start",
        minHeight: Sizes.dp44,
        // the pressed row reaches from edge to edge of its card
        marginHorizontal: -Sizes.dp12,
        padding: 0,
        paddingHorizontal: Sizes.dp12,
        paddingVertical: Sizes.dp11,
        borderRadius: 0,
      }}
    >
      <KivText style={[TextStyles.t16NT2, { minWidth: labelWidth, paddingRight: Sizes.dp8, flexShrink: 0 }]}>
        {title}
      </KivText>
      <View style={{ flex: 1, ...(afterContent && { marginRight: Sizes.dp8 }) }}>
        {contentView ?? <KivText style={TextStyles.t16NT1.copyWith({ color: contentColor })}>{content}</KivText>}
        {error && <KivText style={TextStyles.t16NR2}>{`请填写${title}`}</KivText>}
      </View>
      {afterContent}
      {onClick && <RightArrowView style={{ marginLeft: Sizes.dp8, marginRight: -Sizes.dp2, lineHeight: Sizes.dp22 }} />}
      {error && (
        <View
          style={{
            ...KIVStyles.absoluteFill,
            ...KIVStyles.errorBorder,
            left: Sizes.dp4,
            right: Sizes.dp4,
            borderRadius: Sizes.dp4,
            pointerEvents: "none",
          }}
        />
      )}
    </KivButton>
  );
}
