/*
 * Runs the same checks against each event in `endings`, which close the open pages as a whole.
 * What has a draft must be saved in the clinic where it was typed, without a question. Entries
 * without a draft must hold the ending back until the user agrees, except in an outage, which only
 * covers the page. Each test starts signed in at the riverside clinic with cleared mocks, and
 * leaves by disposing of the page before signing out.
 */
import { Sessions } from "@service/world/people/sessions";
import { signInAs, signOut } from "@testing/sign-in";
import { answerHttp, developmentService, device, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { openWork } from "@/base-business/open-work";
import { PathUtils } from "@/base-business/path-utils";
import { DialogIndex } from "@/base-ui/dialog/dialog-buttons";
import { DisposableTracker } from "@/common-base-module/disposable";
import { DraftKeeper } from "@/data/drafts/draft-keeper";
import { DraftStore } from "@/data/drafts/draft-store";
import { watchForOutage } from "@/notifications/announcement/outage-watch";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { changeClinic } from "./change-clinic";

const { navigateToPage, asked } = vi.hoisted(() => ({ navigateToPage: vi.fn(), asked: vi.fn() }));
vi.mock("@/base-ui/navigator/kiv-navigator", () => ({ KIVNavigator: { getAllRoutes: () => [{}], navigateToPage } }));
vi.mock("@/base-ui/toast/toast", () => ({ Toast: { show: vi.fn() } }));
vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));
// Only the question is mocked. `DialogIndex` stays the real one, so that the answers given here
// equal those that the code compares with.
vi.mock("@/base-ui/dialog/confirm-dialog", async () => ({
  DialogIndex: (await vi.importActual<any>("@/base-ui/dialog/dialog-buttons")).DialogIndex,
  showQueryDialog: asked,
}));

class Sheet {
  id?: string;
  text?: string;
}
/**
 * `directory` is a function, so the path can be worked out anew after the clinic has changed.
 */
const drafts = new DraftStore({
  record: Sheet,
  idOf: ({ id }) => id,
  directory: () => PathUtils.getInventoryDir(),
});

/** What closes the open pages without asking them one by one. */
const endings = {
  "a refused token": async () => {
    // Ends the session on the service's side only. The client still holds its token and learns of
    // the refusal from the next request, whose error doesn't matter here.
    const sessions = (await developmentService()).world.store(Sessions);
    sessions.end(sessions.require(userCenter.appToken()));
    await ClinicAgent.getClinicList().catchIgnore();
  },
  "a sign-out": () => userCenter.logout(),
  "another employee's sign-in": () => userCenter.loginWithPassword("13800000002", "86", "example"),
  "a change of clinic": async () => {
    // The one ending that leaves the employee signed in at another clinic, which the draft test
    // checks separately.
    const clinics = await ClinicAgent.getClinicList();
    await changeClinic(clinics.find(({ clinicId }) => clinicId === "clinic-lakeside")!);
  },
  "an outage": async () => {
    device.settings.announcementUrl = "https://status.example/clinic.json";
    answerHttp(() => ({ ok: true, status: 200, text: JSON.stringify({ title: "服务故障" }) }));
    // There may be no watch to hand over. If there is one, the page owns it, so it ends with the
    // test.
    const watch = watchForOutage();
    if (watch) page.addDisposable(watch);
  },
};
/**
 * A bare tracker is enough for a page here, since the keeper, the watch and `openWork` only need
 * something that ends them.
 */
const page = new DisposableTracker();
const openedPages = () => navigateToPage.mock.calls.length;

beforeEach(async () => {
  await resetHost();
  await signInAs("manager", "riverside");
  // Comes after the sign-in, so that calls made by signing in don't count as opened pages or
  // questions.
  vi.clearAllMocks();
});
afterEach(async () => {
  // Goes before the sign-out, so that unsaved work of this test no longer has a say in it.
  page.closeDisposables();
  delete device.settings.announcementUrl;
  await signOut();
});

test.each(Object.entries(endings))("%s: what was typed a moment ago is a draft of its clinic", async (_name, end) => {
  const sheet = { id: "sheet" };
  const keeper = new DraftKeeper<Sheet>(
    page,
    () => sheet,
    (draft) => drafts.save(draft),
  );
  Object.assign(sheet, { text: "两盒" });
  // The ending follows at once, with no time for a delayed save: the text survives only if the
  // ending itself gets it written.
  keeper.touch();
  await end();
  await vi.waitFor(() => expect(openedPages()).toBeGreaterThan(0));
  expect(asked).not.toHaveBeenCalled();
  // until the page is gone it may still hear of changes
  if (userCenter.clinic?.clinicId === "clinic-lakeside") {
    // The old page still reports a change after the switch. Flushing it must neither create a
    // draft in the new clinic nor overwrite the one in the old.
    Object.assign(sheet, { text: "in the wrong clinic" });
    keeper.touch();
    await keeper.flush();
  }

  // Looks into both clinics: lakeside must have no draft, and riverside exactly the text typed
  // before the ending.
  await signInAs("manager", "lakeside");
  expect(await drafts.all()).toEqual([]);
  await signInAs("manager", "riverside");
  expect(await drafts.all()).toEqual([{ id: "sheet", text: "两盒" }]);
});

test.each(Object.entries(endings))("%s: entries without a draft aren't lost unasked", async (name, end) => {
  page.addDisposable(openWork.followPage({ hasUnsavedWork: () => true }));
  // The user refuses to leave, so the token must stay the same, and apart from the outage no page
  // may open.
  asked.mockResolvedValue(DialogIndex.negative);
  const token = userCenter.appToken();
  await end();
  if (name === "an outage")
    // the announcement covers the page, which can be used again when the outage is over
    await vi.waitFor(() => expect(navigateToPage.mock.calls[0]?.[1]).toMatchObject({ clearStack: false }));
  else {
    await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce());
    expect(openedPages()).toBe(0);
  }
  expect(userCenter.appToken()).toBe(token);
});

test("whoever looks at unsaved entries after his token was refused signs in again as soon as he has left them", async () => {
  await endings["another employee's sign-in"]();
  let isOpen = true;
  page.addDisposable(openWork.followPage({ hasUnsavedWork: () => isOpen }));
  asked.mockResolvedValue(DialogIndex.negative);
  await endings["a refused token"]();
  await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce());
  // A second refused request while the entries are open must neither sign him out nor ask again.
  await ClinicAgent.getClinicList().catchIgnore();
  expect(userCenter.isLogin()).toBe(true);

  isOpen = false;
  // Nothing is unsaved now, so the next refused request signs him out without a second question.
  await ClinicAgent.getClinicList().catchIgnore();
  await vi.waitFor(() => expect(userCenter.isLogin()).toBe(false));
  expect(asked).toHaveBeenCalledOnce();
});
