import { BargainingBusinessKey, MatchType } from "../../../src/charge/data/charge-codes";
import { GoodsType } from "../../../src/data/goods/goods-types";
import { type Json, ServiceError } from "../../http";
import { Properties } from "../clinic/properties";
import { goodsIdOf, orderedForms } from "../consultation/consultation-forms";
import { Catalogue } from "../goods/goods";
import { type Employee, isManager, People } from "../people/people";
import { feeRulesOf } from "../registration/registration-fees";
import type { World } from "../world";
import { isPrice, priceSetOn } from "./bargains";
import { type ChargeLine, type ChargeSheet, linesOf } from "./charge-sheets";

/** Refuses changed prices on a charge sheet if the employee may not bargain. */
export function requireBargainingRight(world: World, before: ChargeSheet, next: ChargeSheet, employee: Employee): void {
  const known = new Map(linesOf(before).map((line) => [line.id, line]));
  const isNewWish = (line: ChargeLine) => {
    const was = known.get(line.id);
    // a price that was agreed on holds for another number, too
    return wishOf(line) !== (was ? wishOf(was) : noWish) && wishOf(line) !== `${was?.unitPrice},,`;
  };
  const isLineBargained = linesOf(next).some((line) => isNewWish(line) || isRepriced(world, before, line));
  const isFormBargained = next.forms.some(({ id, expectedTotalPrice, expectedPriceFlag }) => {
    const was = before.forms.find((form) => form.id === id);
    const isKnown = was?.expectedTotalPrice === expectedTotalPrice && was?.expectedPriceFlag === expectedPriceFlag;
    return isPrice(expectedTotalPrice) && !isKnown;
  });
  const { adjustment } = next.totals;
  const needed = {
    singleBargainSwitch: isLineBargained || isFormBargained,
    bargainSwitch: adjustment !== 0 && adjustment !== before.totals.adjustment,
  };
  requireRight(world, next.clinic.clinicId, employee, needed, cashierDesk);
}

/**
 * Whether the price of a line was changed that isn't in the catalogue, so that its price comes from the client. A
 * doctor's regular fee doesn't count.
 */
function isRepriced(world: World, before: ChargeSheet, line: ChargeLine): boolean {
  if (world.store(Catalogue).find(line.productId)) return false;
  const was = linesOf(before).find(({ id }) => id === line.id);
  const { productType } = was ?? line;
  if (freeFees.includes(productType) || was?.sourceUnitPrice === line.sourceUnitPrice) return false;
  if (productType !== GoodsType.registration) return !!was || priceSetOn(line) > 0;
  const rules = feeRulesOf(world.store(People).member(line.doctorId, before.clinic.clinicId));
  return !rules.some((rule) => [rule.regUnitPrice, rule.revisitedRegUnitPrice].includes(line.sourceUnitPrice));
}

/** The same for a consultation sheet. Prices that were agreed on before may stay, and everybody may remove them. */
export function requireDoctorsBargainingRight(
  world: World,
  clinicId: string,
  { before = {}, sent }: { before?: Json; sent: Json },
  employee: Employee,
): void {
  const isBargained = (partsOf: (sheet: Json) => Json[], priceOf: (part: Json) => unknown[]) =>
    partsOf(sent).some((part) => {
      const was = partsOf(before).find(({ id, keyId }) => (part.id ? id === part.id : keyId === part.keyId));
      return priceOf(part).some((price, index) => isPrice(price) && price !== (was && priceOf(was)[index]));
    });
  // lines typed in by hand are free, unless the doctor sets a price
  const ownPrice = (line: Json) => (!world.store(Catalogue).find(goodsIdOf(line)) && priceSetOn(line)) || undefined;
  const isSheetBargained = isPrice(sent.expectedTotalPrice) && sent.expectedTotalPrice !== before.expectedTotalPrice;
  const needed = {
    doctorBargainSwitch: isSheetBargained || isBargained(formsOf, ({ expectedTotalPrice }) => [expectedTotalPrice]),
    doctorSingleBargainSwitch: isBargained(orderedLines, (line) => [ownPrice(line), ...wishesInForce(line)]),
  };
  requireRight(world, clinicId, employee, needed, consultingRoom);
  if (!isSettledFee(world, clinicId, before, sent)) requireFeeRight(world, clinicId, employee);
}

/**
 * Whether the registration fee needs no right: it is unchanged, or it is the doctor's regular fee for a patient who
 * came without registration.
 */
function isSettledFee(world: World, clinicId: string, { registration, registrationFee }: Json, sent: Json): boolean {
  const fee = sent.registrationFee ?? 0;
  // if the front desk was already paid, the fee on this sheet isn't used
  if (fee === (registrationFee ?? 0) || registration?.paidFee !== undefined) return true;
  const rules = feeRulesOf(world.store(People).member(sent.doctorId, clinicId));
  return !registration && rules.some((rule) => [rule.regUnitPrice, rule.revisitedRegUnitPrice].includes(fee));
}

/** Refuses a changed registration fee. Managers may change it, and everybody if the clinic allows that. */
function requireFeeRight(world: World, clinicId: string, employee: Employee): void {
  const config = world.store(Properties).read("clinic", clinicId, "chargeConfig") as Json;
  const member = world.store(People).member(employee.id, clinicId);
  if (!config.doctorRegisteredBargainSwitch && !(member && isManager(member)))
    throw new ServiceError(403, "您没有修改挂号费的权限");
}

const formsOf = (sheet: Json) => orderedForms(sheet).map(({ form }) => form);
const orderedLines = (sheet: Json) => orderedForms(sheet).flatMap(({ lines }) => lines);
const wishesInForce = (line: Json): unknown[] => [
  line.isUnitPriceChanged ? line.expectedUnitPrice : undefined,
  ...(line.isTotalPriceChanged ? [line.expectedTotalPrice, line.expectedTotalPriceRatio] : []),
];

/** A desk where prices are bargained: the switch that limits it to listed employees, and the rule with that list. */
interface Place {
  onlyNamed: string;
  businessKey: BargainingBusinessKey;
}

const cashierDesk: Place = {
  onlyNamed: "assignEmployeeBargain",
  businessKey: BargainingBusinessKey.adjustEmployeeMatch,
};
const consultingRoom: Place = {
  onlyNamed: "doctorAssignEmployeeBargain",
  businessKey: BargainingBusinessKey.outpatientAdjustEmployeeMatch,
};

/** `needed`: for each switch of the clinic, whether this change needs it */
function requireRight(
  world: World,
  clinicId: string,
  employee: Employee,
  needed: Record<string, boolean>,
  place: Place,
): void {
  const switches = Object.keys(needed).filter((name) => needed[name]);
  if (switches.length === 0) return;
  const properties = world.store(Properties);
  const config = properties.read("clinic", clinicId, "chargeConfig") as Json;
  if (switches.some((name) => !config[name])) throw new ServiceError(403, "诊所未开启议价");
  const member = world.store(People).member(employee.id, clinicId);
  if (!config[place.onlyNamed] || (member && isManager(member))) return;
  const rules = properties.read("clinic", clinicId, "bargainingRules") as Json[];
  const rule = rules.find(({ businessKey }) => businessKey === place.businessKey);
  const isNamed = rule?.productTypeMatches?.some(
    ({ type, typeRefId }: Json) => type === MatchType.EMPLOYEE && typeRefId === employee.id,
  );
  if (!isNamed) throw new ServiceError(403, "您没有议价权限");
}

/** Fees that cashiers may set without the right to bargain. */
const freeFees: unknown[] = [GoodsType.decoctionFee, GoodsType.deliveryFee];

const noWish = ",,";
const wishOf = ({ productType, expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio }: ChargeLine): string =>
  freeFees.includes(productType) ? noWish : [expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio].join();
