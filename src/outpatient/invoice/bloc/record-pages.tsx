/*
 * Opens the input pages on which the sections of a medical record are written. Each method hands
 * openLate two functions, one that imports the page's module and one that shows the page from it,
 * and returns the promise of the answer. The values pass through unchanged, so turning stored text
 * into readable text and back is the caller's task. Two methods also look at the kind of clinic to
 * decide between two pages of the same module.
 */
import { openLate } from "@/base-ui/toast/load-to-open";
import type {
  DentistryMedicalRecordItem,
  DiagnosisInfo,
  EpidemiologicalHistoryObj,
  ObstetricalHistory,
  OralExaminationItem,
} from "@/data/medical-record/record-parts";
import { userCenter } from "@/user-center/user-center";

/**
 * Undefined stands for a closed page and differs from an empty text, which is an answer.
 */
type Text = Promise<string | undefined>;
type Row<Value = string> = DentistryMedicalRecordItem<Value>;

/**
 * The input pages of the record's sections. Each gets the present value and answers the new one, or nothing when it is
 * closed. They load with their first use.
 */
export const recordPages = {
  // Serves the sections that have no page of their own, so the caller must supply the title. No
  // method here uses "this"; keep it so, because the section table passes several of them on as
  // bare functions.
  async text(title: string, text: string): Text {
    // The import stands inside a function and is therefore not run when this module loads. A
    // static import at the top would load the page at once. The type imports above don't matter
    // for this, as they vanish at run time.
    return openLate(
      () => import("../../medical-record-page/record-text-input-page"),
      ({ RecordTextInputPage }) => RecordTextInputPage.show({ title, text }),
    );
  },
  async chiefComplaint(chiefComplaint: string): Text {
    return openLate(
      () => import("../../medical-record-page/chief-complaint-input-page"),
      ({ ChiefComplaintInputPage }) => ChiefComplaintInputPage.show({ chiefComplaint }),
    );
  },
  /** The general page, without the dentists' phrases, even in a dental clinic. */
  async generalChiefComplaint(chiefComplaint: string): Text {
    // Same module as chiefComplaint, but another way to open the page. Renaming showGeneral or
    // show in that class affects only one of the two methods.
    return openLate(
      () => import("../../medical-record-page/chief-complaint-input-page"),
      ({ ChiefComplaintInputPage }) => ChiefComplaintInputPage.showGeneral({ chiefComplaint }),
    );
  },
  async pastHistory(text: string): Text {
    return openLate(
      () => import("../../medical-record-page/outpatient-past-history-input-page"),
      ({ OutpatientPastHistoryInputPage }) => OutpatientPastHistoryInputPage.show({ text }),
    );
  },
  // Unlike the plain text methods this one accepts undefined and hands it on, so the page has to
  // cope with a record that has no diagnosis yet.
  async diagnosis(diagnosis: string | undefined): Text {
    return openLate(
      () => import("../../medical-record-page/outpatient-diagnosis-input-page"),
      ({ OutpatientDiagnosisInputPage }) => OutpatientDiagnosisInputPage.show({ diagnosis }),
    );
  },
  async allergicHistory(text: string): Text {
    // Shares its module with personalHistory. A module is evaluated once, so after either page has
    // been opened, the other one needs no second load.
    return openLate(
      () => import("../../medical-record-page/history-input-pages"),
      ({ AllergicHistoryInputPage }) => AllergicHistoryInputPage.show({ text }),
    );
  },
  async personalHistory(text: string): Text {
    return openLate(
      () => import("../../medical-record-page/history-input-pages"),
      ({ PersonalHistoryInputPage }) => PersonalHistoryInputPage.show({ text }),
    );
  },
  async physicalExamination(text: string): Text {
    return openLate(
      () => import("../../medical-record-page/outpatient-physical-examination-input-page"),
      ({ OutpatientPhysicalExaminationInputPage }) => OutpatientPhysicalExaminationInputPage.show({ text }),
    );
  },
  async syndrome(text: string): Text {
    // The syndrome and therapy pages also live in one module and differ only in the class taken
    // from it.
    return openLate(
      () => import("../../medical-record-page/chinese-terms-input-pages"),
      ({ SyndromeInputPage }) => SyndromeInputPage.show({ text }),
    );
  },
  async therapy(text: string): Text {
    return openLate(
      () => import("../../medical-record-page/chinese-terms-input-pages"),
      ({ TherapyInputPage }) => TherapyInputPage.show({ text }),
    );
  },
  async chinesePrescription(text: string): Text {
    return openLate(
      () => import("../../medical-record-page/prescription-input-page"),
      ({ PrescriptionInputPage }) => PrescriptionInputPage.show({ text }),
    );
  },

  /** Answers JSON text. */
  async epidemiologicalHistory(content: EpidemiologicalHistoryObj | undefined): Text {
    // Argument and answer have different shapes: the page starts from an object but returns text,
    // so an answer can't be passed back in without being parsed.
    return openLate(
      () => import("../../medical-record-page/epidemiological-history-input-page"),
      ({ EpidemiologicalHistoryInputPage }) => EpidemiologicalHistoryInputPage.show({ content }),
    );
  },
  async obstetricalHistory(
    obstetricalHistoryOrigin: (string | ObstetricalHistory)[],
  ): Promise<(string | ObstetricalHistory)[] | undefined> {
    // The list may mix plain strings with objects, and the answer has the same type as the
    // argument.
    return openLate(
      () => import("../../medical-record-page/outpatient-obstetrical-history-input-page"),
      ({ OutpatientObstetricalHistoryInputPage }) =>
        OutpatientObstetricalHistoryInputPage.show({ obstetricalHistoryOrigin }),
    );
  },
  /** Answers JSON text. */
  async oralExamination(oralExamination: OralExaminationItem[]): Text {
    // Takes the findings as a parsed list, while the answer is text again. The caller has to parse
    // before the call and can store the answer as it is.
    return openLate(
      () => import("../../medical-record-page/default-oral-examination-input-page"),
      ({ DefaultOralExaminationInputPage }) => DefaultOralExaminationInputPage.show({ oralExamination }),
    );
  },

  /** one text for each line */
  async doctorAdvice(text: string): Promise<string[] | undefined> {
    // The present advice goes in as one text but comes back as a list, which the caller must join
    // before storing it.
    return openLate(
      () => import("../../medical-record-page/outpatient-doctor-advise-input-page"),
      ({ OutpatientDoctorAdviseInputPage }) => OutpatientDoctorAdviseInputPage.show({ text }),
    );
  },

  async dentistryDiagnosis(diagnosisInfos: Row<DiagnosisInfo[]>): Promise<Row<DiagnosisInfo[]> | undefined> {
    // The whole row goes in and comes back, tooth numbers included, and not just its value. Here
    // the value is a list of diagnoses; the other row pages hold a text.
    return openLate(
      () => import("../../medical-record-page/dentistry-diagnosis-input-page"),
      ({ DentistryDiagnosisInputPage }) => DentistryDiagnosisInputPage.show({ diagnosisInfos }),
    );
  },
  async dentistryExamination(value: Row): Promise<Row | undefined> {
    return openLate(
      () => import("../../medical-record-page/oral-examination-input-page"),
      ({ OralExaminationInputPage }) => OralExaminationInputPage.show({ value }),
    );
  },
  async auxiliaryExamination(value: Row): Promise<Row | undefined> {
    return openLate(
      () => import("../../medical-record-page/outpatient-auxiliary-examination-input-page"),
      ({ OutpatientAuxiliaryExaminationInputPage }) => OutpatientAuxiliaryExaminationInputPage.show({ value }),
    );
  },
  treatmentPlan(value: Row): Promise<Row | undefined> {
    // The clinic is looked at after the module has loaded, just before the page is shown. Without
    // a clinic the outpatient page is taken. Both classes must accept the same argument, since one
    // call to show serves them both.
    return openLate(
      () => import("../../medical-record-page/outpatient-treatment-plans-input-page"),
      ({ DentistryTreatmentPlansInputPage, OutpatientTreatmentPlansInputPage }) =>
        (userCenter.clinic?.isDentistryClinic
          ? DentistryTreatmentPlansInputPage
          : OutpatientTreatmentPlansInputPage
        ).show({
          value,
        }),
    );
  },
  disposal(value: Row): Promise<Row | undefined> {
    // Chosen in the same way as for the treatment plan; both classes come from one module, so the
    // choice doesn't change what is loaded.
    return openLate(
      () => import("../../medical-record-page/outpatient-disposal-input-page"),
      ({ DentistryDisposalInputPage, OutpatientDisposalInputPage }) =>
        (userCenter.clinic?.isDentistryClinic ? DentistryDisposalInputPage : OutpatientDisposalInputPage).show({
          value,
        }),
    );
  },
};
