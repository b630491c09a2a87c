import { Subject } from "rxjs";

export enum LoginEventType {
  loginIn = "loginIn",
  loginOut = "loginOut",
}

export class LoginEvent {
  static readonly loginIn = LoginEventType.loginIn;
  static readonly loginOut = LoginEventType.loginOut;

  constructor(
    readonly type: LoginEventType,
    readonly token?: string,
  ) {}
}

export interface SessionClinic {
  clinicId?: string;
  chainId?: string;
  isManager?: boolean;
  isDrumelo?: boolean;
  isChainSubClinic?: boolean;
  isDentistryClinic?: boolean;
  isOphthalmologyClinic?: boolean;
}

export interface WillLogoutListener {
  onWillLogout(forInvalidateToken: boolean): Promise<unknown>;
}

/** Functions of the user center that lower layers need. It sets them when it is created. */
export interface SessionKeeper {
  refreshToken(): Promise<unknown>;
  logout(forInvalidateToken: boolean): Promise<unknown>;
}

/**
 * Who is signed in, for the layers below the user center. Only the user center writes it: first the members, then the
 * subjects, so that a subscriber always finds the new state.
 */
class SessionState {
  appToken: string | undefined;
  isGlobalToken = false;
  employee: { id?: string; employeeId?: string } | undefined;
  clinic: SessionClinic | undefined;
  keeper: SessionKeeper | undefined;
  /**
   * A new object for each sign-in, clinic switch and sign-out, but not for a renewed token. Compare it to see whether
   * clinic and employee are still the same.
   */
  stay = {};

  /**
   * Settles when a running clinic switch or token renewal has stored the new token or has failed. The service ends the
   * old token earlier, so a refusal in between doesn't mean that the user must sign in again.
   */
  tokenChange: Promise<unknown> | undefined;

  readonly loginObserver = new Subject<LoginEvent>();
  readonly clinicChangeObserver = new Subject<SessionClinic | undefined>();
  readonly willLogoutListeners = new Set<WillLogoutListener>();

  /** Some replies call the employee's id `employeeId`. */
  get employeeId(): string | undefined {
    return this.employee?.id ?? this.employee?.employeeId;
  }

  expectToken(change: Promise<unknown> | undefined): void {
    this.tokenChange = Promise.allSettled([this.tokenChange, change]).then(() => {});
  }

  isLogin(): boolean {
    return !!this.appToken;
  }
}

export const session = new SessionState();
