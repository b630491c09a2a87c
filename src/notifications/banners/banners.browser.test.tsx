/*
 * Feeds events into the application's observers and checks which banners the listener puts on the
 * screen. Each test gets a fresh navigator with an empty page, so the screen's text consists of
 * banners alone and "" means that none is shown. For chat messages the server's answers are spied
 * on. Where no banner may appear, the tests wait a fixed time, because there is no change to poll
 * for.
 */
import { View } from "@host";
import { draw, finger, labelled, pause } from "@testing/draw";
import { beforeEach, expect, test, vi } from "vitest";
import { PermissionEvent, PermissionPurposeType } from "@/base-business/native/permission";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { LoginEvent, session } from "@/base-business/session";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { QuietBanners } from "@/outpatient/chat/conversation/quiet-banners";
import { ImAgent } from "@/outpatient/chat/data/im-agent";
import { IMMsg } from "@/outpatient/chat/data/im-msg";
import { IMMsgType, UserType } from "@/outpatient/data/online/im-codes";
import { imService } from "@/outpatient/data/online/im-service";
import { Sizes } from "@/theme/sizes";
import { Clinic } from "@/user-center/clinic";
import { NotificationListenView } from "./notification-listen-view";

let screen: HTMLElement;

beforeEach(() => {
  screen = draw(<KIVNavigator initialRoute={{ page: <View style={{ flex: 1 }} /> }} />);
  // The constructor subscribes to the observers, so the listener has to exist before a test emits
  // anything.
  const listener = new NotificationListenView();
  session.employee = { id: "me" };
  // Vitest runs the returned function after each test.
  return () => {
    session.employee = undefined;
    // Makes the listener close its notices. It has to come before `closeDisposables`, after which
    // the listener no longer hears the event and the banners would stay for the next test.
    session.loginObserver.next(new LoginEvent(LoginEvent.loginOut));
    listener.closeDisposables();
  };
});

/**
 * The double `messageBody` is the nesting from which the banner reads its title.
 */
const notify = (id: string, title = id) =>
  onlineMessageManager.systemMessageNotifyObserver.next({ id, messageBody: { messageBody: { data: { title } } } });
/**
 * Divides by the size of one dp, so that the expected places don't depend on the scale of the
 * screen.
 */
const topOf = (label: string) => labelled(label).getBoundingClientRect().top / Sizes.dp1;
const texts = () => screen.textContent;

test("notices stand below each other until each is closed, or their reader leaves", async () => {
  for (const id of ["甲", "乙", "丙"]) notify(id);
  // Each place is (index - 1) * 84 + 8, so 8, 92 and 176. Polling waits for the banners to finish
  // sliding in.
  await expect.poll(() => ["甲", "乙", "丙"].map((id) => Math.round(topOf(id)))).toEqual([8, 92, 176]);
  labelled("乙").querySelector<HTMLElement>("[data-label=关闭通知]")!.click();
  await expect.poll(texts).not.toContain("乙");
  expect(texts()).toContain("甲");

  session.loginObserver.next(new LoginEvent(LoginEvent.loginOut));
  await expect.poll(texts).toBe("");
  notify("丁");
  // The sign-out has emptied the list, so the next notice gets index 1 and the top place again.
  await expect.poll(() => Math.round(topOf("丁"))).toBe(8);
});

test("what the system asks a permission for stands there while it asks", async () => {
  PermissionEvent.PermissionObservable.next(PermissionPurposeType.cameraPermissions);
  await expect.poll(texts).toContain("使用相机");
  PermissionEvent.PermissionCloseObservable.next();
  await expect.poll(texts).not.toContain("使用相机");
});

test("of a follow-up's messages, only the patient's show a banner, and only to who can answer", async () => {
  const rows = [{ conversationId: "c", patientId: "patient" }];
  // The first lookup is refused and later ones find the follow-up, so 甲 and 乙 reach the check of
  // the rights on different paths.
  const conversations = vi.spyOn(ImAgent, "getConversationGroupsList").mockRejectedValueOnce(new Error("refused"));
  conversations.mockResolvedValue({ rows });
  // Spied on the prototype, so the answer holds for whichever `Clinic` instance is asked.
  const rights = vi.spyOn(Clinic.prototype, "isPatientRights", "get").mockReturnValue(false);
  session.clinic = new Clinic();
  const write = (text: string, fromUserId: string) =>
    imService.allNewMessageObserver.next(
      IMMsg.fromJson({ id: text, fromUserId, conversationId: "c", msgType: IMMsgType.text, body: { text } }),
    );
  for (const text of ["甲", "乙"]) {
    write(text, "patient");
    // Lets the lookups for one message end before the next is written, so that 甲 gets the refusal.
    await pause(100);
  }
  rights.mockReturnValue(true);
  // The right to answer is there now, but the sender isn't the follow-up's patient.
  write("丙", "colleague");
  await pause(100);
  // The conversation counts as on screen even with a dialog above it, so 丁 must stay quiet.
  KIVNavigator.navigateToPage(<QuietBanners conversationId="c" />);
  // such as the menu of one of its messages
  KIVNavigator.showDialog(<View />);
  await pause(400);
  write("丁", "patient");
  await pause(100);
  // One check covers all four messages: they were written within about 700 ms, and a chat banner
  // stays longer than that, so a wrong one would still be visible.
  expect(texts()).toBe("");
  // The first pop closes the dialog, the second the conversation. 戊 has the same sender as 丁 and
  // now appears.
  KIVNavigator.pop();
  KIVNavigator.pop();
  await pause(400);
  write("戊", "patient");
  await expect.poll(texts).toContain("戊");
  session.clinic = undefined;
  vi.restoreAllMocks();
});

test("what a manager writes in the doctor's place doesn't come from the patient", async () => {
  // Without a follow-up the listener looks up the sender among the participants and doesn't ask
  // for the right to answer.
  vi.spyOn(ImAgent, "getConversationGroupsList").mockResolvedValue({ rows: [] });
  const groupParticipants = [
    { participantId: "patient", participantType: UserType.patient },
    { participantId: "manager", participantType: UserType.doctor },
  ];
  vi.spyOn(ImAgent, "getConversationDetail").mockResolvedValue({ groupParticipants });
  for (const fromUserId of ["patient", "manager"])
    imService.allNewMessageObserver.next(
      IMMsg.fromJson({ id: fromUserId, fromUserId, conversationId: "c", msgType: 1, body: { text: fromUserId } }),
    );
  await pause(100);
  expect(texts()).toContain("patient");
  expect(texts()).not.toContain("manager");
  vi.restoreAllMocks();
});

test("a chat message goes by itself, and one pushed away takes no later one with it", async () => {
  vi.spyOn(ImAgent, "getConversationGroupsList").mockResolvedValue({ rows: [] });
  const write = (id: string, fromUserId = "patient") =>
    imService.allNewMessageObserver.next(
      IMMsg.fromJson({ id, fromUserId, conversationId: "c", msgType: IMMsgType.text, body: { text: `第${id}句` } }),
    );
  // Written by the signed-in employee, so it must not show a banner.
  write("0", "me");
  write("1");
  await pause(400);
  expect(texts()).not.toContain("第0句");
  // Pushes the banner upwards by 80 pixels.
  await finger([200, 100], [200, 20]);
  await expect.poll(texts).not.toContain("第1句");

  const written = performance.now();
  write("2");
  await expect.poll(texts).toContain("第2句");
  await expect.poll(texts).not.toContain("第2句");
  // Both messages belong to one conversation and share its overlay key. The first was written at
  // least 400 ms earlier, so if its time still counted, the second would go too soon.
  expect(performance.now() - written).toBeGreaterThan(3900);
  vi.restoreAllMocks();
});
