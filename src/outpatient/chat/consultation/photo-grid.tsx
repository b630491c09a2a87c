/*
 * Lays out square thumbnails that wrap into rows, each opening the gallery at its own photo and
 * optionally carrying a text button below it.
 */
import { Image, View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { ImageGalleryViewPage } from "@/base-ui/widgets/images/image-gallery-view-page";
import type { Attachment } from "@/outpatient/data/sheet-records";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

/**
 * Without `action` the thumbnails stand alone. With it, the same text appears under each photo and
 * `onClick` receives the photo it belongs to.
 */
interface PhotoGridProps {
  photos: readonly Attachment[];
  /** stands under each photo */
  action?: { text: string; onClick(photo: Attachment): void } | undefined;
}

/** Photos, three in a row on a phone. A tap opens them large. */
export function PhotoGrid({ photos, action }: PhotoGridProps): ReactNode {
  const side = pxToDp(108);
  // The gallery gets the same array as the grid, so the index of a thumbnail is also its page.
  const open = (index: number) =>
    void KIVNavigator.navigateToPage(<ImageGalleryViewPage images={photos} initialPage={index} />);
  // Photos are keyed by position, which suits thumbnails that hold no state of their own. Test
  // keys count from 1: the photo at index 0 is 图片1. The button is a sibling of the thumbnail, not
  // its child, so tapping it doesn't open the gallery as well.
  return (
    <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8 }}>
      {photos.map((photo, index) => (
        <View key={index}>
          <KivView airTestKey={`图片${index + 1}`} onClick={() => open(index)}>
            <Image
              src={photo.url}
              resizeMode="cover"
              style={{
                width: side,
                height: side,
                borderRadius: Sizes.dp4,
                borderWidth: Sizes.dpHalf,
                borderColor: Colors.dividerLineColor,
                backgroundColor: Colors.whiteSmoke,
              }}
            />
          </KivView>
          {action && (
            <KivView style={{ ...KIVStyles.centerChild, height: Sizes.dp44 }} onClick={() => action.onClick(photo)}>
              <KivText style={TextStyles.t14NM}>{action.text}</KivText>
            </KivView>
          )}
        </View>
      ))}
    </View>
  );
}
