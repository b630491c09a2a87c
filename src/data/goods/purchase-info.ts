/** What a stock keeper needs to know before ordering a goods: stock, sales, and the resulting warnings. */
export class GoodsPurchaseInfo {
  expiredWarnFlag?: boolean;
  shortageWarnFlag?: boolean;
  negativeProfitWarnFlag?: boolean;
  turnoverDaysWarnFlag?: boolean;
  turnoverDays?: number;
  /** warns when the stock will last fewer days than this */
  warnConfigTurnOverDays?: number;
  /** profit in percent of the price */
  profRat?: number;
  /** warns when there are fewer packages than this */
  warnConfigPackageCount?: number;
  packageCount?: number;
  packageUnit?: string;
  pieceCount?: number;
  pieceUnit?: string;
  totalCost?: number;
  /** packages sold per day */
  recentAvgSell?: number;

  /** Such as "30盒5片"; empty without stock. */
  get displayStockInfo(): string {
    const { packageCount, packageUnit = "", pieceCount, pieceUnit = "" } = this;
    return (packageCount ? packageCount + packageUnit : "") + (pieceCount ? pieceCount + pieceUnit : "");
  }
}
