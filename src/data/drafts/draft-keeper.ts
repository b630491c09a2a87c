import { clinicMark } from "@/base-business/clinic-cache";
import { openWork } from "@/base-business/open-work";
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

/** Saves a page's draft while the user works, so that little is lost however the page is closed. */
export class DraftKeeper<T extends object> extends Disposable {
  /** The draft's place goes by employee and clinic: once they have changed, it must not land among somebody else's. */
  private readonly isSameClinic = clinicMark();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private changedSince = 0;
  private written: string | undefined;
  private writing: Promise<void> | undefined;
  private hasFailed = false;

  /** `draft` answers undefined while there is nothing to save. */
  constructor(
    owner: DisposableBag,
    private readonly draft: () => T | undefined,
    private readonly save: (draft: T, json: string) => Promise<unknown>,
  ) {
    super();
    this.addToDisposableBag(owner);
    owner.addDisposable(openWork.followDraft(() => this.flush()));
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

  /** Writes waiting changes at once. Resolves when no write is under way; `isBehind` then tells whether it has worked. */
  async flush(): Promise<void> {
    if (this.timer) this.write();
    await this.writing;
  }

  override dispose(): void {
    super.dispose();
    clearTimeout(this.timer);
  }

  private readonly write = (): void => {
    clearTimeout(this.timer);
    this.timer = undefined;
    const draft = this.isSameClinic() ? this.draft() : undefined;
    const json = draft && JSON.stringify(draft);
    if (!json || json === this.written) return;
    this.written = json;
    this.writing = this.save(draft, json).then(
      () => {
        this.hasFailed = false;
      },
      (error) => {
        // say nothing now: the page saves again when the user leaves, and reports a failure then
        this.written = undefined;
        this.hasFailed = true;
        LogUtils.w(`DraftKeeper: ${error}`);
      },
    );
  };
}
