import { type HostScrollEvent, View } from "@host";
import { createRef, type ReactNode } from "react";
import type { Subscription } from "rxjs";
import { delayed } from "@/common-base-module/async";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { BaseComponent } from "../base-component";
import { KivScrollView } from "../views/scroll-view";

export interface KivWheelProps {
  /** what the rows show */
  dataList: ReactNode[];
  initialIndex?: number | undefined;
  /** with the row at which the wheel has come to rest */
  onSelectChanged?: ((index: number) => void) | undefined;
  /** draws the bar behind the chosen row */
  hasBlankView?: boolean | undefined;
}

/** A scroll view needs its layout before it can scroll. */
const initialScrollDelay = 200;
/** A fling begins so soon after the finger has left, or not at all. */
const flingDelay = 60;

/** A wheel whose rows are views. For plain texts there is the host's `Wheel`. */
export class KivWheel extends BaseComponent<KivWheelProps> {
  private readonly _listView = createRef<KivScrollView>();
  private readonly _rowItemHeight = 42;
  private _listViewH = 0;
  private _scrollOffsetY = 0;
  private awaitedFling: Subscription | undefined;
  /** The user has moved it, and it isn't at rest yet. */
  private turning = false;

  override componentDidMount(): void {
    super.componentDidMount();
    delayed(initialScrollDelay)
      .subscribe(() => this.scrollToItemWithIndex(this.props.initialIndex ?? 0, false))
      .addToDisposableBag(this);
    this.addDisposable({ dispose: this.stopWaiting });
  }

  scrollToItemWithIndex(index: number, withAnimated = true): void {
    if (this.props.dataList.length === 0) return;
    const target = this.knownIndex(index) * this._rowItemHeight;
    const offset = this._scrollOffsetY;
    // the last row bounces when it is pushed a fraction too far
    const y = Math.abs(target - offset) < 2 ? Math.min(target, offset) : target;
    this._listView.current?.scrollTo(0, y, withAnimated);
  }

  /** For whoever confirms while the wheel still turns: the row in the middle is chosen now. */
  settle(): void {
    if (this.turning) this._scrollToSelectedItem();
  }

  private knownIndex(index: number): number {
    return Math.max(Math.min(index, this.props.dataList.length - 1), 0);
  }

  private readonly _scrollToSelectedItem = (): void => {
    this.turning = false;
    if (this.props.dataList.length === 0) return;
    this.choose(this.knownIndex(Math.round(this._scrollOffsetY / this._rowItemHeight)));
  };

  private choose(index: number): void {
    this.scrollToItemWithIndex(index);
    this.props.onSelectChanged?.(index);
    this.requestRender();
  }

  private readonly followScroll = ({ contentOffset }: HostScrollEvent): void => {
    this._scrollOffsetY = contentOffset.y;
  };

  private readonly awaitFling = (): void => {
    this.awaitedFling = delayed(flingDelay).subscribe(this._scrollToSelectedItem);
  };

  private readonly stopWaiting = (): void => this.awaitedFling?.unsubscribe();

  private readonly turn = (): void => {
    this.turning = true;
    this.stopWaiting();
  };

  renderRowView(data: ReactNode, index: number): ReactNode {
    return (
      <View
        key={index}
        collapsable={false}
        style={{ ...KIVStyles.centerChild, height: this._rowItemHeight }}
        onClick={() => this.choose(index)}
      >
        {data}
      </View>
    );
  }

  override render(): ReactNode {
    const { dataList, hasBlankView = true } = this.props;
    const blank = Math.max(0, (this._listViewH - this._rowItemHeight) / 2);
    return (
      // a layer of its own keeps the bar above what lies behind the wheel
      <View style={{ flex: 1, position: "relative", zIndex: 0 }}>
        <View
          style={{ flex: 1 }}
          onLayout={({ layout }) => {
            this._listViewH = layout.height;
            this.requestRender();
          }}
        >
          <KivScrollView
            ref={this._listView}
            showsVerticalScrollIndicator={false}
            contentContainerStyle={{ paddingVertical: blank }}
            onScroll={this.followScroll}
            onScrollBeginDrag={this.turn}
            onScrollEndDrag={this.awaitFling}
            onMomentumScrollBegin={this.turn}
            onMomentumScrollEnd={this._scrollToSelectedItem}
          >
            {dataList.map((data, index) => this.renderRowView(data, index))}
          </KivScrollView>
        </View>
        {hasBlankView && (
          <View
            style={{
              position: "absolute",
              zIndex: -1,
              top: blank,
              left: Sizes.dp10,
              right: Sizes.dp10,
              height: this._rowItemHeight,
              borderRadius: Sizes.dp6,
              backgroundColor: Colors.bg1,
            }}
          />
        )}
      </View>
    );
  }
}
