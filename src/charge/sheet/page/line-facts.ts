import { NumberUtils } from "@/common-base-module/number-utils";
import { packageChildrenDisplay, shortSpec } from "@/data/goods/goods-texts";
import { joinTexts } from "@/outpatient/data/usage-text";
import { Colors } from "@/theme/colors";
import { ChargeFormItemStatus, ChargeStatus } from "../../data/charge-codes";
import type { ChargeForm, ChargeFormItem } from "../../data/charge-records";
import type { ChargeMedicineListItemProps } from "../../view/charge-medicine-list-item";
import type { State } from "../bloc/charge-invoice-page-bloc";
import { isSelected } from "../bloc/sheet-state";

// What the rows of a charge sheet say.

type Facts = Pick<ChargeMedicineListItemProps, "name" | "spec" | "amount" | "price" | "tag" | "tagColor" | "note">;

export function lineFacts(state: State, form: ChargeForm | undefined, item: ChargeFormItem): Facts {
  const { goodsInfo, displayUnit, unitCount = 0, doseCount = 1 } = item;
  const [tag, tagColor] = markOf(state, form, item) ?? [];
  return {
    name: item.displayName,
    spec: goodsInfo && shortSpec(goodsInfo),
    amount: NumberUtils.formatMaxFixed(unitCount * doseCount) + (displayUnit || "次"),
    price: item.isSelfProvided ? 0 : item._displayTotalPrice,
    ...{ tag, tagColor },
    note: noteOf(item),
  };
}

/** Who carries it out, and what is to be heeded. */
function noteOf(item: ChargeFormItem): string {
  const { doctorName, nurseName, remark, specialRequirement, goodsInfo, isRegistration } = item;
  const people = isRegistration ? [] : [doctorName, nurseName];
  const parts = item.isPackage && goodsInfo ? packageChildrenDisplay(goodsInfo) : "";
  return joinTexts([parts, joinTexts(people, "、"), item.localAdd && (remark || specialRequirement)], "，");
}

/** How a line differs from the rest of the sheet, in a word. */
function markOf(state: State, form: ChargeForm | undefined, item: ChargeFormItem): [string, string?] | undefined {
  switch (item.status) {
    case ChargeFormItemStatus.refunded:
      return ["已退费", Colors.R2];
    case ChargeFormItemStatus.partRefund:
      return ["部分退费", Colors.R2];
    case ChargeFormItemStatus.chargeBack:
      return ["已退单"];
  }
  if (item.isSelfProvided) return ["自备"];
  if (item.isShowDeductTag) return ["抵扣", Colors.Y2];
  if (!state.canEditItem(item)) return undefined;
  if (isSelected(item) && !item.stockInfo(form?.pharmacyType).stockEnough) return ["库存不足", Colors.Y2];
  return state.detailData?.status === ChargeStatus.partCharged ? ["待收费", Colors.Y2] : undefined;
}

/** Nothing once there is nothing left to choose. What the patient brings, and what was carried out, is locked. */
export function choiceOf(
  state: State,
  items: readonly ChargeFormItem[],
): Pick<ChargeMedicineListItemProps, "isChecked" | "isLocked"> {
  const open = items.filter((item) => (item.status ?? 0) === ChargeFormItemStatus.unCharged);
  if (open.length === 0 || !state.isOpen) return {};
  const isFree = (item: ChargeFormItem) => state.canToggleItem(item) && !item.itemIsExcuted;
  return { isChecked: open.some(isSelected), isLocked: !open.some(isFree) };
}
