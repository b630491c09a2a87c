// A second employee's consent to a step of the first one. This file imports nothing, so that the service can read it too.

export enum EmployeeBusAuthGrantType {
  PASSWORD = "password",
  VERIFY_CODE = "verify_code",
  AUTHORIZATION_CODE = "authorization_code",
}

export enum EmployeeBusQrCodeStatus {
  INIT = 0,
  SCANNED = 10,
  EXPIRED = 80,
  CANCELLED = 99,
}

/** The push event that a QR code was scanned. Its event group is the code's `qrCodeSceneKey`. */
export const qrCodeEvent = "employeeBusAuthQrCode";

/** Its message. */
export interface QrCodeScan {
  /** proof of the approver's consent */
  authorizationCode: string;
}

export enum EmployeeBusType {
  chargeRefund = "chargeRefund",
}

/** The step that needs consent, a refund of one charge sheet for instance. */
export interface EmployeeBusScene {
  businessType: EmployeeBusType;
  businessId: string;
}

/** A QR code for the approving employee's own phone. */
export class EmployeeBusAuthRsp {
  /** ready to be shown */
  qrCode?: string;
  /** what to draw as a QR code when there is no `qrCode` */
  qrCodeUrl?: string;
  /** names the QR code in all later calls */
  qrCodeSceneKey?: string;
  status?: EmployeeBusQrCodeStatus;
}

export interface EmployeeBusAuthParams extends EmployeeBusScene {
  grantType: EmployeeBusAuthGrantType;
  /** who approves; whoever scanned a QR code is known by it */
  employeeId?: string | undefined;
  /** as typed */
  password?: string | undefined;
  verifyCode?: string | undefined;
  authorizationCode?: string | undefined;
}

/** Opens the approved step once. */
export interface EmployeeBusAuthorization {
  accessToken: string;
  /** who has approved it */
  employeeId: string;
}
