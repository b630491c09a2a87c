import {
  type EmployeeBusAuthorization,
  EmployeeBusQrCodeStatus,
  type EmployeeBusScene,
  type QrCodeScan,
  qrCodeEvent,
} from "../../../src/user-center/business-auth";
import { ServiceError } from "../../http";
import { newId } from "../../ids";
import type { World } from "../world";
import { isManager, type Member, People } from "./people";
import type { Session } from "./sessions";

const minute = 60 * 1000;
const qrCodeLifetime = 3 * minute;
const approvalLifetime = 10 * minute;

interface QrCode {
  key: string;
  scene: EmployeeBusScene;
  /** whose device shows it */
  session: Session;
  status: EmployeeBusQrCodeStatus;
  expires: number;
  authorizationCode?: string;
  approver?: Member;
}

interface Approval {
  scene: EmployeeBusScene;
  clinicId: string;
  approver: Member;
  expires: number;
}

/** Steps that need the consent of a second employee. */
export class Approvals {
  private readonly qrCodes = new Map<string, QrCode>();
  private readonly approvals = new Map<string, Approval>();

  constructor(private readonly world: World) {}

  /** Those whose consent counts in a clinic. */
  approversOf(clinicId: string): Member[] {
    return this.world.store(People).staffOf(clinicId).filter(isManager);
  }

  approver(employeeId: unknown, clinicId: string): Member {
    const member = this.approversOf(clinicId).find(({ employee }) => employee.id === employeeId);
    if (!member) throw new ServiceError(403, "该员工没有审批权限");
    return member;
  }

  requestQrCode(scene: EmployeeBusScene, session: Session): QrCode {
    const expires = this.world.settings.now() + qrCodeLifetime;
    const code: QrCode = { key: newId(), scene, session, status: EmployeeBusQrCodeStatus.INIT, expires };
    this.qrCodes.set(code.key, code);
    return code;
  }

  /** Only for the device that shows it. */
  qrCode(key: unknown, session: Session): QrCode {
    const code = this.qrCodes.get(String(key));
    if (code?.session !== session) throw new ServiceError(404, "二维码不存在，请刷新");
    return this.withAge(code);
  }

  cancelQrCode(code: QrCode): void {
    if (code.status === EmployeeBusQrCodeStatus.INIT) code.status = EmployeeBusQrCodeStatus.CANCELLED;
  }

  /** What the approver's phone does. */
  scanQrCode(key: string, employeeId: string): void {
    const code = this.qrCodes.get(key);
    if (!code || this.withAge(code).status !== EmployeeBusQrCodeStatus.INIT)
      throw new ServiceError(400, "二维码已失效，请刷新后重新扫码");
    code.approver = this.approver(employeeId, code.session.clinic.clinicId);
    code.authorizationCode = newId();
    code.status = EmployeeBusQrCodeStatus.SCANNED;
    const { employee } = code.session;
    const { authorizationCode } = code;
    const scan: QrCodeScan & { eventGroupId: string } = { eventGroupId: key, authorizationCode };
    this.world.push.publish(qrCodeEvent, scan, { employeeId: employee.id, eventGroupId: key });
  }

  /** Uses the proof of a scan up. */
  redeemScan(authorizationCode: unknown, scene: EmployeeBusScene, session: Session): Member {
    const code = [...this.qrCodes.values()].find((each) => each.authorizationCode === authorizationCode);
    if (!authorizationCode || !code?.approver || code.session !== session || !sameScene(code.scene, scene))
      throw new ServiceError(400, "扫码授权无效，请重新扫码");
    this.qrCodes.delete(code.key);
    return code.approver;
  }

  approve(scene: EmployeeBusScene, approver: Member): EmployeeBusAuthorization {
    const accessToken = newId();
    const { clinicId } = approver.clinic;
    this.approvals.set(accessToken, {
      scene,
      clinicId,
      approver,
      expires: this.world.settings.now() + approvalLifetime,
    });
    return { accessToken, employeeId: approver.employee.id };
  }

  /** The approved step asks for it: each consent serves once, for the very step that it was given to. */
  redeem(accessToken: unknown, scene: EmployeeBusScene, clinicId: string): Member {
    const approval = this.approvals.get(String(accessToken));
    if (
      !approval ||
      approval.clinicId !== clinicId ||
      !sameScene(approval.scene, scene) ||
      approval.expires <= this.world.settings.now()
    )
      throw new ServiceError(403, "审批已失效，请重新审批");
    this.approvals.delete(String(accessToken));
    return approval.approver;
  }

  private withAge(code: QrCode): QrCode {
    if (code.status === EmployeeBusQrCodeStatus.INIT && code.expires <= this.world.settings.now())
      code.status = EmployeeBusQrCodeStatus.EXPIRED;
    return code;
  }
}

const sameScene = (one: EmployeeBusScene, other: EmployeeBusScene) =>
  one.businessType === other.businessType && one.businessId === other.businessId;
