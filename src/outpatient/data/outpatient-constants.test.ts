/*
 * Checks where the outpatient files are put, by clinic or by chain, and what happens when a folder
 * can't be created. Each test signs in itself, and paths are compared with one another instead of
 * with fixed text.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { answerCall, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test } from "vitest";
import { FileUtils } from "@/common-base-module/file-utils";
import { OutpatientConst } from "./outpatient-constants";

beforeEach(resetHost);
afterEach(signOut);

test("drafts are stored in the clinic's folder and chats in the chain's, and the folders are created", async () => {
  await signInAs("doctor");
  const clinicDir = await OutpatientConst.getOutpatientDir();
  expect(await OutpatientConst.getDraftFile("d1")).toBe(`${clinicDir}/d1.dat`);
  expect(await OutpatientConst.getSearchHistoryFile(3)).toBe(`${clinicDir}/history/history_3.dat`);

  const chats = await OutpatientConst.getChatDir();
  // The chain's folder is derived from the chat folder, which lies directly in it.
  const chainDir = chats.replace(/\/chat$/, "");
  expect(chainDir).not.toBe(clinicDir);
  expect(await OutpatientConst.getDraftFile("d1", false)).toBe(`${chainDir}/d1.dat`);
  expect(await OutpatientConst.getChatConversionDetailDir()).toBe(`${chats}/conversionDetail`);
  const sounds = await OutpatientConst.getChatAudioResCacheDir("s1");
  expect(sounds).toBe(`${chats}/s1/res/audio`);
  // Asking for a path is enough to create its folder, including the nested ones.
  for (const dir of [`${clinicDir}/history`, sounds]) expect(await FileUtils.fileExists(dir)).toBe(true);
});

test("if the folder for drafts can't be created, drafts have no file", async () => {
  await signInAs("doctor");
  // Called while folders can still be created, so that the failure set up next hits the draft
  // folder.
  await OutpatientConst.getOutpatientDir();
  answerCall("Files", "createDirectory", () => {
    throw new Error("disk full");
  });
  expect(await OutpatientConst.getDraftFile("d1")).toBeUndefined();
});
