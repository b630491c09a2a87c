// The client's whole view of its host. No browser type may appear here: the client is compiled against this file alone.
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

/** A drawn element. Only the host looks inside. */
export interface HostNode {
  readonly __hostNode: true;
}

/** What measuring accepts: an element, or a component that leads to one. */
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

/** Rejection of `host.http` when no reply came. */
export interface HostHttpFailure extends Error {
  name: "HostNetworkError" | "HostTimeoutError";
}

export interface HostSocketListener {
  onOpen(): void;
  onMessage(text: string): void;
  /** called once, after a loss as after a refused connection; never after `close()` */
  onClose(): void;
}

export interface HostSocket {
  /** false when the text could not be handed over */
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
  /** Rejects when the host can't do it; it never answers success for something it didn't do. */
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
  /** settings given to this build: service address, keys; see docs/host.md */
  readonly settings: Readonly<Record<string, string | undefined>>;
}

export const host: Host;

/** Slots for errors that nobody caught. It exists before the client's first module loads. */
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
  /** -1 repeats for ever */
  repeatCount?: number;
}

/** Stands as a value in a style; the host moves it without rendering again. */
export class HostAnimation {
  constructor(options: HostAnimationOptions);
  /** runs from the start value; `onEnd` also comes when nothing shows the value */
  start(onEnd?: () => void): void;
  /** goes on from the value shown now to the new target */
  update(options: Partial<HostAnimationOptions>, onEnd?: () => void): void;
  /** twice is harmless */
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
 * Numbers are layout units, colour numbers ARGB. Members that the host doesn't know are dropped.
 * A record is read when it is first drawn: never change one later, make a new one.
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
  /** "none" lets touches through to what lies below */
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
  /** "keep-all" breaks Chinese texts after punctuation only */
  wordBreak?: "normal" | "keep-all" | "break-all";
}

export type StyleProp = Style | null | undefined | false | StyleProp[];

// ---------------------------------------------------------------- elements

export interface HostTouchEvent {
  /** in the window */
  page_x: number;
  page_y: number;
  /** no click follows */
  consume(): void;
}

export interface HostLayoutEvent {
  layout: HostRect;
}

export interface TouchProps {
  /** The innermost view with a handler gets the tap, and nobody further out. */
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
  /** what `scrollChildToVisible` finds a child by */
  scrollName?: string | undefined;
  /** After each layout that changed the size or the position in the parent. */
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
  /** "clip" cuts without the ellipsis */
  ellipsizeMode?: "tail" | "clip";
}
export function Text(props: TextProps): ReactNode;

export interface ImageProps extends ElementProps, TouchProps {
  ref?: Ref<HostNode>;
  /** A picture of the plugin, a stored file or an address. A missing one draws nothing. */
  src?: string | undefined;
  resizeMode?: "cover" | "contain" | "stretch" | "center";
  /** draws the picture's shape in this colour */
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
  /** at most one event in so many milliseconds; the last position is always reported */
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
  /** Scrolls as little as shows the child between the two markers' rows. An unknown name scrolls nowhere. */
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
  /** views of one group share their offset */
  scrollOffsetSyncGroup?: string;
  onContentSizeChange?: (width: number, height: number) => void;
}
export function ScrollView(props: ScrollViewProps): ReactNode;

export interface ListHandle {
  readonly hostNode: HostNode | null;
  scrollToIndex(xIndex: number, yIndex: number, animated?: boolean): void;
  scrollTo(x: number, y: number, animated?: boolean): void;
}

/** Builds only the rows near the visible ones. */
export interface ListViewProps extends ElementProps, ScrollEvents {
  ref?: Ref<ListHandle>;
  numberOfRows: number;
  /** a new value makes all rows render again */
  dataSource?: unknown;
  renderRow(index: number): ReactNode;
  getRowKey?(index: number): Key;
  header?: ReactNode;
  footer?: ReactNode;
  /** Again when rows were added and the end is still in view. */
  onEndReached?: (() => void) | undefined;
  showScrollIndicator?: boolean;
  /** Given: the list can be pulled down. The spinner stays until `refreshing` is false again. */
  onRefresh?: (() => void) | undefined;
  refreshing?: boolean;
  initialListSize?: number;
}
export function ListView(props: ListViewProps): ReactNode;

/** Row 0 stands lowest; the end is at the top. */
export interface ReverseListProps extends ElementProps, ScrollEvents {
  ref?: Ref<ListHandle>;
  numberOfRows: number;
  dataSource?: unknown;
  renderRow(index: number): ReactNode;
  getRowKey?(index: number): Key;
  onEndReached?: (() => void) | undefined;
  /** how far the list is pulled beyond its oldest end */
  onOverscroll?: (distance: number) => void;
}
export function ReverseList(props: ReverseListProps): ReactNode;

export interface RefreshHandle {
  /** shows the bar; `onRefresh` is for the user's pulls */
  startRefresh(): void;
  /** also when nothing is being refreshed */
  refreshComplete(): void;
}
/** Wraps one scrolling child that can be pulled down. */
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
  /** after a swipe and after `setPage`, not for the first page */
  onPageSelected?: (event: { position: number }) => void;
  onPageScroll?: (event: { position: number; offset: number }) => void;
  onScrollBeginDrag?: () => void;
}
export function ViewPager(props: ViewPagerProps): ReactNode;

export interface TextInputHandle {
  readonly hostNode: HostNode | null;
  focus(): void;
  blur(): void;
  /** through the change event */
  clear(): void;
  /** Shows the text; raises no change event. */
  setValue(text: string): void;
  getValue(): string;
  isFocused(): boolean;
  /** at the caret, through the change event */
  insertText(text: string): void;
  deleteCurrentChar(): void;
}
export interface TextInputProps extends ElementProps {
  ref?: Ref<TextInputHandle>;
  /** A new one is shown too, unless the input has the focus. */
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
  /** no system keyboard: keys come from the dock */
  customKeyboard?: boolean;
  /** never while an input method composes; once at its end */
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
 * The place at the window's lower edge for a custom keyboard and the panel above it. Taps inside never take the focus
 * from the input. While it has children, its height counts as the keyboard's.
 */
export function KeyboardDock(props: { children?: ReactNode }): ReactNode;

// ---------------------------------------------------------------- further host views

export interface WillPopListenerProps {
  children?: ReactNode;
  /** No handler: no back handling. */
  onWillPop?: ((fromEdgeGesture: boolean) => void) | undefined;
  continuousClick?: boolean;
  /** Whether leaving now would lose something: the host asks before it closes the application from outside. */
  hasUnsavedWork?: (() => boolean) | undefined;
}
/** The system back reaches the innermost mounted listener of the top route only. */
export function WillPopListener(props: WillPopListenerProps): ReactNode;

export interface NavigatorItemProps extends ElementProps {
  children?: ReactNode;
  /** the navigator's own handler, when no listener inside takes the back */
  onBack?: (() => void) | undefined;
  /** only the top route gets the system back */
  active: boolean;
  /** "stay": a route that is left stands still until its successor has come over it */
  transition?: "none" | "fromBottom" | "fromTop" | "ordinary" | "fade" | "stay";
  /** true while the route leaves; `onClosed` follows */
  closing?: boolean;
  onClosed?: () => void;
  /** a tap beside the content: it hit the layer itself, none of its descendants */
  onTouchOutside?: (() => void) | undefined;
  /** colour of the mask behind the content */
  maskColor?: Color | undefined;
  /** The mask fades in and out. */
  enableBackgroundAnimation?: boolean | undefined;
  /** whether a swipe from the screen's edge takes the layer away; a browser has none */
  enableGestureRecognizer?: boolean | undefined;
  /** OpenHarmony: the system back goes to the listeners inside; a browser always asks them */
  ohosWillPop?: boolean | undefined;
  /** touches beside the content reach the layers below (toasts, tips) */
  passThrough?: boolean | undefined;
}
/** A layer that fills its parent and swallows clicks. */
export function NavigatorItem(props: NavigatorItemProps): ReactNode;

export interface CaptureHandle {
  readonly hostNode: HostNode | null;
  /** writes the drawn children as a picture; rejects when it can't */
  captureToFile(path: string): Promise<boolean>;
}
export function CaptureView(props: ElementProps & { ref?: Ref<CaptureHandle>; children?: ReactNode }): ReactNode;

/**
 * Foreign pages and HTML texts: shut off from the client, no scripts for HTML texts. `onLoad` also comes when there is
 * nothing that could be opened.
 */
export function WebFrame(
  props: ElementProps & {
    source: WebSource;
    /** what pages are told of the host; a browser speaks for itself */
    userAgent?: string | undefined;
    /** opens the page to the developers' tools, as a browser always does */
    debugEnable?: boolean | undefined;
    onLoad?: () => void;
  },
): ReactNode;
export interface WebSource {
  html?: string | undefined;
  uri?: string | undefined;
  /** what else a host understands */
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

/** Watches the touches of its whole area; its children keep theirs. */
export function TouchListenerView(props: ViewProps): ReactNode;

/** Reports where the user stops it. A new `initialIndex` turns it there, unreported; -1 leaves it at its start. */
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
