/*
 * Lists the chosen goods in a bottom panel, where amounts, units and the number of doses can be
 * changed or goods removed. It works on the bloc of the picking page, so changes count at once and
 * need no handing back. The panel's only answer is whether to go on: true makes the page request
 * the save, and undefined leaves the cashier on the page.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { MinMaxLimitFormat, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { shortSpec } from "@/data/goods/goods-texts";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeFormItemAmountInputView } from "../view/charge-form-item-amount-input-view";
import type { DirectChargeMedicineAddPageBloc } from "./direct-charge-medicine-add-page-bloc";
import { ShoppingCarBar } from "./shopping-car-bar";

interface Props {
  bloc: DirectChargeMedicineAddPageBloc;
}

/** The list of chosen goods, with their amounts. */
export class ShoppingCardExpandDialog extends BaseBlocComponent<DirectChargeMedicineAddPageBloc, Props> {
  /**
   * Used once, to scroll to the focused goods when the panel opens.
   */
  private readonly list = createRef<KivScrollView>();

  constructor(props: Props) {
    super(props);
    this.bloc = props.bloc;
  }

  /** Answers with true if the chosen goods are to be returned. */
  static show(bloc: DirectChargeMedicineAddPageBloc): Promise<true | undefined> {
    return showBottomPanel<true>(<ShoppingCardExpandDialog bloc={bloc} />);
  }

  /**
   * The bloc belongs to the page, which goes on using it after the panel has closed.
   */
  override takeBlocOwnership(): boolean {
    return false;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const { focusGoodsInfo } = this.bloc.currentState;
    // Works because renderPick gives each input the same compareKey as its scrollName. It waits
    // for the mount, as the ref is empty before. Later changes of focus don't scroll from here.
    if (focusGoodsInfo) this.list.current?.scrollChildToVisible(focusGoodsInfo.compareKey());
  }

  private readonly save = (): void => {
    // Popping with true is what show answers with. If the check fails, the panel stays open.
    if (this.bloc.validateForSave()) void KIVNavigator.pop(true);
  };

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { selectedMedicines } = bloc.currentState;
    // Herbs are moved below everything else, so that the doses stand right under the goods they
    // apply to. Within each group the order is kept: herb A, pills B, herb C are shown as B, A, C.
    const herbs = selectedMedicines.filter((goods) => goods.isChineseMedicine);
    const others = selectedMedicines.filter((goods) => !goods.isChineseMedicine);
    // The doses appear only if there is a herb, and the button for clearing only if anything is
    // chosen. The bar gets no onOpen, because its list is already open.
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("已选")}
        <KivScrollView ref={this.list} style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          <View style={{ paddingHorizontal: Sizes.listHorizontalMargin }}>
            {others.map((goods) => this.renderPick(goods))}
            {herbs.map((goods) => this.renderPick(goods))}
            {herbs.length > 0 && this.renderDoses()}
            {selectedMedicines.length > 0 && (
              <KivButton
                text="清空"
                textStyle={TextStyles.t14NR2}
                style={{ alignSelf: "flex-end", height: Sizes.dp44, padding: 0, paddingHorizontal: Sizes.dp8 }}
                onClick={() => bloc.requestDeleteAll()}
              />
            )}
          </View>
        </KivScrollView>
        <ShoppingCarBar state={bloc.currentState} onSave={this.save} />
        <SafeAreaBottomView bottomSafeAreaColor={Colors.white} />
      </View>
    );
  }

  private renderPick(goods: GoodsInfo): ReactNode {
    const { bloc } = this;
    const { currentState: state } = bloc;
    // Without a usage the count stays undefined instead of becoming 0, and the unit is an empty
    // text.
    const { unit = "", count } = state.usageOf(goods) ?? {};
    const key = goods.compareKey();
    // Focus is compared by identity, so focusGoodsInfo must be the very object in
    // selectedMedicines, not a copy. In onChange a chosen unit takes precedence: then only the
    // unit is updated and the changed count is not passed on.
    return (
      <View key={key} style={KIVStyles.bottomLine}>
        <ChargeFormItemAmountInputView
          scrollName={key}
          name={goods.displayName}
          spec={goods.isChineseMedicine ? goods.cMSpec : shortSpec(goods)}
          unitCount={count}
          unit={unit}
          units={goods.sellUnits}
          price={state.priceOf(goods)}
          isFocused={state.focusGoodsInfo === goods}
          actions={[{ text: "删除", isDanger: true, onClick: () => bloc.requestDeleteGoodsItem(goods) }]}
          onChange={(changed, chosen) =>
            chosen ? bloc.requestUpdateGoodsUnit(goods, chosen) : bloc.requestUpdateGoodsCount(goods, changed)
          }
          onFocus={() => bloc.requestChangeFocus(goods, true)}
          onLeftEmpty={(isNought) => {
            // Leaving the field with nought requests a count of 0 explicitly, before the focus is
            // given up.
            if (isNought) bloc.requestUpdateGoodsCount(goods, 0);
            bloc.requestChangeFocus(goods, false);
          }}
        />
      </View>
    );
  }

  /**
   * One number applies to all herbs together. The formatters limit it to whole numbers from 1 to
   * 999.
   */
  private renderDoses(): ReactNode {
    const { bloc } = this;
    return (
      <View style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.bottomLine, minHeight: Sizes.dp48 }}>
        <KivText style={[TextStyles.t16NT2, { flex: 1 }]}>剂数</KivText>
        <CustomInput
          value={String(bloc.currentState.dosageCount)}
          unit="剂"
          selectTextOnFocus
          customKeyboardBuilder={new NumberKeyboardBuilder()}
          formatter={[PrecisionLimitFormatter(0), MinMaxLimitFormat(1, 999)]}
          style={{ width: pxToDp(88) }}
          onChange={(text) => {
            // While the cashier retypes the number, the text can be empty, and Number turns that
            // into 0. Such a step is skipped, so the bloc keeps the last valid number: changing 7
            // to 14 by way of an empty field requests 1 and then 14, but never 0.
            if (Number(text) > 0) bloc.requestUpdateDosageCount(Number(text));
          }}
        />
      </View>
    );
  }
}
