/*
 * Refuses every payment, because the browser has no way to make it.
 */
import type { HostModule } from "./module";
import { unavailable } from "./notices";

export const alipay: HostModule = {
  pay: () => unavailable("浏览器中无法使用支付宝支付，没有付款"),
};
