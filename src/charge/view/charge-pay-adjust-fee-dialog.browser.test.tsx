/*
 * Drives the price dialog in a browser through its two fields and its buttons, and compares the
 * shown difference and the final answer.
 */
import { Text } from "@host";
import { drawNavigator } from "@testing/draw-navigator";
import { tap } from "@testing/user";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { ChargePayAdjustFeeDialog } from "./charge-pay-adjust-fee-dialog";

/**
 * Positions among the text boxes: the price field is drawn before the discount field.
 */
const fields = { price: 0, discount: 1 };
const field = (name: keyof typeof fields) => page.getByRole("textbox").nth(fields[name]);

/** Opens the dialog for a sheet of 200 yuan that costs 195 now. */
function adjust(): { screen: HTMLElement; answer: Promise<number | undefined> } {
  const screen = drawNavigator(<Text>first page</Text>, "first");
  const answer = ChargePayAdjustFeeDialog.show({ receivableSrcPrice: 200, currentPrice: 195, inputAutoFocus: true });
  return { screen, answer };
}

test("a discount is taken off the price, and a typed price replaces both", async () => {
  const { screen, answer } = adjust();
  await expect.element(field("price")).toHaveValue("195.00");
  expect(screen.textContent).toContain("−5.00");

  // 90 % of the current 195 is 175.50; the original 200 isn't the base.
  await field("discount").fill("90");
  await expect.element(field("price")).toHaveValue("175.50");
  // Typing a price drops the discount, so 210 stands as it is, 10 above the 200 of the sheet.
  await field("price").fill("210");
  await expect.poll(() => screen.textContent).toContain("+10.00");
  await expect.element(field("discount")).toHaveValue("");
  await tap("确定");
  expect(await answer).toBe(210);
});

test("without a price there is nothing to confirm; the old price comes back, or stays when the cashier cancels", async () => {
  const { screen, answer } = adjust();
  await field("price").fill("");
  // The button has no handler without a price, so the title must still be there afterwards.
  await tap("确定");
  expect(screen.textContent).toContain("整单议价");
  await tap("恢复原价");
  await expect.element(field("price")).toHaveValue("200.00");
  await tap("取消");
  expect(await answer).toBeUndefined();
});
