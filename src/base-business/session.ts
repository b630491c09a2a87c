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
  isDentistryClinic?: boolean;
  isOphthalmologyClinic?: boolean;
}

export interface WillLogoutListener {
  onWillLogout(forInvalidateToken: boolean): Promise<unknown>;
}

/** What the user center alone can do, handed down when it is created. */
export interface SessionKeeper {
  refreshToken(): Promise<unknown>;
  logout(forInvalidateToken: boolean): Promise<unknown>;
}

/**
 * Who is signed in, for the layers below the user center. The user center writes it, everybody else only reads:
 * first the members, then the subjects, so that a subscriber always finds the new state.
 */
class SessionState {
  appToken: string | undefined;
  isGlobalToken = false;
  employee: { id?: string; employeeId?: string } | undefined;
  clinic: SessionClinic | undefined;
  keeper: SessionKeeper | undefined;
  /** Another one with each sign-in, clinic switch and sign-out, but not when the token is renewed. */
  stay = {};

  /**
   * Settles when the clinic switch or the renewal under way has stored the new token, or has failed. The service ends
   * the old token before the client knows the new one, so a refusal meanwhile proves nothing.
   */
  tokenChange: Promise<unknown> | undefined;

  readonly loginObserver = new Subject<LoginEvent>();
  readonly clinicChangeObserver = new Subject<SessionClinic | undefined>();
  readonly willLogoutListeners = new Set<WillLogoutListener>();

  /** Some replies name the employee's id otherwise. */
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
