/*
 * Drives the message calls against the development service, whose world some tests also read or
 * change directly to set up messages and find people. Most tests sign in first, because the
 * service answers for whoever is signed in and the published summary is reset on a login or a
 * change of clinic. `summary()` reads that shared summary at the moment of the call, so an
 * assertion sees the last published value. The remaining tests build answers from plain objects
 * with `JsonMapper` and check only the getters on them.
 */
import { Messages } from "@service/world/clinic/messages";
import { People } from "@service/world/people/people";
import { signInAs, signOut } from "@testing/sign-in";
import { developmentService, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { sharedPreferences } from "@/base-business/preferences";
import { session } from "@/base-business/session";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { KIVApiNetwork } from "@/net/kiv-api-network";
import { MessageBodyDetailType, MsgCategory, MsgType } from "./message-codes";
import { GetLatestMsgSummaryRsp, MessageBodyDetail } from "./messages";
import { NotificationDataManager } from "./notification-data-manager";

const { categorySystem, categoryTodo, categoryWorkReport, categoryStatIncome } = MsgCategory;
const summary = () => NotificationDataManager.sObserver.value;

beforeEach(resetHost);
// The spies go first, so that signing out already runs with the real methods, also after the test
// that replaces `KIVApiNetwork.get`.
afterEach(async () => {
  vi.restoreAllMocks();
  await signOut();
});

test("messages of a category count as new until it is marked as read", async () => {
  await signInAs("doctor");
  await NotificationDataManager.getLatestMsgSummary();
  expect(summary().getItemByCategoryType(categorySystem)!.newMessageCount).toBe(2);
  // Keeps the number and not the summary, because `updateCategoryReadTime` changes the published
  // object in place and a kept summary would change with it.
  const all = summary().getNewMsgCount;

  const published = vi.fn();
  const subscription = NotificationDataManager.sObserver.subscribe(published);
  NotificationDataManager.updateCategoryReadTime(categorySystem);
  subscription.unsubscribe();
  // A `BehaviorSubject` hands its present value to a new subscriber, which is the first call. The
  // second is the update itself.
  expect(published).toHaveBeenCalledTimes(2);
  expect(summary().getNewMsgCount).toBe(all - 2);
  const key = NotificationDataManager.getLastFetchMsgCategoryTimeKey(categorySystem);
  // A precision of -3 accepts a difference below 500 ms, so the time must have been stored during
  // this test.
  expect(sharedPreferences.getInt(key)).toBeCloseTo(Date.now(), -3);

  // The count set to 0 above exists only on the phone. The service has to be told as well, or the
  // summary fetched next would count the two messages again.
  expect(await NotificationDataManager.markAllNotificationDataAsRead(categorySystem)).toBe(true);
  await NotificationDataManager.getLatestMsgSummary();
  expect(summary().getNewMsgCount).toBe(all - 2);

  await signOut();
  expect(summary().messages).toEqual([]);
});

test("loads a category page by page, and all messages in the older list", async () => {
  await signInAs("manager");
  const first = await NotificationDataManager.getNewMsgList({ category: categoryStatIncome });
  expect(first).toMatchObject({ offset: 0, limit: 30, total: 40, category: categoryStatIncome });
  // The limit is still the default of 30, so from offset 30 the 40 messages leave 10.
  const rest = await NotificationDataManager.getNewMsgList({ category: categoryStatIncome, offset: 30 });
  expect(rest!.messageList).toHaveLength(10);
  const [newest, second] = first!.messageList!;
  expect(newest!.created!.getTime()).toBeGreaterThan(second!.created!.getTime());
  expect(newest!.messageBody!.data).toMatchObject({ msgType: MsgType.dailyReportNotification });

  // This list takes no category and has a fixed page of 10, so an offset of 10 skips the ten
  // newest and returns the next ten.
  const older = await NotificationDataManager.getNotificationDataList(10);
  expect(older!.list).toHaveLength(10);
  expect(older!.unreadCount).toBe(older!.count);
  const { id, hasRead } = older!.list![0]!;
  expect(hasRead).toBe(false);
  expect(await NotificationDataManager.markNotificationDataAsRead(id!)).toBe(true);
  // Marking a message doesn't move it in the list, so the same offset shows it in first place
  // again, now as read.
  expect((await NotificationDataManager.getNotificationDataList(10))!.list![0]!.hasRead).toBe(true);
});

test("somebody else's message can't be marked", async () => {
  const { world } = await developmentService();
  const manager = world.store(People).members.find(({ employee }) => employee.name === "沈若兰")!;
  await signInAs("doctor");
  // The id is a real one that belongs to the manager. The service answers the doctor with the text
  // for a message that doesn't exist, so the refusal doesn't reveal that it does.
  const [message] = world.store(Messages).of(manager);
  await expect(NotificationDataManager.markNotificationDataAsRead(message!.id)).rejects.toThrow("消息不存在");
});

test("a system notice is pushed to its employee at once", async () => {
  const { world, push } = await developmentService();
  const received = vi.fn();
  // Both employees listen, and each received text is recorded with its listener, so the single
  // expected call also shows that the cashier got nothing. The doctor comes last because the
  // session must be his when the list is read at the end.
  for (const person of ["cashier", "doctor"] as const) {
    const { token } = await signInAs(person);
    push.accept(token, {
      send: (text) => received(person, JSON.parse(text)),
      close() {},
    });
  }
  const doctor = world.store(People).members.find(({ employee }) => employee.name === "林知远")!;
  const { id } = world.store(Messages).send(doctor, categorySystem, { title: "停电通知", content: "<p>今晚停电</p>" });
  const data = { title: "停电通知", content: "<p>今晚停电</p>" };
  // Nothing is awaited between sending and this check, so the push has to happen within `send`.
  expect(received.mock.calls).toEqual([
    ["doctor", { event: "systemMessageNotify", data: { id, messageBody: { messageBody: { data } } } }],
  ]);
  expect((await NotificationDataManager.getNewMsgList({ category: categorySystem }))!.messageList![0]!.id).toBe(id);
});

test("an employee can switch off notifications of one type", async () => {
  await signInAs("doctor");
  const { items } = (await NotificationDataManager.getEmployeeMessageNotificationConfig(session.employeeId!))!;
  const warning = items!.find(({ msgType }) => msgType === MsgType.inventoryWarning)!;
  expect(warning).toMatchObject({ name: "库存预警", xingeSwitch: 1 });
  await NotificationDataManager.postEmployeeMessageNotificationConfig({ ...warning, xingeSwitch: 0 });
  const changed = (await NotificationDataManager.getEmployeeMessageNotificationConfig(session.employeeId!))!;
  // The filter keeps every type that is switched off. One entry in the result therefore also
  // proves that the other types stayed on.
  expect(changed.items!.filter(({ xingeSwitch }) => !xingeSwitch)).toEqual([{ ...warning, xingeSwitch: 0 }]);
});

test("a drugstore's total leaves out categories that its staff can't open", async () => {
  await signInAs("doctor");
  // The counts are 1, 10, 100 and 1000, so each digit of the total tells whether its category was
  // included. The entry for category 99 has no count and mustn't disturb the sum.
  const counts = [categorySystem, categoryTodo, categoryWorkReport, categoryStatIncome].map((category, index) => ({
    category,
    newMessageCount: 10 ** index,
  }));
  const rsp = JsonMapper.deserialize(GetLatestMsgSummaryRsp, { messages: [...counts, { category: 99 }] });
  expect(rsp.getNewMsgCount).toBe(1111);
  session.clinic = { ...session.clinic, isDrumelo: true };
  // 1001 lacks the 10 of `categoryTodo` and the 100 of `categoryWorkReport`. The same object gives
  // a new total, because the getter looks at the session each time it is read.
  expect(rsp.getNewMsgCount).toBe(1001);
});

test("an answer for a clinic that was left meanwhile isn't published", async () => {
  await signInAs("doctor");
  // Only a placeholder to satisfy the type. The promise below runs its function at once and puts
  // its own `resolve` here, so the test decides when the answer arrives.
  let answer = (_: GetLatestMsgSummaryRsp) => {};
  vi.spyOn(KIVApiNetwork, "get").mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  // Not awaited yet: the call runs as far as its request and has taken its clinic mark while the
  // doctor is still signed in.
  const request = NotificationDataManager.getLatestMsgSummary();
  await signInAs("cashier");
  answer(
    JsonMapper.deserialize(GetLatestMsgSummaryRsp, { messages: [{ category: categoryTodo, newMessageCount: 5 }] }),
  );
  await request;
  // The empty list comes from the reset at the cashier's login. Without the check of the mark, the
  // late answer would have put five messages in its place.
  expect(summary().messages).toEqual([]);
});

test("tapping a reminder about the mini program opens nothing on the phone", () => {
  const canJump = (type: MessageBodyDetailType) => JsonMapper.deserialize(MessageBodyDetail, { type }).canJumpDetails;
  expect(canJump(MessageBodyDetailType.socialNotice)).toBe(true);
  expect(canJump(MessageBodyDetailType.WEAPP_ICP)).toBe(false);
});
