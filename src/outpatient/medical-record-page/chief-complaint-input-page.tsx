/*
 * Edits the chief complaint as text to which chips add symptoms, extents and times. A chip either
 * starts a new piece or is appended to the last one, and both ways go through the inherited
 * setter, so that the stored text and the input stay alike. The dental page inherits all this but
 * has its own chips and its own rule for what belongs together.
 */
import type { ReactNode } from "react";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { Intellisense } from "@/data/medicine/intellisense";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { BaseMedicalRecordPage } from "./base-medical-record-page";
import { addPiece, joinPieces, splitPieces } from "./record-pieces";

export interface ChiefComplaintProps {
  chiefComplaint?: string | undefined;
}

/** "咳嗽" becomes "咳嗽3天". */
function extendLastPiece(text: string, addition: string): string {
  // The last piece loses a closing 。 before the addition, so "咳嗽。" and "3天" give "咳嗽3天". With no
  // piece yet, the addition stands alone.
  const pieces = splitPieces(text);
  return joinPieces([...pieces.slice(0, -1), (pieces.at(-1) ?? "").replace(/。$/, "") + addition]);
}

export class ChiefComplaintInputPage extends BaseMedicalRecordPage<ChiefComplaintProps> {
  /** In a dental clinic, opens the dentists' page. */
  static override show(options: ChiefComplaintProps): Promise<string | undefined> {
    // The dental page inherits this method. Without the comparison with `this`, its own call would
    // be redirected to itself without end in a dental clinic.
    const isDental = this === ChiefComplaintInputPage && userCenter.clinic?.isDentistryClinic;
    return isDental ? DentistryChiefComplaintInputPage.show(options) : super.show(options);
  }

  /** Opens the general page in every clinic, for employees who aren't doctors. */
  static showGeneral(options: ChiefComplaintProps): Promise<string | undefined> {
    // Skips the choice above by calling the base class directly, which creates the class it is
    // called on.
    return super.show(options);
  }

  override pageDisplayName = "主诉";
  override inputValue = this.props.chiefComplaint ?? "";

  override handleSelectChip({ type, info }: ChipTap<string>): void {
    // Chips of the type "common" are extents and qualify the symptom before them; a symptom starts
    // a new piece.
    this.setInputValue((type === "common" ? extendLastPiece : addPiece)(this.inputValue, info));
  }

  protected override renderMedicalRecordContent(): ReactNode {
    const { symptomList, extentCommonList } = Intellisense.mainComplain;
    return (
      <>
        {this.renderMedicalRecordSubTitle("症状")}
        {this._createItem(symptomList, "symptom")}
        {this.renderMedicalRecordSubTitle("程度")}
        {this._createItem(extentCommonList, "common")}
      </>
    );
  }
}

const { toothPos, toothLabel, symptoms, timeList, requirementsList } = Intellisense.dentistry;

/** Position, label, symptom and time make one phrase when they come in this order. */
function continuesPhrase(phrase: string, chip: string): boolean {
  // A position must be the whole phrase, but labels and symptoms need only end it, because by then
  // the earlier parts stand in front of them.
  const endsWithOneOf = (texts: string[]) => texts.some((text) => phrase.endsWith(text));
  return (
    (toothPos.includes(phrase) && toothLabel.includes(chip)) ||
    (endsWithOneOf(toothLabel) && symptoms.includes(chip)) ||
    (endsWithOneOf(symptoms) && timeList.includes(chip))
  );
}

export class DentistryChiefComplaintInputPage extends ChiefComplaintInputPage {
  static override topMaskHeight(): number {
    return Sizes.dp160;
  }

  override handleSelectChip({ info }: ChipTap<string>): void {
    // Only the last piece can be continued. A chip out of turn, such as a time straight after a
    // position, becomes a piece of its own.
    const phrase = splitPieces(this.inputValue).at(-1) ?? "";
    this.setInputValue((continuesPhrase(phrase, info) ? extendLastPiece : addPiece)(this.inputValue, info));
  }

  protected override renderMedicalRecordContent(): ReactNode {
    return (
      <>
        {this.renderMedicalRecordSubTitle("牙位")}
        {this._createItem(toothPos, "toothPos")}
        {this._createItem(toothLabel, "toothLabel")}
        {this.renderMedicalRecordSubTitle("症状")}
        {this._createItem(symptoms, "symptoms")}
        {this.renderMedicalRecordSubTitle("时间")}
        {this._createItem(timeList, "timeList")}
        {this.renderMedicalRecordSubTitle("要求")}
        {this._createItem(requirementsList, "requirementsList")}
      </>
    );
  }
}
