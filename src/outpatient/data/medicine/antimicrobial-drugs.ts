import { JsonProperty } from "@/common-base-module/json-mapper";
import { isOn } from "@/data/settings/switches";
import type { PracticeInfoItem } from "../employee-profile";

/** Which doctors may prescribe antimicrobial medicines of one restriction level. */
export class AntimicrobialDrugRule {
  /** 0 outpatients, 1 inpatients */
  availableBusiness?: number[];
  /** practice titles, as `PracticeInfoItem` has them */
  availableTitles?: string[];
  restrictedLevel?: number;
}

export class AntimicrobialDrugConfig {
  enable?: number;
  @JsonProperty({ type: Array, clazz: AntimicrobialDrugRule })
  rules?: AntimicrobialDrugRule[];

  get isOpenAntimicrobialDrug(): boolean {
    return isOn(this.enable);
  }

  /** The levels that a doctor with these qualifications may prescribe; nothing when the clinic sets no limits. */
  checkDoctorUseAntimicrobialTypes(practiceInfo: PracticeInfoItem[] = [], business = 0): number[] | undefined {
    if (!this.isOpenAntimicrobialDrug) return undefined;
    const titles = practiceInfo.map(({ title }) => String(title));
    return (this.rules ?? [])
      .filter(({ availableBusiness }) => availableBusiness?.includes(business))
      .filter(({ availableTitles }) => availableTitles?.some((title) => titles.includes(String(title))))
      .map(({ restrictedLevel }) => restrictedLevel!);
  }
}

export class GetAntimicrobialDrugConfigRsp {
  @JsonProperty({ type: AntimicrobialDrugConfig })
  antimicrobialDrugManagement?: AntimicrobialDrugConfig;
}
