/*
 * Draws one batch of a goods as a block of three lines: batch number, place and remaining stock,
 * then expiry date and cost, then supplier and locked stock. It is a plain function of its props;
 * whether the cost may be seen is decided by the caller.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { StatusTag } from "@/base-ui/views/status-mark";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsBatchInfo } from "@/data/goods/goods-batch-info";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface Props {
  batch: GoodsBatchInfo;
  /** where it is, if there are several places */
  place: string;
  /**
   * If false, the cost is left out entirely instead of being masked.
   */
  showsCost: boolean;
}

/** A batch with its expiry date, supplier and remaining stock. */
export function GoodsBatchDetailView({ batch, place, showsCost }: Props): ReactNode {
  const { batchNo, expiryDate, supplier, packageCostPrice: price, lockingPackageCount, lockingPieceCount } = batch;
  // One count above zero is enough, so 0 packages and 3 loose pieces still count as stock. Missing
  // counts are treated as zero.
  const hasStock = !!(batch.packageCount || batch.pieceCount);
  // An empty batch is never marked as expired, because there is nothing left to take off the
  // shelf.
  const isExpired = hasStock && TimeUtils.isExpired(expiryDate);
  // Absent facts end up as false, undefined or an empty string and are filtered out before
  // joining, so no stray comma remains. The price is compared with null, so a cost of 0 is still
  // shown.
  const facts = [
    expiryDate && `效期 ${TimeUtils.formatDate(expiryDate)}`,
    showsCost && price != null && `进价 ${KIVUtils.inventoryPriceWithRMB({ price })}/${batch.unitPreferPackage}`,
  ];
  // A used-up batch gets another text style, for its number and its stock alike.
  const mainStyle = hasStock ? TextStyles.t16NT1 : TextStyles.t16NT6;
  return (
    <View
      style={{
        ...KIVStyles.bottomLine,
        marginLeft: Sizes.listHorizontalMargin,
        paddingRight: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp10,
      }}
    >
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp6 }}>
        <KivText style={[mainStyle, { flexShrink: 1 }]} numberOfLines={1}>
          {batchNo ? `批号 ${batchNo}` : "无批号"}
        </KivText>
        {isExpired && <StatusTag text="已过期" color={Colors.R2} />}
        <KivText style={[TextStyles.t14NT3, { flex: 1 }]} numberOfLines={1}>
          {place}
        </KivText>
        <KivText style={mainStyle}>{batch.displayStockInfo("total")}</KivText>
      </View>
      <KivText style={TextStyles.t14NT3}>{facts.filter(Boolean).join("，")}</KivText>
      <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, gap: Sizes.dp12 }}>
        <KivText style={[TextStyles.t14NT3, { flexShrink: 1 }]} numberOfLines={1}>
          {supplier}
        </KivText>
        {!!(lockingPackageCount || lockingPieceCount) && (
          <KivText style={TextStyles.t14NT3}>锁定 {batch.displayLockTotalStock}</KivText>
        )}
      </View>
    </View>
  );
}
