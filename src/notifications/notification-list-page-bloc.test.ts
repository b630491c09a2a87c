/*
 * Runs the list bloc against the development service and checks paging, recovery from errors,
 * arrival of new messages, filtering of outdated ones and the read marks. Before each test a nurse
 * is signed in and her message store is fetched; messages are then sent straight into that store.
 * The open helper creates the bloc and waits for its first load, and the clean-up disposes of it,
 * so each test has to call open.
 */
import { Messages } from "@service/world/clinic/messages";
import { type Member, People } from "@service/world/people/people";
import { failOnLeaks } from "@testing/leaks";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { subDays } from "date-fns";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { AppState } from "@/base-business/app-state";
import { errorSummary } from "@/base-business/error-text";
import { TimeUtils } from "@/common-base-module/time-utils";
import { MsgCategory, MsgType } from "@/data/notifications/message-codes";
import { NotificationDataManager } from "@/data/notifications/notification-data-manager";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { NotificationListPageBloc } from "./notification-list-page-bloc";

failOnLeaks();

const { categorySystem, categoryTodo, categoryWorkReport } = MsgCategory;
let bloc: NotificationListPageBloc;
let nurse: Member;
let messages: Messages;

beforeEach(async () => {
  resetHost();
  await signInAs("nurse");
  const { world } = await developmentService();
  nurse = world.store(People).members.find(({ employee }) => employee.name === "赵雨桐")!;
  messages = world.store(Messages);
});
afterEach(async () => {
  bloc.dispose();
  vi.restoreAllMocks();
  await signOut();
});

/**
 * Titles count up from 0 within one call, so the newest message of a batch has the highest number.
 */
const send = (count: number, category = categoryTodo) => {
  for (let index = 0; index < count; index++) messages.send(nurse, category, { title: `第${index}条` });
};
/**
 * Without an argument the date is empty, which makes a stock warning that can't be placed on any
 * day.
 */
const report = (daysAgo?: number) => {
  const date = daysAgo === undefined ? "" : TimeUtils.formatDate(subDays(new Date(), daysAgo));
  const data = { msgType: MsgType.inventoryWarning, date, clinicName: "" };
  return messages.send(nurse, categoryWorkReport, { title: `${daysAgo}`, data });
};
const open = async (category: MsgCategory) => {
  bloc = new NotificationListPageBloc(category);
  // Waits in two steps. A result can be present while further pages are still being searched, so
  // loading has to be checked separately afterwards.
  await vi.waitFor(() => expect(bloc.currentState.lastResult ?? bloc.currentState.loadError).toBeTruthy());
  await vi.waitFor(() => expect(bloc.currentState.loading).toBe(false));
};
const titles = () => bloc.currentState.detailInfo.map(({ messageBody }) => messageBody!.title);

// Shows when paging stops. With 30 messages the full first page equals the total, so one request
// is enough. With 31 the second page has one entry and is the last. With 60 the second page is
// full again, so a third request at offset 60 follows and comes back empty.
test.each([
  [0, [0]],
  [30, [0]],
  [31, [0, 30]],
  [60, [0, 30, 60]],
])("%d messages are asked for page by page", async (count, offsets) => {
  const request = vi.spyOn(NotificationDataManager, "getNewMsgList");
  send(count);
  await open(categoryTodo);
  // Four calls are more than any case needs; the surplus ones must not send requests.
  for (let page = 0; page < 4; page++) await bloc.requestLoadMore();
  expect(request.mock.calls.map(([{ offset }]) => offset)).toEqual(offsets);
  expect(titles()).toHaveLength(count);
});

test("a failed page keeps what is there, and no message is lost or shown twice", async () => {
  send(40);
  await open(categoryTodo);
  // Rejects a single call, so the next attempt reaches the service again.
  vi.spyOn(NotificationDataManager, "getNewMsgList").mockRejectedValueOnce("offline");
  await bloc.requestLoadMore();
  expect(errorSummary(bloc.currentState.loadError)).toBe("offline");
  expect(titles()).toHaveLength(30);
  // a new message moves the others to later positions
  send(1);
  // The added message shifts the rest by one, so the page at offset 30 begins with an entry that
  // is already shown. It is skipped and the other 10 are added: 30 + 10 = 40.
  await bloc.requestLoadMore();
  expect(new Set(bloc.currentState.detailInfo.map(({ id }) => id)).size).toBe(40);
  expect(titles()).toHaveLength(40);

  // Retrying, unlike loading more, empties the list first. A failure therefore leaves nothing, and
  // the next retry starts over with 30.
  vi.spyOn(NotificationDataManager, "getNewMsgList").mockRejectedValueOnce("offline");
  await bloc.requestRetryLoad();
  expect(titles()).toEqual([]);
  await bloc.requestRetryLoad();
  expect(titles()).toHaveLength(30);
});

// With 2 new messages the fetched page still contains the 3 known ones, and the lists are joined.
// With 35 the page of 30 contains none of them, so the list restarts there and loading more brings
// the remaining 8.
test.each([2, 35])("%d messages that come while the list is open appear above the others", async (count) => {
  send(3);
  await open(categoryTodo);
  send(count);
  AppState.returnObserver.next();
  // The signal isn't awaited, so the test waits for the newest title to reach the top.
  await vi.waitFor(() => expect(titles()[0]).toBe(`第${count - 1}条`));
  await bloc.requestLoadMore();
  expect(new Set(bloc.currentState.detailInfo.map(({ id }) => id)).size).toBe(count + 3);
  expect(titles()).toHaveLength(count + 3);
});

// The first page holds the undated warning and 29 from yesterday, all filtered out. Opening must
// go on by itself to the second page, where today's warning comes last.
test("stock warnings of other days are left out, and searched past for what is still good", async () => {
  report(0);
  for (let count = 0; count < 35; count++) report(1);
  report();
  await open(categoryWorkReport);
  expect(titles()).toEqual(["0"]);
});

test("a category counts as read once its messages have come", async () => {
  vi.spyOn(NotificationDataManager, "getNewMsgList").mockRejectedValueOnce("offline");
  // Fills the summary, from which the unread count is read below.
  await NotificationDataManager.getLatestMsgSummary();
  const unread = () => NotificationDataManager.sObserver.value.getItemByCategoryType(categorySystem)!.newMessageCount;
  await open(categorySystem);
  // The first load was made to fail, so both messages still count as unread.
  expect(unread()).toBe(2);
  await bloc.requestRetryLoad();
  expect(unread()).toBe(0);
  // The local count drops at once, whereas the service learns of it through a separate request
  // that has to be waited for.
  await vi.waitFor(() => expect(messages.of(nurse, categorySystem).every(({ isRead }) => isRead)).toBe(true));
});

test("who goes to another clinic from the list has its messages still before him", async () => {
  await signInAs("travellingDoctor", "lakeside");
  await open(categoryTodo);
  // Spied on after the list has opened, so its first load isn't counted. From here on the old list
  // must neither fetch messages for the new clinic nor mark them as read.
  const request = vi.spyOn(NotificationDataManager, "getNewMsgList");
  const clinics = await ClinicAgent.getClinicList();
  await userCenter.switchClinic(clinics.find(({ clinicId }) => clinicId === "clinic-riverside")!);
  AppState.returnObserver.next();
  await NotificationDataManager.getLatestMsgSummary();
  expect(request).not.toHaveBeenCalled();
  expect(NotificationDataManager.sObserver.value.getItemByCategoryType(categoryTodo)!.newMessageCount).toBe(1);
});
