/*
 * Turns calls about follow-ups and their result templates into requests and maps the record
 * answers to classes. Dates leave as plain days in the form "yyyy-MM-dd", without a time. Both
 * methods that change a follow-up emit on one shared subject once the service has accepted the
 * change; the subject carries no value, so subscribers have to load again what they show.
 */
import { Subject } from "rxjs";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import type {
  ModifyRevisitCancelType,
  ModifyRevisitStatus,
  RevisitTab,
  RevisitTemplateType,
  RevisitType,
} from "./revisit-codes";
import { GetRevisitRecordListRsp, GetRevisitTemplateListRsp, RevisitRecordDetail } from "./revisit-records";

export interface RevisitListOptions {
  tab: RevisitTab;
  /** ignored if days are given */
  revisitType?: RevisitType | undefined;
  /**
   * Only the calendar day counts; the time of day is dropped.
   */
  beginDate?: Date | undefined;
  endDate?: Date | undefined;
  /** searches for the patient */
  keyword?: string | undefined;
  /**
   * Number of entries to skip, 0 by default; `limit` defaults to 20, so the third page starts at
   * 40.
   */
  offset?: number;
  limit?: number;
}

/** Reads and changes follow-ups: tasks to contact patients again. */
export class RevisitAgent {
  /** emits when a follow-up was finished or stopped on this device */
  static readonly revisitStatusPublisher = new Subject<void>();

  static getRevisitRecordList(options: RevisitListOptions): Promise<GetRevisitRecordListRsp | undefined> {
    // The dates are taken out of `filters` so that they are sent as days and not as `Date`
    // objects; tab, type and keyword pass unchanged.
    const { beginDate, endDate, offset = 0, limit = 20, ...filters } = options;
    return KIVApiNetwork.get("revisit/records", {
      queryParameters: { ...filters, beginDate: dayOf(beginDate), endDate: dayOf(endDate), offset, limit },
      clearUndefined: true,
      clazz: GetRevisitRecordListRsp,
    });
  }

  static getRevisitRecordDetail(id: string): Promise<RevisitRecordDetail | undefined> {
    return KIVApiNetwork.get(`revisit/records/${encodeURIComponent(id)}`, { clazz: RevisitRecordDetail });
  }

  static async modifyRevisitRecordDetail(options: {
    id: string;
    status: ModifyRevisitStatus;
    cancelType?: ModifyRevisitCancelType | undefined;
  }): Promise<RevisitRecordDetail | undefined> {
    // The whole of `options` is the body, so the id is sent in it as well as in the path.
    const changed = await KIVApiNetwork.put(`revisit/records/${options.id}`, {
      body: options,
      clazz: RevisitRecordDetail,
    });
    // Reached only if the request succeeded: a rejection leaves the method before this line, and
    // subscribers aren't told of a change that didn't happen.
    RevisitAgent.revisitStatusPublisher.next();
    return changed;
  }

  /** Sends the result and finishes the follow-up. Its date is today unless the employee has entered another one. */
  static async finishRevisitRecord(detail: RevisitRecordDetail): Promise<RevisitRecordDetail | undefined> {
    // Only these members are sent; other edits to `detail` are not saved by finishing.
    const { id, revisitMode, executeTime, result, attachments, notifyEmployeeList } = detail;
    const finished = await KIVApiNetwork.put(`revisit/records/${id}/finish`, {
      body: { revisitMode, executeTime: dayOf(executeTime ?? new Date()), result, attachments, notifyEmployeeList },
      clazz: RevisitRecordDetail,
    });
    RevisitAgent.revisitStatusPublisher.next();
    return finished;
  }

  static getRevisitResultTemplate(options: {
    type: RevisitTemplateType;
    limit?: number;
    offset?: number;
  }): Promise<GetRevisitTemplateListRsp | undefined> {
    // Pages are smaller than those of the follow-up list: 10 entries unless the caller says
    // otherwise.
    const { type, limit = 10, offset = 0 } = options;
    return KIVApiNetwork.get("revisit/result-templates", {
      queryParameters: { type, limit, offset },
      clazz: GetRevisitTemplateListRsp,
    });
  }

  /** Fails if the clinic already has a template with this name. */
  static postSaveTemplate(options: { content: string; type: RevisitTemplateType; name: string }): Promise<unknown> {
    return KIVApiNetwork.post("revisit/result-templates", { body: options });
  }
}

/**
 * An absent date stays undefined instead of becoming a text. `format` isn't built into `Date`, so
 * the extension that adds it must be loaded before the first call with a date.
 */
const dayOf = (date: Date | undefined) => date?.format("yyyy-MM-dd");
