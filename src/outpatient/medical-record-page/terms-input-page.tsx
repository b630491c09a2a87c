import { catchError, defer, EMPTY, type ObservableInput, of, Subject, switchMap } from "rxjs";
import { BaseMedicalRecordPage } from "./base-medical-record-page";
import { replaceTypedWord, tidyPieces } from "./record-pieces";

/** Edits a list of names. While one is typed, the page offers those that a catalogue has. */
export abstract class TermsInputPage<P = object, Term = unknown> extends BaseMedicalRecordPage<P> {
  protected abstract readonly separator: string;
  protected override readonly autoFocus = true;
  /** found for the word that is being typed */
  protected terms: readonly Term[] = [];
  private readonly typedWords = new Subject<string>();

  /** Finds names for a word. The search is cancelled as soon as the typing continues. */
  protected abstract search(word: string): ObservableInput<readonly Term[]>;

  override componentDidMount(): void {
    super.componentDidMount();
    this.typedWords
      .pipe(switchMap((word) => (word ? defer(() => this.search(word)).pipe(catchError(() => EMPTY)) : of([]))))
      .subscribe((terms) => this.showTerms(terms))
      .addToDisposableBag(this);
  }

  override handleChangeInputValue(text: string): void {
    super.handleChangeInputValue(text);
    this.beginSearch();
    this.typedWords.next(this.wordIn(text));
  }

  /** Names for the former word would mislead. */
  protected beginSearch(): void {
    if (this.terms.length > 0) this.showTerms([]);
  }

  private showTerms(terms: readonly Term[]): void {
    this.terms = terms;
    this.requestRender();
  }

  /** The word that is being typed. */
  protected wordIn(text: string): string {
    return text.split(this.separator).at(-1)!.trim();
  }

  override onBlur(): void {
    this.setInputValue(tidyPieces(this.inputValue, this.separator));
  }

  /** Replaces the typed word by a name that was found. */
  protected _checkChip(name: string): void {
    const text = replaceTypedWord(this.inputValue, name, this.separator);
    if (text !== this.inputValue) this.takeText(text);
  }

  /** Shows the changed text, ready for typing the next name. */
  protected takeText(text: string): void {
    this.typedWords.next("");
    this.setInputValue(text);
    this._textInputRef.current?.focus();
    this.beginPiece();
  }

  protected beginPiece(): void {
    this._textInputRef.current?.setValue(this.inputValue && this.inputValue + this.separator);
  }
}

/** Edits a list of diagnoses. Typing always begins a new one. */
export abstract class DiagnosesInputPage<P = object, Term = unknown> extends TermsInputPage<P, Term> {
  /** Keeps the diseases found before until the search finds others, even if it fails. */
  protected override beginSearch(): void {}

  protected override wordIn(text: string): string {
    return this._splitString(text).at(-1)!.trim();
  }

  override onFocus(): void {
    this.beginPiece();
  }
}
