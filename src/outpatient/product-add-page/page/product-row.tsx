import { memo, type ReactNode } from "react";
import { StatusTag } from "@/base-ui/views/status-mark";
import { StockNotEnoughTextView } from "@/base-ui/widgets/medicine/stock-not-enough-text-view";
import { ToothCross } from "@/base-ui/widgets/tooth/tooth-cross";
import type { StockInfo } from "@/data/goods/goods-stock";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { Colors } from "@/theme/colors";
import { AcuPoints, LineRow } from "../../invoice/page/prescription-lines";
import { amountOf, productNoteText } from "../../orders/line-texts";

interface Props {
  /** a new object for each drawing, so it can't be compared */
  line: PrescriptionFormItem;
  /** only given when there isn't enough in stock */
  shortage: StockInfo | undefined;
  isRepeated: boolean;
  isFirst: boolean;
  toothWidth: number;
  onClick: () => void;
}

/** Everything that the row shows of its product, for comparison. */
const textOf = ({ line, shortage, isRepeated, isFirst, toothWidth }: Props): string =>
  JSON.stringify([
    ...[amountOf(line), productNoteText(line), line.acupoints, line.toothNos],
    ...[shortage?.tips, isRepeated, isFirst, toothWidth],
  ]);

/** A product as two lines of text. Only changed rows are drawn again, which matters in a long list. */
export const ProductRow = memo(
  function ProductRow({ line, shortage, isRepeated, isFirst, toothWidth, onClick }: Props): ReactNode {
    return (
      <LineRow
        line={line}
        note={productNoteText(line)}
        amount={amountOf(line)}
        error={line.unitCount ? undefined : "数量未填"}
        marks={isRepeated && <StatusTag text="重复" color={Colors.Y2} />}
        end={shortage && <StockNotEnoughTextView goodsStock={shortage} />}
        isFirst={isFirst}
        onClick={onClick}
      >
        <AcuPoints line={line} />
        {line.toothNos?.length ? <ToothCross toothNos={line.toothNos} width={toothWidth} /> : null}
      </LineRow>
    );
  },
  (before, after) => textOf(before) === textOf(after),
);
