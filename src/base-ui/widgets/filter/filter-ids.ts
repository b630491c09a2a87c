/**
 * The ids of filter items. A status has the id `allStatus` plus its code. Other items of a page have `others` plus
 * their position, counted from 1.
 */
export enum CommonFilterId {
  all = 100000,
  timeToday = 100001,
  timeYesterday = 100002,
  timeBeforeYesterday = 100003,
  timeThisWeek = 100004,
  timeThisMonth = 100005,
  timeThisYear = 100006,
  timeRange = 100009,
  /** a day that the user picks */
  time = 100010,
  recentThreeDays = 100011,
  timeTomorrow = 100012,
  timeAfterTomorrow = 100013,
  /** a day that the user picks on a calendar */
  timeWithCalendar = 100014,
  allStatus = 100100,
  others = 110000,
  /** a period that the user picks */
  asyncFilter = 200000,
  /** the same for a second time group */
  otherTimeFilter = 900000,
}

export enum FilterGroupId {
  time = 100,
  statEmployee = 200,
  otherTime = 300,
  billingDepartment = 400,
}
