import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { actionEvent } from "@/bloc/bloc";
import { CDSSAgent } from "@/outpatient/data/reference/cdss-agent";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import { sheetPages as pages } from "./sheet-pages";

/** What the review of the prescriptions has found. */
export class SheetReview {
  constructor(private readonly visit: OpenVisit) {}

  @actionEvent(events._EventViewAiVerifyResult)
  async view(): Promise<void> {
    await pages.review(this.visit.state.aiVerify);
  }

  @actionEvent(events._EventViewVerifyDoubleSignResult)
  async sign({ confirmSign }: events._EventViewVerifyDoubleSignResult): Promise<void> {
    if (confirmSign) await signForRisks(this.visit);
  }
}

/** Has the sheet reviewed. If that fails, the doctor can go on without a review. */
export async function review({ sheet, state }: OpenVisit): Promise<void> {
  const found = await CDSSAgent.outpatientVerify(sheet).catchIgnore();
  if (found) state.aiVerify = found;
}

/** Asks the doctor to take the responsibility for what the review forbids. */
export async function signForRisks(visit: OpenVisit): Promise<boolean> {
  const { risks, forbidden } = visit.state;
  const reasons = [...new Set(forbidden.map(({ reasonText }) => reasonText))].filter(Boolean);
  const question = [...reasons, "处方存在禁用风险，确认继续使用并再次签名？"].join("\n");
  const answer = await showQueryDialog("双签确认", question, "确认签名");
  if (answer !== DialogIndex.positive) {
    visit.scrollTo(OutpatientContentRefKey.review);
    return false;
  }
  visit.state.signedRisks = risks;
  visit.update();
  return true;
}
