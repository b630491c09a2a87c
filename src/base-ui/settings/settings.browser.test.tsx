/*
 * Drives the form rows in a real browser and checks what they report to their owner. The owners
 * here mostly keep passing the same props, which shows that a report alone doesn't change what a
 * row displays.
 */
import { View } from "@host";
import { draw } from "@testing/draw";
import { goBack, quiet, tap } from "@testing/user";
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { ListSettingDateEditItem } from "./list-setting-date-edit-item";
import { ListSettingEditItem } from "./list-setting-edit-item";
import { ListSettingRadiosItem } from "./list-setting-radios-item";
import { RadioBox } from "./radio-box";

test("a date row reports the picked day, and shows the one its owner passes", async () => {
  const told: Date[] = [];
  // Months count from zero, so this is 3 May 2026. The time of 9:30 is there to show that the
  // reported day comes back at midnight.
  const date = new Date(2026, 4, 3, 9, 30);
  const rows = (
    <View>
      <ListSettingDateEditItem title="有效期至" date={date} onChanged={(day) => told.push(day)} />
      <ListSettingDateEditItem title="生产日期" date={date} editable={false} />
    </View>
  );
  const screen = draw(<KIVNavigator initialRoute={{ page: rows }} />);
  // This row is not editable, so the tap must neither open a picker nor report a day.
  await tap("生产日期");
  await tap("有效期至");
  await tap("4日");
  await tap("确定");
  await expect.poll(() => told).toEqual([new Date(2026, 4, 4)]);
  // The owner still passes 3 May, so the row keeps showing it although 4 May was reported.
  expect(screen.textContent).toContain("2026-05-03");

  // Leaving the picker by going back must close its route and add no second report.
  await tap("有效期至");
  await expect.element(page.getByText("确定")).toBeVisible();
  await goBack();
  await expect.poll(() => KIVNavigator.getAllRoutes()).toHaveLength(1);
  expect(told).toHaveLength(1);
});

test("radio buttons report a new choice, and a cleared one where that is allowed", async () => {
  const told: unknown[] = [];
  const tell = (value: unknown) => told.push(value);
  draw(
    <View>
      <ListSettingRadiosItem title="定价方式" options={["固定价格", "进价加成"]} check="固定价格" onChanged={tell} />
      <RadioBox text="阳性" check onChanged={tell} />
      <RadioBox text="阴性" check shouldInverseCheck onChanged={tell} />
      <RadioBox text="未做" enable={false} onChanged={tell} />
    </View>,
  );
  for (const text of ["固定价格", "进价加成", "阳性", "阴性", "未做"]) {
    await quiet();
    (page.getByText(text, { exact: true }).element() as HTMLElement).click();
  }
  // Five taps give two reports: the picked option, the checked box without shouldInverseCheck and
  // the disabled box stay silent.
  expect(told).toEqual(["进价加成", false]);
});

test("an edit row reports each text, and shows one that its owner has scanned", async () => {
  let text = "";
  const show = (content: string) =>
    draw(<ListSettingEditItem title="条形码" content={content} onChanged={(next) => (text = next)} />);
  const input = show("").querySelector("input")!;
  await page.elementLocator(input).fill("690");
  expect(text).toBe("690");
  input.blur();
  // Draws again with new content, as an owner would after a scan. The same input element is
  // checked, so it has to be updated in place.
  show("6901234567892");
  expect(input.value).toBe("6901234567892");
});
