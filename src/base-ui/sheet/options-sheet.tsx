/*
 * Lets the user choose from a list, either in a bottom sheet or in a small panel at the right
 * edge. What is handed to KIVNavigator.pop becomes the answer of the promise that the opening
 * function returned. The bottom sheet keeps a set of chosen indexes that taps change; without a
 * confirm button, a tap also closes it. The right panel keeps no selection and pops the tapped
 * index at once. Options are known by their index throughout, so marks, descriptions and answers
 * all depend on the order of the list.
 */
import { View } from "@host";
import { isValidElement, type ReactElement, type ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { createShadowStyle, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "../tool-bar/tool-bar";
import { GridView } from "../views/grid-view";
import { PositiveSelectView } from "../views/icon-font";
import { KivText } from "../views/kiv-text";
import { KivView } from "../views/kiv-view";
import { SafeAreaBottomView } from "../views/safe-area-view";
import { KivScrollView } from "../views/scroll-view";
import { showBottomSheet, showRightSheet } from "./bottom-sheet";
import { BottomSheetHelper } from "./sheet-bars";

/** A text, or an element to draw. An element whose key begins with `onlyShowItem` is a heading. */
export type SheetOption = string | ReactElement;

interface OptionsSheetLook {
  title?: string | undefined;
  initialSelectIndexes?: Iterable<number> | undefined;
  /** With true, taps only mark options, and a button confirms them. */
  showConfirmBtn?: boolean | undefined;
  /** height of the whole sheet; by default it fits the options */
  height?: number | undefined;
  /** shows the options in a grid with this many columns */
  crossAxisCount?: number | undefined;
  /** shown when there are no options */
  emptyText?: string | undefined;
  /** explanations, each for the option with the same index */
  optionDescs?: string[] | undefined;
}

export interface OptionChooseProps extends OptionsSheetLook {
  rawOptions: SheetOption[];
  multiSelect?: boolean | undefined;
  /**
   * Called after the selection has changed, with the tapped index. The set is the sheet's own and
   * not a copy, so later taps change it too; copy it to keep a snapshot.
   */
  onCheckChanged?: ((selection: ReadonlySet<number>, index: number) => void) | undefined;
}

/** A sheet of options. Answers with the indexes chosen, in the order of choosing. */
export class OptionChooseBottomSheet<P extends OptionChooseProps = OptionChooseProps> extends BaseComponent<P> {
  /**
   * Key prefix of headings. An element with the key `onlyShowItem-1` gets no tap handler in
   * renderRow.
   */
  static readonly onlyShowItem = "onlyShowItem";

  /**
   * Taken from the props once, in the constructor. Later changes of the rawOptions prop have no
   * effect, so a new list has to come in through setRawOptions.
   */
  protected _rawOptions: SheetOption[];
  /** the elements to draw for the options, if a subclass draws them itself */
  protected _options: ReactNode[] | undefined;
  /**
   * A Set keeps the order of insertion, and that order becomes the answer: starting with 2 and
   * then tapping 0 gives [2, 0]. It is changed in place, so a render has to be requested after a
   * change that should be seen.
   */
  protected _currentSelectOptions: Set<number>;

  constructor(props: P) {
    super(props);
    this._rawOptions = props.rawOptions;
    // callers pass -1 when the current value isn't among the options
    const known = [...(props.initialSelectIndexes ?? [])].filter((index) => index in props.rawOptions);
    this._currentSelectOptions = new Set(known);
  }

  /**
   * Replaces the selection without the filtering done in the constructor, so pass valid indexes
   * only; an unknown one would end up in the answer.
   */
  setSelectIndexes(indexes: Iterable<number>): void {
    this._currentSelectOptions = new Set(indexes);
    this.requestRender();
  }

  /**
   * Changes just what is drawn. The number of entries and the headings still follow _rawOptions,
   * and an index without an element here falls back to its raw option.
   */
  setOptions(options: ReactNode[]): void {
    this._options = options;
    this.requestRender();
  }

  /**
   * The selection is kept, so its indexes now point into the new list. If the order or length
   * differs, call setSelectIndexes as well.
   */
  setRawOptions(options: SheetOption[]): void {
    this._rawOptions = options;
    this.requestRender();
  }

  /**
   * With multiSelect, a tap toggles: {1} becomes {1, 3} after a tap on 3, and {3} after one on 1.
   * Without it, a tap on 3 turns {1} into {3}, and a tap on the chosen option leaves it chosen.
   */
  protected _onTapOption(index: number): void {
    const { multiSelect, onCheckChanged, showConfirmBtn } = this.props;
    const selection = this._currentSelectOptions;
    if (!selection.has(index)) {
      if (!multiSelect) selection.clear();
      selection.add(index);
    } else if (multiSelect) selection.delete(index);
    // Told before the sheet closes, and also when a single choice was tapped again and nothing
    // changed.
    onCheckChanged?.(selection, index);
    if (showConfirmBtn) this.requestRender();
    else this._onConfirm();
  }

  /**
   * An arrow property, so that it can be handed over as onClick without losing `this`. The set is
   * copied into an array for the caller.
   */
  protected readonly _onConfirm = (): void => KIVNavigator.pop([...this._currentSelectOptions]);

  /**
   * Closes the sheet as well. The answer is then an empty array, which callers can tell from the
   * undefined of a cancelled sheet.
   */
  protected readonly _onReset = (): void => {
    this._currentSelectOptions.clear();
    this._onConfirm();
  };

  /**
   * The sheet may shrink and the options lie in a scroll view, so a long list scrolls between the
   * title and the buttons. The reset button needs both showConfirmBtn and multiSelect.
   */
  override render(): ReactNode {
    const { title, height, multiSelect, showConfirmBtn } = this.props;
    return (
      <View
        style={{
          ...KIVStyles.panelTopStyle,
          flexShrink: 1,
          height,
          overflow: "hidden",
        }}
      >
        {BottomSheetHelper.createTitleBar(title)}
        <KivScrollView>{this.renderOptions()}</KivScrollView>
        {showConfirmBtn && (
          <ToolBar hideWhenKeyboardShow={false}>
            {multiSelect && <ToolBarButtonStyle2 text="重置" onClick={this._onReset} />}
            <ToolBarButtonStyle1 text="确定" onClick={this._onConfirm} />
          </ToolBar>
        )}
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderOptions(): ReactNode {
    const { crossAxisCount, emptyText } = this.props;
    const options = this._rawOptions;
    if (options.length === 0)
      return <KivText style={[TextStyles.t14NT3, { textAlign: "center", padding: Sizes.dp48 }]}>{emptyText}</KivText>;
    // Zero columns count as no grid, like undefined.
    if (!crossAxisCount) return options.map((option, index) => this.renderRow(option, index));
    return (
      <GridView
        crossAxisCount={crossAxisCount}
        crossAxisSpacing={Sizes.dp8}
        mainAxisSpacing={Sizes.dp8}
        style={{ padding: Sizes.listHorizontalMargin }}
      >
        {options.map((option, index) => this.renderCell(option, index))}
      </GridView>
    );
  }

  private renderRow(option: SheetOption, index: number): ReactNode {
    const selected = this._currentSelectOptions.has(index);
    const description = this.props.optionDescs?.[index];
    return (
      <KivView
        key={index}
        style={{
          ...KIVStyles.rowAlignCenter,
          ...KIVStyles.topLine,
          borderTopWidth: index > 0 ? Sizes.dpHalf : 0,
          minHeight: Sizes.listItemHeight,
          marginLeft: Sizes.listHorizontalMargin,
          paddingRight: Sizes.listHorizontalMargin,
          paddingVertical: description ? Sizes.dp8 : 0,
        }}
        onClick={isHeading(option) ? undefined : () => this._onTapOption(index)}
      >
        <View style={{ flex: 1 }}>
          {this.renderOption(option, index, selected)}
          {description && <KivText style={TextStyles.t14NT3}>{description}</KivText>}
        </View>
        {selected && <PositiveSelectView size={Sizes.dp16} />}
      </KivView>
    );
  }

  private renderCell(option: SheetOption, index: number): ReactNode {
    const selected = this._currentSelectOptions.has(index);
    return (
      <OptionCell key={index} selected={selected} onClick={() => this._onTapOption(index)}>
        {this.renderOption(option, index, selected)}
      </OptionCell>
    );
  }

  private renderOption(option: SheetOption, index: number, selected: boolean): ReactNode {
    // Elements are drawn as they are, so the bold style for a chosen option reaches texts only. In
    // a grid a text is cut to one line; in a list numberOfLines stays undefined and the text may
    // wrap.
    const drawn = this._options?.[index] ?? option;
    if (typeof drawn !== "string") return drawn;
    return (
      <KivText style={selected ? TextStyles.t16NM : TextStyles.t16NT1} numberOfLines={this.props.crossAxisCount && 1}>
        {drawn}
      </KivText>
    );
  }
}

/** An option in a grid. */
export const OptionCell = ({
  selected,
  onClick,
  children,
}: {
  selected: boolean;
  onClick: () => void;
  children: ReactNode;
}): ReactNode => (
  <KivView
    style={{
      ...KIVStyles.centerChild,
      height: Sizes.dp40,
      paddingHorizontal: Sizes.dp4,
      borderRadius: Sizes.dp4,
      borderWidth: Sizes.dp1,
      borderColor: selected ? Colors.mainColor : Colors.whiteSmoke,
      backgroundColor: selected ? Colors.mainColor_08 : Colors.whiteSmoke,
    }}
    onClick={onClick}
  >
    {children}
  </KivView>
);

/**
 * A plain text is never a heading, and neither is an element without a key, whose key is null.
 */
const isHeading = (option: SheetOption) =>
  isValidElement(option) && !!option.key?.startsWith(OptionChooseBottomSheet.onlyShowItem);

export interface OptionsSheetParams extends OptionsSheetLook {
  options: SheetOption[];
}

/** Answers with the chosen indexes, or with undefined when the sheet was closed. */
export function showOptionsBottomSheet({ options, ...look }: OptionsSheetParams): Promise<number[] | undefined> {
  return showBottomSheet<number[]>(<OptionChooseBottomSheet {...look} rawOptions={options} />);
}

/** Shows a short list at the right edge. The elements in `optionsWidgets` handle their taps themselves. */
export function showOptionsRightSheet({
  options = [],
  optionsWidgets = [],
  initialSelectIndexes = new Set(),
}: {
  options?: string[] | undefined;
  optionsWidgets?: ReactElement[] | undefined;
  /**
   * Only draws the check marks beside the texts in options; it has no effect on optionsWidgets or
   * on the answer.
   */
  initialSelectIndexes?: ReadonlySet<number> | undefined;
}): Promise<[number] | undefined> {
  // These rows are shown only when optionsWidgets is empty; the two lists are not mixed.
  const rows = options.map((option, index) => (
    <KivView
      key={index}
      style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.listHorizontalPadding, height: Sizes.listItemHeight }}
      onClick={() => KIVNavigator.pop([index])}
    >
      <KivText style={[TextStyles.t16NB, { flex: 1 }]}>{option}</KivText>
      {initialSelectIndexes.has(index) && <PositiveSelectView />}
    </KivView>
  ));
  // The panel's own onClick pops without a value, so the caller gets undefined. Longer lists
  // scroll within the maximum height.
  return showRightSheet<[number]>(
    <KivView
      style={{
        width: 140,
        maxHeight: 352,
        marginTop: 120,
        backgroundColor: Colors.white,
        ...createShadowStyle({ shadowColor: "#0F1A202E", shadowOffset: { x: 0, y: 6 }, shadowRadius: 24 }),
      }}
      onClick={() => KIVNavigator.pop()}
    >
      <KivScrollView>{optionsWidgets.length > 0 ? optionsWidgets : rows}</KivScrollView>
    </KivView>,
  );
}
