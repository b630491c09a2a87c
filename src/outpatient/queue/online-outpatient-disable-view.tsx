import { View } from "@host";
import type { ReactNode } from "react";
import { runtimeConstants } from "@/base-business/runtime-constants";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** Explains why there are no online consultations. */
export const OnlineOutpatientDisableView = ({ text }: { text?: string | undefined }): ReactNode => (
  <View style={{ alignItems: "center", gap: Sizes.dp16, paddingTop: Sizes.dp80 }}>
    <AssetImageView name="online_doctor_hint" ignoreTheme={false} style={{ width: Sizes.dp80, height: Sizes.dp80 }} />
    <KivText style={TextStyles.t14NT3}>{text ?? `${runtimeConstants.PRODUCT_NAME_THUMB}未开通在线问诊`}</KivText>
  </View>
);
