type Listener = (...args: any[]) => void;

/** The bar above the keyboard, or the custom keyboard: one of each for the whole client, drawn above every page. */
export interface InputSurface {
  setFocus(focused: boolean): void;
  forceUpdate(): void;
}

/** Named events between parts that don't know each other. */
export class EventBus {
  readonly events = new Map<string, Set<Listener>>();
  /** registers itself when it is drawn, as does the keyboard */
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

  /** Calls those who listen now: whoever comes or goes meanwhile counts from the next emission. */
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
