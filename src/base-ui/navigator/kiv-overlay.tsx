import { View } from "@host";
import { Component, type ReactNode } from "react";
import { RenderBoundary } from "../pages/content-boundary";
import { AboveKeyboard } from "../views/keyboard-listener-view";

/** Keys of overlays that exist only once. Others use the id of what they show, such as a message. */
export enum OverlayViewKey {
  kivPayAdDialog = "kivPayAdDialog",
  uiComponentsPage = "uiComponentsPage",
  networkLog = "networkLog",
}

let views = new Map<string, ReactNode>();
let host: OverlayHost | undefined;

function change(key: string, view: ReactNode | undefined): void {
  if (view === undefined && !views.has(key)) return;
  views = new Map(views);
  if (view === undefined) views.delete(key);
  else views.set(key, view);
  host?.forceUpdate();
}

/** Views above the route stack that aren't routes: they stay when pages open and close. */
export class KivOverlay {
  static show(view: ReactNode, key: OverlayViewKey | string): void {
    change(key, view);
  }

  /** Answers whether there was one to hide. */
  static hide(key: OverlayViewKey | string): boolean {
    const isShown = views.has(key);
    change(key, undefined);
    return isShown;
  }
}

export interface OverlayDialogOptions {
  /** distance from the top of the screen, in layout units */
  top?: number;
  showTopMask?: boolean;
  onClickMask?: () => void;
}

let dialog: { slot: OverlayDialogSlot; view: ReactNode } | undefined;
const slots = new Set<OverlayDialogSlot>();

/**
 * A dialog that isn't a route, so that the page below stays usable, especially its text input. There is one at most.
 * The navigator's `pop` closes it before its page, with which it disappears.
 */
export class KivOverlayDialog {
  static get hasOpenedOverlayDialog(): boolean {
    return dialog !== undefined;
  }

  /** Another page or a question may have opened above it since. */
  static get isOnTopPage(): boolean {
    return !!dialog?.slot.props.active;
  }

  static show(view: ReactNode, options: OverlayDialogOptions = {}): void {
    KivOverlayDialog.hide();
    const slot = [...slots].find(({ props }) => props.active);
    if (!slot) return;
    dialog = { slot, view: <OverlayDialog {...options}>{view}</OverlayDialog> };
    slot.forceUpdate();
  }

  static hide(): void {
    const last = dialog?.slot;
    dialog = undefined;
    last?.forceUpdate();
  }
}

const OverlayDialog = (props: OverlayDialogOptions & { children: ReactNode }): ReactNode => {
  const { top = 0, showTopMask = false, onClickMask, children } = props;
  return (
    <View style={{ position: "absolute", top: 0, bottom: 0, left: 0, right: 0, pointerEvents: "box-none" }}>
      <View
        style={{ height: top, ...(showTopMask ? { backgroundColor: 0x33000000 } : { pointerEvents: "none" }) }}
        onClick={() => onClickMask?.()}
      />
      <AboveKeyboard>
        <View style={{ flex: 1 }}>{children}</View>
      </AboveKeyboard>
    </View>
  );
};

/** Draws the overlay dialog. The navigator puts one above each route, so that routes opened later cover the dialog. */
export class OverlayDialogSlot extends Component<{ active: boolean }> {
  override componentDidMount(): void {
    slots.add(this);
  }

  override componentWillUnmount(): void {
    slots.delete(this);
    if (dialog?.slot === this) dialog = undefined;
  }

  override render(): ReactNode {
    return dialog?.slot === this ? <RenderBoundary origin="overlay dialog">{dialog.view}</RenderBoundary> : null;
  }
}

/** Draws the overlays. The navigator has one, above all routes. */
export class OverlayHost extends Component {
  override componentDidMount(): void {
    host = this;
    if (views.size > 0) this.forceUpdate();
  }

  override componentWillUnmount(): void {
    if (host === this) host = undefined;
  }

  override render(): ReactNode {
    if (views.size === 0) return null;
    return (
      <View style={{ position: "absolute", top: 0, bottom: 0, left: 0, right: 0, pointerEvents: "box-none" }}>
        {[...views].map(([key, view]) => (
          <RenderBoundary key={key} origin="overlay">
            {view}
          </RenderBoundary>
        ))}
      </View>
    );
  }
}
