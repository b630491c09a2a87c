import type { DisposableLike } from "@/common-base-module/disposable";
import { AppState } from "./app-state";

/** An open page, and whether closing it now would lose something that its own draft doesn't have. */
export interface WorkingPage {
  /** the route that the page stands on */
  readonly routeKey?: string;
  hasUnsavedWork(): boolean;
  /**
   * What the page would answer if the user confirmed it now; undefined while he has changed nothing. Its opener may put
   * that into his draft.
   */
  written?(): unknown;
}

/** Writes a page's draft at once. */
type DraftWriter = () => Promise<unknown>;

/**
 * What the employee has entered on the open pages. Whatever closes them from outside, such as a sign-out or a change of
 * clinic, first has the drafts written, while `session` still says where they belong.
 */
class OpenWork {
  private readonly drafts = new Set<DraftWriter>();
  private readonly pages = new Set<WorkingPage>();
  /** what the drafts of their openers have of the pages */
  private readonly kept = new WeakMap<WorkingPage, string>();

  constructor() {
    // the system may end the application without another word
    AppState.foregroundState.subscribe((isInForeground) => !isInForeground && void this.writeDrafts());
  }

  followDraft(write: DraftWriter): DisposableLike {
    this.drafts.add(write);
    return { dispose: () => this.drafts.delete(write) };
  }

  followPage(page: WorkingPage): { dispose(): void } {
    this.pages.add(page);
    return { dispose: () => void this.pages.delete(page) };
  }

  /** those opened last come last */
  get openPages(): readonly WorkingPage[] {
    return [...this.pages];
  }

  /** Call it when the opener's draft has what the page has written. */
  keep(page: WorkingPage, written: string): void {
    this.kept.set(page, written);
  }

  /** Never rejects: a page whose draft can't be written has unsaved work. */
  async writeDrafts(): Promise<void> {
    await Promise.allSettled(Array.from(this.drafts, (write) => write()));
  }

  /** Whether closing these routes, or else all, would lose something. Have the drafts written first. */
  isAtRisk(routeKeys?: readonly string[]): boolean {
    const closing = ({ routeKey = "" }: WorkingPage) => !routeKeys || routeKeys.includes(routeKey);
    return [...this.pages].some((page) => closing(page) && this.wouldLose(page));
  }

  /** Whether closing the page would lose something that neither its own draft nor its opener's has. */
  wouldLose(page: WorkingPage): boolean {
    if (!page.hasUnsavedWork()) return false;
    const kept = this.kept.get(page);
    return kept === undefined || kept !== JSON.stringify(page.written?.());
  }
}

export const openWork = new OpenWork();
