type Listener = (...args: any[]) => void;

/** The bar above the keyboard, or the custom keyboard: one of each for the whole client, drawn above every page. */
export interface InputSurface {
  setFocus(focused: boolean): void;
  forceUpdate(): void;
}

/** Named events between modules that don't know each other. */
export class EventBus {
  readonly events = new Map<string, Set<Listener>>();
  /** the bar above the keyboard and the custom keyboard enter themselves here when they are drawn */
  inputAccessView: (InputSurface & { updateText(text: string): void }) | undefined;
  customKeyboardHandler: InputSurface | undefined;

  on(event: string, listener: Listener): void {
    const listeners = this.events.get(event);
    if (listeners) listeners.add(listener);
    else this.events.set(event, new Set([listener]));
  }

  off(event: string, listener: Listener): void {
    const listeners = this.events.get(event);
    if (listeners?.delete(listener) && listeners.size === 0) this.events.delete(event);
  }

  /**
   * Calls the listeners that are registered now. Changes that a listener makes to the list count from the next
   * emission.
   */
  emit(event: string, ...args: unknown[]): void {
    for (const listener of [...(this.events.get(event) ?? [])]) listener(...args);
  }

  once(event: string, listener: Listener): void {
    const wrapper: Listener = (...args) => {
      listener(...args);
      this.off(event, wrapper);
    };
    this.on(event, wrapper);
  }
}

export const eventBus = new EventBus();
