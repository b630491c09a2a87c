/*
 * Checks that a saved draft belongs to one clinic, survives a change of clinic and is gone after
 * removal. The clinic changes are played by signing in and emitting on the user center's observer,
 * to which the manager listens.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { firstValueFrom } from "rxjs";
import { afterEach, expect, test } from "vitest";
import { PathUtils } from "@/base-business/path-utils";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { userCenter } from "@/user-center/user-center";
import { InventoryDraftManager } from "./inventory-draft-manager";
import { InventoryDraft } from "./stock-in-drafts";

const drafts = InventoryDraftManager.instance;
afterEach(signOut);

async function draftIn(clinic: "riverside" | "lakeside"): Promise<InventoryDraft | undefined> {
  await signInAs("manager", clinic);
  // The wait has to begin before the change is emitted: a Subject doesn't replay, so a later
  // subscriber would miss the announcement.
  const announced = firstValueFrom(drafts.draftChangeObserver);
  userCenter.sClinicChangeObserver.next(userCenter.clinic);
  return (await announced).draft;
}

test("a clinic finds its own draft again until it is removed; a damaged file is no draft", async () => {
  expect(await draftIn("riverside")).toBeUndefined();
  const expiredTime = new Date(2028, 0, 31);
  await drafts.saveDraft(JsonMapper.deserialize(InventoryDraft, { medicines: [{ useCount: 3, expiredTime }] }));
  expect(await draftIn("lakeside")).toBeUndefined();
  const found = await draftIn("riverside");
  // The date went through the file as text and has to come back as a Date.
  expect(found?.medicines).toMatchObject([{ useCount: 3, expiredTime }]);
  // `toBe` asks for the very same object: a second load is answered from memory.
  expect(await drafts.loadDraft()).toBe(found);

  await drafts.removeDraft();
  expect(await drafts.loadDraft()).toBeUndefined();
  await FileUtils.writeAsString(`${await PathUtils.getInventoryDir()}/draft.json`, "{");
  expect(await drafts.loadDraft()).toBeUndefined();
});
