import { type Style, View } from "@host";
import type { ReactNode } from "react";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { shortSpec } from "@/data/goods/goods-texts";
import config from "@/language/config";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KIVUtils } from "../../utils/kiv-utils";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";

/** An acupuncture point, which a search can find besides goods. */
export interface AcuPointEntry {
  name?: string | undefined;
}

interface GoodsRowProps {
  goods: GoodsInfo;
  /** set for employees who may see prices */
  showPrice?: boolean | undefined;
  onClick?: (() => void) | undefined;
}

const row = (height: number): Style => ({
  ...KIVStyles.bottomLine,
  justifyContent: "center",
  height,
  paddingHorizontal: Sizes.listHorizontalMargin,
});

/**
 * The stock, "35盒", and for those who may see it the price, "¥18.60/盒". They have a column of their own, so that rows
 * can be compared.
 */
function offerOf(goods: GoodsInfo, showPrice: boolean | undefined): [stock: string, price: string] {
  const { isChineseMedicine, pieceUnit, unitPreferPackage } = goods;
  const unit = isChineseMedicine ? pieceUnit : unitPreferPackage;
  const price = showPrice ? goods.unitPriceWithUnit(unit) : undefined;
  return [
    goods.displayStockInfo(),
    price === undefined ? "" : `${config.t("¥")}${KIVUtils.paddingMoney(price)}/${unit}`,
  ];
}

export function MedicineRow({ goods, showPrice, onClick }: GoodsRowProps): ReactNode {
  const [stock, price] = offerOf(goods, showPrice);
  // for a herb the package would only repeat the unit of the stock
  const spec = goods.isChineseMedicine ? goods.extendSpec : shortSpec(goods);
  const line = (left: ReactNode, right: string) => (
    <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12 }}>
      {left}
      <KivText style={TextStyles.t14NT2}>{right}</KivText>
    </View>
  );
  return (
    <KivView style={{ ...row(Sizes.dp60), gap: Sizes.dp2 }} onClick={onClick}>
      {line(
        <KivText style={[TextStyles.t16NT1, { flex: 1 }]} numberOfLines={1}>
          {goods.displayName}
        </KivText>,
        price || stock,
      )}
      {line(
        <KivText style={[TextStyles.t14NT3, { flex: 1 }]} numberOfLines={1}>
          {spec}
        </KivText>,
        price && stock,
      )}
    </KivView>
  );
}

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

/** A row for goods in stock or out of stock, for lists that don't separate the two. */
export function FoundGoodsRow({
  canCheckWithoutStock,
  ...row
}: GoodsRowProps & { canCheckWithoutStock?: boolean | undefined }): ReactNode {
  if (row.goods.inStock) return <MedicineRow {...row} />;
  return <MedicineNotStockRow goods={row.goods} onClick={canCheckWithoutStock ? row.onClick : undefined} />;
}
