/*
 * Draws three setting rows of a herbal prescription: the number of doses, which is typed in place,
 * then the usage and the remark, which only report through `onClick` which tab is to open. The
 * prescription is not copied here: its values come in as props, and a new count goes out through
 * `onDoseCountChanged`. The one state of its own is the warning from `smallestOrderText`, which
 * `render` brings up to date before it draws the rows.
 */
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { ListSettingItem, type ListSettingItemProps, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import type { PrescriptionChineseForm } from "@/outpatient/data/prescription/prescription-forms";
import { type HerbalOrder, smallestOrderText } from "../../air-pharmacy/smallest-order";
import { doseCountFormat, MedicineChinesePanelType } from "./herbal-usage";

/**
 * Extends the order itself, so that `this.props` can be handed to `smallestOrderText` as it is.
 */
interface Props extends HerbalOrder {
  usageInfo: Pick<
    PrescriptionChineseForm,
    "usage" | "dailyDosage" | "freq" | "usageLevel" | "usageDays" | "requirement"
  >;
  onDoseCountChanged: (doseCount: number | undefined) => void;
  /** Opens the usage at one of the tabs of `MedicineChinesePrescriptionEditPage`. */
  onClick: (tab: MedicineChinesePanelType) => void;
  /** after the usage */
  endIcon?: ListSettingItemProps["endIcon"];
  style?: ListSettingItemProps["style"];
}

/** How many doses are prepared, and how they are taken. */
export class OutpatientChinesePrescriptionUsageView extends BaseComponent<Props> {
  private warning: string | undefined;

  /** Only warns after the typing has ended. */
  private _validateUsageDoseCount(): void {
    // While an input has the focus, the last warning stays as it was, so it neither appears nor
    // vanishes between two digits.
    if (!focusedInput.current) this.warning = smallestOrderText(this.props);
  }

  /**
   * The end of typing need not change a prop, so it asks for a render itself. Without that, the
   * warning would wait until something else causes one.
   */
  private readonly endEditing = (): void => this.requestRender();

  override render(): ReactNode {
    this._validateUsageDoseCount();
    const { usageInfo, doseCount, onDoseCountChanged, onClick, endIcon, style } = this.props;
    const { usage, dailyDosage, freq, usageLevel, usageDays, requirement } = usageInfo;
    const row = {
      style,
      itemStyle: ListSettingItemStyle.expandIcon,
      contentTextStyle: { wordBreak: "keep-all" } as const,
    };
    return (
      <>
        <ListSettingNumberItem
          title="剂数"
          value={doseCount}
          unit="剂"
          style={style}
          formatter={doseCountFormat}
          warning={this.warning}
          onChanged={onDoseCountChanged}
          onEndEditing={this.endEditing}
        />
        <ListSettingItem
          {...row}
          title="用法"
          content={joinTexts([usage, dailyDosage, freq, usageLevel, usageDays])}
          contentHint="请选择"
          endIcon={endIcon}
          onClick={() => onClick(MedicineChinesePanelType.USAGE)}
        />
        <ListSettingItem
          {...row}
          title="嘱托"
          content={requirement}
          contentHint="点击编辑"
          onClick={() => onClick(MedicineChinesePanelType.REMARK)}
        />
      </>
    );
  }
}
