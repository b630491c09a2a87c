import { clickGate, KivView, type KivViewProps } from "../views/kiv-view";

const acceptsClick = clickGate();

/** Has a tap interval in common with its like only. */
export class KivMobileView extends KivView<Omit<KivViewProps, "blurTextInputWhenClick">> {
  protected override readonly acceptsClick = acceptsClick;
}
