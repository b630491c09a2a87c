/*
 * Draws one row of the stock list from a single goods record: name, maker, expiry and key figures
 * on the left, stock and price on the right. The small helpers turn optional fields into a style,
 * a joined string or nothing, and the row leaves out the parts for which it gets nothing. No data
 * is loaded or kept here; the caller passes in the tap handler and decides through `showsProfit`
 * whether the margin may appear.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsInventoryInfo } from "@/data/goods/goods-inventory-info";
import { kindText } from "@/data/goods/goods-texts";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** Disabled goods are grey, those that run out soon yellow. */
function stockStyle({ v2DisableStatus, turnoverDaysWarnFlag }: GoodsInventoryInfo) {
  // Checked first, so a goods that is disabled and also has the turnover warning is grey, not
  // yellow.
  if (v2DisableStatus) return TextStyles.t16NT6;
  return turnoverDaysWarnFlag ? TextStyles.t16NY2 : TextStyles.t16NT1;
}

function factsOf(goods: GoodsInventoryInfo, showsProfit: boolean): string {
  const { turnoverDays, profitRat } = goods;
  // Compares with null because 0 is a real value: 0 days still gives "周转 0天". With 30 days, a
  // profit of 12 and `showsProfit` true the result is "周转 30天，毛利 12%". An empty result makes the
  // row drop the text.
  return [turnoverDays != null && `周转 ${turnoverDays}天`, showsProfit && profitRat != null && `毛利 ${profitRat}%`]
    .filter(Boolean)
    .join("，");
}

function renderExpiry({ minExpiryDate }: GoodsInventoryInfo): ReactNode {
  if (!minExpiryDate) return null;
  const isExpired = TimeUtils.isExpired(minExpiryDate);
  return (
    <KivText style={isExpired ? TextStyles.t12NR2 : TextStyles.t12NT3}>
      效期 {TimeUtils.formatDate(minExpiryDate)}
      {isExpired && " 已过期"}
    </KivText>
  );
}

interface Props {
  goodsInfo: GoodsInventoryInfo;
  showsProfit: boolean;
  onClick: () => void;
}

/** A goods, how much of it there is, and what it sells for. */
export function InventoryMedicineItemView({ goodsInfo, showsProfit, onClick }: Props): ReactNode {
  // An empty kind or manufacturer is filtered out, so no stray comma appears, and with neither the
  // whole line is left out.
  const maker = [kindText(goodsInfo), goodsInfo.manufacturer].filter(Boolean).join("，");
  const facts = factsOf(goodsInfo, showsProfit);
  const isDisabled = !!goodsInfo.v2DisableStatus;
  return (
    <KivView
      onClick={onClick}
      style={{
        ...KIVStyles.bottomLine,
        flexDirection: "row",
        gap: Sizes.dp12,
        marginLeft: Sizes.listHorizontalMargin,
        paddingRight: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp10,
      }}
    >
      <View style={{ flex: 1 }}>
        <KivText style={isDisabled ? TextStyles.t16NT6 : TextStyles.t16NT1} numberOfLines={2}>
          {goodsInfo.displayName}
          {isDisabled && "（已停用）"}
        </KivText>
        {!!maker && (
          <KivText style={TextStyles.t14NT3} numberOfLines={1}>
            {maker}
          </KivText>
        )}
        <View style={{ ...KIVStyles.rowAlignCenter, flexWrap: "wrap", columnGap: Sizes.dp8 }}>
          {renderExpiry(goodsInfo)}
          {!!facts && <KivText style={TextStyles.t12NT3}>{facts}</KivText>}
        </View>
      </View>
      <View style={{ alignItems: "flex-end" }}>
        <KivText style={stockStyle(goodsInfo)}>{goodsInfo.displayStockInfo(true) || "无库存"}</KivText>
        <KivText style={TextStyles.t14NT3}>{goodsInfo.priceSpec}</KivText>
      </View>
    </KivView>
  );
}
