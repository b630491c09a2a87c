import { View } from "@host";
import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from "react";
import { type KeyboardState, keyboardListener } from "@/base-business/native/keyboard-listener";

/** Whether the route should react to the keyboard; false while another one covers it. */
export const KeyboardConcerns = createContext(true);

/** The keyboard's state for this route. A keyboard that belongs to a dialog above doesn't move the page below. */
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

/** Hides its children while the keyboard is open. Hidden children lose their state. */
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

/** An empty box as high as the keyboard, which pushes up what is above it. */
export function KeyboardListenerViewFillBlack(): ReactNode {
  const { visible, keyboardHeight } = useKeyboard();
  const hasRoom = useContext(AboveKeyboardContext);
  return <View style={{ height: visible && !hasRoom ? keyboardHeight : 0 }} />;
}

/** Ends its children at the top of the keyboard, so they needn't make room for it themselves. */
export const AboveKeyboard = ({ children }: { children?: ReactNode }): ReactNode => (
  <>
    <AboveKeyboardContext value={true}>{children}</AboveKeyboardContext>
    <KeyboardListenerViewFillBlack />
  </>
);

/** Always empty: `AboveKeyboard` already makes room for the keyboard, on iOS too. */
export const KeyboardHeightIOSView = (): ReactNode => <View />;
