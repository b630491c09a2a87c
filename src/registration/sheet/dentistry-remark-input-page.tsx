/*
 * Provides the page on which a remark is typed or put together from ready-made phrases. The
 * phrases are requested after mounting and appear as chips once they arrive, while typing does not
 * wait for them. A tapped chip goes through `withPhrase`, whose result becomes the new input.
 */
import type { ReactNode } from "react";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { BaseMedicalRecordPage } from "@/outpatient/medical-record-page/base-medical-record-page";
import { DentistryAgent, type DentistryRemarkInfo } from "../data/dentistry-agent";
import { RegistrationType } from "../data/registration-codes";

interface RemarkProps {
  remark?: string | undefined;
  registrationType?: RegistrationType;
}

const separator = "，";
const maxLength = 50;

/** Adds a ready-made phrase to the remark, unless it is already there. */
export function withPhrase(remark: string, phrase: string): string {
  // compare whole phrases, which may contain commas
  const framed = (text: string) => separator + text + separator;
  // The remark "复查，洗牙" is framed as "，复查，洗牙，". It contains "，洗牙，", so that phrase is not added
  // again, but not "，洗，", so "洗" still counts as new.
  if (framed(remark).includes(framed(phrase))) return remark;
  // An empty remark is filtered out, so the text does not begin with a comma. Anything beyond 50
  // characters is cut from the end.
  return [remark, phrase].filter(Boolean).join(separator).slice(0, maxLength);
}

/** Asks for the remark on a registration or a therapy appointment. */
export class DentistryRemarkInputPage extends BaseMedicalRecordPage<RemarkProps> {
  static override topMaskHeight(): number {
    return pxToDp(160);
  }

  override pageDisplayName = "备注";
  override inputValue = this.props.remark ?? "";
  protected override readonly maxLength = maxLength;
  private _remarkList: DentistryRemarkInfo[] = [];

  override componentDidMount(): void {
    super.componentDidMount();
    // the phrases are optional
    this.queryRemarkTemplate()
      .catchIgnore()
      .toObservable()
      .subscribe((templates) => {
        // The list is a plain field and not React state, so the page has to be told to render
        // again.
        this._remarkList = templates ?? [];
        this.forceUpdate();
      })
      .addToDisposableBag(this);
  }

  protected queryRemarkTemplate(): Promise<DentistryRemarkInfo[]> {
    const { registrationType = RegistrationType.outpatientRegistration } = this.props;
    return DentistryAgent.queryDentistryRemarkTemplates(registrationType);
  }

  override handleSelectChip({ info }: ChipTap<string>): void {
    this.setInputValue(withPhrase(this.inputValue, info));
  }

  override renderMedicalRecordContent(): ReactNode {
    // A template without content adds nothing, because `flatMap` dissolves the empty array.
    const phrases = this._remarkList.flatMap(({ content }) => content ?? []);
    return phrases.length > 0 && this._createItem(phrases, "remark");
  }
}
