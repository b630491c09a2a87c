/*
 * Keeps track of which input supplies the bar and which the custom keyboard, and draws both in the
 * keyboard dock. Two paths lead here: bus events change the owners, while calls to the surfaces
 * registered on the bus switch the focus and follow the text. A surface draws nothing until it is
 * focused, and then calls its build function, which looks up the owner at that moment.
 */
import { KeyboardDock, View } from "@host";
import { Component, type ReactNode } from "react";
import { eventBus, type InputSurface } from "@/common-base-module/event-bus";
import { Colors } from "@/theme/colors";
import { BaseComponent } from "../base-component";
import { Built, RenderBoundary } from "../pages/content-boundary";
import { UiUtils } from "../utils/ui-utils";
import type { KivTextInput } from "./kiv-text-input";
import { SimpleFinishPanel } from "./panels";

/**
 * The bar above the keyboard and the custom keyboard. They are drawn once, above all pages, for the input that has the
 * focus. Inputs reach them over the event bus, since they don't know the root component.
 */
export class TextInputSurfaces extends BaseComponent {
  /**
   * Changed in place, never replaced. The build functions read it when they are called, so a
   * surface that redraws by itself still finds the latest owner.
   */
  private readonly owners: { accessory?: KivTextInput | undefined; keyboard?: KivTextInput | undefined } = {};

  /**
   * Kept in a field because off must get the same function that was given to on.
   */
  private readonly listeners = {
    visibleAccessoryView: (accessory?: KivTextInput) => this.serve({ accessory }),
    visibleCustomKeyboard: (keyboard?: KivTextInput) => this.serve({ keyboard }),
    update: (accessory?: KivTextInput, keyboard?: KivTextInput) => this.serve({ accessory, keyboard }),
  };

  /**
   * Overwrites just the keys that are present, and an undefined value counts: { accessory:
   * undefined } clears the bar's owner and leaves the keyboard's alone.
   */
  private serve(owners: typeof this.owners): void {
    Object.assign(this.owners, owners);
    this.requestRender();
  }

  override componentDidMount(): void {
    super.componentDidMount();
    for (const [event, listener] of Object.entries(this.listeners)) {
      eventBus.on(event, listener);
      this.addDisposable({ dispose: () => eventBus.off(event, listener) });
    }
  }

  override render(): ReactNode {
    return (
      <KeyboardDock>
        <Surface slot="inputAccessView" build={() => renderPanel(this.owners.accessory)} />
        <Surface slot="customKeyboardHandler" build={() => renderKeyboard(this.owners.keyboard)} />
      </KeyboardDock>
    );
  }
}

interface SurfaceProps {
  slot: "inputAccessView" | "customKeyboardHandler";
  build(): ReactNode;
}

/**
 * One slot of the dock. It puts itself on the event bus under its slot name, so that others can
 * call setFocus and updateText without a ref.
 */
class Surface extends Component<SurfaceProps> implements InputSurface {
  private focused = false;
  /** Changes with the focus, so that each input gets a fresh keyboard even if the last one had the same kind. */
  private turn = 0;

  override componentDidMount(): void {
    eventBus[this.props.slot] = this;
  }

  override componentWillUnmount(): void {
    // If another surface has taken the slot meanwhile, its registration must stay.
    if (eventBus[this.props.slot] === this) eventBus[this.props.slot] = undefined;
  }

  /**
   * Going straight from one input to the next raises turn from 1 to 2, and the new key mounts the
   * content afresh. Losing the focus needs no new turn, since nothing is drawn then.
   */
  setFocus(focused: boolean): void {
    this.focused = focused;
    if (focused) this.turn++;
    this.forceUpdate();
  }

  /**
   * The text itself isn't used: builders receive the input, and this only asks for a redraw.
   */
  updateText(_text: string): void {
    this.forceUpdate();
  }

  override render(): ReactNode {
    return (
      this.focused && (
        <RenderBoundary key={this.turn} origin="keyboard">
          <Built build={this.props.build} />
        </RenderBoundary>
      )
    );
  }
}

/**
 * The plain bar stands in when the input has no builder. What a builder returns is drawn as it is.
 */
function renderPanel(input: KivTextInput | undefined): ReactNode {
  if (!input) return null;
  const { customPanelBuilder } = input.props;
  return customPanelBuilder ? customPanelBuilder(input) : <SimpleFinishPanel />;
}

/**
 * Without a builder the slot stays empty. Otherwise the keyboard gets the height its builder
 * states, and a coloured strip below it fills the bottom safe area.
 */
function renderKeyboard(input: KivTextInput | undefined): ReactNode {
  const builder = input?.props.customKeyboardBuilder;
  if (!input || !builder) return null;
  return (
    <>
      <View style={{ height: builder.keyboardHeight() }}>{builder.build(input)}</View>
      <View
        style={{
          height: UiUtils.safeAreaBottomHeight(),
          backgroundColor: builder.bottomSafeAreaColor ?? Colors.keyboardBg,
        }}
      />
    </>
  );
}
