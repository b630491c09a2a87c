/*
 * Checks that the mark for low stock and the bubble with operations wait until the keyboard is
 * gone. Each test focuses the quantity input first, so that there is a keyboard to close. The page
 * sits in a KIVNavigator, whose routes tell whether the bubble is still open.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { tap } from "@testing/user";
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { StockInfo } from "@/data/goods/goods-stock";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { KivTextInput } from "../../text-input/kiv-text-input";
import { StockNotEnoughTextView, type StockNotEnoughTextViewProps } from "./stock-not-enough-text-view";

const mark = createRef<StockNotEnoughTextView>();
const line = (props: StockNotEnoughTextViewProps) =>
  draw(
    <KIVNavigator
      initialRoute={{
        page: (
          <View style={{ flex: 1, padding: 100 }}>
            <KivTextInput placeholder="数量" />
            <StockNotEnoughTextView ref={mark} {...props} />
          </View>
        ),
      }}
    />,
  );

test("a mark for low stock opens its explanation after the keyboard has closed", async () => {
  line({ goodsStock: new StockInfo(false, "库存不足，剩余2盒") });
  await userEvent.click(page.getByPlaceholder("数量"));
  await tap("库存不足");
  expect(KivTextInput.focusInput).toBeUndefined();
  await expect.element(page.getByText("库存不足，剩余2盒")).toBeVisible();
});

test("the operations for a line open after the keyboard has closed; a tap runs one and closes them", async () => {
  const [remove, busy] = [vi.fn(), vi.fn()];
  const operations = [
    { text: "备注", handleClick: () => {} },
    { text: "删除", handleClick: remove },
  ];
  line({ goodsStock: new StockInfo(true), hasOtherOperate: true, tipContent: operations });
  await userEvent.click(page.getByPlaceholder("数量"));
  // Not awaited yet: the blur and the first callback happen before the method first waits, and the
  // next line checks just that moment.
  const shown = mark.current!.showOperateTip(busy);
  expect([KivTextInput.focusInput, busy.mock.calls]).toEqual([undefined, [[true]]]);
  await shown;
  expect(busy.mock.calls).toEqual([[true], [false]]);

  await tap("删除");
  expect(remove).toHaveBeenCalledOnce();
  // Only the initial page is left, so the tap closed the bubble by itself.
  await expect.poll(() => KIVNavigator.getAllRoutes().length).toBe(1);
  // Hiding once more, with the bubble already closed, must not fail.
  await mark.current!._hideTips();
});
