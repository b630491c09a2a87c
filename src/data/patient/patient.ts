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

/** One entry of the region picker. */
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

/** How a patient came to the clinic. */
export class PatientSource {
  id?: string;
  name?: string;
  /** id of the person or party behind it, of the kind that `relatedType` names */
  sourceFrom?: string;
  sourceFromName?: string;
  status?: number;
  relatedType?: number;

  get sourceDisplay(): string {
    if (!this.id) return "";
    return (this.name ?? "") + (this.sourceFromName ? ` - ${this.sourceFromName}` : "");
  }
}

/** A kind of membership, the same for the whole chain. */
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
  /** what is left of the money that the member paid in, and of what came on top of it */
  principal?: number;
  present?: number;
  points?: number;
  /** earned in all, spent ones included */
  pointsTotal?: number;
  remark?: string;
  @JsonProperty({ type: () => Patient })
  patient?: Patient;
  @JsonProperty({ type: MemberType })
  memberType?: MemberType;
  /** the type's terms */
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

/** The address once more, member by member, as the service sends and takes it: reading and writing goes to `address`. */
export interface Patient extends Pick<PatientAddress, (typeof addressParts)[number]> {}

/** An empty one stands for a sheet without a patient. */
export class Patient {
  /** absent until the patient is stored */
  id?: string;
  name?: string;
  /** "男" or "女" */
  sex?: string;
  @JsonProperty({ type: Age })
  age?: Age;
  /** "yyyy-MM-dd"; tells the same as `age`, whoever sets one sets the other */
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
  /** number of the patient's file */
  sn?: string;
  remark?: string;
  profession?: string;
  company?: string;
  marital?: number;
  weight?: string;
  visitReason?: string;
  ethnicity?: string;
  tags?: { tagId?: string }[];
  /** picture of the WeChat account */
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

/** Who fetches a controlled medicine in the patient's place. */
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

  /** An empty number changes nothing. */
  set mobilePhone(mobile: string | undefined) {
    if (!mobile) return;
    this.mobiles ??= [];
    this.mobiles[0] = mobile;
  }
}
