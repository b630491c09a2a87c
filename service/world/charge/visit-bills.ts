import { ChargeInvoiceType, ChargeSourceFormType } from "../../../src/charge/data/charge-codes";
import type { Json } from "../../http";
import { total } from "../../money";
import { ordersOf } from "../consultation/consultation-charges";
import type { ChargedFees, ChargedPart } from "../consultation/consultation-sheet";
import { type Consultation, Consultations } from "../consultation/consultations";
import type { World } from "../world";
import { inProportion, isPrice, shareOut } from "./bargains";
import { fillsParcel, isSame, withOrders } from "./changed-orders";
import { isFormula } from "./charge-prices";
import {
  type ChargeForm,
  type ChargeLine,
  type ChargeSheet,
  formStatus,
  heldMoney,
  isUncharged,
  linesOf,
  type SheetTotals,
} from "./charge-sheets";
import type { Charges } from "./charges";
import { OutsidePayments } from "./outside-payments";
import { isFee } from "./outside-pharmacies";
import { isWholeOnly } from "./whole-sheets";

const { registration } = ChargeSourceFormType;

interface Orders {
  forms: Json[];
  /** what the doctor has agreed on with the patient for all of it */
  total?: unknown;
}

/**
 * The bills of consultations. Doctors change their orders there, and cashiers everything else: a changed record doesn't
 * touch the bill, and a changed order only its own lines.
 */
export class VisitBills {
  /** what each consultation has put on which sheet */
  private readonly orders = new Map<Consultation, Orders & { sheet: ChargeSheet }>();

  constructor(
    private readonly world: World,
    private readonly charges: Charges,
  ) {}

  /** Carries changed orders over to the bill. */
  follow(consultation: Consultation): void {
    const { clinic, order, diagnosed, sheet: ordered } = consultation;
    if (!order) return;
    const feeSheet = this.charges.feeSheetOf(order, ordered.registration?.registrationSheetId);
    const known =
      this.charges.find(clinic.clinicId, consultation.chargeSheetId) ?? (feeSheet && this.openSheet(feeSheet));
    const isFeeElsewhere = !!feeSheet && feeSheet !== known;
    const now = ordersOf(consultation).filter(
      ({ sourceFormType }) => !isFeeElsewhere || sourceFormType !== registration,
    );
    const before = this.ordersOn(known, consultation, now);
    if (before.forms.length === 0 && now.length === 0) return;
    const sheet = known ?? {
      ...this.charges.blank(clinic, ChargeInvoiceType.outpatient, order.patient, diagnosed),
      order,
    };
    const head = { ...sheet.head, ...visitOf(consultation) };
    const after = { sheet, forms: now, total: ordered.expectedTotalPrice };
    this.orders.set(consultation, after);
    if (known && isSame([before.forms, before.total], [now, after.total])) {
      // no new signature: what the cashier is doing with the bill still holds
      if (!isSame(sheet.head, head)) this.charges.publish(Object.assign(sheet, { head }));
      return;
    }
    const forms = withOrders(sheet.forms, before.forms, now);
    if (forms.every(({ sourceFormType }) => sourceFormType === ChargeSourceFormType.delivery)) {
      if (known) this.charges.remove(known);
      return;
    }
    const isEmptied = fillsParcel(sheet.forms) && !fillsParcel(forms);
    const choices = isEmptied ? { ...sheet.choices, deliveryInfo: undefined } : sheet.choices;
    const bill = reopened(
      { ...sheet, patient: order.patient, order, forms, choices, head },
      sheet,
      isWholeOnly(this.world, clinic),
    );
    // bargaining ends with the first payment
    const isOpen = linesOf(sheet).every(isUncharged);
    this.charges.commit(sheet, isOpen ? this.bargained(bill, before, after) : this.charges.priced(bill));
  }

  /** What the bill has of a consultation until now. */
  private ordersOn(bill: ChargeSheet | undefined, consultation: Consultation, now: readonly Json[]): Orders {
    const known = this.orders.get(consultation);
    if (known && known.sheet === bill) return known;
    // the doctor may change the fee that the front desk has put there, but not in a second consultation
    const isFirst = this.world.store(Consultations).findByOrder(consultation.order!) === consultation;
    const fee = bill?.forms.filter(({ sourceFormType }) => sourceFormType === registration) ?? [];
    const [price] = linesOf({ forms: fee }).map(({ totalPrice }) => totalPrice);
    // as long as the doctor doesn't, the fee stays as the cashier has made it
    const same = now.filter(
      ({ sourceFormType, chargeFormItems: [line] }) =>
        sourceFormType === registration && line.sourceUnitPrice === price,
    );
    return { forms: !isFirst ? [] : same.length > 0 ? same : fee };
  }

  /** The sheet, if the patient hasn't started to pay it: then the doctor's orders are added to it. */
  private openSheet(sheet: ChargeSheet): ChargeSheet | undefined {
    const isOpen = linesOf(sheet).every(isUncharged) && !sheet.isClosed;
    return isOpen && !this.world.store(OutsidePayments).waitingFor(sheet.id) ? sheet : undefined;
  }

  /** The bill with what was agreed on last for the whole sheet, by the cashier or the doctor. For less, it is less. */
  private bargained(bill: ChargeSheet, before: Orders, after: Orders): ChargeSheet {
    const withAdjustment = (expectedAdjustmentFee: number) =>
      this.charges.priced({ ...bill, choices: { ...bill.choices, expectedAdjustmentFee } });
    const now = this.agreedFor(bill, after);
    const isSaidAnew = now.adjustment !== this.agreedFor(bill, before).adjustment;
    const { adjustment, rounded: price } = isSaidAnew ? now : bill.totals;
    const regular = withAdjustment(0);
    if (!adjustment) return regular;
    return withAdjustment(inProportion(adjustment, price, Math.min(price, regular.totals.rounded)));
  }

  /** What a doctor's orders cost alone, and by how much he has changed that. */
  private agreedFor(bill: ChargeSheet, { forms, total: agreed }: Orders): Pick<SheetTotals, "rounded" | "adjustment"> {
    const { memberId, useMemberFlag, promotions } = bill.choices;
    const alone = { forms: withOrders([], [], forms), choices: { memberId, useMemberFlag, promotions } };
    const { rounded } = this.charges.priced({ ...bill, ...alone }).totals;
    return { rounded, adjustment: isPrice(agreed) ? total([agreed, -rounded]) : 0 };
  }

  /** Tells the doctors what is charged, which they can't change any more. */
  tell(sheet: ChargeSheet): void {
    const consultations = [...this.orders].flatMap(([one, orders]) => (orders.sheet === sheet ? one : []));
    if (consultations.length === 0) return;
    const charged = new Map<string, ChargedPart>();
    const received = receivedByLine(sheet);
    const chargedLines = (form: ChargeForm) =>
      form.chargeFormItems
        .filter((line) => !isUncharged(line))
        .map((line) => ({
          id: line.sourceFormItemId,
          chargeStatus: line.status as number,
          receivableFee: line.receivableFee,
          receivedPrice: received.get(line.id) ?? 0,
          refundedFee: line.refundedFee,
        }));
    for (const form of sheet.forms) {
      const lines = chargedLines(form);
      if (lines.length === 0) continue;
      for (const { id, ...line } of lines) if (id) charged.set(id, line);
      const { sourceFormId } = form;
      if (!sourceFormId || form.sourceFormType === ChargeSourceFormType.decoction) continue;
      // the doctor sees one price for herbs and their processing, which the bill keeps apart
      const processing = sheet.forms.filter(
        (one) => one.sourceFormId === sourceFormId && one.sourceFormType === ChargeSourceFormType.decoction,
      );
      charged.set(sourceFormId, {
        chargeStatus: formStatus(form),
        ...sumOf([...lines, ...processing.flatMap(chargedLines)]),
        medicines: sumOf(lines),
      });
    }
    for (const consultation of consultations)
      this.world.store(Consultations).setCharge(consultation, sheet.id, charged);
  }
}

/** What the bill says about the visit. */
function visitOf({ doctor, sheet }: Consultation): Json {
  const { departmentId, departmentName, isHospitalizationSheet, medicalRecord } = sheet;
  const { chiefComplaint, diagnosis, diagnosisInfos, extendDiagnosisInfos = [] } = medicalRecord ?? {};
  // dentists write one diagnosis for each group of teeth
  const ofTeeth = extendDiagnosisInfos.flatMap(({ value }: Json) => value ?? []);
  return {
    departmentId,
    departmentName,
    doctorId: doctor?.employee.id,
    doctorName: doctor?.employee.name,
    chiefComplaint,
    diagnosis: diagnosis || ofTeeth.map(({ name }: Json) => name).join("，"),
    diagnosisInfos: diagnosisInfos ?? ofTeeth,
    isHospitalizationSheet,
  };
}

/**
 * New orders on a closed bill open it again. What the patient didn't want there stays left out, unless the clinic charges
 * only whole sheets.
 */
function reopened(bill: ChargeSheet, { isClosed, forms }: ChargeSheet, isWhole: boolean): ChargeSheet {
  const known = new Map(linesOf({ forms }).map((line) => [line.id, line]));
  const isNew = ({ id, unitCount, doseCount }: ChargeLine) => {
    const before = known.get(id);
    return !before || before.unitCount < unitCount || before.doseCount < doseCount;
  };
  if (!isClosed || !linesOf(bill).some(isNew)) return bill;
  if (isWhole) return { ...bill, isClosed: false };
  const wanted = bill.forms.filter(({ chargeFormItems }) => chargeFormItems.some(isNew));
  // what is wanted is processed and sent as before
  const isServed = (form: ChargeForm) =>
    form.sourceFormType === ChargeSourceFormType.delivery
      ? fillsParcel(wanted)
      : wanted.some(({ id }) => id === (form.processInfo?.chargeFormId ?? form.id));
  // nobody takes only the herb that the doctor has added
  const isTaken = (form: ChargeForm, line: ChargeLine) =>
    isNew(line) || (isFee(line) ? isServed(form) : isFormula(form) && wanted.includes(form));
  for (const form of bill.forms)
    for (const line of form.chargeFormItems) if (!isTaken(form, line)) line.isLeftOut = true;
  return { ...bill, isClosed: false };
}

const sumOf = (parts: readonly Required<ChargedFees>[]): ChargedFees => ({
  receivableFee: total(parts.map(({ receivableFee }) => receivableFee)),
  receivedPrice: total(parts.map(({ receivedPrice }) => receivedPrice)),
  refundedFee: total(parts.map(({ refundedFee }) => refundedFee)),
});

/** The money paid and not refunded for each line. If the sheet is only partly paid, each line gets its share. */
function receivedByLine(sheet: ChargeSheet): Map<string, number> {
  const lines = linesOf(sheet).filter((line) => !isUncharged(line));
  const claims = lines.map(({ receivableFee, refundedFee }) => total([receivableFee, -refundedFee]));
  const shares = shareOut(Math.min(total([heldMoney(sheet), -sheet.markup]), total(claims)), claims);
  return new Map(lines.map(({ id }, index) => [id, shares[index]!]));
}
