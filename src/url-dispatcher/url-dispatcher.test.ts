/*
 * Drives the router and the dispatcher with stub pages, checking which links reach a page and
 * when. Routes and session are shared by the whole program, so they are cleared after each test.
 */
import { createElement } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { LoginEvent, session } from "@/base-business/session";
import { UrlDispatcher } from "./url-dispatcher";
import { URLProtocols } from "./url-protocols";
import { UrlRouter } from "./url-router";

afterEach(() => {
  session.appToken = session.clinic = undefined;
  UrlRouter.ROUTER.clear();
});

test("an id in a link can't lead to another address of the service", () => {
  const handler = vi.fn(() => createElement("a"));
  UrlRouter.ROUTER.set(URLProtocols.CHARGE_SHEET, handler);
  // The first three contain a slash, a percent sign or a question mark, so they go to
  // `UrlRouter.notFound` and the handler sees only "a-1_b".
  for (const id of ["../clinics/employees/me", "..%2fme", "1?x=2", "a-1_b"])
    UrlRouter.actionToPage(`${URLProtocols.CHARGE_SHEET}?chargeId=${id}`);
  expect(handler.mock.calls).toEqual([[`${URLProtocols.CHARGE_SHEET}?chargeId=a-1_b`]]);
});

test("a web address in a link keeps its own parameters", () => {
  const handler = vi.fn(() => createElement("a"));
  UrlRouter.ROUTER.set(URLProtocols.KIV_WEBVIEW, handler);
  // `topicId=a%2Fb` would be refused as an id on another route; here it belongs to the carried
  // address.
  const action = `${URLProtocols.KIV_WEBVIEW}?url=https://example.com/help?page=1&topicId=a%2Fb#top`;
  UrlRouter.actionToPage(action);
  expect(handler.mock.calls).toEqual([[action]]);
});

test("links wait until somebody has signed in and chosen a clinic, except those to the sign-in page; unknown ones open nothing", () => {
  const { CMS, LOGIN } = URLProtocols;
  for (const url of [CMS, LOGIN]) UrlRouter.ROUTER.set(url, () => createElement("a"));
  const opened: string[] = [];
  const dispatcher = new UrlDispatcher();
  dispatcher.init();
  dispatcher.open(`${CMS}?id=1`);
  // An unknown URL is dropped before `wait`, so it doesn't replace the CMS link already waiting.
  dispatcher.open("kiv://elsewhere");
  dispatcher.connect((url) => opened.push(url));
  expect(opened).toEqual([]);

  dispatcher.open(`${LOGIN}?jumpUrl=x`);
  expect(opened.splice(0)).toEqual([`${LOGIN}?jumpUrl=x`]);
  session.appToken = "token";
  // Signing in retries the waiting link, but without a clinic it goes back to waiting.
  session.loginObserver.next(new LoginEvent(LoginEvent.loginIn));
  expect(opened).toEqual([]);
  session.clinic = {};
  // The second round finds nothing, because the URL is cleared before it is opened.
  for (let times = 0; times < 2; times++) dispatcher.openWaiting();
  expect(opened).toEqual([`${CMS}?id=1`]);
  dispatcher.closeDisposables();
});
