/*
 * Draws the white frame shared by message cards: a row with title, note and arrow, and below it
 * whatever children the caller passes. A single optional callback decides both whether the button
 * reacts and whether the arrow appears, so the two can't disagree.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/**
 * The title doubles as the button's airTestKey, so changing it also changes the key. An empty note
 * is left out just like a missing one.
 */
export interface MessageCardProps {
  title?: string | undefined;
  /** at the right of the title */
  note?: string | undefined;
  /** If set, the card can be tapped. */
  onClick?: (() => void) | undefined;
  children?: ReactNode;
}

/** One message of the list. */
export const MessageCard = ({ title, note, onClick, children }: MessageCardProps): ReactNode => (
  <KivButton
    airTestKey={title}
    onClick={onClick}
    pressColor={Colors.buttonPressed}
    style={{
      alignItems: "stretch",
      gap: Sizes.dp8,
      marginHorizontal: Sizes.dp8,
      padding: Sizes.dp12,
      borderRadius: Sizes.dp6,
      backgroundColor: Colors.white,
    }}
  >
    <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
      <KivText style={[TextStyles.t16MT1, { flex: 1 }]}>{title}</KivText>
      {note && <KivText style={TextStyles.t14NT3}>{note}</KivText>}
      {onClick && <RightArrowView />}
    </View>
    {children}
  </KivButton>
);
