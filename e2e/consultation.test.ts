import { expect, test } from "vitest";
import { App } from "./app";
import { system } from "./system";

/** The URL of a patient's sheet of today, as it would be in a message. */
async function sheetAddress(app: App, patient: string): Promise<string> {
  const request = await app.page.waitForRequest((sent) => !!sent.headers()["x-app-token"]);
  const reply = await app.page.request.get(
    `${system.address}api/v2/mobile/outpatients?keyword=&offset=0&limit=20&tab=0`,
    {
      headers: { "x-app-token": request.headers()["x-app-token"]! },
    },
  );
  const rows: { id: string; patient: { name: string } }[] = (await reply.json()).data.result;
  const { id } = rows.find((row) => row.patient.name === patient)!;
  return `${system.address}?action=${encodeURIComponent(`kiv://outpatient/sheet?id=${id}`)}`;
}

test("a doctor writes the record of a waiting patient and ends the visit", async () => {
  const app = await App.open();
  const [address] = await Promise.all([sheetAddress(app, "张伟"), app.signIn("doctor")]);
  await app.page.goto(address);
  await app.see("接诊");
  await app.tap("完成接诊");
  await app.see("请填写诊断");

  await app.tap("主诉");
  await app.tap("腰痛");
  await app.tap("3天");
  await app.tap("确定");
  await app.see("腰痛3天");
  await app.tap("诊断");
  await app.type("请输入诊断", "腰肌劳损");
  await app.tap("确定");
  await app.see("腰肌劳损");
  await app.tap("完成接诊");
  await app.see("快速接诊");

  await app.page.goto(address);
  await app.see("门诊单");
  await app.see("腰痛3天");
  expect(await app.page.getByText("完成接诊").count()).toBe(0);
  await app.tap("修改");
  await app.see("编辑门诊单");
});
