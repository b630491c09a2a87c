/*
 * Gives a clinic's insurance settlement statements out in two stages. Routes within a session list
 * the rows and hand out a signed address; a second area, which reads no session, checks that
 * signature and draws the PDF. Both build the path from `filesRoot`, so the signed path and the
 * served path have to change together.
 */
import { format } from "date-fns";
import { SettlementStatus } from "../../../src/statistics/settlement/data/settlement-codes";
import { ModuleIds } from "../../../src/user-center/clinic-codes";
import { isWithin } from "../../dates";
import { area, found, ok, type ServiceContext, ServiceError } from "../../http";
import { formAsPdf } from "../../pdf";
import { type InsuranceStatement, InsuranceStatements } from "../../world/charge/insurance-statements";
import { Storage } from "../../world/clinic/storage";
import { holdsModule, isManager } from "../../world/people/people";
import type { World } from "../../world/world";

const filesRoot = "/api/insurance-statements";
const readers = [ModuleIds.MODULE_ID_CHARGE, ModuleIds.MODULE_ID_STATISTICS];

const named = (statements: readonly InsuranceStatement[], id: string) =>
  found(
    statements.find((statement) => statement.id === id),
    "清算单不存在",
  );

/** The insurances' monthly statements. */
export function insuranceStatements(world: World) {
  // Managers pass without holding a module; others need one of the `readers` modules. The result
  // is limited to the session's clinic, so an id from another clinic ends as not found in `named`.
  const readable = (c: ServiceContext): InsuranceStatement[] => {
    const { member, clinic } = c.var.session;
    if (!isManager(member) && !readers.some((id) => holdsModule(member, id)))
      throw new ServiceError(403, "您没有查看清算单的权限");
    return world.store(InsuranceStatements).of(clinic.clinicId);
  };
  return area()
    .get("/shebao/settlement/statements", (c) => {
      const { beginDate, endDate } = c.req.query();
      return ok(c, { rows: readable(c).filter(({ month }) => isWithin(month, beginDate, endDate)) });
    })
    .get("/shebao/settlement/statements/:id/pdf", (c) => {
      // Going through `readable` applies the permission and the clinic limit before anything is
      // signed.
      const path = `${filesRoot}/${named(readable(c), c.req.param("id")).id}`;
      // The signature covers the path without the origin, so the host of the request can vary
      // without affecting it.
      return ok(c, { url: `${new URL(c.req.url).origin}${path}?${world.store(Storage).signatureOf(path)}` });
    });
}

/** The files are opened outside the client, without a token. Their signed address proves the right to read them. */
export function insuranceStatementFiles(world: World) {
  return area().get(`${filesRoot}/:id`, (c) => {
    const { expires = "", signature } = c.req.query();
    if (!world.store(Storage).isSigned(c.req.path, expires, signature)) throw new ServiceError(403, "文件地址已过期");
    // With no session to name a clinic, this searches the statements of all clinics. The signature
    // check must therefore stay ahead of it.
    const statement = named(world.store(InsuranceStatements).all, c.req.param("id"));
    return c.body(pdfOf(statement), 200, {
      "content-type": "application/pdf",
      "content-disposition": `inline; filename="${statement.id}.pdf"`,
    });
  });
}

function pdfOf(statement: InsuranceStatement): string {
  // Keeps two decimals: 12.5 becomes 12.50元.
  const yuan = (amount: number) => `${amount.toFixed(2)}元`;
  return formAsPdf(`${format(statement.month, "yyyy年MM月")}医保清算单`, [
    ["清算单号", statement.id],
    ["定点机构", statement.clinicName],
    ["险种", statement.insuranceName],
    ["医疗类别", statement.visitKindName],
    ["就诊人次", String(statement.visitCount)],
    ["医疗费总额", yuan(statement.totalAmount)],
    ["统筹基金支付", yuan(statement.fundAmount)],
    ["个人账户支付", yuan(statement.accountAmount)],
    ["现金支付", yuan(statement.cashAmount)],
    ["状态", statement.status === SettlementStatus.settled ? "已清算" : "待清算"],
  ]);
}
