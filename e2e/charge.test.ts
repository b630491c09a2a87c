import { inject, test } from "vitest";
import { App } from "./app";

/** On the paper that today's patient brings from the doctor. */
async function visitNumber(app: App, patient: string): Promise<string> {
  const request = await app.page.waitForRequest((sent) => !!sent.headers()["x-app-token"]);
  const reply = await app.page.request.get(`${inject("address")}api/v2/mobile/charge?tab=0&limit=100`, {
    headers: { "x-app-token": request.headers()["x-app-token"]! },
  });
  const rows: { patientOrderNo?: string; patient?: { name: string } }[] = (await reply.json()).data.result;
  return rows.find((row) => row.patient?.name === patient)!.patientOrderNo!;
}

test("a cashier scans the number of a visit, and the patient doesn't want all that was ordered", async () => {
  const app = await App.open();
  const [no] = await Promise.all([visitNumber(app, "何美玲"), app.signIn("cashier")]);
  await app.page.getByLabel("扫码").click();
  await app.type("输入编码", no);
  await app.tap("确定");
  await app.tap("收费单");
  await app.see("银卡会员折扣");
  await app.see("490.83");

  await app.tap("针刺治疗");
  await app.see("110.83");
  await app.tap("改剂数");
  await app.tap("3");
  await app.tap("确定");
  await app.see("8味，3剂");
  await app.see("56.07");

  await app.back();
  await app.see("确认退出编辑吗？");
  await app.tap("确认");
  await app.see("苏晓雯");
});
