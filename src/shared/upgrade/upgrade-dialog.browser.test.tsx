/*
 * Runs the upgrade dialog in a real browser with doUpgrade stubbed, so nothing is downloaded,
 * while progress travels through the real downloadProgress subject. One optional upgrade fails and
 * then succeeds; a forced one follows.
 */
import { View } from "@host";
import { draw, labelled, pause } from "@testing/draw";
import { quiet } from "@testing/user";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Completer } from "@/common-base-module/async";
import { UpgradeInfo, upgradeDataManager } from "./upgrade-data-manager";
import { UpgradeDialog } from "./upgrade-dialog";

test("shows the download, stays after a failure, and can't be refused when the upgrade is a must", async () => {
  draw(<KIVNavigator initialRoute={{ page: <View /> }} />);
  const title = page.getByText("发现新版本3.0.0");
  const upgrade = Object.assign(new UpgradeInfo(), { version: "3.0.0", description: "1. 收费单支持拆零" });
  const attempt = new Completer<boolean>();
  // The test settles the first attempt itself, so it can look at the button while that is still
  // pending. The second attempt succeeds at once, which closes the dialog.
  vi.spyOn(upgradeDataManager, "doUpgrade").mockReturnValueOnce(attempt.promise).mockResolvedValueOnce(true);

  void UpgradeDialog.show(upgrade);
  await expect.element(title).toBeVisible();
  await userEvent.click(labelled("立即升级"));
  upgradeDataManager.downloadProgress.next(45);
  await expect.element(page.getByText("正在下载45%")).toBeVisible();
  attempt.resolve(false);
  await expect.element(page.getByText("未能升级，请稍后再试")).toBeVisible();
  await quiet();
  await userEvent.click(labelled("立即升级"));
  await expect.element(title).not.toBeInTheDocument();

  // This opens a new dialog only because closing the first one has cleared UpgradeDialog.shown.
  void UpgradeDialog.show({ ...upgrade, forceUpdate: UpgradeInfo.FORCED_UPDATE });
  await expect.element(title).toBeVisible();
  await userEvent.keyboard("{Escape}");
  // Without the wait, the next check could pass before a wrongly accepted Escape had removed the
  // dialog.
  await pause(500);
  await expect.element(title).toBeVisible();
  await expect.element(page.getByText("以后再说")).not.toBeInTheDocument();
});
