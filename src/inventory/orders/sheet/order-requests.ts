import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import type { OneRequest } from "@/base-ui/toast/one-request";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import type { KIVApiError } from "@/net/api-errors";
import { announced, refusalCode } from "../data/order-calls";
import {
  findSent,
  hasContent,
  noteMade,
  type OrderLine,
  type OrdersOfKind,
  type SentOrder,
  sentNow,
} from "../data/sent-order";

export const userAgrees = async (question: string): Promise<boolean> =>
  (await showQueryDialog("", question)) === DialogIndex.positive;

export const agreesToReplaceDraft = () => userAgrees("草稿已被同事修改，是否仍按此处的内容提交？");

/**
 * Whether an order may take the place of the service's draft that it was made from. If a colleague has saved the draft
 * since, the user decides. If it is gone, the service says so when the order is sent.
 */
export async function mayReplaceDraft(request: OneRequest, isOvertaken: () => Promise<boolean>): Promise<boolean> {
  const needsConsent = await request.run("正在核对", () => isOvertaken().catch(() => false));
  return !needsConsent || agreesToReplaceDraft();
}

/**
 * Shown instead of saving a draft on the service if the order may already have been created, because a colleague could
 * submit it again.
 */
export const tellMayBeMade = () => void Toast.show("单据可能已提交成功，草稿已保留在本机", { warning: true });

/**
 * Sends a request that the service may refuse with one of `consentCodes`. Then asks the user whether to continue.
 * Returns whether it was accepted; other errors are thrown.
 */
export async function insisting(
  attempt: (forceSubmit?: 1) => Promise<boolean>,
  consentCodes: readonly number[],
  insists: (objection: KIVApiError) => Promise<boolean> = ({ msg }) => userAgrees(msg),
): Promise<boolean> {
  try {
    return await attempt();
  } catch (error) {
    const code = refusalCode(error);
    if (code === undefined || !consentCodes.includes(code)) throw error;
    return (await insists(error as KIVApiError)) && attempt(1);
  }
}

export const sendInsisting = (
  request: OneRequest,
  send: (forceSubmit?: 1) => Promise<unknown>,
  consentCode?: number,
  insists?: (objection: KIVApiError) => Promise<boolean>,
): Promise<boolean> =>
  insisting(
    (forceSubmit) => request.complete("正在提交", () => send(forceSubmit)),
    consentCode === undefined ? [] : [consentCode],
    insists,
  );

/** Creates an order. If the user tries again after a lost reply, it isn't created twice. */
export class OrderRequest extends SureRequest {
  /** the first attempt without an answer; drafts store it, so that it is still known when they are opened again */
  sent: SentOrder | undefined;

  /** Returns whether the order was created. `note` writes `sent` into the draft. */
  async make(
    lines: readonly OrderLine[] | undefined,
    orders: OrdersOfKind,
    send: () => Promise<unknown>,
    note?: () => Promise<unknown>,
  ): Promise<boolean> {
    let { sent = sentNow(lines) } = this;
    const find = async () => (await findSent(sent, orders)) && announced(Promise.resolve("found"), orders.changes);
    const write = async () => {
      // the order was sent earlier, before this page was opened
      const earlier = this.sent && !this.isUnsure ? await find() : undefined;
      if (earlier) return earlier;
      sent = sentNow(lines);
      this.sent = sent;
      // the application may end before the answer comes
      await note?.();
      await send();
      return "made";
    };
    try {
      const outcome = await this.once("正在提交", write, find);
      if (!outcome) return false;
      this.sent = undefined;
      noteMade(sent, orders);
      if (outcome === "found" && !hasContent(sent, lines))
        await showConfirmDialog("提示", "此前提交的单据已创建成功，之后的修改未包含在内");
      return true;
    } catch (error) {
      this.sent = this.isUnsure ? sent : undefined;
      await note?.();
      throw error;
    }
  }
}
