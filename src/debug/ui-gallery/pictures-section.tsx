/*
 * Shows the icons of the icon font, some pictures from the assets and a QR code. Icons and
 * pictures sit in grids of four columns, each in a cell with its name below, which is the name
 * that code passes to the view.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { QRView } from "@/base-ui/host-views/qr-view";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { GridView } from "@/base-ui/views/grid-view";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { type IconName, iconGlyphs } from "@/theme/icon-glyphs";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { Sample } from "./sample";

/**
 * A list kept by hand, unlike the icons. The PictureName type rejects a name that it does not
 * contain.
 */
const pictures: PictureName[] = [
  "home_navi_jiezhen",
  "home_navi_guahao",
  "home_navi_shoufei",
  "home_navi_yaofang",
  "home_navi_kucun",
  "home_navi_tongji",
  "user_avatar_male",
  "user_avatar_female",
];

const Named = ({ name, children }: { name: string; children: ReactNode }): ReactNode => (
  <View style={{ alignItems: "center", gap: Sizes.dp4, paddingVertical: Sizes.dp8 }}>
    {children}
    <KivText style={[TextStyles.t10NT2, { textAlign: "center" }]}>{name}</KivText>
  </View>
);

/**
 * The icon grid follows the keys of iconGlyphs, so a new glyph appears without a change here.
 * Object.keys gives plain strings, hence the cast to IconName.
 */
export const PicturesSection = (): ReactNode => (
  <>
    <GridView crossAxisCount={4} crossAxisSpacing={Sizes.dp4}>
      {(Object.keys(iconGlyphs) as IconName[]).map((name) => (
        <Named key={name} name={name}>
          <IconFontView name={name} />
        </Named>
      ))}
    </GridView>
    <GridView crossAxisCount={4} crossAxisSpacing={Sizes.dp4}>
      {pictures.map((name) => (
        <Named key={name} name={name}>
          <AssetImageView name={name} ignoreTheme={false} style={{ width: Sizes.dp36, height: Sizes.dp36 }} />
        </Named>
      ))}
    </GridView>
    <Sample label="二维码">
      <QRView content="kiv://debug/ui" style={{ width: Sizes.dp138, height: Sizes.dp138 }} />
    </Sample>
  </>
);
