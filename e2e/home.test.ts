/*
 * Checks the home page from three sides: which tiles a role gets, when the back key leaves the
 * application, and where a scanned number leads. The cases run against example people, so the
 * expected tiles and the visit's number follow from that data.
 */
import { exampleStays } from "@service/world/patients/example-hospital-stays";
import type { PersonKey } from "@service/world/people/example-people";
import { format, subDays } from "date-fns";
import { expect, test } from "vitest";
import { App } from "./app";

/**
 * The order matters: the tiles found are compared in this order, so the expected lists below have
 * to keep it.
 */
const tiles = ["门诊", "护士站", "挂号", "收费", "药房", "库存", "统计", "快速接诊", "零售收费", "盘点任务"];

test.each<[PersonKey, string[]]>([
  ["doctor", ["门诊", "挂号", "统计", "快速接诊"]],
  ["cashier", ["挂号", "收费", "零售收费"]],
  ["stockKeeper", ["库存", "盘点任务"]],
  ["manager", tiles],
  ["shopkeeper", ["收费", "药房", "库存", "统计", "零售收费", "盘点任务"]],
])("the home page offers the %s what belongs to the work", async (person, expected) => {
  const app = await App.of(person);
  // Counting doesn't wait for anything, so the page must have shown its first expected tile
  // before.
  await app.text(expected[0]!).waitFor();
  const shown = await Promise.all(tiles.map((tile) => app.page.getByText(tile, { exact: true }).count()));
  // A count of 0 drops the tile, so a tile too many fails the test just as a missing one does.
  expect(tiles.filter((_, index) => shown[index])).toEqual(expected);
});

test("two back presses leave the application, unless they are one or lie far apart", async () => {
  const app = await App.of("cashier");
  // the times of the events are set, so that the pauses are exact even on a busy machine
  let time = Date.now();
  const press = async (...pauses: number[]) => {
    await app.page.evaluate(() => {
      globalThis.appeared = [];
    });
    for (const pause of pauses) {
      time += pause;
      await app.page.waitForTimeout(pause);
      await app.page.evaluate((now) => {
        // Only Date.now is replaced; other members still come from the real Date.
        globalThis.Date = new Proxy(Date, {
          get: (date, name) => (name === "now" ? () => now : Reflect.get(date, name)),
        });
        performance.now = () => now;
        window.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" }));
        // The own property hid the built-in method, and deleting it brings that back.
        Reflect.deleteProperty(performance, "now");
      }, time);
    }
  };
  // The presses come at 0, 200, 2900 and 3900 ms. 200 ms apart they count as one and bring the
  // hint, 2700 ms is too long a pause and brings it again, and 1000 ms leaves.
  await press(0, 200);
  await app.told("再按一次退出应用");
  await press(2700);
  await app.told("再按一次退出应用");
  await app.see("苏晓雯");
  await press(1000);
  await app.page.getByText("苏晓雯").waitFor({ state: "detached" });
});

test("a scanned number opens its visit; any other text says why not, and another scan can follow", async () => {
  // The example counts days from today, with the past negative: -3 gives subDays(today, 3), the
  // date three days ago.
  const no = `${format(subDays(new Date(), -exampleStays[0]!.registered), "yyyyMMdd")}0001`;
  const app = await App.of("travellingDoctor");
  const scan = async (text: string) => {
    await app.type("输入编码", text);
    await app.tap("确定");
  };
  await app.page.getByLabel("扫码").click();
  await scan("https://example.com/?a=1&b=2");
  await app.see("就诊单不存在");
  await app.tap("重新扫码");
  await scan(no);
  await app.see(/滨江诊所的就诊单/);
  await app.back();

  await app.switchClinic("青禾中医滨江诊所", "滨江诊所");
  await app.page.getByLabel("扫码").last().click();
  // The same number that only named the other clinic before opens the visit now that this clinic
  // is the current one.
  await scan(no);
  await app.see("吴桂芳");
  await app.tap("收费单");
  await app.see(/没有查看收费单的权限/);
  await app.back();
  await app.text("滨江诊所").waitFor();
});
