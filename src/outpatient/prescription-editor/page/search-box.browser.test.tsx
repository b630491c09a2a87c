/*
 * Runs the search field in a real browser, with one medicine as the answer to every search. The
 * test follows the results as they appear, go away with the text or the back action, return with
 * the focus and end with a choice.
 */
import { View } from "@host";
import { drawNavigator } from "@testing/draw-navigator";
import { tap } from "@testing/user";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { GoodsInfo } from "@/data/goods/goods-info";
import { MedicineSearchView } from "./medicine-search-view";

test("search results are shown while the field has a text, and going back closes them first", async () => {
  const view = createRef<MedicineSearchView>();
  const goods = Object.assign(new GoodsInfo(), { id: "1", medicineCadn: "阿莫西林胶囊" });
  // Returns what the field holds at the moment of the call, so that the last line can prove it was
  // cleared before the choice was reported.
  const chosen = vi.fn(() => view.current?.searchInput?.value);
  drawNavigator(
    <View style={{ flex: 1, justifyContent: "flex-end" }}>
      <MedicineSearchView ref={view} search={async () => [goods]} canCheckWithoutStock onChange={chosen} />
    </View>,
  );
  const field = page.getByPlaceholder("输入首字母");
  const found = page.getByText("阿莫西林胶囊");
  await userEvent.click(field);
  await userEvent.keyboard("am");
  await expect.element(found).toBeVisible();
  // Deletes both letters, and an empty field has no results.
  await userEvent.keyboard("{Backspace}{Backspace}");
  await expect.element(found).not.toBeInTheDocument();

  await userEvent.keyboard("am");
  await expect.element(found).toBeVisible();
  // Takes away the results but not the page below them.
  KIVNavigator.pop();
  await expect.element(found).not.toBeInTheDocument();
  // the text and its results are kept when the focus comes back
  view.current!.searchInput!.blur();
  view.current!.searchInput!.focus();
  await tap("阿莫西林胶囊");
  await expect.element(found).not.toBeInTheDocument();
  expect(chosen).toHaveBeenCalledExactlyOnceWith(goods);
  expect(chosen).toHaveReturnedWith("");
});
