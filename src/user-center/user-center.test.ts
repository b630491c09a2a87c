/*
 * Drives sign-in, clinic switch, token renewal and sign-out through `userCenter`, against a
 * development service whose `world` the tests also read and change directly. Navigator, toast and
 * dialog are mocks, so pages and notices are checked by their calls. `userCenter`, `session` and
 * the preferences are shared by all tests, which is why each test begins with a sign-out and
 * freshly loaded preferences. Tests about timing hold back replies with `watchTheLine`, act
 * meanwhile, and then release them; `restart` shows what has really been stored.
 */
import { signIn as signInToService } from "@service/testing";
import { type ClinicKey, exampleClinics, examplePeople, type PersonKey } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { Sessions } from "@service/world/people/sessions";
import { answerHttp, developmentService, device, emitHostEvent, hostCalls, resetHost } from "@testing/toolkit";
import { beforeEach, expect, test, vi } from "vitest";
import { environment } from "@/base-business/environment";
import { clinicSharedPreferences, employeeSharedPreferences, sharedPreferences } from "@/base-business/preferences";
import { runtimeConstants } from "@/base-business/runtime-constants";
import { session } from "@/base-business/session";
import { Completer } from "@/common-base-module/async";
import { FileUtils } from "@/common-base-module/file-utils";
import { clinicScopeMemoryCache } from "@/common-base-module/memory-cache";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { kivNetDelegate, kPreferencesGetTokenDate } from "@/net/kiv-net-delegate";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { Clinic } from "./clinic";
import { ClinicAgent } from "./clinic-agent";
import { HisType, ModuleIds } from "./clinic-codes";
import { LoginEvent, userCenter } from "./user-center";

/**
 * Vitest moves `vi.mock` above the imports, so the functions that its factories use must be
 * hoisted as well, or they wouldn't exist yet.
 */
const navigateToPage = vi.hoisted(() => vi.fn());
const toast = vi.hoisted(() => vi.fn(async () => {}));
const showConfirmDialog = vi.hoisted(() => vi.fn(async () => {}));
// One route is reported as open because `openFirst` opens nothing while there are no routes; with
// an empty list no test would see a page.
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: { getAllRoutes: () => [{}], navigateToPage } }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: toast } }));
vi.mock("@/base-ui/dialog/confirm-dialog", () => ({ showConfirmDialog }));

const mobileOf = (person: PersonKey) => examplePeople[person].mobile;
/**
 * Only the id is set. A clinic name that a test sees after a switch therefore can't come from this
 * argument.
 */
const clinicOf = (key: ClinicKey) => Object.assign(new Clinic(), { clinicId: exampleClinics[key].clinicId });
const signIn = (person: PersonKey, password = "example", jumpUrl?: string) =>
  userCenter.loginWithPassword(mobileOf(person), "86", password, jumpUrl);
/**
 * Keeps the address of each call and drops options such as `clearStack`. The calls add up until
 * the mock is cleared, so tests clear it before the step whose pages they count.
 */
const openedPages = () => navigateToPage.mock.calls.map(([url]) => url);

/** The service answers as always, but replies to a held path are delayed until the test releases them. */
const watchTheLine = (rewrite = (text: string) => text) => {
  const requests: string[] = [];
  const held = new Map<string, Completer>();
  answerHttp(async (request) => {
    const { host, pathname } = new URL(request.url);
    // Without the prefix a path reads like the one given to `KIVApiNetwork`, for example
    // "clinics/roles". The host stays in the record, for the test that changes regions.
    const path = pathname.replace("/api/v2/mobile/", "");
    requests.push(`${host} ${path}`);
    // The service handles the request before the reply is held. A held reply thus tells the state
    // at the time of the request, however late it arrives, and its effects on the service have
    // already happened.
    const reply = await (await developmentService()).fetch(new Request(request.url, request as RequestInit));
    await held.get(path)?.promise;
    return { ok: reply.ok, status: reply.status, statusText: reply.statusText, text: rewrite(await reply.text()) };
  });
  const hold = (path: string) => {
    const completer = new Completer();
    held.set(path, completer);
    return () => {
      // Removing the entry lets later requests for the path pass at once, and resolving lets go of
      // those that are already waiting.
      held.delete(path);
      completer.resolve();
    };
  };
  return { requests, hold };
};

/** As if the application was closed and opened again. */
const restart = async () => {
  // Empties only the memory, without a sign-out, so the stored sign-in survives. The preferences
  // must be loaded before `init`, which restores the session from them.
  session.appToken = session.employee = session.clinic = undefined;
  await sharedPreferences.load();
  await userCenter.init();
};

beforeEach(async () => {
  // The employee of the previous test is still in the shared session. Signing him out comes first
  // and clearing the mocks last, so that the sign-in page opened here doesn't count in the test.
  if (userCenter.isLogin()) await userCenter.logout();
  resetHost();
  await sharedPreferences.load();
  await environment.init();
  vi.clearAllMocks();
});

test("signs in with a password, and the next start keeps the sign-in", async () => {
  const events: LoginEvent[] = [];
  userCenter.loginObserver.subscribe((event) => events.push(event));
  expect(await signIn("doctor", "example", URLProtocols.CHARGE_TAB)).toBe(true);
  // Home is opened first and the requested page above it, so that going back leads home.
  expect(openedPages()).toEqual([URLProtocols.KIVURL_HOME, URLProtocols.CHARGE_TAB]);
  expect(events).toEqual([new LoginEvent(LoginEvent.loginIn, userCenter.appToken())]);

  await restart();
  expect(userCenter.employee?.name).toBe("林知远");
  expect(userCenter.clinic?.displayName).toBe("滨江诊所");
  expect(await ClinicAgent.getClinicList()).toHaveLength(1);
});

test("signs in with an SMS code; a refusal is shown and changes nothing", async () => {
  const texts: string[] = [];
  const { world } = await developmentService();
  // Catches the message instead of sending it; the code is then read from its text as the first
  // six digits in a row.
  world.settings.sendSms = (_mobile, text) => texts.push(text);
  await ClinicAgent.sendSMS(mobileOf("nurse"));
  const code = /\d{6}/.exec(texts[0]!)![0];

  expect(await userCenter.loginWithVerifyCode(mobileOf("nurse"), "86", "wrong")).toBe(false);
  expect(toast).toHaveBeenCalledWith("异常提醒-验证码错误", { warning: true });
  expect(userCenter.isLogin()).toBe(false);
  expect(navigateToPage).not.toHaveBeenCalled();

  // The same code still works after the wrong attempt, so a refusal doesn't use it up.
  expect(await userCenter.loginWithVerifyCode(mobileOf("nurse"), "86", code)).toBe(true);
  expect(userCenter.employee?.name).toBe("赵雨桐");
});

test("the employee stays signed in until another sign-in has been accepted", async () => {
  await signIn("doctor");
  const token = userCenter.appToken();
  const sessions = (await developmentService()).world.store(Sessions);
  navigateToPage.mockClear();
  expect(await signIn("nurse", "wrong")).toBe(false);
  expect(userCenter.appToken()).toBe(token);
  // The service must still know the session too: a token that is merely kept on the device would
  // be of no use.
  expect(sessions.require(token).employee.name).toBe("林知远");

  const events: LoginEvent["type"][] = [];
  const subscription = userCenter.loginObserver.subscribe(({ type }) => events.push(type));
  expect(await signIn("nurse")).toBe(true);
  subscription.unsubscribe();
  // The former employee is signed out only once the new sign-in has been accepted, and listeners
  // hear of it before the new one is announced.
  expect(events).toEqual([LoginEvent.loginOut, LoginEvent.loginIn]);
  // No sign-in page appears between the two employees, although one of them is signed out.
  expect(openedPages()).toEqual([URLProtocols.KIVURL_HOME]);
  expect(() => sessions.require(token)).toThrow();
  expect(sessions.require(userCenter.appToken()).employee.name).toBe("赵雨桐");
});

test("without a password key no password is sent", async () => {
  const { passwordKey } = device.settings;
  device.settings.passwordKey = undefined;
  // The attempt ends with false and a single notice, not with an exception.
  expect(await signIn("doctor")).toBe(false);
  device.settings.passwordKey = passwordKey;
  expect(toast).toHaveBeenCalledOnce();
});

test("a clinic switch loads the other clinic's settings and keeps none of the former", async () => {
  await signIn("manager");
  // Fills the chain settings and the clinic's memory cache with data of the first clinic. Its
  // `isOpenMultiplePharmacy` is false and that of the other clinic is true, which tells the two
  // answers apart below.
  await userCenter.getInventoryChainConfig();
  await ClinicAgent.getClinicEmployeesSimpleInfo();
  expect(userCenter.inventoryClinicConfig?.isOpenMultiplePharmacy).toBe(false);
  const formerToken = userCenter.appToken();
  // The two stores differ in what a switch does to them: the employee's layout must survive it,
  // while the printer belongs to the clinic and must not show up in the next one.
  employeeSharedPreferences.setString("layout", "wide");
  clinicSharedPreferences.setString("printer", "riverside's");

  const seen: unknown[] = [];
  // Runs inside the notification, so it records what a listener finds at that very moment. Looking
  // after the switch would miss old data that is cleared too late.
  const look = () => {
    const { clinic, inventoryClinicConfig } = userCenter;
    seen.push([clinic?.displayName, inventoryClinicConfig, clinicScopeMemoryCache.size]);
    seen.push(clinicSharedPreferences.getString("printer"));
  };
  const subscription = userCenter.sUpdatedUserCenterObserver.subscribe(look);
  // Added to the first subscription, so that one `unsubscribe` ends both.
  subscription.add(userCenter.sClinicChangeObserver.subscribe(look));
  await userCenter.switchClinic(clinicOf("lakeside"));
  subscription.unsubscribe();

  // Both observers fire once, and each call of `look` adds two entries: the clinic's name with its
  // settings and cache size, then the printer. Each time the new clinic is in place and nothing of
  // the former is left.
  expect(seen).toEqual([["湖滨诊所", undefined, 0], undefined, ["湖滨诊所", undefined, 0], undefined]);
  expect(employeeSharedPreferences.getString("layout")).toBe("wide");
  expect(userCenter.appToken()).not.toBe(formerToken);
  expect((await userCenter.getInventoryChainConfig())?.isOpenMultiplePharmacy).toBe(true);
  expect(userCenter.inventoryClinicConfig?.isOpenMultiplePharmacy).toBe(true);
  const names = (await ClinicAgent.getClinicEmployeesSimpleInfo(true)).map(({ name }) => name);
  expect(names).toContain("曾慕白");
  expect(names).not.toContain("苏晓雯");
});

test("when a sign-in or clinic switch answers only the token, clinic and employee are loaded with it", async () => {
  // Cuts a reply that has a token down to just the token and leaves other replies as they are.
  // Employee and clinic can then only come from a further request.
  const tokenOnly = (text: string) => {
    const { data, ...reply } = JSON.parse(text);
    return JSON.stringify({ ...reply, data: data?.token ? { token: data.token } : data });
  };
  watchTheLine(tokenOnly);
  // `isManager` follows from `roleId`, so it shows that the role was loaded and not only the
  // names.
  const workplace = () => [userCenter.employee?.name, userCenter.clinic?.displayName, userCenter.clinic?.isManager];
  expect(await signIn("manager")).toBe(true);
  expect(workplace()).toEqual(["沈若兰", "滨江诊所", true]);
  clinicSharedPreferences.setString("printer", "riverside's");
  await userCenter.switchClinic(clinicOf("lakeside"));
  expect(workplace()).toEqual(["沈若兰", "湖滨诊所", true]);
  expect(clinicSharedPreferences.getString("printer")).toBeUndefined();

  // Renames the key, so that the reply has no clinic. The clinic that is already known must then
  // stay instead of being replaced by nothing.
  watchTheLine((text) => text.replace('"clinic":', '"left out":'));
  await userCenter.updateUserInfo();
  expect(workplace()).toEqual(["沈若兰", "湖滨诊所", true]);

  const { id } = userCenter.employee!;
  // Takes the `id` out of the employee and leaves `employeeId`. The employee must still end up
  // with an `id`, filled from the one that remains.
  watchTheLine((text) => text.replace(`"clinicEmployee":{"id":"${id}",`, '"clinicEmployee":{'));
  expect((await userCenter.updateUserInfo()).clinicEmployee?.employeeId).toBe(id);
  expect(userCenter.employee?.id).toBe(id);
});

test("answers for the former clinic only reach their callers", async () => {
  await signIn("manager");
  // Sends one request before the recording starts, so that the device's own sign-in, which comes
  // before other requests, is done and doesn't mix with what is observed.
  await KIVApiNetwork.get("clinics/roles");
  const { requests, hold } = watchTheLine();
  const paths = ["goods/config", "clinics/employees/list-by-clinic"];
  const releases = paths.map(hold);
  const config = userCenter.getInventoryChainConfig(false);
  const employees = ClinicAgent.getClinicEmployeesSimpleInfo();
  // The switch may begin only when both requests have left; otherwise they would be sent for the
  // new clinic and the test would prove nothing.
  await vi.waitFor(() => expect(requests).toEqual(expect.arrayContaining(paths.map((path) => `localhost ${path}`))));
  await userCenter.switchClinic(clinicOf("lakeside"));
  for (const release of releases) release();

  // The callers asked while the first clinic was current, so they get its answers. The next two
  // expectations show that these late answers haven't been kept for the new clinic.
  expect((await config)?.isOpenMultiplePharmacy).toBe(false);
  expect((await employees).map(({ name }) => name)).toContain("苏晓雯");
  expect((await userCenter.getInventoryChainConfig())?.isOpenMultiplePharmacy).toBe(true);
  expect((await ClinicAgent.getClinicEmployeesSimpleInfo(true)).map(({ name }) => name)).not.toContain("苏晓雯");
});

test("requests that are refused while the clinic changes sign nobody out", async () => {
  await signIn("manager");
  await KIVApiNetwork.get("clinics/roles");
  const { requests, hold } = watchTheLine();
  // The service has already switched, but the device doesn't know it until the reply is released.
  // In between it still uses the old token, which the service refuses with 401.
  const release = hold("usercenter/switch-clinic");
  const change = userCenter.switchClinic(clinicOf("lakeside"));
  await vi.waitFor(() => expect(requests).toContain("localhost usercenter/switch-clinic"));
  navigateToPage.mockClear();
  await expect(KIVApiNetwork.get("clinics/roles")).rejects.toMatchObject({ code: 401 });
  // Empties the array in place, because `watchTheLine` goes on adding to this same array.
  requests.length = 0;
  release();
  await change;
  // A 401 normally ends in the sign-in page; during a switch it must not, since a valid token is
  // on its way.
  expect(navigateToPage).not.toHaveBeenCalled();
  expect(userCenter.clinic?.displayName).toBe("湖滨诊所");
  // the device is signed in to the new clinic before any other request
  await KIVApiNetwork.get("clinics/roles");
  expect(requests[0]).toContain("deviceLogin");
  expect(userCenter.isLogin()).toBe(true);
});

test("when the answer to a clinic switch gets lost, the employee signs in again and reads why", async () => {
  await signIn("manager");
  answerHttp(async (request) => {
    const reply = await (await developmentService()).fetch(new Request(request.url, request as RequestInit));
    // Thrown after the service has handled the switch: the change has happened there, and only the
    // new token is lost. The device can't go on with the old one, hence the sign-out.
    if (request.url.endsWith("switch-clinic")) throw new Error("connection lost");
    return { ok: reply.ok, status: reply.status, text: await reply.text() };
  });
  await expect(userCenter.switchClinic(clinicOf("lakeside"))).rejects.toThrow();
  // Waits, because the sign-out may still be going on when `switchClinic` has already rejected.
  await vi.waitFor(() => expect(userCenter.isLogin()).toBe(false));
  await vi.waitFor(() => expect(toast).toHaveBeenCalledWith("切换门店时网络中断，请重新登录", expect.anything()));
});

test("after a refused clinic switch the employee stays in his clinic", async () => {
  await signIn("doctor");
  await expect(userCenter.switchClinic(clinicOf("dental"))).rejects.toMatchObject({ msg: "您不是该诊所的成员" });
  expect(userCenter.clinic?.displayName).toBe("滨江诊所");
  // Succeeds only if the old token is still accepted, so the refusal has cost neither side the
  // session.
  await KIVApiNetwork.get("clinics/roles");
});

test("an answer without a token changes nothing", async () => {
  await signIn("travellingDoctor");
  const [token, clinic] = [userCenter.appToken(), userCenter.clinic?.clinicId];
  // Answers every request with empty data. The switch then rejects, whereas the sign-in answers
  // false; in both cases token and clinic must stay as they were.
  answerHttp(() => ({ text: JSON.stringify({ data: {} }) }));
  await expect(userCenter.switchClinic(clinicOf("riverside"))).rejects.toThrow("登录未成功");
  expect(await signIn("nurse")).toBe(false);
  expect([userCenter.appToken(), userCenter.clinic?.clinicId]).toEqual([token, clinic]);
});

test("two employees on one device see only their own settings", async () => {
  // this notice tells others to drop drafts that they hold in memory
  const notices: unknown[] = [];
  const subscription = userCenter.sClinicChangeObserver.subscribe(() => notices.push(userCenter.employee?.name));
  for (const person of ["doctor", "nurse"] as const) {
    await signIn(person);
    // Both employees work in the same clinic, so this fails for the nurse if the clinic's
    // preferences are kept by clinic alone.
    expect(clinicSharedPreferences.getString("printer")).toBeUndefined();
    expect(userCenter.clinic?.clinicId).toBe(exampleClinics.riverside.clinicId);
    clinicSharedPreferences.setString("printer", person);
    employeeSharedPreferences.setString("layout", person);
    await userCenter.logout();
    expect(employeeSharedPreferences.getString("layout")).toBeUndefined();
  }
  subscription.unsubscribe();
  // One notice for each sign-in and none for the sign-outs, even though the clinic is the same
  // both times.
  expect(notices).toEqual(["林知远", "赵雨桐"]);
  await signIn("doctor");
  expect([clinicSharedPreferences.getString("printer"), employeeSharedPreferences.getString("layout")]).toEqual([
    "doctor",
    "doctor",
  ]);
});

test("a sign-out removes everything of the employee, even when a listener fails", async () => {
  await signIn("manager");
  await userCenter.getClinicChainBasicConfig();
  await ClinicAgent.getClinicRolesList();
  const token = userCenter.appToken()!;
  const tokens: unknown[] = [];
  const listener = {
    onWillLogout: async () => {
      // Records the token to show that listeners run while the employee is still signed in, so
      // they can still send requests. The error after it must not stop the rest of the sign-out.
      tokens.push(userCenter.appToken());
      throw new Error("no network");
    },
  };
  userCenter.addListener(listener);
  navigateToPage.mockClear();
  // Two sign-outs at the same time must act as one: the listener is called once and the sign-in
  // page opens once.
  await Promise.all([userCenter.logout(), userCenter.logout()]);
  // Listeners are held by the shared session and outlive a sign-out, so this one would fail again
  // in later tests.
  session.willLogoutListeners.delete(listener);

  expect(tokens).toEqual([token]);
  expect(navigateToPage.mock.calls).toEqual([[URLProtocols.LOGIN, { clearStack: true }]]);
  expect((await developmentService()).world.store(Sessions).find(token)).toBeUndefined();
  expect([userCenter.clinic, userCenter.employee, userCenter.clinicChainConfig]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
  expect(clinicScopeMemoryCache.size).toBe(0);
  // Reads the stored file as plain text, which also finds traces under keys that the test doesn't
  // know.
  const kept = await FileUtils.readAsString(await FileUtils.getSharedPreferencesFile());
  for (const trace of [token, "沈若兰", "滨江"]) expect(kept).not.toContain(trace);
  await restart();
  expect(userCenter.isLogin()).toBe(false);
});

test("a renewed token replaces the old one, which isn't used any more", async () => {
  await signIn("manager");
  const service = await developmentService();
  const sessions = service.world.store(Sessions);
  const token = userCenter.appToken()!;
  // Opens a second session for the same employee directly at the service. Replies that contain the
  // old token are rewritten to carry this one, which makes the refresh appear to renew it.
  const renewed = signInToService(service, "manager").token;
  const { requests, hold } = watchTheLine((text) => text.replace(token, renewed));
  const [roles, answer] = [hold("clinics/roles"), hold("usercenter/employees/refresh-token")];
  const loading = ClinicAgent.getClinicRolesList();
  // Dates the token 25 hours back, so that the next requests have it renewed before they go out.
  sharedPreferences.setString(kPreferencesGetTokenDate, String(new Date(Date.now() - 25 * 60 * 60 * 1000)));
  const next = [ClinicAgent.getChainClinics(), ClinicAgent.getClinicList()];
  // The refresh is the latest request, so the two new ones wait for it instead of leaving with the
  // old token.
  await vi.waitFor(() => expect(requests.at(-1)).toContain("refresh-token"));
  await new Promise((resolve) => setTimeout(resolve));
  // From here on the service refuses the old token, so the two waiting requests succeed only if
  // they use the renewed one. The turn of the event loop before it leaves the service time to
  // answer what is held.
  sessions.end(sessions.require(token));
  answer();
  await Promise.all(next);
  // This reply belongs to a request sent with the old token. It arrives after the renewal and must
  // still be accepted, as the clinic hasn't changed.
  roles();
  await loading;

  // the clinic is still the same, so its cached data is kept
  expect(clinicScopeMemoryCache.size).toBeGreaterThan(0);
  await restart();
  expect(userCenter.appToken()).toBe(renewed);
});

// Both cases ask in the first clinic and get the reply after the switch. The title's placeholder
// takes the first entry, and the request is a function so that it starts only after the sign-in.
test.each([
  ["a renewed token", "usercenter/employees/refresh-token", () => userCenter.refreshToken()],
  ["employee and clinic", `usercenter/getuserinfo/${examplePeople.manager.id}`, () => userCenter.updateUserInfo()],
])("%s for the former clinic don't replace the new one's", async (_, path, ask) => {
  await signIn("manager");
  await KIVApiNetwork.get("clinics/roles");
  const { requests, hold } = watchTheLine();
  const answer = hold(path);
  const asking = ask();
  // others that follow the sign-in may come later
  await vi.waitFor(() => expect(requests.join()).toContain(path));
  await userCenter.switchClinic(clinicOf("lakeside"));
  const here = () => [userCenter.clinic?.displayName, userCenter.appToken()];
  // Taken after the switch but before the late reply, so that the comparison shows whether that
  // reply has replaced anything.
  const [name, token] = here();
  answer();
  await asking;
  expect([name, ...here()]).toEqual(["湖滨诊所", "湖滨诊所", token]);
});

test("an expired token signs out once and sends no further requests", async () => {
  await signIn("manager");
  await KIVApiNetwork.get("clinics/roles");
  const sessions = (await developmentService()).world.store(Sessions);
  // Ends the session only at the service; the device learns of it from the next refusal.
  sessions.end(sessions.require(userCenter.appToken()));
  const reasons: boolean[] = [];
  const listener = { onWillLogout: async (forInvalidateToken: boolean) => reasons.push(forInvalidateToken) };
  userCenter.addListener(listener);
  navigateToPage.mockClear();

  // Five requests at once can each meet a refusal, yet there must be one sign-out, one page and
  // one notice. `allSettled` is used because their rejections are expected.
  await Promise.allSettled(Array.from({ length: 5 }, () => ClinicAgent.getChainClinics()));
  await vi.waitFor(() => expect(navigateToPage).toHaveBeenCalled());
  session.willLogoutListeners.delete(listener);
  // True tells the listener that the token was refused, not that the employee chose to leave.
  expect(reasons).toEqual([true]);
  expect(openedPages()).toEqual([URLProtocols.LOGIN]);
  expect(toast.mock.calls).toEqual([["登录已失效，请重新登录", expect.anything()]]);
  expect(userCenter.isLogin()).toBe(false);
});

test("a refused token doesn't sign out whom another window has signed in meanwhile", async () => {
  await signIn("doctor");
  // Writes pending preferences to the file first, since the next steps read it and change it
  // behind this window's back.
  await sharedPreferences.commit();
  const path = await FileUtils.getSharedPreferencesFile();
  const nurse = signInToService(await developmentService(), "nurse").token;
  const stored = JSON.parse(await FileUtils.readAsString(path));
  // Acts as the other window: it keeps the stored values but puts the nurse's token in place of
  // the doctor's. The employee is left empty, so nothing of the doctor remains there.
  await FileUtils.writeAsString(path, JSON.stringify({ ...stored, appToken: nurse, currentClinicEmployee: "{}" }));
  // whatever this window stores must not bring its own sign-in back
  sharedPreferences.setInt("textSize", 2);
  await userCenter.logout(true);
  expect(userCenter.isLogin()).toBe(false);
  await restart();
  // After a fresh load the nurse's token is still stored, next to the text size that this window
  // has saved. The sign-out and that save have thus touched only their own values.
  expect([userCenter.appToken(), sharedPreferences.getInt("textSize")]).toEqual([nurse, 2]);
});

test("a typed token is used from the next start on, with its own employee and clinic", async () => {
  await signIn("doctor");
  const { token } = signInToService(await developmentService(), "dentist");
  // Checks the order from inside the dialog: the application must not exit before the message has
  // been shown.
  showConfirmDialog.mockImplementation(async () => {
    expect(hostCalls.some(({ method }) => method === "exitApp")).toBe(false);
  });
  await userCenter.loginWithToken(token);
  expect(showConfirmDialog).toHaveBeenCalledWith("提示", "app会重新启动");
  expect(hostCalls.at(-1)?.method).toBe("exitApp");
  // The exit is only recorded as a call to the host, so the new start has to be played here.
  await restart();
  // The doctor was signed in before, so the dentist's name and the dental clinic prove that both
  // were loaded for the typed token.
  expect([userCenter.employee?.name, userCenter.clinic?.isDentistryClinic, userCenter.isTestLogin]).toEqual([
    "白露",
    true,
    true,
  ]);
  await userCenter.logout();
  await restart();
  expect(userCenter.isTestLogin).toBe(false);
});

test("a new password needs the SMS code", async () => {
  const texts: string[] = [];
  (await developmentService()).world.settings.sendSms = (_mobile, text) => texts.push(text);
  await ClinicAgent.sendSMS(mobileOf("doctor"));
  const code = /\d{6}/.exec(texts[0]!)![0];
  // The wrong code comes first and leaves the right one usable. The sign-in at the end shows that
  // the service has taken over the new password.
  expect(await userCenter.resetPassword(mobileOf("doctor"), "n3w password", "wrong")).toBe(false);
  expect(await userCenter.resetPassword(mobileOf("doctor"), "n3w password", code)).toBe(true);
  expect(await signIn("doctor", "n3w password")).toBe(true);
});

test("rights that have changed apply from the next start, return or refusal on", async () => {
  await signIn("nurse");
  const { world } = await developmentService();
  // The service's own record of the membership. Changing it directly is like a change of rights
  // made elsewhere: the device isn't told and must find out itself.
  const member = world.store(Sessions).require(userCenter.appToken()).member!;
  const { moduleIds } = member;
  expect(userCenter.clinic?.can(ModuleIds.MODULE_ID_CHARGE)).toBe(false);
  member.moduleIds = [ModuleIds.MODULE_ID_CHARGE];
  await restart();
  // Polls, because the rights are loaded again in the background and no promise here tells when
  // that is done.
  const may = (mayCharge: boolean) =>
    vi.waitFor(() => expect(userCenter.clinic?.can(ModuleIds.MODULE_ID_CHARGE)).toBe(mayCharge));
  await may(true);
  member.moduleIds = moduleIds;
  emitHostEvent("appEnterForeground");
  await may(false);
  member.moduleIds = [ModuleIds.MODULE_ID_CHARGE];
  // A 403 means that the rights may be out of date, so it makes the application load them again,
  // whereas a refused token leads to a sign-out.
  await expect(KIVApiNetwork.put("pharmacy/dispensings/1/audit/cancel")).rejects.toMatchObject({ code: 403 });
  await may(true);
  member.moduleIds = moduleIds;
});

test("when the clinic turns out to be a hospital, the wording is changed before anybody is notified", async () => {
  await signIn("manager");
  const { world } = await developmentService();
  const clinic = world.store(People).clinic(exampleClinics.riverside.clinicId)!;
  const names: string[] = [];
  // Reads the wording at the moment of the notice. If it changed only afterwards, the list would
  // start with the clinic's word instead of the hospital's.
  const subscription = userCenter.sUpdatedUserCenterObserver.subscribe(() =>
    names.push(runtimeConstants.PRODUCT_NAME_THUMB),
  );
  clinic.hisType = HisType.normalHospital;
  await userCenter.updateUserInfo();
  clinic.hisType = HisType.normal;
  await userCenter.updateUserInfo();
  subscription.unsubscribe();
  expect(names).toEqual(["医院", "诊所"]);
});

test("a host that a developer has typed is forgotten when he signs out", async () => {
  await signIn("manager");
  await environment.setReginApiObj("typed.example");
  await userCenter.logout();
  // The typed host would otherwise also serve whoever signs in next; "localhost" is the host that
  // the tests use by default.
  expect(environment.serverHostName).toBe("localhost");
});

test("the global service signs in without a clinic; after the choice of one, its region is used", async () => {
  device.settings.globalApiHost = "http://global.example";
  // The set-up before each test ran without a global host, so environment and network have to be
  // prepared again with it.
  environment._setupApiEnv();
  await environment.clearReginApiObj();
  kivNetDelegate.init();

  // Gives the region a host of its own, so that the recorded requests tell global service and
  // region apart.
  const { requests } = watchTheLine((text) =>
    text.replace('"regionHost":"global.example"', '"regionHost":"east.example"'),
  );
  await signIn("manager", "example", URLProtocols.CHARGE_TAB);
  expect(session.isGlobalToken).toBe(true);
  // Without a clinic the choice of one is opened instead of home, and it carries the requested
  // page along, encoded since it is itself an address.
  const choice = `${URLProtocols.CLINIC_CHANGE}?jumpUrl=${encodeURIComponent(URLProtocols.CHARGE_TAB)}`;
  expect(openedPages()).toEqual([choice]);
  expect(await userCenter.getClinicConfig()).toBeUndefined();
  expect((await ClinicAgent.getClinicList()).map(({ clinicId }) => clinicId)).toContain("clinic-lakeside");
  expect(requests).toContain("global.example global-auth/clinic/joined");

  await userCenter.switchClinic(clinicOf("lakeside"));
  // Forgets the requests of the switch, so that the next expectation can only be met by a request
  // sent after it.
  requests.length = 0;
  expect(await userCenter.getClinicConfig()).toBeDefined();
  expect(requests).toContain("east.example clinics/current/config");

  // reset, because the next employee may belong to another region
  await userCenter.logout();
  expect(environment.isGlobalEnv).toBe(true);
  navigateToPage.mockClear();
  await signIn("manager");
  // The service now has the clinic chosen before, so this sign-in brings it along and leads
  // straight home.
  expect(userCenter.clinic?.displayName).toBe("湖滨诊所");
  expect(openedPages()).toEqual([URLProtocols.KIVURL_HOME]);

  // Undoes the global set-up in the shared objects. The network is initialized again here because
  // `beforeEach` doesn't do that.
  await userCenter.logout();
  device.settings.globalApiHost = undefined;
  await environment.clearReginApiObjForce();
  kivNetDelegate.init();
});
