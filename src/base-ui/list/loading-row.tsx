/*
 * Draws one centred line of text, with a spinner before it on request. It keeps no state, so the
 * caller decides with each render what the row says and whether it spins.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivText } from "../views/kiv-text";
import { SizedBox } from "../views/layout";
import { LoadingView } from "../views/loading-view";

export interface LoadingWithTextViewProps {
  /**
   * Only an absent text falls back to the loading text; an empty string is passed on as it is.
   */
  text?: string | undefined;
  /**
   * Independent of `text`: when this is left out, the default loading text stands without a
   * spinner.
   */
  showLoading?: boolean | undefined;
  /** size of the spinner */
  size?: number | undefined;
  withAnimation?: boolean | undefined;
}

/** The row at the end of a list that says whether more rows are coming. */
export const LoadingWithTextView = ({
  text = "加载中...",
  showLoading = false,
  size = Sizes.dp14,
  withAnimation,
}: LoadingWithTextViewProps): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, justifyContent: "center", paddingVertical: Sizes.dp16 }}>
    {showLoading && <LoadingView size={size} color={Colors.T4} withAnimation={withAnimation} />}
    <SizedBox width={Sizes.dp4} />
    <KivText style={[TextStyles.t12NT4, { textAlign: "center", marginVertical: Sizes.dp1 }]}>{text}</KivText>
  </View>
);
