/*
 * Runs the picker in a real browser, from the sheet with the two sources to the click on the file
 * input.
 */
import { View } from "@host";
import { draw, labelled } from "@testing/draw";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ImagePicker } from "./image-picker";

// simulated, because browsers only open the picker right after a tap, and here the sheet is closed first
test("the source chosen on the sheet opens the device's own picker", async () => {
  draw(<KIVNavigator initialRoute={{ page: <View /> }} />);
  // Answers each click with a cancel event, so the pick ends without a picture and the result is
  // undefined.
  const open = vi.spyOn(HTMLInputElement.prototype, "click").mockImplementation(function (this: HTMLInputElement) {
    this.dispatchEvent(new Event("cancel"));
  });
  const result = ImagePicker.pickImageAndUpload(undefined, "clinic/im");
  await expect.element(page.getByText("拍照")).toBeVisible();
  await userEvent.click(labelled("拍照"));
  expect(await result).toBeUndefined();
  // The contexts are the inputs that were clicked: exactly one, asking for the rear camera.
  const inputs = open.mock.contexts as HTMLInputElement[];
  expect(inputs.map((input) => input.getAttribute("capture"))).toEqual(["environment"]);
});
