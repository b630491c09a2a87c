import { BaseMedicalRecordPage } from "./base-medical-record-page";

export interface RecordTextProps {
  /** name of the field */
  title: string;
  text?: string | undefined;
}

/** For fields that are typed, without phrases to choose from. */
export class RecordTextInputPage extends BaseMedicalRecordPage<RecordTextProps> {
  override pageDisplayName = this.props.title;
  override inputValue = this.props.text ?? "";
  protected override readonly autoFocus = true;
}
