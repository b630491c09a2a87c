import { host } from "@host";
import { environment, ServerEnvType } from "@/base-business/environment";
import { MiniProgramType, WxApi } from "@/base-business/native/wx-api";
import { userCenter } from "@/user-center/user-center";

/** The supplies mall is a mini program of its own. It opens in the current clinic, so that nobody has to choose it again. */
export function openMall(): void {
  const isProduction = environment.serverEnvType === ServerEnvType.normal;
  const { mallMiniProgram = "", testMallMiniProgram = "" } = host.settings;
  const clinicId = encodeURIComponent(userCenter.clinic?.clinicId ?? "");
  WxApi.launchMiniProgram({
    userName: isProduction ? mallMiniProgram : testMallMiniProgram,
    miniProgramType: isProduction ? MiniProgramType.WXMiniProgramTypeRelease : MiniProgramType.WXMiniProgramTypeTest,
    path: `pages/goods/goods-validate/index?clinicId=${clinicId}&toHome=1`,
  }).catchIgnore();
}
