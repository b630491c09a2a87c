import { Subject } from "rxjs";
import { session } from "@/base-business/session";
import { ChargeInvoiceDetailData } from "@/charge/data/charge-records";
import { TimeUtils } from "@/common-base-module/time-utils";
import { UUIDGen } from "@/common-base-module/uuid";
import { MedicalRecord } from "@/data/medical-record/medical-record";
import { noPatientId } from "@/data/patient/patient";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { OutpatientInvoiceDetail } from "./consultation-sheet";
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
import type { Attachment } from "./sheet-records";

interface OutpatientListQuery {
  keyword?: string | undefined;
  offset?: number | undefined;
  pageSize?: number | undefined;
  /** Without a date, the service lists today's sheets, or with a keyword searches all days. */
  beginDate?: Date | undefined;
  endDate?: Date | undefined;
  tab?: OutpatientTabId | undefined;
}

export interface VisitStatusChange {
  /** id of the sheet */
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

/** The requests about consultation sheets. */
export class OutpatientAgent extends OutpatientReferenceAgent {
  /** Emits when sheets or drafts on the service have changed. It doesn't tell which, so load them again. */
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
    // an editor must find its form again although the sheet was loaded anew meanwhile
    for (const form of sheet.prescriptionChineseForms ?? []) form.keyId ||= form.id || UUIDGen.generate();
    return sheet;
  }

  /** Has the service calculate the prices, without saving anything. */
  static chargeCalculate(sheet: OutpatientInvoiceDetail): Promise<OutpatientInvoiceDetail> {
    fillClinic(sheet);
    // the service must calculate it anew from the requested total
    if (typeof sheet.expectedTotalPrice === "number") delete sheet.adjustmentFee;
    return KIVApiNetwork.post("outpatients/calculate/sheet", { body: sheet, clazz: OutpatientInvoiceDetail });
  }

  /** Creates a new sheet and completes the visit. */
  static async createOutpatientInvoice(sheet: OutpatientInvoiceDetail): Promise<OutpatientInvoiceDetail> {
    const body = OutpatientAgent.createOutpatientInvoiceBody(sheet);
    const created = await KIVApiNetwork.post("outpatients", { body, clazz: OutpatientInvoiceDetail });
    OutpatientAgent.changeObserver.next(new OutpatientDataEvent());
    return created;
  }

  /** Completes a visit, or changes a completed one. `callback` runs before observers are notified. */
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

  /**
   * The request with the whole sheet. By `draftId` the service recognises a sheet that is sent again after a lost
   * reply.
   */
  static createOutpatientInvoiceBody(sheet: OutpatientInvoiceDetail): object {
    return { ...sheet, ...(sheet.medicalRecord && { medicalRecord: medicalRecordBody(sheet.medicalRecord) }) };
  }

  /** The pictures are numbered in the given order. */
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

  /** Saves the changed prices. */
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

  static async getPastHistory(patientId: string): Promise<string> {
    const rsp = await KIVApiNetwork.get(`patients/${patientId}/pastHistory`, { clazz: PastHistoryQueryRsp });
    return rsp.pastHistory ?? "";
  }

  /** Undefined for a patient who isn't registered. */
  static async getOutpatientHistoryList(
    patientId: string,
    offset = 0,
    limit = 40,
  ): Promise<GetOutpatientHistoryListRsp | undefined> {
    if (patientId === noPatientId) return undefined;
    const options = { queryParameters: { offset, limit }, clazz: GetOutpatientHistoryListRsp };
    return KIVApiNetwork.get(`outpatients/history/${patientId}`, options);
  }

  /** A copy of the visit's costs as a charge sheet. */
  static changePatientToOrderCopy(patientOrderId: string): Promise<ChargeInvoiceDetailData | undefined> {
    return KIVApiNetwork.get(`charge/patientorder/${patientOrderId}/copy`, { clazz: ChargeInvoiceDetailData });
  }

  /** Creates a draft on the service that has no patient yet. */
  static async postCreateOnlineDraft(params: { type: number }): Promise<PostCreateOnlineDraftRsp> {
    const draft = await KIVApiNetwork.post("outpatients/draft", { body: params, clazz: PostCreateOnlineDraftRsp });
    OutpatientAgent.changeObserver.next(undefined);
    return draft;
  }

  /** Failures are ignored, because the user is done with the draft. */
  static async deleteOnlineDraft(id: string, type = 0): Promise<void> {
    await KIVApiNetwork.delete(`outpatients/draft/${id}`, { queryParameters: { type } }).catchIgnore();
    OutpatientAgent.changeObserver.next(undefined);
  }
}

function fillClinic(sheet: OutpatientInvoiceDetail): void {
  const clinicId = session.clinic?.clinicId;
  if (!sheet.clinicId && clinicId) sheet.clinicId = clinicId;
}

/** Converts the obstetrical history to JSON text, as the service expects it; an empty one becomes an empty text. */
function medicalRecordBody(record: MedicalRecord): object {
  const history = record.obstetricalHistory ?? [];
  const text = typeof history === "string" ? history : JSON.stringify(history);
  return { ...record, obstetricalHistory: text === "[]" ? "" : text };
}
