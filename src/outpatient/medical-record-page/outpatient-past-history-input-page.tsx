/*
 * Edits past history as free text to which chips add pieces. The type given to each chip group
 * decides in `handleSelectChip` how its word enters the text: past diseases gather in one piece,
 * allergies get a suffix, and the rest go in as they are.
 */
import type { ReactNode } from "react";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { Intellisense } from "@/data/medicine/intellisense";
import { BaseMedicalRecordPage } from "./base-medical-record-page";
import { addPiece, joinPieces, splitPieces } from "./record-pieces";

const diseasesBegin = "既往有";

/** Past diseases stand together in one piece: "既往有高血压、糖尿病". */
function addPastDisease(text: string, disease: string): string {
  const pieces = splitPieces(text);
  // If several pieces contain the words, the last one takes the disease.
  const position = pieces.findLastIndex((piece) => piece.includes(diseasesBegin));
  // The first disease opens a piece of its own at the end, such as "既往有高血压".
  if (position < 0) return joinPieces([...pieces, diseasesBegin + disease]);
  const piece = pieces[position]!;
  // The words needn't begin the piece, and what precedes them is kept. In "患者既往有高血压" they are
  // found at 2, so `start` is 2 + 3 = 5 and the diseases are "高血压". Adding "糖尿病" then gives
  // "患者既往有高血压、糖尿病".
  const start = piece.indexOf(diseasesBegin) + diseasesBegin.length;
  const diseases = addPiece(piece.slice(start), disease, "、");
  return joinPieces(pieces.with(position, piece.slice(0, start) + diseases));
}

export class OutpatientPastHistoryInputPage extends BaseMedicalRecordPage<{ text?: string | undefined }> {
  override pageDisplayName = "既往史";
  override inputValue = this.props.text ?? "";

  override handleSelectChip({ type, info }: ChipTap<string>): void {
    const add = type === "past" ? addPastDisease : addPiece;
    // An allergy chip names just the substance, so "青霉素" enters the text as "青霉素过敏". Both
    // functions take the text first and the word second, which lets one call serve either.
    this.setInputValue(add(this.inputValue, type === "allergy" ? `${info}过敏` : info));
  }

  protected override renderMedicalRecordContent(): ReactNode {
    const { symptomList1, symptomList2, pasts, allergic1, allergic2, allergic3, personal1, personal2 } =
      Intellisense.history;
    return (
      <>
        {this._createItem([...symptomList1, ...symptomList2], "normal")}
        {this.renderMedicalRecordSubTitle("既往有")}
        {this._createItem(pasts, "past")}
        {this.renderMedicalRecordSubTitle("过敏史")}
        {this._createItem([...allergic1, ...allergic2, ...allergic3], "allergy")}
        {this.renderMedicalRecordSubTitle("个人史")}
        {this._createItem([...personal1, ...personal2], "personal")}
      </>
    );
  }
}
