import { JsonProperty } from "@/common-base-module/json-mapper";

/** A department with the people who receive goods for it, or one of these people. */
export class DepartmentUserInfo {
  departmentId?: string;
  departmentName?: string;
  isDefault?: number;
  employeeId?: string;
  employeeName?: string;
  @JsonProperty({ type: Array, clazz: () => DepartmentUserInfo })
  children?: DepartmentUserInfo[];
}
