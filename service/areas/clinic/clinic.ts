/*
 * Answers who works in the clinic, in what role and with which rights, and lets new members be
 * invited. Almost every route starts from the session's clinic: staff gives its members, colleague
 * gives one of them or fails, and the results are shaped by the record functions of the people
 * area. Chain-wide answers select by chainId instead. Only the invitation changes anything; it
 * registers the employee first and then joins that employee to the clinic.
 */
import { ClinicNodeType, ModuleIds, type ModuleRolesId } from "../../../src/user-center/clinic-codes";
import { area, body, found, ok, requiredText, type ServiceContext, ServiceError } from "../../http";
import { holdsModule, isDoctor, isManager, type Member, People } from "../../world/people/people";
import type { World } from "../../world/world";
import { dataPermissionsOf, permissionsOf } from "../people/data-permissions";
import {
  clinicEmployeeRecord,
  doctorDetail,
  doctorInDepartments,
  doctorRow,
  employeeRow,
  membershipRecord,
  moduleNames,
  nameRow,
  roleNames,
  staffRow,
} from "../people/people-records";

/** The clinic's employees and their rights. */
export function clinic(world: World) {
  const people = world.store(People);
  const staff = (c: ServiceContext) => people.staffOf(c.var.session.clinic.clinicId);
  // Somebody who works only in another clinic is reported as not found, even within the same
  // chain.
  const colleague = (c: ServiceContext, employeeId: string) =>
    found(people.member(employeeId, c.var.session.clinic.clinicId), "该成员不在当前诊所");

  // The common base of the signed-in employee's own record and a colleague's record. Both routes
  // pick from it, so a field added here also reaches the colleague route, which passes on
  // everything outside clinicInfo.
  const profile = (member: Member) => ({
    id: member.employee.id,
    name: member.employee.name,
    mobile: member.employee.mobile,
    clinicInfo: membershipRecord(member),
    chainInfo: doctorDetail(member).chainInfo,
    hasPassword: member.employee.passwordDigest ? 1 : 0,
    boundWechat: 0,
    wechatSubscribe: 0,
    tags: [],
  });

  // Fixed paths such as /clinics/employees/me stand before /clinics/employees/:employeeId, because
  // that pattern would match them too. Keep new fixed paths above it.
  return (
    area()
      .get("/clinics/employees/me", (c) => {
        const { member } = c.var.session;
        const { id, name, mobile, hasPassword, boundWechat, wechatSubscribe, tags, clinicInfo } = profile(member);
        // Picks these six fields by name, so further fields of the membership record don't reach
        // this answer.
        const { employeeId, clinicId, roleId, moduleIds, role, status } = clinicInfo;
        return ok(c, {
          id,
          name,
          mobile,
          hasPassword,
          boundWechat,
          wechatSubscribe,
          tags,
          clinicInfo: { employeeId, clinicId, roleId, moduleIds, role, status },
          employeeDataPermission: permissionsOf(member),
        });
      })
      .get("/clinics/data-permission", (c) => ok(c, dataPermissionsOf(c.var.session.clinic)))

      .get("/clinics/employees", (c) => {
        // moduleId may be repeated: moduleId=3&moduleId=4 becomes [3, 4]. Without the parameter
        // this is undefined, which switches the module filter off below.
        const modules = c.req.queries("moduleId")?.map(Number);
        const role = c.req.query("role");
        // A member has to pass all three conditions, but each one lets everybody through when its
        // parameter is absent. For modules, holding one of the ids is enough.
        const rows = staff(c).filter(
          (member) =>
            (!modules || modules.some((id) => holdsModule(member, id))) &&
            (!role || member.roles.includes(Number(role))) &&
            (c.req.query("isDoctor") !== "1" || isDoctor(member)),
        );
        return ok(c, { rows: rows.map(staffRow) });
      })
      .get("/clinics/employees/clinic-employees", (c) => ok(c, { rows: staff(c).map(doctorDetail) }))
      .get("/clinics/employees/clinic-doctors", (c) => ok(c, { rows: staff(c).filter(isDoctor).map(doctorDetail) }))
      .get("/clinics/employees/list-by-clinic", (c) => ok(c, { rows: staff(c).map(nameRow) }))
      .get("/clinics/employees/list-by-chain", (c) => {
        const members = people.members.filter(({ clinic }) => clinic.chainId === c.var.session.clinic.chainId);
        // An employee who works in several clinics of the chain has several memberships. The map
        // keeps one per employee: the last membership wins, at the position of the first.
        const eachOnce = new Map(members.map((member) => [member.employee.id, member]));
        return ok(c, { rows: [...eachOnce.values()].map(nameRow) });
      })
      .post("/clinics/employees/list-by-condition", async (c) => {
        // Without roles in the request the list is empty, and then no member matches.
        const roles = ((await body(c)).roles ?? []) as ModuleRolesId[];
        return ok(c, {
          rows: staff(c)
            .filter((member) => member.roles.some((role) => roles.includes(role)))
            .map(employeeRow),
        });
      })
      .post("/clinics/doctors", async (c) => {
        // Ids of people who are not doctors of this clinic are dropped silently, and a request
        // without ids gets no rows.
        const { ids } = await body(c);
        return ok(c, {
          rows: staff(c)
            .filter((member) => isDoctor(member) && ids?.includes(member.employee.id))
            .map(doctorDetail),
        });
      })
      .get("/clinics/departments", (c) => {
        // Departments come for all clinics, so they have to be narrowed to this one.
        const rows = people.departments.filter(({ clinicId }) => clinicId === c.var.session.clinic.clinicId);
        return ok(c, { rows });
      })
      .get("/clinics/employees/doctors-with-department", (c) => {
        // There are three outcomes. allEmployee=1 with allClinical=0 gives the department rows of
        // all staff. Otherwise the doctors' rows are returned, and only if there are none does
        // allEmployee=1 fall back to one plain row per employee.
        const { allEmployee, allClinical } = c.req.query();
        // not only those who see patients
        if (allEmployee === "1" && allClinical === "0") return ok(c, { rows: staff(c).flatMap(doctorInDepartments) });
        const doctors = staff(c).filter(isDoctor).flatMap(doctorInDepartments);
        // a drugstore has no doctors, but its sales name who made them
        const takesAll = doctors.length === 0 && allEmployee === "1";
        return ok(c, { rows: takesAll ? staff(c).map(({ employee }) => doctorRow(employee)) : doctors });
      })
      .get("/clinics/employees/:employeeId/doctor-with-department", (c) =>
        ok(c, { rows: doctorInDepartments(colleague(c, c.req.param("employeeId"))) }),
      )
      // there are no doctors' assistants in the examples
      .get("/clinics/employees/get-assist-doctors", (c) =>
        ok(c, { ...clinicEmployeeRecord(c.var.session.employee), assistDoctors: [], isAssistAll: 0 }),
      )
      .post("/clinics/employees/invite", async (c) => {
        const { member: host, clinic } = c.var.session;
        // Checked before anything is registered, so a refused invitation leaves no new employee
        // behind. Managing rights come either from being a manager or from holding the management
        // module.
        if (!isManager(host) && !holdsModule(host, ModuleIds.MODULE_ID_MANAGE))
          throw new ServiceError(403, "您没有添加成员的权限");
        const { name, mobile, extendInfo } = await body(c);
        // Registering comes before the membership check because that check needs the employee's
        // id. An already known person comes back with the existing id, which is how a second
        // invitation is noticed.
        const employee = people.register(
          requiredText(name, "请填写成员姓名"),
          requiredText(mobile, "请填写成员电话"),
          world.now(),
        );
        if (people.member(employee.id, clinic.clinicId)) throw new ServiceError(400, "该手机号已是诊所成员");
        // The client may send ids as text, so ["5"] is stored as [5]. Missing roles or modules
        // become empty lists, and the member joins without them.
        const member = people.join(employee, clinic, {
          roles: (extendInfo?.roles ?? []).map(Number),
          modules: (extendInfo?.moduleIds ?? []).map(Number),
        });
        // Takes isAdmin, status and hisType out of the answer; everything else in the membership
        // record is passed on.
        const { isAdmin, status, hisType, ...membership } = membershipRecord(member);
        return ok(c, membership);
      })
      .get("/clinics/employees/:employeeId", (c) => {
        const { clinicInfo, ...colleagueProfile } = profile(colleague(c, c.req.param("employeeId")));
        // The answer's clinicInfo.id is the employee's id, not the clinic's. isDoctor is renamed
        // while unpacking so that it doesn't hide the imported function of that name.
        const { employeeId: id, chainId, clinicId, hisType, isAdmin, isDoctor: seesPatients, moduleIds } = clinicInfo;
        const membership = { id, chainId, clinicId, hisType, isAdmin, isDoctor: seesPatients, moduleIds };
        return ok(c, { ...colleagueProfile, clinicInfo: membership });
      })

      .get("/clinics/modules", (c) => ok(c, { children: moduleNames.map(([id, name]) => ({ id, name })) }))
      .get("/clinics/roles", (c) =>
        ok(c, { rows: roleNames.map(([id, name, moduleIds]) => ({ id, name, moduleIds })) }),
      )
      .get("/clinics/chain/clinics", (c) => {
        // Each clinic keeps its own fields and gets its clinicId again as id. chainAdmin is 1 only
        // for a node of the chainAdmin type.
        const clinics = people.chainClinics(c.var.session.clinic.chainId);
        return ok(c, {
          rows: clinics.map((clinic) => ({
            ...clinic,
            id: clinic.clinicId,
            chainAdmin: clinic.nodeType === ClinicNodeType.chainAdmin ? 1 : 0,
          })),
        });
      })
  );
}
