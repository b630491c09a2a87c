/*
 * Explains a shortage by listing the batches of the medicine concerned in a confirm dialog. The
 * dialog first narrows a line down to the part that is short, then batchesOf turns that part's raw
 * batches into display texts, and Batches draws them. Nothing is changed here; the list describes
 * the item as it was when the dialog was opened.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { KivText } from "@/base-ui/views/kiv-text";
import { NumberUtils } from "@/common-base-module/number-utils";
import { TimeUtils } from "@/common-base-module/time-utils";
import { stockText } from "@/data/goods/goods-stock";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { DispensingFormItem } from "../../data/dispensing-form-item";
import { partsOf } from "../bloc/dispensing-choice";

/**
 * One batch, ready for display. Unknown or zero values become empty strings, so the view can leave
 * them out without further checks.
 */
export interface PharmacyBatchList {
  /**
   * Also the key of the batch's row, so it has to differ between the batches of one list.
   */
  batchId: string;
  batchNo: string;
  /** yyyy-MM-dd */
  expirationDate: string;
  /** how much is left of the batch */
  surplusStock: string;
  /** how much would be taken from it */
  dispensingStock: string;
  /** Whether it has expired. */
  highlight: boolean;
}

export function batchesOf({
  productInfo,
  dispensingFormItemBatches = [],
  unit = "",
}: DispensingFormItem): PharmacyBatchList[] {
  // The remaining stock can't be put into words without the product, so the result is empty and
  // the dialog reads 没有库存.
  if (!productInfo) return [];
  return dispensingFormItemBatches.map(({ batchId = "", batchNo = "", unitCount = 0, batchInfo = {} }) => {
    const { expiryDate, packageCount, pieceCount } = batchInfo as Record<string, any>;
    // Without a usable date the text stays empty and the batch doesn't count as expired. The
    // comparison below is with the current moment, not with the start of today.
    const date = TimeUtils.formatTimeForDateParse(expiryDate);
    // The two quantities have different sources: the rest comes from the batch's package and piece
    // counts, and the amount to dispense from unitCount with the line's unit. With a unitCount of
    // 3 and the unit 盒 it is 3盒; with 0 it is empty.
    return {
      batchId,
      batchNo,
      expirationDate: date?.format("yyyy-MM-dd") ?? "",
      surplusStock: stockText(productInfo, { packageCount, pieceCount }),
      dispensingStock: unitCount ? NumberUtils.formatMaxFixed(unitCount) + unit : "",
      highlight: !!date && date <= new Date(),
    };
  });
}

/** Shows the batches of a line of which there isn't enough in stock. */
export class PharmacyInsufficientBatchInventoryDialog {
  static show(item: DispensingFormItem): Promise<unknown> {
    // For a package this picks the first part without enough stock, and title and batches are
    // those of that part. If A is sufficient but B and C are not, B is shown. The line itself is
    // used if no part is short.
    const short = partsOf(item).find(({ stockInfo }) => !stockInfo.stockEnough) ?? item;
    return showConfirmDialog(`${short.displayName}库存不足`, <Batches batches={batchesOf(short)} />, "知道了");
  }
}

const Batches = ({ batches }: { batches: readonly PharmacyBatchList[] }): ReactNode =>
  batches.length === 0 ? (
    <KivText style={[TextStyles.t16NT2, { textAlign: "center" }]}>没有库存</KivText>
  ) : (
    batches.map(({ batchId, batchNo, expirationDate, surplusStock, dispensingStock, highlight }, index) => (
      <View key={batchId} style={{ ...(index > 0 && KIVStyles.topLine), paddingVertical: Sizes.dp8 }}>
        <View style={{ flexDirection: "row", justifyContent: "space-between", gap: Sizes.dp8 }}>
          <KivText style={TextStyles.t16NT1}>{`批号${batchNo}`}</KivText>
          <KivText style={TextStyles.t16NT1}>{`剩余${surplusStock}`}</KivText>
        </View>
        <KivText style={highlight ? TextStyles.t14NR2 : TextStyles.t14NT3}>
          {joinTexts([
            expirationDate && `有效期至${expirationDate}`,
            highlight && "已过期",
            dispensingStock && `待发${dispensingStock}`,
          ])}
        </KivText>
      </View>
    ))
  );
