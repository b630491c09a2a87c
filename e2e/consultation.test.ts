/*
 * Opens a patient's sheet by its address, as from a message, and follows the visit until it has
 * ended. Opening the same address again shows that the record was stored and that the sheet can
 * now only be reopened through "修改".
 */
import { signIn } from "@service/testing";
import { expect, test } from "vitest";
import { App } from "./app";
import { system } from "./system";

/** The URL of a patient's sheet of today, as it would be in a message. */
async function sheetAddress(patient: string): Promise<string> {
  // Asks the service directly as the doctor. The patient must be among the first 20 rows,
  // otherwise `find` gives undefined and the next line throws.
  const { result } = await signIn(system.service, "doctor").get("outpatients?keyword=&offset=0&limit=20&tab=0");
  const { id } = result.find((row: { patient: { name: string } }) => row.patient.name === patient);
  return `${system.address}?action=${encodeURIComponent(`kiv://outpatient/sheet?id=${id}`)}`;
}

test("a doctor writes the record of a waiting patient and ends the visit", async () => {
  const app = await App.of("doctor");
  const address = await sheetAddress("张伟");
  await app.page.goto(address);
  await app.see("接诊");
  await app.tap("完成接诊");
  await app.told("请填写诊断");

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
  await app.text("完成接诊").waitFor({ state: "detached" });

  await app.page.goto(address);
  await app.see("门诊单");
  await app.see("腰痛3天");
  // `count` doesn't wait, so the texts above must be seen first.
  expect(await app.page.getByText("完成接诊").count()).toBe(0);
  await app.tap("修改");
  await app.see("编辑门诊单");
});
