import { AppState } from "@/base-business/app-state";
import { Disposable, type DisposableBag } from "@/common-base-module/disposable";
import { LogUtils } from "@/common-base-module/log";

/** The screen shows a change first; quick changes are written together. */
const patience = 400;

/** Keeps a page's draft as the page is, so that a closed application loses no more than the last moment. */
export class DraftKeeper<T extends object> extends Disposable {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private written: string | undefined;
  private hasFailed = false;

  /** `draft` answers nothing while there is nothing to keep. */
  constructor(
    owner: DisposableBag,
    private readonly draft: () => T | undefined,
    private readonly save: (draft: T) => Promise<unknown>,
  ) {
    super();
    this.addToDisposableBag(owner);
    AppState.foregroundState
      .subscribe((isInForeground) => !isInForeground && this.timer && this.write())
      .addToDisposableBag(owner);
  }

  /** The last changes aren't kept yet, or couldn't be. */
  get isBehind(): boolean {
    return this.timer !== undefined || this.hasFailed;
  }

  /** Something may have changed. */
  readonly touch = (): void => {
    if (!this.isDisposed) this.timer ??= setTimeout(this.write, patience);
  };

  override dispose(): void {
    super.dispose();
    clearTimeout(this.timer);
  }

  private readonly write = (): void => {
    clearTimeout(this.timer);
    this.timer = undefined;
    const draft = this.draft();
    const text = draft && JSON.stringify(draft);
    if (!draft || text === this.written) return;
    this.written = text;
    this.save(draft).then(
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
