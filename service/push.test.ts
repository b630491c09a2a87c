/*
 * Checks who hears a published message, with peers that record frames in an array instead of
 * sending them over a socket.
 */
import { expect, test } from "vitest";
import { createService } from "./app";
import { signIn } from "./testing";

test("a message reaches the clients of its clinic, as long as they are signed in", async () => {
  const service = createService();
  const connect = (token: string) => {
    const heard: unknown[] = [];
    // Closing is recorded among the messages, so the final comparison also covers the order of
    // both.
    const peer = { send: (text: string) => heard.push(JSON.parse(text)), close: () => heard.push("closed") };
    return { heard, connection: service.push.accept(token, peer) };
  };
  const doctor = signIn(service, "doctor");
  const here = connect(doctor.token);
  const elsewhere = connect(signIn(service, "dentist").token);
  expect(connect("made up").connection).toBeUndefined();

  const publish = (lock: boolean) =>
    service.push.publish("patientOrderSheetLock", { lock }, { clinicId: "clinic-riverside" });
  publish(true);
  await doctor.post("usercenter/logout");
  // Must not reach the doctor, whose session has ended; "closed" has to appear exactly once.
  publish(false);
  expect(here.heard).toEqual([{ event: "patientOrderSheetLock", data: { lock: true } }, "closed"]);
  expect(elsewhere.heard).toEqual([]);
});
