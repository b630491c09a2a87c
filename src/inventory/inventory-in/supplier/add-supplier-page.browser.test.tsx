/*
 * Tests in a browser that a contact number which is too short shows its error once the keyboard
 * closes.
 */
import { draw } from "@testing/draw";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { keyboardListener } from "@/base-business/native/keyboard-listener";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { emitHostEvent } from "../../../../host/modules/events";
import { AddSupplierPage } from "./add-supplier-page";

test("a contact number is checked when the keyboard is put away", async () => {
  draw(<KIVNavigator initialRoute={{ page: <AddSupplierPage pharmacyType={undefined} /> }} />);
  // The fourth text box is the contact number, and four digits are one too few.
  await page.getByRole("textbox").nth(3).fill("1234");
  // The keyboard must count as open first, or there is no closing to react to.
  await expect.poll(() => keyboardListener.value.visible).toBe(true);
  emitHostEvent("keyboardVisibleChanged", { visible: false, keyboardHeight: 0 });
  await expect.element(page.getByText("请输入正确格式的联系方式").first()).toBeVisible();
});
