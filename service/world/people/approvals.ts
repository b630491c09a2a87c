/*
 * Issues and checks two kinds of proof that a manager agreed to a step, both kept in memory and
 * deleted when redeemed. A device requests a QR code, `scanQrCode` ties an approver to it, and
 * `redeemScan` returns that approver to the same session. `approve` issues an access token for a
 * scene, which `redeem` later exchanges for the approver. Both proofs are bound to their scene
 * through `sameScene`.
 */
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

/**
 * In milliseconds, like the clock value to which the lifetimes are added.
 */
const minute = 60 * 1000;
const qrCodeLifetime = 3 * minute;
const approvalLifetime = 10 * minute;

interface QrCode {
  key: string;
  scene: EmployeeBusScene;
  /** the session of the device that shows the code */
  session: Session;
  /**
   * Starts as INIT and changes once, to SCANNED, CANCELLED or EXPIRED.
   */
  status: EmployeeBusQrCodeStatus;
  expires: number;
  /**
   * Missing until the scan, which sets it together with `approver`.
   */
  authorizationCode?: string;
  approver?: Member;
}

interface Approval {
  scene: EmployeeBusScene;
  clinicId: string;
  approver: Member;
  expires: number;
}

/** Approvals of steps that need a second employee. */
export class Approvals {
  private readonly qrCodes = new Map<string, QrCode>();
  private readonly approvals = new Map<string, Approval>();

  constructor(private readonly world: World) {}

  /** The employees who can approve steps in a clinic. */
  approversOf(clinicId: string): Member[] {
    return this.world.store(People).staffOf(clinicId).filter(isManager);
  }

  /**
   * Refuses anybody who isn't a manager on the staff of this clinic.
   */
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

  /** Finds a code, but only for the device that shows it. */
  qrCode(key: unknown, session: Session): QrCode {
    const code = this.qrCodes.get(String(key));
    // An unknown key and a code of another session get the same answer.
    if (code?.session !== session) throw new ServiceError(404, "二维码不存在，请刷新");
    return this.withAge(code);
  }

  cancelQrCode(code: QrCode): void {
    // A code that was already scanned keeps its status and can still be redeemed.
    if (code.status === EmployeeBusQrCodeStatus.INIT) code.status = EmployeeBusQrCodeStatus.CANCELLED;
  }

  /** Simulates the scan on the approver's phone. */
  scanQrCode(key: string, employeeId: string): void {
    const code = this.qrCodes.get(key);
    // `withAge` updates the status first, so an overdue code is refused even if no device has
    // asked for it since.
    if (!code || this.withAge(code).status !== EmployeeBusQrCodeStatus.INIT)
      throw new ServiceError(400, "二维码已失效，请刷新后重新扫码");
    // Throws before the code is changed, so after a scan by somebody without the right a manager
    // can still scan it.
    code.approver = this.approver(employeeId, code.session.clinic.clinicId);
    code.authorizationCode = newId();
    code.status = EmployeeBusQrCodeStatus.SCANNED;
    const { employee } = code.session;
    const { authorizationCode } = code;
    const scan: QrCodeScan & { eventGroupId: string } = { eventGroupId: key, authorizationCode };
    // Addressed to the employee whose device shows the code, not to the approver.
    this.world.push.publish(qrCodeEvent, scan, { employeeId: employee.id, eventGroupId: key });
  }

  /** Accepts the proof that a code was scanned. It can only be used once. */
  redeemScan(authorizationCode: unknown, scene: EmployeeBusScene, session: Session): Member {
    const code = [...this.qrCodes.values()].find((each) => each.authorizationCode === authorizationCode);
    // The check for an empty value matters: codes that nobody has scanned have no authorization
    // code, so `undefined` would match one of them above.
    if (!authorizationCode || !code?.approver || code.session !== session || !sameScene(code.scene, scene))
      throw new ServiceError(400, "扫码授权无效，请重新扫码");
    this.qrCodes.delete(code.key);
    return code.approver;
  }

  approve(scene: EmployeeBusScene, approver: Member): EmployeeBusAuthorization {
    const accessToken = newId();
    // The approval counts for the approver's clinic; `redeem` refuses it in others.
    const { clinicId } = approver.clinic;
    this.approvals.set(accessToken, {
      scene,
      clinicId,
      approver,
      expires: this.world.settings.now() + approvalLifetime,
    });
    return { accessToken, employeeId: approver.employee.id };
  }

  /** Accepts an approval for the step that needs it. It is only valid once and only for that step. */
  redeem(accessToken: unknown, scene: EmployeeBusScene, clinicId: string): Member {
    const approval = this.approvals.get(String(accessToken));
    // An approval given at 12:00 is refused from 12:10 on, that moment included.
    if (
      !approval ||
      approval.clinicId !== clinicId ||
      !sameScene(approval.scene, scene) ||
      approval.expires <= this.world.settings.now()
    )
      throw new ServiceError(403, "审批已失效，请重新审批");
    // Deleted only after the checks, so an attempt with the wrong scene or clinic doesn't use it
    // up.
    this.approvals.delete(String(accessToken));
    return approval.approver;
  }

  /**
   * No timer runs for codes. They expire when they are next looked at, and only while still
   * waiting for a scan.
   */
  private withAge(code: QrCode): QrCode {
    if (code.status === EmployeeBusQrCodeStatus.INIT && code.expires <= this.world.settings.now())
      code.status = EmployeeBusQrCodeStatus.EXPIRED;
    return code;
  }
}

/**
 * Compares the members because the two scenes may be separate objects with the same content.
 */
const sameScene = (one: EmployeeBusScene, other: EmployeeBusScene) =>
  one.businessType === other.businessType && one.businessId === other.businessId;
