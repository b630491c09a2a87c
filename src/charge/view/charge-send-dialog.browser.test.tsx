/*
 * Opens the confirmation dialog over a first page and checks the amount it answers with: as
 * billed, as bargained, or none after cancelling.
 */
import { Text } from "@host";
import { drawNavigator } from "@testing/draw-navigator";
import { goBack, quiet, tap } from "@testing/user";
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { JsonMapper } from "@/common-base-module/json-mapper";
import type { Bargainer } from "../data/bargaining";
import { ChargeInvoiceDetailData } from "../data/charge-records";
import { ChargeSendDialog } from "./charge-send-dialog";

let employee: Bargainer;
// Vitest hoists this mock above the imports, but `employee` is read only when the dialog asks for
// it, after `send` has set it.
vi.mock("../data/current-bargainer", () => ({ currentBargainer: async () => employee }));

const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
  patient: { name: "王芳" },
  chargeSheetSummary: { afterRoundingDiscountedTotalFee: 100 },
});

/**
 * `isAttention` also decides the binding flag, so 0 stands for a patient who neither follows nor
 * is bound.
 */
function send(bargainSwitch: number, isAttention = 1) {
  employee = { chargeConfig: { bargainSwitch } };
  const screen = drawNavigator(<Text>first page</Text>, "first");
  return { screen, answer: ChargeSendDialog.show({ needPay: "95.5", isAttention }, sheet, isAttention === 1) };
}

test("the bill goes out as it is, or as the cashier bargained it", async () => {
  const { screen, answer } = send(1);
  await tap("议价");
  await page.getByRole("textbox").first().fill("90");
  // Going back closes the price dialog without an answer, so the typed 90 is dropped and 95.50
  // stays.
  await goBack();
  await expect.poll(() => screen.textContent).not.toContain("整单议价");
  expect(screen.textContent).toContain("95.50");

  await tap("议价");
  await page.getByRole("textbox").first().fill("90");
  await quiet();
  // Both dialogs have a button with this text; the last one belongs to the price dialog on top.
  await page.getByText("确定", { exact: true }).last().click();
  await expect.poll(() => screen.textContent).not.toContain("整单议价");
  await tap("确定");
  expect(await answer).toBe(90);
});

test("who may not bargain sends the service's amount", async () => {
  const { screen, answer } = send(0, 0);
  await expect.poll(() => screen.textContent).toContain("收不到账单");
  expect(screen.textContent).not.toContain("议价");
  await tap("确定");
  // `needPay` is the text "95.5" and comes back as a number.
  expect(await answer).toBe(95.5);
});

test("a cancelled bill has no amount", async () => {
  const { answer } = send(1);
  await tap("取消");
  expect(await answer).toBeUndefined();
});
