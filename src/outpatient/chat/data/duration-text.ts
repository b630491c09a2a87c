import { TimeUtils } from "@/common-base-module/time-utils";

export const minuteMs = 60_000;
export const hourMs = 60 * minuteMs;

/** "1小时6分钟". A minute that has begun counts, also the one that makes an hour full. */
export const durationText = (milliseconds: number): string =>
  TimeUtils.formatDuration(Math.max(Math.ceil(milliseconds / minuteMs), 0) * minuteMs, true, true, true);
