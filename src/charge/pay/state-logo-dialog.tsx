import { View } from "@host";
import type { ReactElement } from "react";
import { DialogBuilder, type DialogShowOptions } from "@/base-ui/dialog/dialog-builder";
import type { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** A dialog that shows at first sight how something went. */
export class StateLogoDialogBuilder extends DialogBuilder {
  logo: PictureName = "image_dlg_success";
  override contentPadding = Sizes.paddingLTRB(Sizes.dp24, Sizes.dp24, Sizes.dp24, Sizes.dp24);
  override negativeTextStyle = TextStyles.t16NT2;

  override buildBox(options?: DialogShowOptions): ReactElement {
    const { logo, title, content } = this;
    const size = Sizes.dp42;
    const body = (
      <View style={{ alignItems: "center", gap: Sizes.dp8 }}>
        <AssetImageView name={logo} ignoreTheme={false} style={{ width: size, height: size }} />
        <KivText style={[TextStyles.t18MT1, { textAlign: "center" }]}>{title}</KivText>
        {!!content && <KivText style={[TextStyles.t16NT2, { textAlign: "center" }]}>{content}</KivText>}
      </View>
    );
    return Object.assign(new DialogBuilder(), this, { title: "", content: body }).buildBox(options);
  }
}

interface StateLogoDialogOptions {
  logo: PictureName;
  title: string;
  content?: string;
  positive?: string;
}

/** Tells how something went. The promise ends when the dialog is closed, in whatever way. */
export async function showStateLogoConfirmDialog({
  positive = "确认",
  ...options
}: StateLogoDialogOptions): Promise<void> {
  await Object.assign(new StateLogoDialogBuilder(), { positive, ...options }).show();
}

/** Asks what to do about it. Only `DialogIndex.positive` is a yes. */
export function showStateLogoQueryDialog({
  positive = "确认",
  negative = "取消",
  ...options
}: StateLogoDialogOptions & { negative?: string }): Promise<DialogIndex | undefined> {
  return Object.assign(new StateLogoDialogBuilder(), { positive, negative, ...options }).show();
}
