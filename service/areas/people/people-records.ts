/*
 * Turns members, employees and their clinics into plain records, without reading a store or
 * changing what it is given. The two tables at the top supply the texts for module and role ids,
 * and two small helpers write a member's modules and roles alike in each record that carries them.
 * Bigger records are put together from smaller ones: a workplace joins a clinic and an employee, a
 * staff row extends an employee row, and a doctor's detail takes a membership record apart.
 */
import { ModuleIds, ModuleRolesId } from "../../../src/user-center/clinic-codes";
import { type Employee, isDoctor, isManager, type Member } from "../../world/people/people";

// People and clinics in the forms in which the client's records expect them.

export const moduleNames: readonly [ModuleIds, string][] = [
  [ModuleIds.MODULE_ID_REGISTER, "挂号预约"],
  [ModuleIds.MODULE_ID_OUTPATIENT, "门诊"],
  [ModuleIds.MODULE_ID_CHARGE, "收费"],
  [ModuleIds.MODULE_ID_PHARMACY, "药房"],
  [ModuleIds.MODULE_ID_NURSE_STATION, "执行站"],
  [ModuleIds.MODULE_ID_PATIENT, "患者"],
  [ModuleIds.MODULE_ID_INVENTORY, "库存"],
  [ModuleIds.MODULE_ID_CLINIC_PURCHASE, "采购"],
  [ModuleIds.MODULE_ID_STATISTICS, "统计"],
  [ModuleIds.MODULE_ID_MANAGE, "管理"],
];

/**
 * An entry holds the role's id, its name and the modules that go with it. The administrator's list
 * is computed from `moduleNames` when the module loads, so a module added there reaches this role
 * by itself, and the table has to stay below that one.
 */
export const roleNames: readonly [ModuleRolesId, string, ModuleIds[]][] = [
  [ModuleRolesId.ROLE_ADMIN_ID, "管理员", moduleNames.map(([id]) => id)],
  [
    ModuleRolesId.ROLE_DOCTOR_ID,
    "医生",
    [ModuleIds.MODULE_ID_OUTPATIENT, ModuleIds.MODULE_ID_REGISTER, ModuleIds.MODULE_ID_PATIENT],
  ],
  [ModuleRolesId.ROLE_NURSE_ID, "护士", [ModuleIds.MODULE_ID_NURSE_STATION, ModuleIds.MODULE_ID_REGISTER]],
  [ModuleRolesId.ROLE_SURVEYOR_ID, "检验师", []],
  [ModuleRolesId.ROLE_PHYSIOTHERAPIST_ID, "理疗师", [ModuleIds.MODULE_ID_NURSE_STATION]],
  [ModuleRolesId.ROLE_DOCTOR_ASSIST_ID, "医助", [ModuleIds.MODULE_ID_OUTPATIENT]],
  [ModuleRolesId.ROLE_STOCK_MANAGER_ID, "库管", [ModuleIds.MODULE_ID_INVENTORY, ModuleIds.MODULE_ID_CLINIC_PURCHASE]],
  [ModuleRolesId.ROLE_CASHIER_ID, "收费员", [ModuleIds.MODULE_ID_CHARGE, ModuleIds.MODULE_ID_REGISTER]],
  [ModuleRolesId.ROLE_DISPENSER_ID, "发药员", [ModuleIds.MODULE_ID_PHARMACY]],
  [ModuleRolesId.ROLE_CLERK_ID, "其他", []],
];

/**
 * Ids are joined in the member's own order, so 3 and 7 become "3,7". A member without modules gets
 * an empty text, not a missing value.
 */
const moduleText = (member: Member) => member.moduleIds.join(",");
/**
 * Keeps the member's order and gives one record for each role. A role that isn't in the table
 * stays in the list with an empty name.
 */
const roleRecords = (member: Member) =>
  member.roles.map((id) => ({ id, name: roleNames.find(([role]) => role === id)?.[1] ?? "" }));

/** The clinic as one of its members sees it. */
export const clinicRecord = (member: Member) => ({
  ...member.clinic,
  roleId: member.roleId,
  moduleIds: moduleText(member),
  roles: roleRecords(member),
});

/**
 * The same id goes out under two keys.
 */
export const clinicEmployeeRecord = (employee: Employee) => ({
  id: employee.id,
  employeeId: employee.id,
  name: employee.name,
  mobile: employee.mobile,
  status: 1,
  created: employee.created,
});

/** The part of the reply to a sign-in or a clinic switch that follows the token. */
export const workplace = (member: Member) => ({
  clinic: clinicRecord(member),
  clinicEmployee: clinicEmployeeRecord(member.employee),
});

/**
 * The flags are numbers, 1 or 0, not booleans. The role text follows `isManager`, not the list of
 * roles. `doctorDetail` splits this record by its keys, so renaming or adding one changes that
 * record too.
 */
export const membershipRecord = (member: Member) => ({
  employeeId: member.employee.id,
  clinicId: member.clinic.clinicId,
  chainId: member.clinic.chainId,
  hisType: member.clinic.hisType,
  roleId: member.roleId,
  role: isManager(member) ? "管理员" : "成员",
  moduleIds: moduleText(member),
  isAdmin: isManager(member) ? 1 : 0,
  isDoctor: isDoctor(member) ? 1 : 0,
  status: 1,
});

/** A member in the lists of a clinic's employees. */
export const employeeRow = (member: Member) => {
  // `staffRow` spreads this row, so a member added here also shows up there.
  const { employee, clinic } = member;
  return {
    clinicId: clinic.clinicId,
    status: 1,
    employeeId: employee.id,
    employeeName: employee.name,
    employeeNamePy: employee.namePy,
    employeeNamePyFirst: employee.namePyFirst,
    mobile: employee.mobile,
    countryCode: employee.countryCode,
    roles: roleRecords(member),
    moduleIds: moduleText(member),
    isDoctor: isDoctor(member) ? 1 : 0,
  };
};

/** The same with modules, departments and practice. */
export const staffRow = (member: Member) => ({
  ...employeeRow(member),
  id: member.employee.id,
  roleId: member.roleId,
  moduleNames: moduleNames.filter(([module]) => member.moduleIds.includes(module)).map(([, text]) => text),
  departmentNames: member.departments.map((department) => department.name),
  practiceInfo: member.employee.practice ? [member.employee.practice] : [],
});

/** A row for lists in which an employee is chosen. */
export const nameRow = ({ employee: { id, name, namePy, namePyFirst, mobile } }: Member) => ({
  id,
  employeeId: id,
  name,
  namePy,
  namePyFirst,
  mobile,
});

/**
 * Gives the doctor's own data, the clinic and the chain as separate parts.
 */
export const doctorDetail = (member: Member) => {
  const { id, name, namePy, namePyFirst, mobile, practice } = member.employee;
  // `chainId` moves to the chain's part, while `hisType` and the two flags are left out; what
  // remains is the clinic's part. `isDoctor` is renamed because it would otherwise hide the
  // imported function.
  const { chainId, hisType, isAdmin, isDoctor: seesPatients, ...clinicInfo } = membershipRecord(member);
  return {
    id,
    name,
    namePy,
    namePyFirst,
    mobile,
    clinicInfo,
    chainInfo: { employeeId: id, chainId, practiceInfo: practice ? [practice] : [] },
    tags: [],
    departments: member.departments.map((department) => ({ ...department, employeeId: id, isClinical: 1 })),
  };
};

/** One entry for each department of a doctor. */
export const doctorInDepartments = ({ employee, departments }: Member) =>
  departments.map((department) => doctorRow(employee, department));

/**
 * Without a department both of its members are empty texts. A doctor in two departments gets two
 * rows with the same `doctorId` from `doctorInDepartments`, and one in no department gets none
 * there.
 */
export const doctorRow = (employee: Member["employee"], department?: Member["departments"][number]) => ({
  doctorId: employee.id,
  doctorName: employee.name,
  doctorNamePy: employee.namePy,
  doctorNamePyFirst: employee.namePyFirst,
  departmentId: department?.id ?? "",
  departmentName: department?.name ?? "",
});
