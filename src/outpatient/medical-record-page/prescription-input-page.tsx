import { View } from "@host";
import type { ReactNode } from "react";
import { catchError, defer, map, type Observable, of } from "rxjs";
import { KivIntelligenceChip } from "@/base-ui/widgets/kiv-intelligence-chip";
import { Sizes } from "@/theme/sizes";
import { OutpatientAgent } from "../data/outpatient-agent";
import { OutpatientTemplateType, type PrescriptionTemplatesFolderTreeItem } from "../data/prescription-templates";
import { comma } from "./record-pieces";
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
    return defer(() => OutpatientAgent.searchTemplateV2(OutpatientTemplateType.prescription, query)).pipe(
      map(({ rows = [] }) => rows.filter(({ isFolder }) => isFolder !== 1)),
      // those for another word would mislead
      catchError(() => of([])),
    );
  }

  protected override renderMedicalRecordContent(): ReactNode {
    return (
      <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8, padding: Sizes.dp16 }}>
        {this.terms.map(({ id, name = "" }) => (
          <KivIntelligenceChip key={id} text={name} type="template" onClick={() => this._checkChip(name)} />
        ))}
      </View>
    );
  }
}
