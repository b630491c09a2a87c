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

  /** Given up as soon as the typing goes on. When it fails, the names found before stay. */
  protected abstract search(word: string): ObservableInput<readonly Term[]>;

  override componentDidMount(): void {
    super.componentDidMount();
    this.typedWords
      .pipe(switchMap((word) => (word ? defer(() => this.search(word)).pipe(catchError(() => EMPTY)) : of([]))))
      .subscribe((terms) => {
        this.terms = terms;
        this.requestRender();
      })
      .addToDisposableBag(this);
  }

  override handleChangeInputValue(text: string): void {
    super.handleChangeInputValue(text);
    this.typedWords.next(this._splitString(text).at(-1)!.trim());
  }

  override onFocus(): void {
    this._textInputRef.current?.setValue(this.inputValue && this.inputValue + this.separator);
  }

  override onBlur(): void {
    this.setInputValue(tidyPieces(this.inputValue, this.separator));
  }

  /** Takes a name that was found. */
  protected _checkChip(name: string): void {
    const text = replaceTypedWord(this.inputValue, name, this.separator);
    if (text !== this.inputValue) this.takeText(text);
  }

  /** The next name can be typed at once. */
  protected takeText(text: string): void {
    this.typedWords.next("");
    this.setInputValue(text);
    this._textInputRef.current?.focus();
    // an input that has kept the focus says nothing
    this.onFocus();
  }
}
