/*
 * Drives `RevisitInvoicePageBloc` through its request methods, with spies on the dialogs, the
 * option sheet and the navigator, and checks the resulting state. Before each test a doctor signs
 * in, the first waiting follow-up of a search is opened, and the bloc is kept in a shared variable
 * that `afterEach` disposes. Answers are queued before the request that consumes them, in the
 * order in which the bloc asks.
 */
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { AppState } from "@/base-business/app-state";
import * as dialogs from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import * as sheets from "@/base-ui/sheet/options-sheet";
import { Toast } from "@/base-ui/toast/toast";
import { RevisitAgent } from "@/data/revisit/revisit-agent";
import { RevisitStatus, RevisitTab } from "@/data/revisit/revisit-codes";
import { KIVNetworkError } from "@/net/api-errors";
import { RevisitInvoicePageBloc } from "./revisit-invoice-page-bloc";

failOnLeaks();

let bloc: RevisitInvoicePageBloc;
const choose = vi.spyOn(sheets, "showOptionsBottomSheet");
const ask = vi.spyOn(dialogs, "showQueryDialog");
const pop = vi.spyOn(KIVNavigator, "pop");
vi.spyOn(Toast, "show").mockResolvedValue(undefined as never);

beforeEach(async () => {
  resetHost();
  vi.clearAllMocks();
  pop.mockResolvedValue(undefined as never);
  await signInAs("doctor");
  const { result } = (await RevisitAgent.getRevisitRecordList({ tab: RevisitTab.waiting, keyword: "孙国强" }))!;
  bloc = new RevisitInvoicePageBloc(result![0]!.id!);
  // The constructor starts loading without anyone awaiting it. Until the record is there `canEdit`
  // is false, and the editing requests would return without doing anything.
  await vi.waitFor(() => expect(bloc.currentState.canEdit).toBe(true));
});
afterEach(async () => {
  bloc.dispose();
  await signOut();
});

test("what isn't sent yet is only left after a question, and a failed stop keeps it", async () => {
  // Index 0 is the telephone option, whose stored value is 1, as checked after the failed stop.
  choose.mockResolvedValueOnce([0]);
  await bloc.requestModifyRevisitMode();
  expect(bloc.currentState.detailData!.getRevisitModeDisplay).toBe("电话随访");
  ask.mockResolvedValueOnce(dialogs.DialogIndex.negative);
  await bloc.requestBack();
  expect(pop).not.toHaveBeenCalled();

  // Rejects just once. `send` catches the error and leaves the record alone, so the mode picked
  // above is still there and the page stays editable.
  const stop = vi.spyOn(RevisitAgent, "modifyRevisitRecordDetail").mockRejectedValueOnce(new Error("offline"));
  choose.mockResolvedValueOnce([1]);
  await bloc.requestStopRevisit();
  expect(bloc.currentState.canEdit).toBe(true);
  expect(bloc.currentState.detailData!.revisitMode).toBe(1);

  // An empty choice differs from a dismissed sheet: it stops the follow-up without a reason, so
  // `cancelType` is undefined. The rejection is used up, so this stop gets through.
  choose.mockResolvedValueOnce([]);
  await bloc.requestStopRevisit();
  expect(stop.mock.lastCall![0].cancelType).toBeUndefined();
  expect(bloc.currentState.detailData!.status).toBe(RevisitStatus.stop);
  // Cleared so that the next check counts only calls made after the stop, when `canEdit` is false
  // and the sheet must stay closed.
  choose.mockClear();
  await bloc.requestModifyRevisitMode();
  expect(choose).not.toHaveBeenCalled();
  ask.mockClear();
  // Taking over the stopped record has reset the change flag, so the page closes without a
  // question.
  await bloc.requestBack();
  expect(ask).not.toHaveBeenCalled();
  expect(pop).toHaveBeenCalledTimes(1);
});

test("pictures are deleted by their place, and a follow-up without a result is finished after a question, for good", async () => {
  const record = bloc.currentState.detailData!;
  record.attachments = ["a", "b", "c"].map((url) => ({ url }));
  // Removing index 1 of a, b, c leaves a and c. `record` is the very object that the bloc writes
  // to, so the deletion can be read from it.
  await bloc.requestDeleteImage(1);
  expect(record.attachments.map(({ url }) => url)).toEqual(["a", "c"]);
  // The first finish is declined and the second confirmed; both ask because the record has no
  // result.
  ask.mockResolvedValueOnce(dialogs.DialogIndex.negative).mockResolvedValueOnce(dialogs.DialogIndex.positive);
  await bloc.requestFinishRevisit();
  expect(bloc.currentState.canEdit).toBe(true);
  await bloc.requestFinishRevisit();
  expect(bloc.currentState.detailData!.status).toBe(RevisitStatus.visited);
  // The follow-up is finished now, so this deletion is ignored and two pictures remain.
  await bloc.requestDeleteImage(0);
  expect(bloc.currentState.detailData!.attachments).toHaveLength(2);
});

test("a follow-up whose finish was answered by nobody counts as finished", async () => {
  const finish = RevisitAgent.finishRevisitRecord;
  // The finish takes effect, but its answer is lost in a network error. The bloc has to look the
  // record up to learn that it succeeded. The real function was kept above, because the spy takes
  // its place.
  vi.spyOn(RevisitAgent, "finishRevisitRecord").mockImplementationOnce(async (detail) => {
    await finish(detail);
    throw new KIVNetworkError("网络错误", undefined, "", "");
  });
  ask.mockResolvedValueOnce(dialogs.DialogIndex.positive);
  await bloc.requestFinishRevisit();
  expect(bloc.currentState.detailData!.status).toBe(RevisitStatus.visited);
});

test("a result that never arrived isn't taken for the one with which a colleague has finished", async () => {
  const finish = RevisitAgent.finishRevisitRecord;
  // The record is finished with 没有接电话 while the page holds 血压正常. The status alone would look like
  // success; the differing result shows that the page's own finish didn't arrive.
  vi.spyOn(RevisitAgent, "finishRevisitRecord").mockImplementationOnce(async (detail) => {
    await finish({ ...detail, result: "没有接电话" } as typeof detail);
    throw new KIVNetworkError("网络错误", undefined, "", "");
  });
  // With a result filled in, finishing asks no question, so no answer is queued.
  bloc.currentState.detailData!.result = "血压正常";
  await bloc.requestFinishRevisit();
  expect(bloc.currentState.detailData).toMatchObject({ status: RevisitStatus.waitVisit, result: "血压正常" });
});

test("coming back shows what a colleague has finished meanwhile, but never over entries that aren't sent", async () => {
  // A second page on the same follow-up: `other` gets an unsent entry while `bloc` stays
  // untouched, so only `bloc` may take over the news.
  const other = new RevisitInvoicePageBloc(bloc.currentState.detailData!.id!);
  await vi.waitFor(() => expect(other.currentState.canEdit).toBe(true));
  choose.mockResolvedValueOnce([0]);
  await other.requestModifyRevisitMode();
  // Finishes the follow-up without going through either bloc, as a colleague would. The signal
  // after it makes the untouched page fetch its record again.
  await RevisitAgent.finishRevisitRecord({ ...bloc.currentState.detailData!, result: "血压平稳" } as any);
  AppState.returnObserver.next();
  await vi.waitFor(() => expect(bloc.currentState.detailData!.result).toBe("血压平稳"));
  expect(bloc.currentState.canEdit).toBe(false);
  expect(other.currentState.detailData!.revisitMode).toBe(1);

  // only once he learns that his can't be stored any more, and agrees
  ask.mockResolvedValue(dialogs.DialogIndex.positive);
  await other.requestFinishRevisit();
  expect(other.currentState.detailData!.result).toBe("血压平稳");
  expect(other.hasUnsavedWork).toBe(false);
  // `afterEach` only knows `bloc`, so the second one has to be disposed here.
  other.dispose();
});

test("a follow-up names the visit or the stay that it follows, and leads to the chat with who is on WeChat", async () => {
  // The origin arrives in a second step after `canEdit` has become true, so it needs a wait of its
  // own. `canWXTalk` is set together with it and can be checked right after.
  await vi.waitFor(() => expect(bloc.currentState.origin?.content).toMatch(/^\d{4}-\d\d-\d\d，高血压病/));
  expect(bloc.currentState.canWXTalk).toBe(true);
  // The variable is about to be overwritten, and `afterEach` would then no longer reach this bloc.
  bloc.dispose();
  const { result } = (await RevisitAgent.getRevisitRecordList({ tab: RevisitTab.waiting, keyword: "孙国强" }))!;
  bloc = new RevisitInvoicePageBloc(result![1]!.id!);
  await vi.waitFor(() => expect(bloc.currentState.origin?.content).toContain("好转出院"));
});
