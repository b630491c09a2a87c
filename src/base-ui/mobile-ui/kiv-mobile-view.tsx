import { clickGate, KivView, type KivViewProps } from "../views/kiv-view";

const acceptsClick = clickGate();

/** Ignores taps that follow each other too fast, counting only taps on views of this package. */
export class KivMobileView extends KivView<Omit<KivViewProps, "blurTextInputWhenClick">> {
  protected override readonly acceptsClick = acceptsClick;
}
