/*
 * Builds the launch request for the mall from the server environment, the host settings and the
 * current clinic. The exported functions differ only in their query, while launchMall picks the
 * program and puts the path together.
 */
import { host } from "@host";
import { environment, ServerEnvType } from "@/base-business/environment";
import { MiniProgramType, WxApi } from "@/base-business/native/wx-api";
import { userCenter } from "@/user-center/user-center";

/** Opens the supplies mall, which is a separate mini program. */
function launchMall(query: Record<string, string>): void {
  const isProduction = environment.serverEnvType === ServerEnvType.normal;
  const { mallMiniProgram = "", testMallMiniProgram = "" } = host.settings;
  // Only values are encoded, so the names must be plain URL text. For example, "sku 1&2" becomes
  // goodsId=sku%201%262.
  const parameters = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
  WxApi.launchMiniProgram({
    userName: isProduction ? mallMiniProgram : testMallMiniProgram,
    miniProgramType: isProduction ? MiniProgramType.WXMiniProgramTypeRelease : MiniProgramType.WXMiniProgramTypeTest,
    path: `pages/goods/goods-validate/index?${parameters.join("&")}`,
  }).catchIgnore();
}

/**
 * Read at each opening, so a change of clinic counts the next time.
 */
const clinicId = (): string => userCenter.clinic?.clinicId ?? "";

/** Opens the mall for the current clinic. */
export const openMall = (): void => launchMall({ clinicId: clinicId(), toHome: "1" });

export const jumpToMiniProgramMall = (goodsId: string): void =>
  launchMall({ goodsId, clinicId: clinicId(), fromSource: "app" });
