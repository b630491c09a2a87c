// Shared with the service, so this file imports nothing.

export enum MsgCategory {
  categorySystem = 1,
  categoryTodo = 2,
  categoryWorkReport = 3,
  categoryStatIncome = 4,
}

/** What a message is about: its settings and its card go by this. */
export enum MsgType {
  /** of the clinic's income */
  dailyReportNotification = 1,
  outpatientDailyReport = 2,
  treatmentDailyReport = 3,
  chargeDailyReport = 4,
  registrationDailyReport = 5,
  registrationWeeklyReport = 6,
  /** good for one day */
  inventoryWarning = 7,
  /** of the campaign in which patients bring new patients */
  oldBringNewDailyReport = 8,
  /** of the drugstore's online shops */
  msgTypeDailyPharmacyEcOperateReport = 9,
}

export enum MessageBodyDetailType {
  socialNotice = 100,
  /** no code of its own */
  systemUpdateNotice = socialNotice,
  systemUpdateNoticePre = 101,
  /** What a clinic has to do for its WeChat mini program. Only the web client can show the way. */
  WEAPP_ICP = 30000,
  WEAPP_VERIFY = 31000,
  WEAPP_PUBLISH = 32000,
}
