import { ChargeInvoiceType, ChargeListViewTabId, ChargeStatus } from "../../../src/charge/data/charge-codes";
import { isWithin } from "../../dates";
import { type Json, ServiceError } from "../../http";
import { newId } from "../../ids";
import { matches } from "../../pinyin";
import { holdsFeeOf } from "../consultation/consultation-charges";
import { Consultations } from "../consultation/consultations";
import { type PatientOrder, PatientOrders } from "../patients/patient-orders";
import { type Patient, Patients } from "../patients/patients";
import type { Clinic, Employee } from "../people/people";
import { Dispensings } from "../pharmacy/dispensings";
import { PharmacyOrders } from "../pharmacy/pharmacy-orders";
import { Stock } from "../stock/stock";
import type { World } from "../world";
import { type Buyer, discountsWith } from "./charge-offers";
import { identified, priceForms } from "./charge-prices";
import {
  afterWork,
  type ChargeAction,
  type ChargeSheet,
  isReturned,
  isTakenBack,
  isUncharged,
  keepingCharged,
  linesOf,
  openDebt,
  owedRefund,
  statusOf,
} from "./charge-sheets";
import { isFee, pharmacyOf } from "./outside-pharmacies";
import { VisitBills } from "./visit-bills";

export interface ChargeListQuery {
  keyword?: string | undefined;
  tab?: ChargeListViewTabId | undefined;
  statuses?: ChargeStatus[] | undefined;
  firstDay?: string | undefined;
  lastDay?: string | undefined;
}

const { tabNormal, tabPending, tabOwe } = ChargeListViewTabId;

/** The clinics' charge sheets with their lines and prices. They are paid through `Payments`. */
export class Charges {
  private readonly sheets = new Map<string, ChargeSheet>();
  private readonly watchers: ((sheet: ChargeSheet) => void)[] = [];
  /** the registrations that were withdrawn with a refund: their fees aren't charged anew */
  readonly withdrawn = new Set<string>();
  private readonly visits: VisitBills;

  constructor(private readonly world: World) {
    this.visits = new VisitBills(world, this);
    world.store(Consultations).watch((consultation) => this.visits.follow(consultation));
  }

  find(clinicId: string, id: string | undefined): ChargeSheet | undefined {
    const sheet = this.sheets.get(id ?? "");
    return sheet?.clinic.clinicId === clinicId ? sheet : undefined;
  }

  ofOrder(order: PatientOrder): ChargeSheet[] {
    return [...this.sheets.values()].filter((sheet) => sheet.order === order);
  }

  /** Lists sheets, the latest first. Without a tab, lists all that match. */
  list(clinicId: string, { keyword, tab, statuses, firstDay, lastDay }: ChargeListQuery): ChargeSheet[] {
    const isWanted = (sheet: ChargeSheet) =>
      (tab === undefined || isIn(tab, sheet)) &&
      (!statuses || statuses.includes(statusOf(sheet))) &&
      isWithin(sheet.created, firstDay, lastDay) &&
      isNamedSo(sheet, keyword?.trim());
    return this.ofClinic(clinicId)
      .filter(isWanted)
      .sort((one, other) => other.created.getTime() - one.created.getTime());
  }

  counts(clinicId: string) {
    const sheets = this.ofClinic(clinicId);
    const count = (isCounted: (sheet: ChargeSheet) => boolean) => sheets.filter(isCounted).length;
    return {
      allCount: sheets.length,
      draftCount: count((sheet) => isIn(tabPending, sheet)),
      normalCount: count(({ isNetworkDraft }) => !isNetworkDraft),
      onlineCount: count(({ type }) => type === ChargeInvoiceType.onlineConsultation),
      owedCount: count((sheet) => isIn(tabOwe, sheet)),
      unchargedCount: count((sheet) => isIn(tabNormal, sheet)),
    };
  }

  /** A new sheet that isn't stored yet. */
  blank(clinic: Clinic, type: ChargeInvoiceType, patient?: Patient, created = this.world.now()): ChargeSheet {
    return {
      id: newId(),
      signature: "",
      clinic,
      type,
      order: undefined,
      patient,
      created,
      changed: created,
      head: {},
      forms: [],
      choices: {},
      offers: {},
      totals: { rounded: 0, adjustment: 0 },
      markup: 0,
      transactions: [],
      earlierTransactions: 0,
      actions: [],
      payModeChanges: [],
      strandedPayments: [],
      isClosed: false,
      isNetworkDraft: false,
      isRedeemed: false,
    };
  }

  /**
   * The sheet of a new sale. If the device has sent the same draft before, it is the existing sheet, so that nothing is
   * charged twice.
   */
  openSale(clinic: Clinic, localDraftId: string | undefined): ChargeSheet {
    const known = this.ofClinic(clinic.clinicId).find(({ head }) => localDraftId && head.localDraftId === localDraftId);
    if (known && statusOf(known) !== ChargeStatus.unCharged) throw new ServiceError(400, "该零售单已收费");
    return known ?? this.blank(clinic, ChargeInvoiceType.retail);
  }

  /**
   * Returns the sheet with a client's changes and new prices, without changing the sheet itself. `isChoice`: the
   * patient only takes the sent lines for now. Sales always contain only what was sent.
   */
  revised(sheet: ChargeSheet, request: Json, isChoice = false): ChargeSheet {
    const { chargeForms, choices, head } = partsOf(request);
    const isSale = sheet.type !== ChargeInvoiceType.outpatient;
    const isUnpaid = linesOf(sheet).every(isUncharged);
    const patient = this.world.store(Patients).find(sheet.clinic.chainId, request.patientId);
    const { memberId, useMemberFlag } = sheet.choices;
    return this.priced({
      ...sheet,
      ...(chargeForms && isSale && isUnpaid && { patient }),
      ...(chargeForms && {
        forms: keepingCharged(
          sheet.forms,
          chargeForms.map((form) => identified(withOrigin(sheet, form))),
          isChoice && sheet.type !== ChargeInvoiceType.retail,
        ),
      }),
      choices: {
        // forms are sent together with all choices: a missing one was taken back
        ...(!chargeForms && sheet.choices),
        ...choices,
        ...(request.deliveryType === 0 && { deliveryInfo: undefined }),
        // the card can't be changed after a payment, because refunds go back to it
        ...(!isUnpaid && { memberId, useMemberFlag }),
      },
      head: { ...sheet.head, ...head },
    });
  }

  /** The patient, and the member whose card and points are used: the chosen one or the patient himself. */
  buyerOf({ clinic, patient, choices }: ChargeSheet): Buyer {
    if (choices.useMemberFlag === 0) return { clinic, patient, member: undefined };
    const chosen = this.world.store(Patients).find(clinic.chainId, choices.memberId);
    return { clinic, patient, member: chosen ?? patient };
  }

  /** Stores a new state of the sheet, and notifies everybody who watches the clinic's sheets. */
  commit(
    sheet: ChargeSheet,
    next: Partial<ChargeSheet>,
    action?: Omit<ChargeAction, "id" | "created">,
    changed = this.world.now(),
  ): void {
    Object.assign(sheet, next, { id: sheet.id, signature: newId(), changed });
    if (action) sheet.actions = [...sheet.actions, { id: newId(), created: sheet.changed, ...action }];
    const { patient, clinic, created } = sheet;
    if (sheet.order?.patient !== patient)
      sheet.order = patient && this.world.store(PatientOrders).open(clinic, patient, created);
    this.sheets.set(sheet.id, sheet);
    this.world.store(Dispensings).follow(sheet);
    this.world.store(PharmacyOrders).follow(sheet);
    this.visits.tell(sheet);
    for (const watcher of this.watchers) watcher(sheet);
    this.publish(sheet);
  }

  /** Calls the watcher for every existing sheet, and again for each new or changed one. */
  watch(watcher: (sheet: ChargeSheet) => void): void {
    [...this.sheets.values()].forEach(watcher);
    this.watchers.push(watcher);
  }

  /** Notifies the clients that show the sheet, so that they load it again. */
  publish({ id, clinic: { chainId, clinicId }, order }: ChargeSheet): void {
    this.world.push.publish(
      "chargeMessage",
      { chargeSheetId: id, patientOrderId: order?.id, chainId, clinicId },
      { clinicId },
    );
  }

  /** Deletes an unpaid sheet. One that was paid before it was charged anew is closed: its money stays in the books. */
  remove(sheet: ChargeSheet): void {
    if (!linesOf(sheet).every(isUncharged)) throw new ServiceError(400, "收费单已收费，不能删除");
    // or nobody would ever find the payer's money
    if (sheet.strandedPayments.length > 0) throw new ServiceError(400, "有付款没有计入收费单，请先退款");
    if (sheet.transactions.length > 0) {
      this.commit(sheet, { isClosed: true, isNetworkDraft: false });
      return;
    }
    this.sheets.delete(sheet.id);
    this.world.store(Stock).unlock(sheet.id);
    this.publish(sheet);
  }

  close(sheet: ChargeSheet, employee: Employee): void {
    if (statusOf(sheet) !== ChargeStatus.unCharged) throw new ServiceError(400, "收费单已收费，不能关闭");
    this.commit(
      sheet,
      { isClosed: true, isNetworkDraft: false },
      { name: "关闭", amount: 0, comment: "", createdByName: employee.name },
    );
  }

  reopen(sheet: ChargeSheet, employee: Employee): void {
    if (!sheet.isClosed) throw new ServiceError(400, "收费单未关闭");
    this.commit(sheet, this.priced({ ...sheet, isClosed: false }), {
      name: "重新打开",
      amount: 0,
      comment: "",
      createdByName: employee.name,
    });
  }

  /** Returns a refunded sheet as an unpaid one, to be charged again. Its history is kept. */
  renewed(sheet: ChargeSheet): ChargeSheet {
    if (!isReturned(sheet)) throw new ServiceError(400, "只有已退费的收费单可以重新收费");
    if (owedRefund(sheet) > 0) throw new ServiceError(400, "还有退款未退给患者，请先退款");
    const takenBack = new Set(
      linesOf(sheet)
        .filter(isTakenBack)
        .map(({ id }) => id),
    );
    const forms = sheet.forms.filter(({ sourceFormId }) => !this.withdrawn.has(sourceFormId)).map(identified);
    if (forms.length === 0) throw new ServiceError(400, "患者已退号，请重新挂号");
    for (const line of linesOf({ forms })) if (takenBack.has(line.id)) line.isLeftOut = true;
    return this.priced({ ...sheet, forms, markup: 0, earlierTransactions: sheet.transactions.length });
  }

  /**
   * The sheet for a cashier who wants to charge it. Refunded sheets are renewed first, unless that was already done.
   */
  chargedAnew(sheet: ChargeSheet): ChargeSheet {
    return isReturned(sheet) ? this.renewed(sheet) : sheet;
  }

  /** Sets the dispensed quantity of each line. */
  setDispensed(sheet: ChargeSheet, counts: ReadonlyMap<string, number>): void {
    const { signature } = sheet;
    for (const line of linesOf(sheet)) line.dispensedCount = counts.get(line.id) ?? line.dispensedCount;
    // who has given back all herbs of an outside pharmacy gets its fees back, too
    for (const { chargeFormItems } of sheet.forms.filter(pharmacyOf))
      if (chargeFormItems.every((line) => isFee(line) || line.dispensedCount === 0))
        for (const fee of chargeFormItems) fee.dispensedCount = 0;
    this.commit(sheet, {});
    sheet.signature = afterWork(signature);
  }

  private ofClinic(clinicId: string): ChargeSheet[] {
    return [...this.sheets.values()].filter(({ clinic }) => clinic.clinicId === clinicId);
  }

  /** The sheet with today's prices. */
  priced(sheet: ChargeSheet): ChargeSheet {
    const isFirstCharge = linesOf(sheet).every(isUncharged);
    // coupons and points only apply to the first payment: lines ordered later only get discounts
    const { memberId, useMemberFlag, promotions } = sheet.choices;
    const choices = isFirstCharge ? sheet.choices : { memberId, useMemberFlag, promotions };
    const { forms, offers, markup, totals } = priceForms(this.world, this.buyerOf(sheet), sheet.forms, choices);
    if (!isFirstCharge) {
      const charged = new Set(linesOf(sheet).flatMap((line) => (isUncharged(line) ? [] : line.id)));
      const discounts = discountsWith(sheet.offers.promotions ?? [], offers.promotions, charged);
      return { ...sheet, forms, offers: { ...sheet.offers, promotions: discounts } };
    }
    return {
      ...sheet,
      forms,
      offers,
      markup,
      totals,
      choices: { ...sheet.choices, expectedAdjustmentFee: totals.adjustment },
    };
  }

  /** With other bills the patient may have spent points that an unpaid one still offers, or earned a coupon. */
  upToDate(sheet: ChargeSheet): ChargeSheet {
    const isOpen = !sheet.isClosed && statusOf(sheet) === ChargeStatus.unCharged;
    return isOpen ? Object.assign(sheet, this.priced(sheet)) : sheet;
  }

  /** The sheet on which the front desk has put the fee of a registration. */
  feeSheetOf(order: PatientOrder, registrationId: string | undefined): ChargeSheet | undefined {
    return registrationId ? this.ofOrder(order).find((sheet) => holdsFeeOf(sheet, registrationId)) : undefined;
  }
}

function isIn(tab: ChargeListViewTabId, sheet: ChargeSheet): boolean {
  if (tab === tabOwe) return openDebt(sheet) > 0;
  if (sheet.isClosed || sheet.isNetworkDraft !== (tab === tabPending)) return false;
  return tab === tabPending || [ChargeStatus.unCharged, ChargeStatus.partCharged].includes(statusOf(sheet));
}

/** Whether the keyword matches the patient, a line or the visit's number. */
function isNamedSo(sheet: ChargeSheet, keyword: string | undefined): boolean {
  const { patient, order } = sheet;
  if (!keyword || order?.no === keyword) return true;
  return (
    (!!patient && matches(keyword, patient, patient.mobile)) ||
    linesOf(sheet).some(({ name }) => typeof name === "string" && name.includes(keyword))
  );
}

/** Adds what clients don't send: which lines of the doctor's sheet these are, and how much was ordered there. */
function withOrigin({ forms }: ChargeSheet, sent: Json): Json {
  const known = forms.find(({ id }) => id === sent.id);
  if (!known) return sent;
  const lines = new Map(known.chargeFormItems.map((line) => [line.id, line]));
  return {
    sourceFormId: known.sourceFormId,
    ...sent,
    chargeFormItems: sent.chargeFormItems?.map((line: Json) => {
      const own = lines.get(line.id);
      return { sourceFormItemId: own?.sourceFormItemId, ordered: own?.ordered, ...line };
    }),
  };
}

const choiceNames = new Set([
  ...["memberId", "useMemberFlag", "promotions", "giftRulePromotions", "couponPromotions", "patientPointsInfo"],
  ...["patientCardPromotions", "patientPointDeductProductPromotions", "deliveryInfo"],
  "expectedAdjustmentFee",
]);

/** The members that clients may set for the whole sheet. All others are calculated here. */
const headNames = new Set([
  ...["doctorId", "doctorName", "departmentId", "departmentName", "consultantId", "consultantName"],
  ...["sellerId", "sellerName", "sellerDepartmentId", "sellerDepartmentName", "retailType", "localDraftId"],
  ...["diagnosis", "diagnosisInfos", "chiefComplaint", "contactMobile", "source"],
]);

function partsOf({ chargeForms, draftId, ...others }: Json): {
  chargeForms: Json[] | undefined;
  choices: Json;
  head: Json;
} {
  if (chargeForms !== undefined && !Array.isArray(chargeForms)) throw new ServiceError(400, "收费项目格式不正确");
  const members = { ...others, ...(draftId && { localDraftId: draftId }) };
  const pick = (names: Set<string>) =>
    Object.fromEntries(Object.entries(members).filter(([name, value]) => names.has(name) && value !== null));
  return { chargeForms, choices: pick(choiceNames), head: pick(headNames) };
}
