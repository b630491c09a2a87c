/*
 * Keeps a history in two forms that must agree: the text, which is shown and answered from, and
 * `entries`, which fill the menstruation rows. Typing and most chips change the text, from which
 * the entries are read anew. The rows and the fertility chips go the other way: they change an
 * entry, from which the text is written anew. Leaving the input also writes the text from the
 * entries.
 */
import type { ReactNode } from "react";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { MedicalRecordUtils } from "@/data/medical-record/medical-record-utils";
import type { ObstetricalHistory } from "@/data/medical-record/record-parts";
import { Intellisense } from "@/data/medicine/intellisense";
import { BaseMedicalRecordPage, withoutLineFeeds } from "./base-medical-record-page";
import { MenstruationFields } from "./menstruation-fields";
import { changeEntry, entryOf, fertilityOf, type ObstetricalEntry } from "./obstetrical-entries";
import { addPiece, comma, joinPieces, splitPieces } from "./record-pieces";

const { maritalStatusList, fertilitySituationList, meridionalChromaList, leukorrheaSituationList } =
  Intellisense.obstetricalHistory;

/** Shows the history as one text and answers with the list of entries that the text stands for. */
export class OutpatientObstetricalHistoryInputPage extends BaseMedicalRecordPage<{
  obstetricalHistoryOrigin?: readonly ObstetricalEntry[] | undefined;
}> {
  override pageDisplayName = "月经婚育史";
  override formatter = withoutLineFeeds;
  override inputValue = MedicalRecordUtils.transObstetricalHistory(this.props.obstetricalHistoryOrigin);
  /**
   * Must stand behind `inputValue`, as fields are initialized in order. The entries come from the
   * text and not from the props, so they hold just what the text can tell.
   */
  private entries = MedicalRecordUtils.transStringToObstetricalHistory(this.inputValue);

  /**
   * Reads the entries from the typed text but doesn't write the text back, which would change it
   * while someone is typing. That waits for `onBlur`.
   */
  override handleChangeInputValue(text: string): void {
    super.handleChangeInputValue(text);
    this.entries = MedicalRecordUtils.transStringToObstetricalHistory(text);
    this.requestRender();
  }

  override onBlur(): void {
    this.setInputValue(MedicalRecordUtils.transObstetricalHistory(this.entries));
  }

  /**
   * Reads the list from the final text. `menopauseTab` is carried over from the entries that were
   * passed in, provided the text still yields a menstruation entry to hold it. The check against
   * undefined lets values such as 0 or false through.
   */
  protected override answer(): unknown {
    const entries = MedicalRecordUtils.transStringToObstetricalHistory(this.inputValue);
    // another program's member, which the text doesn't tell
    const { menopauseTab } = entryOf(this.props.obstetricalHistoryOrigin ?? [], "menstruation");
    const menstruation = entries.find((entry) => typeof entry === "object" && entry.type === "menstruation");
    if (menopauseTab !== undefined && menstruation) Object.assign(menstruation, { menopauseTab });
    return entries;
  }

  /**
   * Fertility chips set a count in the pregnancy entry: "孕2" becomes `{ pregnantCount: 2 }` and
   * replaces an earlier count. The others are added to the text as pieces, and a marital status
   * first removes those of `maritalStatusList` that stand there.
   */
  override handleSelectChip({ type, info }: ChipTap<string>): void {
    if (type === "fertility") {
      this.change("pregnant", fertilityOf(info));
      return;
    }
    // nobody is unmarried and married
    const others = splitPieces(this.inputValue).filter(
      (piece) => type !== "marital" || !maritalStatusList.includes(piece),
    );
    const text = addPiece(others.join(comma), info);
    this.setInputValue(text);
    // Takes the path of typed text, so that the entries follow the new text. Without it the next
    // change in a row would write the text from old entries and lose the chip.
    this.handleChangeInputValue(text);
  }

  /**
   * Merges a change into the entry of its type and writes the text from the result. An emptied
   * field sends undefined, which overwrites the former value. `changeEntry` returns a new list, so
   * the result has to be assigned before the text is made from it.
   */
  private change(type: "pregnant" | "menstruation", change: Partial<ObstetricalHistory>): void {
    this.hasChanged = true;
    this.entries = changeEntry(this.entries, type, change);
    this.setInputValue(joinPieces(splitPieces(MedicalRecordUtils.transObstetricalHistory(this.entries))));
    this.requestRender();
  }

  /**
   * The rows get the merged menstruation entry, which holds nothing but its type if the text
   * mentions no such data, so they start out empty.
   */
  protected override renderMedicalRecordContent(): ReactNode {
    return (
      <>
        {this.renderMedicalRecordSubTitle("婚姻情况")}
        {this._createItem(maritalStatusList, "marital")}
        {this.renderMedicalRecordSubTitle("生育情况")}
        {this._createItem(fertilitySituationList, "fertility")}
        {this.renderMedicalRecordSubTitle("月经情况")}
        <MenstruationFields
          value={entryOf(this.entries, "menstruation")}
          onChange={(change) => this.change("menstruation", change)}
        />
        {this.renderMedicalRecordSubTitle("经量色质")}
        {this._createItem(meridionalChromaList, "menses")}
        {this.renderMedicalRecordSubTitle("白带情况")}
        {this._createItem(leukorrheaSituationList, "leukorrhea")}
      </>
    );
  }
}
