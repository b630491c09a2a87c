/*
 * Arranges children as a grid of flex rows. The children are flattened into one list, the number
 * of rows follows from its length, and each cell picks its child by row and column. Spacing and
 * net lines belong to the cells and rows, so a child needs to know nothing of its place.
 */
import { type Style, type StyleProp, View } from "@host";
import { Children, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";

export interface GridViewProps {
  /**
   * Must be at least 1, since the number of children is divided by it.
   */
  crossAxisCount: number;
  itemHeight?: number | undefined;
  itemWidth?: number | undefined;
  crossAxisSpacing?: number | undefined;
  mainAxisSpacing?: number | undefined;
  /**
   * Spread after the row's own style, so it can replace the direction, the distribution and the
   * top margin.
   */
  rowStyle?: StyleProp;
  style?: StyleProp;
  /** whether to draw thin lines between the cells */
  showNetLine?: boolean | undefined;
  /** whether to draw a line below the last row too */
  showBottomLine?: boolean | undefined;
  children?: ReactNode;
}

/**
 * Places children in rows of `crossAxisCount`. Without `itemWidth` they share the width evenly, also in a last row that
 * isn't full.
 */
export function GridView(props: GridViewProps): ReactNode {
  const { crossAxisCount, itemHeight, itemWidth, crossAxisSpacing = 0, mainAxisSpacing = 0 } = props;
  // `toArray` drops null, undefined and booleans, so a child left out by a condition leaves no
  // gap. A fragment counts as one cell.
  const cells = Children.toArray(props.children);
  // Seven children in three columns give three rows. The last row still draws three cells, two of
  // them empty, which keeps the seventh child as wide as those above it. Without children there
  // are no rows.
  const rowCount = Math.ceil(cells.length / crossAxisCount);
  const line: Style = { borderColor: Colors.dividerLineColor };
  return (
    <View style={props.style}>
      {Array.from({ length: rowCount }, (_, row) => (
        <View
          key={row}
          style={{
            flexDirection: "row",
            justifyContent: "space-between",
            marginTop: row > 0 ? mainAxisSpacing : 0,
            ...flattenStyles(props.rowStyle),
          }}
        >
          {Array.from({ length: crossAxisCount }, (_, column) => {
            // `showBottomLine` matters only together with `showNetLine`; rows above the last one
            // don't need it.
            const bottomLine = props.showNetLine && (row < rowCount - 1 || props.showBottomLine);
            return (
              <View
                key={column}
                style={{
                  ...line,
                  height: itemHeight,
                  ...(itemWidth === undefined ? { flex: 1 } : { width: itemWidth }),
                  marginLeft: column > 0 ? crossAxisSpacing : 0,
                  borderRightWidth: props.showNetLine && column < crossAxisCount - 1 ? Sizes.dpHalf : 0,
                  borderBottomWidth: bottomLine ? Sizes.dpHalf : 0,
                }}
              >
                {cells[row * crossAxisCount + column]}
              </View>
            );
          })}
        </View>
      ))}
    </View>
  );
}
