import { filter } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { Toast } from "@/base-ui/toast/toast";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { identify, takePaidForms } from "../../orders/sheet-orders";
import type { OpenVisit } from "./open-visit";
import { besideRecord, loadStored, sharedParts, takeChanges } from "./sheet-versions";
import { showSheet } from "./shown-sheet";

/** What others change while a page has the visit open: the front desk, the cashier, the doctor on another device. */
export class OthersChanges {
  constructor(private readonly visit: OpenVisit) {
    onlineMessageManager
      .follow(onlineMessageManager.outpatientMsgObserver, ({ id }) => id === visit.state.detailData?.id)
      .pipe(filter(() => !!visit.state.detailData?.id))
      .subscribe(() => void this.follow())
      .addToDisposableBag(visit);
    visit.billFreed.subscribe(() => void this.followPayment()).addToDisposableBag(visit);
  }

  private async follow(): Promise<void> {
    const { state, sheet } = this.visit;
    if (!state.isEditing) return this.showStored();
    if (!this.isBusy) await (sheet.isVisited ? this.followPayment() : this.followFrontDesk());
  }

  /** Whether the sheet is just being stored, which the service tells of as well. */
  private get isBusy(): boolean {
    return this.visit.isFinishing || this.visit.slowStep.isRunning;
  }

  /** While the sheet is only read. */
  private async showStored(): Promise<void> {
    const { visit } = this;
    const stored = await loadStored(visit.sheet.id!).catchIgnore();
    if (!stored || visit.state.isEditing || visit.slowStep.isRunning) return;
    showSheet(visit, stored);
    visit.update();
  }

  /** What is paid can't be changed any more, also if it was paid while the doctor was changing the sheet. */
  async followPayment(): Promise<void> {
    const { visit } = this;
    const { sheet } = visit;
    if (!sheet.isVisited) return;
    if (!visit.state.isEditing) return this.showStored();
    const stored = await loadStored(sheet.id!).catchIgnore();
    if (!stored || sheet !== visit.sheet || !visit.state.isEditing) return;
    if (takePaidForms(sheet, stored)) void Toast.show("已收费的项目不能修改，已恢复", { warning: true });
    Object.assign(sheet, { questionSheets: stored.questionSheets });
    identify(sheet);
    visit.recheck();
    visit.update();
  }

  /** The front desk may take the fee, or write down allergies, while the doctor has the sheet open. */
  private async followFrontDesk(): Promise<void> {
    const { visit } = this;
    const { sheet } = visit;
    const stored = await loadStored(sheet.id!).catchIgnore();
    if (!stored || sheet !== visit.sheet || this.isBusy) return;
    if (stored.isWaitVisit) return this.takeFrontDesk(stored);
    // finished on another device; if the doctor has written here too, he is asked when he submits it
    if (!visit.hasChanged && !sheet.draftId) showSheet(visit, stored);
    visit.update();
  }

  private takeFrontDesk(stored: OutpatientInvoiceDetail): void {
    const { visit } = this;
    const { sheet } = visit;
    takeChanges(sheet, stored, visit.stored.found);
    if (sheet.revisitStatus) visit.setRevisitStatus(sheet.revisitStatus);
    visit.stored.found = sharedParts(stored);
    visit.stored.besideRecord = besideRecord(stored);
    visit.recheck();
    visit.update();
  }

  /** Call it before the visit ends: a phone that has just woken up may not have heard of all changes yet. */
  async catchUp(): Promise<void> {
    const { id, isWaitVisit } = this.visit.sheet;
    if (!id || !isWaitVisit) return;
    const stored = await this.visit.slowStep.run("正在核对", () => loadStored(id)).catchIgnore();
    if (stored?.isWaitVisit) this.takeFrontDesk(stored);
  }
}
