/*
 * Builds the form rows for what arrived of one goods: quantity, price, batch and dates, either
 * editable or only to be read. The rows keep no values of their own: they show the delivery they
 * are given and report changes to the editor, whose next delivery has to be drawn again. Faults
 * are marked only on request, while the warning about the expiry date is shown regardless. The
 * total is calculated on each drawing and can't be entered.
 */
import { type HostNode, View } from "@host";
import { addYears } from "date-fns";
import { type ReactNode, useRef } from "react";
import { TouchArea } from "@/base-ui/buttons/touch-area";
import { TimePicker } from "@/base-ui/pickers/time-picker";
import { choiceRow, readRow, textRow } from "@/base-ui/settings/form-rows";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { LengthLimitingTextInputFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { OverlayTips } from "@/base-ui/toast/overlay-tips";
import { pxToDp, UIUtils } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivView } from "@/base-ui/views/kiv-view";
import { NumberStepperInputView } from "@/base-ui/widgets/medicine/number-stepper-input-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { multiply } from "@/data/goods/quantities";
import { InventoryConst } from "@/inventory/data/inventory-codes";
import { countDecimals } from "@/inventory/data/stock-count-format";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicineSellUnitSelectButton } from "@/views/charge/medicine-sell-unit-select-button";
import { costText } from "../stock-in-line-view";
import { type Delivery, type DeliveryEditor, deliveryFaults, expiryWarning, isCountedWhole } from "./line-rules";

/**
 * With showErrorHint off, missing or wrong values stay unmarked, so a form that was just opened
 * isn't full of errors.
 */
interface Options {
  goods: GoodsInfo | undefined;
  showErrorHint: boolean;
  editor: DeliveryEditor;
}

/**
 * The product is formed from the unrounded price and only then formatted: 3 units at 2.5 give 7.5.
 */
const totalOf = ({ useCount, costPrice }: Delivery) => costText(multiply(useCount, costPrice));

/** Rows for quantity, price, batch and dates. Also used while a new goods is created. */
export function deliveryRows(delivery: Delivery, { goods, showErrorHint, editor }: Options): ReactNode[] {
  // Carries only the members that changed. Quantity and unit don't come this way; the editor has
  // separate requests for them.
  const onChange = (changes: Delivery) => void editor.requestUpdateDelivery(changes);
  const { useCount, useUnit, costPrice, batchNumber, productionTime, expiredTime } = delivery;
  const faults = showErrorHint ? deliveryFaults(delivery) : {};
  const warning = expiryWarning(delivery);
  const pickProduction = async () => {
    // Today is the latest day that can be picked, since goods can't have been produced in the
    // future.
    const day = await TimePicker.show(productionTime, { maxDate: new Date() });
    if (day) onChange({ productionTime: day });
  };
  const pickExpiry = async () => {
    // Opens at the present expiry date, else two years after the production date, else two years
    // from today. That is merely where the picker starts: nothing is stored unless a day is
    // picked.
    const day = await TimePicker.show(expiredTime ?? addYears(productionTime ?? new Date(), 2));
    if (day) onChange({ expiredTime: day });
  };
  // The quantity's border marks a fault in either the number or the unit, because both share one
  // row. An emptied number field reports NaN, which is turned into undefined so that it counts as
  // missing. Units that are counted whole allow no decimals; for others the goods and the unit
  // decide how many. The batch number is trimmed, so that stray spaces don't make it a different
  // one.
  return [
    <ListSettingItem
      key="count"
      title="入库数量"
      starTitle
      showErrorBorder={!!(faults.useCount ?? faults.useUnit)}
      contentStyle={{ paddingVertical: 0 }}
      contentBuilder={() => (
        <View style={{ ...KIVStyles.rowAlignCenter, justifyContent: "flex-end", gap: Sizes.dp8 }}>
          <NumberStepperInputView
            value={useCount}
            style={{ width: pxToDp(160) }}
            minCount={0}
            maxCount={InventoryConst.maxStockItemNum}
            floatPrecisionLength={isCountedWhole(goods, useUnit) ? 0 : countDecimals(goods, useUnit)}
            onChanged={(count) => void editor.requestUpdateUseNum(Number.isNaN(count) ? undefined : count)}
          />
          <MedicineSellUnitSelectButton
            unit={useUnit}
            units={goods?.stockInUnits ?? []}
            onUnitSelected={(unit) => void editor.requestUpdateUseUnit(unit)}
          />
        </View>
      )}
    />,
    <ListSettingNumberItem
      key="price"
      title={useUnit ? `进价/${useUnit}` : "进价"}
      starTitle
      value={costPrice}
      unit="元"
      error={faults.costPrice}
      formatter={[PrecisionLimitFormatter(5), LengthLimitingTextInputFormatter(10)]}
      onChanged={(price) => onChange({ costPrice: price })}
    />,
    <ListSettingItem key="total" title="金额" content={totalOf(delivery)} contentStyle={{ alignItems: "flex-end" }} />,
    textRow("生产批号", batchNumber, (text) => onChange({ batchNumber: text.trim() }), { maxLength: 30 }),
    choiceRow("生产日期", TimeUtils.formatDate(productionTime), () => void pickProduction()),
    <ListSettingItem
      key="expiry"
      title="效期"
      content={TimeUtils.formatDate(expiredTime)}
      contentHint="请选择"
      showErrorBorder={!!faults.expiredTime}
      endIcon={() => warning && <ExpiryWarning text={warning} />}
      itemStyle={ListSettingItemStyle.expandIcon}
      onClick={() => void pickExpiry()}
    />,
  ];
}

/** The same rows for a line that can't be changed. */
export function readDeliveryRows(delivery: Delivery): ReactNode[] {
  // A missing quantity reads as 0 and a missing unit as nothing, so the texts never contain
  // "undefined".
  const { useCount = 0, useUnit = "", costPrice, batchNumber, productionTime, expiredTime } = delivery;
  return [
    readRow("入库数量", `${useCount}${useUnit}`),
    readRow("进价", `${costText(costPrice)}/${useUnit}`),
    readRow("金额", totalOf(delivery)),
    readRow("生产批号", batchNumber),
    readRow("生产日期", TimeUtils.formatDate(productionTime)),
    readRow("效期", TimeUtils.formatDate(expiredTime)),
  ];
}

/**
 * A component of its own because it needs a hook, which the plain function deliveryRows shouldn't
 * call.
 */
function ExpiryWarning({ text }: { text: string }): ReactNode {
  const icon = useRef<HostNode>(null);
  const showTip = async () => {
    // Measured at the tap, since the row may have been scrolled since it was drawn. If measuring
    // fails, no tip appears.
    const layout = await UIUtils.measureInWindow(icon.current).catchIgnore();
    const look = { backgroundColor: Colors.black, hideBorder: true, textStyle: TextStyles.t14NW };
    if (layout) await OverlayTips.show(text, layout, { ...look, arrowSize: Sizes.dp10, borderRadius: Sizes.dp4 });
  };
  // The ref is on the inner view, so the tip is placed by the icon and not by the larger area that
  // takes the tap.
  return (
    <KivView airTestKey="效期提醒" onClick={() => void showTip()}>
      <TouchArea width={Sizes.dp16} height={Sizes.dp16} />
      <View ref={icon}>
        <IconFontView name="information" size={Sizes.dp16} color={Colors.Y2} />
      </View>
    </KivView>
  );
}
