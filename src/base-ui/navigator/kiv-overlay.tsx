import { View } from "@host";
import { Component, Fragment, type ReactNode } from "react";

/** Keys of the overlays that exist once; others are named by what they show (a message's id, say). */
export enum OverlayViewKey {
  kivPayAdDialog = "kivPayAdDialog",
  uiComponentsPage = "uiComponentsPage",
  networkLog = "networkLog",
}

const overlayDialogKey = "__overlayDialog";

let views = new Map<string, ReactNode>();
let host: OverlayHost | undefined;

function change(key: string, view: ReactNode | undefined): void {
  if (view === undefined && !views.has(key)) return;
  views = new Map(views);
  if (view === undefined) views.delete(key);
  else views.set(key, view);
  host?.forceUpdate();
}

/** Views above the route stack that are no routes: opening and leaving pages doesn't touch them. */
export class KivOverlay {
  static show(view: ReactNode, key: OverlayViewKey | string): void {
    change(key, view);
  }

  static hide(key: OverlayViewKey | string): void {
    change(key, undefined);
  }
}

export interface OverlayDialogOptions {
  /** where it begins, in units from the top of the screen */
  top?: number;
  showTopMask?: boolean;
  onClickMask?: () => void;
}

/** At most one dialog above the routes. The navigator's `pop` closes it before any page. */
export class KivOverlayDialog {
  static get hasOpenedOverlayDialog(): boolean {
    return views.has(overlayDialogKey);
  }

  static show(view: ReactNode, options: OverlayDialogOptions = {}): void {
    const { top = 0, showTopMask = false, onClickMask } = options;
    change(
      overlayDialogKey,
      <View style={{ position: "absolute", top: 0, bottom: 0, left: 0, right: 0, pointerEvents: "box-none" }}>
        {showTopMask && (
          <View
            style={{ position: "absolute", top: 0, left: 0, right: 0, height: top, backgroundColor: 0x33000000 }}
            onClick={() => onClickMask?.()}
          />
        )}
        <View style={{ position: "absolute", top, bottom: 0, left: 0, right: 0 }}>{view}</View>
      </View>,
    );
  }

  static hide(): void {
    change(overlayDialogKey, undefined);
  }
}

/** Drawn once by the navigator, above its routes. */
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
          <Fragment key={key}>{view}</Fragment>
        ))}
      </View>
    );
  }
}
