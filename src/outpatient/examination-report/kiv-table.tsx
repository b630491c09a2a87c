/*
 * Draws report tables as one bordered grid that can be scrolled sideways. The name column is put
 * before the given header cells, and from this combined list come the total width, the heading row
 * and the width of each cell. Each config then adds a title row and its measurement rows, whose
 * cells are matched to the columns by title and not by position.
 */
import { type Style, type StyleProp, View } from "@host";
import { Fragment, type ReactNode } from "react";
import { pxToDp, UiUtils } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { Children, ColStyle, TableHeaderConfig } from "../data/report-table";
import { cellText, columnOf, type HeaderCell } from "./table-cells";

interface PartProps {
  style?: StyleProp;
  children?: ReactNode;
}

export const KivRow = ({ style, children }: PartProps): ReactNode => (
  <View style={[{ flexDirection: "row", borderColor: Colors.dividerLineColor }, style]}>{children}</View>
);

export const KivCol = ({ style, children }: PartProps): ReactNode => (
  <View style={[{ borderRightWidth: Sizes.dp1, borderColor: Colors.dividerLineColor }, style]}>{children}</View>
);

interface KivTableProps {
  configs: readonly TableHeaderConfig[];
  /** the columns after the first one, which has the names of the rows */
  headerCells: readonly HeaderCell[];
}

/**
 * Has no width, so it shares what the fixed columns leave over with any others that have none.
 */
const nameColumn: HeaderCell = { id: "", name: "项目" };
const leastColumnWidth = 72;
const underlined = (): Style => ({ borderBottomWidth: Sizes.dp1 });

/** Measurements, laid out as the service describes them. A table that is wider than the screen moves sideways. */
export function KivTable({ configs, headerCells }: KivTableProps): ReactNode {
  const columns = [nameColumn, ...headerCells];
  // For header cells of 80 and no width the sum is 72 + 80 + 72 = 224, which pxToDp then converts.
  const needed = pxToDp(columns.reduce((sum, { width }) => sum + (width ?? leastColumnWidth), 0));
  // The larger of the two wins: a small table is stretched to the screen-based width, a large one
  // goes beyond it and scrolls.
  const tableWidth = Math.max(needed, UiUtils.getScreenWidth() - pxToDp(33));

  const cell = (index: number, text: string | undefined, textStyle: Style, look: ColStyle = {}): ReactNode => {
    // The index counts the name column as 0, so it must be looked up in the combined list, not in
    // headerCells.
    const { width } = columns[index]!;
    return (
      <KivCol
        key={index}
        style={{
          ...KIVStyles.centerChild,
          ...(width ? { width: pxToDp(width) } : { flex: 1, flexBasis: 0 }),
          ...(index === columns.length - 1 && { borderRightWidth: 0 }),
          minHeight: pxToDp(look.height ?? 40),
          padding: Sizes.dp4,
          backgroundColor: look.backgroundColor,
        }}
      >
        <KivText style={[textStyle, { textAlign: "center" }]}>{text ?? ""}</KivText>
      </KivCol>
    );
  };

  const row = ({ name, colObject, children = [] }: Children, key: number): ReactNode => (
    <KivRow key={key} style={underlined()}>
      {cell(0, name, TextStyles.t14NT2, colObject)}
      {headerCells.map(({ id }, index) => {
        // The id was made by columnOf as well, so both sides agree. A column that the row leaves
        // out gives undefined and an empty cell, which keeps the later cells in place.
        const item = children.find((one) => columnOf(one) === id);
        return cell(index + 1, item && cellText(item), TextStyles.t14NT1, item?.colStyle);
      })}
    </KivRow>
  );

  const createNode = ({ name, checker, colObject, children = [] }: TableHeaderConfig, key: number): ReactNode => (
    <Fragment key={key}>
      <KivRow
        style={{
          ...KIVStyles.rowAlignCenterSpaceBetween,
          ...underlined(),
          padding: Sizes.dp8,
          backgroundColor: colObject?.backgroundColor,
        }}
      >
        <KivText style={TextStyles.t14MT1}>{name}</KivText>
        <KivText style={TextStyles.t12NT3}>{[checker?.name, checker?.date].filter(Boolean).join("，")}</KivText>
      </KivRow>
      {children.map(row)}
    </Fragment>
  );

  return (
    <KivScrollView horizontal showsHorizontalScrollIndicator={false}>
      <View
        style={{
          width: tableWidth,
          borderWidth: Sizes.dp1,
          borderBottomWidth: 0,
          borderColor: Colors.dividerLineColor,
          backgroundColor: Colors.white,
        }}
      >
        {configs.some(({ children }) => children?.length) && (
          <KivRow style={{ ...underlined(), backgroundColor: Colors.whiteSmoke }}>
            {columns.map(({ name }, index) => cell(index, name, TextStyles.t12NT2.copyWith({ fontWeight: "500" })))}
          </KivRow>
        )}
        {configs.map(createNode)}
      </View>
    </KivScrollView>
  );
}
