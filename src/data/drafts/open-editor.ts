import { distinctUntilChanged, interval, map, type Observable, startWith } from "rxjs";
import { openWork, type WorkingPage } from "@/base-business/open-work";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";

/** Milliseconds between two looks into an open editor, which doesn't tell of its changes. */
const pause = 1000;

/**
 * The page that a sheet opens to have a part of it edited. What is written there belongs into the sheet's draft
 * meanwhile, since the application may end at any moment. The page tells it by `written`.
 */
export class OpenEditor<Draft> {
  private readonly below = new Set(openWork.openPages);
  /** Whether the draft has, or has had, something of it. */
  isKept = false;

  /** Make it just before the page opens. `put` writes the page's answer into the sheet. */
  constructor(private readonly put: (draft: Draft, answer: any) => void) {}

  /** Tells of each change. */
  get changes(): Observable<unknown> {
    return interval(pause).pipe(
      map(() => JSON.stringify(this.page?.written?.())),
      startWith(undefined),
      distinctUntilChanged(),
    );
  }

  get hasContent(): boolean {
    return this.page?.written?.() !== undefined;
  }

  /** Whether the sheet's page closes, too. The draft then keeps what it has. */
  get isSheetClosed(): boolean {
    const { routeKey } = [...this.below].at(-1) ?? {};
    return !!routeKey && !KIVNavigator.getAllRoutes().some(({ _innerKey }) => _innerKey === routeKey);
  }

  /** Writes what is there now into the draft. Call what it answers once that is stored. */
  putInto(draft: Draft): () => void {
    const { page } = this;
    const answer = page?.written?.();
    if (!page || answer === undefined) return () => {};
    const text = JSON.stringify(answer);
    this.put(draft, answer);
    this.isKept = true;
    return () => openWork.keep(page, text);
  }

  private get page(): WorkingPage | undefined {
    return openWork.openPages.find((page) => !this.below.has(page));
  }
}
