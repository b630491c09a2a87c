/*
 * Fills in the parts that BasePage asks its subclasses for: the title, the colour of the safe area
 * at the bottom, and the body. The body turns payChannelPoints into a scrolling list of white
 * cards and ends with a line that sends the reader to their service adviser. The page keeps no
 * state and makes no requests of its own, so a change to its points belongs in that data module.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BasePage } from "@/base-ui/pages/base-page";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { payChannelPoints } from "../data/payment/pay-channel-points";

/** Introduces the service's payment channel to a clinic that hasn't opened it. */
export class KivPayIntegrationModeNotOpen extends BasePage {
  override getAppBarTitle(): string {
    return "一体化收款";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  override renderContent(): ReactNode {
    // The icon's name is also the React key, so no two points may share an icon. The icon has a
    // fixed width and the text column takes the rest.
    return (
      <KivScrollView style={{ flex: 1 }} contentContainerStyle={{ gap: Sizes.dp8, padding: Sizes.dp8 }}>
        {payChannelPoints.map(({ iconName, title, description }) => (
          <View
            key={iconName}
            style={{
              flexDirection: "row",
              alignItems: "center",
              gap: Sizes.dp16,
              padding: Sizes.dp16,
              borderRadius: Sizes.dp6,
              backgroundColor: Colors.white,
            }}
          >
            <AssetImageView name={iconName} ignoreTheme={false} style={{ width: Sizes.dp48, height: Sizes.dp48 }} />
            <View style={{ flex: 1, gap: Sizes.dp4 }}>
              <KivText style={TextStyles.t16MT1}>{title}</KivText>
              <KivText style={TextStyles.t14NT2}>{description}</KivText>
            </View>
          </View>
        ))}
        <KivText style={[TextStyles.t14NT3, { padding: Sizes.dp12, textAlign: "center" }]}>
          开通请联系您的服务顾问
        </KivText>
      </KivScrollView>
    );
  }
}
