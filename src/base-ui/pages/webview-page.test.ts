/*
 * Checks that a page on the clinic's own host keeps the given title and that other pages get their
 * host in front, even when the address contains user info, a backslash, a port or a look-alike
 * name.
 */
import { device } from "@testing/toolkit";
import { expect, test } from "vitest";
import { environment } from "@/base-business/environment";
import { WebviewPage } from "./webview-page";

test.each([
  ["https://clinic.example/help", "帮助"],
  ["https://elsewhere.example/help", "elsewhere.example 帮助"],
  ["https://clinic.example@elsewhere.example/", "elsewhere.example 帮助"],
  ["https://elsewhere.example\\@clinic.example/", "elsewhere.example 帮助"],
  ["https://clinic.example.elsewhere.example:8080/", "clinic.example.elsewhere.example 帮助"],
])("%s is called %s", (uri, title) => {
  device.settings.apiHost = "https://clinic.example";
  environment._setupApiEnv();
  expect(new WebviewPage({ uri, title: "帮助" }).getAppBarTitle()).toBe(title);
});
