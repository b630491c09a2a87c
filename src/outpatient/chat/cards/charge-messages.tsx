/*
 * Draws the two chat cards about a bill and keeps them in step with it. The base class holds the
 * bill's stream, works out the status and redraws on each new value; the subclasses only lay out
 * the card. Until the stream has a bill, the status comes from the message body.
 */
import type { ReactNode } from "react";
import type { BehaviorSubject } from "rxjs";
import { StreamBuilder } from "@/base-ui/host-views/stream-builder";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { StatusTag } from "@/base-ui/views/status-mark";
import { ChargeStatus } from "@/charge/data/charge-codes";
import { Colors } from "@/theme/colors";
import { ChargeStatusTextView } from "@/views/charge/charge-status-text-view";
import { ChatMessage, type ChatMessageOptions } from "../data/chat-message";
import type { IMMsgChargeBody } from "../data/im-msg-bodies";
import { BaseRichMessageView, DetailItemView } from "./card-views";
import type { ChatBill } from "./chat-bills";

interface ChargeMessageOptions extends ChatMessageOptions {
  /**
   * Other cards about the same bill may share this stream, so a card only reads it and doesn't
   * dispose of it.
   */
  chargeInvoiceStream: BehaviorSubject<ChatBill | undefined>;
}

/**
 * What counts as paid here. Refunds are included because the patient had paid before, so the way
 * to the sheet stays open after a refund.
 */
const paidStatuses = [ChargeStatus.charged, ChargeStatus.partRefunded, ChargeStatus.refunded];

/** A card about a bill. It shows what the message says until the bill itself is loaded. */
abstract class ChargeMessage extends ChatMessage {
  readonly chargeInvoiceStream: BehaviorSubject<ChatBill | undefined>;

  constructor({ chargeInvoiceStream, ...options }: ChargeMessageOptions) {
    super(options);
    this.chargeInvoiceStream = chargeInvoiceStream;
  }

  protected get body(): IMMsgChargeBody {
    return this.obj?.body ?? {};
  }

  protected get chargeStatus(): ChargeStatus {
    // The loaded bill wins over the message: if the message says `unCharged` and the bill
    // `charged`, the card shows `charged`. With neither, the bill counts as uncharged.
    return this.chargeInvoiceStream.value?.status ?? this.body.status ?? ChargeStatus.unCharged;
  }

  override render(): ReactNode {
    // `renderCard` reads the stream's current value itself, so it has to be called inside this
    // callback to see each new bill.
    return <StreamBuilder stream={this.chargeInvoiceStream} render={() => this.renderCard()} />;
  }

  protected abstract renderCard(): ReactNode;

  /**
   * Unlike the status, these two rows have no fallback in the message and are missing until the
   * bill is loaded. A fee of 0 is still formatted; only undefined leaves the amount out.
   */
  protected renderBill(): ReactNode {
    const { abstractInfo, totalFee } = this.chargeInvoiceStream.value ?? {};
    return (
      <>
        <DetailItemView label="内容" value={abstractInfo} />
        <DetailItemView label="金额" value={totalFee === undefined ? undefined : KIVUtils.formatAmount(totalFee)} />
      </>
    );
  }
}

/** What the patient has to pay. Once he has, it leads to the doctor's sheet. */
export class ChargeInvoiceChatMessage extends ChargeMessage {
  constructor(
    options: ChargeMessageOptions,
    private readonly openSheet: () => void,
  ) {
    super(options);
  }

  _onClick(): void {
    // The status is read at the moment of the tap, not taken from the last drawing.
    if (paidStatuses.includes(this.chargeStatus)) this.openSheet();
    else void Toast.show("等待患者支付");
  }

  protected renderCard(): ReactNode {
    // The card can be tapped before payment too, but then it names no link and the tap only brings
    // up a toast.
    const { chargeStatus } = this;
    return (
      <BaseRichMessageView
        title="收费单"
        status={
          <ChargeStatusTextView chargeStatus={chargeStatus} isClosed={this.chargeInvoiceStream.value?.isClosed} />
        }
        link={paidStatuses.includes(chargeStatus) ? "查看门诊单" : undefined}
        onClick={() => this._onClick()}
      >
        {this.renderBill()}
      </BaseRichMessageView>
    );
  }
}

/** What the doctor has ordered, for the patient to agree to. */
export class ChargeInvoiceWaitPatientConfirmChatMessage extends ChargeMessage {
  protected renderCard(): ReactNode {
    // Payment implies consent, so a paid bill shows as confirmed even if the message doesn't say
    // `isConfirmed`.
    const isConfirmed = this.body.isConfirmed || paidStatuses.includes(this.chargeStatus);
    return (
      <BaseRichMessageView
        title="诊疗方案"
        status={isConfirmed ? <StatusTag text="患者已确认" /> : <StatusTag text="待患者确认" color={Colors.Y2} />}
      >
        {this.renderBill()}
      </BaseRichMessageView>
    );
  }
}
