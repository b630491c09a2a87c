import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { subtract } from "@/data/goods/quantities";
import { ChargeFormItemStatus } from "../data/charge-codes";
import type { ChargeForm, ChargeFormItem, ChargeInvoiceDetailData } from "../data/charge-records";
import { unitsKept } from "../data/charge-rules";
import { herbsFor } from "../data/form-preparer";
import { ChargeRefundFormItem, type ChargeRefundRequest } from "../data/payment/payment-requests";
import { restrictionHint } from "../data/payment/refund-restrictions";

// Finds out what can be refunded of a charge sheet, and builds the request.

export type RefundCounts = ReadonlyMap<ChargeFormItem, number>;

/** The highest quantity that can be refunded. Lines paid with a card have their own limit. */
export const mostOf = ({
  isShowDeductTag,
  canRefundDeductCount,
  canRefundUnitCount,
}: Partial<ChargeFormItem>): number => (isShowDeductTag ? canRefundDeductCount : canRefundUnitCount) ?? 0;

/** How many were carried out. A package deal counts from its first treatment on. */
export function executedOf(item: Partial<ChargeFormItem>): number {
  if (!item.isPackage) return item.executedUnitCount ?? 0;
  const begun = (item.composeChildren ?? []).map(({ executedUnitCount = 0, unitCount }) =>
    Math.ceil((executedUnitCount * unitsKept(item)) / (unitCount || 1)),
  );
  return Math.max(0, ...begun);
}

/** The suggested quantity: what was already carried out isn't included. */
export function guessRefundUnitCount(item: Partial<ChargeFormItem>): number {
  return Math.min(mostOf(item), Math.max(0, subtract(unitsKept(item), executedOf(item))));
}

/** Whether the cashier can enter a quantity. A single item needs none, unless it was already carried out. */
export const isCounted = (item: Partial<ChargeFormItem>): boolean =>
  mostOf(item) > 1 || guessRefundUnitCount(item) < mostOf(item);

/** Whether the form is a herbal formula, which is only refunded in whole doses. */
export const isFormula = (form: ChargeForm): boolean => form.isChinesePrescription || form.isAirPharmacy;

/** Whether a line was charged at all. */
const isBilled = ({ status, isSelfProvided }: ChargeFormItem): boolean =>
  // a fee that was only calculated has no status yet
  !!status && status !== ChargeFormItemStatus.chargeBack && !isSelfProvided;

export const billedItems = (form: ChargeForm): ChargeFormItem[] => (form.chargeFormItems ?? []).filter(isBilled);

/** Whether no pharmacy is working on the form. */
const isFree = ({ refundRestriction, isAirPharmacy, isCanBeRefund }: ChargeForm): boolean =>
  refundRestriction === undefined && (!isAirPharmacy || isCanBeRefund === 1);

/** The lines that can be chosen. */
export const refundableItems = (forms: readonly ChargeForm[] = []): ChargeFormItem[] =>
  forms
    .filter(isFree)
    .flatMap(billedItems)
    .filter(({ canRefund }) => canRefund);

/** Why a sheet can't be refunded completely. */
export function obstacleToWhole({ chargeForms = [] }: ChargeInvoiceDetailData): string | undefined {
  const step = chargeForms.find(({ refundRestriction }) => refundRestriction !== undefined)?.refundRestriction;
  if (step !== undefined) return restrictionHint(step);
  const isOut = (item: ChargeFormItem) =>
    item.status === ChargeFormItemStatus.charged
      ? mostOf(item) < (item.unitCount ?? 0)
      : item.status === ChargeFormItemStatus.partRefund && !item.canRefund;
  return chargeForms.flatMap(billedItems).some(isOut) ? "只能整单退费，已发的药品请先退药" : undefined;
}

export interface RefundSection {
  key: string;
  title: string;
  forms: ChargeForm[];
}

type Group = [title: string, includes: (form: ChargeForm) => boolean];

/** A form belongs to the first group whose condition is true. */
const groups: Group[] = [
  ["中药处方", (form) => form.isChinesePrescription],
  ["空中药房", (form) => form.isAirPharmacy && form.isCanBeRefund === 1],
  ["成药处方", (form) => form.isWesternPrescription],
  ["输液处方", (form) => form.isInfusionPrescription],
  ["外治处方", (form) => form.isExternal],
  ["商品", (form) => form.isGoods],
];
const order = ["成药处方", "输液处方", "中药处方", "外治处方", "商品", "空中药房"];

/**
 * The lines by section: services first, then the prescriptions with their processing. Orders that an outside pharmacy has to cancel first
 * aren't included.
 */
export function refundSections({ chargeForms = [] }: ChargeInvoiceDetailData): RefundSection[] {
  const groupOf = (form: ChargeForm) => groups.find(([, includes]) => includes(form))?.[0];
  const billed = chargeForms.filter((form) => billedItems(form).length > 0);
  // whoever gives herbs back doesn't need them processed
  const processingOf = (herbs: ChargeForm) => billed.filter((form) => herbsFor(form, billed) === herbs);
  const services = billed.filter((form) => !groupOf(form) && !form.isAirPharmacy && !herbsFor(form, billed));
  const prescriptions = order.flatMap((title) => {
    const forms = chargeForms.filter((form) => groupOf(form) === title);
    return forms
      .filter(({ chargeFormItems }) => chargeFormItems?.length)
      .map((form, index) => ({
        key: form.compareKey(),
        // as on the bill, which also shows what the patient didn't take
        title: KIVUtils.numbered(title, index, forms.length),
        forms: [form, ...processingOf(form)],
      }))
      .filter(({ forms: [form] }) => billed.includes(form!));
  });
  return [...(services.length > 0 ? [{ key: "services", title: "诊疗项目", forms: services }] : []), ...prescriptions];
}

/** Converts the selected lines for the service. */
export function formsToRefund(
  selects: readonly ChargeFormItem[],
  counts: RefundCounts,
): NonNullable<ChargeRefundRequest["chargeForms"]> {
  const forms = new Map<string | undefined, ChargeRefundFormItem[]>();
  for (const item of selects) {
    forms.set(item.chargeFormId, [...(forms.get(item.chargeFormId) ?? []), lineToRefund(item, counts)]);
  }
  return [...forms].map(([id, chargeFormItems]) => ({ ...(id && { id }), chargeFormItems }));
}

function lineToRefund(item: ChargeFormItem, counts: RefundCounts): ChargeRefundFormItem {
  const unitCount = counts.get(item) ?? item.unitCount ?? 0;
  return Object.assign(
    ChargeRefundFormItem.from(item),
    { name: item.displayName, unitCount },
    // the part paid with money is refunded before the part paid with a card
    item.isShowDeductTag && { deductTotalCount: Math.max(0, subtract(unitCount, item.canRefundUnitCount)) },
    item.isPackage && {
      composeChildren: item.composeChildren?.map((part) =>
        Object.assign(ChargeRefundFormItem.from(part), { name: part.displayName }),
      ),
    },
  );
}
