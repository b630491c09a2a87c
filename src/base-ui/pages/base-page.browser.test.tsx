/*
 * Draws real pages in a browser to check what the user sees when content fails, loads or runs out,
 * and where a back press goes. The tests share the variable `patient`, which `PatientPage` reads
 * while it is drawn, so each sets it before drawing. Updates run inside `flushSync` where the next
 * line already reads the result.
 */
import { NavigatorItem, Text } from "@host";
import { draw, labelled } from "@testing/draw";
import { goBack } from "@testing/user";
import { createRef } from "react";
import { flushSync } from "react-dom";
import { afterEach, expect, test, vi } from "vitest";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { KIVError } from "@/common-base-module/errors";
import { KIVNetworkError } from "@/net/api-errors";
import { setComponentErrorHandler } from "../base-component";
import { BaseNetworkPage } from "./base-page";

// The handler is shared by all components, so a mock left in place would receive errors of later
// tests.
afterEach(() => setComponentErrorHandler(undefined));

/**
 * While undefined, `renderContent` throws a TypeError, which is how the first test provokes a
 * render error.
 */
let patient: { name: string } | undefined;

class PatientPage extends BaseNetworkPage {
  override getAppBarTitle() {
    return "患者";
  }
  override renderContent() {
    return <Text>{patient!.name}</Text>;
  }
}

test("a render error is reported once, leaves the way back, and the content returns when it can be drawn again", () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const report = vi.fn();
  setComponentErrorHandler(report);
  // Each draw makes new children for the error boundary, which drops the old failure and tries
  // again.
  const show = (next: typeof patient) => {
    patient = next;
    return flushSync(() => draw(<PatientPage />));
  };
  expect(show({ name: "贺春梅" }).textContent).toContain("贺春梅");
  const screen = show(undefined);
  expect(screen.textContent).toContain("显示出错 联系KIV");
  expect(report).toHaveBeenCalledExactlyOnceWith(expect.any(TypeError), "from page PatientPage");
  expect(labelled("返回").getBoundingClientRect().height).toBeGreaterThan(0);
  expect(show({ name: "贺春梅" }).textContent).toContain("贺春梅");
});

test("the system's back does the same as the page's back button", async () => {
  const leave = vi.fn();
  class EditorPage extends PatientPage {
    /**
     * Overriding this makes `BasePage` add a `WillPopListener`; without it the press would reach
     * the navigator's `onBack`.
     */
    override onBackClick() {
      leave();
    }
  }
  patient = { name: "贺春梅" };
  const onBack = vi.fn();
  draw(
    <NavigatorItem active transition="none" onBack={onBack}>
      <EditorPage />
    </NavigatorItem>,
  );
  await goBack();
  expect(leave).toHaveBeenCalledOnce();
  expect(onBack).not.toHaveBeenCalled();
});

const { none, loading, empty, error, noMoreData } = KIVNetworkPageContentStatus;
const offline = new KIVNetworkError("网络连接不可用", undefined, "/patients", "GET");

test.each([
  ["a first load covers the content", loading, true, undefined, "贺春梅"],
  [
    "an outage says so, however it is wrapped",
    error,
    true,
    new KIVError(new KIVError(offline)),
    "网络连接不可用点击刷新",
  ],
  ["another failure offers to try again", error, true, "服务繁忙", "服务繁忙点击刷新"],
  ["a failure without a reason too", error, true, undefined, "加载失败点击刷新"],
  ["a failure leaves what is there", error, false, offline, "贺春梅"],
  ["no data takes the place of the content", empty, true, undefined, "暂无数据"],
  ["the last page ends with a word", noMoreData, false, undefined, "贺春梅没有更多数据了"],
  ["any other status shows the content", none, true, undefined, "贺春梅"],
])("%s", (_what, status, isEmptyContent, reason, text) => {
  patient = { name: "贺春梅" };
  const page = createRef<PatientPage>();
  const screen = draw(<PatientPage ref={page} />);
  // Set before the status, since a plain assignment draws nothing and `setContentStatus` requests
  // the render.
  page.current!.isEmptyContent = isEmptyContent;
  flushSync(() => page.current!.setContentStatus(status, reason));
  // the back icon is a character of the text too
  expect(screen.textContent!.slice("患者".length + 1)).toBe(text);
  // The cover adds no text and the content is drawn beneath it, so only its label tells a first
  // load apart.
  expect(screen.querySelectorAll("[data-label=加载中]")).toHaveLength(status === loading ? 1 : 0);
});
