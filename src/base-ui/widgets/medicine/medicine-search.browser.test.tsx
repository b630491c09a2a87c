/*
 * Draws the medicine search input beside a plain quantity input and checks it in a real browser.
 * Both tests build their page with addPage, which also places TextInputSurfaces and hands out the
 * search input through the shared ref. One test follows the height of the search bar while the
 * focus moves between the two inputs; the other taps found rows and looks at which callbacks ran.
 */
import { View } from "@host";
import { draw, pause } from "@testing/draw";
import { tap } from "@testing/user";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { GoodsInfo } from "@/data/goods/goods-info";
import { NumberKeyboardBuilder } from "../../keyboards/number-keyboard";
import { KivTextInput } from "../../text-input/kiv-text-input";
import { TextInputSurfaces } from "../../text-input/text-input-surfaces";
import { MedicineSearchInput, type MedicineSearchInputProps } from "./medicine-search-input";

const search = createRef<MedicineSearchInput>();
const addPage = (props: MedicineSearchInputProps = {}) =>
  draw(
    <View style={{ flex: 1 }}>
      <KivTextInput placeholder="数量" customKeyboardBuilder={new NumberKeyboardBuilder()} />
      <MedicineSearchInput ref={search} placeholder="输入项目拼音码" {...props} />
      <TextInputSurfaces />
    </View>,
  );

test("the search field is hidden while another input uses the keyboard", async () => {
  addPage();
  const field = page.getByPlaceholder("输入项目拼音码");
  // Climbs three parents from the input to the element whose height collapses, so a wrapper added
  // or removed in between makes this measure the wrong element.
  const bar = () => field.element().parentElement!.parentElement!.parentElement!.clientHeight;
  await userEvent.click(field);
  await pause(100);
  await vi.waitFor(() => expect(bar()).toBeGreaterThan(44));

  await userEvent.click(page.getByPlaceholder("数量"));
  await expect.poll(bar).toBe(0);
  // The bar has no height at this point, so the focus is set through the ref instead of by a
  // click.
  search.current!._textInput!.focus();
  await expect.poll(bar).toBeGreaterThan(44);

  await userEvent.click(page.getByPlaceholder("数量"));
  await expect.poll(bar).toBe(0);
  // Here nothing focuses the search input: the end of the other input's editing must be enough to
  // bring the bar back.
  KivTextInput.focusInput!.blur();
  await expect.poll(bar).toBeGreaterThan(44);
});

test("what isn't in stock can be chosen only where the page allows it", async () => {
  const goods = (name: string) => Object.assign(new GoodsInfo(), { medicineCadn: name });
  const [onSelectItem, onSelectAcuItem] = [vi.fn(), vi.fn()];
  const found = {
    medicineList: [goods("阿莫西林胶囊")],
    medicineNotStockList: [goods("阿奇霉素片")],
    acuPointsList: [{ name: "阿是穴" }],
    onSelectItem,
    onSelectAcuItem,
  };
  addPage(found);
  for (const name of ["阿莫西林胶囊", "阿奇霉素片", "阿是穴"]) await tap(name);
  // Three rows were tapped but just one call is recorded, so the row out of stock and the point
  // didn't react.
  expect(onSelectItem.mock.calls).toEqual([[found.medicineList[0]]]);
  expect(onSelectAcuItem).not.toHaveBeenCalled();

  addPage({ ...found, canCheckWithoutStock: true });
  for (const name of ["阿奇霉素片", "阿是穴"]) await tap(name);
  // The mock still holds the call from the first page, so only the last one is compared.
  expect(onSelectItem).toHaveBeenLastCalledWith(found.medicineNotStockList[0]);
  expect(onSelectAcuItem).toHaveBeenCalledExactlyOnceWith(found.acuPointsList[0]);
});
