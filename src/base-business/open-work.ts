import type { DisposableLike } from "@/common-base-module/disposable";
import { AppState } from "./app-state";

/** An open page, and whether closing it now would lose something that no draft holds. */
interface WorkingPage {
  /** the route that the page stands on */
  readonly routeKey?: string;
  hasUnsavedWork(): boolean;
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

  constructor() {
    // the system may end the application without another word
    AppState.foregroundState.subscribe((isInForeground) => !isInForeground && void this.writeDrafts());
  }

  followDraft(write: DraftWriter): DisposableLike {
    this.drafts.add(write);
    return { dispose: () => this.drafts.delete(write) };
  }

  followPage(page: WorkingPage): DisposableLike {
    this.pages.add(page);
    return { dispose: () => this.pages.delete(page) };
  }

  /** Never rejects: a page whose draft can't be written has unsaved work. */
  async writeDrafts(): Promise<void> {
    await Promise.allSettled(Array.from(this.drafts, (write) => write()));
  }

  /** Whether closing these routes, or else all, would lose something. Have the drafts written first. */
  isAtRisk(routeKeys?: readonly string[]): boolean {
    const closing = ({ routeKey = "" }: WorkingPage) => !routeKeys || routeKeys.includes(routeKey);
    return [...this.pages].some((page) => closing(page) && page.hasUnsavedWork());
  }
}

export const openWork = new OpenWork();
