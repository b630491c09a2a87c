/*
 * Opens five detail pages and reports with replies whose simple members are mostly null, and
 * checks that no technical text appears. The ids are fetched from the service first, then a route
 * rewrites the replies to the browser, and each page is loaded by its action link.
 */
import { signIn } from "@service/testing";
import { expect, test } from "vitest";
import { URLProtocols } from "../src/url-dispatcher/url-protocols";
import { App } from "./app";
import { system } from "./system";

/** Keeps only the ids in a reply. All other simple members become null. */
function idsOf(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(idsOf);
  // Simple values that get here are members with an id's name, or elements of an array, and both
  // stay as they are.
  if (typeof value !== "object" || value === null) return value;
  // From { patientId: 7, name: "x", items: [{ id: 1, count: 2 }] } come patientId 7, name null,
  // and one item with id 1 and count null.
  const kept = ([key, member]: [string, unknown]) => [key, /id$/i.test(key) || isRecord(member) ? idsOf(member) : null];
  return Object.fromEntries(Object.entries(value).map(kept));
}
/**
 * True for arrays too, so that lists are descended into and keep their length.
 */
const isRecord = (value: unknown) => typeof value === "object" && value !== null;

// requests for the signed-in employee and his rights, without which no page opens
const ground = /usercenter|employees\/me|config|property|deviceLogin|data-permission/;

test("sheets and reports show what is there when a service leaves members out", async () => {
  const app = await App.of("manager");
  const manager = signIn(system.service, "manager");
  // The list has to end in "?" or "&", because the paging parameters are appended directly.
  const firstId = async (list: string) => {
    const { result, rows } = await manager.get(`${list}keyword=&offset=0&limit=1`);
    return (result ?? rows)[0].id;
  };
  const { CHARGE_SHEET, DRUG_INVOICE, INVENTORY_IN_DETAIL, OUTPATIENT_SHEET, STAT_SUMMARY } = URLProtocols;
  const pages = [
    [`${OUTPATIENT_SHEET}?id=${await firstId("outpatients?tab=0&")}`, "完成接诊"],
    [`${CHARGE_SHEET}?chargeId=${await firstId("charge?tab=0&")}`, "门诊收费单"],
    [`${DRUG_INVOICE}?id=${await firstId("pharmacy/dispensings?")}`, "发药单"],
    [`${INVENTORY_IN_DETAIL}?orderId=${await firstId("goods/stocks/in/orders?")}`, "入库药品"],
    [STAT_SUMMARY, "门店收入"],
  ] as const;
  await app.page.route("**/api/v2/mobile/**", async (route) => {
    if (ground.test(route.request().url())) return route.continue();
    const response = await route.fetch();
    const json = await response.json();
    // Only the data of a successful reply is thinned out. The members around it and failed replies
    // pass unchanged.
    await route.fulfill({ response, json: response.ok() ? { ...json, data: idsOf(json.data) } : json });
  });
  for (const [action, text] of pages) {
    await app.page.goto(`${system.address}?action=${encodeURIComponent(action)}`);
    await app.see(text);
    // Replies that come late could still put a wrong text on the page after its heading is there.
    await app.page.waitForLoadState("networkidle");
    expect(await app.page.innerText("body"), action).not.toMatch(/undefined|NaN|\bnull\b|显示出错|操作未完成/);
  }
});
