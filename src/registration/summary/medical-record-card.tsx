/*
 * Shows the parts of a medical history as rows that open an editing page when tapped. Each row has
 * its own handler, which passes a field and a page to modify; that writes the answer into the
 * record and then calls changed to redraw and tell the owner. The record is changed in place, so
 * the owner and the card share one object. Subclasses can build on changed, renderItem and
 * renderItems.
 */
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { StringUtils } from "@/base-ui/utils/string-utils";
import type { MedicalRecord } from "@/data/medical-record/medical-record";
import { MedicalRecordUtils } from "@/data/medical-record/medical-record-utils";
import { recordPages } from "@/outpatient/invoice/bloc/record-pages";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";

export interface MedicalRecordCardProps {
  medicalRecord: MedicalRecord;
  editable: boolean;
  /** called with the same record after a change */
  onChange: (medicalRecord: MedicalRecord) => void;
}

/**
 * The fields that modify may write; each holds text.
 */
type TextField = "chiefComplaint" | "presentHistory" | "pastHistory" | "physicalExamination" | "epidemiologicalHistory";

/** The medical history that the front desk asks for before the consultation. */
export class MedicalRecordCard<P extends MedicalRecordCardProps = MedicalRecordCardProps> extends BaseComponent<P> {
  /**
   * The only field stored untrimmed: its answer is kept just as the page gives it.
   */
  private readonly _modifyChiefComplaint = () =>
    this.modify("chiefComplaint", (text) => recordPages.generalChiefComplaint(text), false);
  private readonly _modifyPresentHistory = () =>
    this.modify("presentHistory", (text) => recordPages.text("现病史", text));
  private readonly _modifyPastHistory = () => this.modify("pastHistory", (text) => recordPages.pastHistory(text));
  private readonly _modifyPhysicalExamination = () =>
    this.modify("physicalExamination", (text) => recordPages.physicalExamination(text));
  /**
   * This page starts from the structured history, so the text that modify offers is not used.
   */
  private readonly _modifyEpidemiologicalHistory = () =>
    this.modify("epidemiologicalHistory", () =>
      recordPages.epidemiologicalHistory(this.props.medicalRecord.__EpidemiologicalHistoryObj),
    );

  /** Line breaks are stored as "<br/>". */
  private async modify(
    field: TextField,
    edit: (text: string) => Promise<string | undefined>,
    trims = true,
  ): Promise<void> {
    const { medicalRecord } = this.props;
    const text = await edit(StringUtils.readable(medicalRecord[field]));
    // Undefined means no answer, and the record stays untouched. An empty text is an answer and
    // clears the field.
    if (text === undefined) return;
    medicalRecord[field] = StringUtils.stringN2Br(trims ? text.trim() : text);
    this.changed();
  }

  /**
   * The record is still the same object after a change, so the card asks for its own redraw and
   * does not wait for new props.
   */
  protected changed(): void {
    this.requestRender();
    this.props.onChange(this.props.medicalRecord);
  }

  protected renderItem(title: string, text: string | undefined, edit: () => Promise<void>): ReactNode {
    const { editable } = this.props;
    // A part with nothing but spaces is hidden when it can only be read. When editable it stays,
    // as its row is the way to fill it in.
    if (!editable && !text?.trim()) return null;
    return (
      <MedicalRecordItem
        key={title}
        title={title}
        content={StringUtils.readable(text)}
        onClick={editable ? () => void edit() : undefined}
      />
    );
  }

  protected renderItems(): ReactNode[] {
    const { medicalRecord: record } = this.props;
    // This row shows a text made from the structured history, unlike the others, which show their
    // field.
    const epidemiological = MedicalRecordUtils.getEpidemiologicalHistoryStr(record.__EpidemiologicalHistoryObj);
    return [
      this.renderItem("主诉", record.chiefComplaint, this._modifyChiefComplaint),
      this.renderItem("现病史", record.presentHistory, this._modifyPresentHistory),
      this.renderItem("既往史", record.pastHistory, this._modifyPastHistory),
      this.renderItem("体格检查", record.physicalExamination, this._modifyPhysicalExamination),
      this.renderItem("流行病史", epidemiological, this._modifyEpidemiologicalHistory),
    ];
  }

  override render(): ReactNode {
    const items = this.renderItems().filter(Boolean);
    // Without any rows the result is false, which React draws as nothing, so no empty card with a
    // title appears.
    return items.length > 0 && <SheetCard title="预诊">{items}</SheetCard>;
  }
}
