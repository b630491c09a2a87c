/*
 * Runs the queue's bloc against the development service as a signed-in doctor, and checks which
 * rows it shows and which requests it sends. `open` creates the bloc and waits for its first load,
 * `choose` changes the day, and `names` reads the rows with drafts merged in. The tests share one
 * `bloc` variable and one spy on the list request, so a test has to assign its bloc before the
 * clean-up disposes of it. Some changes from outside are played in through the observers of the
 * agents and the chat service.
 */
import { Consultations } from "@service/world/consultation/consultations";
import { exampleClinics, examplePeople } from "@service/world/people/example-people";
import { People } from "@service/world/people/people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { errorSummary } from "@/base-business/error-text";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { DefaultFilters } from "@/base-ui/widgets/filter/time-filters";
import { TimeUtils } from "@/common-base-module/time-utils";
import { PatientAgent } from "@/data/patient/patient-agent";
import { VisitLocks } from "@/data/patient-order/visit-locks";
import { IMMsg } from "@/outpatient/chat/data/im-msg";
import { OutpatientDraftManager } from "../data/consultation-drafts";
import { IMCtrlMessageType } from "../data/online/im-codes";
import { imService } from "../data/online/im-service";
import { OutpatientAgent } from "../data/outpatient-agent";
import { OutpatientInvoiceStatus, OutpatientTabId } from "../data/outpatient-codes";
import { type OutpatientListOptions, OutpatientListViewBloc } from "./outpatient-list-view-bloc";

failOnLeaks();

let bloc: OutpatientListViewBloc;
/**
 * Calls still reach the real agent. A test queues its own reply only where it needs a delay, a
 * failure or fixed rows.
 */
const query = vi.spyOn(OutpatientAgent, "getOutpatientList");

beforeEach(async () => {
  resetHost();
  await signInAs("doctor");
});
afterEach(async () => {
  bloc.dispose();
  // The recorded calls must go as well, because the tests compare call lists and counts that start
  // from zero.
  query.mockReset();
  await signOut();
});

const loaded = () => vi.waitFor(() => expect(bloc.innerState.list.loading).toBe(false));
const open = async (options: OutpatientListOptions) => {
  bloc = new OutpatientListViewBloc(options);
  // Gives the bloc a turn before `loading` is read; otherwise `loaded` could pass on a list that
  // has not begun to load.
  await Promise.resolve();
  await loaded();
};
const names = () => bloc.currentState.rows.map(({ patient }) => patient?.name);
const choose = async (title: string) => {
  const filters = new DefaultFilters("今天");
  filters.check(filters.filters[0]!.filters.find((item) => item.title === title)!);
  await bloc.requestChangeFilter(filters.getSelection());
  await loaded();
};
/** Patients who come without an appointment. */
const arrive = async (count: number) => {
  const { world } = await developmentService();
  const doctor = world.store(People).member(examplePeople.doctor.id, exampleClinics.riverside.clinicId)!;
  for (let index = 0; index < count; index++) world.store(Consultations).open(doctor.clinic, { doctor });
};

test("drafts stand in today's queue alone, each in place of its sheet", async () => {
  await open({ tab: OutpatientTabId.normal });
  const before = names();
  const { id } = bloc.currentState.rows.find(({ patient }) => patient?.name === "张伟")!;
  const draft = await OutpatientAgent.getOutpatientInvoiceDetail(id!);
  Object.assign(draft, { draftId: "draft", medicalRecord: { diagnosis: "腰肌劳损" } });
  await OutpatientDraftManager.clinicInstance.saveDraft(draft, true);
  // Saving only notifies the bloc, which then reads the drafts asynchronously, so the new order
  // has to be waited for.
  await vi.waitFor(() => expect(names()[0]).toBe("张伟"));
  // The same length shows that the draft took the place of its sheet instead of being added to it.
  expect(names()).toHaveLength(before.length);
  expect(bloc.currentState.rows[0]).toMatchObject({ id, draftId: "draft", medicalRecord: { diagnosis: "腰肌劳损" } });

  await choose("昨天");
  const yesterday = TimeUtils.formatDate(TimeUtils.yesterday());
  const { beginDate, endDate } = query.mock.lastCall![0]!;
  expect([beginDate, endDate].map((day) => TimeUtils.formatDate(day))).toEqual([yesterday, yesterday]);
  // The draft is gone too: once a day is set, the bloc leaves drafts out.
  expect(bloc.currentState.rows).toEqual([]);
  await choose("今天");
  expect(names()[0]).toBe("张伟");
  // The clean-up only disposes of the bloc in the variable, so the first one has to go before
  // `open` replaces it.
  bloc.dispose();
  await open({ tab: OutpatientTabId.online });
  expect(bloc.currentState.rows.map(({ draftId }) => draftId)).toEqual([undefined, undefined]);
  // `clinicInstance` is shared, so a draft left in it could turn up in the queue of a later test.
  await OutpatientDraftManager.clinicInstance.removeDraft("draft");
});

test("further pages come one at a time, and a reload brings as many as there were", async () => {
  // With the 9 visits of the example data this makes 48, which is two full pages of 20 and one of
  // 8.
  await arrive(39);
  await open({ tab: OutpatientTabId.normal });
  // Two calls at the same moment must lead to one request, the one with offset 20.
  await Promise.all([bloc.innerState.list.loadMore(), bloc.innerState.list.loadMore()]);
  await loaded();
  await bloc.innerState.list.loadMore();
  await loaded();
  // All 48 rows are there by now, so this call must not ask for offset 60.
  await bloc.innerState.list.loadMore();
  expect(query.mock.calls.map(([{ offset, pageSize } = {}]) => [offset, pageSize])).toEqual([
    [0, 20],
    [20, 20],
    [40, 20],
  ]);
  expect(names()).toHaveLength(48);

  await arrive(1);
  // Not awaited, so that the next line can see the old rows still standing during the reload.
  // Three pages were loaded, so the reload asks for 3 × 20 = 60 rows at once.
  void bloc.innerState.list.reload();
  expect(names()).toHaveLength(48);
  await loaded();
  expect(query.mock.lastCall![0]).toMatchObject({ offset: 0, pageSize: 60 });
  expect(names()).toHaveLength(49);
});

test("an overtaken answer is dropped; a failure shows, unless nobody has asked", async () => {
  let answerLate!: () => void;
  query.mockImplementationOnce(
    () => new Promise((resolve) => (answerLate = () => resolve({ result: [{ id: "late" }], totalCount: 1 }))),
  );
  // `open` cannot be used here: it waits for the end of loading, and the first answer is held back
  // until `answerLate` is called.
  bloc = new OutpatientListViewBloc({ tab: OutpatientTabId.normal });
  await vi.waitFor(() => expect(query).toHaveBeenCalled());
  query.mockRejectedValueOnce("offline");
  await bloc.innerState.list.restart();
  await loaded();
  // The first request answers after the restart has already failed. Its row "late" must not
  // appear, nor may it clear the error.
  answerLate();
  await Promise.resolve();
  expect([errorSummary(bloc.currentState.list.error), names()]).toEqual(["offline", []]);
  await bloc.innerState.list.restart();
  await loaded();
  expect(names()).toContain("张伟");

  query.mockRejectedValueOnce("offline");
  OutpatientAgent.changeObserver.next(undefined);
  // The fourth call is the failing one, after the held-back one, the first "offline" and the
  // restart that succeeded.
  await vi.waitFor(() => expect(query).toHaveBeenCalledTimes(4));
  await arrive(1);
  OutpatientAgent.changeObserver.next(undefined);
  await vi.waitFor(() => expect(names()).toHaveLength(10));
  expect(bloc.currentState.list.error).toBeUndefined();
});

test("a search asks for what was typed, and for nothing else", async () => {
  await open({ searchContent: "" });
  expect(query).not.toHaveBeenCalled();
  await bloc.requestSearchPatient("李婉清");
  await loaded();
  // The patient has several consultations, so the names are compared as a set, and the next line
  // checks that more than one row was found.
  expect(new Set(names())).toEqual(new Set(["李婉清"]));
  expect(names().length).toBeGreaterThan(1);
  await bloc.requestSearchPatient("");
  await loaded();
  // Clearing the text empties the list without a request, so the count stays at the one call made
  // for the name.
  expect([names(), query.mock.calls.length]).toEqual([[], 1]);
});

test("chats count their unread messages, and the latest comes first", async () => {
  const chat = (conversationId: string, unReadCount?: number) => ({ consultation: { conversationId, unReadCount } });
  query.mockResolvedValueOnce({ result: [chat("a", 1), chat("b"), chat("c", 4), chat("d", 2)], totalCount: 4 } as any);
  await open({ tab: OutpatientTabId.online });
  const counts = () =>
    bloc.currentState.rows.map(({ consultation }) => [consultation!.conversationId, consultation!.unReadCount]);
  const written = { id: "request", conversationId: "b", fromUserId: "patient" };
  // Raises "b" from no count to 1 and moves it to the top.
  imService.allNewMessageObserver.next(IMMsg.fromJson(written));
  // the service sends a message again when it has changed, such as a request that the front desk refuses
  imService.allNewMessageObserver.next(IMMsg.fromJson({ ...written, body: { status: 1 } }));
  const longAgo = { id: "x", conversationId: "a", fromUserId: "patient", created: "2020-01-01T00:00:00Z" };
  // An old message must not count. If it did, "a" would move above "b", which the final order
  // would reveal even though its count is set to 0 later.
  imService.allNewMessageObserver.next(IMMsg.fromJson(longAgo));
  // The doctor's own message leaves "c" at 4, and marking one message as read then brings it to 3.
  imService.allNewMessageObserver.next(IMMsg.fromJson({ conversationId: "c", fromUserId: examplePeople.doctor.id }));
  imService.markAsReadObserver.next({ conversationId: "c" });
  imService.allReadObserver.next("a");
  const read = { type: IMCtrlMessageType.allRead, fromUserId: "patient" };
  // This comes from the patient, so it says nothing about what the doctor has read, and "c" stays
  // at 3.
  imService.ctrlMsgObserver.next({ ...read, conversationId: "c" });
  // on his other phone
  imService.ctrlMsgObserver.next({ ...read, fromUserId: examplePeople.doctor.id, conversationId: "d" });
  expect(counts()).toEqual([
    ["b", 1],
    ["a", 0],
    ["c", 3],
    ["d", 0],
  ]);
});

test("rows follow what is changed elsewhere: a patient, a visit's status", async () => {
  await open({ tab: OutpatientTabId.normal });
  const row = bloc.currentState.rows.find(({ patient }) => patient?.name === "张伟")!;
  await PatientAgent.updatePatientById(row.patient!.id!, { name: "张大伟" } as any);
  expect(names()).toContain("张大伟");
  await bloc.requestModifyStatus({ formId: row.id!, status: OutpatientInvoiceStatus.visited });
  expect(bloc.currentState.rows.find(({ id }) => id === row.id)).toMatchObject({ status: 1, statusName: "已诊" });
});

test("a visit has begun while its sheet is open, and waits again when it was only looked at", async () => {
  await open({ tab: OutpatientTabId.normal });
  // Looked up anew each time, because a reload may put new row objects in the list.
  const row = () => bloc.currentState.rows.find(({ patient }) => patient?.name === "张伟")!;
  const { patientOrderId } = await OutpatientAgent.getOutpatientInvoiceDetail(row().id!);
  const locks = new VisitLocks(() => {});
  // The lock belongs to the patient order, whose id is taken from the sheet's details. Taking it
  // makes the list load again, and so does giving it up through `dispose`.
  await locks.follow(patientOrderId!);
  await locks.take(PatientOrderLockType.outpatientSheet);
  await vi.waitFor(() => expect(row().statusName).toBe("接诊中"));
  locks.dispose();
  await vi.waitFor(() => expect(row().statusName).toBe("待诊"));
});
