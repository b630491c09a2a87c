import { Age } from "@/base-ui/utils/age";
import { JsonProperty } from "@/common-base-module/json-mapper";

export class PatientAddress {
  addressProvinceId?: string;
  addressProvinceName?: string;
  addressCityId?: string;
  addressCityName?: string;
  addressDistrictId?: string;
  addressDistrictName?: string;
  addressDetail?: string;
  addressGeo?: string;

  get addressDisplay(): string {
    return this.addressDisplayWithGeo + (this.addressDetail ?? "");
  }

  /** the region alone, without the street */
  get addressDisplayWithGeo(): string {
    return [this.addressProvinceName, this.addressCityName, this.addressDistrictName].join("");
  }
}

/** An entry of the address picker. */
export class ProvinceInfo {
  id?: string;
  name?: string;
}

export class CityInfo {
  id?: string;
  name?: string;
}

export class DistrictInfo {
  id?: string;
  name?: string;
}

/** How a patient found the clinic. */
export class PatientSource {
  id?: string;
  name?: string;
  /** id of the person or organisation that sent him; `relatedType` tells the kind */
  sourceFrom?: string;
  sourceFromName?: string;
  status?: number;
  relatedType?: number;

  get sourceDisplay(): string {
    if (!this.id) return "";
    return (this.name ?? "") + (this.sourceFromName ? ` - ${this.sourceFromName}` : "");
  }
}

/** A level of membership, the same in the whole chain. */
export class MemberType {
  id?: string;
  chainId?: string;
  name?: string;
  status?: number;
  created?: string;
  createdBy?: string;
  lastModified?: string;
  lastModifiedBy?: string;
}

export class MemberInfo {
  chainId?: string;
  patientId?: string;
  status?: number;
  memberTypeId?: string;
  memberCardId?: string;
  /** the balance: money paid in by the member, and bonus money */
  principal?: number;
  present?: number;
  points?: number;
  /** all points ever earned, including spent ones */
  pointsTotal?: number;
  remark?: string;
  @JsonProperty({ type: () => Patient })
  patient?: Patient;
  @JsonProperty({ type: MemberType })
  memberType?: MemberType;
  /** the conditions of the level */
  memberTypeInfo?: Record<string, any>;
  created?: string;
  createdBy?: string;
  lastModified?: string;
  lastModifiedBy?: string;
}

const addressParts = [
  "addressProvinceId",
  "addressProvinceName",
  "addressCityId",
  "addressCityName",
  "addressDistrictId",
  "addressDistrictName",
  "addressDetail",
  "addressGeo",
] as const;

/**
 * The members of the address, which the service sends and expects in the patient itself. They read and write `address`.
 */
export interface Patient extends Pick<PatientAddress, (typeof addressParts)[number]> {}

/** A patient; an empty record means a sheet without a patient. */
export class Patient {
  /** absent until the patient has been saved */
  id?: string;
  name?: string;
  /** "男" or "女" */
  sex?: string;
  @JsonProperty({ type: Age })
  age?: Age;
  /** "yyyy-MM-dd"; when setting `age` or `birthday`, set the other one too */
  birthday?: string;
  mobile?: string;
  /** digits, "86" for China */
  countryCode?: string;
  idCard?: string;
  idCardType?: string;
  @JsonProperty({ type: PatientAddress })
  address?: PatientAddress;
  @JsonProperty({ type: PatientSource })
  patientSource?: PatientSource;
  /** the file number */
  sn?: string;
  remark?: string;
  profession?: string;
  company?: string;
  marital?: number;
  weight?: string;
  visitReason?: string;
  ethnicity?: string;
  tags?: { tagId?: string }[];
  /** the picture of the WeChat account */
  wxHeadImgUrl?: string;
  isMember?: number;
  @JsonProperty({ type: MemberInfo })
  memberInfo?: MemberInfo;

  toJSON(): object {
    const { address, ...members } = this;
    return { ...members, ...address };
  }
}

for (const part of addressParts) {
  Object.defineProperty(Patient.prototype, part, {
    configurable: true,
    get(this: Patient) {
      return this.address?.[part];
    },
    set(this: Patient, value: string | undefined) {
      this.address ??= new PatientAddress();
      this.address[part] = value;
    },
  });
}

/** The id that the service may give where nobody is registered. */
export const noPatientId = "0".repeat(32);

/** Whether a sheet has no patient yet. */
export const isNobody = (patient: Patient | undefined): boolean =>
  !patient?.name && (!patient?.id || patient.id === noPatientId);

/** The person who collects a controlled medicine for the patient. */
export class PsychotropicNarcoticEmployee extends Patient {
  @JsonProperty({ type: Patient })
  patient?: Patient;
}

export class PatientGuardianDetail {
  name?: string;
  relationName?: string;
  relationShip?: number;
  mobiles?: string[];

  get mobilePhone(): string | undefined {
    return this.mobiles?.[0];
  }

  /** Changes the first number; an empty text is ignored. */
  set mobilePhone(mobile: string | undefined) {
    if (!mobile) return;
    this.mobiles ??= [];
    this.mobiles[0] = mobile;
  }
}
