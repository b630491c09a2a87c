import { exhaustMap, filter, firstValueFrom, merge, Subject, skip } from "rxjs";
import { AppState } from "@/base-business/app-state";
import { clinicMark } from "@/base-business/clinic-cache";
import { environment } from "@/base-business/environment";
import { errorToStr, isConnectionFailure } from "@/base-business/error-text";
import { KivPlatformMix } from "@/base-business/native/kiv-platform-mix";
import { WxApi } from "@/base-business/native/wx-api";
import { openWork } from "@/base-business/open-work";
import { loadScopedPreferences, sharedPreferences } from "@/base-business/preferences";
import { RuntimeConstantsManager, RuntimeConstantsType } from "@/base-business/runtime-constants";
import { LoginEvent, type SessionKeeper, session, type WillLogoutListener } from "@/base-business/session";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { delayed } from "@/common-base-module/async";
import { JsonMapper, JsonProperty, type RecordClass } from "@/common-base-module/json-mapper";
import { LogUtils } from "@/common-base-module/log";
import { chainScopeMemoryCache, clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import language, { LangTypeEnum } from "@/language/config";
import { EncryptUtils } from "@/net/encrypt-utils";
import { type ApiRsp, KIVApiNetwork } from "@/net/kiv-api-network";
import { kivNetDelegate, kPreferencesGetTokenDate } from "@/net/kiv-net-delegate";
import { Clinic, ClinicEmployee } from "./clinic";
import { ClinicAgent } from "./clinic-agent";
import { ClinicConfigurations } from "./clinic-configurations";
import { mayCloseAllPages, openClinicChoice, openHome, openSignIn } from "./first-page";

export { LoginEvent };

const PREF_X_APP_TOKEN = "appToken";
const PREF_X_APP_TOKEN_TYPE = "isGlobalToken";
const TEST_LOGIN_FLAG = "isTestLogin";
const PREF_CURRENT_CLINIC_EMPLOYEE = "currentClinicEmployee";
const PREF_CURRENT_CLINIC = "currentClinic";
const signInKeys = [
  PREF_X_APP_TOKEN,
  PREF_X_APP_TOKEN_TYPE,
  kPreferencesGetTokenDate,
  TEST_LOGIN_FLAG,
  PREF_CURRENT_CLINIC_EMPLOYEE,
  PREF_CURRENT_CLINIC,
];

/**
 * How many milliseconds a sign-out waits for the service to end the token. Without a network the user must still be
 * signed out.
 */
const SIGN_OUT_PATIENCE = 2000;
/**
 * For how many milliseconds an employee whose token was refused may look at unsaved entries before he is asked again. As
 * soon as he has left them he must sign in.
 */
const LOOKING_TIME = 60_000;

export class UpdateUserInfo {
  @JsonProperty({ type: Clinic })
  clinic?: Clinic;
  @JsonProperty({ type: ClinicEmployee })
  clinicEmployee?: ClinicEmployee;
}

/**
 * The answer to a sign-in or the choice of a clinic. Clinic and employee may be missing; they can be loaded with the
 * token.
 */
class SignInRsp extends UpdateUserInfo {
  token?: string;
  /** the host of the clinic's region */
  regionHost?: string;
}

/**
 * Signs employees in and out, switches clinics, and keeps the clinic's settings. Its state is in `session`, where lower
 * layers can read it; only this class changes it.
 */
class UserCenter extends ClinicConfigurations implements SessionKeeper {
  readonly loginObserver = session.loginObserver;
  /**
   * Emits at each clinic switch and sign-in: data of the clinic, or of the employee's work there, is then out of date.
   */
  readonly sClinicChangeObserver = session.clinicChangeObserver;
  /** Emits when clinic and employee have been loaded again. */
  readonly sUpdatedUserCenterObserver = new Subject<void>();

  private _testLogin = false;
  private signingOut: Promise<void> | undefined;
  private looksUntil = 0;
  /** Whether the answer to a clinic switch got lost. The service may have ended the token with it. */
  private isSwitchOpen = false;

  constructor() {
    super();
    session.keeper = this;
    const returned = AppState.foregroundState.pipe(skip(1), filter(Boolean));
    merge(returned, kivNetDelegate.forbiddenObserver)
      .pipe(
        filter(() => !!this.clinic),
        exhaustMap(() => this.followRights().catchIgnore()),
      )
      .subscribe();
  }

  get clinic(): Clinic | undefined {
    return session.clinic as Clinic | undefined;
  }

  get employee(): ClinicEmployee | undefined {
    return session.employee;
  }

  /** whether a developer has signed in with a typed token */
  get isTestLogin(): boolean {
    return this._testLogin;
  }

  appToken(): string | undefined {
    return session.appToken;
  }

  isLogin(): boolean {
    return session.isLogin();
  }

  addListener(listener: WillLogoutListener): void {
    session.willLogoutListeners.add(listener);
  }

  /** Restores the sign-in of the last run. */
  async init(): Promise<void> {
    session.appToken = sharedPreferences.getString(PREF_X_APP_TOKEN);
    session.isGlobalToken = !!sharedPreferences.getBool(PREF_X_APP_TOKEN_TYPE);
    this._testLogin = !!sharedPreferences.getBool(TEST_LOGIN_FLAG);
    session.employee = stored(ClinicEmployee, PREF_CURRENT_CLINIC_EMPLOYEE);
    session.clinic = stored(Clinic, PREF_CURRENT_CLINIC);
    await loadScopedPreferences().catchIgnore();
    if (!this.isLogin() || session.isGlobalToken) return;
    this._initModuleConfig();
    // load them again, because the employee's rights may have changed since the last run
    this.updateUserInfo().catchIgnore();
  }

  // ------------------------------------------------------------ signing in

  loginWithVerifyCode(mobile: string, countryCode: string, verifyCode: string, jumpUrl?: string): Promise<boolean> {
    return this.signIn("verify-code", async () => ({ mobile, countryCode, verifyCode }), jumpUrl);
  }

  loginWithPassword(mobile: string, countryCode: string, password: string, jumpUrl?: string): Promise<boolean> {
    return this.signIn("password", async () => ({ mobile, countryCode, password: encrypted(password) }), jumpUrl);
  }

  loginWithWeChat(jumpUrl?: string): Promise<boolean> {
    // named "authCode" because the log masks that name, but not "code"
    return this.signIn("wechat", async () => ({ authCode: (await WxApi.auth()).code }), jumpUrl);
  }

  /** Answers whether it has succeeded. If not, the employee has been told why, and nothing has changed. */
  private async signIn(way: string, proof: () => Promise<object>, jumpUrl: string | undefined): Promise<boolean> {
    const isGlobal = environment.isGlobalEnv;
    // somebody may be signed in already, because links lead to the sign-in page too
    if (this.isLogin() && !(await mayCloseAllPages())) return false;
    try {
      const path = `${isGlobal ? "global-auth" : "usercenter"}/login/${way}`;
      const rsp = accepted(await KIVApiNetwork.post(path, { body: await proof(), clazz: SignInRsp }));
      // keep the region, which has issued the new token
      if (this.isLogin()) await this.endSignIn(false, { keepsRegion: true });
      await this.enter(rsp, isGlobal);
    } catch (error) {
      showFailure(error);
      return false;
    }
    if (isGlobal) await this.enterRecentClinic();
    else this.sClinicChangeObserver.next(this.clinic);
    // open the pages first, so that a link that has waited for the sign-in opens above them
    if (session.isGlobalToken) openClinicChoice(jumpUrl);
    else openHome(jumpUrl);
    this.loginObserver.next(new LoginEvent(LoginEvent.loginIn, session.appToken));
    return true;
  }

  /** After a sign-in to the global service, enters the clinic used last, so that the employee needn't choose one. */
  private async enterRecentClinic(): Promise<void> {
    try {
      const recent = await ClinicAgent.getRecentClinics();
      if (recent?.clinicId) await this.switchClinic(JsonMapper.deserialize(Clinic, recent));
    } catch (error) {
      LogUtils.w("UserCenter.enterRecentClinic error = ", error);
    }
  }

  /**
   * Rejects when the service refuses; the employee then stays in his present clinic. When only the answer got lost, the
   * service may have ended his token, and he must sign in again.
   */
  async switchClinic(clinic: Clinic): Promise<void> {
    await openWork.writeDrafts();
    const path = session.isGlobalToken ? "global-auth/clinic/choose" : "usercenter/switch-clinic";
    const change = KIVApiNetwork.post(path, { body: { clinicId: clinic.clinicId }, clazz: SignInRsp }).then((rsp) =>
      this.enter(accepted(rsp), false, { clinic, clinicEmployee: this.employee }),
    );
    session.expectToken(change);
    await change.catch((error) => {
      if (isConnectionFailure(error)) void this.findOutAboutSwitch();
      throw error;
    });
    this.sUpdatedUserCenterObserver.next();
    this.sClinicChangeObserver.next(this.clinic);
  }

  /** Asks the service anything: if it refuses the token, that signs the employee out. */
  private async findOutAboutSwitch(): Promise<void> {
    this.isSwitchOpen = true;
    await ClinicAgent.getClinicList().then(() => {
      this.isSwitchOpen = false;
    }, LogUtils.w);
  }

  /** For developers: uses this token's sign-in from the next start on. */
  async loginWithToken(token: string, regionHost?: string): Promise<void> {
    await this.enter({ token, ...(regionHost && { regionHost }) }, false);
    this._testLogin = true;
    sharedPreferences.setBool(TEST_LOGIN_FLAG, true);
    await ClinicAgent.getRecentClinics().catchIgnore();
    await sharedPreferences.commit().catchIgnore();
    this.loginObserver.next(new LoginEvent(LoginEvent.loginIn, session.appToken));
    await showConfirmDialog("提示", "app会重新启动");
    await KivPlatformMix.exitApp();
  }

  /**
   * Stores the new sign-in, and resolves when everything belonging to it is loaded. All changes before the first
   * `await` are made in one go, so that nobody sees half of them. `known` is used for what neither the reply nor the
   * service tells.
   */
  private async enter(rsp: SignInRsp, isGlobal: boolean, known: Partial<UpdateUserInfo> = {}): Promise<void> {
    const { token, clinic, clinicEmployee, regionHost } = rsp;
    const regionStored = regionHost ? environment.setReginApiObj(regionHost) : undefined;
    if (regionHost) kivNetDelegate.init();
    this._sveAppToken(token, isGlobal);
    this.isSwitchOpen = false;
    this.looksUntil = 0;
    kivNetDelegate.clearDeviceLoginStatusForClinicSwitch();
    this._changeWorkplace(clinic ?? known.clinic, clinicEmployee ?? known.clinicEmployee);
    await regionStored?.catchIgnore();
    if (!isGlobal && !(clinic && clinicEmployee)) await this.findWorkplace().catchIgnore();
    await loadScopedPreferences().catchIgnore();
    await sharedPreferences.commit().catchIgnore();
    if (!isGlobal && this.clinic) this._initModuleConfig();
  }

  /** Loads the employee and clinic that the token belongs to. */
  private async findWorkplace(): Promise<void> {
    const employeeId = session.employeeId ?? (await ClinicAgent.getEmployeesMeConfig())?.id;
    if (employeeId) await this.readUserInfo(employeeId);
  }

  // ------------------------------------------------------------ signing out

  /**
   * Signs out and opens the sign-in page. Further calls meanwhile, for example by refused requests, join the same
   * sign-out.
   */
  logout(forInvalidateToken = false): Promise<void> {
    this.signingOut ??= this.leave(forInvalidateToken).finally(() => {
      this.signingOut = undefined;
    });
    return this.signingOut;
  }

  private async leave(forInvalidateToken: boolean): Promise<void> {
    if (forInvalidateToken && Date.now() < this.looksUntil) {
      await openWork.writeDrafts();
      if (openWork.isAtRisk()) return;
    }
    if (!(await (forInvalidateToken ? mayCloseAllPages("登录已失效", "重新登录") : mayCloseAllPages()))) {
      this.looksUntil = Date.now() + LOOKING_TIME;
      return;
    }
    const reason = this.isSwitchOpen ? "切换门店时网络中断，请重新登录" : "登录已失效，请重新登录";
    await this.endSignIn(forInvalidateToken);
    openSignIn(forInvalidateToken ? reason : undefined);
  }

  private async endSignIn(forInvalidateToken: boolean, { keepsRegion = false } = {}): Promise<void> {
    await Promise.all(
      Array.from(session.willLogoutListeners, async (listener) => {
        try {
          await listener.onWillLogout(forInvalidateToken);
        } catch (error) {
          LogUtils.e("UserCenter.onWillLogout error = ", error);
        }
      }),
    );
    if (!forInvalidateToken) {
      const ended = KIVApiNetwork.post("usercenter/logout").catchIgnore();
      await Promise.race([ended, firstValueFrom(delayed(SIGN_OUT_PATIENCE))]);
    }
    // another window may have signed somebody in since: his sign-in stays
    await sharedPreferences.load();
    const isStored = sharedPreferences.getString(PREF_X_APP_TOKEN) === session.appToken;
    const others = isStored ? [] : signInKeys.map((key) => [key, sharedPreferences.getObject(key)] as const);
    this._sveAppToken();
    this._testLogin = false;
    sharedPreferences.setBool(TEST_LOGIN_FLAG, undefined);
    this._changeWorkplace(undefined, undefined);
    for (const [key, value] of others) sharedPreferences.setObject(key, value);
    if (!keepsRegion && !environment.isNormalEnv) {
      // reset it, because it was the region of the employee's clinic, or a host that a developer has typed: the next
      // employee's password must not go there
      await environment.clearReginApiObj().catchIgnore();
      kivNetDelegate.init();
    }
    await loadScopedPreferences().catchIgnore();
    await sharedPreferences.commit().catchIgnore();
    this.loginObserver.next(new LoginEvent(LoginEvent.loginOut));
  }

  // ------------------------------------------------------------ employee and clinic as the service knows them

  async updateUserInfo(): Promise<UpdateUserInfo> {
    const isSameClinic = clinicMark();
    const info = await this.readUserInfo(session.employeeId);
    if (!isSameClinic()) return info;
    await sharedPreferences.commit().catchIgnore();
    this.sUpdatedUserCenterObserver.next();
    return info;
  }

  /** Reads again what the employee may do, which somebody may have changed while he works. */
  private async followRights(): Promise<void> {
    const rights = () => [this.clinic?.roleId, this.clinic?.moduleIds].join();
    const known = rights();
    await Promise.all([this.readUserInfo(session.employeeId), ClinicAgent.getEmployeesMeConfig()]);
    if (rights() !== known) this.sUpdatedUserCenterObserver.next();
  }

  /** Members missing in the reply keep their value, because nobody can work without a clinic. */
  private async readUserInfo(employeeId: string | undefined): Promise<UpdateUserInfo> {
    const isSameClinic = clinicMark();
    const info = await KIVApiNetwork.get(`usercenter/getuserinfo/${employeeId}`, { clazz: UpdateUserInfo });
    if (!isSameClinic()) return info;
    if (info?.clinic) this._saveClinic(info.clinic);
    if (info?.clinicEmployee) this._saveEmployee(info.clinicEmployee);
    return info;
  }

  /** Answers whether the service has accepted the new password. If not, the employee has been told why. */
  async resetPassword(mobile: string, password: string | undefined, verifyCode: string): Promise<boolean> {
    try {
      const body = { mobile, password: encrypted(password), verify: verifyCode };
      const rsp = await KIVApiNetwork.put<ApiRsp>("global-auth/password/reset", { body, useRsp: true });
      return rsp.status === 200;
    } catch (error) {
      // the code is valid only once, so another try would be refused
      if (isConnectionFailure(error))
        void Toast.show("网络异常，密码可能已重置，请用新密码登录试试", { warning: true });
      else showFailure(error);
      return false;
    }
  }

  /** Extends the sign-in. The service may answer a new token, which replaces the present one. */
  async refreshToken(): Promise<unknown> {
    const { appToken: token, isGlobalToken } = session;
    if (!token) return undefined;
    const path = environment.isNormalEnv ? "usercenter/employees/refresh-token" : "region-auth/refresh-token/app";
    const rsp = await KIVApiNetwork.post<{ token?: string } | undefined>(path, { body: { token } });
    // ignore the answer after a clinic switch or sign-out
    if (rsp?.token && token === session.appToken) {
      this._sveAppToken(rsp.token, isGlobalToken);
      await sharedPreferences.commit().catchIgnore();
    }
    return rsp;
  }

  // ------------------------------------------------------------ storing the sign-in

  /** The caller must commit the preferences when all changes are made. */
  _sveAppToken(token?: string, isGlobal = false): void {
    session.appToken = token;
    session.isGlobalToken = isGlobal;
    sharedPreferences.setString(PREF_X_APP_TOKEN, token ?? "");
    sharedPreferences.setBool(PREF_X_APP_TOKEN_TYPE, isGlobal);
    sharedPreferences.setString(kPreferencesGetTokenDate, String(new Date()));
  }

  _saveClinic(clinic: Clinic | undefined): void {
    session.clinic = clinic;
    sharedPreferences.setString(PREF_CURRENT_CLINIC, JSON.stringify(clinic));
    if (!clinic) return;
    const { hospital, clinic: ordinary } = RuntimeConstantsType;
    RuntimeConstantsManager.setConstants(clinic.isNormalHospital ? hospital : ordinary);
  }

  _saveEmployee(employee: ClinicEmployee | undefined): void {
    // some replies have the id only there, and most pages use `id`
    if (employee?.employeeId) employee.id ??= employee.employeeId;
    session.employee = employee;
    sharedPreferences.setString(PREF_CURRENT_CLINIC_EMPLOYEE, JSON.stringify(employee));
  }

  _changeWorkplace(clinic: Clinic | undefined, employee: ClinicEmployee | undefined): void {
    const isSameChain = !!clinic?.chainId && clinic.chainId === session.clinic?.chainId;
    session.stay = {};
    this._saveClinic(clinic);
    this._saveEmployee(employee);
    clinicScopeMemoryCache.clear();
    if (!isSameChain) {
      chainScopeMemoryCache.clear();
      // back to the default: if the new chain's settings fail to load, its prices must not show the former chain's
      // currency
      language.changeLangType(LangTypeEnum[0]);
    }
    this.dropConfigurations();
  }
}

function stored<T>(clazz: RecordClass<T>, key: string): T | undefined {
  try {
    return JsonMapper.deserialize(clazz, JSON.parse(sharedPreferences.getString(key) || "null"));
  } catch {
    return undefined;
  }
}

/** Throws if the reply has no token: using it would sign out the present employee. */
function accepted(rsp: SignInRsp | undefined): SignInRsp {
  if (!rsp?.token) throw new Error("登录未成功，请重试");
  return rsp;
}

const encrypted = (password = "") => EncryptUtils.aesEncrypt(password, EncryptUtils.passwordKey);

function showFailure(error: unknown): void {
  void Toast.show(errorToStr(error), { warning: true });
}

export const userCenter = new UserCenter();
