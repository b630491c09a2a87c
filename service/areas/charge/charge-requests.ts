/*
 * Looks up the sheets and outside payments that a request names, and checks the rights that depend
 * on what is on them. Handlers call it before they change anything; it throws when a record is
 * missing or the employee may not proceed. For edits it returns the known sheet beside its
 * revision, and the caller has to commit that revision itself.
 */
import { ChargeStatus } from "../../../src/charge/data/charge-codes";
import { found, type Json, type ServiceContext, ServiceError } from "../../http";
import { requireBargainingRight } from "../../world/charge/bargaining-rights";
import { Payments } from "../../world/charge/charge-payments";
import { type ChargeSheet, statusOf } from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { type OutsidePayment, OutsidePayments } from "../../world/charge/outside-payments";
import { requireCountable } from "../../world/charge/sold-quantities";
import type { World } from "../../world/world";
import { namedPatient } from "../patients/patient-records";
import { requireCashier } from "./cashier-rights";

export const missingSheet = "收费单不存在或已被删除";

/** Finds the records that a request about charge sheets names. Records of other clinics count as missing. */
export class ChargeRequests {
  constructor(private readonly world: World) {}

  sheet(c: ServiceContext, id = c.req.param("id")): ChargeSheet {
    return found(this.world.store(Charges).find(c.var.session.clinic.clinicId, id), missingSheet);
  }

  /** A sheet for which the employee may take or return money. `sent`: the forms that come with a payment. */
  sheetAtDesk(c: ServiceContext, id = c.req.param("id"), sent: readonly Json[] = []): ChargeSheet {
    // The sheet must be found first, since its forms decide who may proceed. Forms sent along
    // count too: a registration sheet with a medicine form added is no longer open to the front
    // desk.
    const sheet = this.sheet(c, id);
    requireCashier(c, [...sheet.forms, ...sent]);
    return sheet;
  }

  outsidePayment(c: ServiceContext, id = c.req.param("id")): OutsidePayment {
    return this.atDesk(c, this.world.store(OutsidePayments).find(id ?? ""));
  }

  outsideRepayment(c: ServiceContext): OutsidePayment {
    return this.atDesk(c, this.world.store(OutsidePayments).findRepayment(c.req.param("id") ?? ""));
  }

  /**
   * One payment may cover several sheets. If even one is not found in this clinic, the whole
   * payment counts as missing, and the right is checked for each sheet. An unknown payment has an
   * empty list, which passes `every`, but `found` still refuses it.
   */
  private atDesk(c: ServiceContext, payment: OutsidePayment | undefined): OutsidePayment {
    const charges = this.world.store(Charges);
    const sheets = payment?.sheetIds.map((sheetId) => charges.find(c.var.session.clinic.clinicId, sheetId)) ?? [];
    const own = found(sheets.every(Boolean) ? payment : undefined, "支付记录不存在");
    for (const sheet of sheets) requireCashier(c, sheet!.forms);
    return own;
  }

  /** An unpaid sale, and the same sale with the changes that the client sent. */
  revisedSale(
    c: ServiceContext,
    json: Json,
    { isKept = true, isChoice = false } = {},
  ): [known: ChargeSheet, next: ChargeSheet] {
    const { clinic, employee } = c.var.session;
    const charges = this.world.store(Charges);
    const known = json.id ? this.sheet(c, json.id) : charges.openSale(clinic, json.draftId);
    // A signature is compared only for a sheet named by id; a sale found through `draftId` passes
    // none.
    this.world.store(Payments).requireCurrent(known, json.id && json.dataSignature, employee);
    if (known.isClosed) throw new ServiceError(400, "收费单已关闭");
    if (statusOf(known) !== ChargeStatus.unCharged) throw new ServiceError(400, "收费单已收费，不能修改");
    // With `isKept` false the patient's id is used as sent, without going through `namedPatient`.
    const patientId = isKept ? namedPatient(this.world, clinic, json)?.id : json.patient?.id;
    const next = charges.revised(known, { ...json, patientId }, isChoice);
    // Both checks compare the revision with the known sheet, so they must run after `revised` and
    // before a caller commits.
    requireCountable(this.world, known, next);
    requireBargainingRight(this.world, known, next, employee);
    return [known, next];
  }
}
