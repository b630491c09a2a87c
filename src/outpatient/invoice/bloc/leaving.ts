/*
 * Handles three ways of leaving an open visit early: going back, deleting the visit, and deleting
 * only its draft. Each path that isn't cancelled ends in `visit.leave()`, after the removals it
 * needs have been awaited.
 */
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { actionEvent } from "@/bloc/bloc";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { untouchedVisits } from "../../data/untouched-visits";
import * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import type { VisitDraft } from "./visit-draft";

/** The page is left before the visit ends; what the doctor has begun may be deleted. */
export class Leaving {
  constructor(
    private readonly visit: OpenVisit,
    private readonly draft: VisitDraft,
  ) {}

  @actionEvent(events._EventBack)
  async goBack(): Promise<void> {
    // When this is false the page closes without a question and the draft stays as it is.
    if (this.draft.lacksChanges) {
      const answer = await showQueryDialog("提示", "门诊单已修改，离开后修改不会保存，确认离开？", "离开");
      if (answer !== DialogIndex.positive) return;
      // left over from before the visit ended elsewhere
      if (this.visit.sheet.isVisited) await this.draft.remove();
    }
    this.visit.leave();
  }

  @actionEvent(events._EventDeleteOutpatient)
  async deleteVisit(): Promise<void> {
    const { visit } = this;
    const answer = await showQueryDialog("确认删除本次接诊？", "删除后不能恢复", "删除");
    if (answer !== DialogIndex.positive) return;
    // Taken before the slow step, so a sheet loaded meanwhile can't change which visit is deleted.
    const { id } = visit.sheet;
    visit.hasChanged = false;
    untouchedVisits.delete(id ?? "");
    await visit.slowStep.run("正在删除", async () => {
      await this.draft.remove();
      // Without an id there is only the draft to remove.
      if (id) await OutpatientAgent.deleteOnlineDraft(id, 0);
    });
    visit.leave();
  }

  @actionEvent(events._EventDeleteDraft)
  async deleteDraft(): Promise<void> {
    // Unlike `deleteVisit`, this asks nothing and makes no delete request for the visit itself.
    this.visit.hasChanged = false;
    await this.draft.remove();
    this.visit.leave();
  }
}
