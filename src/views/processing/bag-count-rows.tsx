import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import type { CustomInput } from "@/base-ui/text-input/custom-input";
import { PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import type { BagCounts } from "@/outpatient/data/medicine/decoction-bags";
import type { BagRule } from "./bag-rules";

interface BagCountRowsProps extends BagCounts {
  doseCount: number | undefined;
  /** what follows from a number that was typed */
  rule: BagRule;
  isTotalHidden?: boolean;
  onChange: (counts: BagCounts) => void;
}

/** Into how many bags herbs are filled, for a dose and in all. */
export class BagCountRows extends BaseComponent<BagCountRowsProps> {
  /** Nobody is told of an empty field before he has left it. */
  private readonly left = new Set<keyof BagCounts>();
  private readonly inputs: { [field in keyof BagCounts]?: CustomInput | null } = {};
  /** what is being typed: on the way from 20 bags to 14 there are 2, and none */
  private typed: BagCounts = {};

  private readonly endEditing = (field: keyof BagCounts): void => {
    const { doseCount = 0, rule, onChange, processBagUnitCount, totalProcessCount } = this.props;
    const present = { processBagUnitCount, totalProcessCount };
    this.left.add(field);
    if (field in this.typed && this.typed[field] !== present[field]) {
      this.left.add("totalProcessCount");
      const counts = { ...present, ...rule(this.typed, present, doseCount) };
      onChange(counts);
      this.inputs[field]?._textInput?.setValue(String(counts[field] ?? ""));
    }
    this.typed = {};
    this.requestRender();
  };

  private renderRow(title: string, field: keyof BagCounts, decimals: number): ReactNode {
    const count = this.props[field];
    return (
      <ListSettingNumberItem
        title={title}
        bottomLine
        value={count}
        unit="袋"
        formatter={PrecisionLimitFormatter(decimals)}
        error={!count && this.left.has(field) ? "不能为空" : undefined}
        inputRef={(input) => {
          this.inputs[field] = input;
        }}
        onChanged={(value) => {
          this.typed = { [field]: value };
        }}
        onEndEditing={() => this.endEditing(field)}
      />
    );
  }

  override render(): ReactNode {
    return (
      <>
        {this.renderRow("每剂袋数", "processBagUnitCount", 1)}
        {!this.props.isTotalHidden && this.renderRow("总袋数", "totalProcessCount", 0)}
      </>
    );
  }
}
