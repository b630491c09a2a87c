import { AppState } from "@/base-business/app-state";
import { Disposable, type DisposableBag } from "@/common-base-module/disposable";
import { LogUtils } from "@/common-base-module/log";

/**
 * Milliseconds without a change before the draft is written. So the screen is updated first, and fast typing causes
 * only one write.
 */
const pause = 400;
/**
 * Milliseconds until the draft is written even while changes continue: the most that is lost if the application is
 * killed.
 */
const longest = 3000;

/** Saves a page's draft while the user works, so that little is lost if the application is closed. */
export class DraftKeeper<T extends object> extends Disposable {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private changedSince = 0;
  private written: string | undefined;
  private hasFailed = false;

  /** `draft` answers undefined while there is nothing to save. */
  constructor(
    owner: DisposableBag,
    private readonly draft: () => T | undefined,
    private readonly save: (draft: T, json: string) => Promise<unknown>,
  ) {
    super();
    this.addToDisposableBag(owner);
    AppState.foregroundState.subscribe((isInForeground) => !isInForeground && this.flush()).addToDisposableBag(owner);
  }

  /** Whether the last changes haven't been saved yet, or couldn't be. */
  get isBehind(): boolean {
    return this.timer !== undefined || this.hasFailed;
  }

  /** Call it when something may have changed. */
  readonly touch = (): void => {
    if (this.isDisposed) return;
    const now = Date.now();
    if (!this.timer) this.changedSince = now;
    clearTimeout(this.timer);
    this.timer = setTimeout(this.write, Math.min(pause, this.changedSince + longest - now));
  };

  /** Writes waiting changes at once. */
  flush(): void {
    if (this.timer) this.write();
  }

  override dispose(): void {
    super.dispose();
    clearTimeout(this.timer);
  }

  private readonly write = (): void => {
    clearTimeout(this.timer);
    this.timer = undefined;
    const draft = this.draft();
    const json = draft && JSON.stringify(draft);
    if (!json || json === this.written) return;
    this.written = json;
    this.save(draft, json).then(
      () => (this.hasFailed = false),
      (error) => {
        // say nothing now: the page saves again when the user leaves, and reports a failure then
        this.written = undefined;
        this.hasFailed = true;
        LogUtils.w(`DraftKeeper: ${error}`);
      },
    );
  };
}
