/*
 * Serves the requests that list, calculate, edit, hold, send out, lock, close and renew charge
 * sheets. Handlers find the sheet and check rights through `ChargeRequests`, change it through the
 * `Charges` store, and answer with `ChargeRecords`. Previews and calculations work on a revised
 * sheet and end without a commit; edits make the same revision and then commit it with an entry
 * that names the action and the employee. Checks come before the commit, so a refused request
 * leaves the sheet uncommitted.
 */
import {
  PatientOrderBusinessScene,
  PatientOrderLockType,
} from "../../../src/base-business/online-message/patient-order-lock-codes";
import {
  ChargeCalculatePayType,
  ChargeInvoiceType,
  type ChargeListViewTabId,
  ChargeSourceFormType,
  type ChargeStatus,
} from "../../../src/charge/data/charge-codes";
import { area, body, found, type Json, ok, page, type ServiceContext, ServiceError } from "../../http";
import { total } from "../../money";
import { Payments } from "../../world/charge/charge-payments";
import { type ChargeSheet, needPay } from "../../world/charge/charge-sheets";
import { Charges } from "../../world/charge/charges";
import { OutsidePayments } from "../../world/charge/outside-payments";
import { PayCodes } from "../../world/charge/pay-codes";
import { processingFee, processRules } from "../../world/charge/processing";
import { PatientOrderLocks } from "../../world/patients/patient-order-locks";
import { PatientOrders } from "../../world/patients/patient-orders";
import type { World } from "../../world/world";
import { requireOwnVisit } from "../consultation/own-visits";
import { requireBiller, requireCashier } from "./cashier-rights";
import { abstractOf, ChargeRecords } from "./charge-records";
import { ChargeRequests, missingSheet } from "./charge-requests";

/** Charge sheets until they are paid. Payments are in `payments.ts`. */
export function charges(world: World) {
  const store = world.store(Charges);
  const payments = world.store(Payments);
  const outside = world.store(OutsidePayments);
  const records = new ChargeRecords(world);

  const requests = new ChargeRequests(world);

  // Orders are found in the whole chain, so handlers that go on to sheets must still narrow these
  // to the clinic.
  const orderOf = (c: ServiceContext) =>
    found(world.store(PatientOrders).find(c.var.session.clinic.chainId, c.req.param("orderId")), "就诊单不存在");
  // For requests that change the lock of an order: finding the order is not enough, it must also
  // pass `requireOwnVisit`.
  const ownOrderOf = (c: ServiceContext) => {
    const order = orderOf(c);
    requireOwnVisit(c, order);
    return order;
  };
  // Picks one sheet of an order for pages that show just one: the first that still needs payment,
  // otherwise the first of all. With 0, 30 and 50 to pay, it is the second. An order without
  // sheets in this clinic is refused.
  const chargedOrder = (c: ServiceContext): ChargeSheet => {
    const sheets = store.ofOrder(orderOf(c)).filter(({ clinic }) => clinic === c.var.session.clinic);
    return found(sheets.find((sheet) => needPay(sheet) > 0) ?? sheets[0], missingSheet);
  };
  return (
    area()
      .get("/charge", (c) => {
        const { clinicId } = c.var.session.clinic;
        const { keyword, tab, status, beginDate, endDate } = c.req.query();
        // A list such as "0,2" becomes [0, 2]; without the parameter `statuses` stays undefined.
        const statuses = status?.split(",").map((text) => Number(text) as ChargeStatus);
        const query = { keyword, statuses, firstDay: beginDate, lastDay: endDate };
        // `tab` is tested as text, so a tab of "0" is passed on as well; only a missing or empty
        // one is left out.
        const matching = store.list(clinicId, { ...query, ...(tab && { tab: Number(tab) as ChargeListViewTabId }) });
        const { items, offset, limit, total: totalCount } = page(c, matching);
        const result = items.map((sheet) => records.row(sheet));
        // `summary` counts for the clinic as a whole and does not follow the filters of the query.
        return ok(c, { keyword, result, offset, limit, totalCount, summary: store.counts(clinicId) });
      })
      .post("/charge/calculate", async (c) => {
        const { clinic } = c.var.session;
        const { payType, chargeSheetId, ...request } = await body(c);
        const known = chargeSheetId ? requests.sheet(c, chargeSheetId) : undefined;
        // A refund is answered here with the money due alone. It needs an existing sheet, whereas
        // the other kinds of calculation can start from a blank one.
        if (payType === ChargeCalculatePayType.refund) {
          const { chargeForms = [], expectedAdjustmentFee } = request;
          const sheet = found(known, missingSheet);
          const due = payments.dueFor(sheet, { chargeForms, adjustmentFee: expectedAdjustmentFee });
          return ok(c, { needRefundFee: due.money });
        }
        const sheet = known ?? store.blank(clinic, ChargeInvoiceType.retail);
        // Renewing calculates from the sheet as if it were charged anew; the client's changes are
        // applied on top of that.
        const start = payType === ChargeCalculatePayType.renew ? store.chargedAnew(sheet) : sheet;
        return ok(c, records.calculation(store.revised(start, request)));
      })

      .get("/charge/rule/process/usages/available", (c) => ok(c, processRules.map(ruleRecord)))
      .post("/charge/calculate/process", async (c) => {
        const { chargeForms = [] } = await body(c);
        const isHerbal = ({ sourceFormType }: Json) => sourceFormType === ChargeSourceFormType.chinesePrescription;
        const herbs: Json[] = chargeForms.filter(isHerbal);
        // Every form that is not herbal is taken as a processing form, and its fee depends on the
        // herbs that it refers to.
        const processed: Json[] = chargeForms.filter((form: Json) => !isHerbal(form));
        return ok(
          c,
          withTotal(
            processed.map(({ keyId, processInfo }) => {
              // Uses the herbal form that `processInfo` names, otherwise the first one sent,
              // otherwise no lines at all.
              const { chargeFormItems: lines = [] } =
                herbs.find(({ id }) => id === processInfo?.chargeFormId) ?? herbs[0] ?? {};
              // The count is read from the first line. If it is missing, zero or not a number, one
              // dose is assumed; "7" gives 7.
              const doseCount = Number(lines[0]?.doseCount) || 1;
              const chargeFormId = processInfo?.chargeFormId;
              return { keyId, chargeFormId, processFee: processingFee(processInfo, lines, doseCount) };
            }),
          ),
        );
      })
      .post("/charge/outpatient/calculate/process", async (c) => {
        // Here each form brings its own items and dose count, so no herbal form has to be matched.
        const { forms = [] } = await body(c);
        const fees = forms.map(({ keyId, doseCount, items = [], processInfo }: Json) => ({
          keyId,
          processFee: processingFee(processInfo, items, Number(doseCount) || 1),
        }));
        return ok(c, withTotal(fees));
      })

      // sales on hold
      .post("/charge/draft", async (c) => {
        // Called without forms, this admits cashiers only, so the front desk cannot put a sale on
        // hold even if it holds just a registration.
        requireCashier(c);
        const json = await body(c);
        const [sheet, next] = requests.revisedSale(c, json);
        store.commit(sheet, { ...next, isNetworkDraft: true }, by(c, "挂单"));
        return ok(c);
      })
      .delete("/charge/draft/:id", (c) => {
        const sheet = requests.sheetAtDesk(c);
        // No signature comes with this request, so none is passed to the check.
        payments.requireCurrent(sheet, undefined, c.var.session.employee);
        if (!sheet.isNetworkDraft) throw new ServiceError(400, "只能删除挂单");
        store.remove(sheet);
        return ok(c);
      })

      // patients who pay on their own phones
      .get("/charge/patientorder/:orderId/push-scan-code", (c) => {
        const sheet = chargedOrder(c);
        const { id, patient, head } = sheet;
        return ok(c, {
          chargeSheetId: id,
          patientId: patient?.id,
          patientName: patient?.name,
          diagnosis: head.diagnosis,
          abstractInfo: abstractOf(sheet),
          qrCodeInfo: { key: world.store(PayCodes).show(sheet) },
          totalFee: sheet.totals.rounded,
          needPayFee: needPay(sheet),
        });
      })
      .get("/charge/push-scan-code/:key/status", (c) =>
        ok(c, { status: world.store(PayCodes).statusOf(c.var.session.clinic.clinicId, c.req.param("key")) }),
      )
      .post("/charge/push-order/preview", async (c) => {
        // Nothing is committed, and with `isKept` false the patient sent is not passed through
        // `namedPatient`. The amount is text with two decimals: 12.5 becomes "12.50".
        const [, next] = requests.revisedSale(c, await body(c), { isKept: false, isChoice: true });
        const { clinic } = c.var.session;
        return ok(c, {
          needPay: needPay(next).toFixed(2),
          title: `${clinic.shortName || clinic.name}账单`,
          clinicName: clinic.name,
          medicalItems: abstractOf(next),
          time: next.created,
          nowTime: world.now(),
          isAttention: next.patient?.mobile ? 1 : 0,
        });
      })
      .post("/charge/push-order", async (c) => {
        requireCashier(c);
        const json = await body(c);
        const [sheet, next] = requests.revisedSale(c, json, { isChoice: true });
        requireReachable(next);
        // Stops the bill if the amount that the employee saw is out of date: with 100 sent and 90
        // now due, the request is refused before anything is committed. Without `receivableFee`
        // the comparison is skipped.
        if (json.receivableFee !== undefined && json.receivableFee !== needPay(next)) {
          throw new ServiceError(400, `应收金额已变为${needPay(next)}元，请核对后重新推送`);
        }
        // Only retail sales are marked as drafts; for other types the mark is set to false.
        store.commit(sheet, { ...next, isNetworkDraft: sheet.type === ChargeInvoiceType.retail }, by(c, "推送给患者"));
        return ok(c, { id: sheet.id });
      })
      .put("/charge/:id/push-order", (c) => {
        requireBiller(c);
        const sheet = requests.sheet(c);
        requireReachable(sheet);
        // No member of the sheet is given a new value; the commit is made for the entry about
        // sending the bill.
        store.commit(sheet, {}, by(c, "推送给患者"));
        return ok(c, { id: sheet.id });
      })

      .get("/charge/patientorders/:orderId/charge-sheets", (c) => {
        const sheets = store.ofOrder(orderOf(c)).filter(({ clinic }) => clinic === c.var.session.clinic);
        return ok(c, { rows: sheets.map((sheet) => records.row(sheet)) });
      })

      // locks
      .put("/charge/patientorders/:orderId/lock", (c) => {
        const scene = PatientOrderBusinessScene.CHARGE_SHEET_PAY;
        const { order, identity } = world
          .store(PatientOrderLocks)
          .take(ownOrderOf(c), PatientOrderLockType.chargeSheet, c.var.session.employee, scene);
        return ok(c, { patientOrderId: order.id, identity });
      })
      .put("/charge/patientorders/:orderId/un-lock", (c) => {
        const locks = world.store(PatientOrderLocks);
        const order = ownOrderOf(c);
        const lock = locks.find(order, PatientOrderLockType.chargeSheet);
        locks.release(order, PatientOrderLockType.chargeSheet, c.var.session.employee, lock?.identity);
        return ok(c, { patientOrderId: order.id });
      })
      .put("/charge/goodslocking/unlock/:id", (c) => {
        // Only the right and the existence of the sheet are checked; no stock is changed.
        requireCashier(c);
        // only goods that are paid for are held back, and those stay so until they are handed out
        return ok(c, { id: requests.sheet(c).id });
      })
      .put("/charge/:id/lock-renew", (c) => {
        // The `id` in this path and the next names an outside payment, not a charge sheet.
        const payment = requests.outsidePayment(c);
        outside.renew(payment);
        return ok(c, { chargePayTransactionId: payment.id, payStatus: payment.status });
      })
      .put("/charge/:id/cancel-by-charge-pay-transaction-id", (c) => {
        const payment = requests.outsidePayment(c);
        outside.cancel(payment);
        return ok(c, { chargePayTransactionId: payment.id, payStatus: payment.status });
      })

      .get("/charge/patientorder/:orderId/copy", (c) => ok(c, records.sheet(chargedOrder(c))))
      .get("/charge/:id", (c) => ok(c, records.sheet(store.upToDate(requests.sheet(c)))))
      .put("/charge/:id", async (c) => {
        requireCashier(c);
        // The id from the path comes last, so it replaces an id in the body, and the edit always
        // applies to the sheet that the path names.
        const [sheet, next] = requests.revisedSale(c, { ...(await body(c)), id: c.req.param("id") });
        store.commit(sheet, next, by(c, "修改"));
        return ok(c);
      })
      .put("/charge/:id/close", (c) => {
        const sheet = requests.sheetAtDesk(c);
        payments.requireCurrent(sheet, undefined, c.var.session.employee);
        store.close(sheet, c.var.session.employee);
        return ok(c);
      })
      .put("/charge/:id/open", (c) => {
        const sheet = requests.sheetAtDesk(c);
        store.reopen(sheet, c.var.session.employee);
        return ok(c, records.sheet(sheet));
      })
      .get("/charge/:id/renew", (c) => ok(c, records.sheet(store.renewed(requests.sheet(c)))))
      .put("/charge/:id/renew", (c) => {
        const sheet = requests.sheetAtDesk(c);
        payments.requireCurrent(sheet, undefined, c.var.session.employee);
        // The GET request of the same path shows the renewed sheet without committing it; here it
        // is made again from the current sheet and committed.
        store.commit(sheet, store.renewed(sheet), by(c, "重新收费"));
        return ok(c, records.sheet(sheet));
      })
  );
}

/**
 * The entry for an action that moves no money, hence the amount of 0.
 */
const by = (c: ServiceContext, name: string) => ({
  name,
  amount: 0,
  comment: "",
  createdByName: c.var.session.employee.name,
});

/** A processing rule without its prices, which only the service uses. */
const ruleRecord = ({ price, children, ...rule }: (typeof processRules)[number]): Json => ({
  ...rule,
  children: children?.map(ruleRecord),
});

const withTotal = (forms: { processFee: number }[]) => ({
  forms,
  totalFee: total(forms.map(({ processFee }) => processFee)),
});

/**
 * A bill can be sent only to a patient with a mobile number and only while something is left to
 * pay. Callers that revise the sheet must pass the revision, as it may change both.
 */
function requireReachable(sheet: ChargeSheet): void {
  if (!sheet.patient?.mobile) throw new ServiceError(400, "患者没有手机号，无法推送");
  if (needPay(sheet) === 0) throw new ServiceError(400, "收费单没有待付金额");
}
