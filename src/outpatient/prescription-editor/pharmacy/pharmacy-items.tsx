/*
 * Draws the rows of a list in which a pharmacy is chosen. Both exported rows put their content
 * into the same Row, which adds the tint, the mark and the tap. They hold no state: a tap only
 * calls onClick, and the mark moves when the caller renders again with another selected value. An
 * outside offer can also carry a button that opens the pharmacy's introduction as a page of its
 * own.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivChoose } from "@/base-ui/settings/radio-box";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import type { AirPharmacyVendor } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { PharmacyType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { AirPharmacyIntroductionDiagram } from "./air-pharmacy-introduction-diagram";

interface RowProps {
  /**
   * Both tints the row and sets its mark.
   */
  selected: boolean;
  onClick: () => void;
  children: ReactNode;
}

/**
 * The mark comes after the children, so these need a part with flex 1 to push it to the far end,
 * as both callers have.
 */
const Row = ({ selected, onClick, children }: RowProps): ReactNode => (
  <KivView
    style={{
      ...KIVStyles.rowAlignCenter,
      ...KIVStyles.bottomLine,
      gap: Sizes.dp12,
      minHeight: Sizes.listItemHeight,
      paddingHorizontal: Sizes.listHorizontalMargin,
      paddingVertical: Sizes.dp12,
      backgroundColor: selected ? Colors.mainColor_08 : Colors.white,
    }}
    onClick={onClick}
  >
    {children}
    <KivChoose selected={selected} size={Sizes.dp20} />
  </KivView>
);

export interface PharmacyItemProps {
  pharmacyInfo: AirPharmacyVendor;
  selected: boolean;
  /** whether the employee may see prices */
  showTotalPrice: boolean;
  /** names of the herbs that it doesn't have */
  missing: readonly string[];
  onClick: () => void;
}

/** The offer of a pharmacy outside the clinic. */
export const PharmacyItem = (props: PharmacyItemProps): ReactNode => {
  // A virtual pharmacy shows the range of goods it supplies. Any other shows its introduction and,
  // if allowed, its price. Tags and missing herbs appear for both.
  const { pharmacyInfo, selected, showTotalPrice, missing, onClick } = props;
  // The defaults let an incomplete offer be drawn. The price has none, so that an unknown one is
  // left out while a price of 0 is still shown. Tags serve as keys, so they have to differ within
  // an offer.
  const { vendorName = "", tags = [], restrictGoodsTypes = [], totalPrice, pharmacyType } = pharmacyInfo;
  const isVirtual = pharmacyType === PharmacyType.virtual;
  return (
    <Row selected={selected} onClick={onClick}>
      <View style={{ flex: 1, gap: Sizes.dp4 }}>
        <View style={KIVStyles.rowAlignCenter}>
          <KivText style={[TextStyles.t16NT1, { flexShrink: 1 }]}>{vendorName}</KivText>
          {!isVirtual && <IntroductionButton {...pharmacyInfo} />}
        </View>
        {tags.length > 0 && (
          <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp4 }}>
            {tags.map((tag) => (
              <StatusTag key={tag} text={tag} color={Colors.mainColor} />
            ))}
          </View>
        )}
        {isVirtual && (
          <KivText
            style={TextStyles.t14NT2}
            numberOfLines={1}
          >{`药品供应范围：${restrictGoodsTypes.join("、")}`}</KivText>
        )}
        {!isVirtual && showTotalPrice && totalPrice !== undefined && (
          <KivText style={TextStyles.t14NT2}>{KIVUtils.formatAmount(totalPrice)}</KivText>
        )}
        {missing.length > 0 && (
          <KivText style={TextStyles.t14NT2.copyWith({ color: Colors.Y2 })}>{`缺${missing.join("、")}`}</KivText>
        )}
      </View>
    </Row>
  );
};

/**
 * Takes the whole vendor, which the caller spreads into props. Its touch area is wider than its
 * place in the row: the icon of 20 has a padding of 12 on each side, which makes 44, and the
 * negative margin gives 8 back on each side, so it takes up 28.
 */
const IntroductionButton = ({ vendorName = "", customDescImg }: AirPharmacyVendor): ReactNode => {
  const url = customDescImg?.appCustomDescImg;
  // Without a picture there is nothing to open, and the name stands alone.
  if (!url) return null;
  // Only the element is made here; the page opens with the tap.
  const introduction = <AirPharmacyIntroductionDiagram url={url} supplierName={vendorName} />;
  return (
    <KivView
      airTestKey={`${vendorName}介绍`}
      style={{ padding: Sizes.dp12, margin: -Sizes.dp8 }}
      onClick={() => void KIVNavigator.navigateToPage(introduction)}
    >
      <IconFontView name="info" size={Sizes.dp20} color={Colors.mainColor} />
    </KivView>
  );
};

/**
 * Such a pharmacy is drawn by its name alone, on one line, with no price or missing herbs.
 */
interface MultiplePharmacyItemProps {
  pharmacyInfo: PharmacyListItem;
  selected: boolean;
  onClick: () => void;
}

/** One of the clinic's own pharmacies, or a partner's. */
export const MultiplePharmacyItem = ({ pharmacyInfo, selected, onClick }: MultiplePharmacyItemProps): ReactNode => (
  <Row selected={selected} onClick={onClick}>
    <KivText style={[TextStyles.t16NT1, { flex: 1 }]} numberOfLines={1}>
      {pharmacyInfo.name}
    </KivText>
  </Row>
);
