/*
 * Loads a clinic's departments and groups its employees under them, for choosing who picks goods
 * up. Both lists are requested in parallel and joined by department id.
 */
import type { DepartmentUserInfo } from "@/inventory/data/department-user-info";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { ClinicAgent } from "@/user-center/clinic-agent";

interface Department {
  id?: string;
  name?: string;
}

export class DepartmentAgent {
  /** The clinic's departments, without their people. */
  static async getInventoryReceptionDepartmentList(): Promise<Department[] | undefined> {
    // Null rows become undefined, because the default `[]` in getPickingUsers doesn't replace
    // null.
    return (await KIVApiNetwork.get<{ rows?: Department[] } | undefined>("clinics/departments"))?.rows ?? undefined;
  }

  /** The departments with those who may take goods for them. */
  static async getPickingUsers(): Promise<DepartmentUserInfo[]> {
    // Without the departments, the groups are built from the employees alone; if the employees
    // fail to load, the whole call fails.
    const [employees, departments = []] = await Promise.all([
      ClinicAgent.getClinicAllDoctorsRegfee(1, 0, 1, 0),
      DepartmentAgent.getInventoryReceptionDepartmentList().catchIgnore(),
    ]);
    const found = new Map<string, DepartmentUserInfo & { children: DepartmentUserInfo[] }>(
      departments.flatMap(({ id, name }) =>
        id ? [[id, { departmentId: id, departmentName: name, children: [] }]] : [],
      ),
    );
    for (const { departmentId, departmentName, doctorId: employeeId, doctorName: employeeName } of employees) {
      if (!departmentId) continue;
      // A department missing from the list is created from its first employee, and later ones join
      // it under that same name.
      const department = found.get(departmentId) ?? { departmentId, departmentName, children: [] };
      const { departmentName: name } = department;
      department.children.push({ departmentId, departmentName: name, employeeId, employeeName });
      found.set(departmentId, department);
    }
    // Departments that no employee belongs to are dropped.
    return [...found.values()].filter(({ children }) => children.length > 0);
  }
}
