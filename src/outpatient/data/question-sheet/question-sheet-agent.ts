import { KIVApiNetwork } from "@/net/kiv-api-network";
import {
  AddQuestionnaireSheet,
  type CheckQuestionSheet,
  type SelectConsultationSheet,
  type SubmitQuestionnaireSheet,
} from "./question-sheet-records";

const path = "outpatients/question-sheets";

/** Questionnaires, and what patients have answered. */
export class QuestionSheetAgent {
  /** The questionnaires that can be filled in. */
  static getForms(offset = 0, limit = 50): Promise<SelectConsultationSheet> {
    return KIVApiNetwork.get(`${path}/forms`, { queryParameters: { offset, limit } });
  }

  static getForm(id: string): Promise<AddQuestionnaireSheet> {
    return KIVApiNetwork.get(`${path}/forms/${id}`, { clazz: AddQuestionnaireSheet });
  }

  static getQuestionSheet(id: string): Promise<CheckQuestionSheet> {
    return KIVApiNetwork.get(`${path}/${id}`);
  }

  /** Stores a questionnaire with its answers. With an id, it replaces the stored one. */
  static saveQuestionSheet(sheet: SubmitQuestionnaireSheet): Promise<CheckQuestionSheet> {
    return KIVApiNetwork.post(path, { body: sheet });
  }

  static deleteQuestionSheet(id: string): Promise<unknown> {
    return KIVApiNetwork.delete(`${path}/${id}`);
  }
}
