import { Subject } from "rxjs";
import { session } from "@/base-business/session";
import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { TimeUtils } from "@/common-base-module/time-utils";
import { UUIDGen } from "@/common-base-module/uuid";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { type Attachment, OutpatientInvoiceDetail } from "./consultation-sheet";
import type { OutpatientInvoiceStatus, OutpatientTabId } from "./outpatient-codes";
import {
  GetOutpatientHistoryListRsp,
  OutpatientDataEvent,
  OutpatientOrderSearchResult,
  PastHistoryQueryRsp,
  PostCreateOnlineDraftRsp,
  PutOutpatientInvoiceStatusRsp,
} from "./outpatient-replies";
import { OutpatientReferenceAgent } from "./reference/reference-agent";

interface OutpatientListQuery {
  keyword?: string | undefined;
  offset?: number | undefined;
  pageSize?: number | undefined;
  /** Without a day the service lists today's sheets, or searches all days for the keyword. */
  beginDate?: Date | undefined;
  endDate?: Date | undefined;
  tab?: OutpatientTabId | undefined;
}

export interface VisitStatusChange {
  /** the sheet */
  formId: string;
  status: OutpatientInvoiceStatus;
  id?: string | undefined;
  patientOrderId?: string | undefined;
  doctorId?: string | undefined;
  doctorName?: string | undefined;
  departmentId?: string | undefined;
  departmentName?: string | undefined;
  consultantId?: string | undefined;
  reserveDate?: string | undefined;
  reserveTime?: { start?: string; end?: string } | undefined;
  revisitStatus?: number | undefined;
}

/** A patient who isn't registered yet. */
const noPatientId = "0".repeat(32);

/** The consultation sheets on the service. */
export class OutpatientAgent extends OutpatientReferenceAgent {
  /** Sheets or the service's drafts changed. Read them again: a notice says nothing about what changed. */
  static readonly changeObserver = new Subject<OutpatientDataEvent | undefined>();

  static getOutpatientList(query: OutpatientListQuery = {}): Promise<OutpatientOrderSearchResult | undefined> {
    const { keyword = "", offset = 0, pageSize: limit = 20, tab = "" } = query;
    const beginDate = TimeUtils.formatDate(query.beginDate);
    const endDate = TimeUtils.formatDate(query.endDate);
    const queryParameters = { keyword, offset, limit, beginDate, endDate, tab };
    return KIVApiNetwork.get("outpatients", {
      queryParameters,
      clearUndefined: true,
      clazz: OutpatientOrderSearchResult,
    });
  }

  static async getOutpatientInvoiceDetail(outpatientId: string): Promise<OutpatientInvoiceDetail> {
    const sheet = await KIVApiNetwork.get(`outpatients/${outpatientId}`, { clazz: OutpatientInvoiceDetail });
    sheet.registrationFee ??= 0;
    for (const form of sheet.prescriptionChineseForms ?? []) form.keyId ||= UUIDGen.generate();
    return sheet;
  }

  /** Has the service work out the prices. Nothing is stored. */
  static chargeCalculate(sheet: OutpatientInvoiceDetail): Promise<OutpatientInvoiceDetail> {
    fillClinic(sheet);
    // it follows from the total that is asked for now
    if (typeof sheet.expectedTotalPrice === "number") delete sheet.adjustmentFee;
    return KIVApiNetwork.post("outpatients/calculate/sheet", { body: sheet, clazz: OutpatientInvoiceDetail });
  }

  /** Ends a visit that the service doesn't know yet. */
  static async createOutpatientInvoice(sheet: OutpatientInvoiceDetail): Promise<OutpatientInvoiceDetail> {
    const body = OutpatientAgent.createOutpatientInvoiceBody(sheet);
    const created = await KIVApiNetwork.post("outpatients", { body, clazz: OutpatientInvoiceDetail });
    OutpatientAgent.changeObserver.next(new OutpatientDataEvent());
    return created;
  }

  /** Ends a visit, or changes one that has ended. `callback`: what is to be done before others hear of it. */
  static async updateOutpatientInvoice(
    sheet: OutpatientInvoiceDetail,
    callback?: () => unknown,
  ): Promise<OutpatientInvoiceDetail> {
    const body = OutpatientAgent.createOutpatientInvoiceBody(sheet);
    const updated = await KIVApiNetwork.put(`outpatients/${sheet.id}`, { body, clazz: OutpatientInvoiceDetail });
    await callback?.();
    OutpatientAgent.changeObserver.next(new OutpatientDataEvent());
    return updated;
  }

  /** The whole sheet. By `draftId` the service knows a sheet that is sent again because the first reply got lost. */
  static createOutpatientInvoiceBody(sheet: OutpatientInvoiceDetail): object {
    return { ...sheet, ...(sheet.medicalRecord && { medicalRecord: medicalRecordBody(sheet.medicalRecord) }) };
  }

  /** The pictures are numbered in their order. */
  static updateAttachments(
    id: string,
    images: Attachment[],
    fromDoctor: boolean,
    departmentId?: string,
  ): Promise<OutpatientInvoiceDetail | undefined> {
    images.forEach((image, index) => {
      image.sort = index;
    });
    const body = { prescriptionAttachments: images, outpatientSource: fromDoctor ? 0 : 1, departmentId };
    return KIVApiNetwork.put(`outpatients/${id}/attachments`, { body, clazz: OutpatientInvoiceDetail });
  }

  static putOutpatientInvoiceStatus(change: VisitStatusChange): Promise<PutOutpatientInvoiceStatusRsp | undefined> {
    const { formId, status, id, patientOrderId, doctorId, doctorName, departmentId, departmentName } = change;
    const { consultantId, reserveDate, reserveTime, revisitStatus } = change;
    const people = { consultantId, departmentId, doctorId, doctorName, departmentName };
    return KIVApiNetwork.put(`outpatients/${formId}/status`, {
      body: { status, ...people, reserveDate, id, reserveTime, revisitStatus, patientOrderId },
      clearUndefined: true,
      clazz: PutOutpatientInvoiceStatusRsp,
    });
  }

  /** Stores the prices that were bargained. */
  static putOutpatientAdjustmentPrice(sheet: OutpatientInvoiceDetail): Promise<OutpatientInvoiceDetail | undefined> {
    fillClinic(sheet);
    const { medicalRecord, ...body } = sheet;
    return KIVApiNetwork.put(`outpatients/${sheet.id}/adjustment-price`, { body, clazz: OutpatientInvoiceDetail });
  }

  static saveMedicalRecord(change: {
    medicalRecordId: string;
    medicalRecord: MedicalRecord;
  }): Promise<MedicalRecord | undefined> {
    const body = medicalRecordBody(change.medicalRecord);
    return KIVApiNetwork.put(`outpatients/medical-record/${change.medicalRecordId}`, { body, clazz: MedicalRecord });
  }

  static async getPastHistory(patientId: string): Promise<string | undefined> {
    const rsp = await KIVApiNetwork.get(`patients/${patientId}/pastHistory`, { clazz: PastHistoryQueryRsp });
    return rsp.pastHistory;
  }

  /** Nothing for a patient who isn't registered yet. */
  static async getOutpatientHistoryList(
    patientId: string,
    offset = 0,
    limit = 40,
  ): Promise<GetOutpatientHistoryListRsp | undefined> {
    if (patientId === noPatientId) return undefined;
    const options = { queryParameters: { offset, limit }, clazz: GetOutpatientHistoryListRsp };
    return KIVApiNetwork.get(`outpatients/history/${patientId}`, options);
  }

  /** What a visit costs, as a charge sheet of its own. */
  static changePatientToOrderCopy(patientOrderId: string): Promise<ChargeInvoiceDetailData | undefined> {
    return KIVApiNetwork.get(`charge/patientorder/${patientOrderId}/copy`, { clazz: ChargeInvoiceDetailData });
  }

  /** Begins a sheet on the service, before there is a patient. */
  static async postCreateOnlineDraft(params: { type: number }): Promise<PostCreateOnlineDraftRsp> {
    const draft = await KIVApiNetwork.post("outpatients/draft", { body: params, clazz: PostCreateOnlineDraftRsp });
    OutpatientAgent.changeObserver.next(undefined);
    return draft;
  }

  /** Whoever deletes a sheet has done with it: a failure is no concern of theirs. */
  static async deleteOnlineDraft(id: string, type = 0): Promise<void> {
    await KIVApiNetwork.delete(`outpatients/draft/${id}`, { queryParameters: { type } }).catchIgnore();
    OutpatientAgent.changeObserver.next(undefined);
  }
}

function fillClinic(sheet: OutpatientInvoiceDetail): void {
  const clinicId = session.clinic?.clinicId;
  if (!sheet.clinicId && clinicId) sheet.clinicId = clinicId;
}

/** The service takes the obstetrical history as JSON text, an empty one as no text. */
function medicalRecordBody(record: MedicalRecord): object {
  const history = record.obstetricalHistory ?? [];
  const text = typeof history === "string" ? history : JSON.stringify(history);
  return { ...record, obstetricalHistory: text === "[]" ? "" : text };
}
