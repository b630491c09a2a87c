import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { keyboardListener } from "@/base-business/native/keyboard-listener";
import { eventBus } from "@/common-base-module/event-bus";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../../base-component";
import { AlphabetKeyboardBuilder } from "../../keyboards/alphabet-keyboard";
import { KivTextInput, type KivTextInputProps } from "../../text-input/kiv-text-input";
import { KivToggleSystemKeyboardPanel } from "../../text-input/panels";
import { pxToDp } from "../../utils/ui-utils";
import { IconFontView } from "../../views/icon-font";
import { KivText } from "../../views/kiv-text";
import { KivScrollView } from "../../views/scroll-view";
import {
  type AcuPointEntry,
  AcuPointRow,
  MedicineNotStockRow,
  MedicineRow,
  NotInStockHeader,
} from "./medicine-search-rows";

export interface MedicineSearchInputProps
  extends Pick<KivTextInputProps, "autoFocus" | "placeholder" | "onFocus" | "onBlur"> {
  onChange?: ((text: string) => void) | undefined;
  /** Covers the empty field with this text while it isn't in use. */
  maskText?: string | undefined;
  /** the results */
  medicineList?: GoodsInfo[] | undefined;
  medicineNotStockList?: GoodsInfo[] | undefined;
  acuPointsList?: AcuPointEntry[] | undefined;
  /** set for employees who may see prices */
  showPrice?: boolean | undefined;
  /** Whether goods without stock, and acupuncture points, can be chosen. */
  canCheckWithoutStock?: boolean | undefined;
  onSelectItem?: ((goods: GoodsInfo) => void) | undefined;
  onSelectAcuItem?: ((point: AcuPointEntry) => void) | undefined;
}

const keyboard = new AlphabetKeyboardBuilder();

/** The search field at the lower end of a page where items are added, with the results above it. */
export class MedicineSearchInput extends BaseComponent<MedicineSearchInputProps> {
  _textInput: KivTextInput | null = null;
  protected _keyboardVisible = false;
  protected _visible = true;
  protected readonly _scrollView = createRef<KivScrollView>();

  protected get getMedicineGroupBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    keyboardListener
      .subscribe(({ visible }) => {
        this._keyboardVisible = visible;
        this._hideIfNeed();
      })
      .addToDisposableBag(this);
    // listen to this too, because the keyboard stays open when another input takes the focus
    eventBus.on("visibleAccessoryView", this._hideIfNeed);
    this.addDisposable({ dispose: () => eventBus.off("visibleAccessoryView", this._hideIfNeed) });
  }

  /**
   * Hides the field while another input uses the keyboard: above it, the field would cover the row that is being
   * edited.
   */
  private readonly _hideIfNeed = (): void => {
    this._visible = !this._keyboardVisible || !!this._textInput?.focused;
    this.requestRender();
  };

  /** the bar between the search field and its keyboard */
  protected renderKeyboardPanel: KivTextInputProps["customPanelBuilder"] = (input) => (
    <KivToggleSystemKeyboardPanel textInput={input} />
  );

  protected _renderMedicineItem(goods: GoodsInfo): ReactNode {
    const { showPrice, onSelectItem } = this.props;
    return (
      <MedicineRow key={goods.scrollKey} goods={goods} showPrice={showPrice} onClick={() => onSelectItem?.(goods)} />
    );
  }

  protected renderMedicineNotStockItem(goodInfo: GoodsInfo, index: number): ReactNode {
    const { canCheckWithoutStock, onSelectItem } = this.props;
    const choose = canCheckWithoutStock ? () => onSelectItem?.(goodInfo) : undefined;
    return <MedicineNotStockRow key={`n${index}`} goods={goodInfo} onClick={choose} />;
  }

  protected renderAcuPointItem(acuPointsItem: AcuPointEntry, index: number): ReactNode {
    const { canCheckWithoutStock, onSelectAcuItem } = this.props;
    const choose = canCheckWithoutStock ? () => onSelectAcuItem?.(acuPointsItem) : undefined;
    return <AcuPointRow key={`a${index}`} point={acuPointsItem} onClick={choose} />;
  }

  protected renderMedicineGroup(): ReactNode {
    const { medicineList = [], medicineNotStockList = [], acuPointsList = [] } = this.props;
    if (medicineList.length + medicineNotStockList.length + acuPointsList.length === 0) return null;
    return (
      <KivScrollView
        ref={this._scrollView}
        // the last row is half visible, to show that there are more
        style={{ maxHeight: pxToDp(270), backgroundColor: this.getMedicineGroupBackgroundColor, ...KIVStyles.topLine }}
        // hides the line below the last row, because the search field draws one there
        contentContainerStyle={{ marginBottom: -Sizes.dp1 }}
      >
        {medicineList.map((goods) => this._renderMedicineItem(goods))}
        {medicineNotStockList.length > 0 && <NotInStockHeader />}
        {medicineNotStockList.map((goods, index) => this.renderMedicineNotStockItem(goods, index))}
        {acuPointsList.map((point, index) => this.renderAcuPointItem(point, index))}
      </KivScrollView>
    );
  }

  private readonly _onChange = (text: string): void => {
    this.requestRender();
    this.props.onChange?.(text);
  };

  private renderInputMask(): ReactNode {
    const { maskText } = this.props;
    if (!maskText || this._textInput?.focused || this._textInput?.value) return null;
    return (
      <View
        style={{
          position: "absolute",
          top: 0,
          right: 0,
          bottom: 0,
          left: 0,
          pointerEvents: "none",
          ...KIVStyles.centerChild,
          flexDirection: "row",
          gap: Sizes.dp4,
          borderRadius: Sizes.dp4,
          backgroundColor: Colors.whiteSmoke,
        }}
      >
        <IconFontView name="Plus" size={Sizes.dp16} color={Colors.mainColor} />
        <KivText style={TextStyles.t16NM}>{maskText}</KivText>
      </View>
    );
  }

  override render(): ReactNode {
    const { autoFocus, placeholder, onFocus, onBlur } = this.props;
    return (
      // hidden but not removed, so that the page can still give it the focus
      <View style={this._visible ? undefined : { height: 0, overflow: "hidden" }}>
        {this.renderMedicineGroup()}
        <View
          style={{
            ...KIVStyles.topLine,
            paddingHorizontal: Sizes.listHorizontalMargin,
            paddingVertical: Sizes.dp8,
            backgroundColor: Colors.white,
          }}
        >
          <View
            style={{
              ...KIVStyles.rowAlignCenter,
              height: Sizes.dp36,
              gap: Sizes.dp8,
              paddingHorizontal: Sizes.dp10,
              borderRadius: Sizes.dp4,
              backgroundColor: Colors.whiteSmoke,
            }}
          >
            <IconFontView name="Search" size={Sizes.dp20} color={Colors.T4} />
            <KivTextInput
              ref={(input) => {
                this._textInput = input;
              }}
              autoFocus={autoFocus}
              placeholder={placeholder}
              returnKeyType="search"
              style={{ ...TextStyles.t16NT1, flex: 1, height: "100%" }}
              customKeyboardBuilder={keyboard}
              customPanelBuilder={this.renderKeyboardPanel}
              onFocus={() => {
                this.requestRender();
                onFocus?.();
              }}
              onBlur={(...end) => {
                this.requestRender();
                onBlur?.(...end);
              }}
              onChangeText={this._onChange}
            />
            {this.renderInputMask()}
          </View>
        </View>
      </View>
    );
  }
}

/** A `MedicineSearchInput` with the button to switch keyboards above the results. */
export class KivMedicineSearchInput extends MedicineSearchInput {
  protected override renderKeyboardPanel: KivTextInputProps["customPanelBuilder"] = undefined;

  protected override renderMedicineGroup(): ReactNode {
    const { _textInput: input } = this;
    return (
      <View style={{ backgroundColor: Colors.keyboardBg }}>
        {(!input?.value || input.forceUseSystemKeyboard) && <KivToggleSystemKeyboardPanel textInput={input} />}
        {super.renderMedicineGroup()}
      </View>
    );
  }
}
