/*
 * Checks which mini program the mall opens and with which path, by looking at the last recorded
 * host call.
 */
import { signInAs } from "@testing/sign-in";
import { device, hostCalls, resetHost } from "@testing/toolkit";
import { beforeEach, expect, test, vi } from "vitest";
import { environment, ServerEnvType } from "@/base-business/environment";
import { jumpToMiniProgramMall, openMall } from "./mall";

beforeEach(resetHost);

test.each([
  [ServerEnvType.normal, "gh_shop", 0],
  [ServerEnvType.test, "gh_trial", 1],
  [ServerEnvType.dev, "gh_trial", 1],
])("the supplies mall of environment %i opens in the current clinic", async (type, userName, miniProgramType) => {
  // Both paths contain the clinic of the signed-in user, so this has to come before the mall is
  // opened.
  await signInAs("stockKeeper");
  Object.assign(device.settings, { mallMiniProgram: "gh_shop", testMallMiniProgram: "gh_trial" });
  // launchMall reads this getter at each call, so both openings below see the mocked environment.
  vi.spyOn(environment, "serverEnvType", "get").mockReturnValue(type);
  openMall();
  const path = "pages/goods/goods-validate/index?clinicId=clinic-riverside&toHome=1";
  expect(hostCalls.at(-1)).toMatchObject({
    method: "launchMiniProgram",
    args: { userName, miniProgramType, path },
  });

  // The space and the ampersand prove the encoding: a bare & would end goodsId early.
  jumpToMiniProgramMall("sku 1&2");
  const itemPath = "pages/goods/goods-validate/index?goodsId=sku%201%262&clinicId=clinic-riverside&fromSource=app";
  expect(hostCalls.at(-1)).toMatchObject({ args: { userName, miniProgramType, path: itemPath } });
});
