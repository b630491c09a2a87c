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
  /** chosen at the beginning; later ones come through `asyncToothList` */
  toothNos?: readonly number[] | undefined;
  /** lists already in use, to take one of them over */
  copyToothNos?: readonly (readonly number[] | undefined)[] | undefined;
  /** with every change: all chosen teeth */
  onChange?: ((toothNos: number[]) => void) | undefined;
  /** once the finger has left the chart: all chosen teeth, and those that it has changed */
  onEndChange?: ((toothNos: number[], changed: number[]) => void) | undefined;
  /** Begin with no teeth after each `onEndChange`. */
  endChangeClearAll?: boolean | undefined;
  hiddenTopPanel?: boolean | undefined;
  /** for records that can't hold deciduous teeth */
  permanentOnly?: boolean | undefined;
  backgroundColor?: string | undefined;
  style?: StyleProp;
}

const panelHeight = pxToDp(428);
/** Lower than the keyboard: the room above the switches gives way, so that the last row stays off the screen's edge. */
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
  /** The deciduous teeth are chosen from. */
  private isRuYaMode = new ToothNosDetailInfo(this.props.toothNos).isChildTooth;
  /** places of the chosen teeth, in either mode */
  private selected = KivToothUtils.toothNumTransToothSet(this.props.toothNos);

  /** Follows teeth that the owner has changed by other means, and doesn't tell them back. */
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

  /** Chooses these teeth and no others; when it is just these, none. */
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

/** Read while drawing: the colours follow the theme. */
export const KivToothPanelViewStyleSheet = {
  baseTag: { margin: 0, paddingHorizontal: Sizes.dp8, paddingVertical: Sizes.dp5 },
  get baseTagTextStyle() {
    return TextStyles.t14NT2.copyWith({ color: Colors.t2, lineHeight: Sizes.dp20 });
  },
  get tagChecked() {
    return { backgroundColor: Colors.mainColor };
  },
};

/** The panel as the keyboard of the field that shows the teeth. */
export class _ToothViewKeyboardView implements KeyboardBuilder {
  constructor(private readonly options: KivToothPanelViewProps) {}

  build(): ReactNode {
    return <KivToothPanelView {...this.options} />;
  }

  keyboardHeight(): number {
    return panelHeight;
  }
}
