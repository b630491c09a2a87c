import { View } from "@host";
import { memo, type ReactNode } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivToothView } from "@/base-ui/widgets/tooth/kiv-tooth-view";
import { NumberUtils } from "@/common-base-module/number-utils";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { ChargeForm, ChargeFormItem } from "../data/charge-records";
import type { State } from "../sheet/bloc/charge-invoice-page-bloc";
import { lineActions } from "../sheet/page/line-actions";
import { lineFacts } from "../sheet/page/line-facts";
import { ChargeFormItemAmountInputView } from "../view/charge-form-item-amount-input-view";
import type { ChargeInvoiceEditViewBloc } from "./charge-invoice-edit-view-bloc";
import { canCopyToothList, hasTeeth } from "./teeth";

/** All that a line shows. Records change in place, so what can change of them stands beside them. */
export function saleLineFacts(state: State, form: ChargeForm, item: ChargeFormItem) {
  const { amount, ...facts } = lineFacts(state, form, item);
  const isFocused = state.focusMedicineItem === item;
  return {
    ...facts,
    ...{ unitCount: item.unitCount, unit: item.displayUnit, isFocused },
    ratio: item.totalPriceRatioPercent ?? 100,
    canBargain: state.canBargainLines,
    teeth: hasTeeth(form) && (isFocused || item.toothNos?.length) ? (item.toothNos ?? []).join() : undefined,
  };
}

type Props = ReturnType<typeof saleLineFacts> & {
  bloc: ChargeInvoiceEditViewBloc;
  item: ChargeFormItem;
  toothWidth: number;
};

/** A line of a sale. The one in use also shows what else can be done with it. */
export const SaleLine = memo(function SaleLine(props: Props): ReactNode {
  const { bloc, item, ratio, canBargain, teeth, toothWidth, ...line } = props;
  return (
    <ChargeFormItemAmountInputView
      {...line}
      actions={lineActions(bloc, item)}
      scrollName={item.compareKey()}
      units={item.goodsInfo?.sellUnits ?? []}
      onChange={(unitCount, unit) => bloc.requestMedicineCountChange(item, unitCount, unit)}
      onFocus={() => bloc.requestChangeFocusMedicineItem(item, true)}
      onLeftEmpty={() => bloc.requestChangeFocusMedicineItem(item, false)}
    >
      {canBargain && line.isFocused && (
        <View style={{ ...KIVStyles.rowAlignCenter, height: Sizes.dp44, gap: Sizes.dp8 }}>
          <NumberField
            title="折扣"
            unit="%"
            value={NumberUtils.formatMaxFixed(ratio)}
            onChanged={(discount) => bloc.requestChangeDiscount(item, discount)}
          />
          <NumberField
            title="总价"
            value={KIVUtils.formatPrice(line.price)}
            onChanged={(price) => bloc.requestChangeTotalPrice(item, price)}
          />
        </View>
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

interface NumberFieldProps {
  title: string;
  value: string;
  unit?: string;
  /** Another number was left in the field. */
  onChanged: (value: number) => void;
}

const NumberField = ({ title, value, unit, onChanged }: NumberFieldProps): ReactNode => (
  <>
    <KivText style={TextStyles.t14NT2}>{title}</KivText>
    <CustomInput
      value={value}
      unit={unit}
      selectTextOnFocus
      customKeyboardBuilder={new NumberKeyboardBuilder()}
      formatter={[NumberOnlyFormatter(), PrecisionLimitFormatter(2)]}
      style={{ width: pxToDp(88), marginRight: Sizes.dp12 }}
      onBlur={(text) => {
        if (text !== "" && Number(text) !== Number(value)) onChanged(Number(text));
      }}
    />
  </>
);
