import { UUIDGen } from "@/common-base-module/uuid";
import { subtract } from "@/data/goods/quantities";
import { DeliveryInfo } from "@/data/patient/delivery-info";
import { type ChargeCalculateOptions, copyOf, formToSend } from "./charge-calculation";
import { ChargeCalculatePayType } from "./charge-codes";
import { ChargeInvoiceDetailData } from "./charge-records";
import { hasParcel } from "./form-preparer";
import { ChargeRegistrationInfo } from "./payment/payment-records";
import type { ChargePayRegistration, SheetPayment, SheetToStore } from "./payment/payment-requests";
import type { CreatePushOrderReq, PushedSheet, SheetDetails } from "./payment/push-orders";
import { removeUnCheckFormItem } from "./sheet-forms";

// How a charge sheet is converted for the requests that price, save, send and pay it. The service charges everything it
// gets, so lines that the cashier has left out aren't sent. An agreed total price is sent as the difference to the
// calculated one.

/** Adds the sheet's general data and the chosen discounts to a request. */
export function fillChargeRequest(request: SheetDetails, invoiceData: ChargeInvoiceDetailData): void {
  const { retailType, chiefComplaint, diagnosis, diagnosisInfos, departmentId, departmentName } = invoiceData;
  const { doctorId, doctorName, patientPointsInfo } = invoiceData;
  const { promotions = [], giftRulePromotions = [], couponPromotions = [] } = invoiceData;
  Object.assign(request, {
    retailType,
    chiefComplaint,
    diagnosis,
    diagnosisInfos,
    departmentId,
    departmentName,
    doctorId,
    doctorName,
    patientPointsInfo,
    promotions,
    giftRulePromotions,
    couponPromotions,
  });
  if (!hasParcel(invoiceData)) return;
  request.deliveryInfo = invoiceData.deliveryInfo ?? new DeliveryInfo();
  request.deliveryInfo.deliveryFee__ = undefined;
}

/** The difference between the agreed total price and the calculated one. */
export function adjustmentOf({ chargeSheetSummary }: ChargeInvoiceDetailData): number | undefined {
  const { expectedTotalPrice__: target, draftAdjustmentFee, ...summary } = chargeSheetSummary ?? {};
  if (target === undefined) return draftAdjustmentFee;
  const { afterRoundingDiscountedTotalFee, needPayFee, receivedFee } = summary;
  const total = afterRoundingDiscountedTotalFee ?? subtract(needPayFee, subtract(draftAdjustmentFee, receivedFee));
  return subtract(target, total);
}

/** The request to calculate the sheet with all choices and requested prices. */
export function sheetToCalculate(sheet: ChargeInvoiceDetailData): ChargeCalculateOptions {
  const request: ChargeCalculateOptions = {
    payMode: sheet.reCharge__ ? ChargeCalculatePayType.renew : ChargeCalculatePayType.charge,
    chargeSheetId: sheet.id,
    // without an id there is no patient yet, or he was removed
    patientId: sheet.patient ? sheet.patient.id : sheet.patientId,
    ...chosenOf(sheet),
  };
  return request;
}

/** The request for a preview of what the patient will see. */
export function sheetToPreview(sheet: ChargeInvoiceDetailData): PushedSheet {
  const { id, patient, sellerDepartmentId } = sheet;
  const forms = sheet.chargeForms ?? [];
  return {
    id,
    patient,
    sellerDepartmentId,
    ...chosenOf(sheet),
    deliveryType: sheet.deliveryType__ === 1 ? 1 : 0,
    isDecoction: forms.some((form) => form.isDecoction) ? 1 : 0,
    isRenew: sheet.reCharge__ ? 1 : 0,
  };
}

/** The request to send the sheet to the patient for payment. `amount` is the agreed price, which replaces `needPay`. */
export function sheetToPush(sheet: ChargeInvoiceDetailData, needPay: number, amount: number): CreatePushOrderReq {
  const { sellerId, contactMobile } = sheet;
  const { retailType, chiefComplaint, diagnosis, diagnosisInfos, ...preview } = sheetToPreview(sheet);
  const { departmentId, departmentName, doctorId, doctorName, ...request } = preview;
  return {
    ...request,
    sellerId,
    contactMobile,
    draftId: draftIdOf(sheet),
    expectedAdjustmentFee: subtract(amount, subtract(needPay, request.expectedAdjustmentFee)),
    receivableFee: amount,
  };
}

/** The request to save the sheet, with all lines. `checked` tells which of them are left out for now. */
export function sheetToSave(sheet: ChargeInvoiceDetailData): SheetToStore {
  return { ...sheetToStore(sheet), chargeForms: sheet.chargeForms?.map(formToSend) };
}

/** The request to pay the sheet, which also saves what was edited. */
export function sheetToPay(sheet: ChargeInvoiceDetailData): SheetPayment {
  return { ...sheetToStore(sheet), registration: registrationOf(sheet) };
}

function sheetToStore(sheet: ChargeInvoiceDetailData): SheetToStore {
  const { patientId, contactMobile, consultantId, consultantName, therapySheet, source } = sheet;
  const { sellerId, sellerName, sellerDepartmentName } = sheet;
  return {
    ...sheetToPreview(sheet),
    draftId: draftIdOf(sheet),
    patientId,
    contactMobile,
    consultantId,
    consultantName,
    therapySheet,
    source,
    sellerId,
    sellerName,
    sellerDepartmentName,
  };
}

/** The chosen lines and discounts, and the agreed prices. */
function chosenOf(sheet: ChargeInvoiceDetailData) {
  const { memberId, useMemberFlag, dataSignature, patientCardPromotions, patientPointDeductProductPromotions } = sheet;
  const chosen = Object.assign(new ChargeInvoiceDetailData(), {
    chargeForms: sheet.chargeForms?.map((form) => copyOf(form)),
  });
  removeUnCheckFormItem(chosen);
  const request: SheetDetails = {};
  fillChargeRequest(request, sheet);
  return {
    memberId,
    useMemberFlag,
    dataSignature,
    patientCardPromotions,
    patientPointDeductProductPromotions,
    ...request,
    chargeForms: chosen.chargeForms?.map(formToSend),
    expectedAdjustmentFee: adjustmentOf(sheet),
  };
}

/** Lets the service recognise a new sheet that is sent again after a lost reply. */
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
