/*
 * Checks in a real browser how the parts of the chat react to typing, touching and pulling. Each
 * test draws one part inside a navigator, replaces its callbacks and the recorder with spies,
 * plays a gesture and then counts the calls. The text test also sets the session first, because
 * drafts are kept per clinic.
 */
import { draw, finger, labelled, pause } from "@testing/draw";
import { tap } from "@testing/user";
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { AudioRecorder } from "@/base-business/native/audio";
import { loadScopedPreferences } from "@/base-business/preferences";
import { session } from "@/base-business/session";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivText } from "@/base-ui/views/kiv-text";
import { FileUtils } from "@/common-base-module/file-utils";
import { ChatMessage } from "../data/chat-message";
import { ChatMessageList } from "./chat-message-list";
import { ConversationChatToolbar } from "./conversation-chat-toolbar";
import { TalkArea } from "./talk-area";

// The recorder is spied on at its prototype, which would otherwise stay replaced for the following
// tests.
afterEach(() => vi.restoreAllMocks());

/**
 * The ids have to be in the session before the preferences are loaded, because these are scoped by
 * them.
 */
async function workIn(clinicId: string): Promise<void> {
  [session.employee, session.clinic] = [{ id: "employee" }, { clinicId, chainId: "chain" }];
  await loadScopedPreferences();
}

const show = (view: React.ReactElement) => draw(<KIVNavigator initialRoute={{ page: view }} />);

test.each([false, true])("a typed text is sent, or stays when the consultation is over: %s", async (isFinish) => {
  await workIn("here");
  const onSend = vi.fn(async (_: ChatMessage) => {});
  // The two runs use the conversation ids "false" and "true", so neither finds the draft of the
  // other.
  const toolbar = (
    <ConversationChatToolbar conversationId={`${isFinish}`} user={undefined} isFinish={isFinish} onSend={onSend} />
  );
  const screen = show(toolbar);
  await page.getByRole("textbox").click();
  // Enter comes first to show that it neither sends an empty message nor leaves a line break: the
  // only text expected afterwards is "hi".
  await userEvent.keyboard("{Enter}hi");
  await tap("发送");
  expect(onSend.mock.calls.map(([{ text }]) => text)).toEqual(isFinish ? [] : ["hi"]);
  expect(screen.querySelector("textarea")!.value).toBe(isFinish ? "hi" : "");
  expect(screen.textContent.includes("咨询已结束")).toBe(isFinish);
  // also for whoever is called to another clinic and comes back
  await workIn("elsewhere");
  await workIn("here");
  const again = show(toolbar);
  // A newly drawn toolbar has to bring back the unsent draft, while a sent text must not return.
  // It is polled, since the draft may appear after the first drawing.
  await expect.poll(() => again.querySelector("textarea")?.value).toBe(isFinish ? "hi" : "");
});

// The columns are the name, the milliseconds held, the pixels slid upwards and the expected calls.
// Undefined means that the finger is lifted without waiting for the recorder.
test.each([
  ["held", 1200, 0, { started: 1, sent: 1, deleted: 0 }],
  ["slid away", 1200, 100, { started: 1, sent: 0, deleted: 1 }],
  ["too short", 0, 0, { started: 1, sent: 0, deleted: 1 }],
  ["tapped", undefined, 0, { started: 0, sent: 0, deleted: 0 }],
])("a recording is sent only when it was meant: %s", async (_, time, way, expected) => {
  const start = vi.spyOn(AudioRecorder.prototype, "start").mockResolvedValue();
  vi.spyOn(AudioRecorder.prototype, "stop").mockResolvedValue({ path: "/temporary/voice.webm" });
  // Not replaced, only watched: each recorder that was started has to be released, whether its
  // recording was sent or deleted.
  const release = vi.spyOn(AudioRecorder.prototype, "dispose");
  const remove = vi.spyOn(FileUtils, "deleteFile").mockResolvedValue();
  const onRecorded = vi.fn();
  show(<TalkArea onRecorded={onRecorded} />);
  const touch = (type: string, clientY: number) =>
    labelled("按住说话").dispatchEvent(
      new PointerEvent(type, { bubbles: true, isPrimary: true, pointerType: "touch", clientX: 100, clientY }),
    );
  touch("pointerdown", 200);
  if (time !== undefined) {
    // The time counts from the start of the recorder, not from the touch, because recording begins
    // only after a delay.
    await vi.waitFor(() => expect(start).toHaveBeenCalled());
    await pause(time);
  }
  // Sliding away goes up, so 100 pixels end at 200 - 100 = 100. There is no move event in between;
  // the place of the release has to be enough.
  touch("pointerup", 200 - way);
  // Leaves time for a late start or call. For "tapped" the check below expects 0 releases and
  // would pass at once, before a wrong start could show.
  await pause(500);
  await vi.waitFor(() => expect(release).toHaveBeenCalledTimes(expected.started));
  const [started, sent, deleted] = [start, onRecorded, remove].map(({ mock }) => mock.calls.length);
  expect({ started, sent, deleted }).toEqual(expected);
});

test("only a long pull asks for the earlier consultation, and once", async () => {
  const onRefresh = vi.fn();
  const nothing = () => {};
  const screen = show(
    <ChatMessageList
      user={undefined}
      cacheDir={undefined}
      onReachEnd={nothing}
      onRefresh={onRefresh}
      onRedoRevokeMessage={nothing}
      onResendMessage={nothing}
      messages={[new ChatMessage({ id: "1", text: "您好" })]}
      dragToRefreshView={() => <KivText>下拉</KivText>}
      refreshView={() => <KivText>加载</KivText>}
    />,
  );
  // A pull of 170 - 100 = 70 pixels is too short. The next two cover 350 - 100 = 250 each, but the
  // second falls into the refresh that the first began, which nobody completes here.
  await finger([200, 100], [200, 170]);
  expect(onRefresh).not.toHaveBeenCalled();
  await finger([200, 100], [200, 350]);
  await finger([200, 100], [200, 350]);
  expect(onRefresh).toHaveBeenCalledOnce();
  expect(screen.textContent).toContain("加载");
});
