/*
 * Draws a page with one centred line of text on white. The caller may pass a title and a text;
 * without a title the app bar stays blank.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { KivText } from "../views/kiv-text";
import { BasePage } from "./base-page";

/** Shown where the client can't do something yet. */
export class MissingPage extends BasePage<{ title?: string; text?: string }> {
  override getAppBarTitle(): string {
    return this.props.title ?? "";
  }

  override getBackgroundColor(): string {
    return Colors.white;
  }

  /**
   * The built-in notice replaces only a missing text. An empty string counts as given and leaves
   * the page blank.
   */
  override renderContent(): ReactNode {
    return (
      <View style={{ flex: 1, justifyContent: "center", alignItems: "center", padding: Sizes.dp16 }}>
        <KivText style={TextStyles.t14NT3}>{this.props.text ?? "该功能尚未实现"}</KivText>
      </View>
    );
  }
}
