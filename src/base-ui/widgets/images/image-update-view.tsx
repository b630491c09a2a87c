import { Image, type StyleProp } from "@host";
import { createRef, type ReactNode } from "react";
import { delayed } from "@/common-base-module/async";
import type { AttachmentItem } from "@/data/attachment-item";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BaseComponent } from "../../base-component";
import { DialogIndex, showQueryDialog } from "../../dialog/confirm-dialog";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { IconFontView } from "../../views/icon-font";
import { KivView } from "../../views/kiv-view";
import { LoadingView } from "../../views/loading-view";
import { KivScrollView } from "../../views/scroll-view";
import { ImageGalleryViewPage } from "./image-gallery-view-page";

export interface ImageUpdateViewProps {
  imageList?: readonly AttachmentItem[] | undefined;
  /** Whether pictures can be added and deleted. */
  ableUpdate?: boolean | undefined;
  /** the number of pictures still being uploaded */
  uploadingCount?: number | undefined;
  /** width and height of a picture */
  imageSize?: number | undefined;
  /** false if the owner shows a button of its own to add pictures */
  showAddIcon?: boolean | undefined;
  /** style of the row of pictures */
  contentStyle?: StyleProp;
  /** deletes the picture from the owner's list; the user has already confirmed */
  onDelete?: ((index: number) => void) | undefined;
  /** called when the user wants to add a picture */
  onUpdate?: (() => void) | undefined;
}

const gap = Sizes.dp8;

/** Shows the pictures of a record in a row. A tap enlarges them; there they can also be deleted. */
export class ImageUpdateView extends BaseComponent<ImageUpdateViewProps> {
  private readonly _scrollViewRef = createRef<KivScrollView>();

  private get imageSize(): number {
    return this.props.imageSize ?? Sizes.dp48;
  }

  override componentDidUpdate({ imageList, ableUpdate }: ImageUpdateViewProps): void {
    const images = this.props.imageList;
    const hasGrown = !!imageList && !!images && images.length > imageList.length;
    if (ableUpdate === this.props.ableUpdate && !hasGrown) return;
    // wait until the row has its new width
    delayed(300)
      .subscribe(() => this._scrollViewRef.current?.scrollTo((images?.length ?? 0) * (this.imageSize + gap), 0))
      .addToDisposableBag(this);
  }

  private _showImageGalleryViewPage(attachments: readonly AttachmentItem[], attachment: number, mutable = false): void {
    KIVNavigator.navigateToPage(
      <ImageGalleryViewPage
        images={attachments}
        initialPage={attachment}
        mutable={mutable}
        onDelete={this._onDeleteImage}
      />,
    );
  }

  private readonly _onDeleteImage = async (index: number): Promise<boolean> => {
    if ((await showQueryDialog("确认删除图片？", "")) !== DialogIndex.positive) return false;
    this.props.onDelete?.(index);
    return true;
  };

  override render(): ReactNode {
    const { imageList = [], ableUpdate, uploadingCount = 0, showAddIcon = true, contentStyle, onUpdate } = this.props;
    const tile = {
      ...KIVStyles.centerChild,
      width: this.imageSize,
      height: this.imageSize,
      borderRadius: Sizes.dp4,
      backgroundColor: Colors.whiteSmoke,
    };
    return (
      <KivScrollView
        ref={this._scrollViewRef}
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={{ gap, ...flattenStyles(contentStyle) }}
      >
        {imageList.map(({ url }, index) => (
          <KivView
            key={index}
            airTestKey={`图片${index + 1}`}
            onClick={() => this._showImageGalleryViewPage(imageList, index, ableUpdate)}
          >
            <Image src={url} style={tile} />
          </KivView>
        ))}
        {Array.from({ length: uploadingCount }, (_, index) => (
          <KivView key={`uploading${index}`} airTestKey="正在上传" style={tile}>
            <LoadingView size={Sizes.dp20} color={Colors.P1} />
          </KivView>
        ))}
        {ableUpdate && showAddIcon && (
          <KivView airTestKey="添加图片" style={tile} onClick={onUpdate}>
            <IconFontView name="add" size={Sizes.dp16} color={Colors.mainColor} />
          </KivView>
        )}
      </KivScrollView>
    );
  }
}
