/*
 * Keeps clinics, departments, employees and memberships in plain arrays and finds them by linear
 * search. A Member links an Employee to a Clinic and carries the rights there, so one person can
 * be a manager in one clinic and an ordinary member in another. The constructor fills the arrays
 * from the example tables; later, register adds an employee and join makes him a member. Records
 * refer to each other as objects, not by id, so a change to an Employee shows in all his members.
 */
import {
  ClinicNodeType,
  type HisType,
  ModuleIds,
  ModuleRolesId,
  ROLEID_MANAGER,
  ROLEID_MEMBER,
} from "../../../src/user-center/clinic-codes";
import { newId } from "../../ids";
import { withPinyin } from "../../pinyin";
import { digest } from "../../secrets";
import type { World } from "../world";
import { type ClinicKey, exampleClinics, examplePeople } from "./example-people";

export interface Clinic {
  clinicId: string;
  chainId: string;
  chainName: string;
  name: string;
  namePy: string;
  namePyFirst: string;
  shortName: string;
  nodeType: ClinicNodeType;
  hisType: HisType;
  contactPhone: string;
  addressProvinceId: string;
  addressProvinceName: string;
  addressCityId: string;
  addressCityName: string;
  addressDistrictId: string;
  addressDistrictName: string;
  addressDetail: string;
}

export interface Department {
  id: string;
  chainId: string;
  clinicId: string;
  name: string;
}

export interface Employee {
  id: string;
  name: string;
  namePy: string;
  namePyFirst: string;
  mobile: string;
  countryCode: string;
  created: Date;
  practice?: { type: string; title: string } | undefined;
  passwordDigest?: string | undefined;
}

/** An employee's role and rights in one clinic. */
export interface Member {
  employee: Employee;
  clinic: Clinic;
  /**
   * Either ROLEID_MANAGER or ROLEID_MEMBER when join sets it. The professions are in roles.
   */
  roleId: number;
  roles: ModuleRolesId[];
  moduleIds: ModuleIds[];
  departments: Department[];
}

export const isManager = (member: Member) => member.roleId === ROLEID_MANAGER;
/**
 * MODULE_ID_NONE in the list stands for all modules, so a manager whose list is just that passes
 * for any module.
 */
export const holdsModule = ({ moduleIds }: Member, module: ModuleIds) =>
  moduleIds.includes(module) || moduleIds.includes(ModuleIds.MODULE_ID_NONE);
export const isDoctor = (member: Member) => member.roles.includes(ModuleRolesId.ROLE_DOCTOR_ID);

/**
 * 09:00 in China. All example employees share this one Date object, so it mustn't be changed in
 * place.
 */
const openingDay = new Date("2024-03-01T01:00:00Z");

/** Clinics and their employees. */
export class People {
  readonly clinics: Clinic[] = [];
  readonly employees: Employee[] = [];
  readonly departments: Department[] = [];
  readonly members: Member[] = [];

  /**
   * Clinics and departments must be complete before the employees, because join looks for both.
   */
  constructor(world: World) {
    for (const { departments, ...clinic } of Object.values(exampleClinics)) {
      const { clinicId, chainId } = clinic;
      this.clinics.push({ ...withPinyin(clinic), ...hangzhou });
      for (const name of departments) {
        this.departments.push({ id: `${clinicId}-department-${this.departments.length + 1}`, chainId, clinicId, name });
      }
    }
    for (const { id, name, mobile, works, ...person } of Object.values(examplePeople)) {
      // Only some of the example people have a practice, so the compiler demands this check before
      // the access.
      const practice = "practice" in person ? person.practice : undefined;
      const employee = withPinyin({ id, name, mobile, countryCode: "86", created: openingDay, practice }, "person");
      this.employees.push(employee);
      // Without an example password no digest is set, and hasPassword then refuses whatever is
      // entered.
      if (world.settings.examplePassword) this.setPassword(employee, world.settings.examplePassword);
      for (const work of works)
        this.join(employee, this.clinic(exampleClinics[work.clinic as ClinicKey].clinicId)!, work);
    }
  }

  clinic(clinicId: string): Clinic | undefined {
    return this.clinics.find((clinic) => clinic.clinicId === clinicId);
  }

  chainClinics(chainId: string): Clinic[] {
    return this.clinics.filter((clinic) => clinic.chainId === chainId);
  }

  /** The clinics that a clinic may see: the whole chain for a head office, otherwise only itself. */
  clinicsUnder(clinic: Clinic): Clinic[] {
    // The head office of 青禾中医 gets three clinics, itself included; its clinic riverside gets only
    // riverside.
    return clinic.nodeType === ClinicNodeType.chainAdmin ? this.chainClinics(clinic.chainId) : [clinic];
  }

  employee(id: string): Employee | undefined {
    return this.employees.find((employee) => employee.id === id);
  }

  employeeByMobile(mobile: string, countryCode = "86"): Employee | undefined {
    return this.employees.find((employee) => employee.mobile === mobile && employee.countryCode === countryCode);
  }

  member(employeeId: string, clinicId: string): Member | undefined {
    return this.members.find((member) => member.employee.id === employeeId && member.clinic.clinicId === clinicId);
  }

  /** the clinics in which an employee works */
  worksOf(employeeId: string): Member[] {
    return this.members.filter((member) => member.employee.id === employeeId);
  }

  staffOf(clinicId: string): Member[] {
    return this.members.filter((member) => member.clinic.clinicId === clinicId);
  }

  /** Returns the employee with this mobile number. Creates one if there is none. */
  register(name: string, mobile: string, created: Date): Employee {
    // The given name is ignored for a known number; the employee keeps the name he has.
    const known = this.employeeByMobile(mobile);
    if (known) return known;
    const employee = withPinyin({ id: newId(), name, mobile, countryCode: "86", created }, "person");
    this.employees.push(employee);
    return employee;
  }

  /**
   * Doesn't look for an earlier membership. Since member returns the first match, call this once
   * for each employee and clinic.
   */
  join(
    employee: Employee,
    clinic: Clinic,
    work: { manager?: boolean; roles: ModuleRolesId[]; modules: ModuleIds[]; departments?: string[] },
  ): Member {
    const member: Member = {
      employee,
      clinic,
      roleId: work.manager ? ROLEID_MANAGER : ROLEID_MEMBER,
      roles: work.roles,
      moduleIds: work.modules,
      departments: this.departments.filter(
        ({ clinicId, name }) => clinicId === clinic.clinicId && work.departments?.includes(name),
      ),
    };
    this.members.push(member);
    return member;
  }

  setPassword(employee: Employee, password: string): void {
    employee.passwordDigest = digest(employee.id, password);
  }

  /**
   * Must pass the same values to digest as setPassword. Without a password, passwordDigest is
   * undefined and equals no digest.
   */
  hasPassword(employee: Employee, password: string): boolean {
    return employee.passwordDigest === digest(employee.id, password);
  }
}

/**
 * Declared after the class that uses it, which works as long as no People is created while this
 * module is still loading.
 */
const hangzhou = {
  addressProvinceId: "330000",
  addressProvinceName: "浙江省",
  addressCityId: "330100",
  addressCityName: "杭州市",
};
