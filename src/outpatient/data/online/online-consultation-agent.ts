import { isOn } from "@/data/settings/switches";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ConsultationQuestion, OutpatientInvoiceDetail } from "../consultation-sheet";
import { OutpatientTemplateAgent } from "../reference/template-agent";

/** Consultations by chat. */
export class OnlineConsultationAgent extends OutpatientTemplateAgent {
  /** The sheet to which a chat belongs. */
  static getOutpatientDetailByConversionId(conversionId: string): Promise<OutpatientInvoiceDetail | undefined> {
    const path = `outpatients/consultation/conversation/${conversionId}/outpatient`;
    return KIVApiNetwork.get(path, { clazz: OutpatientInvoiceDetail });
  }

  static finishConsultation(outpatientId: string): Promise<unknown> {
    return KIVApiNetwork.put(`outpatients/${outpatientId}/consultation/finish`, { body: { data: outpatientId } });
  }

  /** Gives the patient his fee back, which ends the consultation. */
  static async refundConsultation(outpatientId: string): Promise<void> {
    await KIVApiNetwork.put(`outpatients/${outpatientId}/consultation/refund`);
  }

  /** Whether the patient sees the plan from now on. */
  static async updateConsultationOutpatientVisible(outpatientId: string, planVisible: boolean): Promise<boolean> {
    const body = { planVisible: planVisible ? 1 : 0 };
    const rsp = await KIVApiNetwork.put<{ planVisible?: unknown }>(
      `outpatients/${outpatientId}/consultation/planvisible`,
      { body },
    );
    return isOn(rsp.planVisible);
  }

  /** Gives the patient more time, in minutes. Answers what was given in all. */
  static async consultationPromotion(
    consultationId: string,
    promotionServiceTime: number,
  ): Promise<number | undefined> {
    const rsp = await KIVApiNetwork.put<{ promotionServiceTime?: number } | undefined>(
      `outpatients/consultation/${consultationId}/promotion`,
      { body: { promotionServiceTime } },
    );
    return rsp?.promotionServiceTime;
  }

  static getConsultationQuestion(id: string): Promise<ConsultationQuestion | undefined> {
    return KIVApiNetwork.get(`outpatients/consultation/question/${id}`, { clazz: ConsultationQuestion });
  }

  /** The questionnaires that suit patients of a sex. */
  static async getConsultationQuestionForms(sex: string | undefined): Promise<{ id?: string; name?: string }[]> {
    const rsp = await KIVApiNetwork.get<{ rows?: { id?: string; name?: string }[] } | undefined>(
      "outpatients/consultation/question/forms",
      { queryParameters: { sex }, clearUndefined: true },
    );
    return rsp?.rows ?? [];
  }

  static sendConsultationQuestion(consultationId: string, formId: string): Promise<ConsultationQuestion | undefined> {
    const path = `outpatients/consultation/${consultationId}/question/${formId}/send`;
    return KIVApiNetwork.post(path, { clazz: ConsultationQuestion });
  }
}
