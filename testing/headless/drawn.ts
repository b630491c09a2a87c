/** A view, as a plain object. It has the methods that the client calls on scroll views, lists, pagers and text inputs. */
export class Drawn {
  parent: Drawn | undefined;
  readonly children: Drawn[] = [];
  hidden = false;
  /** what stands in a text input */
  value: string;
  /** the page at which a pager stands */
  page: number;

  constructor(
    readonly type: string,
    public props: any,
  ) {
    this.value = props.defaultValue ?? "";
    this.page = props.initialPage ?? 0;
  }

  get hostNode(): this {
    return this;
  }

  /** Takes new props. A text input keeps its text while somebody types. */
  become(props: any): void {
    const { defaultValue } = this.props;
    this.props = props;
    if (props.defaultValue !== defaultValue && !this.isFocused()) this.value = props.defaultValue ?? "";
  }

  insert(child: Drawn, before?: Drawn): void {
    this.remove(child);
    child.parent = this;
    this.children.splice(before ? this.children.indexOf(before) : this.children.length, 0, child);
  }
  remove(child: Drawn): void {
    const place = this.children.indexOf(child);
    if (place >= 0) this.children.splice(place, 1);
    child.parent = undefined;
  }

  /** Somebody taps it, which closes the keyboard first. */
  tap(): void {
    Drawn.focused?.blur();
    this.props.onClick({ page_x: 0, page_y: 0, consume() {} });
  }

  // ------------------------------------------------------------ text inputs

  private static focused: Drawn | undefined;
  focus(): void {
    if (Drawn.focused === this || this.props.editable === false) return;
    Drawn.focused?.blur();
    Drawn.focused = this;
    this.props.onFocus?.();
  }
  blur(): void {
    if (Drawn.focused !== this) return;
    Drawn.focused = undefined;
    this.props.onBlur?.();
    this.props.onEndEditing?.(this.value);
  }
  isFocused(): boolean {
    return Drawn.focused === this;
  }
  getValue(): string {
    return this.value;
  }
  setValue(text: string): void {
    this.value = text;
  }
  /** Replaces the text, as if it had been typed. */
  enter(text: string): void {
    this.value = text;
    this.props.onChangeText?.(text);
  }
  clear(): void {
    this.enter("");
  }
  insertText(text: string): void {
    this.enter(this.value + text);
  }
  deleteCurrentChar(): void {
    this.enter(this.value.slice(0, -1));
  }

  // ------------------------------------------------------------ what can be scrolled

  setPage(position: number): void {
    this.page = position;
    this.props.onPageSelected?.({ position });
  }
  setPageWithoutAnimation(position: number): void {
    this.setPage(position);
  }
  scrollTo(): void {}
  scrollToWithDuration(): void {}
  scrollChildToVisible(): void {}
  scrollToIndex(): void {}
  startRefresh(): void {}
  refreshComplete(): void {}
  resetToInitialState(): void {}
  async captureToFile(): Promise<boolean> {
    return false;
  }
}
