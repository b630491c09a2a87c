import { JsonProperty } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { ChargeCalculatePayType, ChargePromotionUseType, ChargeSourceFormType } from "./charge-codes";
import { ChargeForm, type ChargeFormItem, type ChargeInvoiceDetailData, ChargeSheetSummary } from "./charge-records";
import * as promotions from "./promotion-records";

export { ChargeCalculatePayType } from "./charge-codes";

// How this device has the service price a sheet. The sheet itself stays as it is.

export interface ChargeCalculateRequest {
  payType?: ChargeCalculatePayType;
  payMode?: number;
  /** absent while the sheet is on this device only */
  chargeSheetId?: string;
  memberId?: string;
  useMemberFlag?: number;
  patientId?: string;
  chargeForms?: ChargeForm[];
  promotions?: promotions.Promotion[];
  giftRulePromotions?: promotions.GiftPromotion[];
  couponPromotions?: promotions.CouponPromotion[];
  /** as it came with the sheet: tells the service which state of it this device knows */
  dataSignature?: string;
  deliveryInfo?: DeliveryInfo;
  patientPointsInfo?: promotions.PatientPointsInfo;
  /** the bargain over the whole sheet; negative makes it cheaper */
  expectedAdjustmentFee?: number;
  patientCardPromotions?: promotions.PatientCardPromotion[];
  isNeedPatientCardBalance?: number;
  patientPointDeductProductPromotions?: promotions.PatientPointDeductProductPromotions[];
  withLock?: number;
  /** Bargains too, by the price to reach: an amount could miss it, since this device doesn't know the new total yet. */
  expectedTotalPrice?: number;
}

export interface ChargeCalculateOptions
  extends Omit<ChargeCalculateRequest, "payType" | "payMode" | "giftRulePromotions"> {
  payMode?: ChargeCalculatePayType;
  giftPromotions?: promotions.GiftPromotion[];
  /** the chosen lines, in place of whole forms */
  selects?: readonly ChargeFormItem[];
  /** the counts to refund, for lines of which not everything is */
  refundItemInputCount?: ReadonlyMap<ChargeFormItem, number>;
}

/**
 * What the service works out. Forms and lines name themselves by `keyId` and hold only what the calculation decides:
 * whoever keeps the sheet takes all their members over.
 */
export class ChargeCalculateRspData {
  /** refunds only: what the chosen lines give back */
  needRefundFee?: number;
  @JsonProperty({ type: Array, clazz: ChargeForm })
  chargeForms?: ChargeForm[];
  @JsonProperty({ type: ChargeSheetSummary })
  chargeSheetSummary?: ChargeSheetSummary;
  deliveryFee?: number;
  @JsonProperty({ type: Array, clazz: promotions.Promotion })
  promotions?: promotions.Promotion[];
  @JsonProperty({ type: Array, clazz: promotions.GiftPromotion })
  giftRulePromotions?: promotions.GiftPromotion[];
  @JsonProperty({ type: Array, clazz: promotions.CouponPromotion })
  couponPromotions?: promotions.CouponPromotion[];
  @JsonProperty({ type: promotions.PatientPointsInfo })
  patientPointsInfo?: promotions.PatientPointsInfo;
  @JsonProperty({ type: Array, clazz: promotions.PatientCardPromotion })
  patientCardPromotions?: promotions.PatientCardPromotion[];
  @JsonProperty({ type: Array, clazz: promotions.PatientPointDeductProductPromotions })
  patientPointDeductProductPromotions?: promotions.PatientPointDeductProductPromotions[];
}

/** Prices the whole sheet, with the cashier's wishes and choices. */
export function sheetToCalculate(sheet: ChargeInvoiceDetailData): ChargeCalculateOptions {
  const { chargeSheetSummary, deliveryInfo } = sheet;
  const target = chargeSheetSummary?.expectedTotalPrice__;
  return {
    payMode: sheet.reCharge__ ? ChargeCalculatePayType.renew : ChargeCalculatePayType.charge,
    chargeSheetId: sheet.id,
    memberId: sheet.memberId,
    // a patient without an id is none yet, or none any more
    patientId: sheet.patient ? sheet.patient.id : sheet.patientId,
    chargeForms: sheet.chargeForms,
    // one that fits nothing now comes back unchecked, though nobody has refused it
    promotions: sheet.promotions?.filter(({ isCannotBeUsed }) => isCannotBeUsed !== ChargePromotionUseType.cannotUsed),
    giftPromotions: sheet.giftRulePromotions,
    couponPromotions: sheet.couponPromotions,
    dataSignature: sheet.dataSignature,
    deliveryInfo: sheet.deliveryType__ === 1 && deliveryInfo ? withoutWorkingFee(deliveryInfo) : undefined,
    patientPointsInfo: sheet.patientPointsInfo,
    patientCardPromotions: sheet.patientCardPromotions,
    patientPointDeductProductPromotions: sheet.patientPointDeductProductPromotions,
    ...(target === undefined
      ? { expectedAdjustmentFee: chargeSheetSummary?.draftAdjustmentFee }
      : { expectedTotalPrice: target }),
  };
}

/**
 * The whole sheet, with the cashier's wishes in the form in which the calculation sends them. One that the service doesn't
 * know yet gets a draft's id: sent again after a lost reply, it is the same sheet.
 */
export function sheetToSave(sheet: ChargeInvoiceDetailData): object {
  if (!sheet.id) sheet.localDraftId ||= UUIDGen.generate();
  const { payType, ...request } = calculateRequest(sheetToCalculate(sheet));
  return { ...sheet, ...request };
}

export function calculateRequest(options: ChargeCalculateOptions): ChargeCalculateRequest {
  const { payMode, giftPromotions, selects, refundItemInputCount, chargeForms, ...members } = options;
  const forms = selects ? formsOf(selects, refundItemInputCount) : chargeForms;
  return {
    payType: payMode,
    ...members,
    chargeForms: forms?.map(withoutStatus),
    giftRulePromotions: giftPromotions,
  };
}

/** The chosen lines in forms of their own, with the counts to take of them. */
function formsOf(selects: readonly ChargeFormItem[], counts?: ReadonlyMap<ChargeFormItem, number>): ChargeForm[] {
  const forms = new Map<string | undefined, ChargeForm>();
  for (const item of selects) {
    let form = forms.get(item.chargeFormId);
    if (!form) {
      form = Object.assign(new ChargeForm(), { id: item.chargeFormId, chargeFormItems: [] });
      forms.set(item.chargeFormId, form);
    }
    if (item.isPackage) form.sourceFormType = ChargeSourceFormType.package;
    form.chargeFormItems!.push(copyOf(item, { unitCount: counts?.get(item) ?? item.unitCount ?? 0 }));
  }
  return [...forms.values()];
}

/** The service knows how far a form is charged; and only packages consist of other lines. */
function withoutStatus(form: ChargeForm): ChargeForm {
  return copyOf(form, {
    status: undefined,
    chargeFormItems: form.chargeFormItems?.map((item) =>
      copyOf(item, {
        status: undefined,
        composeChildren: form.isPackage
          ? item.composeChildren?.map((child) => copyOf(child, { status: undefined }))
          : undefined,
      }),
    ),
  });
}

const withoutWorkingFee = (info: DeliveryInfo): DeliveryInfo => copyOf(info, { deliveryFee__: undefined });

/** One level deep: what is nested stays shared. */
function copyOf<T extends object>(record: T, changes: Partial<T>): T {
  const RecordClass = record.constructor as new () => T;
  return Object.assign(new RecordClass(), record, changes);
}
