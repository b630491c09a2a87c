/*
 * Covers a doctor's visit with an interruption, and the handover of a waiting patient. In the
 * first test the record is left half written, has to come back as a draft, and is then completed
 * with a treatment and a template's items. The second changes doctor and fee before anyone has
 * begun the visit.
 */
import { expect, test } from "vitest";
import { App } from "./app";

test("a doctor takes a patient from the queue, is called away, comes back and ends the visit", async () => {
  const app = await App.of("doctor");
  await app.tap("门诊");
  await app.see("张伟");
  const endedVisits = () => app.page.getByText("已诊", { exact: true }).count();
  const endedBefore = await endedVisits();
  await app.tap("张伟");
  // Opens a field of the record, fills its input and waits until the text stands in the record.
  const write = async (field: string, text: string) => {
    await app.tap(field);
    await app.type(`请输入${field}`, text);
    await app.tap("确定");
    await app.see(text);
  };
  await write("主诉", "腰痛3天");
  // Leaving without finishing has to keep what was written, as a draft.
  await app.back();
  await app.see("草稿");
  await app.tap("张伟");
  await app.see("腰痛3天");
  await write("诊断", "腰肌劳损");
  await app.tap("添加");
  await app.tap("诊疗项目");
  await app.type("添加项目", "针刺");
  await app.tap("针刺治疗");
  await app.tap("诊疗模板");
  await app.type("请输入模版名称", "发热");
  await app.tap("发热检查");
  await app.tap("使用模板");
  await app.see("血常规");
  await app.tap("完成");
  await app.see("¥130.00");
  await app.tap("完成接诊");
  await app.told("接诊完成");
  // Compared with the count from before, since the queue may hold ended visits already.
  await expect.poll(endedVisits).toBe(endedBefore + 1);
  await app.page.getByText("草稿").last().waitFor({ state: "detached" });
});

test("a waiting patient is handed over to another dentist", async () => {
  const app = await App.of("dentist");
  await app.tap("暂不需要");
  await app.tap("门诊");
  await app.tapIcon("更改状态");
  await app.tap("更换医生");
  await app.tap("医生");
  // The focus picks the right one among inputs with the same placeholder.
  await app.page.locator('input[placeholder="输入医生名称"]:focus').fill("FZ");
  await app.tap("方哲");
  await app.see("就诊时间");
  await app.tap("咨询师");
  await app.type("输入咨询师名称", "nobody");
  await app.tap("取消");
  await app.see("¥10");
  await app.tap("确定");
  await app.see("号，方哲");
});
