/*
 * Draws a board that scrolls both ways: a fixed strip for the axis on the left, and beside it a
 * horizontal scroll view holding the titles and, below them, a vertical scroll view with the
 * column bodies. Axis and bodies share one sync group, so they move together. The caller supplies
 * the content, its height and the focus; the board works out the column width and hands it to
 * renderColumn. It scrolls to the focus after mounting and after updates that call for it.
 */
import { host, View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

export interface BoardColumn {
  /**
   * Must be unique within the board: it is the React key of the title and the body, and
   * componentDidUpdate compares the joined keys to notice other columns.
   */
  key: string;
  title: string;
}

export interface DayBoardProps<Column extends BoardColumn> {
  /** links the views that scroll together; must be unique for each board */
  scrollOffsetSyncName: string;
  columns: readonly Column[];
  /** of the axis and of each column */
  height: number;
  /**
   * Only the scroll offset is linked, so the axis has to draw its rows to the same scale as
   * renderColumn.
   */
  axis: ReactNode;
  renderColumn(column: Column, width: number): ReactNode;
  /** what is visible at first; a new value with a column scrolls the board there */
  focus: { top: number; column?: number | undefined };
}

/** The number of columns on the screen. Others are reached by scrolling. */
const columnsInView = 3;

/** Columns beside a time axis. Their titles and the axis stay visible while the rest scrolls. */
export class DayBoard<Column extends BoardColumn> extends BaseComponent<DayBoardProps<Column>> {
  private readonly rows = createRef<KivScrollView>();
  private readonly columns = createRef<KivScrollView>();

  private get columnWidth(): number {
    const room = host.window.width - Sizes.dp51;
    // Two columns get half of the room each. Five get a third each, which makes the content five
    // thirds as wide as the room.
    return room / Math.min(columnsInView, this.props.columns.length);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.showFocus();
  }

  override componentDidUpdate(before: DayBoardProps<Column>): void {
    const { focus, columns } = this.props;
    // Compares the values, because a caller may build a new focus object on every render.
    if (before.focus.top === focus.top && before.focus.column === focus.column) return;
    // keep the scroll position if only the time has changed
    const keysOf = (shown: readonly Column[]) => shown.map(({ key }) => key).join();
    if (focus.column !== undefined || keysOf(before.columns) !== keysOf(columns)) this.showFocus();
  }

  private showFocus(): void {
    const { top, column } = this.props.focus;
    // Keeps Sizes.dp48 of what lies above the target in view, and stops at 0 near the top. The
    // axis needs no call, as it follows through the sync group.
    this.rows.current?.scrollTo(0, Math.max(0, top - Sizes.dp48), false);
    if (column !== undefined) this.columns.current?.scrollTo(column * this.columnWidth, 0, false);
  }

  override render(): ReactNode {
    const { scrollOffsetSyncName, columns, height, axis, renderColumn } = this.props;
    const width = this.columnWidth;
    const vertical = { scrollOffsetSyncGroup: scrollOffsetSyncName, showsVerticalScrollIndicator: false };
    // Shared by the empty corner above the axis and the titles, so that axis and columns begin at
    // the same height.
    const head = { ...KIVStyles.centerChild, ...KIVStyles.bottomLine, height: Sizes.dp40 };
    return (
      <View style={{ flex: 1, flexDirection: "row", backgroundColor: Colors.white }}>
        <View style={{ width: Sizes.dp51 }}>
          <View style={head} />
          <KivScrollView {...vertical} style={KIVStyles.flex1}>
            <View style={{ height }}>{axis}</View>
          </KivScrollView>
        </View>
        <KivScrollView ref={this.columns} horizontal showsHorizontalScrollIndicator={false} style={KIVStyles.flex1}>
          <View style={{ width: width * columns.length }}>
            <View style={{ flexDirection: "row" }}>
              {columns.map(({ key, title }) => (
                <View key={key} style={{ ...head, width, paddingHorizontal: Sizes.dp4 }}>
                  <KivText style={TextStyles.t14MT1} numberOfLines={1}>
                    {title}
                  </KivText>
                </View>
              ))}
            </View>
            <KivScrollView {...vertical} ref={this.rows} style={KIVStyles.flex1}>
              <View style={{ flexDirection: "row", height }}>
                {columns.map((column) => (
                  <View
                    key={column.key}
                    style={{ width, height, borderLeftWidth: Sizes.dpHalf, borderColor: Colors.dividerLineColor }}
                  >
                    {renderColumn(column, width)}
                  </View>
                ))}
              </View>
            </KivScrollView>
          </View>
        </KivScrollView>
      </View>
    );
  }
}
