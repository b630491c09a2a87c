/*
 * Obtains an approval for refunding one charge sheet, in two ways that run side by side. The
 * approver either types an SMS code or a password on this device, or scans a QR code that is
 * fetched as soon as the bloc is built. Scans arrive over a socket, with polling beside it to
 * notice a scan or an expiry the socket didn't report. Both ways end in approve(), which hands the
 * consent to onApproved. Handlers change the one innerState in place and then call update(), and
 * dispose() withdraws a code that is still unscanned.
 */
import {
  catchError,
  defer,
  EMPTY,
  last,
  merge,
  Observable,
  repeat,
  retry,
  Subject,
  share,
  switchMap,
  takeUntil,
  takeWhile,
  tap,
  timer,
} from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { WorkingStateBloc } from "@/bloc/working-state-bloc";
import {
  EmployeeBusAuthGrantType as AuditTypeEnum,
  type EmployeeBusAuthorization,
  type EmployeeBusAuthRsp,
  EmployeeBusQrCodeStatus,
  EmployeeBusType,
  type QrCodeScan,
  qrCodeEvent,
} from "@/user-center/business-auth";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import type { RefundAuditorItem } from "../data/payment/payment-records";
import { KivFeSocket } from "./kiv-fe-socket";

class _EventSelectAuditor extends BlocEvent {
  constructor(readonly item: RefundAuditorItem) {
    super();
  }
}
class _EventConfirmMethod extends BlocEvent {
  constructor(readonly type: AuditTypeEnum) {
    super();
  }
}
class _EventSendVerificationCode extends BlocEvent {}
class _EventUpdateVerificationCode extends BlocEvent {
  constructor(readonly code: string) {
    super();
  }
}
class _EventUpdatePassword extends BlocEvent {
  constructor(readonly password: string) {
    super();
  }
}
class _EventConfirm extends BlocEvent {}

/**
 * A single instance is changed in place by the bloc; clone() makes the separate copies.
 */
export class State {
  selectAuditor: RefundAuditorItem | undefined;
  selectConfirmMethod = AuditTypeEnum.VERIFY_CODE;
  verifyCode = "";
  password = "";
  qrCodeInfo: EmployeeBusAuthRsp | undefined;
  /**
   * Undefined while a code is being fetched, afterwards the last status seen by the socket, the
   * polling or a failed approval.
   */
  qrCodeStatus: EmployeeBusQrCodeStatus | undefined;
  qrCodeFailed = false;

  constructor(readonly auditorList: readonly RefundAuditorItem[]) {}

  /**
   * Needs a chosen auditor and the input that belongs to the chosen method. With PASSWORD chosen,
   * a filled verifyCode doesn't help while password is empty. Any method other than these two is
   * never ready.
   */
  get isReady(): boolean {
    const { VERIFY_CODE, PASSWORD } = AuditTypeEnum;
    if (!this.selectAuditor) return false;
    if (this.selectConfirmMethod === VERIFY_CODE) return this.verifyCode !== "";
    return this.selectConfirmMethod === PASSWORD && this.password !== "";
  }
  /**
   * Copies the fields without running the constructor. The copy is shallow and is a plain State,
   * even when made from a StateSendSMSFailed.
   */
  clone(): State {
    return Object.assign(Object.create(State.prototype) as State, this);
  }
}

/** Published when the code couldn't be sent, so that it can be requested again at once. */
export class StateSendSMSFailed extends State {
  /**
   * Carries all fields over, so the view loses nothing; only the class tells the failure apart.
   */
  static fromState(state: State): StateSendSMSFailed {
    return Object.assign(Object.create(StateSendSMSFailed.prototype) as StateSendSMSFailed, state);
  }
}

/** The employee at this device first, all others as they came. */
export const ownFirst = (auditors: readonly RefundAuditorItem[]): RefundAuditorItem[] => {
  // Filtering twice keeps the order within both groups: ids 7, 3, 9 become 3, 7, 9 when 3 is the
  // own employee.
  const isOwn = ({ id }: RefundAuditorItem) => id === userCenter.employee?.id;
  return [...auditors.filter(isOwn), ...auditors.filter((auditor) => !isOwn(auditor))];
};

/**
 * All three are in milliseconds: the pause after an answered poll, the pause after a failed one,
 * and how long a scan seen by polling may wait for its proof.
 */
const pollDelay = 2000;
const pollDelayAfterFailure = 3000;
const proofPatience = 5000;

/** Asks an employee who may approve refunds for the approval. */
export class ChargeRefundAuditDialogBloc extends WorkingStateBloc<State> {
  protected readonly innerState: State;
  private readonly scene;
  /**
   * Each emission drops the current code's stream and starts followQrCode() anew.
   */
  private readonly _triggerQrCode = new Subject<void>();
  private readonly request = new OneRequest(this);
  /** exists after a code was shown */
  private socket: KivFeSocket | undefined;
  /** Whether the approver has confirmed on this device; then the code isn't cancelled any more. */
  private _isConfirmButtonClicked = false;

  constructor(
    chargeSheetId: string,
    auditorList: readonly RefundAuditorItem[],
    private readonly onApproved: (consent: EmployeeBusAuthorization) => void,
  ) {
    super();
    this.scene = { businessType: EmployeeBusType.chargeRefund, businessId: chargeSheetId };
    this.innerState = new State(ownFirst(auditorList));
    this.chooseOnlyAuditor();
    // Needs innerState, which followQrCode() resets at once, and has to be subscribed before the
    // first next(), since a Subject doesn't keep values for later subscribers.
    this.addDisposable(this._triggerQrCode.pipe(switchMap(() => this.followQrCode())).subscribe());
    this._triggerQrCode.next();
  }

  requestSelectAuditor(item: RefundAuditorItem): void {
    void this.dispatch(new _EventSelectAuditor(item));
  }
  requestConfirmMethod(type: AuditTypeEnum): void {
    void this.dispatch(new _EventConfirmMethod(type));
  }
  requestSendVerificationCode(): void {
    void this.dispatch(new _EventSendVerificationCode());
  }
  requestUpdateVerificationCode(code: string): void {
    void this.dispatch(new _EventUpdateVerificationCode(code));
  }
  requestUpdatePassword(password: string): void {
    void this.dispatch(new _EventUpdatePassword(password));
  }
  requestRefreshQrCode(): void {
    this._triggerQrCode.next();
  }
  requestConfirm(): void {
    void this.dispatch(new _EventConfirm());
  }

  /**
   * With several auditors nothing is preselected, so isReady stays false until one is picked.
   */
  private chooseOnlyAuditor(): void {
    const { auditorList } = this.innerState;
    if (auditorList.length === 1) this.innerState.selectAuditor = auditorList[0];
  }

  @actionEvent(_EventSelectAuditor)
  protected _mapEventSelectAuditor({ item }: _EventSelectAuditor): void {
    this.innerState.selectAuditor = item;
    this.update();
  }

  @actionEvent(_EventConfirmMethod)
  protected _mapEventConfirmMethod({ type }: _EventConfirmMethod): void {
    this.innerState.selectConfirmMethod = type;
    this.update();
  }

  @actionEvent(_EventUpdateVerificationCode)
  protected _mapEventUpdateVerificationCode({ code }: _EventUpdateVerificationCode): void {
    this.innerState.verifyCode = code;
    this.update();
  }

  @actionEvent(_EventUpdatePassword)
  protected _mapEventUpdatePassword({ password }: _EventUpdatePassword): void {
    this.innerState.password = password;
    this.update();
  }

  @actionEvent(_EventSendVerificationCode)
  protected async _mapEventSendVerificationCode(): Promise<void> {
    const { selectAuditor } = this.innerState;
    try {
      await ClinicAgent.sendSmsCodeForEmployeeBusinessScene({ ...this.scene, employeeId: selectAuditor!.id! });
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
      // Emits a copy of the other class, while innerState itself remains a plain State.
      this.emitState(StateSendSMSFailed.fromState(this.innerState));
    }
  }

  // ------------------------------------------------------------ the approver's own phone

  /** Shows a new code, until it is scanned or has expired. */
  private followQrCode(): Observable<unknown> {
    const { innerState: state } = this;
    // Clears the previous code first, so that it can't be scanned from the screen while the next
    // one loads.
    Object.assign(state, { qrCodeInfo: undefined, qrCodeStatus: undefined, qrCodeFailed: false });
    this.update();
    return defer(() => ClinicAgent.getChargeRefundAuditWechatQrCode(this.scene)).pipe(
      tap((code) => this.showQrCode(code)),
      switchMap(({ qrCodeSceneKey }) => {
        // The proofs have two subscribers, merge and the takeUntil in pollQrCodeStatus. Without
        // share() each would register its own listener and one scan would call approve() twice.
        const proofs = this.proofsOf(qrCodeSceneKey!).pipe(share());
        return merge(proofs, this.pollQrCodeStatus(qrCodeSceneKey!, proofs));
      }),
      catchError(() => {
        // Caught inside the switchMap, so the failure ends this code only and the trigger still
        // works for a refresh.
        state.qrCodeFailed = true;
        this.update();
        return EMPTY;
      }),
    );
  }

  private showQrCode(code: EmployeeBusAuthRsp): void {
    Object.assign(this.innerState, { qrCodeInfo: code, qrCodeStatus: code.status });
    this.update();
  }

  /** Follows what the service sends after the approver has scanned the code. */
  private proofsOf(qrCodeSceneKey: string): Observable<unknown> {
    return new Observable<QrCodeScan>((subscriber) => {
      // Kept in a constant because off() has to get the same function as on(). The socket is
      // reused for later codes.
      const listener = (scan: QrCodeScan) => subscriber.next(scan);
      this.socket ??= new KivFeSocket();
      this.socket.on(qrCodeEvent, listener, qrCodeSceneKey);
      return () => this.socket?.off(qrCodeEvent, listener, qrCodeSceneKey);
    }).pipe(
      tap(({ authorizationCode }) => {
        // Set before approving, so that a failure in approve() can afterwards turn the status into
        // EXPIRED.
        this.showQrCodeStatus(EmployeeBusQrCodeStatus.SCANNED);
        void this.approve({ grantType: AuditTypeEnum.AUTHORIZATION_CODE, authorizationCode });
      }),
    );
  }

  private pollQrCodeStatus(qrCodeSceneKey: string, proofs: Observable<unknown>): Observable<unknown> {
    const { INIT, SCANNED } = EmployeeBusQrCodeStatus;
    // defer() sends a new request for each repeat and retry. Polling goes on while the status is
    // INIT and lets the first other status through. If SCANNED is seen after 4 seconds and no
    // proof has come by about 9, the code is shown as expired; other final statuses simply end the
    // polling. A proof stops both polling and waiting, and as takeUntil comes after last(), that
    // ends the stream quietly.
    return defer(() => ClinicAgent.getChargeRefundAuditWechatQrCodeStatus({ qrCodeSceneKey })).pipe(
      repeat({ delay: () => timer(pollDelay) }),
      retry({ delay: pollDelayAfterFailure }),
      takeWhile(({ status }) => status === INIT, true),
      tap(({ status }) => this.showQrCodeStatus(status)),
      last(),
      // a lost message isn't sent again, so another code has to be scanned
      switchMap(({ status }) => (status === SCANNED ? timer(proofPatience) : EMPTY)),
      tap(() => this.showQrCodeStatus(EmployeeBusQrCodeStatus.EXPIRED)),
      takeUntil(proofs),
    );
  }

  private showQrCodeStatus(status: EmployeeBusQrCodeStatus | undefined): void {
    // Polling can report the same status again and again, which needs no redraw.
    if (this.innerState.qrCodeStatus === status) return;
    this.innerState.qrCodeStatus = status;
    this.update();
  }

  /** Cancels the code, so that nobody can approve the refund with it any more. */
  private cancelQrCode(): void {
    const { qrCodeInfo, qrCodeStatus } = this.innerState;
    // Only a code still waiting for its scan is cancelled; once scanned, its approval may already
    // be running.
    if (!qrCodeInfo || qrCodeStatus !== EmployeeBusQrCodeStatus.INIT || this._isConfirmButtonClicked) return;
    const { qrCodeSceneKey } = qrCodeInfo;
    const status = EmployeeBusQrCodeStatus.CANCELLED;
    ClinicAgent.updateChargeRefundAuditWechatQrCodeStatus({ qrCodeSceneKey, status }).catchIgnore();
  }

  /**
   * The teardown in proofsOf() still uses the socket, so it is closed last.
   */
  override dispose(): void {
    this.cancelQrCode();
    super.dispose();
    this.socket?.close();
  }

  // ------------------------------------------------------------ the consent

  @actionEvent(_EventConfirm)
  protected async _mapEventConfirm(): Promise<void> {
    const { selectAuditor, selectConfirmMethod: grantType, verifyCode, password, isReady } = this.innerState;
    if (!isReady) return;
    // Set before the request starts, so that closing the dialog during it doesn't cancel the code.
    this._isConfirmButtonClicked = true;
    // Only the proof of the chosen method is sent, even if both fields were filled in.
    const proof = grantType === AuditTypeEnum.PASSWORD ? { password } : { verifyCode };
    await this.approve({ grantType, employeeId: selectAuditor!.id, ...proof });
  }

  /**
   * Both ways of approving meet here. The scene supplies businessType and businessId, which is why
   * proof leaves them out. Errors are caught inside, so the socket path can call this without
   * awaiting it.
   */
  private async approve(
    proof: Omit<Parameters<typeof ClinicAgent.busAuthentication>[0], "businessType" | "businessId">,
  ) {
    try {
      const consent = await this.request.run("正在审批", () =>
        ClinicAgent.busAuthentication({ ...this.scene, ...proof }),
      );
      // the dialog may be closed by now
      if (consent && !this.isDisposed) this.onApproved(consent);
    } catch (error) {
      // the code can only be used once
      if (proof.authorizationCode) this.showQrCodeStatus(EmployeeBusQrCodeStatus.EXPIRED);
      // A failed password or SMS code leaves the typed input in place, so it can be corrected and
      // sent again.
      void Toast.show(errorSummary(error), { warning: true });
    }
  }
}
