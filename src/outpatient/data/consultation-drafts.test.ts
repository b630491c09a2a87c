/*
 * Checks who can see a consultation draft and when subscribers hear of changes. Both tests use one
 * manager, and the employee and clinic signed in at the time of a call decide which drafts it
 * works with.
 */
import { signInAs } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { beforeEach, expect, test } from "vitest";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OutpatientDraftManager } from "./consultation-drafts";
import { OutpatientInvoiceDetail } from "./consultation-sheet";

beforeEach(resetHost);

const manager = new OutpatientDraftManager();
/**
 * Each call generates a new draft id, so two drafts for the same name remain separate.
 */
const draft = (name: string) =>
  JsonMapper.deserialize(OutpatientInvoiceDetail, {
    draftId: OutpatientDraftManager.generateDraftId(),
    patient: { name },
    created: "2026-03-01T02:00:00.000Z",
  });
const names = async () => (await manager.getAllDrafts()).map(({ patient }) => patient?.name);

test("a draft belongs to one employee in one clinic, even if it is saved during a clinic switch", async () => {
  await signInAs("travellingDoctor", "riverside");
  const sheet = draft("王芳");
  // Deliberately not awaited: the clinic changes while the save is under way, and the draft must
  // still end up in the clinic where the save began.
  const saving = manager.saveDraft(sheet);
  await signInAs("travellingDoctor", "lakeside");
  await saving;
  expect(await names()).toEqual([]);
  // Another employee in the same clinic must not see the draft either.
  await signInAs("doctor", "riverside");
  expect(await names()).toEqual([]);
  await signInAs("travellingDoctor", "riverside");
  expect(await names()).toEqual(["王芳"]);
  expect(await manager.loadOutpatientDraft(sheet.draftId!)).toEqual(sheet);
});

test("lists are notified of saves if asked for, and of every removed draft", async () => {
  await signInAs("doctor");
  let notices = 0;
  const subscription = manager.observer.subscribe(() => notices++);
  const sheet = draft("王芳");
  await manager.saveDraft(sheet);
  expect(notices).toBe(0);
  await manager.saveDraft(sheet, true);
  await manager.removeDraft(sheet.draftId!);
  // One notice comes from the save with `true` and one from the removal; the first save sent none.
  expect(notices).toBe(2);
  // Loading a removed draft rejects instead of resolving to `undefined`.
  await expect(manager.loadOutpatientDraft(sheet.draftId!)).rejects.toThrow();
  subscription.unsubscribe();
});
