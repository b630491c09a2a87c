/** Those below `monthTrend` go day by day. */
export enum IncomeTrendStatType {
  recentMonth = 0,
  recent3Month = 1,
  recentHalfYear = 2,
  monthTrend = 3,
}

/** The ranges above every income trend. */
export const incomeTrendLabelDataList = [
  { type: IncomeTrendStatType.recentMonth, title: "近1月" },
  { type: IncomeTrendStatType.recent3Month, title: "近3月" },
  { type: IncomeTrendStatType.recentHalfYear, title: "近半年" },
  { type: IncomeTrendStatType.monthTrend, title: "月趋势" },
];
