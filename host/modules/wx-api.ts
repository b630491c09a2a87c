import type { HostModule } from "./module";
import { notices, unavailable } from "./notices";

const PAY_FAILED = -1;

export const wxApi: HostModule = {
  // true, because otherwise the client wouldn't start statistics and crash reports
  registerApp: () => true,
  isWeChatInstalled: () => false,
  launchMiniProgram: ({ path }: { path: string }) => unavailable(`浏览器中无法打开小程序：${path}`),
  share: () => unavailable("浏览器中无法分享到微信"),
  auth: () => unavailable("浏览器中无法使用微信登录"),
  pay() {
    notices.add("浏览器中无法使用微信支付，没有付款");
    return PAY_FAILED;
  },
};
