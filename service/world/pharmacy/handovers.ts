import {
  PatientOrderBusinessScene,
  PatientOrderLockType,
} from "../../../src/base-business/online-message/patient-order-lock-codes";
import { add, canExist, subtract } from "../../../src/data/goods/quantities";
import {
  AuditedStatus,
  CompoundedStatus,
  DispensingStatus,
  operationTypeEnum,
} from "../../../src/pharmacy/data/pharmacy-codes";
import { found, type Json, ServiceError } from "../../http";
import { balance, type ChargeSheet, isByDose, isSelfProvided, linesOf } from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { nameOf } from "../goods/goods";
import { PatientOrderLocks } from "../patients/patient-order-locks";
import { type Employee, People } from "../people/people";
import { minus, plus, type Quantity } from "../stock/quantity";
import { type Batch, type Cut, type Demand, Stock } from "../stock/stock";
import type { World } from "../world";
import { againOf, awaitedOf, countIn, type DispensedItem, demandFor, quantityOf, statusOf } from "./dispensed-items";
import { formSteps } from "./dispensing-steps";
import { type Dispensing, Dispensings, type Operation } from "./dispensings";
import { reDispensingOf } from "./re-dispensing";

/** A request to hand out medicine: forms with lines and their quantities. */
export interface HandoverRequest {
  dispensingForms: Json[];
  dispensedByIds?: string[];
  /** 1: hands out returned medicine again */
  isReDispense?: number;
}

type Portion = Operation["items"][number] & { sent: Json };

/** Hands out medicines and takes them back. A refused request changes nothing. */
export class Handovers {
  private readonly dispensings: Dispensings;
  private readonly charges: Charges;
  private readonly stock: Stock;

  constructor(private readonly world: World) {
    this.charges = world.store(Charges);
    this.dispensings = world.store(Dispensings);
    this.stock = world.store(Stock);
  }

  handOver(dispensing: Dispensing, request: HandoverRequest, employee: Employee): void {
    const { sheet, pharmacy } = dispensing;
    this.requireNoRefund(sheet, employee);
    // whoever may have the medicines before he pays has a debt, which counts as paid
    const due = balance(sheet);
    if (due > 0) throw new ServiceError(400, `还有${due}元未收，收齐后才能发药`);
    const isAgain = request.isReDispense === 1;
    if (isAgain && statusOf(dispensing.items) !== DispensingStatus.unDispensed) {
      throw new ServiceError(400, "只有已退药的发药单可以重新发药");
    }
    const portions = portionsOf(dispensing, request.dispensingForms, isAgain ? againOf : awaitedOf, "发");
    requireChecked(dispensing, portions);
    const dispensers = staffNamed(this.world, sheet, request.dispensedByIds);

    const demands = portions.map(({ item, count, sent }): Demand[] => {
      if (!pharmacy) return [];
      const again = isAgain && count === againOf(item) && reDispensingOf(this.world, dispensing, item, sent);
      if (!again) return [demandFor(item, count)];
      if (!again.fits) throw new ServiceError(400, `${nameOf(item.goods)}的批次库存不足，请重新选择`);
      return again.demands;
    });
    const room = { clinicId: sheet.clinic.clinicId, pharmacyNo: pharmacy?.no ?? 0 };
    const taken = this.stock.take(room, demands.flat(), sheet.id);
    portions.forEach(({ item, count }, index) => {
      item.handed = add(item.handed, count);
      item.cuts = [...item.cuts, ...taken.splice(0, demands[index]!.length).flat()];
      if (!isAgain) return;
      item.returned = subtract(item.returned, count);
      item.origin = [];
    });
    dispensing.dispensers = dispensers.length > 0 ? dispensers : [employee];
    const { reDispense, dispensing: dispense } = operationTypeEnum;
    this.dispensings.log(dispensing, isAgain ? reDispense : dispense, employee, portions);
    this.tellBill(sheet);
  }

  takeBack(dispensing: Dispensing, dispensingForms: Json[], employee: Employee): void {
    const { sheet, pharmacy } = dispensing;
    const portions = portionsOf(dispensing, dispensingForms, ({ handed }) => handed, "退");
    for (const { item, count } of portions) {
      item.handed = subtract(item.handed, count);
      item.returned = add(item.returned, count);
      if (!pharmacy) continue;
      const out = this.stock.putBack(item.cuts, demandFor(item, count).pieces);
      item.origin = [...item.origin, ...difference(item.cuts, out)];
      item.cuts = out;
    }
    this.dispensings.log(dispensing, operationTypeEnum.return, employee, portions);
    this.tellBill(sheet);
  }

  /**
   * Hands out medicines at the cashier desk right after the payment. If something is out of stock or has to be checked
   * first, the pharmacy hands out all of it later. Pharmacies that keep this to themselves are left out.
   */
  handOverAtOnce(sheet: ChargeSheet, employee: Employee): void {
    const open = this.openOf(sheet).map((dispensing) => {
      const lines = dispensing.items.map((item) => ({ item, count: awaitedOf(item) }));
      return { dispensing, lines: lines.filter(({ count }) => count > 0) };
    });
    const demands = open.flatMap(({ dispensing, lines }) =>
      lines.map(({ item, count }) => ({ ...demandFor(item, count), pharmacyNo: dispensing.pharmacy!.no })),
    );
    const plans = this.stock.plan({ clinicId: sheet.clinic.clinicId }, demands, sheet.id);
    if (plans.some(({ missing }) => missing > 0) || open.some(({ dispensing }) => obstacleTo(dispensing))) return;
    for (const { dispensing, lines } of open) {
      const dispensingFormItems = lines.map(({ item, count }) => ({ id: item.id, ...quantityOf(item, count) }));
      this.handOver(dispensing, { dispensingForms: [{ dispensingFormItems }] }, employee);
    }
  }

  /** Refuses while the cashier is refunding the bill. */
  private requireNoRefund({ order }: ChargeSheet, employee: Employee): void {
    const locks = this.world.store(PatientOrderLocks);
    const lock = order && locks.find(order, PatientOrderLockType.chargeSheet);
    if (lock?.scene === PatientOrderBusinessScene.CHARGE_SHEET_REFUND) locks.requireFree(order!, lock.key, employee);
  }

  private openOf(sheet: ChargeSheet): Dispensing[] {
    return this.dispensings
      .of(sheet)
      .filter(({ items }) => statusOf(items) === DispensingStatus.waiting)
      .filter(({ pharmacy }) => pharmacy && pharmacy.externalPharmacyConfig.chargeDisableAutoDispense !== 1);
  }

  /**
   * Notes the handed-out quantities on the bill, because they can't be refunded. A package deal counts as soon as a
   * part of it was handed out.
   */
  private tellBill(sheet: ChargeSheet): void {
    const counts = new Map<string, number>();
    for (const { line, handed, contained } of this.dispensings.of(sheet).flatMap(({ items }) => items)) {
      const count = contained ? Math.ceil(handed / contained) : handed;
      counts.set(line.id, Math.max(count, counts.get(line.id) ?? 0));
    }
    this.charges.setDispensed(sheet, counts);
  }
}

/** The employees with these ids. Refuses if one of them doesn't work in the clinic. */
export function staffNamed(
  world: World,
  { clinic }: ChargeSheet,
  ids: readonly (string | undefined)[] = [],
): Employee[] {
  const people = world.store(People);
  return ids
    .filter((id) => id !== undefined)
    .map((id) => found(people.member(id, clinic.clinicId)?.employee, "该成员不在本诊所"));
}

/** The items that a request names, with their quantities. */
function portionsOf(
  { sheet, items }: Dispensing,
  dispensingForms: unknown,
  mostOf: (item: DispensedItem) => number,
  doing: "发" | "退",
): Portion[] {
  if (!Array.isArray(dispensingForms)) throw new ServiceError(400, "发药项目格式不正确");
  const broughtAlong = new Set(linesOf(sheet).flatMap((line) => (isSelfProvided(line) ? line.id : [])));
  const sentLines: Json[] = dispensingForms.flatMap((form: Json) =>
    (form?.dispensingFormItems ?? []).flatMap((line: Json) => line.composeChildren ?? line),
  );
  const named = new Map(sentLines.filter(({ id }) => !broughtAlong.has(id)).map((line) => [line.id, ownCount(line)]));
  const portions = [...named.values()].flatMap((sent): Portion[] => {
    const item = found(
      items.find(({ id }) => id === sent.id),
      "发药项目不存在，请刷新后重试",
    );
    const count = countIn(item, sent);
    if (count === 0) return [];
    if (!(count > 0 && count <= mostOf(item))) {
      throw new ServiceError(400, `${nameOf(item.goods)}的可${doing}数量不足，请刷新后重试`);
    }
    const held = mostOf(item);
    const isDoses = item.contained === undefined && isByDose(item.line);
    if (isDoses ? !Number.isInteger(count) : !canExist(count, { goods: item.goods, unit: item.unit, held }))
      throw new ServiceError(400, `${nameOf(item.goods)}只能按最小单位的整数倍${doing}药`);
    return [{ item, count, sent }];
  });
  if (portions.length === 0) throw new ServiceError(400, `请选择${doing}药项目`);
  return portions;
}

/** The quantity of a line. For goods with a chosen batch, it is in the batch's data. */
const ownCount = (line: Json): Json => ({ ...line, unitCount: line.__goodsBatchInfo?.__unitCount ?? line.unitCount });

/** The reason why some of the items can't be handed out yet, if there is one. */
function obstacleTo(dispensing: Dispensing, items: readonly DispensedItem[] = dispensing.items): string | undefined {
  const forms = dispensing.sheet.forms.filter(({ id }) => items.some(({ formId }) => formId === id));
  const steps = forms.map((form) => formSteps(dispensing, form));
  if (steps.some(({ auditedStatus }) => auditedStatus === AuditedStatus.wait)) return "处方还未审核，请先审方";
  const isUnchecked = steps.some(({ compoundedStatus }) => compoundedStatus === CompoundedStatus.wait);
  return isUnchecked ? "处方还未调配，请先调配" : undefined;
}

function requireChecked(dispensing: Dispensing, portions: readonly Portion[]): void {
  const items = portions.map(({ item }) => item);
  const obstacle = obstacleTo(dispensing, items);
  if (obstacle) throw new ServiceError(400, obstacle);
}

/** The pieces that were taken before and aren't any more, by batch. */
function difference(before: readonly Cut[], after: readonly Cut[]): Cut[] {
  const left = new Map<Batch, Quantity>();
  for (const cut of before) left.set(cut.batch, plus(left.get(cut.batch) ?? { pieces: 0 }, cut));
  for (const cut of after) left.set(cut.batch, minus(left.get(cut.batch)!, cut));
  return [...left].flatMap(([batch, quantity]) => (quantity.pieces > 0 ? { batch, ...quantity } : []));
}
