import { expect, test } from "vitest";
import { App } from "./app";

test("a doctor takes a patient from the queue, is called away, comes back and ends the visit", async () => {
  const app = await App.open();
  await app.signIn("doctor");
  await app.tap("门诊");
  await app.tap("张伟");
  const write = async (field: string, text: string) => {
    await app.tap(field);
    await app.type(`请输入${field}`, text);
    await app.tap("确定");
    await app.see(text);
  };
  await write("主诉", "腰痛3天");
  await app.back();
  await app.see("草稿");
  await app.tap("张伟");
  await app.see("腰痛3天");
  await write("诊断", "腰肌劳损");
  await app.tap("完成接诊");
  await app.see("接诊完成");
  // one more than before
  await expect.poll(() => app.page.getByText("已诊", { exact: true }).count()).toBe(4);
  expect(await app.page.getByText("草稿").count()).toBe(0);
});
