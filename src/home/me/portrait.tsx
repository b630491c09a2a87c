import { View } from "@host";
import type { ReactNode } from "react";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/** An employee's picture, or the first character of the name. */
export function Portrait({ name, picture }: { name: string; picture?: string | undefined }): ReactNode {
  // whole pixels, because otherwise the circle looks uneven
  const size = Math.round(Sizes.dp56);
  const style = { width: size, height: size, borderRadius: size / 2 };
  if (picture) return <AssetImageView src={picture} resizeMode="cover" style={style} />;
  return (
    <View style={{ ...KIVStyles.centerChild, ...style, backgroundColor: Colors.mainColor }}>
      <KivText style={TextStyles.t22MW}>{name.slice(0, 1)}</KivText>
    </View>
  );
}
