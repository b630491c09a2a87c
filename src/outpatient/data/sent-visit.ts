import { isRefused } from "@/net/refusal";
import { OutpatientAgent } from "./outpatient-agent";
import { OutpatientTabId } from "./outpatient-codes";
import type { OutpatientListItem } from "./outpatient-replies";

/** Finds in the queue what a try has put there whose answer got lost. */
export class SentVisit {
  /** when the first try went out of which nothing is known, by this device's clock */
  private since: number | undefined;

  async send<T>(write: () => Promise<T>): Promise<T> {
    const { since } = this;
    this.since ??= Date.now();
    try {
      const answer = await write();
      this.since = undefined;
      return answer;
    } catch (error) {
      if (isRefused(error)) this.since = since;
      throw error;
    }
  }

  /** Of the visits that have come or ended since. */
  async find(isMeant: (row: OutpatientListItem) => boolean, keyword = ""): Promise<OutpatientListItem | undefined> {
    const query = { tab: OutpatientTabId.normal, keyword, pageSize: 100 };
    const { result = [], currentTime } = (await OutpatientAgent.getOutpatientList(query)) ?? {};
    const now = Date.now();
    const since = (currentTime?.getTime() ?? now) - (now - (this.since ?? now));
    const found = result.find((row) => (row.statusLastModified?.getTime() ?? 0) >= since && isMeant(row));
    if (found) {
      this.since = undefined;
      OutpatientAgent.changeObserver.next(undefined);
    }
    return found;
  }
}
