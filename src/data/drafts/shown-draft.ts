import { filter, type Observable } from "rxjs";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import type { DisposableBag } from "@/common-base-module/disposable";

/** The draft on a page. Whoever comes back to the page may have submitted or deleted the draft on another one. */
export class ShownDraft {
  /** Whether it was submitted or deleted, and its user hasn't said that he still needs it. */
  isGone = false;

  /** `removals` emits the id of each draft that was submitted or deleted. */
  constructor(owner: DisposableBag, removals: Observable<string>, id: () => string | undefined) {
    removals
      .pipe(filter((removed) => removed === id()))
      .subscribe(() => {
        this.isGone = true;
      })
      .addToDisposableBag(owner);
  }

  /** Whether it is still needed. Asks the user only if it is gone. */
  async isNeeded(question: string): Promise<boolean> {
    if (this.isGone)
      this.isGone = (await showQueryDialog("", `该单据已在其他页面提交或删除，${question}`)) !== DialogIndex.positive;
    return !this.isGone;
  }
}
