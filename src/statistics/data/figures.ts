import type { DispensingPersonnelRow, GetExecuteSummaryRsp } from "./work-records";

/** A figure on a card. */
export interface Figure {
  title: string;
  count: number | string | undefined;
  /** true for a count, which isn't shown as money */
  showNum?: boolean;
  /** for payments with member cards: the parts from paid-in money and from bonus money */
  principal?: number | undefined;
  present?: number | undefined;
}

export const counted = (title: string, count: number | undefined): Figure => ({ title, count, showNum: true });

/** Leaves out what the service hasn't told, instead of showing it as 0. */
export const known = (figures: Figure[]): Figure[] => figures.filter(({ count }) => count !== undefined);

export const dispensingFigures = (row: DispensingPersonnelRow = {}): Figure[] => [
  counted("发药单数", row.dispensingNumber),
  counted("发药处方", row.__allPrescriptionCount),
  counted("发药种数", row.typeNumber),
];

export const treatmentFigures = (summary: GetExecuteSummaryRsp["summary"] = {}): Figure[] => [
  counted("执行次数", summary.totalCount),
  counted("服务人数", summary.servicePersonCount),
  { title: "执行金额", count: summary.totalActualAmount },
];
