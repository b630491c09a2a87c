import { View } from "@host";
import type { ReactElement } from "react";
import { DialogBuilder, type DialogShowOptions } from "@/base-ui/dialog/dialog-builder";
import type { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import type { ColorName } from "@/theme/palette";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** drawn with the icon font, because pictures couldn't be loaded without a connection */
const logos = {
  image_dlg_success: ["toast_success", "G2"],
  image_dlg_fail: ["toast_warning", "R2"],
} satisfies Partial<Record<PictureName, [IconName, ColorName]>>;

/** A dialog with a large symbol for success or failure. */
export class StateLogoDialogBuilder extends DialogBuilder {
  logo: keyof typeof logos = "image_dlg_success";
  override contentPadding = Sizes.paddingLTRB(Sizes.dp24, Sizes.dp24, Sizes.dp24, Sizes.dp24);
  override negativeTextStyle = TextStyles.t16NT2;

  override buildBox(options?: DialogShowOptions): ReactElement {
    const { logo, title, content } = this;
    const [icon, color] = logos[logo];
    const body = (
      <View style={{ alignItems: "center", gap: Sizes.dp8 }}>
        <IconFontView name={icon} size={Sizes.dp42} color={Colors[color]} />
        <KivText style={[TextStyles.t18MT1, { textAlign: "center" }]}>{title}</KivText>
        {!!content && <KivText style={[TextStyles.t16NT2, { textAlign: "center" }]}>{content}</KivText>}
      </View>
    );
    return Object.assign(new DialogBuilder(), this, { title: "", content: body }).buildBox(options);
  }
}

interface StateLogoDialogOptions {
  logo: keyof typeof logos;
  title: string;
  content?: string;
  positive?: string;
}

/** Tells the result of something. Resolves when the dialog is closed in any way. */
export async function showStateLogoConfirmDialog({
  positive = "确认",
  ...options
}: StateLogoDialogOptions): Promise<void> {
  await Object.assign(new StateLogoDialogBuilder(), { positive, ...options }).show();
}

/** Tells the result and asks what to do. Only `DialogIndex.positive` means yes. */
export function showStateLogoQueryDialog({
  positive = "确认",
  negative = "取消",
  ...options
}: StateLogoDialogOptions & { negative?: string }): Promise<DialogIndex | undefined> {
  return Object.assign(new StateLogoDialogBuilder(), { positive, negative, ...options }).show();
}
