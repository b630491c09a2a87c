import { type StyleProp, View } from "@host";
import type { ReactNode } from "react";
import { Colors } from "@/theme/colors";
import { flattenStyles, KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../../base-component";
import { KivPopMenu, MenuItem } from "../../menu/pop-menu";
import { KivTag } from "../../panel/kiv-tag";
import { showBottomPanel } from "../../sheet/bottom-panel";
import type { KeyboardBuilder } from "../../text-input/kiv-text-input";
import { pxToDp, UiUtils } from "../../utils/ui-utils";
import { ToothChart, toothCentres } from "./tooth-chart";
import { ToothCross } from "./tooth-cross";
import {
  commonToothWidth,
  deciduousOffset,
  deciduousPositions,
  KivToothUtils,
  positionOf,
  ToothNosDetailInfo,
  toothPlaces,
} from "./tooth-numbers";
import { ToothTouchView } from "./tooth-touch-view";

export interface KivToothPanelViewProps {
  /** the teeth chosen at the start; pass later changes to `asyncToothList` */
  toothNos?: readonly number[] | undefined;
  /** the teeth of other items, of which the user can take over one list */
  copyToothNos?: readonly (readonly number[] | undefined)[] | undefined;
  /** called with all chosen teeth at each change */
  onChange?: ((toothNos: number[]) => void) | undefined;
  /** called when the finger has left the chart, with all chosen teeth and with those that changed */
  onEndChange?: ((toothNos: number[], changed: number[]) => void) | undefined;
  /** Whether to clear the choice after each `onEndChange`. */
  endChangeClearAll?: boolean | undefined;
  hiddenTopPanel?: boolean | undefined;
  /** set for records that can't hold deciduous teeth */
  permanentOnly?: boolean | undefined;
  backgroundColor?: string | undefined;
  style?: StyleProp;
}

const panelHeight = pxToDp(428);
/**
 * Less than the panel's height as a keyboard: the space above the switches shrinks, so that the last row stays clear of
 * the screen's edge.
 */
const sheetHeight = pxToDp(418);

/** Chooses teeth on a chart of the mouth. */
export class KivToothPanelView extends BaseComponent<KivToothPanelViewProps, { showCopyView: boolean }> {
  static show(options: KivToothPanelViewProps): Promise<unknown> {
    const { backgroundColor = Colors.keyboardBg } = options;
    return showBottomPanel(
      <View style={{ flex: 1, backgroundColor }}>
        <KivToothPanelView {...options} style={[{ height: sheetHeight, paddingTop: Sizes.dp14 }, options.style]} />
      </View>,
      { topMaskHeight: UiUtils.getSafeContentHeight() - sheetHeight, showMask: false },
    );
  }

  override state = { showCopyView: false };
  /** Whether deciduous teeth are shown to choose from. */
  private isRuYaMode = new ToothNosDetailInfo(this.props.toothNos).isChildTooth;
  /** places of the chosen teeth, whether deciduous or permanent */
  private selected = KivToothUtils.toothNumTransToothSet(this.props.toothNos);

  /** Shows teeth that the owner has changed elsewhere, without reporting them back. */
  asyncToothList(toothNos: readonly number[]): void {
    this.select(KivToothUtils.toothNumTransToothSet(toothNos));
  }

  private get toothNos(): number[] {
    return this.numbersOf(toothPlaces.filter((place) => this.selected.has(place)));
  }

  private numbersOf(places: number[]): number[] {
    return this.isRuYaMode ? places.map((place) => place + deciduousOffset) : places;
  }

  private readonly isEnabled = (place: number): boolean => !this.isRuYaMode || positionOf(place) <= deciduousPositions;

  private select(places: Iterable<number>): void {
    this.selected = new Set([...places].filter(this.isEnabled));
    this.requestRender();
  }

  private readonly change = (places: Iterable<number>): void => {
    this.select(places);
    this.props.onChange?.(this.toothNos);
  };

  private readonly handleEndChange = (changed: number[]): void => {
    const { onEndChange, endChangeClearAll } = this.props;
    onEndChange?.(this.toothNos, this.numbersOf(changed));
    if (onEndChange && endChangeClearAll) this.select([]);
  };

  private readonly handleClickRuYa = (): void => {
    this.isRuYaMode = !this.isRuYaMode;
    this.change(this.selected);
  };

  private readonly handleCopyTooth = (): void => this.setState({ showCopyView: true });

  private readonly takeCopy = (toothNos: readonly number[] | undefined): void => {
    this.setState({ showCopyView: false });
    if (!toothNos) return;
    this.isRuYaMode = new ToothNosDetailInfo(toothNos).isChildTooth;
    this.change(KivToothUtils.toothNumTransToothSet(toothNos));
  };

  /** A tag that chooses exactly the teeth in a range, or clears them if they are already chosen. */
  private renderRangeTag(text: string, isChosen: boolean, isInRange: (place: number) => boolean): ReactNode {
    return this.renderTag(text, isChosen, () => this.change(isChosen ? [] : toothPlaces.filter(isInRange)));
  }

  private renderTag(text: string, isOn: boolean, onClick: () => void): ReactNode {
    const { baseTag, baseTagTextStyle, tagChecked } = KivToothPanelViewStyleSheet;
    return (
      <KivTag
        text={text}
        continuousClick
        style={{ minWidth: Sizes.dp64, minHeight: Sizes.dp36, ...baseTag, ...(isOn && tagChecked) }}
        textStyle={{ ...baseTagTextStyle, ...(isOn && { color: Colors.white }) }}
        onClick={onClick}
      />
    );
  }

  private renderTopButtonPanel(): ReactNode {
    const { isAll, isTopAll, isBottomAll, topLength, bottomLength } = new ToothNosDetailInfo(this.toothNos);
    return (
      <View style={{ flexDirection: "row", justifyContent: "center", gap: Sizes.dp8 }}>
        {this.renderRangeTag("全口", isAll, () => true)}
        {this.renderRangeTag("上半口", isTopAll && !bottomLength, (place) => place < 30)}
        {this.renderRangeTag("下半口", isBottomAll && !topLength, (place) => place > 30)}
      </View>
    );
  }

  private renderToothPanel(): ReactNode {
    return (
      <ToothChart selected={this.selected} deciduous={this.isRuYaMode} isEnabled={this.isEnabled}>
        <ToothTouchView
          teethCenterPointSet={new Map([...toothCentres].filter(([place]) => this.isEnabled(place)))}
          getSelected={() => this.selected}
          onChange={this.change}
          onEndChange={this.handleEndChange}
        />
      </ToothChart>
    );
  }

  private renderBottomPanel(): ReactNode {
    return (
      <View style={{ flexDirection: "row", justifyContent: "space-between" }}>
        <View>{!!this.props.copyToothNos?.length && this.renderTag("复制牙位", false, this.handleCopyTooth)}</View>
        {!this.props.permanentOnly && this.renderTag("乳牙", this.isRuYaMode, this.handleClickRuYa)}
      </View>
    );
  }

  private renderCopyListView(): ReactNode {
    const { copyToothNos = [] } = this.props;
    const width = commonToothWidth(copyToothNos);
    const menus = copyToothNos.map(
      (toothNos = []) => new MenuItem({ value: toothNos, icon: <ToothCross toothNos={toothNos} width={width} /> }),
    );
    const point = { l_x: Sizes.dp16, l_b: Sizes.dp50 };
    return <KivPopMenu menus={menus} point={point} showArrow={false} onChange={this.takeCopy} />;
  }

  override render(): ReactNode {
    const { hiddenTopPanel, backgroundColor = Colors.keyboardBg, style } = this.props;
    return (
      <View style={{ backgroundColor: Colors.white }}>
        <View
          style={{
            ...KIVStyles.panelTopStyle,
            height: panelHeight,
            ...Sizes.paddingLTRB(Sizes.dp16, Sizes.dp24, Sizes.dp16, Sizes.dp12),
            justifyContent: "space-between",
            backgroundColor,
            ...flattenStyles(style),
          }}
        >
          {!hiddenTopPanel && this.renderTopButtonPanel()}
          {this.renderToothPanel()}
          {this.renderBottomPanel()}
          {this.state.showCopyView && this.renderCopyListView()}
        </View>
      </View>
    );
  }
}

/** The functions must be called while rendering, because the colours change with the theme. */
export const KivToothPanelViewStyleSheet = {
  baseTag: { margin: 0, paddingHorizontal: Sizes.dp8, paddingVertical: Sizes.dp5 },
  get baseTagTextStyle() {
    return TextStyles.t14NT2.copyWith({ color: Colors.t2, lineHeight: Sizes.dp20 });
  },
  get tagChecked() {
    return { backgroundColor: Colors.mainColor };
  },
};

/** The tooth panel as a keyboard, for the input that shows the teeth. */
export class _ToothViewKeyboardView implements KeyboardBuilder {
  constructor(private readonly options: KivToothPanelViewProps) {}

  build(): ReactNode {
    return <KivToothPanelView {...this.options} />;
  }

  keyboardHeight(): number {
    return panelHeight;
  }
}
