import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { bagsPerDose, totalBags } from "@/charge/data/process-rules";
import type { BagCounts } from "@/outpatient/data/medicine/decoction-bags";

interface BagCountRowsProps extends BagCounts {
  doseCount: number | undefined;
  onChange: (counts: BagCounts) => void;
}

/** Into how many bags herbs are filled, for a dose and in all. Each number follows from the other. */
export class BagCountRows extends BaseComponent<BagCountRowsProps> {
  /** Nobody is told of an empty field before he has left it. */
  private readonly left = new Set<keyof BagCounts>();

  private readonly changePerDose = (processBagUnitCount: number | undefined): void => {
    const { doseCount, totalProcessCount, onChange } = this.props;
    const total = processBagUnitCount && doseCount ? totalBags(processBagUnitCount, doseCount) : totalProcessCount;
    onChange({ processBagUnitCount, totalProcessCount: total });
  };

  private readonly changeTotal = (totalProcessCount: number | undefined): void => {
    const { doseCount, processBagUnitCount, onChange } = this.props;
    const perDose = totalProcessCount && doseCount ? bagsPerDose(totalProcessCount, doseCount) : processBagUnitCount;
    onChange({ processBagUnitCount: perDose, totalProcessCount });
  };

  private renderRow(title: string, field: keyof BagCounts, decimals: number, onChanged: (count?: number) => void) {
    const count = this.props[field];
    return (
      <ListSettingNumberItem
        title={title}
        bottomLine
        value={count}
        unit="袋"
        formatter={PrecisionLimitFormatter(decimals)}
        error={!count && this.left.has(field) ? "不能为空" : undefined}
        onChanged={onChanged}
        onEndEditing={() => {
          this.left.add(field);
          this.requestRender();
        }}
      />
    );
  }

  override render(): ReactNode {
    return (
      <>
        {this.renderRow("每剂袋数", "processBagUnitCount", 1, this.changePerDose)}
        {this.renderRow("总袋数", "totalProcessCount", 0, this.changeTotal)}
      </>
    );
  }
}
