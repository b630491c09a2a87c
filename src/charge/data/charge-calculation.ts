import { JsonProperty } from "@/common-base-module/json-mapper";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { DeliveryInfo } from "@/data/patient/delivery-info";
import { type ChargeCalculatePayType, ChargeSourceFormType } from "./charge-codes";
import { ChargeForm, type ChargeFormItem, ChargeSheetSummary } from "./charge-records";
import type { ProcessInfo } from "./charge-settings";
import * as promotions from "./promotion-records";

// The request to price a sheet. The sheet itself isn't changed.

export interface ChargeCalculateRequest {
  payType?: ChargeCalculatePayType;
  payMode?: number;
  /** absent if the service doesn't have the sheet yet */
  chargeSheetId?: string;
  memberId?: string;
  useMemberFlag?: number | boolean;
  patientId?: string;
  chargeForms?: ChargeForm[];
  promotions?: promotions.Promotion[];
  giftRulePromotions?: promotions.GiftPromotion[];
  couponPromotions?: promotions.CouponPromotion[];
  /** the value that came with the sheet; it tells the service which version this device has */
  dataSignature?: string;
  deliveryInfo?: DeliveryInfo;
  patientPointsInfo?: promotions.PatientPointsInfo;
  /** the change of the sheet's total price; negative makes it cheaper */
  expectedAdjustmentFee?: number;
  patientCardPromotions?: promotions.PatientCardPromotion[];
  isNeedPatientCardBalance?: number;
  patientPointDeductProductPromotions?: promotions.PatientPointDeductProductPromotions[];
  withLock?: number;
}

export interface ChargeCalculateOptions extends Omit<ChargeCalculateRequest, "payType" | "payMode"> {
  payMode?: ChargeCalculatePayType;
  giftPromotions?: promotions.GiftPromotion[];
  /** the chosen lines, sent instead of whole forms */
  selects?: readonly ChargeFormItem[];
  /** the quantities to refund, for lines that are only partly refunded */
  refundItemInputCount?: ReadonlyMap<ChargeFormItem, number>;
}

/**
 * The calculated prices. Forms and lines are identified by `keyId` and contain only calculated members, all of which
 * are to be copied into the sheet.
 */
export class ChargeCalculateRspData {
  /** only for refunds: the amount for the chosen lines */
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

/** Groups the chosen lines into forms, with the quantities to use. */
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

/**
 * A copy for sending: without the payment status, which the service knows itself, without members only used on this
 * device, and with `composeChildren` only for package deals.
 */
export function formToSend(form: ChargeForm): ChargeForm {
  return sent(form, {
    ...(form.processInfo && { processInfo: processInfoToSend(form.processInfo) }),
    chargeFormItems: form.chargeFormItems?.map((item) =>
      sent(item, { composeChildren: form.isPackage ? item.composeChildren?.map((child) => sent(child)) : undefined }),
    ),
  });
}

/** The service expects the time of collection as a local one. */
export function processInfoToSend(info: ProcessInfo): ProcessInfo {
  const time = TimeUtils.formatTimeForDateParse(info.takeMedicationTime);
  return time ? copyOf(info, { takeMedicationTime: time.format("yyyy-MM-dd HH:mm") as unknown as Date }) : info;
}

const notes = new Set(["status", "localAdd"]);
const isNote = (name: string): boolean => notes.has(name) || name.startsWith("__") || name.endsWith("__");

function sent<T extends object>(record: T, changes: Partial<T> = {}): T {
  const copy = copyOf(record, changes);
  for (const name of Object.keys(copy)) if (isNote(name)) (copy as Record<string, unknown>)[name] = undefined;
  return copy;
}

/** A shallow copy: nested records are shared. */
export function copyOf<T extends object>(record: T, changes: Partial<T> = {}): T {
  const RecordClass = record.constructor as new () => T;
  return Object.assign(new RecordClass(), record, changes);
}
