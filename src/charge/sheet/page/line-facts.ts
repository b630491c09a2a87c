import { NumberUtils } from "@/common-base-module/number-utils";
import { oddKind, packageChildrenDisplay, shortSpec } from "@/data/goods/goods-texts";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import type { ChargeMedicineListItemProps } from "@/views/charge/charge-medicine-list-item";
import { ChargeFormItemStatus, ChargeStatus } from "../../data/charge-codes";
import type { ChargeForm, ChargeFormItem } from "../../data/charge-records";
import { isHerb } from "../../utils/processing";
import type { State } from "../bloc/charge-invoice-page-bloc";
import { isSelected } from "../bloc/sheet-state";

// The texts of a charge sheet's lines.

type Facts = Pick<ChargeMedicineListItemProps, "name" | "spec" | "amount" | "price" | "tag" | "tagColor" | "note">;

const shortOfStock = "库存不足";

export function lineFacts(state: State, form: ChargeForm | undefined, item: ChargeFormItem): Facts {
  const { goodsInfo, displayUnit, unitCount = 0, doseCount = 1 } = item;
  const [tag, tagColor] = markOf(state, form, item) ?? [];
  return {
    name: item.displayName,
    // herbs have no package size
    spec: item.isChineseMedicine ? oddKind(goodsInfo, form?.specification) : goodsInfo && shortSpec(goodsInfo),
    // as it is typed, which for herbs is the amount for one dose
    amount: (doseCount > 1 ? "每剂" : "") + NumberUtils.formatMaxFixed(unitCount) + (displayUnit || "次"),
    price: item.isSelfProvided ? 0 : item._displayTotalPrice,
    tag,
    tagColor,
    note: noteOf(item, !!item.localAdd || !!state.detailData?.isSale),
  };
}

/** The teeth that it is for, the people who carry it out, and the remark. Remarks on prescriptions are only for the pharmacy. */
function noteOf(item: ChargeFormItem, withRemark: boolean): string {
  const { teethText, doctorName, nurseName, remark, specialRequirement, goodsInfo, isRegistration } = item;
  const people = isRegistration && !item.registrationLocalModified ? [] : [doctorName, nurseName];
  const parts = item.isPackage && goodsInfo ? packageChildrenDisplay(goodsInfo) : "";
  return joinTexts([parts, teethText, joinTexts(people, "、"), withRemark && (remark || specialRequirement)], "，");
}

/** How much of a line can still be refunded. */
function leftToRefund(item: ChargeFormItem): string {
  const { doseCount = 1, canRefundDoseCount: doses = 0, displayUnit } = item;
  const units = (item.isShowDeductTag ? item.canRefundDeductCount : item.canRefundUnitCount) ?? 0;
  const amount = units > 0 ? `${NumberUtils.formatMaxFixed(units)}${displayUnit || "次"}` : "";
  const left = doseCount > 1 && doses > 0 ? `${doses}剂` : amount;
  return left && `，可退${left}`;
}

/** A mark for a line that differs from the others, such as a refunded one. */
function markOf(state: State, form: ChargeForm | undefined, item: ChargeFormItem): [string, string?] | undefined {
  switch (item.status) {
    case ChargeFormItemStatus.refunded:
      return ["已退费", Colors.R2];
    case ChargeFormItemStatus.partRefund:
      return [`部分退费${leftToRefund(item)}`, Colors.R2];
    case ChargeFormItemStatus.chargeBack:
      return ["已退单"];
  }
  if (item.isSelfProvided) return ["自备"];
  if (item.isShowDeductTag) return ["抵扣", Colors.Y2];
  if (item.status || !state.isOpen) return undefined;
  if (isSelected(item) && !item.stockInfo(form?.pharmacyType).stockEnough) return [shortOfStock, Colors.Y2];
  return state.detailData?.status === ChargeStatus.partCharged ? ["待收费", Colors.Y2] : undefined;
}

/** The mark that all herbs of a formula have in common, or a hint that some are out of stock, excluded or refunded. */
export function formulaTag(state: State, form: ChargeForm): string | undefined {
  const herbs = form.chargeFormItems?.filter(isHerb) ?? [];
  const charged = herbs.filter(
    ({ status, isSelfProvided }) => status !== ChargeFormItemStatus.chargeBack && !isSelfProvided,
  );
  const tags = (charged.length > 0 ? charged : herbs).map((item) => markOf(state, form, item)?.[0]);
  const leftOut = herbs.filter((item) => !isSelected(item)).length;
  if (tags.includes(shortOfStock)) return shortOfStock;
  if (leftOut > 0 && leftOut < herbs.length) return `${leftOut}味不收`;
  const [tag] = tags;
  if (tag && new Set(tags).size === 1) return tag;
  if (tags.some((one) => one?.includes("退费"))) return "部分退费";
  const unpaid = herbs.filter(({ status }) => status === ChargeFormItemStatus.chargeBack).length;
  return unpaid > 0 ? `${unpaid}味已退单` : undefined;
}

/**
 * The check box of lines; empty when nothing can be chosen any more. Lines that the patient brings, or that were
 * carried out, are locked.
 */
export function choiceOf(
  state: State,
  items: readonly ChargeFormItem[],
): Pick<ChargeMedicineListItemProps, "isChecked" | "isLocked"> {
  const open = items.filter((item) => (item.status ?? 0) === ChargeFormItemStatus.unCharged);
  if (open.length === 0 || !state.isOpen) return {};
  const isFree = (item: ChargeFormItem) => state.canToggleItem(item) && !item.itemIsExcuted;
  return { isChecked: open.some(isSelected), isLocked: !open.some(isFree) };
}
