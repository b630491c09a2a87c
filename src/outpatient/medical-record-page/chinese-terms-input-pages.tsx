/*
 * Lets the user write syndromes or therapies of Chinese medicine with suggestions from a
 * dictionary. The shared class does the searching and shows the chosen terms as chips; the two
 * pages differ only in their title and dictionary.
 */
import type { ReactNode } from "react";
import { catchError, defer, map, type Observable, of } from "rxjs";
import { type SuggestQuery, type SuggestSearchItem, SuggestService } from "../data/reference/suggest-service";
import { comma } from "./record-pieces";
import { TermChips } from "./term-chips";
import { TermsInputPage } from "./terms-input-page";

/** Terms of Chinese medicine, completed from a dictionary. */
abstract class ChineseTermsInputPage extends TermsInputPage<{ text?: string | undefined }, SuggestSearchItem> {
  override inputValue = this.props.text ?? "";
  protected override readonly separator = comma;
  protected abstract readonly dictionary: SuggestQuery["client"];

  protected override search(keyword: string): Observable<SuggestSearchItem[]> {
    const query = { keyword, client: this.dictionary, offset: 0, limit: 10 };
    // With defer, an exception thrown by the call itself also reaches catchError. A failed search,
    // like an answer without hits, gives an empty list, so the stream doesn't end in an error and
    // typing can go on.
    return defer(() => SuggestService.suggestSearch(query)).pipe(
      map(({ hits = [] }) => hits),
      catchError(() => of([])),
    );
  }

  protected override renderMedicalRecordContent(): ReactNode {
    return <TermChips terms={this.terms} type="tcm" onChoose={(name) => this._checkChip(name)} />;
  }
}

export class SyndromeInputPage extends ChineseTermsInputPage {
  override pageDisplayName = "辨证";
  protected override readonly dictionary = "tcm-syndrome";
}

export class TherapyInputPage extends ChineseTermsInputPage {
  override pageDisplayName = "治法";
  protected override readonly dictionary = "tcm-therapy";
}
