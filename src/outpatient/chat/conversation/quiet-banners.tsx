import { useContext, useEffect } from "react";
import { KivOverlay } from "@/base-ui/navigator/kiv-overlay";
import { KeyboardConcerns } from "@/base-ui/views/keyboard-listener-view";
import { imService } from "@/outpatient/data/online/im-service";

/** While the chat is the top page, its messages need no banner. A banner's key is its conversation's id. */
export function QuietBanners({ conversationId }: { conversationId: string }): null {
  const isOnTop = useContext(KeyboardConcerns);
  useEffect(() => {
    if (!isOnTop) return;
    KivOverlay.hide(conversationId);
    const subscription = imService.allNewMessageObserver.subscribe(() => KivOverlay.hide(conversationId));
    return () => subscription.unsubscribe();
  }, [isOnTop, conversationId]);
  return null;
}
