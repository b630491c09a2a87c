import { JsonProperty } from "@/common-base-module/json-mapper";
import { isOn } from "@/data/settings/switches";
import type { PracticeInfoItem } from "../employee-profile";

/** A rule that tells which doctors may prescribe antimicrobial medicines of a restriction level. */
export class AntimicrobialDrugRule {
  /** 0: outpatients, 1: inpatients */
  availableBusiness?: number[];
  /** titles in the form of `PracticeInfoItem` */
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

  /** The levels that a doctor with these qualifications may prescribe; undefined if the clinic has no restrictions. */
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
