/*
 * Edits the diagnoses of one row of teeth as a single text, while the codes behind the names
 * survive. Only the text is edited; `known` remembers the diagnoses met so far, and `diagnosesOf`
 * turns names back into diagnoses, once when a disease is picked and once more when the page
 * answers. The teeth are kept beside the text in `toothNos`. The answer is a new item, so the one
 * in the props keeps its old value if the page is left without confirming.
 */
import type { ReactNode } from "react";
import type { Observable } from "rxjs";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { addDiagnosis, diagnosesOf, diagnosisNames } from "@/data/medical-record/diagnosis-names";
import { DentistryMedicalRecordItem, type DiagnosisInfo } from "@/data/medical-record/record-parts";
import { Sizes } from "@/theme/sizes";
import { OutpatientUtils } from "../utils/outpatient-utils";
import { withoutLineFeeds } from "./base-medical-record-page";
import { DiseaseRow, searchDiseases } from "./disease-search";
import { piecesBeforeWord } from "./record-pieces";
import { DiagnosesInputPage } from "./terms-input-page";
import { RowTeeth } from "./tooth-row-input-page";

interface DentistryDiagnosisProps {
  diagnosisInfos: DentistryMedicalRecordItem<DiagnosisInfo[]>;
}

/** The diagnoses of certain teeth. Answers the row. */
export class DentistryDiagnosisInputPage extends DiagnosesInputPage<DentistryDiagnosisProps, DiagnosisInfo> {
  static override topMaskHeight(): number {
    return Sizes.dp160;
  }

  override pageDisplayName = "诊断";
  override inputValue = diagnosisNames(this.props.diagnosisInfos.value ?? []);
  override formatter = withoutLineFeeds;
  protected override readonly separator = StringUtils.specialComma;
  private toothNos: number[] = this.props.diagnosisInfos.toothNos ?? [];
  /** those whose codes are known */
  private known: readonly DiagnosisInfo[] = this.props.diagnosisInfos.value ?? [];

  override componentDidMount(): void {
    super.componentDidMount();
    OutpatientUtils.asyncOutpatientMedicineRecordTooth.subscribe(() => this.requestRender()).addToDisposableBag(this);
  }

  protected override search(word: string): Observable<DiagnosisInfo[]> {
    return searchDiseases(word);
  }

  /**
   * The word being typed is dropped first, because the found name stands for it: of 牙髓炎、龋病、急性 the
   * first two names go on to `addDiagnosis`.
   */
  private _onAddDiagnosisInfo(found: DiagnosisInfo): void {
    const others = piecesBeforeWord(this.inputValue, this.separator).join(this.separator);
    const diagnoses = addDiagnosis(diagnosesOf(others, this.known), found);
    // Earlier entries stay in the list, so a name that has left the text can still find its code
    // if it is typed again.
    this.known = [...diagnoses, ...this.known];
    this.takeText(diagnosisNames(diagnoses));
  }

  protected override answer(): unknown {
    const { toothNos, known, inputValue } = this;
    const row = { toothNos, value: diagnosesOf(inputValue, known) };
    // Later sources win: the stored item's further fields are taken over, then its teeth and value
    // are replaced by those of the page.
    return Object.assign(new DentistryMedicalRecordItem<DiagnosisInfo[]>(), this.props.diagnosisInfos, row);
  }

  private readonly chooseTeeth = (toothNos: number[]): void => {
    // The text doesn't show a change of teeth, so it has to be noted here.
    this.hasChanged = true;
    this.toothNos = toothNos;
    this.requestRender();
  };

  protected override renderMedicalRecordInput(): ReactNode {
    return (
      <>
        {this.renderTitleBar()}
        <RowTeeth toothNos={this.toothNos} onChange={this.chooseTeeth} />
        {this.renderTextInput()}
      </>
    );
  }

  protected override renderMedicalRecordContent(): ReactNode {
    // The name is part of the key because a disease may come without a code.
    return this.terms.map((disease) => (
      <DiseaseRow
        key={`${disease.code} ${disease.name}`}
        name={disease.name ?? ""}
        onClick={() => this._onAddDiagnosisInfo(disease)}
      />
    ));
  }
}
