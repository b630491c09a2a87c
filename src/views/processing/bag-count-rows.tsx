import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import type { CustomInput } from "@/base-ui/text-input/custom-input";
import { PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import type { BagCounts } from "@/outpatient/data/medicine/decoction-bags";
import type { BagRule } from "./bag-rules";

interface BagCountRowsProps extends BagCounts {
  doseCount: number | undefined;
  /** calculates one number from the other */
  rule: BagRule;
  isTotalHidden?: boolean;
  onChange: (counts: BagCounts) => void;
}

/** Two inputs for the number of bags: for each dose and in total. */
export class BagCountRows extends BaseComponent<BagCountRowsProps> {
  /** The inputs that the user has already left. Others show no error while they are empty. */
  private readonly left = new Set<keyof BagCounts>();
  private readonly inputs: { [field in keyof BagCounts]?: CustomInput | null } = {};
  /**
   * the numbers while the user types; they are only used once the input is complete, because changing 20 to 14 passes
   * through 2 and nothing
   */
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
