import type { ReactNode } from "react";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { DentistryRecordOptions } from "./dentistry-record-options";
import { comma, splitPieces } from "./record-pieces";
import { ToothRowInputPage } from "./tooth-row-input-page";

/** What is to be done in this visit and the next ones, as text. */
export class OutpatientTreatmentPlansInputPage extends ToothRowInputPage {
  override pageDisplayName = "治疗计划";
}

/** Offers the usual steps, too. */
export class DentistryTreatmentPlansInputPage extends OutpatientTreatmentPlansInputPage {
  override handleSelectChip({ info }: ChipTap<string>): void {
    const steps = new Set([...splitPieces(this.inputValue.replaceAll(",", comma)), info]);
    // a sentence isn't followed by a comma
    this.setInputValue([...steps].join(comma).replaceAll(`。${comma}`, "。"));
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
