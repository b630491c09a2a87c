import { PatientOrderLockType } from "../../../src/base-business/online-message/patient-order-lock-codes";
import { OutpatientConsultationStatus, OutpatientInvoiceStatus } from "../../../src/outpatient/data/outpatient-codes";
import type { Json } from "../../http";
import { Conversations, unreadIn } from "../../world/chat/conversations";
import { goodsIdOf, orderedForms } from "../../world/consultation/consultation-forms";
import { type Consultation, Consultations } from "../../world/consultation/consultations";
import { Catalogue, isStocked } from "../../world/goods/goods";
import { PatientOrderLocks } from "../../world/patients/patient-order-locks";
import type { Patient } from "../../world/patients/patients";
import type { World } from "../../world/world";
import { GoodsRecords } from "../goods/goods-records";
import { patientRecord } from "../patients/patient-records";

const chatStatusNames: Record<number, string> = {
  [OutpatientConsultationStatus.waiting]: "待回复",
  [OutpatientConsultationStatus.consulting]: "咨询中",
  [OutpatientConsultationStatus.visited]: "已诊",
  [OutpatientConsultationStatus.finish]: "结束",
  [OutpatientConsultationStatus.refunded]: "已退费",
};

/** Consultations in the forms in which the client's records expect them. */
export class ConsultationRecords {
  private readonly goods: GoodsRecords;

  constructor(private readonly world: World) {
    this.goods = new GoodsRecords(world);
  }

  sheet(consultation: Consultation): Json {
    const { sheet, clinic, order, chargeSheetId, diagnosed } = consultation;
    const { draftId, ...members } = this.withGoods(clinic.clinicId, sheet, chargeSheetId);
    const history = order ? this.world.store(Consultations).historyOf(order.patient) : [];
    const diagnoseCount = history.filter((visit) => !diagnosed || visit.diagnosed! <= diagnosed).length;
    return { ...members, ...this.row(consultation), chargeSheetId, diagnoseCount };
  }

  /** In the queue and in a patient's history. */
  row({ id, clinic, order, doctor, created, diagnosed, sheet, ...consultation }: Consultation): Json {
    const departments = doctor?.departments ?? [];
    const department = departments.find((one) => one.id === sheet.departmentId) ?? departments[0];
    return {
      id,
      chainId: clinic.chainId,
      clinicId: clinic.clinicId,
      clinicName: clinic.shortName || clinic.name,
      patientOrderId: order?.id,
      patientOrderNo: order?.no,
      patient: order && patientRecord(this.world, order.patient),
      doctorId: doctor?.employee.id,
      doctorName: doctor?.employee.name,
      departmentId: department?.id,
      departmentName: department?.name,
      status: consultation.status,
      statusName: this.statusName(consultation.status, order),
      statusLastModified: consultation.statusModified,
      created,
      diagnosedDate: diagnosed,
      currentTime: this.world.now(),
      medicalRecord: sheet.medicalRecord,
      registration: sheet.registration,
      revisitStatus: sheet.revisitStatus,
      ...(sheet.isOnline && { consultation: this.chat(sheet.consultationSheet, order?.patient) }),
    };
  }

  abstract(consultation: Consultation): Json {
    const { id, chainId, clinicId, patientOrderId, diagnosedDate, status, medicalRecord, ...row } =
      this.row(consultation);
    const { doctorId, doctorName, departmentId, departmentName } = row;
    const doctor = { doctorId, doctorName, departmentId, departmentName };
    return { id, chainId, clinicId, patientOrderId, diagnosedDate, status, medicalRecord, ...doctor };
  }

  private chat(consultationSheet: Json, patient: Patient | undefined): Json {
    const { id, conversationId, status, startTime } = consultationSheet;
    const conversation = this.world.store(Conversations).find(conversationId);
    return {
      ...{ id, conversationId, status, startTime, created: startTime, statusName: chatStatusNames[status] },
      patientId: patient?.id,
      patientName: patient?.name,
      unReadCount: conversation ? unreadIn(conversation) : 0,
    };
  }

  /** Lines with their goods as they are now. What is locked for the charge sheet counts as free. */
  withGoods(clinicId: string, sheet: Json, chargeSheetId?: string): Json {
    const copy: Json = structuredClone(sheet);
    for (const line of orderedForms(copy).flatMap(({ lines }) => lines)) {
      const goods = this.world.store(Catalogue).find(goodsIdOf(line));
      if (!goods) continue;
      const current = this.goods.goods(clinicId, goods, line.pharmacyNo, chargeSheetId);
      line.productInfo = { ...line.productInfo, ...current };
      if (!isStocked(goods)) continue;
      const { pharmacyNo, pharmacyType, stockPackageCount, stockPieceCount } = current;
      Object.assign(line, { pharmacyNo, pharmacyType, stockPackageCount, stockPieceCount });
    }
    return copy;
  }

  private statusName(status: OutpatientInvoiceStatus, order: Consultation["order"]): string {
    if (status === OutpatientInvoiceStatus.visited) return "已诊";
    // whoever has no patient's name yet was begun by a doctor
    const isBegun = !order || this.world.store(PatientOrderLocks).find(order, PatientOrderLockType.outpatientSheet);
    return isBegun ? "接诊中" : "待诊";
  }
}
