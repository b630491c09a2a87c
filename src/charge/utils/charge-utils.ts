/*
 * Offers functions from several modules as static fields of one class, so that a page needs just
 * one import. It has no logic of its own: a field holds the function that its module exports, read
 * once when the class is evaluated. The modules behind it must therefore be ready by then, which
 * matters if one of them ever imports this class. They call each other directly, so replacing a
 * field here doesn't change what, for example, setDeliverySwitch calls.
 */
import { maxGroupId } from "../data/charge-codes";
import { fillChargeRequest } from "../data/charge-requests";
import * as forms from "../data/sheet-forms";
import { calcUsageDays } from "../data/usage-days";
import { fixAirPharmacyMedicalState, refreshAirPharmacy } from "./air-pharmacy-orders";
import { closeChargeSheetWithUIAsk, pushChargeOrder, setDecoctionSwitch, setDeliverySwitch } from "./charge-ui-utils";
import {
  checkDeliveryAndDecoctionForCharge,
  setDeliveryInfo,
  setDeliveryInfoWithChargeForm,
  validateDeliveryInfoForCharge,
} from "./delivery";
import * as herbs from "./herbal-forms";
import * as conversion from "./item-conversion";
import * as processing from "./processing";
import * as promotions from "./promotion-choices";
import { calculatingPrice, syncChargeInvoiceDetail } from "./sheet-calculation";
import { addMedicinesToChargeInvoice, toDirectChargeMedicineAddInfo } from "./sheet-goods";

/** What the pages that show a charge sheet share. */
export class ChargeUtils {
  /** the group of lines that belong to none */
  static readonly maxGroupId = maxGroupId;

  /**
   * Its answer is the second argument of syncChargeInvoiceDetail; pushChargeOrder runs the two in
   * this order.
   */
  static readonly calculatingPrice = calculatingPrice;
  static readonly syncChargeInvoiceDetail = syncChargeInvoiceDetail;
  static readonly fillChargeRequest = fillChargeRequest;
  /**
   * Resolves without a value in all cases, so the caller can't tell from it whether the sheet was
   * closed.
   */
  static readonly closeChargeSheetWithUIAsk = closeChargeSheetWithUIAsk;
  /**
   * Callers share one request guard: a call while another request is running ends at once with
   * undefined.
   */
  static readonly pushChargeOrder = pushChargeOrder;

  static readonly chargeFormItemToPrescriptionFormItem = conversion.chargeFormItemToPrescriptionFormItem;
  static readonly prescriptionFormItemToChargeFormItem = conversion.prescriptionFormItemToChargeFormItem;
  static readonly chargeFormItemsToPrescriptionFormItems = conversion.chargeFormItemsToPrescriptionFormItems;
  static readonly prescriptionFormItemsToChargeFormItems = conversion.prescriptionFormItemsToChargeFormItems;
  static readonly createChargeFormItem = conversion.createChargeFormItem;
  static readonly toDirectChargeMedicineAddInfo = toDirectChargeMedicineAddInfo;
  static readonly addMedicinesToChargeInvoice = addMedicinesToChargeInvoice;

  static readonly splitToGroupByGroupId = forms.splitToGroupByGroupId;
  static readonly groupChargeForms = forms.groupChargeForms;
  static readonly removeUnCheckFormItem = forms.removeUnCheckFormItem;
  static readonly removeAllLocalAddItems = forms.removeAllLocalAddItems;

  static readonly markPromotionsCheckStatus = promotions.markPromotionsCheckStatus;
  static readonly markCouponPromotionCheckStatus = promotions.markCouponPromotionCheckStatus;
  static readonly updatePromotions = promotions.updatePromotions;
  static readonly filterRegistrationPromotions = promotions.filterRegistrationPromotions;

  static readonly checkDeliveryAndDecoctionForCharge = checkDeliveryAndDecoctionForCharge;
  static readonly validateDeliveryInfoForCharge = validateDeliveryInfoForCharge;
  /**
   * Ends with setDeliveryInfo itself, after asking for the address if delivery wasn't on yet.
   */
  static readonly setDeliverySwitch = setDeliverySwitch;
  static readonly setDeliveryInfo = setDeliveryInfo;
  static readonly setDeliveryInfoWithChargeForm = setDeliveryInfoWithChargeForm;

  /**
   * Opens its page each time it is called to switch on, even if processing is on already, and also
   * updates the pharmacy of the herbal forms.
   */
  static readonly setDecoctionSwitch = setDecoctionSwitch;
  static readonly setDecoctionInfo = processing.setDecoctionInfo;
  static readonly getProcessRule = processing.getProcessRule;
  static readonly getWithdrawalTimeStr = processing.getWithdrawalTimeStr;
  static readonly updateChargeChineseFormPharmacyWithProcess = processing.updateChargeChineseFormPharmacyWithProcess;

  static readonly computePrescriptionDosageUnitWeight = herbs.computePrescriptionDosageUnitWeight;
  static readonly computePrescriptionDosageWeight = herbs.computePrescriptionDosageWeight;
  static readonly calcMinDosageCount = herbs.calcMinDosageCount;
  static readonly calcUsageDays = calcUsageDays;
  static readonly refreshUsageDays = herbs.refreshUsageDays;
  static readonly refreshAirAirPharmacyUsageInfo = herbs.refreshAirAirPharmacyUsageInfo;
  static readonly refreshAirPharmacy = refreshAirPharmacy;
  /**
   * The state is part of what refreshAirPharmacy sends, so prices fetched before this call belong
   * to the old state.
   */
  static readonly fixAirPharmacyMedicalState = fixAirPharmacyMedicalState;
}
