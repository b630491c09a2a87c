/*
 * Derives the entries for reports from the stores of charges, consultations, registrations,
 * dispensings and executions, without changing them. Each getter reads its stores anew and stamps
 * its entries with the clinic and a day. Income takes the longest path: every transaction of a
 * sheet is split between the lines that were not taken back, and each share other than zero
 * becomes one entry. Bills are described in one place, so that income and retail sales identify a
 * sheet in the same way.
 */
import { ChargeInvoiceType, PayMethod } from "../../../src/charge/data/charge-codes";
import { multiply } from "../../../src/data/goods/quantities";
import { operationTypeEnum } from "../../../src/pharmacy/data/pharmacy-codes";
import {
  RegistrationRevisitStatus,
  RegistrationStatusV2,
  RegistrationType,
} from "../../../src/registration/data/registration-codes";
import { toDay } from "../../dates";
import { total } from "../../money";
import { shareOut } from "../charge/bargains";
import {
  type ChargeLine,
  type ChargeSheet,
  isTakenBack,
  keptCount,
  linesOf,
  type Transaction,
} from "../charge/charge-sheets";
import { Charges } from "../charge/charges";
import { feeTypeOf } from "../clinic/fee-types";
import { prescriptions } from "../consultation/consultation-forms";
import { Consultations } from "../consultation/consultations";
import { Catalogue } from "../goods/goods";
import { Executions } from "../nurse/executions";
import { Patients } from "../patients/patients";
import type { Clinic } from "../people/people";
import { Dispensings } from "../pharmacy/dispensings";
import { Registrations } from "../registration/registrations";
import type { World } from "../world";
import type { Bill, BilledLine, BillKind, Booking, Custom, Earning, HandedGoods, Treatment } from "./book-entries";

/**
 * Other invoice types have no entry here and become "other" in billOf.
 */
const billKinds: Partial<Record<ChargeInvoiceType, BillKind>> = {
  [ChargeInvoiceType.outpatient]: "visit",
  [ChargeInvoiceType.retail]: "sale",
};

/** Converts a clinic's sheets to entries for reports. */
export class SheetEntries {
  constructor(
    private readonly world: World,
    private readonly clinic: Clinic,
  ) {}

  /** Income from charge sheets. A debt counts on the day on which the clinic accepted it. */
  get earnings(): Earning[] {
    // The billed lines and the shares are matched by index, so both must be made from the same
    // filtered list. Likewise, the shares have one row per transaction, in the order of the sheet.
    return this.sheets.flatMap((sheet) => {
      const bill = billOf(sheet);
      const lines = linesOf(sheet).filter((line) => !isTakenBack(line));
      const billed = lines.map((line) => this.billedLine(line));
      const shares = sharesOf(sheet, lines);
      return sheet.transactions.flatMap((transaction, place) => {
        const { payMode, cashier, created, presentAmount = 0 } = transaction;
        // The part of the payment that came from gifted money. The absolute value makes refunds
        // comparable: 20 of an amount of -100 gives 0.2.
        const giftShare = Math.abs(presentAmount / transaction.amount);
        const payment = {
          ...this.on(created),
          bill,
          payMode,
          cashier,
          giftShare,
          isRepayment: isRepayment(sheet, transaction),
        };
        // A line that got nothing from this transaction makes no entry.
        return shares[place]!.flatMap((amount, index) =>
          amount === 0 ? [] : { ...payment, line: billed[index]!, amount },
        );
      });
    });
  }

  get customs(): Custom[] {
    // Patients belong to the chain, so their histories can contain visits to its other clinics,
    // which the last filter removes.
    const visits = this.world
      .store(Patients)
      .ofChain(this.clinic.chainId)
      .flatMap((patient) => this.world.store(Consultations).historyOf(patient))
      .filter(({ clinic }) => clinic === this.clinic);
    // A retail sheet counts as a customer only once it has a transaction, whose date is then the
    // day of the sale.
    const sales = this.sheets.filter(({ type, transactions }) => type === ChargeInvoiceType.retail && transactions[0]);
    // A visit without a charge sheet uses its own id as the bill's id, through the default for
    // chargeSheetId.
    return [
      ...visits.map(
        ({ id, chargeSheetId = id, order, doctor, diagnosed, sheet }): Custom => ({
          ...this.on(diagnosed!),
          bill: {
            id: chargeSheetId,
            kind: "visit",
            orderId: order!.id,
            customer: order!.patient.id,
            biller: doctor?.employee,
          },
          isReturnVisit: sheet.revisitStatus === RegistrationRevisitStatus.again,
          prescriptionCount: prescriptions.flatMap(([list]) => sheet[list] ?? []).length,
        }),
      ),
      ...sales.map((sheet) => ({ ...this.on(sheet.transactions[0]!.created), bill: billOf(sheet) })),
    ];
  }

  get bookings(): Booking[] {
    const registrations = this.world.store(Registrations);
    // Registrations without a bill line count with a fee of 0 rather than being left out.
    return registrations.list(this.clinic, { type: RegistrationType.outpatientRegistration }).map((registration) => ({
      ...this.on(registration.day),
      doctorId: registration.doctor?.employee.id,
      state: bookingState(registrations.statusOf(registration)),
      fee: registrations.bills.lineOf(registration)?.receivableFee ?? 0,
    }));
  }

  get handedGoods(): HandedGoods[] {
    const dispensings = this.world.store(Dispensings).list(this.clinic.clinicId, {});
    // Makes one entry per item and dispenser: an operation with 3 items on a sheet with 2
    // dispensers gives 6 entries. The dispensers are those of the sheet, so a sheet without
    // dispensers gives none.
    return dispensings.flatMap(({ id: sheetId, operations, dispensers }) =>
      operations
        .filter(({ type }) => type === operationTypeEnum.dispensing)
        .flatMap(({ created, items }) =>
          items.flatMap(({ item: { formId, goods } }) => {
            const handed = { ...this.on(created), sheetId, formId, goodsId: goods.id, feeType: feeTypeOf(goods) };
            return dispensers.map((employee) => ({ ...handed, employee }));
          }),
        ),
    );
  }

  get treatments(): Treatment[] {
    const executions = this.sheets.flatMap((sheet) => this.world.store(Executions).of(sheet));
    // The amount is the executed part of the line's fee: 300 for 10 sessions, of which 2 were
    // done, gives 60. A total of 0 gives 0 instead of a division by zero. Items without a
    // productId are identified by their name.
    return executions
      .filter(({ isCanceled }) => !isCanceled)
      .flatMap(({ sheet, items, executors, created }) =>
        items.map(({ item: { productId, name, unit, line, total: times }, count }) => ({
          ...this.on(created),
          executorIds: executors.map(({ id }) => id),
          customer: billOf(sheet).customer,
          goodsId: productId ?? name,
          name,
          unit,
          count,
          amount: times > 0 ? (line.receivableFee / times) * count : 0,
        })),
      );
  }

  /** Patients in long-term care aren't on a hospital's ward. */
  readonly admissions = [];

  private get sheets(): ChargeSheet[] {
    return this.world.store(Charges).list(this.clinic.clinicId, {});
  }

  private on(date: Date) {
    return { clinic: this.clinic, day: toDay(date) };
  }

  /**
   * With several doses, the kept count is multiplied by the quantity per dose: 7 kept doses of 15
   * give 105. With a single dose, the kept count is used as it is. A product that the catalogue
   * doesn't know is identified by its name and gets its fee type from the line's product type.
   */
  private billedLine(line: ChargeLine): BilledLine {
    const { productId, productType, name, unit, unitCount, doseCount } = line;
    const goods = this.world.store(Catalogue).find(productId);
    return {
      goodsId: goods?.id ?? name,
      name,
      unit,
      count: multiply(keptCount(line), doseCount > 1 ? unitCount : 1),
      feeType: feeTypeOf(goods ?? { type: productType }),
    };
  }
}

/**
 * Without a patient the sheet's own id stands for the customer, so that two anonymous sales count
 * as two customers.
 */
function billOf({ id, type, patient, order, head }: ChargeSheet): Bill {
  // The seller takes precedence over the doctor. The name below follows the same test, which keeps
  // id and name of the same person together.
  const billerId = head.sellerId || head.doctorId;
  return {
    id,
    kind: billKinds[type] ?? "other",
    customer: patient?.id ?? id,
    department: head.departmentName,
    orderId: order?.id,
    biller: billerId ? { id: billerId, name: head.sellerId ? head.sellerName : head.doctorName } : undefined,
  };
}

/**
 * Also true for the payOwe entry that accompanies a repayment. The two are matched by the identity
 * of their Date objects, so they must share one object; an equal copy of the date would not match.
 */
const isRepayment = ({ transactions }: ChargeSheet, { payMode, created, ...transaction }: Transaction) =>
  transaction.isRepayment ||
  (payMode === PayMethod.payOwe && transactions.some((other) => other.isRepayment && other.created === created));

/**
 * Splits each transaction between the lines: payments by price, refunds by refunded amount. Each one only uses what the
 * earlier ones have left, because otherwise partial payments would shift cents between lines.
 */
function sharesOf(sheet: ChargeSheet, lines: readonly ChargeLine[]): number[][] {
  const prices = lines.map(({ receivableFee }) => receivableFee);
  // Refundable amounts are kept negative, because refunds have negative amounts and weights must
  // have the same sign as the amount.
  const left = { toPay: prices, toRefund: lines.map(({ refundedFee }) => -refundedFee) };
  return sheet.transactions.map((transaction, place) => {
    const { amount, refundOf } = transaction;
    // Repayments are split by the full prices and leave the remainders alone, so settling a debt
    // doesn't change how other payments are split.
    if (isRepayment(sheet, transaction)) return shareOut(amount, prices);
    // a refund before the lines were charged anew gave back what was paid
    const isEarlier = place < sheet.earlierTransactions;
    const side = refundOf && !isEarlier ? "toRefund" : "toPay";
    // What each line has received so far, as a negative number: a price of 60 with 20 left to pay
    // gives -40.
    const paid = prices.map((price, index) => total([left.toPay[index]!, -price]));
    const weights = refundOf && isEarlier ? paid : left[side];
    // Covers weights that are used up and weights whose sign doesn't fit the amount. The full
    // prices serve instead, and the remainders stay as they are.
    if (total(weights) * amount <= 0) return shareOut(amount, prices);
    const shares = shareOut(amount, weights);
    // Subtracting works for both directions. With prices 60 and 40, a payment of 50 takes 30 and
    // 20 and leaves 30 and 20. An earlier refund of -50 is then weighted by -30 and -20, and
    // subtracting its shares restores 60 and 40.
    left[side] = left[side].map((part, index) => total([part, -shares[index]!]));
    return shares;
  });
}

/**
 * Relies on the numeric order of the status codes: diagnosed, then refunded, then expired.
 * Canceled is tested by name, so it needn't lie below expired to count as returned.
 */
function bookingState(status: RegistrationStatusV2): Booking["state"] {
  const { diagnosed, refunded, expired, canceled } = RegistrationStatusV2;
  if (status < diagnosed) return "waiting";
  if (status < refunded) return "seen";
  return status < expired || status === canceled ? "returned" : "lapsed";
}
