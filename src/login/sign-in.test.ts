/*
 * Tests signing in and resetting a password through the blocs, without drawing pages. HTTP
 * requests are answered by the development service, so its refusals are tested as well as the
 * checks made before sending. Toasts land in `told` and request paths in `requests`; both are
 * emptied before each test. The navigator and the loading dialog are replaced, and `pop` records
 * the result with which a page is closed.
 */
import { examplePeople } from "@service/world/people/example-people";
import { answerHttp, developmentService, resetHost } from "@testing/toolkit";
import { beforeEach, describe, expect, test, vi } from "vitest";
import { environment } from "@/base-business/environment";
import { sharedPreferences } from "@/base-business/preferences";
import { Toast } from "@/base-ui/toast/toast";
import { loadPhonePlans } from "@/base-ui/utils/phone-plans";
import { LoginPasswordPageBloc, Mode, StateSendSMSFailed } from "./login-password-page-bloc";
import { LoginConst, LoginPasswordResetPageBloc } from "./login-password-reset-page-bloc";

/**
 * `vi.mock` factories are moved above the imports, so a variable that they use has to be created
 * by `vi.hoisted` to exist in time.
 */
const pop = vi.hoisted(() => vi.fn());
vi.mock("@/base-ui/toast/loading-dialog", () => ({
  LoadingDialog: class {
    show() {}
    async hide() {}
  },
}));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({
  KIVNavigator: { getAllRoutes: () => [], navigateToPage: vi.fn(), pop },
}));

const { mobile } = examplePeople.doctor;
const told: string[] = [];
let requests: string[];

beforeEach(async () => {
  resetHost();
  await sharedPreferences.load();
  await environment.init();
  await loadPhonePlans();
  pop.mockClear();
  told.length = 0;
  // Resolves at once, so that steps waiting for a toast to end follow without delay.
  vi.spyOn(Toast, "show").mockImplementation(async (text) => {
    told.push(text);
    return true;
  });
  requests = [];
  answerHttp(async (request) => {
    // Drops the empty piece before the first slash and three leading segments:
    // "/a/b/c/usercenter/login/verify-code" becomes "usercenter/login/verify-code".
    requests.push(new URL(request.url).pathname.split("/").slice(4).join("/"));
    const reply = await (await developmentService()).fetch(new Request(request.url, request as RequestInit));
    return { ok: reply.ok, status: reply.status, text: await reply.text() };
  });
});

describe("signing in", () => {
  const open = (state: { mobile?: string; verifyCode?: string; password?: string; countryCode?: string }) => {
    const bloc = new LoginPasswordPageBloc();
    // Fills in the input without update events, which keeps toasts and emitted states limited to
    // what the test requests. The example number is used unless `state` overrides it.
    Object.assign(bloc.currentState, { mobile, ...state });
    return bloc;
  };

  test.each([
    ["no number", { mobile: "" }, "请输入手机号"],
    ["half a number", { mobile: "1380000" }, "请输入正确的手机号"],
    ["a number of another country", { countryCode: "852" }, "请输入正确的手机号"],
    ["nothing to prove it", {}, /^请输入(验证码|密码)$/],
  ])("with %s sends nothing and says so once", async (_what, state, text) => {
    const bloc = open(state);
    for (const signIn of [bloc.requestVerifyCodeLogin, bloc.requestPasswordLogin]) {
      told.length = 0;
      // Taken from the bloc as a bare function, the method has lost its `this`, hence `call`. The
      // last case accepts either text because one way asks for the code and the other for the
      // password.
      await signIn.call(bloc);
      expect(told).toEqual([typeof text === "string" ? text : expect.stringMatching(text)]);
    }
    expect(requests).toEqual([]);
  });

  test("several taps send one request, and a refusal is shown once", async () => {
    const bloc = open({ verifyCode: "000000", password: "wrong" });
    // All three start before any is awaited. The first one wins, and the password sign-in is
    // dropped too, as both ways share one guard.
    const taps = [bloc.requestVerifyCodeLogin(), bloc.requestVerifyCodeLogin(), bloc.requestPasswordLogin()];
    await Promise.all(taps);
    expect(requests).toEqual(["usercenter/login/verify-code"]);
    expect(told).toEqual([expect.stringContaining("验证码错误")]);
    // Goes through now, which shows that a refused request releases the guard.
    await bloc.requestPasswordLogin();
    expect(told[1]).toContain("手机号或密码错误");
  });

  test("if a code couldn't be sent, another one can be requested immediately", async () => {
    answerHttp(() => {
      throw Object.assign(new Error("offline"), { name: "HostNetworkError" });
    });
    const bloc = open({});
    const states: unknown[] = [];
    bloc.state.subscribe((state) => states.push(state));
    await bloc.requestSendVerificationCode();
    // Exactly one state of this class is expected; it is what makes the page stop its countdown.
    expect(states).toEqual([expect.any(StateSendSMSFailed)]);
    expect(told).toEqual(["网络错误"]);
  });

  test("countries without SMS codes only offer signing in with a password", async () => {
    const bloc = open({});
    for (const code of ["852", "886", "86"]) await bloc.requestUpdateMobileCountryCode(code);
    expect(told).toEqual([]);
    await bloc.requestUpdateMobileCountryCode("1");
    expect(told).toEqual(["当前地区只支持密码登录"]);
    // The handler doesn't wait for the toast, so the switch can come after the request has
    // finished.
    await vi.waitFor(() => expect(bloc.currentState.mode).toBe(Mode.password));
    expect(bloc.currentState).toMatchObject({ countryCode: "1", mobile });
  });
});

describe("a password reset", () => {
  const open = (password1: string, password2 = password1, verifyCode = "123456") => {
    const bloc = new LoginPasswordResetPageBloc(mobile);
    // The code only has to be present for the checks before sending; without one, the submit would
    // stop before it looks at the passwords.
    Object.assign(bloc.currentState, { password1, password2, verifyCode });
    return bloc;
  };
  const { restPasswordMinLength: min, resetPasswordMaxLength: max } = LoginConst;

  // "long enough" has 11 characters, within the limits, so only its space is at fault.
  test.each([
    ["", "新密码不能为空"],
    ["   ", "密码不能包含空格"],
    ["long enough", "密码不能包含空格"],
    ["x".repeat(min - 1), `新密码长度应介于 （${min}-${max}位）`],
    ["x".repeat(max + 1), `新密码长度应介于 （${min}-${max}位）`],
  ])("refuses %j and sends nothing", async (password, text) => {
    await open(password).requestSubmit();
    expect(told).toEqual([text]);
    expect(requests).toEqual([]);
  });

  test("needs the same password twice and the code from the SMS, then hands the number back", async () => {
    const messages: string[] = [];
    (await developmentService()).world.settings.sendSms = (_mobile, text) => messages.push(text);
    // Each password is valid alone, at the lower and the upper limit; only the difference is
    // refused.
    await open("x".repeat(min), "x".repeat(max)).requestSubmit();
    // `splice(0)` empties the list while returning it, so the next step sees only its own
    // messages.
    expect(told.splice(0)).toEqual(["两次输入的密码不一致"]);
    expect(requests).toEqual([]);

    // A password of the greatest length passes the checks, and the service then refuses the
    // made-up code.
    await open("x".repeat(max)).requestSubmit();
    expect(told.splice(0)).toEqual([expect.stringContaining("验证码错误")]);
    expect(pop).not.toHaveBeenCalled();

    const bloc = open("x".repeat(min));
    await bloc.requestSendVerificationCode();
    // Reads the six digits from the message just captured, so sending has to come first.
    await bloc.requestUpdateVerificationCode(/\d{6}/.exec(messages[0]!)![0]);
    await bloc.requestSubmit();
    expect(pop).toHaveBeenCalledExactlyOnceWith({ mobile, countryCode: "86" });
  });
});
