import { openedOnce } from "@/base-ui/navigator/opened-once";
import type {
  DentistryMedicalRecordItem,
  DiagnosisInfo,
  EpidemiologicalHistoryObj,
  ObstetricalHistory,
  OralExaminationItem,
} from "@/data/medical-record/record-parts";
import { userCenter } from "@/user-center/user-center";

type Text = Promise<string | undefined>;
type Row<Value = string> = DentistryMedicalRecordItem<Value>;

/**
 * The input pages of the record's sections. Each gets the present value and answers the new one, or nothing when it is
 * closed. They load with their first use.
 */
export const recordPages = openedOnce({
  async text(title: string, text: string): Text {
    return (await import("../../medical-record-page/record-text-input-page")).RecordTextInputPage.show({ title, text });
  },
  async chiefComplaint(chiefComplaint: string): Text {
    const { ChiefComplaintInputPage } = await import("../../medical-record-page/chief-complaint-input-page");
    return ChiefComplaintInputPage.show({ chiefComplaint });
  },
  /** The general page, without the dentists' phrases, even in a dental clinic. */
  async generalChiefComplaint(chiefComplaint: string): Text {
    const { ChiefComplaintInputPage } = await import("../../medical-record-page/chief-complaint-input-page");
    return ChiefComplaintInputPage.showGeneral({ chiefComplaint });
  },
  async pastHistory(text: string): Text {
    const { OutpatientPastHistoryInputPage } = await import(
      "../../medical-record-page/outpatient-past-history-input-page"
    );
    return OutpatientPastHistoryInputPage.show({ text });
  },
  async diagnosis(diagnosis: string | undefined): Text {
    const { OutpatientDiagnosisInputPage } = await import("../../medical-record-page/outpatient-diagnosis-input-page");
    return OutpatientDiagnosisInputPage.show({ diagnosis });
  },
  async allergicHistory(text: string): Text {
    return (await import("../../medical-record-page/history-input-pages")).AllergicHistoryInputPage.show({ text });
  },
  async personalHistory(text: string): Text {
    return (await import("../../medical-record-page/history-input-pages")).PersonalHistoryInputPage.show({ text });
  },
  async physicalExamination(text: string): Text {
    const { OutpatientPhysicalExaminationInputPage } = await import(
      "../../medical-record-page/outpatient-physical-examination-input-page"
    );
    return OutpatientPhysicalExaminationInputPage.show({ text });
  },
  async syndrome(text: string): Text {
    return (await import("../../medical-record-page/chinese-terms-input-pages")).SyndromeInputPage.show({ text });
  },
  async therapy(text: string): Text {
    return (await import("../../medical-record-page/chinese-terms-input-pages")).TherapyInputPage.show({ text });
  },
  async chinesePrescription(text: string): Text {
    return (await import("../../medical-record-page/prescription-input-page")).PrescriptionInputPage.show({ text });
  },

  /** Answers JSON text. */
  async epidemiologicalHistory(content: EpidemiologicalHistoryObj | undefined): Text {
    const { EpidemiologicalHistoryInputPage } = await import(
      "../../medical-record-page/epidemiological-history-input-page"
    );
    return EpidemiologicalHistoryInputPage.show({ content });
  },
  async obstetricalHistory(
    obstetricalHistoryOrigin: (string | ObstetricalHistory)[],
  ): Promise<(string | ObstetricalHistory)[] | undefined> {
    const { OutpatientObstetricalHistoryInputPage } = await import(
      "../../medical-record-page/outpatient-obstetrical-history-input-page"
    );
    return OutpatientObstetricalHistoryInputPage.show({ obstetricalHistoryOrigin });
  },
  /** Answers JSON text. */
  async oralExamination(oralExamination: OralExaminationItem[]): Text {
    const { DefaultOralExaminationInputPage } = await import(
      "../../medical-record-page/default-oral-examination-input-page"
    );
    return DefaultOralExaminationInputPage.show({ oralExamination });
  },

  /** one text for each line */
  async doctorAdvice(text: string): Promise<string[] | undefined> {
    const { OutpatientDoctorAdviseInputPage } = await import(
      "../../medical-record-page/outpatient-doctor-advise-input-page"
    );
    return OutpatientDoctorAdviseInputPage.show({ text });
  },

  async dentistryDiagnosis(diagnosisInfos: Row<DiagnosisInfo[]>): Promise<Row<DiagnosisInfo[]> | undefined> {
    const { DentistryDiagnosisInputPage } = await import("../../medical-record-page/dentistry-diagnosis-input-page");
    return DentistryDiagnosisInputPage.show({ diagnosisInfos });
  },
  async dentistryExamination(value: Row): Promise<Row | undefined> {
    const { OralExaminationInputPage } = await import("../../medical-record-page/oral-examination-input-page");
    return OralExaminationInputPage.show({ value });
  },
  async auxiliaryExamination(value: Row): Promise<Row | undefined> {
    const { OutpatientAuxiliaryExaminationInputPage } = await import(
      "../../medical-record-page/outpatient-auxiliary-examination-input-page"
    );
    return OutpatientAuxiliaryExaminationInputPage.show({ value });
  },
  async treatmentPlan(value: Row): Promise<Row | undefined> {
    const pages = await import("../../medical-record-page/outpatient-treatment-plans-input-page");
    const isDentistry = userCenter.clinic?.isDentistryClinic;
    return (isDentistry ? pages.DentistryTreatmentPlansInputPage : pages.OutpatientTreatmentPlansInputPage).show({
      value,
    });
  },
  async disposal(value: Row): Promise<Row | undefined> {
    const pages = await import("../../medical-record-page/outpatient-disposal-input-page");
    const isDentistry = userCenter.clinic?.isDentistryClinic;
    return (isDentistry ? pages.DentistryDisposalInputPage : pages.OutpatientDisposalInputPage).show({ value });
  },
});
