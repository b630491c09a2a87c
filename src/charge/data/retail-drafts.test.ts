/*
 * Exercises a draft manager against stored files, signed in as a test employee. The tests share
 * the variable `manager`, which `restart` replaces; `names` reads the variable when it is called,
 * so it asks the manager that is current then. Before each test the sign-in comes first, then a
 * new manager, then the removal of leftover drafts, because both listing and removing work on the
 * signed-in employee's drafts.
 */
import { signInAs } from "@testing/sign-in";
import { beforeEach, expect, test } from "vitest";
import { PathUtils } from "@/base-business/path-utils";
import { FileUtils } from "@/common-base-module/file-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ChargeInvoiceDetailData } from "./charge-records";
import { DirectChargeDraftEventDelete, DirectChargeDraftEventUpdate, DirectChargeDraftManager } from "./retail-drafts";

let manager: DirectChargeDraftManager;
/**
 * Each manager builds its own `DraftStore`, so a draft that is found after this call didn't come
 * from the former manager's store object.
 */
const restart = () => {
  manager = new DirectChargeDraftManager();
};
const names = async () => (await manager.getAllDrafts()).map(({ patient }) => patient?.name);

function draftOf(name: string): ChargeInvoiceDetailData {
  const sheet = DirectChargeDraftManager.createDraft();
  sheet.patient!.name = name;
  return sheet;
}

beforeEach(async () => {
  await signInAs("cashier", "riverside");
  restart();
  // Drafts outlive a manager, so those of a preceding test would otherwise appear in the lists
  // expected below.
  for (const { localDraftId } of await manager.getAllDrafts()) await manager.removeDraft(localDraftId!);
});

test("a draft is restored after a restart, with keys for its forms and lines", async () => {
  const sheet = JsonMapper.deserialize(ChargeInvoiceDetailData, {
    ...draftOf("王芳"),
    chargeForms: [{ keyId: "kept", chargeFormItems: [{ name: "创可贴", unitCount: 2, fromService: "stays" }] }],
  });
  const saved = manager.saveDraft(sheet);
  // The save is still pending here. That 王芳 is loaded later shows that a save takes the sheet as
  // it was at the call.
  sheet.patient!.name = "changed after saving";
  await saved;
  restart();

  const loaded = await manager.loadDraftChargeDetailData(sheet.localDraftId!);
  expect(loaded).toMatchObject({ isLocalDraft: true, patient: { name: "王芳" } });
  expect(loaded.chargeForms).toMatchObject([
    { keyId: "kept", chargeFormItems: [{ keyId: expect.stringMatching(/^\w{32}$/), fromService: "stays" }] },
  ]);
  expect(await names()).toEqual(["王芳"]);
});

test("the list contains each draft once, last saved first, even if saves overlap", async () => {
  const [first, second] = [draftOf("甲"), draftOf("乙")];
  // None of the three saves is awaited, yet the list must reflect them all. Saving 甲 and then 乙
  // puts 乙 in front; saving the first draft again moves it ahead under its new name instead of
  // adding a third entry.
  void manager.saveDraft(first);
  void manager.saveDraft(second);
  first.patient!.name = "甲二";
  void manager.saveDraft(first);
  expect(await names()).toEqual(["甲二", "乙"]);

  await manager.removeDraft(first.localDraftId!);
  await expect(manager.loadDraftChargeDetailData(first.localDraftId!)).rejects.toThrow();
  restart();
  expect(await names()).toEqual(["乙"]);
});

test("each employee has his own drafts in each clinic", async () => {
  const saved = manager.saveDraft(draftOf("王芳"));
  await signInAs("manager", "riverside");
  // The save began as the cashier but is only awaited after the manager has signed in. It must
  // still end up among the cashier's drafts.
  await saved;
  expect(await names()).toEqual([]);
  await signInAs("cashier", "riverside");
  expect(await names()).toEqual(["王芳"]);
});

test("listeners are told which draft was saved or removed", async () => {
  const heard: unknown[] = [];
  // A `Subject` doesn't replay former events, so the subscription has to come before the save.
  manager.changeListener.subscribe((event) => heard.push(event));
  const draft = draftOf("王芳");
  const id = draft.localDraftId!;
  await manager.saveDraft(draft);
  await manager.removeDraft(id);
  expect(heard).toEqual([new DirectChargeDraftEventUpdate(id), new DirectChargeDraftEventDelete(id)]);
});

test("a damaged index rejects when read, and is replaced by the next save", async () => {
  await FileUtils.writeAsString(`${await PathUtils.getChargeInvoiceDir()}/index.json`, "{");
  // The manager from `beforeEach` has already listed its drafts. A new one has to read the index
  // that was just overwritten, and a lone "{" can't be parsed as JSON.
  restart();
  await expect(manager.getAllDrafts()).rejects.toThrow(SyntaxError);
  await manager.saveDraft(draftOf("王芳"));
  expect(await names()).toEqual(["王芳"]);
});
