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

/** Refuses prices that somebody has asked for at the cashier desk without being allowed to. */
export function requireBargainingRight(world: World, before: ChargeSheet, next: ChargeSheet, employee: Employee): void {
  const known = new Map(linesOf(before).map((line) => [line.id, wishOf(line)]));
  const isLineBargained = linesOf(next).some(
    (line) => wishOf(line) !== (known.get(line.id) ?? noWish) || isRepriced(world, before, line),
  );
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

/** What isn't in the catalogue brings its own price: a new or another one is a bargain, unless it is a doctor's regular fee. */
function isRepriced(world: World, before: ChargeSheet, line: ChargeLine): boolean {
  if (world.store(Catalogue).find(line.productId)) return false;
  const was = linesOf(before).find(({ id }) => id === line.id);
  const { productType } = was ?? line;
  if (freeFees.includes(productType) || was?.sourceUnitPrice === line.sourceUnitPrice) return false;
  if (productType !== GoodsType.registration) return !!was || priceSetOn(line) > 0;
  const rules = feeRulesOf(world.store(People).member(line.doctorId, before.clinic.clinicId));
  return !rules.some((rule) => [rule.regUnitPrice, rule.revisitedRegUnitPrice].includes(line.sourceUnitPrice));
}

/** The same for a consultation sheet. What was agreed on before may stay, and anybody may take it back. */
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
  // what was typed in by hand costs nothing, unless the doctor says so
  const ownPrice = (line: Json) => (!world.store(Catalogue).find(goodsIdOf(line)) && priceSetOn(line)) || undefined;
  const isSheetBargained = isPrice(sent.expectedTotalPrice) && sent.expectedTotalPrice !== before.expectedTotalPrice;
  const needed = {
    doctorBargainSwitch: isSheetBargained || isBargained(formsOf, ({ expectedTotalPrice }) => [expectedTotalPrice]),
    doctorSingleBargainSwitch: isBargained(orderedLines, (line) => [ownPrice(line), ...wishesInForce(line)]),
  };
  requireRight(world, clinicId, employee, needed, consultingRoom);
  if (!isSettledFee(world, clinicId, before, sent)) requireFeeRight(world, clinicId, employee);
}

/** The registration fee is as it was; or, of a patient who came without registration, the doctor's regular one. */
function isSettledFee(world: World, clinicId: string, { registration, registrationFee }: Json, sent: Json): boolean {
  const fee = sent.registrationFee ?? 0;
  // one that the front desk has been paid isn't taken from the sheet
  if (fee === (registrationFee ?? 0) || registration?.paidFee !== undefined) return true;
  const rules = feeRulesOf(world.store(People).member(sent.doctorId, clinicId));
  return !registration && rules.some((rule) => [rule.regUnitPrice, rule.revisitedRegUnitPrice].includes(fee));
}

/** The sheet offers the registration fee to managers, and to everybody where the clinic has switched it on. */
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

/** Where prices are bargained: the switch by which only named employees may, and the rule that names them. */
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

/** `needed`: by the names of the clinic's switches */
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

/** Fees for processing and delivery are the cashier's to set. */
const freeFees: unknown[] = [GoodsType.decoctionFee, GoodsType.deliveryFee];

const noWish = ",,";
const wishOf = ({ productType, expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio }: ChargeLine): string =>
  freeFees.includes(productType) ? noWish : [expectedUnitPrice, expectedTotalPrice, expectedTotalPriceRatio].join();
