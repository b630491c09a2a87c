import { JsonProperty } from "@/common-base-module/json-mapper";

/** A practice qualification. Both members hold a code and its text: "1|中医师". */
export class PracticeInfoItem {
  type?: string;
  title?: string;

  get typeValue(): string | undefined {
    return this.type?.split("|")[0];
  }
  get typeStr(): string | undefined {
    return this.type?.split("|")[1];
  }
  get titleValue(): string | undefined {
    return this.title?.split("|")[0];
  }
  get titleStr(): string | undefined {
    return this.title?.split("|")[1];
  }
}

/** What an employee is throughout the chain. */
export class ChainEmployeeInfo {
  employeeId?: string;
  chainId?: string;
  @JsonProperty({ type: Array, clazz: PracticeInfoItem })
  practiceInfo?: PracticeInfoItem[];
}

/** What an employee is in the current clinic. */
export class ClinicEmployeeInfo {
  clinicId?: string;
  chainId?: string;
  isAdmin?: number;
  isDoctor?: number;
  /** joined by "," */
  moduleIds?: string;
}

export class ClinicEmployeesInfo {
  id?: string;
  name?: string;
  mobile?: string;
  headImgUrl?: string;
  /** address of the picture of the signature */
  handSign?: string;
  @JsonProperty({ type: ChainEmployeeInfo })
  chainInfo?: ChainEmployeeInfo;
  @JsonProperty({ type: ClinicEmployeeInfo })
  clinicInfo?: ClinicEmployeeInfo;
}
