import type { DepartmentUserInfo } from "@/inventory/data/department-user-info";
import { KIVApiNetwork } from "@/net/kiv-api-network";

interface Department {
  id?: string;
  name?: string;
  employees?: { id?: string; name?: string }[];
}

export class DepartmentAgent {
  /** The clinic's departments, each with those who may take goods for it. */
  static async getPickingUsers(): Promise<DepartmentUserInfo[]> {
    const reply = await KIVApiNetwork.get<{ rows?: Department[] } | undefined>("clinics/departments");
    return (reply?.rows ?? []).map(({ id: departmentId, name: departmentName, employees = [] }) => ({
      departmentId,
      departmentName,
      children: employees.map(({ id, name }) => ({ departmentId, departmentName, employeeId: id, employeeName: name })),
    }));
  }
}
