import { JsonProperty } from "@/common-base-module/json-mapper";

/** A department with those who take goods for it, or one of them. */
export class DepartmentUserInfo {
  departmentId?: string;
  departmentName?: string;
  isDefault?: number;
  employeeId?: string;
  employeeName?: string;
  @JsonProperty({ type: Array, clazz: () => DepartmentUserInfo })
  children?: DepartmentUserInfo[];
}
