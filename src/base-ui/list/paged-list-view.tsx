import type { Key, ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import type { PagedList } from "@/bloc/paged-list";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { NetworkView } from "../pages/network-view";
import { Toast } from "../toast/toast";
import { KIVEmptyView } from "../views/empty-view";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";
import { KivListView } from "./kiv-list-view";

interface WithId {
  id?: string | undefined;
}

export interface PagedListViewProps<Row extends WithId> {
  list: PagedList<Row>;
  /** given when there are other rows besides those of `list`, such as drafts */
  rows?: readonly Row[] | undefined;
  /** the error if those other rows couldn't be loaded */
  error?: unknown;
  renderRow(row: Row): ReactNode;
  keyOf(row: Row): Key;
  /** When absent, an empty list shows no text. */
  emptyText?: string | undefined;
  /** replaces the text and the picture of an empty list */
  emptyView?: ReactNode;
  /** Shows below the last row that there are no more. */
  showsEnd?: boolean | undefined;
}

/** Draws the rows of a `PagedList`, or why there are none. Pulling down reloads. */
export class PagedListView<Row extends WithId> extends NetworkView<PagedListViewProps<Row>> {
  private toldError: unknown;

  override reloadData(): void {
    void this.props.list.reload();
  }
  private readonly reload = () => this.reloadData();
  private readonly loadMore = () => void this.props.list.loadMore();

  /** Tells the user when a reload has failed, because the old rows stay and look like new ones. */
  override componentDidUpdate(): void {
    const { error } = this;
    if (error === this.toldError) return;
    this.toldError = error;
    if (error !== undefined && this.rows.length > 0) void Toast.show(errorSummary(error), { warning: true });
  }

  private get error(): unknown {
    return this.props.list.error ?? this.props.error;
  }

  private get rows(): readonly Row[] {
    return this.props.rows ?? this.props.list.rows;
  }

  override render(): ReactNode {
    const { error } = this;
    const { loading } = this.props.list;
    const status = KIVNetworkPageContentStatus;
    this.isEmptyContent = this.rows.length === 0;
    this.contentStatus = loading ? status.loading : error !== undefined ? status.error : status.show_data;
    this.contentError = error;
    return super.render();
  }

  /**
   * Tells that there are no rows or that loading has failed. It is a row of the list itself, so that an empty list can
   * be pulled down too.
   */
  private renderNotice(): ReactNode {
    const { emptyText, emptyView } = this.props;
    if (this.error === undefined) return emptyView ?? <KIVEmptyView tips={emptyText!} />;
    return (
      <KivView style={{ ...KIVStyles.centerChild, height: Sizes.dp50 }} onClick={this.reload}>
        <KivText style={TextStyles.t14NT2}>加载失败，点击重试</KivText>
      </KivView>
    );
  }

  override renderContent(): ReactNode {
    const { list, renderRow, keyOf, emptyText, showsEnd } = this.props;
    const { rows } = this;
    const hasFailed = this.error !== undefined;
    const isEmpty = rows.length === 0 && !list.loading && emptyText !== undefined;
    const entries = hasFailed || isEmpty ? [...rows, undefined] : rows;
    return (
      <KivListView
        dataSource={entries}
        renderRow={(row) => (row === undefined ? this.renderNotice() : renderRow(row))}
        getRowKey={(index) => (index < rows.length ? keyOf(rows[index]!) : "notice")}
        loading={list.loading}
        finished={showsEnd && rows.length > 0 && !list.hasMore && !hasFailed}
        // after a failure don't load again by scrolling, only by a tap
        onEndReached={hasFailed || !list.hasMore ? undefined : this.loadMore}
        onRefresh={this.reload}
        style={{ flex: 1, backgroundColor: Colors.white }}
      />
    );
  }
}
