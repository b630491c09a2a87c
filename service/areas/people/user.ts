/*
 * Answers with the session's own clinic and employee records, and refuses any other employee's id
 * in the path with 403.
 */
import { area, ok, ServiceError } from "../../http";
import { workplace } from "./people-records";

/** The employee's own data and clinic. */
export const user = () =>
  area().get("/usercenter/getuserinfo/:employeeId", (c) => {
    const { employee, member } = c.var.session;
    if (c.req.param("employeeId") !== employee.id) throw new ServiceError(403, "只能查看自己的信息");
    return ok(c, workplace(member));
  });
