import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import type { OneRequest } from "@/base-ui/toast/one-request";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import type { KIVApiError } from "@/net/api-errors";
import { announced, refusalCode } from "../data/order-calls";
import { findSent, hasContent, type OrderLine, type OrdersOfKind, type SentOrder, sentNow } from "../data/sent-order";

export const userAgrees = async (question: string): Promise<boolean> =>
  (await showQueryDialog("", question)) === DialogIndex.positive;

/** In place of saving an order for colleagues to submit that may have been made already. */
export const tellMayBeMade = () => void Toast.show("单据可能已提交成功，草稿已保留在本机", { warning: true });

/**
 * Tries what the service may object to with one of `consentCodes`: the user hears its words and may insist. Answers
 * whether it was accepted; other failures are thrown.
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

/** Makes an order, a single one however often a lost reply makes the user try. */
export class OrderRequest extends SureRequest {
  /** of the first try whose answer is missing; a draft may keep it beyond its page */
  sent: SentOrder | undefined;

  /** Answers whether the order was made. */
  async make(
    lines: readonly OrderLine[] | undefined,
    orders: OrdersOfKind,
    send: () => Promise<unknown>,
  ): Promise<boolean> {
    let { sent = sentNow(lines) } = this;
    const find = async () => (await findSent(sent, orders)) && announced(Promise.resolve("found"), orders.changes);
    const write = async () => {
      // another page has tried before
      const earlier = this.sent && !this.isUnsure ? await find() : undefined;
      if (earlier) return earlier;
      sent = sentNow(lines);
      await send();
      return "made";
    };
    try {
      const outcome = await this.once("正在提交", write, find);
      if (outcome === "found" && !hasContent(sent, lines))
        await showConfirmDialog("提示", "此前提交的单据已创建成功，之后的修改未包含在内");
      return !!outcome;
    } catch (error) {
      this.sent = this.isUnsure ? sent : undefined;
      throw error;
    }
  }
}
