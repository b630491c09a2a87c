// Shared with the service, so this file imports nothing.

/** `type` of an examination: how its report looks. */
export enum ReportType {
  /** a laboratory test (检验) */
  inspection = 1,
  /** an examination (检查) */
  check = 2,
}
