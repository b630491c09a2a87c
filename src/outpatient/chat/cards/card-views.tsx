/*
 * Provides the parts that chat cards are put together from: a frame with a title bar and a link
 * row, plain text, labelled rows and a row of buttons. The frame stacks its children with even
 * gaps between them. The title bar, link row, texts and labelled rows are left out when their
 * content is missing, so cards can pass optional values straight on.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface CardProps {
  /**
   * Without a title the whole bar is left out, and `status` with it.
   */
  title?: string | undefined;
  /** at the right end of the title */
  status?: ReactNode;
  /** the last row: where the card leads */
  link?: string | undefined;
  /** Missing if only the patient can follow the link. */
  onClick?: (() => void) | undefined;
  children?: ReactNode;
}

/** The frame of all cards in a chat. */
export function BaseRichMessageView({ title, status, link, onClick, children }: CardProps): ReactNode {
  // The handler sits on the whole card, so a tap beside the link counts too, and a card without a
  // link can still react. The link row itself only names the target; its text style tells whether
  // there is a handler.
  return (
    <KivView
      style={{
        width: pxToDp(256),
        paddingHorizontal: Sizes.dp12,
        borderRadius: Sizes.dp6,
        backgroundColor: Colors.white,
      }}
      onClick={onClick}
    >
      {title ? <_CardTitleBar title={title} status={status} /> : null}
      <View style={{ gap: Sizes.dp8, paddingVertical: Sizes.dp12 }}>{children}</View>
      {link ? (
        <View style={{ ...KIVStyles.centerChild, ...KIVStyles.topLine, height: Sizes.dp44 }}>
          <KivText style={onClick ? TextStyles.t14NM : TextStyles.t14NT3}>{link}</KivText>
        </View>
      ) : null}
    </KivView>
  );
}

/**
 * The title takes the width that is left, which pushes the status to the right end. The height is
 * only a minimum, so that a long title can make the bar grow.
 */
const _CardTitleBar = ({ title, status }: Pick<CardProps, "title" | "status">): ReactNode => (
  <View
    style={{
      ...KIVStyles.rowAlignCenter,
      ...KIVStyles.bottomLine,
      gap: Sizes.dp8,
      minHeight: Sizes.dp40,
      paddingVertical: Sizes.dp8,
    }}
  >
    <KivText style={[TextStyles.t16MT1, KIVStyles.flex1]}>{title}</KivText>
    {status}
  </View>
);

/**
 * An empty string is treated like a missing one; an empty text element would still take up a gap
 * in the frame.
 */
export const MessageText = ({ text }: { text: string | undefined }): ReactNode =>
  text ? <KivText style={TextStyles.t14NT1}>{text}</KivText> : null;

/** Left out without a value. */
export const DetailItemView = ({ label, value }: { label: string; value: string | undefined }): ReactNode =>
  value ? (
    <View style={{ flexDirection: "row" }}>
      <KivText style={[TextStyles.t14NT2, { width: Sizes.dp52 }]}>{label}</KivText>
      <KivText style={[TextStyles.t14NT1, KIVStyles.flex1]}>{value}</KivText>
    </View>
  ) : null;

export const ButtonGroup = ({ children }: { children: ReactNode }): ReactNode => (
  <View style={{ flexDirection: "row", gap: Sizes.dp8 }}>{children}</View>
);
