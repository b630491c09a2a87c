import { JsonProperty } from "@/common-base-module/json-mapper";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { type ChargeCalculatePayType, ChargeSourceFormType } from "./charge-codes";
import { ChargeForm, type ChargeFormItem, ChargeSheetSummary } from "./charge-records";
import * as promotions from "./promotion-records";

export { ChargeCalculatePayType } from "./charge-codes";

// How this device has the service price a sheet. The sheet itself stays as it is.

export interface ChargeCalculateRequest {
  payType?: ChargeCalculatePayType;
  payMode?: number;
  /** absent while the sheet is on this device only */
  chargeSheetId?: string;
  memberId?: string;
  useMemberFlag?: number | boolean;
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
}

export interface ChargeCalculateOptions extends Omit<ChargeCalculateRequest, "payType" | "payMode"> {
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

export function calculateRequest(options: ChargeCalculateOptions): ChargeCalculateRequest {
  const { payMode, giftPromotions, selects, refundItemInputCount, chargeForms, ...members } = options;
  const forms = selects ? formsOf(selects, refundItemInputCount) : chargeForms;
  return {
    payType: payMode,
    ...members,
    chargeForms: forms?.map(formToSend),
    ...(giftPromotions && { giftRulePromotions: giftPromotions }),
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

/** The service knows how far a form is charged, and this device alone what it notes down; only packages consist of other lines. */
export function formToSend(form: ChargeForm): ChargeForm {
  return sent(form, {
    chargeFormItems: form.chargeFormItems?.map((item) =>
      sent(item, { composeChildren: form.isPackage ? item.composeChildren?.map((child) => sent(child)) : undefined }),
    ),
  });
}

const notes = new Set(["status", "checked", "localAdd"]);
const isNote = (name: string): boolean => notes.has(name) || name.startsWith("__") || name.endsWith("__");

function sent<T extends object>(record: T, changes: Partial<T> = {}): T {
  const copy = copyOf(record, changes);
  for (const name of Object.keys(copy)) if (isNote(name)) (copy as Record<string, unknown>)[name] = undefined;
  return copy;
}

/** One level deep: what is nested stays shared. */
export function copyOf<T extends object>(record: T, changes: Partial<T> = {}): T {
  const RecordClass = record.constructor as new () => T;
  return Object.assign(new RecordClass(), record, changes);
}
