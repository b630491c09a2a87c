/*
 * Draws one charge line of the refund list with its check mark, title, note and quantity. It holds
 * no state: the parent passes in the selection and the count, and gets clicks and typed quantities
 * back through callbacks. The limits come from the helpers in refund-lines, and the note tells why
 * a line is locked, what was carried out, or that less than the billed quantity can come back.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { MinMaxLimitFormat } from "@/base-ui/text-input/formatters";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { NumberUtils } from "@/common-base-module/number-utils";
import { shortSpec } from "@/data/goods/goods-texts";
import { stockedTypes } from "@/data/goods/goods-types";
import { countFormat } from "@/data/goods/quantities";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChargeCheckMark } from "@/views/charge/charge-medicine-list-item";
import { MedicineTitle } from "@/views/medicine-title";
import { ChargeFormItemStatus } from "../data/charge-codes";
import type { ChargeFormItem } from "../data/charge-records";
import { ExecuteChargeStatusView } from "../view/execute-charge-status-view";
import { executedOf, isCounted, mostOf } from "./refund-lines";

interface ChargeMedicineRefundListItemProps {
  item: ChargeFormItem;
  isChecked: boolean;
  /** Whether the line can be refunded. */
  isCanCheckbox: boolean;
  /** Whether sheets can only be refunded completely. */
  isWholeSheetOperateEnabled: boolean;
  /** how many are refunded */
  count: number;
  /** of a herb of which fewer doses come back than of others */
  doses?: number | undefined;
  /** missing if only whole doses can be refunded */
  onChangeCount?: ((count: number | undefined) => void) | undefined;
  /**
   * Called only while the line is free to choose; a locked row has no click handler.
   */
  onClick(): void;
}

/** Why a paid line can't be chosen. */
function reasonOf({ canRefund, status, productType, isPackage }: ChargeFormItem): string | undefined {
  // A refunded line needs no reason, as its status is passed to the title.
  if (canRefund || status === ChargeFormItemStatus.refunded) return undefined;
  // Package deals get the pharmacy text whatever they contain.
  return isPackage || stockedTypes.includes(productType!) ? "已发药，需先退药" : "暂不能退费";
}

/** A line that can be refunded completely or in part. */
export function ChargeMedicineRefundListItem(props: ChargeMedicineRefundListItemProps): ReactNode {
  // The quantity is an input only for a chosen, free line that has onChangeCount and passes
  // isCounted. There a count of 0 is shown as an empty field, and an empty text or 0 is reported
  // as undefined. Otherwise it is plain text: the count if the line is chosen, else the whole
  // billed quantity.
  const { item, isChecked, isCanCheckbox, isWholeSheetOperateEnabled, count, doses, onChangeCount, onClick } = props;
  const { canRefund, goodsInfo, unitCount = 0 } = item;
  const most = mostOf(item);
  const unit = item.displayUnit || "次";
  // In whole-sheet mode a refundable line keeps its normal text colours but is locked, without
  // click or input.
  const isFree = isCanCheckbox && !isWholeSheetOperateEnabled;
  const reason = reasonOf(item);
  // Adds nothing when everything can come back: with unitCount 10, a limit of 6 gives 可退6 and the
  // unit, a limit of 10 gives false. A number of doses takes precedence.
  const rest = canRefund && (doses ? `可退${doses}剂` : most < unitCount && `可退${most}${unit}`);
  // explains why the suggested quantity is lower than the possible one
  const executed = executedOf(item);
  // Package deals are counted in their own unit, other lines in times.
  const done = executed > 0 && `已执行${executed}${item.isPackage ? unit : "次"}`;
  // A reason replaces both other parts, since a limit means nothing on a line that can't be
  // refunded.
  const note = joinTexts([item.teethText, ...(reason ? [reason] : [done, rest])]);
  return (
    <KivView
      airTestKey={item.displayName}
      style={{ ...KIVStyles.rowAlignCenter, minHeight: Sizes.dp44, paddingVertical: Sizes.dp4, gap: Sizes.dp12 }}
      onClick={isFree ? onClick : undefined}
    >
      <ChargeCheckMark isChecked={isChecked} isLocked={!isFree} />
      <View style={{ flex: 1 }}>
        <MedicineTitle
          name={item.displayName}
          spec={goodsInfo && !item.isChineseMedicine && shortSpec(goodsInfo)}
          nameStyle={isCanCheckbox ? TextStyles.t16NT1 : TextStyles.t16NT3}
        >
          {item.isShowDeductTag && item.status === ChargeFormItemStatus.charged ? (
            <StatusTag text="抵扣" color={Colors.Y2} />
          ) : (
            <ExecuteChargeStatusView chargeStatus={item.status} />
          )}
        </MedicineTitle>
        {note ? <KivText style={TextStyles.t14NT3}>{note}</KivText> : null}
      </View>
      {isChecked && isFree && onChangeCount && isCounted(item) ? (
        <CustomInput
          value={count ? String(count) : ""}
          unit={unit}
          placeholder="数量"
          selectTextOnFocus
          customKeyboardBuilder={new NumberKeyboardBuilder()}
          formatter={[countFormat({ goods: goodsInfo, unit: item.unit, held: most }), MinMaxLimitFormat(0, most)]}
          style={{ width: pxToDp(88) }}
          onChange={(text) => onChangeCount(Number(text) || undefined)}
        />
      ) : (
        <KivText style={isCanCheckbox ? TextStyles.t16NT2 : TextStyles.t16NT3}>
          {NumberUtils.formatMaxFixed(isChecked ? count : unitCount) + unit}
        </KivText>
      )}
    </KivView>
  );
}
