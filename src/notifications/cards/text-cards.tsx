/*
 * Provides two text cards on top of MessageCard, both showing the content reduced by plainText.
 * They differ in what makes them tappable: canJumpDetails for notices, the presence of a link for
 * tasks.
 */
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import type { MessageListItem } from "@/data/notifications/messages";
import { TextStyles } from "@/theme/text-styles";
import { plainText } from "../plain-text";
import { openLink, showNotice } from "../show-notice";
import { MessageCard } from "./message-card";

interface Props {
  cardInfo: MessageListItem;
}

/** A card with the beginning of a notice. A tap shows all of it. */
export function NotificationSystemCardView({ cardInfo: { clinicId, messageBody } }: Props): ReactNode {
  const { title, content, link, canJumpDetails } = messageBody ?? {};
  // A link takes precedence over the dialog with the full text. Without canJumpDetails this
  // function isn't attached, and the card shows its text uncut, since no tap could reveal the
  // rest.
  const open = () => (link ? openLink(link, clinicId) : void showNotice(title, content));
  return (
    <MessageCard title={title} onClick={canJumpDetails ? open : undefined}>
      <KivText style={TextStyles.t14NT2} numberOfLines={canJumpDetails ? 3 : undefined}>
        {plainText(content)}
      </KivText>
    </MessageCard>
  );
}

/** A card for a task. */
export function NotificationTodoCardView({ cardInfo: { clinicId, messageBody } }: Props): ReactNode {
  const { title, content, link } = messageBody ?? {};
  return (
    <MessageCard title={title} onClick={link ? () => openLink(link, clinicId) : undefined}>
      <KivText style={TextStyles.t14NT2}>{plainText(content)}</KivText>
    </MessageCard>
  );
}
