/*
 * Draws the real shutdown page in a navigator and leads it through an incident: offline,
 * maintenance, a broken file, recovery. The network is a spy whose answer `publish` replaces
 * before it moves the faked clock on by one polling period. The checks read the text of the whole
 * screen.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { afterEach, expect, test, vi } from "vitest";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { network } from "../../../host/modules/network";
import { NotificationStatus, NotificationType } from "./service-announcement";
import { ShutdownAnnouncementPage } from "./shutdown-announcement-page";

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test("the page follows the incident, and leads on when it is over", async () => {
  // rxjs timers run on `setInterval`, so faking these two puts the page's polling under the test's
  // control, while `setTimeout` stays real.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  const files = vi.spyOn(network, "fetch").mockRejectedValue(new Error("offline"));
  const publish = async (file: Response) => {
    files.mockResolvedValue(file);
    await vi.advanceTimersByTimeAsync(30_000);
  };
  const screen = draw(<KIVNavigator initialRoute={{ page: <View>工作</View> }} />);
  void ShutdownAnnouncementPage.show({ url: "https://status.example/clinic.json" });
  await expect.poll(() => screen.textContent).toContain("服务故障公告");
  // There is no unsaved work, so the page has replaced the first one instead of covering it.
  await expect.poll(() => screen.textContent).not.toContain("工作");
  // Runs the first read, which is due at once and fails as offline.
  await vi.advanceTimersByTimeAsync(0);

  const { error, success } = NotificationStatus;
  const type = NotificationType.maintenance;
  await publish(Response.json({ type, status: error, content: "正在升级" }));
  // The title and the content adjoin because the announcement has no times between or after them.
  await expect.poll(() => screen.textContent).toContain("系统维护中正在升级");
  // An unreadable file must neither clear the last announcement nor offer the way back.
  await publish(new Response("<html>busy</html>"));
  expect(screen.textContent).toContain("正在升级");
  expect(screen.textContent).not.toContain("进入KIV系统");

  await publish(Response.json({ type, status: success }));
  // This announcement has no content, and the heading gives way to an icon, so the maintenance
  // title must be gone.
  await expect.poll(() => screen.textContent).toContain("进入KIV系统");
  expect(screen.textContent).not.toContain("系统维护中");
});
