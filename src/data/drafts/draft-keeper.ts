import { AppState } from "@/base-business/app-state";
import { Disposable, type DisposableBag } from "@/common-base-module/disposable";
import { LogUtils } from "@/common-base-module/log";

/** The screen shows a change first; what is typed without a pause is written together. */
const pause = 400;
/** So much is lost at most when the application is killed. */
const longest = 3000;

/** Keeps a page's draft as the page is, so that a closed application loses no more than the last moment. */
export class DraftKeeper<T extends object> extends Disposable {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private changedSince = 0;
  private written: string | undefined;
  private hasFailed = false;

  /** `draft` answers nothing while there is nothing to keep. */
  constructor(
    owner: DisposableBag,
    private readonly draft: () => T | undefined,
    private readonly save: (draft: T, json: string) => Promise<unknown>,
  ) {
    super();
    this.addToDisposableBag(owner);
    AppState.foregroundState.subscribe((isInForeground) => !isInForeground && this.flush()).addToDisposableBag(owner);
  }

  /** The last changes aren't kept yet, or couldn't be. */
  get isBehind(): boolean {
    return this.timer !== undefined || this.hasFailed;
  }

  /** Something may have changed. */
  readonly touch = (): void => {
    if (this.isDisposed) return;
    const now = Date.now();
    if (!this.timer) this.changedSince = now;
    clearTimeout(this.timer);
    this.timer = setTimeout(this.write, Math.min(pause, this.changedSince + longest - now));
  };

  /** Writes at once what waits to be written. */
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
        // the page saves once more on its way back, and tells of a failure then
        this.written = undefined;
        this.hasFailed = true;
        LogUtils.w(`DraftKeeper: ${error}`);
      },
    );
  };
}
