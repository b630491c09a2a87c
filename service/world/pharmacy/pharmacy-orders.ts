import { addHours } from "date-fns";
import { ServiceError } from "../../http";
import { newId } from "../../ids";
import { product, total } from "../../money";
import {
  amountOf,
  type ChargeForm,
  type ChargeLine,
  type ChargeSheet,
  isTakenBack,
  isUncharged,
  keptCount,
} from "../charge/charge-sheets";
import type { Charges } from "../charge/charges";
import { isFee, type OutsidePharmacy, pharmacyOf } from "../charge/outside-pharmacies";
import type { Clinic } from "../people/people";
import type { World } from "../world";

/** An order at an outside pharmacy for one form. */
export interface PharmacyOrder {
  id: string;
  sheet: ChargeSheet;
  form: ChargeForm;
  pharmacy: OutsidePharmacy;
  created: Date;
  /** the pharmacy only sends paid orders */
  paid?: Date;
}

/** Orders that a clinic pays together. */
export interface PayOrder {
  id: string;
  clinic: Clinic;
  orders: PharmacyOrder[];
  totalFee: number;
}

const firstBalance = 500;

/** Orders at outside pharmacies. The patient pays the clinic, the clinic pays the pharmacy from its wallet. */
export class PharmacyOrders {
  private readonly orders = new Map<string, PharmacyOrder>();
  private readonly payOrders = new Map<string, PayOrder>();
  private readonly balances = new Map<string, number>();

  constructor(private readonly world: World) {}

  /** Creates orders for paid forms, and forgets those for refunded ones: who pays anew gets a new order. */
  follow(sheet: ChargeSheet): void {
    for (const form of sheet.forms) {
      const pharmacy = pharmacyOf(form);
      if (!pharmacy) continue;
      const known = this.of(form.id);
      const isWanted = wantedLines(form).length > 0;
      if (isWanted && known) known.form = form;
      else if (isWanted) this.orders.set(form.id, { id: newId(), sheet, form, pharmacy, created: this.world.now() });
      else this.orders.delete(form.id);
    }
  }

  of(formId: string | undefined): PharmacyOrder | undefined {
    return this.orders.get(formId ?? "");
  }

  unpaidOf({ forms }: ChargeSheet): PharmacyOrder[] {
    return forms.flatMap(({ id }) => this.of(id) ?? []).filter(({ paid }) => !paid);
  }

  balanceOf({ clinicId }: Clinic): number {
    return this.balances.get(clinicId) ?? firstBalance;
  }

  /** Pays money into a clinic's wallet. */
  topUp(clinic: Clinic, amount: number): void {
    this.balances.set(clinic.clinicId, total([this.balanceOf(clinic), amount]));
  }

  gather(clinic: Clinic, ids: readonly string[]): PayOrder {
    const orders = [...this.orders.values()].filter(({ id, sheet }) => ids.includes(id) && sheet.clinic === clinic);
    if (orders.length === 0 || orders.length < ids.length) throw new ServiceError(404, "空中药房订单不存在");
    if (orders.some(({ paid }) => paid)) throw new ServiceError(400, "订单已支付，请勿重复支付");
    const payOrder = { id: newId(), clinic, orders, totalFee: total(orders.map(feeOf)) };
    this.payOrders.set(payOrder.id, payOrder);
    return payOrder;
  }

  findPayOrder(clinic: Clinic, id: string): PayOrder | undefined {
    const payOrder = this.payOrders.get(id);
    return payOrder?.clinic === clinic ? payOrder : undefined;
  }

  /** Pays orders from the clinic's wallet. The pharmacy then sends the medicine. */
  pay({ clinic, orders, totalFee }: PayOrder, charges: Charges): void {
    if (orders.some(({ paid }) => paid)) throw new ServiceError(400, "订单已支付，请勿重复支付");
    // something may have been refunded since the orders were put together
    if (total(orders.map(feeOf)) !== totalFee) throw new ServiceError(400, "订单金额已变化，请重新支付");
    const balance = total([this.balanceOf(clinic), -totalFee]);
    if (balance < 0) throw new ServiceError(400, "钱包余额不足");
    this.balances.set(clinic.clinicId, balance);
    for (const order of orders) {
      order.paid = this.world.now();
      const counts = wantedLines(order.form).map((line) => [line.id, keptCount(line)] as const);
      charges.setDispensed(order.sheet, new Map(counts));
    }
  }

  /** The tracking entries of the parcel, the latest first. */
  tracesOf({ paid, pharmacy }: PharmacyOrder): { time: Date; content: string }[] {
    if (!paid) return [];
    const steps = [`${pharmacy.name}已接单`, "药品已调配，等待揽收", "快递已揽收", "快件运输中", "已签收"];
    const traces = steps.map((content, index) => ({ time: addHours(paid, index * 8), content }));
    return traces.filter(({ time }) => time <= this.world.now()).reverse();
  }
}

/** The lines that are paid and not refunded. Without herbs, there is nothing to prepare or to send. */
function wantedLines({ chargeFormItems }: ChargeForm): ChargeLine[] {
  const kept = chargeFormItems.filter((line) => !isUncharged(line) && !isTakenBack(line) && keptCount(line) > 0);
  return kept.every(isFee) ? [] : kept;
}

/** The price that the clinic pays. It depends on the pharmacy's prices, not on what the patient has paid. */
export const feeOf = ({ form }: PharmacyOrder): number =>
  total(
    wantedLines(form).map((line) => {
      const { unitCount, doseCount } = amountOf(line, keptCount(line));
      return product(line.sourceUnitPrice, unitCount, doseCount);
    }),
  );

/** Some may have been refunded before the clinic pays. */
export function dosesOf({ form }: PharmacyOrder): number | undefined {
  const [herb] = wantedLines(form);
  return herb && amountOf(herb, keptCount(herb)).doseCount;
}
