/*
 * Signs in, leaves a chat, a draft and a log line with a patient's name, signs out and checks what
 * is left.
 */
import { signInAs } from "@testing/sign-in";
import { expect, test } from "vitest";
import { FileUtils } from "@/common-base-module/file-utils";
import { LogLevel, LogUtils } from "@/common-base-module/log";
import { OutpatientConst } from "@/outpatient/data/outpatient-constants";
import { userCenter } from "@/user-center/user-center";
import { removeTracesAtSignOut } from "./sign-out-traces";

test("whoever finds a signed-out phone reads no chats and no log, but the employee finds his drafts again", async () => {
  // Must come before the sign-out, because it only registers listeners.
  removeTracesAtSignOut();
  await signInAs("doctor");
  LogUtils.setLogLevel(LogLevel.DEBUG, true);
  const chat = `${await OutpatientConst.getChatCacheDir("c1")}/messageList.dat`;
  const draft = (await OutpatientConst.getDraftFile("d1"))!;
  for (const file of [chat, draft]) await FileUtils.writeAsString(file, "吴桂芳");

  await userCenter.logout();
  // Written after the sign-out, which has raised the level from debug to warning.
  LogUtils.d("吴桂芳");
  expect(LogUtils.dumpLogs()).not.toContain("吴桂芳");
  // Polled because the sign-out does not wait for the deletion.
  await expect.poll(() => FileUtils.fileExists(chat)).toBe(false);
  expect(await FileUtils.fileExists(draft)).toBe(true);
});
