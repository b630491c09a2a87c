import { PatientOrderLockType } from "../../../src/base-business/online-message/patient-order-lock-codes";
import { OutpatientConsultationStatus, OutpatientInvoiceStatus } from "../../../src/outpatient/data/outpatient-codes";
import type { Json } from "../../http";
import { Conversations, unreadIn } from "../../world/chat/conversations";
import { goodsIdOf, orderedForms } from "../../world/consultation/consultation-forms";
import { type Consultation, Consultations } from "../../world/consultation/consultations";
import { Catalogue, isStocked } from "../../world/goods/goods";
import { PatientOrderLocks } from "../../world/patients/patient-order-locks";
import type { Patient } from "../../world/patients/patients";
import { People } from "../../world/people/people";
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

/** The members of a sheet that describe the visit itself. */
export const visitMembers = ["id", "draftId", "clinicId", "doctorId", "departmentId", "patient", "status", "created"];
const sheetMembers = [
  ...["patientGuardian", "psychotropicNarcoticEmployee", "revisitStatus", "isOnline", "medicalRecord"],
  ...["prescriptionWesternForms", "prescriptionInfusionForms", "prescriptionChineseForms", "prescriptionExternalForms"],
  ...["productForms", "prescriptionAttachments", "questionSheets", "consultationSheet"],
  ...["registrationFee", "expectedTotalPrice", "adjustmentFee", "isHospitalizationSheet", "hospitalPatientOrderId"],
];

/** Consultations in the forms in which the client's records expect them. */
export class ConsultationRecords {
  private readonly goods: GoodsRecords;

  constructor(private readonly world: World) {
    this.goods = new GoodsRecords(world);
  }

  sheet(consultation: Consultation): Json {
    const { sheet, clinic, order, chargeSheetId, diagnosed, created, status } = consultation;
    const history = order ? this.world.store(Consultations).historyOf(order.patient) : [];
    return {
      ...this.priced(clinic.clinicId, sheet, chargeSheetId),
      ...this.visit(consultation),
      status,
      created,
      diagnosedDate: diagnosed,
      currentTime: this.world.now(),
      chargeSheetId,
      diagnoseCount: history.filter((visit) => !diagnosed || visit.diagnosed! <= diagnosed).length,
    };
  }

  /** The ordered lines of a sheet with their prices and the current data of their goods. */
  priced(clinicId: string, sheet: Json, chargeSheetId?: string, others: readonly string[] = []): Json {
    const members = Object.fromEntries([...others, ...sheetMembers].map((name) => [name, sheet[name]]));
    const copy = this.withGoods(clinicId, members, chargeSheetId);
    for (const { lines } of orderedForms(copy))
      for (const line of lines)
        for (const member of ["receivableFee", "receivedPrice", "refundedFee"]) delete line[member];
    for (const form of copy.productForms ?? []) for (const member of ["id", "totalPrice"]) delete form[member];
    return copy;
  }

  /** A row of the doctor's queue. */
  row(consultation: Consultation): Json {
    const { order, status, statusModified, created, sheet } = consultation;
    return {
      ...this.visit(consultation),
      status,
      statusName: this.statusName(status, order),
      statusLastModified: statusModified,
      created,
      medicalRecord: sheet.medicalRecord,
      revisitStatus: sheet.revisitStatus,
      registration: sheet.registration && {
        registrationSheetId: sheet.registration.registrationSheetId,
        orderNo: sheet.registration.orderNo,
      },
      ...(sheet.isOnline && { consultation: this.chat(sheet.consultationSheet, order?.patient) }),
    };
  }

  /** A summary of a visit, for other areas. */
  abstract(consultation: Consultation): Json {
    const { clinic, diagnosed: diagnosedDate, status, sheet } = consultation;
    const { patient, ...visit } = this.visit(consultation);
    return { ...visit, chainId: clinic.chainId, diagnosedDate, status, medicalRecord: sheet.medicalRecord };
  }

  status({ id, status, statusModified: statusLastModified, order }: Consultation): Json {
    return {
      id,
      currentTime: this.world.now(),
      statusLastModified,
      status,
      statusName: this.statusName(status, order),
    };
  }

  private visit({ id, clinic, order, doctor, sheet }: Consultation): Json {
    // a patient can be registered for any doctor of a department
    const { departments } = doctor ?? this.world.store(People);
    const department = departments.find((one) => one.id === sheet.departmentId) ?? doctor?.departments[0];
    return {
      id,
      clinicId: clinic.clinicId,
      patientOrderId: order?.id,
      patient: order && patientRecord(this.world, order.patient),
      doctorId: doctor?.employee.id,
      doctorName: doctor?.employee.name,
      departmentId: department?.id,
      departmentName: department?.name,
    };
  }

  private chat(consultationSheet: Json, patient: Patient | undefined): Json {
    const { id, conversationId, status, startTime } = consultationSheet;
    const conversation = this.world.store(Conversations).find(conversationId);
    return {
      id,
      conversationId,
      status,
      startTime,
      created: startTime,
      statusName: chatStatusNames[status],
      patientId: patient?.id,
      patientName: patient?.name,
      unReadCount: conversation ? unreadIn(conversation) : 0,
    };
  }

  /** The sheet with the current data of its goods. Stock reserved for its own charge sheet counts as available. */
  withGoods(clinicId: string, sheet: Json, chargeSheetId?: string): Json {
    const copy: Json = structuredClone(sheet);
    for (const line of orderedForms(copy).flatMap(({ lines }) => lines)) {
      const goods = this.world.store(Catalogue).find(goodsIdOf(line));
      if (!goods) continue;
      const current = this.goods.goods(clinicId, goods, line.pharmacyNo, chargeSheetId);
      line.productInfo = { ...line.productInfo, ...current };
      if (!isStocked(goods)) continue;
      const { pharmacyNo, stockPackageCount, stockPieceCount } = current;
      Object.assign(line, { pharmacyNo, stockPackageCount, stockPieceCount });
    }
    return copy;
  }

  private statusName(status: OutpatientInvoiceStatus, order: Consultation["order"]): string {
    if (status === OutpatientInvoiceStatus.visited) return "已诊";
    // a doctor started the sheet before a patient was entered
    const isBegun = !order || this.world.store(PatientOrderLocks).find(order, PatientOrderLockType.outpatientSheet);
    return isBegun ? "接诊中" : "待诊";
  }
}
