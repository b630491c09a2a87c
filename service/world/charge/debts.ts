import { ChargeLockStatus, PayMethod } from "../../../src/charge/data/charge-codes";
import { ServiceError } from "../../http";
import { newId } from "../../ids";
import { toCent, total } from "../../money";
import type { Patient } from "../patients/patients";
import type { Clinic, Employee } from "../people/people";
import type { World } from "../world";
import { moneyIn, type Paid, Payments } from "./charge-payments";
import { type ChargeSheet, leftOf, openDebt, type Transaction } from "./charge-sheets";
import { Charges } from "./charges";
import { payerOf } from "./outside-payments";
import { type PayItem, PayModes } from "./pay-modes";

export interface Repayment {
  /** the sheets, each with its debt according to the client */
  debts: readonly [sheet: ChargeSheet, needPay: number][];
  item: PayItem;
  comment: string;
}

/** Patients' debts on sheets that count as paid. */
export class Debts {
  private readonly charges: Charges;
  private readonly payments: Payments;
  private readonly modes: PayModes;

  constructor(private readonly world: World) {
    this.charges = world.store(Charges);
    this.payments = world.store(Payments);
    this.modes = world.store(PayModes);
  }

  /** The sheets on which the patient has a debt, the oldest first. */
  of({ clinicId }: Clinic, patient: Patient): ChargeSheet[] {
    const sheets = this.charges.list(clinicId, {}).filter((sheet) => sheet.patient === patient && openDebt(sheet) > 0);
    return sheets.reverse();
  }

  /** Repays several debts with one payment. If it isn't enough for all, the first ones are paid. */
  repay({ debts, item, comment }: Repayment, employee: Employee): Paid {
    const [checked] = moneyIn([item]);
    const [first] = debts;
    if (!first) throw new ServiceError(400, "请至少选择一项进行还款");
    if (!checked || checked.payMode === PayMethod.payOwe) throw new ServiceError(400, "请选择还款方式");
    const sheets: [ChargeSheet, ...ChargeSheet[]] = [first[0], ...debts.slice(1).map(([sheet]) => sheet)];
    if (new Set(sheets).size < sheets.length) throw new ServiceError(400, "欠费单重复");
    if (sheets.some(({ patient }) => patient !== sheets[0].patient))
      throw new ServiceError(400, "只能合并同一患者的欠费单");
    for (const [sheet, needPay] of debts) {
      this.payments.requireCurrent(sheet, undefined, employee);
      // this also refuses a repayment that is sent twice because its reply was lost
      if (toCent(needPay) !== openDebt(sheet)) throw new ServiceError(400, "欠费金额已变化，请刷新后重试");
    }
    this.requireOneMember(sheets, checked);
    const buyer = this.charges.buyerOf(sheets[0]);
    const requireDue = () => {
      if (checked.amount > total(sheets.map(openDebt))) throw new ServiceError(400, "还款金额不能超过欠费金额");
      this.modes.require(buyer, [checked]);
    };
    requireDue();

    const settle = (outsideId?: string) => {
      requireDue();
      let left = checked.amount;
      for (const sheet of sheets) {
        const amount = Math.min(left, openDebt(sheet));
        if (amount === 0) continue;
        left = total([left, -amount]);
        const created = this.world.now();
        const part = { ...checked, amount };
        const { payMode, paySubMode } = part;
        const details = { ...this.modes.take(buyer, part), outsideId };
        const transactions = [
          ...sheet.transactions,
          ...debtsPaid(sheet, amount, created).map((debt) => ({ ...debt, cashier: employee })),
          { id: newId(), created, payMode, paySubMode, amount, isRepayment: true, cashier: employee, ...details },
        ];
        this.charges.commit(sheet, { transactions }, { name: "还款", amount, comment, createdByName: employee.name });
      }
    };
    if (checked.payMode === PayMethod.payKIVPay) {
      const wait = { lock: ChargeLockStatus.chargeStation, payer: payerOf(checked.authCode), item: checked };
      return this.payments.waitFor(sheets, wait, settle);
    }
    settle();
    return undefined;
  }

  /** A member card can only repay sheets that got their discounts from that card. */
  private requireOneMember(sheets: readonly ChargeSheet[], { payMode }: PayItem): void {
    const members = new Set(sheets.map((sheet) => this.charges.buyerOf(sheet).member));
    if (payMode === PayMethod.payMemberCard && members.size > 1) {
      throw new ServiceError(400, "欠费单享受了不同会员卡折扣，请组合相同会员卡的欠费单还款");
    }
  }
}

/** The entries that reduce a sheet's debts by an amount, the oldest first. */
function debtsPaid(sheet: ChargeSheet, amount: number, created: Date): Transaction[] {
  let left = amount;
  return sheet.transactions.flatMap((debt) => {
    if (debt.payMode !== PayMethod.payOwe || debt.amount < 0) return [];
    const part = Math.min(left, leftOf(sheet, debt));
    if (part <= 0) return [];
    left = total([left, -part]);
    return { id: newId(), created, payMode: PayMethod.payOwe, amount: -part, refundOf: debt };
  });
}
