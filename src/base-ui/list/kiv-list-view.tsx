import { type ListHandle, ListView, type RefreshHandle, RefreshWrapper, type StyleProp } from "@host";
import { createRef, type Key, type ReactNode } from "react";
import { BaseComponent } from "../base-component";
import { LoadingWithTextView } from "./loading-row";

export interface KivListViewProps<T> {
  dataSource: readonly T[];
  numberOfRows?: number | undefined;
  renderRow(row: T, index: number): ReactNode;
  getRowKey?: ((index: number) => Key) | undefined;
  /** whether the first or a further page is loading */
  loading?: boolean | undefined;
  /** whether there are no further pages */
  finished?: boolean | undefined;
  /** How many rows to draw: three times as many at first, and again as many each time the end comes near. */
  initialListSize?: number | undefined;
  /** loads the next page */
  onEndReached?: (() => void) | undefined;
  /** When given, the list can be pulled down to refresh. */
  onRefresh?: (() => void) | undefined;
  scrollEventThrottle?: number | undefined;
  showScrollIndicator?: boolean | undefined;
  style?: StyleProp;
}

/** A long list that loads page by page. */
export class KivListView<T = any> extends BaseComponent<KivListViewProps<T>> {
  private readonly _innerPageSize = 3 * (this.props.initialListSize ?? 20);
  private _allowRenderRowCount = this._innerPageSize;
  /** false during the first load, for which the page shows an indicator of its own */
  private showBottomLoading = false;
  private _waitScrollToIndex: { xIndex: number; yIndex: number; animated: boolean } | undefined;
  private readonly _listView = createRef<ListHandle>();
  private readonly _refresh = createRef<RefreshHandle>();

  scrollToIndex(xIndex: number, yIndex: number, animated = true): void {
    if (yIndex < this._allowRenderRowCount) {
      this._listView.current?.scrollToIndex(xIndex, yIndex, animated);
      return;
    }
    this._waitScrollToIndex = { xIndex, yIndex, animated };
    // draw some rows below it too, so that the row can be scrolled to the top
    this._allowRenderRowCount = yIndex + 10;
    this.requestRender();
  }

  /** Shows the refresh indicator only; the caller loads the data. */
  startRefresh(): void {
    this._refresh.current?.startRefresh();
  }

  override componentDidUpdate(previous: KivListViewProps<T>): void {
    if (previous !== this.props && !this.props.loading) this._refresh.current?.refreshComplete();
    const target = this._waitScrollToIndex;
    if (!target || target.yIndex >= this.renderedRows) return;
    this._waitScrollToIndex = undefined;
    this._listView.current?.scrollToIndex(target.xIndex, target.yIndex, target.animated);
  }

  private get loadedRows(): number {
    return this.props.numberOfRows ?? this.props.dataSource.length;
  }

  private get renderedRows(): number {
    return Math.min(this._allowRenderRowCount, this.loadedRows);
  }

  private readonly _onEndReached = (): void => {
    const allowed = this._allowRenderRowCount;
    this._allowRenderRowCount += this._innerPageSize;
    if (allowed < this.loadedRows) {
      this.requestRender();
      return;
    }
    if (this.props.loading) return;
    this.props.onEndReached?.();
    this._refresh.current?.refreshComplete();
  };

  private renderFooter(): ReactNode {
    if (!this.loadedRows) return null;
    if (this.props.loading && this.showBottomLoading) return <LoadingWithTextView showLoading />;
    return this.props.finished ? <LoadingWithTextView text="没有更多数据了" /> : null;
  }

  override render(): ReactNode {
    const { dataSource, renderRow, getRowKey, onRefresh, loading } = this.props;
    if (!loading) this.showBottomLoading = true;
    const list = (
      <ListView
        ref={this._listView}
        dataSource={dataSource}
        numberOfRows={this.renderedRows}
        renderRow={(index) => renderRow(dataSource[index], index)}
        getRowKey={getRowKey}
        footer={this.renderFooter()}
        onEndReached={this._onEndReached}
        scrollEventThrottle={this.props.scrollEventThrottle}
        showScrollIndicator={this.props.showScrollIndicator}
        style={this.props.style}
      />
    );
    if (!onRefresh) return list;
    return (
      <RefreshWrapper ref={this._refresh} onRefresh={onRefresh}>
        {list}
      </RefreshWrapper>
    );
  }
}
