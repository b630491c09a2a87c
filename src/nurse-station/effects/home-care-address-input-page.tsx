/*
 * Lets the user edit one address in a multiline field and closes with the trimmed text as the
 * page's result. The typed text lives in a field of the instance, which the input fills on each
 * change and the confirm button reads.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";

interface AddressProps {
  content?: string | undefined;
}

/** Asks for the address where a patient is treated at home. */
export class HomeCareAddressInputPage extends BasePage<AddressProps> {
  /**
   * It is a plain field and not state because the input keeps its own text after `defaultValue`;
   * typing therefore needs no new render.
   */
  private address = this.props.content ?? "";

  override getAppBarTitle(): string {
    return "上门地址";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override renderContent(): ReactNode {
    return (
      <View style={KIVStyles.flex1}>
        <KivTextInput
          multiline
          autoFocus
          defaultValue={this.address}
          placeholder="请输入上门地址"
          maxLength={200}
          onChangeText={(text) => {
            this.address = text;
          }}
          style={{ ...KIVStyles.listHorizontalMargin, flex: 1, marginTop: Sizes.dp12 }}
        />
        {BottomSheetHelper.createBottomBar({
          hideWhenKeyboardShow: false,
          // A cleared input gives back an empty string, not undefined, so a caller can tell a
          // removed address from no answer.
          onClick: () => KIVNavigator.pop(this.address.trim()),
        })}
      </View>
    );
  }
}
