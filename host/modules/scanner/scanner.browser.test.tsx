/*
 * Uses the scanner page as a user without a camera would: one scan ends with a typed code, the
 * other with Escape.
 */
import { expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { callModule } from "../table";

test("without a camera a code can be typed; leaving the page gives none", async () => {
  const typed = callModule("Scanner", "scan", { title: "<b>扫码入库</b>" });
  // This message comes when `watchForCode` has rejected, so the page must outlive that failure.
  await expect.poll(() => document.querySelector(".host-scanner [role=status]")?.textContent).toContain("请输入编码");
  // The tags must appear as text, not as markup.
  expect(document.querySelector("h1")?.textContent).toBe("<b>扫码入库</b>");
  await userEvent.keyboard(" 6901234567892 {Enter}");
  expect(await typed).toBe("6901234567892");

  const left = callModule("Scanner", "scan");
  await expect.poll(() => document.querySelector(".host-scanner")).toBeTruthy();
  await userEvent.keyboard("{Escape}");
  expect(await left).toBe("");
  expect(document.querySelector(".host-scanner")).toBeNull();
});
