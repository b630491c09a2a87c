/*
 * Proves who someone is, opens sessions and lets an employee choose or change the clinic. A
 * sign-in runs one of the proofs to get an employee; the clinic login then enters a clinic at
 * once, while the global login opens a session without one, from which a clinic is chosen later.
 * Sessions hold the tokens, and the routes that need a signed-in employee get the session through
 * sessions.require.
 */
import { area, body, type Json, ok, requiredText, ServiceError, tokenOf } from "../../http";
import { readPassword } from "../../secrets";
import { PasswordTries } from "../../world/people/password-tries";
import { type Employee, People } from "../../world/people/people";
import { hasClinic, Sessions } from "../../world/people/sessions";
import { SmsCodes } from "../../world/people/sms-codes";
import type { World } from "../../world/world";
import { clinicRecord, workplace } from "./people-records";

/**
 * Signing in and out, and choosing the clinic. These calls come without a clinic's token, so they check the token
 * themselves.
 */
export function auth(world: World) {
  const people = world.store(People);
  const sessions = world.store(Sessions);
  const smsCodes = world.store(SmsCodes);

  // Keyed by the last part of the login path. Each proof returns the employee or throws.
  const proofs: Record<string, (request: Json) => Employee> = {
    "verify-code": ({ mobile, countryCode, verifyCode }) => {
      // The code is redeemed before the number is looked up, so only someone with a valid code
      // learns that a number is not registered.
      smsCodes.redeem(requiredText(mobile, "请输入手机号"), verifyCode);
      const employee = people.employeeByMobile(mobile, countryCode);
      if (!employee) throw new ServiceError(400, "该手机号尚未注册");
      return employee;
    },
    password: ({ mobile, countryCode, password }) => {
      const employee = people.employeeByMobile(requiredText(mobile, "请输入手机号"), countryCode);
      const refusal = "手机号或密码错误";
      // The password is read before the employee is checked, so an unreadable one is treated alike
      // for known and unknown numbers. An unknown number and a wrong password also share one
      // message.
      const sent = readPassword(world.settings.passwordKey, password);
      if (!employee) throw new ServiceError(400, refusal);
      world.store(PasswordTries).check(employee.id, people.hasPassword(employee, sent), refusal);
      return employee;
    },
    wechat: () => {
      throw new ServiceError(400, "微信登录暂不可用，请使用验证码或密码登录");
    },
  };
  const prove = (way: string, request: Json) => {
    // Without the own-property check, a path ending in "constructor" would find an inherited
    // function.
    if (!Object.hasOwn(proofs, way)) throw new ServiceError(404, "不支持的登录方式");
    return proofs[way]!(request);
  };
  // Membership is checked before a session is opened, so the 403 leaves no new token behind.
  const enter = (employee: Employee, clinicId: string) => {
    const member = people.member(employee.id, clinicId);
    if (!member) throw new ServiceError(403, "您不是该诊所的成员");
    return { token: sessions.open(member).token, ...workplace(member) };
  };

  return area()
    .on("POST", ["/clinics/employees/sendsms", "/global-auth/sendsms"], async (c) => {
      smsCodes.send(requiredText((await body(c)).mobile, "请输入手机号"));
      return ok(c);
    })
    .post("/usercenter/login/:way", async (c) => {
      const employee = prove(c.req.param("way"), await body(c));
      // Prefers the clinic of the last session and otherwise takes the first one the employee
      // works in; with neither, the sign-in is refused.
      const member = sessions.lastClinic(employee.id)?.member ?? people.worksOf(employee.id)[0];
      if (!member) throw new ServiceError(400, "您还没有加入任何诊所，请联系诊所管理员邀请您");
      return ok(c, enter(employee, member.clinic.clinicId));
    })
    .post("/global-auth/login/:way", async (c) => {
      const employee = prove(c.req.param("way"), await body(c));
      return ok(c, { token: sessions.openWithoutClinic(employee).token });
    })
    .put("/global-auth/password/reset", async (c) => {
      const { mobile, password, verify } = await body(c);
      const newPassword = readPassword(world.settings.passwordKey, password);
      // Checked before the code is redeemed, so an empty password does not use it up.
      if (!newPassword) throw new ServiceError(400, "密码不能为空");
      smsCodes.redeem(requiredText(mobile, "请输入手机号"), verify);
      const employee = people.employeeByMobile(mobile);
      if (!employee) throw new ServiceError(400, "该手机号尚未注册");
      people.setPassword(employee, newPassword);
      // whoever has the old password or a lost phone must sign in anew
      sessions.endAll(employee);
      return ok(c);
    })

    .post("/deviceLogin", async (c) => {
      sessions.require(tokenOf(c));
      requiredText((await body(c)).guid, "缺少设备标识");
      return ok(c);
    })
    .on("POST", ["/usercenter/employees/refresh-token", "/region-auth/refresh-token/app"], async (c) => {
      // The token to renew comes from the body, not from where tokenOf finds it. The same token is
      // returned with a longer life.
      const signIn = sessions.require((await body(c)).token);
      sessions.extend(signIn);
      return ok(c, { token: signIn.token });
    })
    .post("/usercenter/logout", (c) => {
      sessions.end(sessions.require(tokenOf(c)));
      return ok(c);
    })

    .get("/usercenter/list-clinic", (c) => {
      const { employee } = sessions.require(tokenOf(c));
      return ok(c, {
        clinicList: people.worksOf(employee.id).map(clinicRecord),
      });
    })
    .get("/global-auth/clinic/joined", (c) => {
      const { employee } = sessions.require(tokenOf(c));
      const clinics = people.worksOf(employee.id).map(clinicRecord);
      // The clinic's id is given twice, as clinicId and as id; the choice of a clinic sends it
      // back as clinicId.
      return ok(c, { clinics: clinics.map((clinic) => ({ ...clinic, id: clinic.clinicId })) });
    })
    .on("GET", ["/clinics/employees/login-logs", "/global-auth/login-logs"], (c) => {
      // The log is the last clinic session alone, so it has one row or none.
      const last = sessions.lastClinic(sessions.require(tokenOf(c)).employee.id);
      return ok(c, { rows: last ? [{ ...clinicRecord(last.member), created: last.created }] : [] });
    })
    .on("POST", ["/usercenter/switch-clinic", "/global-auth/clinic/choose"], async (c) => {
      const signIn = sessions.require(tokenOf(c));
      // The new session is opened before the old one ends. If the clinic is refused, enter throws
      // and the old token goes on working.
      const entered = enter(signIn.employee, requiredText((await body(c)).clinicId, "请选择诊所"));
      sessions.end(signIn);
      // The question is whether the old session had a clinic. Only a first choice after a global
      // sign-in gets the host, taken from the URL of this request.
      return ok(c, hasClinic(signIn) ? entered : { ...entered, regionHost: new URL(c.req.url).host });
    });
}
