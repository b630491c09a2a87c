import { OneRequest, stepsEnd } from "@/base-ui/toast/one-request";

/**
 * Waits for what is being sent, before the user leaves the clinic or signs out: its page still deals with the answer. It
 * removes the draft, or looks up what became of a request without an answer. Answers false if the user doesn't wait, or
 * has been told of a failure.
 */
export async function isAllSent(): Promise<boolean> {
  const waiting = new OneRequest();
  const isSent = await waiting.complete("正在保存", stepsEnd).catch(() => false);
  return isSent && waiting.isAwaited;
}
