import type { ReactNode } from "react";

/**
 * Replaces the host's elements in unit tests, which draw nothing. The elements only render their children. Real ones
 * take too long to load, and are tested in the browser.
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
