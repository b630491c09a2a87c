/*
 * Shows one herb with its notes, price and amount, and passes what is typed to the bloc. The cell
 * turns the state into plain texts and gives them to the memoised `Herb`, which reaches back
 * through the cell's refs and bound functions. Props of `Herb` are compared by identity, so they
 * have to stay primitives or lasting objects: a fresh object or inline function among them would
 * have each herb drawn again with each key.
 */
import { type Style, View } from "@host";
import { createRef, memo, type ReactNode, type RefObject } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { type LineOperation, StockNotEnoughTextView } from "@/base-ui/widgets/medicine/stock-not-enough-text-view";
import { StockInfo } from "@/data/goods/goods-stock";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { amountOf, dispensedOf } from "@/data/medicine/herb-amount";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { FontSizes, TextStyles } from "@/theme/text-styles";
import { isMissing, missingHerb, nameOf } from "../../orders/line-texts";
import { PrescriptionFormItemCell, type PrescriptionFormItemCellProps } from "./prescription-form-item-cell";

interface Props extends PrescriptionFormItemCellProps {
  /** Only one column leaves room for prices. */
  columnCount: 1 | 2;
}

interface HerbProps {
  /** always the same object, so that the memoised view isn't drawn again */
  cell: PrescriptionChineseFormItemCell;
  name: string;
  /**
   * Empty when no amount is given; 0 is shown as "0".
   */
  amount: string;
  unit: string | undefined;
  /** how it is decocted, and its kind if that differs from the others */
  note: string;
  /**
   * Empty when prices are hidden or there are two columns.
   */
  price: string;
  /** why the stock isn't sufficient */
  shortage: string | undefined;
  /** whether the clinic doesn't have it at all */
  isUnknown: boolean;
  columnCount: 1 | 2;
}

/**
 * Two herbs take 80% of a row and grow to fill it, while a third would need 120% and wraps. With
 * 50% the space between the columns would already push the second one down.
 */
const halfWidth: Style = { flexGrow: 1, flexBasis: "40%" };
const fullWidth: Style = { flexBasis: "100%" };

/** The herbs share one view that wraps: a view around each row and cell would be drawn again with each key. */
export const herbWidth = (columnCount: 1 | 2): Style => (columnCount === 2 ? halfWidth : fullWidth);

const amountFormat = [NumberOnlyFormatter(), PrecisionLimitFormatter(2)];

const Herb = memo(function Herb({
  cell,
  name,
  amount,
  unit,
  note,
  price,
  shortage,
  isUnknown,
  columnCount,
}: HerbProps): ReactNode {
  // The stock view is drawn even when nothing is short, because it also holds the operations that
  // a tap on the name opens.
  return (
    <View
      scrollName={cell.props.formItem.keyId}
      style={{ ...KIVStyles.rowAlignCenter, ...herbWidth(columnCount), minHeight: Sizes.dp48, gap: Sizes.dp8 }}
    >
      <KivView style={{ flex: 1, minHeight: Sizes.dp48, justifyContent: "center" }} onClick={cell.showOperations}>
        <KivText style={TextStyles.t16NT1} numberOfLines={1}>
          {name}
        </KivText>
        <View style={{ flexDirection: "row", flexWrap: "wrap", columnGap: Sizes.dp4 }}>
          {note ? <KivText style={TextStyles.t14NT3.copyWith({ fontSize: FontSizes.size12 })}>{note}</KivText> : null}
          <StockNotEnoughTextView
            ref={cell.stockNotEnoughView}
            goodsStock={new StockInfo(shortage === undefined, shortage)}
            text={isUnknown ? missingHerb : undefined}
            hasOtherOperate
            tipContent={cell.createActionBtn()}
          />
        </View>
      </KivView>
      {price ? <KivText style={TextStyles.t14NT2}>{price}</KivText> : null}
      <CustomInput
        ref={cell.input}
        value={amount}
        unit={unit}
        formatter={amountFormat}
        customKeyboardBuilder={new NumberKeyboardBuilder()}
        style={{ width: pxToDp(76) }}
        onChange={cell._changeChineseMedicineAmount}
        onBlur={cell.goOn}
      />
    </View>
  );
});

/** A herb with its amount for one dose. A tap on its name offers what else can be done with it. */
export class PrescriptionChineseFormItemCell extends PrescriptionFormItemCell<Props> {
  readonly input: RefObject<CustomInput | null> = createRef();
  readonly stockNotEnoughView: RefObject<StockNotEnoughTextView | null> = createRef();

  /**
   * The amount is the only box of a herb, so it gets the focus; before the input is drawn nothing
   * happens.
   */
  protected override validInput(): void {
    this.input.current?._textInput?.focus();
  }

  /**
   * An arrow property keeps `this` when `Herb` passes it on as a bare handler; the same goes for
   * the two below.
   */
  readonly showOperations = (): void => {
    void this.stockNotEnoughView.current?.showOperateTip();
  };

  /**
   * Hands over the text as typed, an empty one included.
   */
  readonly _changeChineseMedicineAmount = (amount: string): void => {
    this.bloc.requestUpdateChineseMedicineAmount(this.props.formItem, amount);
  };

  /** After a new herb is filled in, continues with the next one. */
  readonly goOn = (amount: string): void => {
    const { bloc } = this;
    // Only the herb being filled in leads on to the search; leaving the box of another one does
    // nothing. "12" moves the focus to the search field, while an empty amount ends the line
    // without that.
    if (bloc.currentState.currentFocusItem === this.props.formItem) bloc.requestContinueSearch(amount !== "");
  };

  /**
   * `Herb` calls this while it is drawn. The decocting entry stays up to date because
   * `specialRequirement` is also part of `note`, so changing it draws the menu again.
   */
  createActionBtn(): LineOperation[] {
    const { bloc } = this;
    const { formItem } = this.props;
    return [
      formItem.specialRequirement
        ? { text: "取消煎法", handleClick: () => bloc.requestDeleteWesternRemark(formItem) }
        : { text: "煎法", handleClick: () => bloc.requestSelectChineseMedicineBoilMethod(formItem) },
      { text: "处方类型", handleClick: () => bloc.requestSelectPrescriptionType() },
      { text: "删除", handleClick: this.deleteItem },
    ];
  }

  /**
   * The order matters: a missing herb is reported first, even if the patient provides it. Herbs
   * that are self-provided or come from an outside pharmacy don't depend on the clinic's stock, so
   * `undefined` means there is nothing to warn of. The remaining ones are checked with the number
   * of doses.
   */
  private stock(): StockInfo | undefined {
    const { formItem: item } = this.props;
    const { chineseForm, doseCount } = this.bloc.currentState;
    const isOutside = !!chineseForm?.vendorId;
    if (isMissing(item)) return new StockInfo(false, `${isOutside ? "药房" : "诊所"}没有此药，不能收费`);
    if (item.isSelfProvided || isOutside) return undefined;
    return item.goodsInfo?.stockInfo(item.unit, dispensedOf(item), doseCount);
  }

  override render(): ReactNode {
    const { formItem: item, columnCount } = this.props;
    const { currentState: state } = this.bloc;
    const amount = amountOf(item)?.grams;
    const stock = this.stock();
    const kind = ChineseMedicineSpecType.typeFromName(item.cMSpec);
    // False for a herb of the prescription's own kind, so only exceptions are labelled. An empty
    // `cMSpec` is tested apart, since `typeFromName` could otherwise give a herb without a stated
    // kind a label.
    const otherKind =
      !!item.cMSpec && kind !== state.chineseMedicineSpecType && ChineseMedicineSpecType.displayNames()[kind];
    // A shortage without an explanation becomes an empty text, not `undefined`: `Herb` takes only
    // `undefined` to mean that the stock suffices.
    return (
      <Herb
        cell={this}
        name={nameOf(item)}
        amount={amount === undefined ? "" : String(amount)}
        unit={item.unit}
        note={joinTexts([otherKind, item.specialRequirement], " ")}
        price={state.showGoodPrice && columnCount === 1 ? KIVUtils.formatPrice(state.priceOf(item)) : ""}
        columnCount={columnCount}
        isUnknown={isMissing(item)}
        shortage={stock && !stock.stockEnough ? (stock.tips ?? "") : undefined}
      />
    );
  }
}
