import { useContext, useEffect } from "react";
import { KivOverlay } from "@/base-ui/navigator/kiv-overlay";
import { KeyboardConcerns } from "@/base-ui/views/keyboard-listener-view";

let conversationOnScreen: string | undefined;

export const isOnScreen = (conversationId: string): boolean => conversationId === conversationOnScreen;

/** While the chat is the top page, its messages need no banner. A banner's key is its conversation's id. */
export function QuietBanners({ conversationId }: { conversationId: string }): null {
  const isOnTop = useContext(KeyboardConcerns);
  useEffect(() => {
    if (!isOnTop) return;
    conversationOnScreen = conversationId;
    KivOverlay.hide(conversationId);
    return () => {
      if (isOnScreen(conversationId)) conversationOnScreen = undefined;
    };
  }, [isOnTop, conversationId]);
  return null;
}
