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
  /** the content of the rows */
  dataList: ReactNode[];
  initialIndex?: number | undefined;
  /** gets the index of the row at which the wheel has stopped */
  onSelectChanged?: ((index: number) => void) | undefined;
  /** whether to draw the bar behind the chosen row */
  hasBlankView?: boolean | undefined;
}

/** Milliseconds to wait before the first scroll, because a scroll view must be laid out first. */
const initialScrollDelay = 200;
/** If the wheel still moves this many milliseconds after the finger has left, it was flung and will go on turning. */
const flingDelay = 60;

/** A wheel whose rows are views. For plain texts use the host's `Wheel`. */
export class KivWheel extends BaseComponent<KivWheelProps> {
  private readonly _listView = createRef<KivScrollView>();
  private readonly _rowItemHeight = 42;
  private _listViewH = 0;
  private _scrollOffsetY = 0;
  private awaitedFling: Subscription | undefined;
  /** The user has turned the wheel, and it hasn't stopped yet. */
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
    // being scrolled a fraction too far, the last row would bounce
    const y = Math.abs(target - offset) < 2 ? Math.min(target, offset) : target;
    this._listView.current?.scrollTo(0, y, withAnimated);
  }

  /** Chooses the row in the middle at once. Call it when the user confirms while the wheel still turns. */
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
      // a stacking layer of its own, or the wheel's background would hide the bar behind the rows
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
