/** Below this age the months are shown too. */
const yearsWithMonths = 12;

export class Age {
  constructor(
    public year?: number,
    public month?: number,
    public day?: number,
  ) {}

  /** Empty when the age is unknown; a baby's age is shown in months and days. */
  get displayAge(): string {
    const { year, month, day } = this;
    if (year == null && month == null && day == null) return "";
    if (year) return `${year}岁${month && year < yearsWithMonths ? `${month}个月` : ""}`;
    if (month) return `${month}个月${day ? `${day}天` : ""}`;
    return `${day ?? 0}天`;
  }

  /** The age in years with the months as a fraction. */
  get AgeToPoint(): number {
    return Number(((this.year ?? 0) + (this.month ?? 0) / 12).toFixed(2));
  }
}
