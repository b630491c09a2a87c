// The service imports this file too, so it must not import anything.

export enum MsgCategory {
  categorySystem = 1,
  categoryTodo = 2,
  categoryWorkReport = 3,
  categoryStatIncome = 4,
}

/** The type of a message, which decides its notification setting and its card. */
export enum MsgType {
  /** daily report of the clinic's income */
  dailyReportNotification = 1,
  outpatientDailyReport = 2,
  treatmentDailyReport = 3,
  chargeDailyReport = 4,
  registrationDailyReport = 5,
  registrationWeeklyReport = 6,
  /** only valid for one day */
  inventoryWarning = 7,
  /** daily report of the campaign in which patients recruit new patients */
  oldBringNewDailyReport = 8,
  /** daily report of the drugstore's online shops */
  msgTypeDailyPharmacyEcOperateReport = 9,
}

export enum MessageBodyDetailType {
  socialNotice = 100,
  /** has the same code as `socialNotice` */
  systemUpdateNotice = socialNotice,
  systemUpdateNoticePre = 101,
  /** Tasks for the clinic's WeChat mini program, which can only be done in the web client. */
  WEAPP_ICP = 30000,
  WEAPP_VERIFY = 31000,
  WEAPP_PUBLISH = 32000,
}
