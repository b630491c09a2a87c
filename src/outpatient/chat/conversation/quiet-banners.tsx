import { useContext, useEffect } from "react";
import { KivOverlay } from "@/base-ui/navigator/kiv-overlay";
import { KeyboardConcerns } from "@/base-ui/views/keyboard-listener-view";

let conversationOnScreen: string | undefined;

export const isOnScreen = (conversationId: string): boolean => conversationId === conversationOnScreen;

interface Props {
  conversationId: string;
  /** is told when the chat is covered, and when it comes back */
  onSeen?: (isSeen: boolean) => void;
}

/** Suppresses the banners of a conversation while its chat is the top page. Their key is the conversation's id. */
export function QuietBanners({ conversationId, onSeen }: Props): null {
  const isOnTop = useContext(KeyboardConcerns);
  useEffect(() => {
    onSeen?.(isOnTop);
    if (!isOnTop) return;
    conversationOnScreen = conversationId;
    KivOverlay.hide(conversationId);
    return () => {
      if (isOnScreen(conversationId)) conversationOnScreen = undefined;
    };
  }, [isOnTop, conversationId, onSeen]);
  return null;
}
