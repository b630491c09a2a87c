import { View } from "@host";
import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from "react";
import { type KeyboardState, keyboardListener } from "@/base-business/native/keyboard-listener";

/** false for a route that another one covers */
export const KeyboardConcerns = createContext(true);

/** The keyboard that a route makes room for. One that opens for a dialog above it doesn't move what lies below. */
function useKeyboard(): KeyboardState {
  const concerned = useContext(KeyboardConcerns);
  const [keyboard, follow] = useState(keyboardListener.value);
  useLayoutEffect(() => {
    const subscription = keyboardListener.subscribe((state) => {
      if (concerned || !state.visible) follow(state);
    });
    return () => subscription.unsubscribe();
  }, [concerned]);
  return keyboard;
}

/** Shows its children only while the keyboard is away; hidden children lose their state. */
export function KeyboardListenerView({
  shouldHide = (keyboardVisible) => keyboardVisible,
  children,
}: {
  shouldHide?: ((keyboardVisible: boolean) => boolean) | undefined;
  children?: ReactNode;
}): ReactNode {
  const { visible } = useKeyboard();
  return shouldHide(visible) ? <View /> : <View style={{ overflow: "hidden" }}>{children}</View>;
}

const AboveKeyboardContext = createContext(false);

/** As high as the keyboard: pushes up what stands above it. */
export function KeyboardListenerViewFillBlack(): ReactNode {
  const { visible, keyboardHeight } = useKeyboard();
  const hasRoom = useContext(AboveKeyboardContext);
  return <View style={{ height: visible && !hasRoom ? keyboardHeight : 0 }} />;
}

/** Its children end where the keyboard begins. What they hold needn't make room for it a second time. */
export const AboveKeyboard = ({ children }: { children?: ReactNode }): ReactNode => (
  <>
    <AboveKeyboardContext value={true}>{children}</AboveKeyboardContext>
    <KeyboardListenerViewFillBlack />
  </>
);

/** Takes no room, with or without the keyboard: on iOS, too, `AboveKeyboard` has made it already. */
export const KeyboardHeightIOSView = (): ReactNode => <View />;
