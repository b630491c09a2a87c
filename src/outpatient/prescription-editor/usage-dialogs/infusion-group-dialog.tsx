/*
 * Edits the usage that the medicines of one infusion group share: way of giving, frequency, days
 * and drip rate, each on a tab of the guided dialog. Choices are written into
 * infusionPrescriptionUsage at once, and the summary and the tabs are rebuilt from it. Finishing
 * pops that same object, so the caller's usage has changed even if the panel is closed in another
 * way.
 */
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { namedOption, otherOption, westernFrequencies } from "@/base-ui/widgets/medicine/usage-options";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { InfusionMedicine, WesternMedicine } from "@/data/medicine/usage-tables";
import { frequencyOf } from "@/outpatient/data/medicine/medicine-amount";
import {
  type InfusionPrescriptionUsage,
  PrescriptionFormItem,
} from "@/outpatient/data/prescription/prescription-forms";
import { TextStyles } from "@/theme/text-styles";
import { infusionUsageText } from "../../orders/line-texts";
import { givenBy } from "../bloc/usage-rules";
import { GuidedDialog, type Step, showGuidedDialog, UsageSummary } from "./guided-dialog";

export interface GroupDialogOptions {
  /** from 0 */
  groupIndex: number;
  /**
   * Gives only the names in the summary; the usage is not stored in these.
   */
  selectGoodsInfo: readonly GoodsInfo[];
  /** changed in place */
  infusionPrescriptionUsage: InfusionPrescriptionUsage;
}

/** What all medicines of an infusion have in common. */
export class MedicineInfusionPrescriptionGroupEditPage extends GuidedDialog<GroupDialogOptions> {
  static show(options: GroupDialogOptions): Promise<InfusionPrescriptionUsage | undefined> {
    return showGuidedDialog(<MedicineInfusionPrescriptionGroupEditPage {...options} />);
  }

  protected override get title(): string {
    // groupIndex 0 reads as 第1组.
    return `第${this.props.groupIndex + 1}组`;
  }

  protected override result(): InfusionPrescriptionUsage {
    return this.props.infusionPrescriptionUsage;
  }

  protected override renderSummary(): ReactNode {
    // The usage is copied onto a blank line because infusionUsageText is given a prescription
    // line; the shared usage itself stays as it is.
    const { selectGoodsInfo, infusionPrescriptionUsage: usage } = this.props;
    return (
      <>
        <KivText style={TextStyles.t14NT1} numberOfLines={2}>
          {selectGoodsInfo.map(({ displayName }) => displayName).join("，")}
        </KivText>
        <UsageSummary text={infusionUsageText(Object.assign(new PrescriptionFormItem(), usage))} />
      </>
    );
  }

  protected override steps(): Step[] {
    const { infusionPrescriptionUsage: usage } = this.props;
    // With ivgtt 40 and the unit "滴/分钟" the name is "40滴/分钟". The options and the chosen value are
    // both named by this function, so that they match; without a unit the name is the bare number.
    const rate = (ivgtt: number) => ({ ivgtt, name: `${ivgtt}${usage.ivgttUnit ?? ""}` });
    return [
      this.choiceStep("用法", {
        options: [...InfusionMedicine.usage, namedOption(otherOption)],
        columns: 4,
        value: usage.usage,
        onChoose: ({ name }) => this.change(usage, givenBy(name, usage)),
      }),
      this.choiceStep("频次", {
        options: westernFrequencies(),
        columns: 3,
        value: usage.freq && frequencyOf(usage.freq).name,
        // Stores only the code. The value above turns it back into a name through frequencyOf, and
        // an empty code leaves the step unfilled.
        onChoose: ({ en }) => this.change(usage, { freq: en }),
      }),
      this.countStep("天数", {
        value: usage.days,
        unit: "天",
        decimals: 0,
        // A cleared or zero number is stored as undefined.
        onChanged: (days) => this.change(usage, { days: days || undefined }),
      }),
      this.choiceStep("滴速", {
        options: WesternMedicine.ivgtt.map(rate),
        columns: 3,
        value: usage.ivgtt ? rate(usage.ivgtt).name : "",
        onChoose: ({ ivgtt }) => this.change(usage, { ivgtt }),
      }),
    ];
  }
}
