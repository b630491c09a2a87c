import { type Style, View } from "@host";
import type { ReactNode } from "react";
import type { GoodsInfo } from "@/data/goods/goods-info";
import config from "@/language/config";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KIVUtils } from "../../utils/kiv-utils";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";

/** What a search finds besides goods: a point to needle. */
export interface AcuPointEntry {
  name?: string | undefined;
}

interface GoodsRowProps {
  goods: GoodsInfo;
  /** for those who may see prices */
  showPrice?: boolean | undefined;
  onClick?: (() => void) | undefined;
}

const row = (height: number): Style => ({
  ...KIVStyles.centerChild,
  ...KIVStyles.bottomLine,
  height,
  paddingHorizontal: Sizes.listHorizontalMargin,
});

/** 0.25g*24粒/盒，38盒，¥18.60/盒 */
function factsOf(goods: GoodsInfo, showPrice: boolean | undefined): string {
  const { isChineseMedicine, pieceUnit, unitPreferPackage } = goods;
  const unit = isChineseMedicine ? pieceUnit : unitPreferPackage;
  const price = showPrice ? goods.unitPriceWithUnit(unit) : undefined;
  return [
    // a herb's package is its unit, which the stock names already
    isChineseMedicine ? goods.extendSpec : goods.packageSpec,
    goods.displayStockInfo(),
    price !== undefined && `${config.t("¥")}${KIVUtils.paddingMoney(price)}/${unit}`,
  ]
    .filter(Boolean)
    .join("，");
}

export const MedicineRow = ({ goods, showPrice, onClick }: GoodsRowProps): ReactNode => (
  <KivView style={row(Sizes.dp60)} onClick={onClick}>
    <KivText style={TextStyles.t16NT1} numberOfLines={1}>
      {goods.displayName}
    </KivText>
    <KivText style={[TextStyles.t14NT3, { marginTop: Sizes.dp2 }]} numberOfLines={1}>
      {factsOf(goods, showPrice)}
    </KivText>
  </KivView>
);

export const NotInStockHeader = (): ReactNode => (
  <View style={{ ...KIVStyles.centerChild, height: Sizes.dp28, backgroundColor: Colors.window_bg }}>
    <KivText style={TextStyles.t12NT3}>以下项目不在库存中</KivText>
  </View>
);

export const MedicineNotStockRow = ({ goods, onClick }: GoodsRowProps): ReactNode => (
  <KivView style={row(Sizes.dp60)} onClick={onClick}>
    <KivText style={TextStyles.t16NT2} numberOfLines={1}>
      {goods.displayName}
    </KivText>
    <KivText style={[TextStyles.t12NT3, { marginTop: Sizes.dp4 }]}>无库存</KivText>
  </KivView>
);

export const AcuPointRow = ({
  point,
  onClick,
}: {
  point: AcuPointEntry;
  onClick?: (() => void) | undefined;
}): ReactNode => (
  <KivView style={row(Sizes.dp40)} onClick={onClick}>
    <KivText style={TextStyles.t16MT1} numberOfLines={1}>
      {point.name}
    </KivText>
  </KivView>
);

/** Either of the two, in a list that doesn't sort by stock. */
export function FoundGoodsRow({
  canCheckWithoutStock,
  ...row
}: GoodsRowProps & { canCheckWithoutStock?: boolean | undefined }): ReactNode {
  if (row.goods.inStock) return <MedicineRow {...row} />;
  return <MedicineNotStockRow goods={row.goods} onClick={canCheckWithoutStock ? row.onClick : undefined} />;
}
