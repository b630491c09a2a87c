import { PinchImage, View, ViewPager } from "@host";
import { createRef, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { UrlUtils } from "@/url-dispatcher/url-utils";
import { BaseComponent } from "../../base-component";
import { closePageOf } from "../../navigator/close-page-of";
import { BasePage } from "../../pages/base-page";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";

export interface ImageGalleryViewPageProps {
  images: readonly { url?: string | undefined }[];
  /** index of the picture that is shown first */
  initialPage?: number | undefined;
  /** Whether pictures can be deleted. */
  mutable?: boolean | undefined;
  /** deletes the picture from the owner's list; answers false if it couldn't */
  onDelete?: ((index: number) => boolean | Promise<boolean>) | undefined;
}

interface State {
  images: { url: string | undefined; key: number }[];
  currentPage: number;
}

/** Shows pictures over the whole screen, one on each page. */
export class ImageGalleryViewPage extends BasePage<ImageGalleryViewPageProps, State> {
  override state: State = {
    images: this.props.images.map(({ url }, key) => ({ url, key })),
    currentPage: this.props.initialPage ?? 0,
  };

  override pageName(): string {
    return "图片";
  }
  override getAppBarTitle(): string {
    const { images, currentPage } = this.state;
    return images.length > 1 ? `${currentPage + 1}/${images.length}` : "";
  }
  override getAppBarTitleColor(): string {
    return Colors.white;
  }
  override getAppBarBtnColor(): string {
    return Colors.white;
  }
  override getAppBarBgColor(): string {
    return Colors.black;
  }
  override getAppBarBottomLine(): boolean {
    return false;
  }
  override getStatusBarColor(): string {
    return Colors.black;
  }
  override getBackgroundColor(): string {
    return Colors.black;
  }
  override getBottomSafeAreaColor(): string {
    return Colors.black;
  }

  override getRightAppBarIcons(): ReactNode[] {
    if (!this.props.mutable) return [];
    return [
      <KivView
        key="delete"
        style={{ ...KIVStyles.centerChild, height: Sizes.dp44, paddingHorizontal: Sizes.dp16 }}
        onClick={this._onDelete}
      >
        <KivText style={TextStyles.t16NW}>删除</KivText>
      </KivView>,
    ];
  }

  private readonly _onDelete = async (): Promise<void> => {
    // remember it now, because the user may turn the page while the owner deletes the picture
    const index = this.state.currentPage;
    const image = this.state.images[index];
    if (!image || !(await this.props.onDelete?.(index))) return;
    this.setState(
      ({ images, currentPage }) => {
        const left = images.filter((other) => other !== image);
        return { images: left, currentPage: Math.max(0, Math.min(currentPage, left.length - 1)) };
      },
      () => {
        if (!this.state.images.length) void closePageOf(this);
      },
    );
  };

  override renderContent(): ReactNode {
    const { images, currentPage } = this.state;
    return (
      <ViewPager
        initialPage={currentPage}
        onPageSelected={({ position }) => this.setState({ currentPage: position })}
        style={{ flex: 1 }}
      >
        {images.map(({ url = "", key }, index) => (
          <PageItem key={key} image={url} select={index === currentPage} />
        ))}
      </ViewPager>
    );
  }
}

class PageItem extends BaseComponent<{ image: string; select: boolean }> {
  private readonly _pinchImageView = createRef<{ resetToInitialState(): void }>();

  override componentDidUpdate(previous: { select: boolean }): void {
    if (previous.select && !this.props.select) this._pinchImageView.current?.resetToInitialState();
  }

  override render(): ReactNode {
    return (
      <View style={{ flex: 1, overflow: "hidden" }}>
        <PinchImage
          ref={this._pinchImageView}
          src={UrlUtils.tripOSSCompressParams(this.props.image)}
          maxScale={10}
          style={{ flex: 1 }}
        />
      </View>
    );
  }
}
