/*
 * Lets a second employee approve an action on the device of the one who asks. A request names a
 * scene, which is a business type with the id of its document, and a grant type, which selects the
 * proof: password, SMS code or scanned QR code. The proof yields the approving member, and only
 * then is the approval recorded for the scene. The other routes prepare a proof by sending the SMS
 * code or by creating, polling and cancelling the QR code.
 */
import {
  EmployeeBusAuthGrantType,
  type EmployeeBusAuthRsp,
  EmployeeBusQrCodeStatus,
  type EmployeeBusScene,
  EmployeeBusType,
} from "../../../src/user-center/business-auth";
import { area, body, type Json, ok, requiredText, type ServiceContext, ServiceError } from "../../http";
import { readPassword } from "../../secrets";
import { Approvals } from "../../world/people/approvals";
import { PasswordTries } from "../../world/people/password-tries";
import { type Member, People } from "../../world/people/people";
import { SmsCodes } from "../../world/people/sms-codes";
import type { World } from "../../world/world";

const root = "/clinics/employees/bus-authentication";

/** Approval by a second employee, given on the device of the one who needs it. */
export function approval(world: World) {
  const approvals = world.store(Approvals);
  const people = world.store(People);
  const smsCodes = world.store(SmsCodes);

  // Refuses unknown business types and a missing document id, and passes on just these two fields
  // of the request.
  const sceneOf = ({ businessType, businessId }: Json): EmployeeBusScene => {
    if (!Object.values(EmployeeBusType).includes(businessType)) throw new ServiceError(400, "不支持的审批类型");
    return { businessType, businessId: requiredText(businessId, "缺少审批单据") };
  };
  // The approver is looked up in the clinic of the session, not in one named by the request.
  const approverOf = (c: ServiceContext, employeeId: unknown) =>
    approvals.approver(employeeId, c.var.session.clinic.clinicId);
  const qrCodeRecord = ({ key, status }: ReturnType<Approvals["qrCode"]>): EmployeeBusAuthRsp => ({
    qrCodeSceneKey: key,
    qrCodeUrl: `https://approval.example/scan?scene=${key}`,
    status,
  });

  // Each proof returns the member who approves or throws. The Record type makes a new grant type
  // fail to compile until it has an entry here.
  const proofs: Record<EmployeeBusAuthGrantType, (c: ServiceContext, request: Json) => Member> = {
    [EmployeeBusAuthGrantType.PASSWORD]: (c, { employeeId, password }) => {
      const approver = approverOf(c, employeeId);
      const isRight = people.hasPassword(approver.employee, readPassword(world.settings.passwordKey, password));
      // The result goes to PasswordTries whether it is right or wrong, so tries are counted per
      // approver and not per asking employee.
      world.store(PasswordTries).check(approver.employee.id, isRight, "审批人密码错误");
      return approver;
    },
    [EmployeeBusAuthGrantType.VERIFY_CODE]: (c, { employeeId, verifyCode }) => {
      const approver = approverOf(c, employeeId);
      // The purpose "approval" must be the same here and where the code is sent.
      smsCodes.redeem(approver.employee.mobile, verifyCode, "approval");
      return approver;
    },
    // Here the request names no approver; the member comes from the redeemed scan, which is
    // matched with the scene and the session.
    [EmployeeBusAuthGrantType.AUTHORIZATION_CODE]: (c, request) =>
      approvals.redeemScan(request.authorizationCode, sceneOf(request), c.var.session),
  };

  return area()
    .post(`${root}/sendSmsVerifyCode`, async (c) => {
      const request = await body(c);
      // The result is not needed: the call stops a request with a bad scene before a message is
      // sent.
      sceneOf(request);
      smsCodes.send(approverOf(c, request.employeeId).employee.mobile, "approval");
      return ok(c);
    })
    .get(`${root}/qrCode`, (c) => ok(c, qrCodeRecord(approvals.requestQrCode(sceneOf(c.req.query()), c.var.session))))
    .get(`${root}/qrCode-status`, (c) =>
      ok(c, qrCodeRecord(approvals.qrCode(c.req.query("qrCodeSceneKey"), c.var.session))),
    )
    .put(`${root}/qrCode-status`, async (c) => {
      const { qrCodeSceneKey, status } = await body(c);
      // all other changes are made on the approver's phone
      if (status !== EmployeeBusQrCodeStatus.CANCELLED) throw new ServiceError(400, "只能取消二维码");
      const code = approvals.qrCode(qrCodeSceneKey, c.var.session);
      approvals.cancelQrCode(code);
      return ok(c, qrCodeRecord(code));
    })
    .post(root, async (c) => {
      const request = await body(c);
      // The own-property check also keeps inherited names such as "constructor" from being taken
      // as a grant type.
      if (!Object.hasOwn(proofs, request.grantType)) throw new ServiceError(400, "不支持的审批方式");
      // The scene is checked before the proof runs, so a bad scene costs neither an SMS code nor a
      // password try.
      const scene = sceneOf(request);
      return ok(c, approvals.approve(scene, proofs[request.grantType as EmployeeBusAuthGrantType](c, request)));
    });
}
