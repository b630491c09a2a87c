import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import type { OneRequest } from "@/base-ui/toast/one-request";
import type { KIVApiError } from "@/net/api-errors";
import { refusalCode } from "../data/order-calls";

export const userAgrees = async (question: string): Promise<boolean> =>
  (await showQueryDialog("", question)) === DialogIndex.positive;

/**
 * Sends what the service may object to with `consentCode`: the user hears its words and may insist. Answers whether it
 * was accepted; other failures are thrown.
 */
export async function sendInsisting(
  request: OneRequest,
  send: (forceSubmit?: 1) => Promise<unknown>,
  consentCode?: number,
  insists: (objection: string) => Promise<boolean> = userAgrees,
): Promise<boolean> {
  const attempt = async (forceSubmit?: 1) =>
    !!(await request.run("正在提交", () => send(forceSubmit).then(() => true)));
  try {
    return await attempt();
  } catch (error) {
    if (consentCode === undefined || refusalCode(error) !== consentCode) throw error;
    return (await insists((error as KIVApiError).msg)) && attempt(1);
  }
}
