/*
 * Draws a fixed page with a blank app bar title and one centred line on white. It checks no
 * permission itself: whoever opens it must already have decided that the feature is barred.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { TextStyles } from "@/theme/text-styles";
import { KivText } from "../views/kiv-text";
import { BasePage } from "./base-page";

/** Shown instead of a feature that the employee isn't allowed to use. */
export class UnPermissionPage extends BasePage {
  override getAppBarTitle(): string {
    return "";
  }

  override renderContent(): ReactNode {
    return (
      <View style={{ flex: 1, justifyContent: "center", alignItems: "center", backgroundColor: Colors.white }}>
        <KivText style={TextStyles.t14NT3}>暂无该功能权限</KivText>
      </View>
    );
  }
}
