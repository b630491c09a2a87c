/*
 * Opens the client's gallery page by its address and tries three ways to choose goods. After each
 * choice the search page must be gone and the chosen name visible on the gallery.
 */
import { expect, test } from "vitest";
import { App } from "./app";
import { system } from "./system";

test("the gallery's goods pages search the catalogue and hand back what was chosen", async () => {
  const app = await App.of("travellingDoctor");
  await app.page.goto(`${system.address}?action=kiv://debug/ui`);
  await app.tap("项目与药品");

  await app.tap("药品搜索");
  await app.see("请输入要添加的项目名称");
  // Taps the letters one by one on the page's own keys.
  for (const letter of "amxl") await app.tap(letter);
  await app.tap("阿莫西林胶囊");
  await app.page.getByPlaceholder("输入首字母").waitFor({ state: "detached" });
  await app.see("阿莫西林胶囊");

  await app.tap("项目搜索");
  await app.tap("检验");
  await app.tap("血常规");
  await app.page.getByPlaceholder("请输入项目拼音码").waitFor({ state: "detached" });
  await app.see("血常规");

  await app.tap("项目列表");
  await app.see("0种，¥0.00");
  await app.type("输入项目拼音码", "ncg");
  expect(await app.text("完成").count()).toBe(0);
  await app.tap("尿常规");
  // The first digit rules out ¥0.00, so a price must have been added.
  await app.see(/^1种，¥[1-9]/);
  await app.tap("完成");
  await app.text("诊疗项目").waitFor({ state: "detached" });
  await app.see("尿常规");
});
