import { JsonProperty } from "@/common-base-module/json-mapper";

/** A practice qualification. Both members contain a code and its text: "1|中医师". */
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

/** An employee's data that apply to the whole chain. */
export class ChainEmployeeInfo {
  employeeId?: string;
  chainId?: string;
  @JsonProperty({ type: Array, clazz: PracticeInfoItem })
  practiceInfo?: PracticeInfoItem[];
}

/** An employee's data for the current clinic. */
export class ClinicEmployeeInfo {
  clinicId?: string;
  chainId?: string;
  isAdmin?: number;
  isDoctor?: number;
  /** ids separated by "," */
  moduleIds?: string;
}

export class ClinicEmployeesInfo {
  id?: string;
  name?: string;
  mobile?: string;
  headImgUrl?: string;
  /** address of the picture of his signature */
  handSign?: string;
  @JsonProperty({ type: ChainEmployeeInfo })
  chainInfo?: ChainEmployeeInfo;
  @JsonProperty({ type: ClinicEmployeeInfo })
  clinicInfo?: ClinicEmployeeInfo;
}
