/** What a stock keeper weighs before ordering a goods: stock, sales, and the warnings that follow from them. */
export class GoodsPurchaseInfo {
  expiredWarnFlag?: boolean;
  shortageWarnFlag?: boolean;
  negativeProfitWarnFlag?: boolean;
  turnoverDaysWarnFlag?: boolean;
  turnoverDays?: number;
  /** fewer turnover days than this raise a warning */
  warnConfigTurnOverDays?: number;
  /** in percent of the price */
  profRat?: number;
  /** less stock than this raises a warning */
  warnConfigPackageCount?: number;
  packageCount?: number;
  packageUnit?: string;
  pieceCount?: number;
  pieceUnit?: string;
  totalCost?: number;
  /** packages a day */
  recentAvgSell?: number;

  /** 30盒5片; empty without stock */
  get displayStockInfo(): string {
    const { packageCount, packageUnit = "", pieceCount, pieceUnit = "" } = this;
    return (packageCount ? packageCount + packageUnit : "") + (pieceCount ? pieceCount + pieceUnit : "");
  }
}
