// Everything that the client knows of its host. The client is compiled against this file alone, so no browser type may
// appear here.
import type { Key, ReactNode, Ref } from "react";

// ---------------------------------------------------------------- calls, events, metrics

export interface HostSubscription {
  remove(): void;
}

export interface HostRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** A drawn element. Only the host knows what is inside. */
export interface HostNode {
  readonly __hostNode: true;
}

/** What can be measured: an element, or a component that gives access to one. */
export type HostView = HostNode | { readonly hostNode: HostNode | null } | null | undefined;

export interface HostHttpRequest {
  method: string;
  url: string;
  headers?: Record<string, string>;
  body?: string | Uint8Array;
  /** milliseconds; the default is 30,000 */
  timeout?: number;
}

export interface HostHttpReply {
  ok: boolean;
  status: number;
  statusText: string;
  text: string;
}

/** What `host.http` rejects with when no reply came. */
export interface HostHttpFailure extends Error {
  name: "HostNetworkError" | "HostTimeoutError";
}

export interface HostSocketListener {
  onOpen(): void;
  onMessage(text: string): void;
  /** called once, when the connection is lost or refused, but not after `close()` */
  onClose(): void;
}

export interface HostSocket {
  /** false if the text couldn't be sent */
  send(text: string): boolean;
  close(): void;
}

export interface HostScreen {
  width: number;
  height: number;
  statusBarHeight: number;
  scale: number;
}

export interface Host {
  /**
   * Calls a method of a host module. Rejects when the host can't do it; it never reports success for something not
   * done.
   */
  call<T = unknown>(module: string, method: string, args?: object): Promise<T>;
  on(event: string, listener: (payload: any) => void): HostSubscription;
  http(request: HostHttpRequest): Promise<HostHttpReply>;
  socket(url: string, listener: HostSocketListener): HostSocket;
  callUIFunction(
    view: unknown,
    name: string,
    args: unknown[],
    callback?: (result: unknown, error?: unknown) => void,
  ): void;
  measureInWindow(view: HostView): Promise<HostRect & { statusBarHeight?: number }>;
  measureInAncestor(view: HostView, ancestor: HostView): Promise<HostRect>;
  readonly platform: "ios" | "android" | "ohos";
  readonly screen: HostScreen;
  readonly window: { width: number; height: number };
  readonly pixelRatio: number;
  /** settings of this build, such as service address and keys; see docs/host.md */
  readonly settings: Readonly<Record<string, string | undefined>>;
}

export const host: Host;

/** Here the client sets its handlers for uncaught errors. The object exists before the client's first module loads. */
export interface GlobalErrorHandle {
  uncaughtException?: (error: unknown) => void;
  unhandlePromiseRejection?: (reason: unknown) => void;
}
export const globalErrorHandle: GlobalErrorHandle | undefined;

// ---------------------------------------------------------------- styles and animations

export interface HostAnimationOptions {
  startValue: number | string;
  toValue: number | string;
  /** milliseconds */
  duration: number;
  delay?: number;
  timingFunction?: "linear" | "ease" | "ease-in" | "ease-out" | "ease-in-out" | string;
  mode?: "timing";
  valueType?: "color";
  /** -1 repeats endlessly */
  repeatCount?: number;
}

/** A moving value. Used in a style in place of a number or colour, it changes the element without rendering again. */
export class HostAnimation {
  constructor(options: HostAnimationOptions);
  /** runs from the start value; `onEnd` is called even if no element uses the value */
  start(onEnd?: () => void): void;
  /** continues from the current value to the new target */
  update(options: Partial<HostAnimationOptions>, onEnd?: () => void): void;
  /** can be called repeatedly */
  destroy(): void;
}

type Size = number | string | HostAnimation;
type Color = string | number | HostAnimation;

export type Transform =
  | { translateX: number | HostAnimation }
  | { translateY: number | HostAnimation }
  | { scale: number | HostAnimation }
  | { scaleX: number | HostAnimation }
  | { scaleY: number | HostAnimation }
  | { rotate: number | string | HostAnimation };

/**
 * Numbers are layout units, colour numbers are ARGB, and unknown members are ignored. A style is read only when it is
 * first drawn: make a new one instead of changing it.
 */
export interface Style {
  [other: string]: unknown;
  display?: "flex" | "none";
  flex?: number;
  flexGrow?: number;
  flexShrink?: number;
  flexBasis?: Size;
  flexDirection?: "row" | "column" | "row-reverse" | "column-reverse";
  flexWrap?: "wrap" | "nowrap";
  justifyContent?: "flex-start" | "flex-end" | "center" | "space-between" | "space-around" | "space-evenly";
  alignItems?: "flex-start" | "flex-end" | "center" | "stretch" | "baseline";
  alignSelf?: "auto" | "flex-start" | "flex-end" | "center" | "stretch" | "baseline";
  alignContent?: "flex-start" | "flex-end" | "center" | "stretch" | "space-between" | "space-around";
  gap?: number;
  rowGap?: number;
  columnGap?: number;
  position?: "relative" | "absolute";
  left?: Size;
  right?: Size;
  top?: Size;
  bottom?: Size;
  zIndex?: number;
  width?: Size;
  height?: Size;
  minWidth?: Size;
  minHeight?: Size;
  maxWidth?: Size;
  maxHeight?: Size;
  aspectRatio?: number;
  margin?: Size;
  marginHorizontal?: Size;
  marginVertical?: Size;
  marginLeft?: Size;
  marginRight?: Size;
  marginTop?: Size;
  marginBottom?: Size;
  padding?: Size;
  paddingHorizontal?: Size;
  paddingVertical?: Size;
  paddingLeft?: Size;
  paddingRight?: Size;
  paddingTop?: Size;
  paddingBottom?: Size;
  overflow?: "visible" | "hidden" | "scroll";
  opacity?: number | HostAnimation;
  backgroundColor?: Color;
  backgroundImage?: string;
  backgroundSize?: string;
  borderColor?: Color;
  borderWidth?: number;
  borderStyle?: "solid" | "dashed" | "dotted";
  borderRadius?: number | string;
  shadowColor?: Color;
  shadowOffset?: { x?: number; y?: number; width?: number; height?: number };
  shadowRadius?: number;
  shadowOpacity?: number;
  transform?: Transform[];
  /** "none" lets touches through to the views below */
  pointerEvents?: "auto" | "none" | "box-none";
  color?: Color;
  fontSize?: number;
  fontFamily?: string;
  fontWeight?: string | number;
  fontStyle?: "normal" | "italic";
  lineHeight?: number;
  letterSpacing?: number;
  textAlign?: "left" | "right" | "center";
  textDecorationLine?: "none" | "underline" | "line-through";
  /** "keep-all" breaks Chinese texts only after punctuation */
  wordBreak?: "normal" | "keep-all" | "break-all";
}

export type StyleProp = Style | null | undefined | false | StyleProp[];

// ---------------------------------------------------------------- elements

export interface HostTouchEvent {
  /** position in the window */
  page_x: number;
  page_y: number;
  /** prevents the click that would follow */
  consume(): void;
}

export interface HostLayoutEvent {
  layout: HostRect;
}

export interface TouchProps {
  /** Only the innermost view with a handler gets the tap. */
  onClick?: ((event: HostTouchEvent) => void) | undefined;
  onLongClick?: ((event: HostTouchEvent) => void) | undefined;
  onTouchDown?: ((event: HostTouchEvent) => void) | undefined;
  onTouchMove?: ((event: HostTouchEvent) => void) | undefined;
  onTouchEnd?: ((event: HostTouchEvent) => void) | undefined;
  onTouchCancel?: ((event: HostTouchEvent) => void) | undefined;
}

export interface ElementProps {
  style?: StyleProp;
  accessibilityLabel?: string | undefined;
  /** the name by which `scrollChildToVisible` finds the view */
  scrollName?: string | undefined;
  /** Called after each layout that has changed the size, or the position in the parent. */
  onLayout?: ((event: HostLayoutEvent) => void) | undefined;
}

export interface ViewProps extends ElementProps, TouchProps {
  ref?: Ref<HostNode>;
  children?: ReactNode;
  collapsable?: boolean;
  tagName?: string;
  onAttachedToWindow?: () => void;
}
export function View(props: ViewProps): ReactNode;

export interface TextProps extends ElementProps, TouchProps {
  ref?: Ref<HostNode>;
  children?: ReactNode;
  numberOfLines?: number | undefined;
  /** "clip" cuts the text without an ellipsis */
  ellipsizeMode?: "tail" | "clip";
}
export function Text(props: TextProps): ReactNode;

export interface ImageProps extends ElementProps, TouchProps {
  ref?: Ref<HostNode>;
  /** The picture's path in the plugin, a stored file or a web address. A missing picture draws nothing. */
  src?: string | undefined;
  resizeMode?: "cover" | "contain" | "stretch" | "center";
  /** fills the picture's shape with this colour */
  tintColor?: string;
  onLoad?: (size: { width: number; height: number }) => void;
  onError?: () => void;
}
export function Image(props: ImageProps): ReactNode;

export interface HostScrollEvent {
  contentOffset: { x: number; y: number };
  contentSize: { width: number; height: number };
  layoutMeasurement: { width: number; height: number };
}

export interface ScrollEvents {
  /** milliseconds between two events at least; the last position is always reported */
  scrollEventThrottle?: number;
  onScroll?: ((event: HostScrollEvent) => void) | undefined;
  onScrollBeginDrag?: ((event: HostScrollEvent) => void) | undefined;
  onScrollEndDrag?: ((event: HostScrollEvent) => void) | undefined;
  onMomentumScrollBegin?: ((event: HostScrollEvent) => void) | undefined;
  onMomentumScrollEnd?: ((event: HostScrollEvent) => void) | undefined;
}

export interface ScrollHandle {
  readonly hostNode: HostNode | null;
  scrollTo(x: number, y: number, animated?: boolean): void;
  scrollToWithDuration(x: number, y: number, duration: number): void;
  /**
   * Scrolls just far enough to show the child. `firstName` and `lastName` are children at the ends, beyond which it
   * doesn't scroll. An unknown name does nothing.
   */
  scrollChildToVisible(name: string, firstName?: string, lastName?: string, animated?: boolean): void;
}

export interface ScrollViewProps extends ElementProps, ScrollEvents {
  ref?: Ref<ScrollHandle>;
  children?: ReactNode;
  horizontal?: boolean;
  scrollEnabled?: boolean;
  showsVerticalScrollIndicator?: boolean;
  showsHorizontalScrollIndicator?: boolean;
  contentContainerStyle?: StyleProp;
  /** scroll views with the same name scroll together */
  scrollOffsetSyncGroup?: string;
  onContentSizeChange?: (width: number, height: number) => void;
}
export function ScrollView(props: ScrollViewProps): ReactNode;

export interface ListHandle {
  readonly hostNode: HostNode | null;
  scrollToIndex(xIndex: number, yIndex: number, animated?: boolean): void;
  scrollTo(x: number, y: number, animated?: boolean): void;
}

/** A list that builds only the rows near the visible ones. */
export interface ListViewProps extends ElementProps, ScrollEvents {
  ref?: Ref<ListHandle>;
  numberOfRows: number;
  /** a new value makes all rows render again */
  dataSource?: unknown;
  renderRow(index: number): ReactNode;
  getRowKey?(index: number): Key;
  header?: ReactNode;
  footer?: ReactNode;
  /** Called when the end comes into view, and again if it is still in view after rows were added. */
  onEndReached?: (() => void) | undefined;
  showScrollIndicator?: boolean;
  /** When given, the list can be pulled down. The spinner stays until `refreshing` is false again. */
  onRefresh?: (() => void) | undefined;
  refreshing?: boolean;
  initialListSize?: number;
}
export function ListView(props: ListViewProps): ReactNode;

/** A list with row 0 at the bottom; its end is at the top. */
export interface ReverseListProps extends ElementProps, ScrollEvents {
  ref?: Ref<ListHandle>;
  numberOfRows: number;
  dataSource?: unknown;
  renderRow(index: number): ReactNode;
  getRowKey?(index: number): Key;
  onEndReached?: (() => void) | undefined;
  /** called with how far the list is pulled beyond its oldest row */
  onOverscroll?: (distance: number) => void;
}
export function ReverseList(props: ReverseListProps): ReactNode;

export interface RefreshHandle {
  /** only shows the bar; `onRefresh` is called for pulls by the user */
  startRefresh(): void;
  /** may also be called when nothing is being refreshed */
  refreshComplete(): void;
}
/** Lets its scrolling child be pulled down. */
export interface RefreshWrapperProps extends ElementProps {
  ref?: Ref<RefreshHandle>;
  children?: ReactNode;
  onRefresh?: () => void;
  enabled?: boolean;
}
export function RefreshWrapper(props: RefreshWrapperProps): ReactNode;

export interface PagerHandle {
  setPage(index: number): void;
  setPageWithoutAnimation(index: number): void;
}
export interface ViewPagerProps extends ElementProps {
  ref?: Ref<PagerHandle>;
  children?: ReactNode;
  initialPage?: number;
  scrollEnabled?: boolean;
  /** called after a swipe and after `setPage`, but not for the first page */
  onPageSelected?: (event: { position: number }) => void;
  onPageScroll?: (event: { position: number; offset: number }) => void;
  onScrollBeginDrag?: () => void;
}
export function ViewPager(props: ViewPagerProps): ReactNode;

export interface TextInputHandle {
  readonly hostNode: HostNode | null;
  focus(): void;
  blur(): void;
  /** raises a change event */
  clear(): void;
  /** Shows the text without a change event. */
  setValue(text: string): void;
  getValue(): string;
  isFocused(): boolean;
  /** inserts at the caret and raises a change event */
  insertText(text: string): void;
  deleteCurrentChar(): void;
}
export interface TextInputProps extends ElementProps {
  ref?: Ref<TextInputHandle>;
  /** A changed value is shown too, unless the input has the focus. */
  defaultValue?: string;
  placeholder?: string | undefined;
  placeholderTextColor?: Color | undefined;
  multiline?: boolean;
  maxLength?: number | undefined;
  numberOfLines?: number | undefined;
  keyboardType?: "default" | "numeric" | "password" | "phone-pad" | "email" | "search" | undefined;
  returnKeyType?: "done" | "go" | "next" | "search" | "send" | undefined;
  autoFocus?: boolean;
  selectTextOnFocus?: boolean;
  editable?: boolean;
  textAlign?: "left" | "right" | "center";
  /** opens no system keyboard: the client draws one in `KeyboardDock` */
  customKeyboard?: boolean;
  /** not called while an input method is composing, but once at its end */
  onChangeText?: (text: string) => void;
  onFocus?: () => void;
  onBlur?: () => void;
  onEndEditing?: (text: string) => void;
  onSubmitEditing?: (text: string) => void;
  onSelectionChange?: (selection: { start: number; end: number }) => void;
  onContentSizeChange?: (event: { contentSize: { width: number; height: number } }) => void;
  onKeyboardWillShow?: (event: { keyboardHeight: number }) => void;
}
export function TextInput(props: TextInputProps): ReactNode;

/**
 * The area at the lower edge of the window for a custom keyboard and the bar above it. Taps inside don't take the focus
 * from the input. While it has children, its height counts as the keyboard's height.
 */
export function KeyboardDock(props: { children?: ReactNode }): ReactNode;

// ---------------------------------------------------------------- further host views

export interface WillPopListenerProps {
  children?: ReactNode;
  /** Without a handler the listener is ignored. */
  onWillPop?: ((fromEdgeGesture: boolean) => void) | undefined;
  continuousClick?: boolean;
  /** Whether leaving now would lose something. The host asks before it closes the application from outside. */
  hasUnsavedWork?: (() => boolean) | undefined;
}
/** Handles the system's back button. Only the innermost mounted listener of the top route is called. */
export function WillPopListener(props: WillPopListenerProps): ReactNode;

export interface NavigatorItemProps extends ElementProps {
  children?: ReactNode;
  /** called when no listener inside handles the back button */
  onBack?: (() => void) | undefined;
  /** whether this is the top route; only that gets the system's back button */
  active: boolean;
  /** "stay": a closed route doesn't move until its successor has covered it */
  transition?: "none" | "fromBottom" | "fromTop" | "ordinary" | "fade" | "stay";
  /** starts closing the route; `onClosed` is called at the end */
  closing?: boolean;
  onClosed?: () => void;
  /** called for a tap on the layer itself, outside its content */
  onTouchOutside?: (() => void) | undefined;
  /** colour of the mask behind the content */
  maskColor?: Color | undefined;
  /** Whether the mask fades in and out. */
  enableBackgroundAnimation?: boolean | undefined;
  /** whether a swipe from the screen's edge closes the layer; ignored by browsers */
  enableGestureRecognizer?: boolean | undefined;
  /** OpenHarmony only: passes the back button to the listeners inside; browsers always do */
  ohosWillPop?: boolean | undefined;
  /** lets touches outside the content through to the layers below, for toasts and tips */
  passThrough?: boolean | undefined;
}
/** A route's layer, which fills its parent and lets no clicks through. */
export function NavigatorItem(props: NavigatorItemProps): ReactNode;

export interface CaptureHandle {
  readonly hostNode: HostNode | null;
  /** saves the drawn children as a picture; rejects when it can't */
  captureToFile(path: string): Promise<boolean>;
}
export function CaptureView(props: ElementProps & { ref?: Ref<CaptureHandle>; children?: ReactNode }): ReactNode;

/**
 * Shows web pages and HTML texts, isolated from the client; HTML texts can't run scripts. `onLoad` is also called when
 * nothing could be opened.
 */
export function WebFrame(
  props: ElementProps & {
    source: WebSource;
    /** the user agent that pages see; browsers always send their own */
    userAgent?: string | undefined;
    /** allows developer tools for the page; browsers always do */
    debugEnable?: boolean | undefined;
    onLoad?: () => void;
  },
): ReactNode;
export interface WebSource {
  html?: string | undefined;
  uri?: string | undefined;
  /** further members that some hosts understand */
  headers?: Record<string, string>;
}

export function QRCode(props: ElementProps & { ref?: Ref<HostNode>; content: string; color?: Color }): ReactNode;

export interface SvgViewProps extends ElementProps {
  ref?: Ref<HostNode>;
  viewBox: string;
  paths: { d: string; fill?: Color; stroke?: Color; strokeWidth?: number; name?: string; transform?: string }[];
  onPathClick?: (name: string) => void;
}
export function SvgView(props: SvgViewProps): ReactNode;

/** Gets all touches in its area. Its children get theirs too. */
export function TouchListenerView(props: ViewProps): ReactNode;

/**
 * Reports the row at which the user stops it. A new `initialIndex` turns it there without a report; -1 stays at the
 * first row.
 */
export function Wheel(
  props: ElementProps & { items: string[]; initialIndex: number; onSelect?: (event: { index: number }) => void },
): ReactNode;

export function PinchImage(
  props: ElementProps & {
    ref?: Ref<{ resetToInitialState(): void }>;
    src: string;
    maxScale?: number;
    onClick?: () => void;
  },
): ReactNode;
