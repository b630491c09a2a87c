/** The two kinds of lists of past visits. */
export enum OutpatientHistoryPagType {
  visitHistory = 0,
  /** the patient's records, under the patient's card */
  caseHistory = 1,
}

export const historyTitle = (type: OutpatientHistoryPagType | undefined): string =>
  type === OutpatientHistoryPagType.caseHistory ? "历史病历" : "就诊历史";
