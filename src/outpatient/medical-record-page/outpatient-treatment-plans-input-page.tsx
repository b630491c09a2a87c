import type { ReactNode } from "react";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { DentistryRecordOptions } from "./dentistry-record-options";
import { addPiece, comma } from "./record-pieces";
import { ToothRowInputPage } from "./tooth-row-input-page";

/** What is to be done in this visit and the next ones, as text. */
export class OutpatientTreatmentPlansInputPage extends ToothRowInputPage {
  override pageDisplayName = "治疗计划";
}

/** Offers the usual steps, too. */
export class DentistryTreatmentPlansInputPage extends OutpatientTreatmentPlansInputPage {
  override handleSelectChip({ info }: ChipTap<string>): void {
    const text = addPiece(this.inputValue.replaceAll(",", comma), info);
    // a sentence isn't followed by a comma
    this.setInputValue(text.replaceAll(`。${comma}`, "。"));
  }

  override renderContent(): ReactNode {
    return this.renderInTabs(
      DentistryRecordOptions.treatPlanOptions.map(({ label, options }) => ({
        title: label,
        content: this._createItem(options, label),
      })),
    );
  }
}
