/*
 * Measures the two long stock orders, the check and the stock-in, with many lines and with 20. The
 * check is timed when it opens, when a count is saved and while a remark is typed; the stock-in
 * only while typing.
 */
import { URLProtocols } from "../../src/url-dispatcher/url-protocols";
import { type Measured, median, mostly } from "./figures";
import { atBothSizes, type Size } from "./large-records";
import type { Phone } from "./phone";
import { keyTimes, tapUntil } from "./reactions";

const counts = [1, 2, 3, 4, 5];

const typeRemark = (phone: Phone) => keyTimes(phone, phone.page.getByPlaceholder("请填写").first());

async function countStock(phone: Phone, { check }: Size) {
  await phone.open(URLProtocols.INVENTORY_CHECK_LIST);
  await phone.text(check).waitFor();
  await phone.rest();
  // The order counts as open when its first medicine is shown.
  const open = await tapUntil(phone, check, ".host-text", "药品1");
  await phone.rest();
  const times: number[] = [];
  // Every round enters another number, so the awaited text isn't left from the round before: while
  // 3盒 is awaited, the line still shows 2盒.
  for (const count of counts) {
    await phone.tap("药品2");
    await phone.text("保存").waitFor();
    await phone.page.waitForTimeout(500);
    await phone.page.keyboard.type(String(count));
    times.push(await tapUntil(phone, "保存", ".host-text", `${count}盒`));
  }
  // Lets the requests of the last save end, so that they don't slow down the typing.
  await phone.rest();
  return { open, count: median(times), keys: await typeRemark(phone) };
}

export async function measureStockCheck(phone: Phone): Promise<Measured> {
  const { large, everyday } = await atBothSizes((size) => countStock(phone, size));
  // Opening is judged by the large order and single keys by the small one, while the growth
  // compares both.
  return { checkOpen: large.open, checkGrowth: large.count / everyday.count, checkKey: mostly(everyday.keys) };
}

export async function measureStockIn(phone: Phone): Promise<Measured> {
  const { large, everyday } = await atBothSizes(async ({ supplier }) => {
    await phone.open(URLProtocols.INVENTORY_IN_LIST);
    // Each draft is found by its supplier, whose name differs between the sizes.
    await phone.tap(supplier);
    await phone.text("药品1").waitFor();
    await phone.rest();
    return typeRemark(phone);
  });
  return { stockInGrowth: median(large) / median(everyday), stockInKey: mostly(everyday) };
}
