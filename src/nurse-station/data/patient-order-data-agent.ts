import { Subject } from "rxjs";
import type { Range } from "@/base-ui/utils/collections";
import { ChargeInvoiceType } from "@/charge/data/charge-codes";
import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { sheetToSave } from "@/charge/data/charge-requests";
import { KIVError } from "@/common-base-module/errors";
import { JsonProperty } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import {
  AstExecuteRsp,
  ChargeExecuteResult,
  type ExecuteEffectGroup,
  ExecuteEffectTemplateDetail,
  type ExecuteRecordItem,
  GetExecuteRecordRsp,
  type TreatmentSiteGroup,
} from "./execute-records";
import {
  ExecuteSourceType,
  type ExecuteTabType,
  NeedHomeCareStatus,
  type PatientOrderExecuteStatusType,
} from "./nurse-codes";
import {
  GetTherapyRegistrationsRsp,
  MyExecuteListRsp,
  NormalTherapyRegistrationsRsp,
  PatientOrderSearchResult,
} from "./nurse-lists";

/** A change to an execution that this device has made and the service has accepted. */
export abstract class ChargeExecuteEvent {}

export class ChargeExecuteDoEvent extends ChargeExecuteEvent {
  constructor(readonly rsp: ChargeExecuteResult) {
    super();
  }
}

export class ChargeExecuteUndoEvent extends ChargeExecuteEvent {
  constructor(readonly rsp: readonly ExecuteRecordItem[]) {
    super();
  }
}

export interface PatientOrderListQuery {
  tab?: ExecuteTabType;
  source?: ExecuteSourceType;
  /** a patient, an item or the number of a visit */
  keyword?: string;
  status?: PatientOrderExecuteStatusType;
  timeRange?: Range<Date>;
  /** only sheets that this employee has created */
  employeeId?: string;
  /** only sheets of this department's doctors */
  departmentId?: string;
  offset?: number;
  limit?: number;
}

/** The description of an execution's effect. It can be changed later. */
export interface ExecuteEffectParams {
  comment?: string | undefined;
  effects?: ExecuteEffectGroup[] | undefined;
  effectVisibleForPatient?: boolean | undefined;
  needExecuteEffect?: boolean | undefined;
  needHomeCare?: NeedHomeCareStatus | undefined;
  homeCareAddress?: string | undefined;
  homeCareStartTime?: Date | undefined;
  homeCareEndTime?: Date | undefined;
}

export interface ChargeBatchExecuteParams extends ExecuteEffectParams {
  /** Lines of one sheet. For a package deal, the ids of its parts. */
  items: { chargeFormItemId: string; count: number }[];
  executorIds: string[];
}

/** The requests of the nurse station. */
export class PatientOrderDataAgent {
  /** emits single executions and everything that was undone */
  static readonly sPatientOrderExecutePublisher = new Subject<ChargeExecuteEvent>();
  /** Emits when the executions of any sheet have changed. */
  static readonly patientOrderExecuteInvoicePublisher = new Subject<void>();

  static getPatientOrderList(query: PatientOrderListQuery = {}): Promise<PatientOrderSearchResult> {
    const { timeRange, source = ExecuteSourceType.clinic, keyword = "", offset = 0, limit = 20, ...filter } = query;
    return KIVApiNetwork.get("nurse", {
      queryParameters: { ...filter, source, keyword, ...daysOf(timeRange?.start, timeRange?.end), offset, limit },
      clazz: PatientOrderSearchResult,
      clearUndefined: true,
    });
  }

  /** Accepts the id of the sheet or of the patient's visit. */
  static async getPatientOrderDetailInfo(patientOrderId: string): Promise<ChargeInvoiceDetailData> {
    const options = { clazz: ChargeInvoiceDetailData };
    const sheet = await KIVApiNetwork.get<ChargeInvoiceDetailData | undefined>(`nurse/${patientOrderId}`, options);
    if (!sheet) throw new Error("执行单不存在");
    sheet.fillKeyIds();
    return sheet;
  }

  // sheets created by nurses

  static createExecuteInvoice(detailData: ChargeInvoiceDetailData): Promise<ChargeInvoiceDetailData> {
    return KIVApiNetwork.post("nurse", { body: bodyOf(detailData), clazz: ChargeInvoiceDetailData });
  }

  /** Answers whether the service has accepted the change. Any answer but `false` means yes. */
  static async modifyExecuteInvoice(detailData: ChargeInvoiceDetailData): Promise<boolean> {
    const answer = await KIVApiNetwork.put<unknown>(`nurse/${detailData.id}`, { body: bodyOf(detailData) });
    return answer !== false;
  }

  static async deleteExecuteInvoice(chargeSheetId: string): Promise<void> {
    await KIVApiNetwork.delete(`nurse/${chargeSheetId}`);
  }

  // executions

  static async chargeExecute(id: string, executorId: string, count: number): Promise<ChargeExecuteResult> {
    const options = { body: { count, executorId }, clazz: ChargeExecuteResult };
    const rsp = await KIVApiNetwork.put<ChargeExecuteResult>(`nurse/execute/${id}`, options);
    PatientOrderDataAgent.sPatientOrderExecutePublisher.next(new ChargeExecuteDoEvent(rsp));
    return rsp;
  }

  /** Records the result of a skin test. */
  static astExecute(id: string, result = "", description = ""): Promise<AstExecuteRsp> {
    return KIVApiNetwork.put(`nurse/ast/${id}`, { body: { result, description }, clazz: AstExecuteRsp });
  }

  static getExecuteRecordList(chargeSheetId: string): Promise<GetExecuteRecordRsp> {
    return KIVApiNetwork.get(`charge/execute-records/charge-sheet/${chargeSheetId}`, { clazz: GetExecuteRecordRsp });
  }

  /** Undoes the item's latest execution. */
  static async undoExecuteRecord(executeItemId: string): Promise<ExecuteRecordItem[] | undefined> {
    return (await undo(`nurse/execute/${executeItemId}/actions/undo`))?.executeRecords;
  }

  /** Undoes a record with all its items. */
  static async undoExecuteRecordV2(executeRecordId: string): Promise<true | KIVError> {
    const undone = await settled(undo(`nurse/execute-records/${executeRecordId}/cancel`));
    // also after a failure, because it may have been undone although the answer was lost
    PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
    return undone instanceof KIVError ? undone : true;
  }

  static chargeBatchExecute(params: ChargeBatchExecuteParams): Promise<boolean | KIVError> {
    const { items, executorIds, ...effect } = params;
    const body = { items, executorIds, ...effectBody(effect) };
    return accepted(KIVApiNetwork.post("nurse/execute-records", { body }));
  }

  static changeExecuteEffect(executeRecordId: string, params: ExecuteEffectParams): Promise<boolean | KIVError> {
    return accepted(KIVApiNetwork.put(`nurse/execute-records/${executeRecordId}`, { body: effectBody(params) }));
  }

  static getMyExecuteList(params: {
    beginDate?: Date | undefined;
    endTime?: Date | undefined;
    limit?: number;
    offset?: number;
  }): Promise<MyExecuteListRsp> {
    const { beginDate, endTime, limit, offset } = params;
    return KIVApiNetwork.get("nurse/my-executed", {
      queryParameters: { ...daysOf(beginDate, endTime), limit, offset },
      clazz: MyExecuteListRsp,
      clearUndefined: true,
    });
  }

  // phrases to describe effects

  static async getExecuteEffectTreatmentStaticOptions(): Promise<TreatmentSiteGroup[] | undefined> {
    const path = "charge/execute-effect-templates/treatment-site/static-options";
    return (await KIVApiNetwork.get<{ treatmentSiteOption?: TreatmentSiteGroup[] } | undefined>(path))
      ?.treatmentSiteOption;
  }

  static async getExecuteEffectTemplate(): Promise<ExecuteEffectTemplateDetail[]> {
    const options = { clazz: GetExecuteEffectTemplatesRsp };
    const rsp = await KIVApiNetwork.get<GetExecuteEffectTemplatesRsp | undefined>(
      "charge/execute-effect-templates",
      options,
    );
    return rsp?.templates ?? [];
  }

  // a therapist's appointments

  static getTherapyRegistrations(doctorId: string, date: Date): Promise<GetTherapyRegistrationsRsp> {
    return KIVApiNetwork.get("registrations/query/therapy-kan-ban/for-nurse", {
      queryParameters: { doctorId, date: date.format("yyyy-MM-dd") },
      clazz: GetTherapyRegistrationsRsp,
    });
  }

  /** Like `getTherapyRegistrations`, for clinics with the older version of registration. */
  static getNormalTherapyRegistrations(doctorId: string, date: Date): Promise<NormalTherapyRegistrationsRsp> {
    return KIVApiNetwork.get("nurse/therapy-registrations/kan-ban", {
      queryParameters: { doctorId, date: date.format("yyyy-MM-dd") },
      clazz: NormalTherapyRegistrationsRsp,
    });
  }
}

class GetExecuteEffectTemplatesRsp {
  @JsonProperty({ type: Array, clazz: ExecuteEffectTemplateDetail })
  templates?: ExecuteEffectTemplateDetail[];
}

const daysOf = (first: Date | undefined, last: Date | undefined) => ({
  beginDate: first?.format("yyyy-MM-dd"),
  endDate: last?.format("yyyy-MM-dd"),
});

const bodyOf = (sheet: ChargeInvoiceDetailData) => ({
  ...sheetToSave(sheet),
  type: ChargeInvoiceType.therapy,
  // connects the sheet with the patient's visit
  registrationId__: sheet.registrationId__,
});

/** Converts the line breaks of the remark to the tags that the service and the web client use. */
function effectBody(params: ExecuteEffectParams) {
  const { comment, homeCareStartTime, homeCareEndTime, needHomeCare = NeedHomeCareStatus.none } = params;
  const { effects, effectVisibleForPatient = false, needExecuteEffect = false, homeCareAddress } = params;
  return {
    comment: comment?.replaceAll("\n", "<br/>"),
    effectVisibleForPatient,
    needExecuteEffect,
    effects,
    needHomeCare,
    homeCareAddress,
    homeCareStartTime: homeCareStartTime?.format("yyyy-MM-dd HH:mm"),
    homeCareEndTime: homeCareEndTime?.format("yyyy-MM-dd HH:mm"),
  };
}

const settled = <T>(request: Promise<T>): Promise<T | KIVError> => request.catch((error) => new KIVError(error));

async function undo(path: string): Promise<GetExecuteRecordRsp | undefined> {
  const rsp = await KIVApiNetwork.put<GetExecuteRecordRsp | undefined>(path, { clazz: GetExecuteRecordRsp });
  const { sPatientOrderExecutePublisher } = PatientOrderDataAgent;
  sPatientOrderExecutePublisher.next(new ChargeExecuteUndoEvent(rsp?.executeRecords ?? []));
  return rsp;
}

async function accepted(request: Promise<unknown>): Promise<boolean | KIVError> {
  const reply = await settled(request);
  if (reply instanceof KIVError) return reply;
  PatientOrderDataAgent.patientOrderExecuteInvoicePublisher.next();
  return reply !== undefined && reply !== null;
}
