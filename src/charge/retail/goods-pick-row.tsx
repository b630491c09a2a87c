import { View } from "@host";
import { memo, type ReactNode } from "react";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { shortSpec } from "@/data/goods/goods-texts";
import config from "@/language/config";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeCheckMark } from "@/views/charge/charge-medicine-list-item";

interface Props {
  goods: GoodsInfo;
  /** Without it, the row has no mark, because a tap chooses the goods and closes the page. */
  isPicked?: boolean;
  /** the chosen amount, such as 2盒 */
  amount?: string | undefined;
  /** Whether the goods can't be chosen because it is out of stock. */
  isDisabled: boolean;
  /** Must be the same function for all rows, so that only changed ones are drawn again. */
  onClick: (goods: GoodsInfo) => void;
}

function factsOf(goods: GoodsInfo): string {
  const unit = goods.isChineseMedicine ? goods.pieceUnit : goods.unitPreferPackage;
  const price = goods.unitPriceWithUnit(unit);
  return [
    // a herb has the same name as its granules
    goods.isChineseMedicine ? goods.cMSpec : shortSpec(goods),
    price !== undefined && `${config.t("¥")}${KIVUtils.paddingMoney(price)}/${unit || "次"}`,
    goods.hasStock ? goods.displayStockInfo() : "无库存",
  ]
    .filter(Boolean)
    .join("，");
}

/** Goods that can be sold, with a mark if chosen. */
export const GoodsPickRow = memo(function GoodsPickRow(props: Props): ReactNode {
  const { goods, isPicked, amount, isDisabled, onClick } = props;
  return (
    <KivView
      airTestKey={goods.displayName}
      style={{
        ...KIVStyles.rowAlignCenter,
        ...KIVStyles.bottomLine,
        minHeight: Sizes.dp60,
        gap: Sizes.dp12,
        marginLeft: Sizes.dp12,
        paddingRight: Sizes.dp12,
        paddingVertical: Sizes.dp8,
      }}
      onClick={isDisabled ? undefined : () => onClick(goods)}
    >
      <View style={{ flex: 1 }}>
        <View style={{ flexDirection: "row", gap: Sizes.dp12 }}>
          <KivText
            style={[TextStyles.t16NT1.copyWith({ color: isDisabled ? Colors.T3 : Colors.T1 }), { flex: 1 }]}
            numberOfLines={2}
          >
            {goods.displayName}
          </KivText>
          {amount ? <KivText style={TextStyles.t16NT2}>{amount}</KivText> : null}
        </View>
        <KivText style={TextStyles.t14NT3} numberOfLines={2}>
          {factsOf(goods)}
        </KivText>
      </View>
      {isPicked !== undefined && !isDisabled && <ChargeCheckMark isChecked={isPicked} isLocked={false} />}
    </KivView>
  );
});
