// Approvals: some steps need the consent of a second employee. The service imports this file too, so it must not import
// anything.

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

/** The push event that reports a scanned QR code. Its event group is the code's `qrCodeSceneKey`. */
export const qrCodeEvent = "employeeBusAuthQrCode";

/** The message of `qrCodeEvent`. */
export interface QrCodeScan {
  /** proves the approver's consent */
  authorizationCode: string;
}

export enum EmployeeBusType {
  chargeRefund = "chargeRefund",
}

/** The step that needs consent, such as the refund of a charge sheet. */
export interface EmployeeBusScene {
  businessType: EmployeeBusType;
  businessId: string;
}

/** A QR code that the approving employee scans with his phone. */
export class EmployeeBusAuthRsp {
  /** the QR code as a finished picture */
  qrCode?: string;
  /** the text to draw as a QR code if there is no `qrCode` */
  qrCodeUrl?: string;
  /** identifies the QR code in later calls */
  qrCodeSceneKey?: string;
  status?: EmployeeBusQrCodeStatus;
}

export interface EmployeeBusAuthParams extends EmployeeBusScene {
  grantType: EmployeeBusAuthGrantType;
  /** the approver; not needed after a scan, which already tells who he is */
  employeeId?: string | undefined;
  /** as the user has typed it */
  password?: string | undefined;
  verifyCode?: string | undefined;
  authorizationCode?: string | undefined;
}

/** Permits the approved step once. */
export interface EmployeeBusAuthorization {
  accessToken: string;
  /** the approver */
  employeeId: string;
}
