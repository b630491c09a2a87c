import { ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import { totalBags } from "../../../src/charge/data/process-rules";
import { multiply } from "../../../src/data/goods/quantities";
import type { Json } from "../../http";
import { total } from "../../money";
import { inProportion, isPrice, priceOnBill } from "./bargains";
import { identified, isBare, isFormula } from "./charge-prices";
import {
  type ChargeForm,
  type ChargeLine,
  isSelfProvided,
  isTakenBack,
  isUncharged,
  keepingCharged,
} from "./charge-sheets";
import { isFee } from "./outside-pharmacies";

// The doctor and the cashier both work on a bill. When the doctor changes his orders, the bill gets these changes, and
// keeps everything else that the cashier has made of it. What was agreed on for one amount holds in proportion for another.

/** The forms of a bill after a change of orders. `was` and `now` are the orders before and after it. */
export function withOrders(bill: readonly ChargeForm[], was: readonly Json[], now: readonly Json[]): ChargeForm[] {
  const forms = carriedOver(regrouped(bill, now), regrouped(was, now), now, changedForm).map(identified);
  return keepingCharged(bill, withProcessing(forms, bill, now));
}

const { westernPrescription, chinesePrescription, material, goods, package: deal } = ChargeSourceFormType;
const takenHome = [westernPrescription, chinesePrescription, material, goods, deal];

/** Whether the clinic has anything to send to the patient. Other pharmacies send their parcels themselves. */
export const fillsParcel = (forms: readonly ChargeForm[]): boolean =>
  forms.some(({ sourceFormType, pharmacyType }) => takenHome.includes(sourceFormType) && !pharmacyType);

/** Whether two orders are the same. Clients may leave out what is empty. */
export const isSame = (one: unknown, other: unknown): boolean => textOf(one) === textOf(other);
const textOf = (value: unknown) => JSON.stringify(value, (_, part) => part || undefined);

/** Groups lines as the doctor's sheet now does, since it may put them into other forms. They stay the same lines. */
function regrouped(forms: readonly Json[], now: readonly Json[]): Json[] {
  const lines = forms.flatMap(({ chargeFormItems }) => chargeFormItems as Json[]);
  const homeOf = ({ sourceFormItemId: id }: Json) =>
    id && now.find(({ chargeFormItems }) => chargeFormItems.some((line: Json) => line.sourceFormItemId === id));
  const isKnown = (order: Json) => forms.some((form) => sourceOf(form) === sourceOf(order));
  return [...forms, ...now.filter((order) => !isKnown(order))].flatMap((form) => {
    const order = now.find((one) => sourceOf(one) === sourceOf(form));
    const own = forms.includes(form) ? form.chargeFormItems : [];
    const stay = own.filter((line: Json) => (homeOf(line) ?? order) === order);
    const come = order ? lines.filter((line) => homeOf(line) === order && !own.includes(line)) : [];
    const next = { ...form, chargeFormItems: [...stay, ...come] };
    return isBare(next) || next.chargeFormItems.length === 0 ? [] : next;
  });
}

/** `part` is undefined if the bill hasn't got it, or no longer. The answer is then, too, unless it is ordered anew. */
type Change = (part: Json | undefined, was: Json | undefined, now: Json) => Json | undefined;

/** Carries the changes of a list over to the bill. What the cashier has added or removed stays so. */
function carriedOver(bill: readonly Json[], was: readonly Json[], now: readonly Json[], change: Change): Json[] {
  const isIn = (orders: readonly Json[]) => (part: Json) => orders.some((order) => sourceOf(order) === sourceOf(part));
  const parts = bill.filter((part) => isIn(now)(part) || !isIn(was)(part));
  const first = parts.findIndex(isIn(now));
  let place = first < 0 ? parts.length : first;
  for (const order of now) {
    const index = parts.findIndex(isIn([order]));
    const next = change(parts[index], was.find(isIn([order])), order);
    if (index >= 0) place = index + 1;
    if (next) parts.splice(index >= 0 ? index : place++, index >= 0 ? 1 : 0, next);
  }
  return parts;
}

/** Tells which order a form or a line comes from. */
const sourceOf = ({ sourceFormType, sourceFormId, sourceFormItemId, productType }: Json): string =>
  [sourceFormType, sourceFormId ?? sourceFormItemId ?? productType].join();

const wishNames = ["expectedUnitPrice", "expectedTotalPrice", "expectedTotalPriceRatio"];
const goodsNames = ["productId", "unit", "useDismounting"];
const processNames = ["type", "subType", "processBagUnitCount"];

const isSameIn = (names: readonly string[], was: Json | undefined, now: Json | undefined): boolean =>
  !!was && names.every((name) => isSame(was[name], now?.[name]));

/** What the patient doesn't want stays left out. */
function changedLine(line: Json | undefined, was: Json | undefined, now: Json): Json | undefined {
  if (!line) return isSameIn([...goodsNames, "unitCount"], was, now) ? undefined : now;
  const { id, keyId, isLeftOut } = line;
  if (!isSameIn(goodsNames, was, now)) return { ...now, id, keyId, ...(isLeftOut && { isLeftOut }) };
  const next = { ...line, ...changesOf(was, now) };
  const agreed = inAmount(isSameIn(wishNames, was, now) ? line : now, next);
  return { ...next, ...Object.fromEntries(wishNames.map((name) => [name, agreed[name]])) };
}

const atRegularPrice = (line: ChargeLine): ChargeLine => ({
  ...line,
  ...Object.fromEntries(wishNames.map((name) => [name, undefined])),
});

/** The line with another amount. A total that was agreed on for the former one changes with it. */
function inAmount(line: Json, { unitCount, doseCount }: Json): Json {
  const { expectedTotalPrice: price } = line;
  const next = { ...line, unitCount, doseCount };
  return isPrice(price)
    ? { ...next, expectedTotalPrice: inProportion(price, quantityOf(line), quantityOf(next)) }
    : next;
}
const quantityOf = ({ unitCount, doseCount }: Json) => multiply(unitCount ?? 0, doseCount ?? 1);

const dosesOf = (form: Json | undefined): number => form?.chargeFormItems[0]?.doseCount ?? 1;

function changedForm(form: Json | undefined, was: Json | undefined, now: Json): Json | undefined {
  if (!form && now.processInfo) return isSameIn(processNames, was?.processInfo, now.processInfo) ? undefined : now;
  const before: ChargeLine[] = form?.chargeFormItems ?? [];
  // all herbs of a formula have as many doses: the cashier's, unless the doctor changes his own. They are prepared once
  const doseCount = dosesOf(form && was && dosesOf(was) === dosesOf(now) ? form : now);
  // those that are paid stay as they are
  const isDosed = (line: Json) => line.doseCount && !isFee(line) && !line.status;
  // nobody takes only the herb that the doctor adds
  const isUnwanted = !!was && isFormula(now) && before.every(({ isLeftOut }) => isLeftOut);
  const chargeFormItems = carriedOver(before, was?.chargeFormItems ?? [], now.chargeFormItems, changedLine)
    .map((line) => (isDosed(line) ? inAmount(line, { ...line, doseCount }) : line))
    .map((line) => (isUnwanted ? { ...line, isLeftOut: true } : line));
  if (chargeFormItems.length === 0) return undefined;
  const { expectedTotalPrice: price } = now;
  const pricesOf = (order: Json | undefined) =>
    isPrice(order?.expectedTotalPrice) ? [order.expectedTotalPrice, priceOf(order)] : undefined;
  const isAgreed = !isSame(pricesOf(was), pricesOf(now)) && before.every(isUncharged);
  const agreed = isPrice(price) ? inProportion(price, priceOf(now), priceOf({ chargeFormItems })) : undefined;
  return {
    ...(form ?? now),
    ...changesOf(was, now),
    expectedTotalPrice: form?.expectedTotalPrice,
    ...(isAgreed && { expectedTotalPrice: agreed, expectedPriceFlag: undefined }),
    chargeFormItems,
  };
}

const priceOf = ({ chargeFormItems }: Json): number =>
  total(
    chargeFormItems
      .filter((line: Json) => !line.isLeftOut && !isSelfProvided(line) && !isFee(line))
      .map((line: Json) => priceOnBill(line.sourceUnitPrice ?? 0, line).totalPrice),
  );

const changesOf = (was: Json = {}, now: Json): Json =>
  Object.fromEntries(
    Object.keys({ ...was, ...now }).flatMap((name) => (isSame(was[name], now[name]) ? [] : [[name, now[name]]])),
  );

/** Herbs are processed once, as was said last, for all of their doses. Those of another pharmacy aren't. */
function withProcessing(forms: readonly ChargeForm[], bill: readonly ChargeForm[], now: readonly Json[]): ChargeForm[] {
  const isProcessing = ({ sourceFormType }: ChargeForm) => sourceFormType === ChargeSourceFormType.decoction;
  const herbsOf = ({ sourceFormId, processInfo }: ChargeForm) =>
    forms.find(
      ({ id, sourceFormType, sourceFormId: source }) =>
        sourceFormType === ChargeSourceFormType.chinesePrescription &&
        (sourceFormId ? source === sourceFormId : id === processInfo?.chargeFormId),
    );
  const isPaid = ({ id }: ChargeForm) =>
    bill.find((form) => form.id === id)?.chargeFormItems.some((line) => !isUncharged(line) && !isTakenBack(line));
  const rank = (form: ChargeForm) => (isPaid(form) ? 2 : form.sourceFormId ? 1 : 0);
  return forms.flatMap((form) => {
    if (!isProcessing(form) || isPaid(form)) return form;
    const herbs = herbsOf(form);
    const isReplaced = forms.some((one) => isProcessing(one) && herbsOf(one) === herbs && rank(one) > rank(form));
    if (!herbs || herbs.pharmacyType || isReplaced) return [];
    const processInfo = { ...form.processInfo, chargeFormId: herbs.id };
    const known = bill.find(({ id }) => id === form.id)?.processInfo;
    const doses = dosesOf(herbs);
    const { processBagUnitCount: bags } = processInfo;
    // the doctor counts the bags for his own doses, which the cashier may have changed
    const counted = isSame(known, processInfo)
      ? bill.find(({ id }) => id === herbs.id)
      : now.find((order) => sourceOf(order) === sourceOf(herbs));
    if (doses !== dosesOf(counted) && bags) processInfo.totalProcessCount = totalBags(bags, doses);
    // a fee that was agreed on holds for those doses and that way of processing
    const isAsBefore =
      !known || (isSame(known, processInfo) && doses === dosesOf(bill.find(({ id }) => id === herbs.id)));
    const chargeFormItems = isAsBefore ? form.chargeFormItems : form.chargeFormItems.map(atRegularPrice);
    return { ...form, processInfo, chargeFormItems };
  });
}
