/*
 * Holds fixed lists of bookable services, built once at load, and picks one by the kind of
 * registration and then the clinic's type; the remark texts depend on the kind alone.
 */
import { RegistrationType } from "../../../src/registration/data/registration-codes";
import { HisType } from "../../../src/user-center/clinic-codes";
import type { Clinic } from "../people/people";

export interface RegistrationProduct {
  id: string;
  displayName: string;
  /** minutes */
  serviceDuration: number;
}

/**
 * Callers pass the bare key: "scaling" becomes "registration-product-scaling". The lists share
 * this prefix, so a key used in two of them would give the same id twice.
 */
const product = (id: string, displayName: string, serviceDuration: number): RegistrationProduct => ({
  id: `registration-product-${id}`,
  displayName,
  serviceDuration,
});

const dental = [
  product("scaling", "洁牙", 60),
  product("filling", "补牙", 60),
  product("extraction", "拔牙", 30),
  product("orthodontics", "正畸复诊", 30),
];
const visits = [product("follow-up", "复诊开药", 15), product("check-up", "健康体检", 30)];
const therapies = [
  product("acupuncture", "针灸", 30),
  product("massage", "推拿", 45),
  product("electrotherapy", "中频脉冲电治疗", 30),
];

/** The services for which an appointment can be made. */
export function registrationProducts({ hisType }: Clinic, type: RegistrationType): RegistrationProduct[] {
  // Checked before the clinic's type, so dental clinics get this list too. Callers receive the
  // shared array itself, and changing it would alter later results.
  if (type === RegistrationType.therapyAppointment) return therapies;
  return hisType === HisType.dentistry ? dental : visits;
}

/** Prepared texts for the remark. */
export const remarkTemplates: Record<RegistrationType, string[]> = {
  [RegistrationType.outpatientRegistration]: ["复诊", "老人，请照顾", "需要家属陪同", "【不可插约】"],
  [RegistrationType.therapyAppointment]: ["首次理疗", "自带毛巾", "【不可插约】"],
};
