import { isRefused } from "@/net/refusal";
import { OutpatientAgent } from "./outpatient-agent";
import { OutpatientTabId } from "./outpatient-codes";
import type { OutpatientListItem } from "./outpatient-replies";

/** Looks in the list of consultations for a visit that was sent, but whose answer was lost. */
export class SentVisit {
  /** the time on this device when the first try with an unknown outcome was sent */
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

  /** Only finds visits that were created or completed since then. */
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
