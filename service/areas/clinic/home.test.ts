/*
 * Sends requests to a freshly created service to check who sees which unread messages: a scene's
 * count depends on the person asking, so the same scene gives different numbers for different
 * people.
 */
import { expect, test } from "vitest";
import { IMSceneType } from "../../../src/outpatient/data/online/im-codes";
import { createService } from "../../app";
import { signIn } from "../../testing";
import type { PersonKey } from "../../world/people/example-people";

test("unread messages are the doctor's own, questions to the clinic everybody's there", async () => {
  const service = createService();
  // Signs in anew for each call, so the counts of different people come from one and the same
  // service.
  const unread = async (person: PersonKey, scene: IMSceneType) =>
    (await signIn(service, person).get(`im/message/unRead/view?sceneType=${scene}`)).unReadMessageCount;
  expect(await unread("doctor", IMSceneType.onlineOutpatient)).toBe(2);
  expect(await unread("cashier", IMSceneType.onlineOutpatient)).toBe(0);
  expect(await unread("cashier", IMSceneType.patientConsultation)).toBe(3);
  expect(await unread("owner", IMSceneType.patientConsultation)).toBe(0);
});
