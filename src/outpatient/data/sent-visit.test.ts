/*
 * Plays a visit that is created although its sender only sees an error, and checks that it is
 * found again in the list. An earlier draft made by the same request must not be mistaken for it,
 * so the time has to tell them apart.
 */
import { clock } from "@testing/afternoon";
import { signInAs } from "@testing/sign-in";
import { expect, test, vi } from "vitest";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { OutpatientAgent } from "./outpatient-agent";
import type { OutpatientListItem } from "./outpatient-replies";
import { SentVisit } from "./sent-visit";

vi.mock("@/base-ui/toast/loading-dialog", () => import("@testing/unseen-loading-dialog"));

test("finds a sheet whose answer was lost, but not one that was created earlier", async () => {
  await signInAs("doctor");
  const before = await OutpatientAgent.postCreateOnlineDraft({ type: 0 });
  // longer than any answer takes
  clock.lead += 60_000;
  const begun: (string | undefined)[] = [];
  const visit = new SentVisit();
  const begin = async () => {
    // The id is noted before the error, so the test knows which draft exists.
    begun.push((await OutpatientAgent.postCreateOnlineDraft({ type: 0 })).id);
    throw new Error("offline");
  };
  const isNameless = ({ patient }: OutpatientListItem) => !patient;
  const found = await new SureRequest().once<{ id?: string }>(
    "正在接诊",
    () => visit.send(begin),
    () => visit.find(isNameless),
  );
  // A second try would have added another id, so this also proves that the visit was sent once.
  expect(begun).toEqual([found?.id]);
  expect(found?.id).not.toBe(before.id);
});
