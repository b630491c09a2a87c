/*
 * Edits the personal and the allergic history as phrases divided by commas. Lines of a stored text
 * become phrases when the page opens, a chip goes through `addPiece`, which skips a phrase already
 * there, and leaving the field tidies what was typed by hand. The two pages differ in the chips
 * they draw and, for allergies, in the phrase that a chip writes.
 */
import type { ReactNode } from "react";
import { DividerLine } from "@/base-ui/views/dividers";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { Intellisense } from "@/data/medicine/intellisense";
import { KIVStyles } from "@/theme/kiv-styles";
import { BaseMedicalRecordPage, withoutLineFeeds } from "./base-medical-record-page";
import { addPiece, comma, linesAsPieces, tidyPieces } from "./record-pieces";

/** A history that is written with phrases, each once. */
abstract class HistoryInputPage extends BaseMedicalRecordPage<{ text?: string | undefined }> {
  override inputValue = linesAsPieces(this.props.text ?? "", comma);
  override formatter = withoutLineFeeds;

  /**
   * Tidying waits until the field is left, because it strips marks at the end and would take away
   * a comma just typed before the next phrase.
   */
  override onBlur(): void {
    this.setInputValue(tidyPieces(this.inputValue, comma));
  }

  override handleSelectChip({ info }: ChipTap<string>): void {
    this.setInputValue(addPiece(this.inputValue, info));
  }
}

export class PersonalHistoryInputPage extends HistoryInputPage {
  override pageDisplayName = "个人史";

  protected override renderMedicalRecordContent(): ReactNode {
    const { personal3, personal1, personal2 } = Intellisense.history;
    return (
      <>
        {this._createItem(personal3, "personal3")}
        <DividerLine style={KIVStyles.listHorizontalMargin} />
        {this._createItem(personal1, "personal1")}
        <DividerLine style={KIVStyles.listHorizontalMargin} />
        {this._createItem(personal2, "personal2")}
      </>
    );
  }
}

export class AllergicHistoryInputPage extends HistoryInputPage {
  override pageDisplayName = "过敏史";

  /**
   * 过敏 is added before the check for repeats, so the chip 青霉素 is compared as 青霉素过敏 and is skipped
   * where the text has that already.
   */
  override handleSelectChip(chip: ChipTap<string>): void {
    super.handleSelectChip({ ...chip, info: `${chip.info}过敏` });
  }

  protected override renderMedicalRecordContent(): ReactNode {
    const { allergic1, allergic2, allergic3 } = Intellisense.history;
    return (
      <>
        {this.renderMedicalRecordSubTitle("药物")}
        {this._createItem(allergic1, "allergy")}
        {this.renderMedicalRecordSubTitle("食物")}
        {this._createItem(allergic2, "allergy")}
        {this.renderMedicalRecordSubTitle("接触物")}
        {this._createItem(allergic3, "allergy")}
      </>
    );
  }
}
