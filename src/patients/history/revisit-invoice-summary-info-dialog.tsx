/*
 * Draws a follow-up as plain rows, the plan above the divider and the record of what was done
 * below it. `show` is attached to the component and opens it by id: it starts the request and
 * hands the promise to `showSummary`, which calls the draw callback only with a loaded record, so
 * the component drawn there doesn't have to deal with a missing one.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { DividerLine } from "@/base-ui/views/dividers";
import { ImageUpdateView } from "@/base-ui/widgets/images/image-update-view";
import { RevisitAgent } from "@/data/revisit/revisit-agent";
import type { RevisitRecordDetail } from "@/data/revisit/revisit-records";
import { Sizes } from "@/theme/sizes";
import { showSummary } from "./show-summary";
import { SummaryRow, SummaryText, SummaryTitle } from "./summary-parts";

/** Shows a follow-up with its plan and result, without allowing changes. */
export function RevisitInvoiceSummaryInfoDialog({ detailData }: { detailData: RevisitRecordDetail }): ReactNode {
  // An undefined attachment list becomes an empty one, so the length check below leaves out the
  // whole row instead of failing.
  const { target, executorName, scheduleTime, createdByName, result, executeTime, attachments = [] } = detailData;
  return (
    <View style={{ gap: Sizes.dp8 }}>
      <SummaryTitle title="随访计划" />
      <SummaryText text={target} />
      <SummaryRow title="随访人">{executorName}</SummaryRow>
      <SummaryRow title="计划时间">{scheduleTime?.format("yyyy-MM-dd")}</SummaryRow>
      <SummaryRow title="创建人">{createdByName}</SummaryRow>
      <DividerLine />
      <SummaryTitle title="执行记录" />
      <SummaryText text={result} />
      <SummaryRow title="随访方式">{detailData.getRevisitModeDisplay}</SummaryRow>
      <SummaryRow title="随访时间">{executeTime?.format("yyyy-MM-dd")}</SummaryRow>
      {attachments.length > 0 && (
        <SummaryRow title="附件">
          <ImageUpdateView imageList={attachments} />
        </SummaryRow>
      )}
    </View>
  );
}

RevisitInvoiceSummaryInfoDialog.show = (revisitId: string): Promise<void> =>
  showSummary(RevisitAgent.getRevisitRecordDetail(revisitId), (detailData) => (
    <RevisitInvoiceSummaryInfoDialog detailData={detailData} />
  ));
