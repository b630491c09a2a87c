/*
 * Passes each exception that the client reports to the log and adds it to `crashes`, which keeps
 * the last 50 and tells its subscribers.
 */
import { Journal } from "./journal";
import { ERROR, writeLog } from "./log";
import type { HostModule } from "./module";

export interface CrashRecord {
  tag: string;
  detail: string;
  stack: string;
  extra?: Record<string, unknown>;
}

/** Errors reported by the client. They stay on this machine. */
export const crashes = new Journal<CrashRecord>();

export const crashReport: HostModule = {
  init() {},
  postCatchedException(record: CrashRecord) {
    writeLog(ERROR, `${record.tag}: ${record.detail}\n${record.stack}`);
    crashes.add(record);
  },
};
