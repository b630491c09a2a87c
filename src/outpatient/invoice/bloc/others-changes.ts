import { filter } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { newsOf } from "@/bloc/page-news";
import { OutpatientAgent } from "../../data/outpatient-agent";
import type { OpenVisit } from "./open-visit";
import { loadStored } from "./sheet-versions";
import { takePastHistory, takeStored } from "./shown-sheet";

/** What others change while a page has the visit open: the front desk, the cashier, the doctor on another page or device. */
export class OthersChanges {
  constructor(private readonly visit: OpenVisit) {
    const messages = onlineMessageManager.outpatientMsgObserver.pipe(
      filter(({ id }) => id === visit.state.detailData?.id),
    );
    newsOf(messages, OutpatientAgent.changeObserver, visit.freed)
      .subscribe(() => {
        if (!this.isBusy) void this.follow();
        // a bad connection may have kept it away
        void takePastHistory(visit);
      })
      .addToDisposableBag(visit);
  }

  /** Whether the sheet is just being stored, which the service tells of as well, also while the page closes. */
  private get isBusy(): boolean {
    return this.visit.isFinishing || this.visit.isLeaving || this.visit.slowStep.isRunning;
  }

  /** Reads what the service has now, such as what was paid while the doctor was changing the sheet. */
  async follow(): Promise<void> {
    const { sheet } = this.visit.state.detailData ? this.visit : {};
    if (!sheet?.id) return;
    const wasBusy = this.isBusy;
    const stored = await loadStored(sheet.id).catchIgnore();
    if (stored && sheet === this.visit.sheet && (wasBusy || !this.isBusy)) takeStored(this.visit, stored);
  }

  /** Call it before the visit ends: a phone that has just woken up may not have heard of all changes yet. */
  async catchUp(): Promise<void> {
    const { id, isWaitVisit } = this.visit.sheet;
    if (!id || !isWaitVisit) return;
    const stored = await this.visit.slowStep.run("正在核对", () => loadStored(id)).catchIgnore();
    if (stored?.isWaitVisit) takeStored(this.visit, stored);
  }
}
