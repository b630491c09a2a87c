import type { Style } from "@host";
import type { ReactNode } from "react";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";

/** What a search finds besides goods: a point to needle. */
export interface AcuPointEntry {
  name?: string | undefined;
}

interface GoodsRowProps {
  goods: GoodsInfo;
  onClick?: (() => void) | undefined;
}

const row = (height: number): Style => ({
  ...KIVStyles.centerChild,
  ...KIVStyles.bottomLine,
  height,
  paddingHorizontal: Sizes.listHorizontalMargin,
});

export const MedicineRow = ({ goods, onClick }: GoodsRowProps): ReactNode => (
  <KivView style={row(Sizes.dp60)} onClick={onClick}>
    <KivText style={TextStyles.t16NT1} numberOfLines={1}>
      {goods.displayName}
    </KivText>
    <KivText style={[TextStyles.t14NT3, { marginTop: Sizes.dp2 }]} numberOfLines={1}>
      {[goods.packageSpec, goods.displayStockInfo()].filter(Boolean).join("，")}
    </KivText>
  </KivView>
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
