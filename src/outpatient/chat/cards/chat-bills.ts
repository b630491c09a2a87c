import { BehaviorSubject, concat, EMPTY, filter, merge, startWith, switchMap } from "rxjs";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { ChargeAgent } from "@/charge/data/charge-agent";
import { DisposableTracker } from "@/common-base-module/disposable";
import { add } from "@/data/goods/quantities";
import { type ChargeCacheStatus, imCacheManager } from "../data/im-cache-manager";

/** What a card shows of a bill. */
export interface ChatBill extends ChargeCacheStatus {
  abstractInfo?: string | undefined;
  totalFee?: number | undefined;
}

/** Keeps the bills of a chat's cards up to date. Cards about the same bill share one stream. */
export class ChatBills extends DisposableTracker {
  private readonly streams = new Map<string, BehaviorSubject<ChatBill | undefined>>();

  streamOf(chargeSheetId = ""): BehaviorSubject<ChatBill | undefined> {
    let stream = this.streams.get(chargeSheetId);
    if (!stream) {
      stream = new BehaviorSubject<ChatBill | undefined>(undefined);
      this.streams.set(chargeSheetId, stream);
      this.addDisposable((chargeSheetId ? versionsOf(chargeSheetId) : EMPTY).subscribe(stream));
    }
    return stream;
  }
}

/**
 * First the bill as this device saw it last, then the service's version after each change. Failed requests are ignored.
 */
function versionsOf(id: string) {
  const { chargeMsgObserver, connectedObserver } = onlineMessageManager;
  const changes = merge(chargeMsgObserver.pipe(filter(({ chargeSheetId }) => chargeSheetId === id)), connectedObserver);
  const fresh = changes.pipe(
    startWith(undefined),
    switchMap(() => read(id).catchIgnore()),
  );
  return concat(imCacheManager.getChargeStatus(id), fresh).pipe(filter((bill) => !!bill));
}

async function read(id: string): Promise<ChatBill> {
  const { status, isClosed, abstractInfo, chargeSheetSummary } = await ChargeAgent.getChargeInvoiceDetail(id);
  void imCacheManager.updateChargeStatus(id, { status, isClosed });
  const { needPayFee, receivedFee, afterRoundingDiscountedTotalFee } = chargeSheetSummary ?? {};
  // what was bargained counts; of a refunded bill only the total is left
  const totalFee = add(needPayFee, receivedFee) || afterRoundingDiscountedTotalFee;
  return { status, isClosed, abstractInfo, totalFee };
}
