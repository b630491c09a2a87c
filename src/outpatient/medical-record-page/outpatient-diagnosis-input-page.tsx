/*
 * Edits the diagnosis as text in pieces and offers diseases found by a search. Rows are drawn from
 * `terms`, and a tap on one hands its name to `_checkChip`. The answer of a search thus reaches
 * the text by name alone; the code serves just to tell rows apart.
 */
import type { ReactNode } from "react";
import type { Observable } from "rxjs";
import { StringUtils } from "@/base-ui/utils/string-utils";
import type { DiagnosisInfo } from "@/data/medical-record/record-parts";
import { withoutLineFeeds } from "./base-medical-record-page";
import { DiseaseRow, searchDiseases } from "./disease-search";
import { linesAsPieces } from "./record-pieces";
import { DiagnosesInputPage } from "./terms-input-page";

export interface DiagnosisProps {
  diagnosis?: string | undefined;
}

export class OutpatientDiagnosisInputPage extends DiagnosesInputPage<DiagnosisProps, DiagnosisInfo> {
  override pageDisplayName = "诊断";
  /**
   * Brings the stored text to the separator that `separator` names below. The two must agree, or
   * the pieces of the stored text wouldn't be told apart later.
   */
  override inputValue = linesAsPieces(StringUtils.readable(this.props.diagnosis), StringUtils.specialComma);
  override formatter = withoutLineFeeds;
  protected override readonly separator = StringUtils.specialComma;

  protected override search(word: string): Observable<DiagnosisInfo[]> {
    return searchDiseases(word);
  }

  protected override renderMedicalRecordContent(): ReactNode {
    // Code and name together make the key, so diseases that share one of them still get different
    // keys.
    return this.terms.map(({ code, name = "" }) => (
      <DiseaseRow key={`${code} ${name}`} name={name} onClick={() => this._checkChip(name)} />
    ));
  }
}
