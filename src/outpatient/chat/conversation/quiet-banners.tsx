import { useContext, useEffect } from "react";
import { isInSight } from "@/base-ui/navigator/close-page-of";
import { KivOverlay } from "@/base-ui/navigator/kiv-overlay";
import { KeyboardConcerns } from "@/base-ui/views/keyboard-listener-view";
import { OwnRoute } from "@/bloc/own-route";

/** the conversation of each page with a chat, by the page's route */
const openChats = new Map<string, string>();

export const isOnScreen = (conversationId: string): boolean =>
  [...openChats].some(([routeKey, id]) => id === conversationId && isInSight(routeKey));

interface Props {
  conversationId: string;
  /** is told when the chat is covered, and when it comes back */
  onSeen?: (isSeen: boolean) => void;
}

/** Suppresses the banners of a conversation while its chat is in sight. Their key is the conversation's id. */
export function QuietBanners({ conversationId, onSeen }: Props): null {
  const isOnTop = useContext(KeyboardConcerns);
  const routeKey = useContext(OwnRoute);
  useEffect(() => {
    openChats.set(routeKey, conversationId);
    return () => void openChats.delete(routeKey);
  }, [routeKey, conversationId]);
  useEffect(() => {
    onSeen?.(isOnTop);
    if (isOnTop) KivOverlay.hide(conversationId);
  }, [isOnTop, conversationId, onSeen]);
  return null;
}
