/*
 * Drives the debug page in a browser: log level and export, the live network log, a failing reset
 * and the warning about leaked BLoCs. Sharing a file and ending the application are replaced by
 * spies. `KivFoldText` is tested by itself, without the page.
 */
import { Text } from "@host";
import { draw, labelled } from "@testing/draw";
import { goBack, quiet, tap } from "@testing/user";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { KivPlatformMix } from "@/base-business/native/kiv-platform-mix";
import { sharedPreferences } from "@/base-business/preferences";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { FileUtils } from "@/common-base-module/file-utils";
import { LogLevel, LogUtils } from "@/common-base-module/log";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { DebugPage } from "./debug-page";
import { KivFoldText } from "./kiv-fold-text";

afterEach(() => {
  vi.restoreAllMocks();
  // Level and log entries belong to `LogUtils` as a whole, so they would carry over into the next
  // test.
  LogUtils.setLogLevel(LogLevel.WARNING);
  LogUtils.clearAllLogs();
});

const open = () => draw(<KIVNavigator initialRoute={{ page: <DebugPage /> }} />);

test("the log is kept as chosen, and leaves the device as a file", async () => {
  await sharedPreferences.load();
  const shared = vi.spyOn(KivPlatformMix, "share").mockResolvedValue();
  const screen = open();
  await tap("日志级别");
  await tap("调试，保存最后日志");
  await expect.element(page.getByText("日志级别")).toBeVisible();
  // Written after the choice, so that its presence in the exported file shows that the new level
  // is in effect.
  LogUtils.d("Somebody.did something");
  // Waits until only the page's own route is left, so that the next tap doesn't meet the sheet.
  await expect.poll(() => KIVNavigator.getAllRoutes()).toHaveLength(1);
  await tap("导出日志");
  await expect.poll(() => shared.mock.calls).toEqual([[expect.stringMatching(/\/velmor_log\.txt$/), "file"]]);
  // Only the sharing is replaced. The file itself is written, and is read back from the path given
  // to `share`.
  expect(await FileUtils.readAsString(shared.mock.calls[0]![0])).toContain("Somebody.did something");

  await expect.poll(() => KIVNavigator.getAllRoutes()).toHaveLength(1);
  await tap("日志级别");
  await tap("警告");
  await expect.poll(() => screen.textContent).toContain("日志级别警告");
  // Choosing the warning level must also end the keeping of the recent log, which came with the
  // earlier choice.
  expect([LogUtils.isLogged(LogLevel.DEBUG), LogUtils.keepsRecentLog]).toEqual([false, false]);
  expect(sharedPreferences.getInt("logLevel")).toBe(LogLevel.WARNING);
});

test("the network log lies over the page until it is switched off", async () => {
  await sharedPreferences.load();
  open();
  const toggle = async () => {
    await quiet();
    // The label is matched by its first character only, so the same helper can switch the log both
    // on and off.
    labelled("实时网络日志").querySelector<HTMLElement>("[data-label^=已]")!.click();
  };
  await toggle();
  await expect.element(page.getByPlaceholder("输入接口搜索")).toBeVisible();
  await tap("日志级别");
  // Going back must leave the log open, or the next toggle would not be the one that removes it.
  await goBack();
  await toggle();
  await expect.element(page.getByPlaceholder("输入接口搜索")).not.toBeInTheDocument();
});

test("a reset that fails says why, and then ends the application", async () => {
  // Rejects with a plain text instead of an Error; the page shows it as it is after the colon.
  vi.spyOn(FileUtils, "deleteFile").mockRejectedValue("没有权限");
  const exit = vi.spyOn(KivPlatformMix, "exitApp").mockResolvedValue();
  open();
  await tap("重置插件");
  await expect.element(page.getByText("重置失败：没有权限")).toBeVisible();
  // The order matters: the reason must be readable before the application ends, so the exit is
  // still to come here and is polled for below.
  expect(exit).not.toHaveBeenCalled();
  await expect.poll(() => exit.mock.calls.length).toBe(1);
});

test("a BLoC that nobody disposed is named once the home page shows again", async () => {
  draw(<KIVNavigator initialRoute={{ page: <Text>home</Text>, routeName: URLProtocols.KIVURL_HOME }} />);
  // Not awaited, because the test goes on while the page is open.
  void KIVNavigator.navigateToPage(<DebugPage />);
  await tap("BLoC泄漏测试");
  // Two routes are home and the debug page, so going back once leaves home alone, which
  // `onlyHomeIsOpen` requires.
  await expect.poll(() => KIVNavigator.getAllRoutes()).toHaveLength(2);
  await goBack();
  // The names come only after the routes have been unchanged for the second set in `settled`, so
  // this has to wait.
  await expect.element(page.getByText("TestLeakBloc泄漏", { exact: true })).toBeVisible();
});

test("a long text folds, and a tap shows the whole of it", async () => {
  const changes: boolean[] = [];
  const text = (lineHeight?: number) => (
    <KivFoldText
      style={{ fontSize: 14, lineHeight: 20 }}
      lineHeight={lineHeight}
      numberOfLines={3}
      onChangeModel={(showMore) => changes.push(showMore)}
    >
      {"1\n2\n3\n4\n5"}
    </KivFoldText>
  );
  const height = (screen: HTMLElement) => screen.firstElementChild!.getBoundingClientRect().height;
  const screen = draw(text(20));
  // Folded, 3 lines of 20 give 60; after the tap all 5 lines give 100.
  await expect.poll(() => height(screen)).toBe(60);
  await page.elementLocator(screen.firstElementChild!).click();
  await expect.poll(() => height(screen)).toBe(100);
  // The callback runs once, for the tap, and not for the first drawing.
  expect(changes).toEqual([true]);
});
