/*
 * Tests how the socket joins and leaves event groups, and how it reconnects. answerSocket stands
 * in for the network: each connection's listener is kept, so that a test can open, lose or feed it
 * by hand, and the frames sent are recorded. Fake timers have to be in place before the socket is
 * built, since it connects at once and its retries wait on them.
 */
import { signInAs, signOut } from "@testing/sign-in";
import { answerSocket, resetHost } from "@testing/toolkit";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { userCenter } from "@/user-center/user-center";
import type { HostSocketListener } from "../../../host/toolkit/face";
import { KivFeSocket } from "./kiv-fe-socket";

let connections: HostSocketListener[];
let sent: unknown[];
let socket: KivFeSocket;

beforeEach(async () => {
  resetHost();
  await signInAs("manager");
  vi.useFakeTimers();
  connections = [];
  sent = [];
  answerSocket((_url, listener) => {
    connections.push(listener);
    const send = (text: string) => {
      const frame = JSON.parse(text);
      // Sign-in frames are left out, so that sent holds nothing but the joining and leaving of
      // groups.
      if (frame.event !== "signIn") sent.push(frame);
      return true;
    };
    return { send, close: () => {} };
  });
  socket = new KivFeSocket();
});
afterEach(async () => {
  socket.close();
  vi.useRealTimers();
  vi.restoreAllMocks();
  await signOut();
});

/**
 * The newest connection gets the message. data may itself be a JSON string, which the socket has
 * to parse a second time.
 */
const receive = (data: unknown) => connections.at(-1)!.onMessage(JSON.stringify({ event: "scan", data }));
const subscribe = (data: object) => ({ event: "subscribe", data });

test("a group is joined once and left with its last listener, who hears nothing of other groups", () => {
  connections[0]!.onOpen();
  const heard: unknown[] = [];
  const first = (message: object) => heard.push(["first", message]);
  const second = (message: object) => heard.push(["second", message]);
  const bare = (message: object) => heard.push(["bare", message]);
  socket.on("scan", first, "a");
  socket.on("scan", second, "a");
  socket.on("scan", bare);
  expect(sent).toEqual([subscribe({ eventGroupId: "a" })]);

  receive({ eventGroupId: "a" });
  receive(JSON.stringify({ eventGroupId: "b" }));
  receive("no JSON");
  receive({ eventGroupId: "" });
  const message = { eventGroupId: "a" };
  expect(heard).toEqual([
    ["first", message],
    ["second", message],
    ["bare", { eventGroupId: "" }],
  ]);

  // second still listens to the group, so nothing is sent yet. Without a callback, off removes all
  // who are left in the group, and only then is it left.
  socket.off("scan", first, "a");
  expect(sent).toHaveLength(1);
  socket.off("scan", undefined, "a");
  expect(sent[1]).toEqual({ event: "unsubscribe", data: { eventGroupId: "a" } });
});

test("after a loss it joins its groups again, gives up after five attempts, and rests once signed out", async () => {
  // Nothing can be sent before the connection opens, so the group is joined on opening, in the
  // list form that is also used after a loss.
  socket.on("scan", () => {}, "a");
  connections[0]!.onOpen();
  connections[0]!.onClose();
  await vi.advanceTimersByTimeAsync(3000);
  connections[1]!.onOpen();
  expect(sent).toEqual([subscribe({ eventGroupIds: ["a"] }), subscribe({ eventGroupIds: ["a"] })]);

  const loseFor = (time: number) => {
    connections.at(-1)!.onClose();
    return vi.advanceTimersByTimeAsync(time);
  };
  // None of these connections opens, so the attempts add up: two connections plus five retries
  // make seven, and the sixth loss brings no more.
  for (let attempt = 1; attempt <= 5; attempt++) await loseFor(3000);
  expect(connections).toHaveLength(7);
  await loseFor(60_000);
  expect(connections).toHaveLength(7);

  socket.close();
  socket = new KivFeSocket();
  const lost = loseFor(3000);
  // The user is signed out after the loss but before the retry is due, so the eighth connection
  // stays the last.
  vi.spyOn(userCenter, "isLogin").mockReturnValue(false);
  await lost;
  expect(connections).toHaveLength(8);
});
