import { UUIDGen } from "@/common-base-module/uuid";
import { subtract } from "@/data/goods/quantities";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { type ChargeCalculateOptions, copyOf, formToSend } from "./charge-calculation";
import { ChargeCalculatePayType } from "./charge-codes";
import { ChargeInvoiceDetailData } from "./charge-records";
import { ChargeRegistrationInfo } from "./payment/payment-records";
import type { ChargePayRegistration, SheetPayment, SheetToStore } from "./payment/payment-requests";
import type { CreatePushOrderReq, PushedSheet, SheetDetails } from "./payment/push-orders";
import { removeUnCheckFormItem } from "./sheet-forms";

// What a charge sheet looks like in the requests that price, store, send and charge it. A service charges what it is sent:
// lines that the cashier has left out stay here, and a price for the whole sheet travels as what it takes off.

/** Tells what the sheet is about, and which of its offers were chosen. */
export function fillChargeRequest(request: SheetDetails, invoiceData: ChargeInvoiceDetailData): void {
  const { retailType, chiefComplaint, diagnosis, diagnosisInfos, departmentId, departmentName } = invoiceData;
  const { doctorId, doctorName, patientPointsInfo } = invoiceData;
  const { promotions = [], giftRulePromotions = [], couponPromotions = [] } = invoiceData;
  Object.assign(request, {
    ...{ retailType, chiefComplaint, diagnosis, diagnosisInfos, departmentId, departmentName, doctorId, doctorName },
    ...{ patientPointsInfo, promotions, giftRulePromotions, couponPromotions },
  });
  if (invoiceData.deliveryType__ !== 1) return;
  request.deliveryInfo = invoiceData.deliveryInfo ?? new DeliveryInfo();
  request.deliveryInfo.deliveryFee__ = undefined;
}

/** What the cashier takes off the whole sheet, or adds to it, to reach the price that he has agreed on. */
export function adjustmentOf({ chargeSheetSummary }: ChargeInvoiceDetailData): number | undefined {
  const { expectedTotalPrice__: target, draftAdjustmentFee, ...summary } = chargeSheetSummary ?? {};
  if (target === undefined) return draftAdjustmentFee;
  const { afterRoundingDiscountedTotalFee, needPayFee, receivedFee } = summary;
  const total = afterRoundingDiscountedTotalFee ?? subtract(needPayFee, subtract(draftAdjustmentFee, receivedFee));
  return subtract(target, total);
}

/** Prices the sheet as it stands, with the cashier's wishes and choices. */
export function sheetToCalculate(sheet: ChargeInvoiceDetailData): ChargeCalculateOptions {
  const request: ChargeCalculateOptions = {
    payMode: sheet.reCharge__ ? ChargeCalculatePayType.renew : ChargeCalculatePayType.charge,
    chargeSheetId: sheet.id,
    // a patient without an id is none yet, or none any more
    patientId: sheet.patient ? sheet.patient.id : sheet.patientId,
    ...chosenOf(sheet),
  };
  return request;
}

/** The sheet before it is sent to its patient: the service tells what he will read. */
export function sheetToPreview(sheet: ChargeInvoiceDetailData): PushedSheet {
  const { id, patient, sellerDepartmentId } = sheet;
  const forms = sheet.chargeForms ?? [];
  return {
    ...{ id, patient, sellerDepartmentId },
    ...chosenOf(sheet),
    deliveryType: sheet.deliveryType__ === 1 ? 1 : 0,
    isDecoction: forms.some((form) => form.isDecoction) ? 1 : 0,
    isRenew: sheet.reCharge__ ? 1 : 0,
  };
}

/** The same when he is to pay it. `amount`: what the cashier has settled on, in place of `needPay`. */
export function sheetToPush(sheet: ChargeInvoiceDetailData, needPay: number, amount: number): CreatePushOrderReq {
  const { sellerId, contactMobile } = sheet;
  const request = sheetToPreview(sheet);
  return {
    ...request,
    ...{ sellerId, contactMobile },
    draftId: draftIdOf(sheet),
    expectedAdjustmentFee: subtract(amount, subtract(needPay, request.expectedAdjustmentFee)),
    receivableFee: amount,
  };
}

/** All that stands on the sheet. What was left out of a payment can still be charged another time. */
export function sheetToSave(sheet: ChargeInvoiceDetailData): SheetToStore {
  return { ...sheetToStore(sheet), chargeForms: sheet.chargeForms?.map(formToSend) };
}

/** What was edited on the sheet is stored with its payment. */
export function sheetToPay(sheet: ChargeInvoiceDetailData): SheetPayment {
  return { ...sheetToStore(sheet), registration: registrationOf(sheet) };
}

function sheetToStore(sheet: ChargeInvoiceDetailData): SheetToStore {
  const { patientId, contactMobile, consultantId, consultantName, therapySheet, source } = sheet;
  const { sellerId, sellerName, sellerDepartmentName } = sheet;
  return {
    ...sheetToPreview(sheet),
    draftId: draftIdOf(sheet),
    ...{ patientId, contactMobile, consultantId, consultantName, therapySheet, source },
    ...{ sellerId, sellerName, sellerDepartmentName },
  };
}

/** The lines and offers that count, and what was agreed on. */
function chosenOf(sheet: ChargeInvoiceDetailData) {
  const { memberId, useMemberFlag, dataSignature, patientCardPromotions, patientPointDeductProductPromotions } = sheet;
  const chosen = Object.assign(new ChargeInvoiceDetailData(), {
    chargeForms: sheet.chargeForms?.map((form) => copyOf(form)),
  });
  removeUnCheckFormItem(chosen);
  const request: SheetDetails = {};
  fillChargeRequest(request, sheet);
  return {
    ...{ memberId, useMemberFlag, dataSignature, patientCardPromotions, patientPointDeductProductPromotions },
    ...request,
    chargeForms: chosen.chargeForms?.map(formToSend),
    expectedAdjustmentFee: adjustmentOf(sheet),
  };
}

/** Sent again after a lost reply, a sheet that the service doesn't know yet is the same sheet. */
function draftIdOf(sheet: ChargeInvoiceDetailData): string | undefined {
  if (!sheet.id) sheet.localDraftId ||= UUIDGen.generate();
  return sheet.localDraftId;
}

/** The registration whose fee is charged with the sheet. */
function registrationOf({ chargeForms = [] }: ChargeInvoiceDetailData): ChargePayRegistration | undefined {
  const lines = chargeForms.flatMap(({ chargeFormItems = [] }) => chargeFormItems);
  const line = lines.find((item) => item.isRegistration && item.checked !== false);
  if (!(line?.productInfo instanceof ChargeRegistrationInfo)) return undefined;
  const { id, departmentId, departmentName, doctorId, doctorName } = line.productInfo;
  return { id, departmentId, departmentName, doctorId, doctorName, fee: line.totalPrice };
}
