/*
 * Shows one line of a sale and passes what the cashier enters to the bloc. The values to show are
 * first read from the records, and the memoised component is then drawn again only if one of its
 * props differs. Since the record stays the same object when it changes, a change is noticed only
 * through those values. The component itself writes nothing to the record; each input goes to the
 * bloc together with it.
 */
import { View } from "@host";
import { memo, type ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivToothView } from "@/base-ui/widgets/tooth/kiv-tooth-view";
import { typedForSale } from "@/data/medicine/herb-amount";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ChargeForm, ChargeFormItem } from "../data/charge-records";
import type { State } from "../sheet/bloc/charge-invoice-page-bloc";
import { lineActions } from "../sheet/page/line-actions";
import { lineFacts } from "../sheet/page/line-facts";
import { ChargeFormItemAmountInputView } from "../view/charge-form-item-amount-input-view";
import { LinePriceFields } from "../view/line-price-fields";
import type { ChargeInvoiceEditViewBloc } from "./charge-invoice-edit-view-bloc";
import { canCopyToothList, hasTeeth } from "./teeth";

/** Everything that a line shows, as plain values, because the records are changed in place. */
export function saleLineFacts(state: State, form: ChargeForm, item: ChargeFormItem) {
  // `amount` is taken out because the line shows the result of typedForSale as its count instead.
  const { amount, ...facts } = lineFacts(state, form, item);
  // Compares by identity, so the state has to hold the very record that is in the form.
  const isFocused = state.focusMedicineItem === item;
  // The teeth are joined because an array changed in place would look the same to memo: [11, 12]
  // becomes "11,12". A focused line without teeth gives an empty string, an unfocused one
  // undefined.
  return {
    ...facts,
    unitCount: typedForSale(item),
    unit: item.displayUnit,
    isFocused,
    ratio: item.totalPriceRatioPercent ?? 100,
    // the price of herbs is only changed for the whole formula
    isHerbal: form.isChinesePrescription,
    canBargain: state.canBargainItem(item) && !form.isChinesePrescription,
    teeth: hasTeeth(form) && (isFocused || item.toothNos?.length) ? (item.toothNos ?? []).join() : undefined,
  };
}

/**
 * Follows the return type of saleLineFacts, so a value added there becomes a required prop here.
 */
type Props = ReturnType<typeof saleLineFacts> & {
  bloc: ChargeInvoiceEditViewBloc;
  item: ChargeFormItem;
  toothWidth: number;
};

/** A line of a sale. The one in use also shows what else can be done with it. */
export const SaleLine = memo(function SaleLine(props: Props): ReactNode {
  // What isn't named here stays in `line` and is spread onto the amount input. A new fact meant
  // for this component alone has to be taken out here.
  const { bloc, item, ratio, isHerbal, canBargain, teeth, toothWidth, ...line } = props;
  // The price fields need both the permission and the focus. The row for teeth is tested against
  // undefined, because an empty string means that teeth can be entered but none are chosen yet.
  return (
    <ChargeFormItemAmountInputView
      {...line}
      actions={lineActions(bloc, item, !isHerbal)}
      scrollName={item.compareKey()}
      units={item.goodsInfo?.sellUnits ?? []}
      goods={item.goodsInfo}
      onChange={(unitCount, unit) => bloc.requestMedicineCountChange(item, unitCount, unit)}
      onFocus={() => bloc.requestChangeFocusMedicineItem(item, true)}
      onLeftEmpty={() => bloc.requestChangeFocusMedicineItem(item, false)}
    >
      {canBargain && line.isFocused && (
        <LinePriceFields
          ratio={ratio}
          price={line.price}
          onDiscountChanged={(discount) => bloc.requestChangeDiscount(item, discount)}
          onTotalPriceChanged={(price) => bloc.requestChangeTotalPrice(item, price)}
        />
      )}
      {teeth !== undefined && (
        <View style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp44, gap: Sizes.dp12 }}>
          <KivText style={TextStyles.t14NT2}>牙位</KivText>
          <KivToothView
            toothNos={item.toothNos ?? []}
            width={toothWidth}
            copyToothNos={canCopyToothList(bloc.currentState.detailData)}
            onChange={(toothNos) => bloc.requestModifyGoodsToothNos(item, toothNos)}
          />
        </View>
      )}
    </ChargeFormItemAmountInputView>
  );
});
