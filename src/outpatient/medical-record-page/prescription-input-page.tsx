/*
 * Edits formulas as free text and offers templates for the word behind the last comma. Typing
 * leads through the inherited pipeline to `search`, `TermChips` shows what it finds, and a tapped
 * name goes back into the text through `_checkChip`.
 */
import type { ReactNode } from "react";
import { catchError, defer, map, type Observable, of } from "rxjs";
import { OutpatientAgent } from "../data/outpatient-agent";
import {
  OutpatientTemplateType,
  type PrescriptionTemplatesFolderTreeItem,
} from "../data/prescription/prescription-templates";
import { comma } from "./record-pieces";
import { TermChips } from "./term-chips";
import { TermsInputPage } from "./terms-input-page";

/** The formulas of a Chinese record. The doctor's own templates are offered by their names. */
export class PrescriptionInputPage extends TermsInputPage<
  { text?: string | undefined },
  PrescriptionTemplatesFolderTreeItem
> {
  override pageDisplayName = "方药";
  override inputValue = this.props.text ?? "";
  protected override readonly separator = comma;

  protected override search(keyword: string): Observable<PrescriptionTemplatesFolderTreeItem[]> {
    const query = { keyword, offset: 0, limit: 10 };
    // Folders are dropped after the query, so fewer than ten names can remain. A failure counts as
    // nothing found.
    return defer(() => OutpatientAgent.searchTemplateV2(OutpatientTemplateType.prescription, query)).pipe(
      map(({ rows = [] }) => rows.filter(({ isFolder }) => isFolder !== 1)),
      catchError(() => of([])),
    );
  }

  /** Leaves the text as typed, because doctors write formulas in their own way. */
  override onBlur(): void {}

  /**
   * Only what follows the last comma is replaced: "桂枝汤，麻" and "麻黄汤" give "桂枝汤，麻黄汤". Earlier pieces
   * stay as typed, even repeated ones.
   */
  protected override _checkChip(name: string): void {
    this.takeText([...this.inputValue.split(comma).slice(0, -1), name].join(comma));
  }

  protected override renderMedicalRecordContent(): ReactNode {
    return <TermChips terms={this.terms} type="template" onChoose={(name) => this._checkChip(name)} />;
  }
}
