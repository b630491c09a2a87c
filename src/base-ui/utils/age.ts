/** Below this age the months count too. */
const yearsWithMonths = 12;

export class Age {
  constructor(
    public year?: number,
    public month?: number,
    public day?: number,
  ) {}

  /** Empty when nothing is known; a baby's age is told in months and days. */
  get displayAge(): string {
    const { year, month, day } = this;
    if (year == null && month == null && day == null) return "";
    if (year) return `${year}岁${month && year < yearsWithMonths ? `${month}个月` : ""}`;
    if (month) return `${month}个月${day ? `${day}天` : ""}`;
    return `${day ?? 0}天`;
  }

  /** In years, the months as the fraction. */
  get AgeToPoint(): number {
    return Number(((this.year ?? 0) + (this.month ?? 0) / 12).toFixed(2));
  }
}
