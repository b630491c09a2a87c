import type { ReactNode } from "react";

/**
 * Unit tests have no screen, and loading the real elements would take longer than most of them run. Of each element only
 * the children are left. What a page looks like is for the tests in a browser.
 */
const Element = ({ children }: { children?: ReactNode }) => children;

export {
  Element as CaptureView,
  Element as Image,
  Element as KeyboardDock,
  Element as ListView,
  Element as NavigatorItem,
  Element as PinchImage,
  Element as QRCode,
  Element as RefreshWrapper,
  Element as ReverseList,
  Element as ScrollView,
  Element as SvgView,
  Element as Text,
  Element as TextInput,
  Element as TouchListenerView,
  Element as View,
  Element as ViewPager,
  Element as WebFrame,
  Element as Wheel,
  Element as WillPopListener,
};
