import type { HostNode, TextInputHandle, TextInputProps } from "../face";
import { letIn } from "../motion/keep-out";
import { type KeyboardUser, keyboard } from "./keyboard-dock-state";
import { caretAfter } from "./text-input-caret";

type Element = HTMLInputElement | HTMLTextAreaElement;

/**
 * A text input on the screen. The DOM element holds the text itself: if React rendered it from the client's answers, an
 * input method would lose the characters that it is composing.
 */
export class TextField implements TextInputHandle {
  props: TextInputProps = {};
  element: Element | null = null;
  /** the text that the client was last told */
  private known: string;
  private composing = false;
  private focused = false;
  private selectOnClick = false;
  private contentHeight = 0;
  /** the lowest content seen so far, which is a single line */
  private lineHeight: number | undefined;
  /** with which text and style that was measured: the page is laid out anew for it */
  private measured = "";
  private willMeasure = false;
  private readonly keyboardUser: KeyboardUser;

  constructor(readonly initialText: string) {
    this.known = initialText;
    const field = this;
    this.keyboardUser = {
      get customKeyboard() {
        return field.props.customKeyboard === true;
      },
      onWillShow: (event) => this.props.onKeyboardWillShow?.(event),
      // scroll again: the browser did it when the focus came, before the keyboard had reduced the view's height
      onShown: () => this.element?.scrollIntoView({ block: "nearest" }),
    };
  }

  readonly attach = (node: HostNode | null) => {
    this.element = node as unknown as Element | null;
  };

  // ------------------------------------------------------------ what the client calls

  get hostNode(): HostNode | null {
    return this.element as unknown as HostNode | null;
  }

  focus(): void {
    if (this.props.editable === false || !this.element) return;
    // a dialog may still be closing over the page that goes on
    letIn(this.element);
    this.element.focus();
  }

  /** Puts the caret at the end; browsers would put it at the start. */
  focusAtEnd(): void {
    const { length } = this.getValue();
    if (this.props.editable !== false) this.element?.setSelectionRange(length, length);
    this.focus();
  }

  blur(): void {
    this.element?.blur();
    // the browser reports no blur while another window has the focus
    this.leave();
  }

  isFocused(): boolean {
    return this.focused;
  }

  getValue(): string {
    return this.element?.value ?? this.known;
  }

  setValue(text: string): void {
    // the client only repeats the text it knows, while the input method has already gone on
    if (this.composing && text === this.known) return;
    this.known = text;
    const { element } = this;
    if (!element || element.value === text) return;
    const caret = caretAfter(element.value, element.selectionStart ?? 0, text);
    element.value = text;
    // setting the text makes the browser drop what was being composed, without an event
    this.composing = false;
    // some browsers move the focus together with the caret
    if (this.focused) element.setSelectionRange(caret, caret);
    this.reportContentSize();
  }

  clear(): void {
    if (this.element) this.element.value = "";
    this.reportText();
  }

  insertText(text: string): void {
    const { element } = this;
    if (!element) return;
    const [start, end] = this.selection();
    const room = (this.props.maxLength ?? Number.POSITIVE_INFINITY) - (element.value.length - (end - start));
    this.replace(text.slice(0, Math.max(0, room)), start, end);
  }

  deleteCurrentChar(): void {
    const [start, end] = this.selection();
    // by code points, so that an emoji isn't cut in half
    const before = [...this.getValue().slice(0, start)];
    this.replace("", start < end ? start : start - (before.pop()?.length ?? 0), end);
  }

  private selection(): [start: number, end: number] {
    const { length } = this.getValue();
    return [this.element?.selectionStart ?? length, this.element?.selectionEnd ?? length];
  }

  private replace(text: string, start: number, end: number): void {
    const { element } = this;
    if (!element) return;
    element.setRangeText(text, start, end, "end");
    // the browser scrolls to the caret only for its own keys
    if (element.selectionEnd === element.value.length) element.scrollLeft = element.scrollWidth;
    this.reportText();
  }

  // ------------------------------------------------------------ what the browser reports

  readonly onInput = () => {
    this.reportText();
    this.reportContentSize();
  };

  readonly onCompositionStart = () => {
    this.composing = true;
  };

  readonly onCompositionEnd = () => {
    this.composing = false;
    this.reportText();
  };

  readonly onFocus = () => {
    // the window has got the focus back, and the input had never lost it
    if (this.focused) return;
    this.focused = true;
    if (this.props.selectTextOnFocus) {
      this.element?.select();
      this.selectOnClick = true;
    }
    keyboard.use(this.keyboardUser);
    this.props.onFocus?.();
  };

  readonly onBlur = () => {
    if (document.activeElement !== this.element) this.leave();
  };

  /**
   * Keeps the whole text selected at the first click, which would set the caret. Inside a selection browsers set it only
   * after this event.
   */
  readonly onMouseUp = (event: { preventDefault(): void }) => {
    const [start, end] = this.selection();
    const all = end - start === this.getValue().length;
    if (this.selectOnClick && all) event.preventDefault();
    else if (this.selectOnClick && start === end) this.element?.select();
    this.selectOnClick = false;
  };

  readonly onSelect = () => {
    const [start, end] = this.selection();
    this.props.onSelectionChange?.({ start, end });
  };

  readonly onKeyDown = (event: { key: string; keyCode: number; nativeEvent: { isComposing: boolean } }) => {
    this.selectOnClick = false;
    // 229 means that the input method handles the key; Safari has no other sign for it
    if (event.key !== "Enter" || event.nativeEvent.isComposing || event.keyCode === 229 || this.props.multiline) return;
    this.props.onSubmitEditing?.(this.getValue());
    this.blur();
  };

  /**
   * Also called when the input is removed: the browser reports no blur then, but callers wait for the keyboard to
   * close.
   */
  leave(): void {
    if (!this.focused) return;
    this.focused = false;
    this.composing = false;
    keyboard.release(this.keyboardUser);
    this.props.onEndEditing?.(this.getValue());
    this.props.onBlur?.();
  }

  // ------------------------------------------------------------ after rendering

  keyboardChanged(): void {
    if (this.focused) keyboard.use(this.keyboardUser);
  }

  /** Shows a new default text, unless the user is typing. */
  defaultValueChanged(text: string): void {
    if (!this.focused) this.setValue(text);
  }

  /** Measures once for all that one event changes: the text, then what the client draws for it. */
  reportContentSize(): void {
    if (this.willMeasure || !this.props.onContentSizeChange) return;
    this.willMeasure = true;
    queueMicrotask(() => {
      this.willMeasure = false;
      this.measureContent();
    });
  }

  private measureContent(): void {
    const { onContentSizeChange } = this.props;
    const { element } = this;
    if (!onContentSizeChange || !element) return;
    const measured = `${element.style.cssText}\n${element.value}`;
    if (measured === this.measured) return;
    this.measured = measured;
    const height = this.heightOf(element);
    if (height === this.contentHeight) return;
    this.contentHeight = height;
    onContentSizeChange({ contentSize: { width: element.clientWidth, height } });
  }

  /** A content that doesn't fit tells its height itself, and none is lower than a line. Only otherwise measure a copy. */
  private heightOf(element: Element): number {
    const { offsetHeight, clientHeight, scrollHeight } = element;
    if (scrollHeight > clientHeight) return scrollHeight + offsetHeight - clientHeight;
    if (this.lineHeight !== undefined && offsetHeight <= this.lineHeight) return this.lineHeight;
    const height = contentHeight(element);
    this.lineHeight = Math.min(this.lineHeight ?? height, height);
    return height;
  }

  private reportText(): void {
    if (this.composing || !this.element || this.element.value === this.known) return;
    this.known = this.element.value;
    this.props.onChangeText?.(this.known);
  }
}

/** Measures a copy, because shrinking the element itself would move the scroll view around it. */
function contentHeight(element: Element): number {
  const copy = element.cloneNode() as Element;
  copy.value = element.value;
  Object.assign(copy.style, {
    position: "absolute",
    visibility: "hidden",
    width: `${element.offsetWidth}px`,
    height: "0",
    minHeight: "0",
  });
  element.after(copy);
  const height = copy.scrollHeight + copy.offsetHeight - copy.clientHeight;
  copy.remove();
  return height;
}
