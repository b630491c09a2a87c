import { NumberUtils } from "@/common-base-module/number-utils";
import { shortSpec } from "@/data/goods/goods-texts";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { Colors } from "@/theme/colors";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingFormItem } from "../../data/dispensing-form-item";
import { DispensingStatus } from "../../data/pharmacy-codes";
import { isChosen, isDispensable, partsOf } from "../bloc/dispensing-choice";
import type { State } from "../bloc/drug-invoice-page-bloc";

// The texts of a dispensing sheet's lines.

const numberOf = (count: number | undefined): string => NumberUtils.formatMaxFixed(count ?? 0);

/** For example 2盒. Returned quantities are negative if they are listed beside others. */
export function amountText(item: DispensingFormItem, isBesideOthers = false): string {
  return (isBesideOthers && item.isUnDispensed ? "−" : "") + numberOf(item.unitCount) + (item.unit ?? "");
}

export interface LineFacts {
  name: string;
  spec: string;
  /** how it is taken, and the doctor's remark */
  note: string;
  amount: string;
  price: string;
  tag: string;
  tagColor: string | undefined;
  /** absent: there is nothing to choose */
  isChecked: boolean | undefined;
  isLocked: boolean;
  /** Whether there isn't enough in stock. */
  isShort: boolean;
  /** Whether the quantity can be changed. */
  isEditable: boolean;
}

export function lineFacts(state: State, item: DispensingFormItem, isBesideOthers: boolean): LineFacts {
  const { productInfo: goods, specialRequirement, operationLogs, isPackage } = item;
  const isOpen = isDispensable(item);
  const contents =
    isPackage &&
    partsOf(item)
      .map((part) => part.displayName + (isReturnedPart(state, part) ? "已退" : "") + amountText(part))
      .join("、");
  const [tag = "", tagColor] = markOf(state, item);
  const handed = item.isSectional && !isPackage ? operationLogs?.[0] : undefined;
  return {
    name: item.displayName,
    // herbs have no package size
    spec: goods && !goods.isChineseMedicine ? shortSpec(goods) : "",
    note: joinTexts([
      contents,
      item.displayUsageInfo(),
      specialRequirement,
      handed && `已发${numberOf(handed.unitCount)}${item.unit ?? ""}`,
    ]),
    amount: amountText(item, isBesideOthers),
    price: state.showSinglePrice && !item.isSelfProvided && item.unitPrice ? item.priceSpec : "",
    tag,
    tagColor,
    isChecked: isWaitingSheet(state) ? isChosen(item) || item.isDispensed : undefined,
    isLocked: !state.canChoose || !isOpen,
    isShort: isOpen && partsOf(item).some((part) => part.canDispense && !part.stockInfo.stockEnough),
    isEditable: state.canChoose && isOpen && !isPackage && !item.isSelfProvided,
  };
}

const isWaitingSheet = ({ invoiceDetail, canEditPage }: State): boolean => !!invoiceDetail?.isWaiting && canEditPage;

/** Whether this was returned, but not the whole sheet. */
const isReturnedPart = ({ invoiceDetail: sheet }: State, item: DispensingFormItem): boolean =>
  item.isUnDispensed && !sheet?.isUnDispensed;

/** A mark for a line that differs from the rest of the sheet, such as a returned one. */
function markOf(state: State, item: DispensingFormItem): [string?, string?] {
  const { invoiceDetail: sheet } = state;
  if (item.isSelfProvided) return ["自备"];
  if (item.isCanceled) return sheet?.isCanceled ? [] : ["已退费", Colors.R2];
  // Others that were returned can be dispensed again, this can't.
  if (item.isUnDispensed && item.supportReDispense === 0) return ["已退费", Colors.R2];
  if (isReturnedPart(state, item)) return ["已退药", Colors.R2];
  return item.isDispensed && sheet?.isWaiting ? ["已发药"] : [];
}

// ------------------------------------------------------------ herbs

/** The herbs of a prescription, each only once. Returned lines are left out if the original line is still there. */
export function herbsOf({ dispensingFormItems: items = [] }: DispensingForm): DispensingFormItem[] {
  return items.filter((item) => !item.isUnDispensed || !items.some(({ id }) => id === item.associateFormItemId));
}

/** 饮片，7味 */
export const herbsCaption = (form: DispensingForm): string =>
  joinTexts([form.specification?.replace(/^中药/, ""), `${herbsOf(form).length}味`]);

const returnOf = (herb: DispensingFormItem, { dispensingFormItems = [] }: DispensingForm) =>
  herb.isUnDispensed
    ? herb
    : dispensingFormItems.find((one) => one.isUnDispensed && one.associateFormItemId === herb.id);

/** For example 已发3剂，黄芪已退1剂. Empty if all herbs have the doses of the prescription, and none was returned. */
export function dosesNote(form: DispensingForm): string {
  const herbs = herbsOf(form).filter((herb) => !herb.isSelfProvided && !herb.isCanceled);
  if (herbs.every(({ isUnDispensed }) => isUnDispensed)) return "";
  const note = (deed: string, dosesOf: (herb: DispensingFormItem) => number | undefined) => {
    const names = new Map<number, string[]>();
    for (const herb of herbs) {
      const doses = dosesOf(herb);
      if (doses) names.set(doses, [...(names.get(doses) ?? []), herb.displayName]);
    }
    return [...names].map(([doses, some]) => `${some.length < herbs.length ? some.join("、") : ""}${deed}${doses}剂`);
  };
  const isBegun = herbs.some(({ isSectional }) => isSectional);
  // some of its doses came back and were refunded
  const isRarer = ({ doseCount = 0 }: DispensingFormItem) => !isBegun && doseCount < (form.doseCount ?? 0);
  return joinTexts([
    ...note("只有", (herb) => (isRarer(herb) ? herb.doseCount : undefined)),
    // taken from the log, because the pharmacist may have changed the line's doses
    ...(isBegun
      ? note(
          "已发",
          ({ operationLogs }) => operationLogs?.find(({ status }) => status === DispensingStatus.dispensed)?.doseCount,
        )
      : []),
    ...note("已退", (herb) => returnOf(herb, form)?.doseCount),
  ]);
}
