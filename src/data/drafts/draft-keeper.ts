import { skip } from "rxjs";
import { clinicMark } from "@/base-business/clinic-cache";
import { openWork } from "@/base-business/open-work";
import { Disposable, type DisposableBag } from "@/common-base-module/disposable";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { OpenEditor } from "./open-editor";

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
  private editor: OpenEditor<T> | undefined;

  /**
   * `draft` answers undefined while there is nothing to save. `isWriting`: something is written on a page above the
   * sheet, which the draft will have too.
   */
  constructor(
    owner: DisposableBag,
    private readonly draft: (isWriting: boolean) => T | undefined,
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

  /**
   * Opens a page on which a part of the sheet is edited. `put` writes its answer into a sheet: meanwhile into the draft.
   * `remove` takes the draft away if there was nothing else in it, and the user has closed the page without an answer.
   */
  async whileWriting<Answer>(
    open: () => Promise<Answer | undefined>,
    put: (draft: T, answer: Answer) => void,
    remove: () => Promise<void>,
  ): Promise<Answer | undefined> {
    const editor = new OpenEditor(put);
    this.editor = editor;
    const writing = editor.changes.pipe(skip(1)).subscribe(this.touch);
    let isSheetClosed = false;
    const answer = await open().finally(() => {
      writing.unsubscribe();
      isSheetClosed = this.isDisposed || editor.isSheetClosed;
      if (!isSheetClosed) this.editor = undefined;
    });
    if (answer !== undefined || !editor.isKept || isSheetClosed) return answer;
    if (this.draft(false)) this.touch();
    else {
      await this.flush();
      this.written = undefined;
      await remove();
    }
    return undefined;
  }

  /** Writes waiting changes at once. Resolves when no write is under way; `isBehind` then tells whether it has worked. */
  async flush(): Promise<void> {
    if (this.timer || this.editor) this.write();
    await this.writing;
  }

  override dispose(): void {
    super.dispose();
    clearTimeout(this.timer);
  }

  private readonly write = (): void => {
    clearTimeout(this.timer);
    this.timer = undefined;
    const editor = this.editor?.hasContent ? this.editor : undefined;
    // all pages are closing, the upper ones first: the draft has what was written there
    if (this.editor?.isKept && !editor) return;
    const sheet = this.isSameClinic() ? this.draft(!!editor) : undefined;
    // what is written above the sheet isn't the sheet's yet
    const draft = sheet && editor ? JsonMapper.copy(sheet) : sheet;
    const stored = draft && editor?.putInto(draft);
    const json = draft && JSON.stringify(draft);
    if (!json || json === this.written) return;
    this.written = json;
    this.writing = this.save(draft, json).then(
      () => {
        this.hasFailed = false;
        stored?.();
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
