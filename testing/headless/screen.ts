import type { Drawn } from "./drawn";

/** Something that can be tapped. */
export interface Offer {
  text: string;
  view: Drawn;
  /** of an entry in a list */
  id?: string;
}

/** Icons are characters of a font of their own. */
const isRead = (text: string) => /[^\s\uE000-\uF8FF]/.test(text);

const rowOf = (view?: Drawn): Drawn | undefined => (!view || view.type === "Row" ? view : rowOf(view.parent));

/** What somebody sees of a client that is drawn without a browser, and what he can do there. */
export abstract class Screen {
  /** the entry of a list that was opened last */
  lastRow: string | undefined;

  protected abstract readonly root: Drawn;

  // ------------------------------------------------------------ what can be read

  /** Everything from top to bottom, without the pages below the top one. */
  private *visible(view: Drawn = this.root): Iterable<Drawn> {
    const { type, props } = view;
    if (view.hidden || (type === "NavigatorItem" && (props.closing || !(props.active || props.passThrough)))) return;
    yield view;
    const children = type === "ViewPager" ? view.children.slice(view.page, view.page + 1) : view.children;
    for (const child of children) yield* this.visible(child);
  }

  textsIn(view?: Drawn): string[] {
    const texts = [...this.visible(view)].map(({ type, props, value }) => (type === "text" ? props.text : value));
    return texts.filter(isRead);
  }

  get texts(): string[] {
    return this.textsIn();
  }

  /** All pages and dialogs that are open, the top one last. */
  protected get pages(): Drawn[] {
    const pagesIn = (view: Drawn): Drawn[] => (view.type === "NavigatorItem" ? [view] : view.children.flatMap(pagesIn));
    return pagesIn(this.root).filter(({ props }) => !props.closing && !props.passThrough);
  }

  /** The pages and dialogs that somebody can be on: in a loading dialog there is nothing to tap. */
  get usablePages(): Drawn[] {
    const isOffered = (view: Drawn): boolean =>
      (!!view.props.onClick && view.parent?.type !== "NavigatorItem") || view.children.some(isOffered);
    return this.pages.filter(isOffered);
  }

  /** What this page shows, also below others. */
  textsOf(page: Drawn): string[] {
    return page.children.flatMap((view) => this.textsIn(view));
  }

  /** What the page or dialog on top shows. */
  get sheet(): string[] {
    return this.textsIn(this.pages.at(-1));
  }

  /** The name of the page on top. */
  get pageName(): string | undefined {
    return [...this.visible(this.pages.at(-1))].find(({ props }) => props.accessibilityLabel)?.props.accessibilityLabel;
  }

  /** What the program has just said, in a short message or a dialog. */
  get said(): string {
    const messages = [...this.visible()].filter(({ props }) => props.passThrough);
    const dialog = this.pageName === "kiv-dialog" ? this.sheet : [];
    return [...messages.flatMap((view) => this.textsIn(view)), ...dialog].join(" ");
  }

  /** Everything that can be tapped. */
  get offers(): Offer[] {
    return [...this.visible()].flatMap((view) => {
      // a tap beside everything else only closes the keyboard
      if (!view.props.onClick || view.parent?.type === "NavigatorItem") return [];
      return { text: view.props.accessibilityLabel || this.textsIn(view).join(" "), view };
    });
  }

  /** The entries of the list on the screen. */
  get rows(): Offer[] {
    const rows = this.offers.filter(({ view }) => view.parent?.type === "Row");
    return rows.map(({ view }) => ({ text: this.textsIn(view).join(" "), view, id: view.parent!.props.id }));
  }

  /** The first text input after a text, hint or label that is meant. */
  protected inputAfter(isMeant: (text: string) => boolean): Drawn | undefined {
    const views = [...this.visible()];
    const place = views.findIndex(({ props }) =>
      [props.text, props.placeholder, props.accessibilityLabel].some((text) => text && isMeant(text)),
    );
    const input = place < 0 ? undefined : views.slice(place).find(({ type }) => type === "TextInput");
    return input?.props.editable === false ? undefined : input;
  }

  // ------------------------------------------------------------ what can be done

  protected press({ view }: Offer): void {
    this.lastRow = rowOf(view)?.props.id ?? this.lastRow;
    view.tap();
  }

  /** The system's button. */
  protected pressBack(): void {
    const page = this.pages.findLast(({ props }) => props.active);
    const listener =
      page && [...this.visible(page)].findLast(({ type, props }) => type === "WillPopListener" && props.onWillPop);
    if (listener) listener.props.onWillPop(false);
    else page?.props.onBack();
  }
}
