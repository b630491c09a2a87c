// Draws the client without a browser: its views become plain objects that say what could be read, tapped and typed.
import { createContext, type ReactNode } from "react";
import createRenderer from "react-reconciler";

/** A drawn view. It has the methods that the client calls on scroll views, lists, pagers and text inputs. */
export class Drawn {
  parent: Drawn | undefined;
  readonly children: Drawn[] = [];
  hidden = false;
  /** what stands in a text input */
  value = "";
  /** the page at which a pager stands */
  page = 0;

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

  /** false once it, or something around it, was removed */
  get isDrawn(): boolean {
    return this.type === "root" || !!this.parent?.isDrawn;
  }

  hide(hidden: boolean): void {
    this.hidden = hidden;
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
  setPage(position: number): void {
    this.page = position;
    this.props.onPageSelected?.({ position });
  }
  setPageWithoutAnimation(position: number): void {
    this.setPage(position);
  }

  static focused: Drawn | undefined;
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
}

const tap = 2;
const insert = (parent: Drawn, child: Drawn, before?: Drawn) => parent.insert(child, before);
const remove = (parent: Drawn, child: Drawn) => parent.remove(child);
const hide = (view: Drawn) => view.hide(true);
const unhide = (view: Drawn) => view.hide(false);
const nothing = () => null;

const own = {
  rendererPackageName: "screen",
  rendererVersion: "1",
  extraDevToolsConfig: null,
  supportsMutation: true,
  supportsPersistence: false,
  supportsHydration: false,
  isPrimaryRenderer: true,
  supportsMicrotasks: true,
  scheduleMicrotask: queueMicrotask,
  scheduleTimeout: setTimeout,
  cancelTimeout: clearTimeout,
  noTimeout: -1,
  NotPendingTransition: null,
  HostTransitionContext: createContext(null),
  getRootHostContext: () => ({}),
  getChildHostContext: (context: object) => context,
  getPublicInstance: (view: Drawn) => view,
  // every change is drawn at once, as after a tap
  getCurrentUpdatePriority: () => tap,
  resolveUpdatePriority: () => tap,
  preloadInstance: () => true,

  createInstance: (type: string, props: object) => new Drawn(type, props),
  createTextInstance: (text: string) => new Drawn("text", { text }),
  finalizeInitialChildren: (_: Drawn, type: string, props: any) =>
    !!props.onLayout || !!props.autoFocus || type === "View",
  commitMount(view: Drawn, _type: string, props: any): void {
    props.onAttachedToWindow?.();
    props.onLayout?.({ layout: { x: 0, y: 0, width: 390, height: 44 } });
    if (props.autoFocus) view.focus();
  },
  commitUpdate: (view: Drawn, _type: string, _before: object, props: object) => view.become(props),
  commitTextUpdate: (view: Drawn, _: string, text: string) => view.become({ text }),
  appendInitialChild: insert,
  appendChild: insert,
  appendChildToContainer: insert,
  insertBefore: insert,
  insertInContainerBefore: insert,
  removeChild: remove,
  removeChildFromContainer: remove,
  clearContainer: (parent: Drawn) => void parent.children.splice(0),
  hideInstance: hide,
  hideTextInstance: hide,
  unhideInstance: unhide,
  unhideTextInstance: unhide,
};

/** What React calls besides has nothing to do here. */
const renderer = createRenderer(new Proxy(own, { get: (all, name) => (name in all ? all[name as never] : nothing) }));

/** Draws the element, and answers the root of what is drawn. */
export function draw(element: ReactNode): Drawn {
  const root = new Drawn("root", {});
  const report = (error: unknown) => console.error(error);
  // errors that a page catches itself are on the screen
  const container = renderer.createContainer(root, 1, null, false, null, "", report, nothing, report, nothing, null);
  renderer.updateContainerSync(element, container, null, null);
  renderer.flushSyncWork();
  return root;
}
