/*
 * Draws one line below the products: on the left a notice if the price could not be updated, on
 * the right the number of products with their total. All values come from the given state, and the
 * bloc is only used to ask for the batch information on a tap.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ProductAddPageBloc, State } from "../bloc/product-add-page-bloc";
import { isCarriedOut } from "../bloc/product-usage";

/** How many products there are, and what they cost. A tap shows the batches from which materials and goods come. */
export function ProductSummary({ bloc, state }: { bloc: ProductAddPageBloc; state: State }): ReactNode {
  const { productCount, totalPrice, showTotalPrice, calculateFailed, products } = state;
  // One product that isn't carried out is enough to offer the batches. `every` is true for an
  // empty list, so without products there is neither an arrow nor a tap.
  const hasBatches = !products.every(isCarriedOut);
  // When the total may not be shown, only the count remains, such as “共3种”.
  const price = showTotalPrice ? `，${KIVUtils.formatAmount(totalPrice)}` : "";
  return (
    <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp12, paddingHorizontal: Sizes.dp20 }}>
      <KivText style={[TextStyles.t14NY1, { flex: 1 }]} numberOfLines={1}>
        {calculateFailed === undefined ? "" : `价格未更新：${errorSummary(calculateFailed)}`}
      </KivText>
      <KivView
        style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, gap: Sizes.dp4 }}
        onClick={hasBatches ? () => bloc.requestCheckGoodsBatchInfo() : undefined}
      >
        <KivText style={TextStyles.t14NT2}>{`共${productCount}种${price}`}</KivText>
        {hasBatches && <IconFontView name="Arrow_Right" size={Sizes.dp14} color={Colors.P1} />}
      </KivView>
    </View>
  );
}
