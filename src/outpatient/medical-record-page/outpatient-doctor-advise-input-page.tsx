/*
 * Edits advices as text with one on each line and offers templates that are loaded once the page
 * is mounted. A tapped template adds its lines to the text, and the answer is the list of lines
 * instead of the text itself.
 */
import type { ReactNode } from "react";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { OutpatientAgent } from "../data/outpatient-agent";
import type { DoctorAdviseTemplate } from "../data/outpatient-replies";
import { BaseMedicalRecordPage } from "./base-medical-record-page";

/**
 * Trims each line and drops blank ones, so an empty text gives an empty list.
 */
const linesOf = (text: string): string[] =>
  text
    .split("\n")
    .map((line) => line.trim())
    .filter(Boolean);

/** Answers with the advices, one a line. */
export class OutpatientDoctorAdviseInputPage extends BaseMedicalRecordPage<{ text?: string | undefined }> {
  override pageDisplayName = "医嘱";
  override inputValue = this.props.text ?? "";
  private templates: DoctorAdviseTemplate[] = [];

  override componentDidMount(): void {
    super.componentDidMount();
    // without them the doctor writes everything himself
    OutpatientAgent.getDoctorAdviseTemplate()
      .catchIgnore()
      .toObservable()
      .subscribe((templates) => {
        // No reply counts as no templates. The field isn't React state, so the chips appear only
        // through the `forceUpdate` that follows.
        this.templates = templates ?? [];
        this.forceUpdate();
      })
      .addToDisposableBag(this);
  }

  /**
   * Adds just the lines that the text lacks: with "多饮水" there, a template of "多饮水" and "忌辛辣" adds
   * the second alone. Tapping a template twice therefore changes nothing. The present lines are
   * tidied by `linesOf` on the way, which also makes the comparison ignore outer spaces.
   */
  override handleSelectChip({ info }: ChipTap<DoctorAdviseTemplate>): void {
    const lines = linesOf(this.inputValue);
    const added = linesOf(info.content ?? "").filter((line) => !lines.includes(line));
    this.setInputValue([...lines, ...added].join("\n"));
  }

  protected override answer(): unknown {
    return linesOf(this.inputValue);
  }

  override renderMedicalRecordContent(): ReactNode {
    // Leaves out the heading too while there is nothing to offer.
    if (this.templates.length === 0) return null;
    return (
      <>
        {this.renderMedicalRecordSubTitle("常用医嘱")}
        {this._createItem(
          this.templates.map((info) => ({ text: info.name ?? "", info })),
          "doctorAdvice",
        )}
      </>
    );
  }
}
