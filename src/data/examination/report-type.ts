// The service imports this file too, so it must not import anything.

/** `type` of an examination, which decides how its report looks. */
export enum ReportType {
  /** a laboratory test (检验) */
  inspection = 1,
  /** an examination (检查) */
  check = 2,
}
