import { isOn } from "@/data/settings/switches";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { OutpatientInvoiceDetail } from "../consultation-sheet";
import { OutpatientTemplateAgent } from "../reference/template-agent";
import { ConsultationQuestion } from "./online-consultation";

/** Requests about consultations by chat. */
export class OnlineConsultationAgent extends OutpatientTemplateAgent {
  /** The sheet that belongs to a chat. */
  static getOutpatientDetailByConversionId(conversionId: string): Promise<OutpatientInvoiceDetail | undefined> {
    const path = `outpatients/consultation/conversation/${conversionId}/outpatient`;
    return KIVApiNetwork.get(path, { clazz: OutpatientInvoiceDetail });
  }

  static finishConsultation(outpatientId: string): Promise<unknown> {
    return KIVApiNetwork.put(`outpatients/${outpatientId}/consultation/finish`, { body: { data: outpatientId } });
  }

  /** Refunds the patient's fee and ends the consultation. */
  static async refundConsultation(outpatientId: string): Promise<void> {
    await KIVApiNetwork.put(`outpatients/${outpatientId}/consultation/refund`);
  }

  /** Shows the treatment plan to the patient, or hides it. Answers whether it is visible now. */
  static async updateConsultationOutpatientVisible(outpatientId: string, planVisible: boolean): Promise<boolean> {
    const body = { planVisible: planVisible ? 1 : 0 };
    const rsp = await KIVApiNetwork.put<{ planVisible?: unknown }>(
      `outpatients/${outpatientId}/consultation/planvisible`,
      { body },
    );
    return isOn(rsp.planVisible);
  }

  /** Gives the patient additional minutes. Answers the total of additional minutes. */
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

  /** The questionnaires for patients of this sex. */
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
