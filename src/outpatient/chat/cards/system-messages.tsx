/*
 * Draws the service's own lines as a small box in the middle of the chat and words them. The
 * subclasses finish their sentence in the constructor and pass it up to SystemTextMessage, which
 * stores it as the message's text and draws it with SystemCenterText. Two of the sentences contain
 * a duration that durationText words from milliseconds.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ChatMessage, type ChatMessageOptions } from "../data/chat-message";
import { durationText, hourMs } from "../data/duration-text";

export const SystemCenterText = ({ text }: { text: string }): ReactNode => (
  <View
    style={{
      alignSelf: "center",
      maxWidth: "85%",
      paddingHorizontal: Sizes.dp8,
      paddingVertical: Sizes.dp4,
      borderRadius: Sizes.dp4,
      backgroundColor: Colors.D2,
    }}
  >
    <KivText style={[TextStyles.t12NT2, { flexShrink: 1, textAlign: "center" }]}>{text}</KivText>
  </View>
);

/** A line of the service in the middle of the chat. */
export class SystemTextMessage extends ChatMessage {
  constructor(text: string | undefined, options: ChatMessageOptions = {}) {
    // The text stands after the spread, so it wins over a text that the options bring along.
    super({ ...options, text });
  }

  override get isSystemMsg(): boolean {
    return true;
  }

  override render(): ReactNode {
    return <SystemCenterText text={this.text ?? ""} />;
  }
}

/** Patient and doctor are told different things. */
export class SystemCustomTextMessage extends SystemTextMessage {
  constructor(
    readonly patientMsg: string | undefined,
    readonly doctorMsg: string | undefined,
  ) {
    // The doctor's wording becomes the text that is drawn; the patient's is merely kept in its
    // field.
    super(doctorMsg);
  }
}

export class ConversionStartMessage extends SystemTextMessage {
  /** `refundTime`: after so many hours without an answer the patient gets his money back */
  constructor({ refundTime = 0, ...options }: ChatMessageOptions & { refundTime?: number | undefined }) {
    // Hours become milliseconds first: 1.5 reads 1小时30分钟. A missing refundTime counts as 0, for
    // which the sentence names no time.
    super(`咨询开始，${durationText(refundTime * hourMs)}无回复将自动退款`, options);
  }
}

export class ConversionTimeoutRefundMessage extends SystemTextMessage {
  constructor(options: ChatMessageOptions) {
    super("医生未及时回复已自动退费", options);
  }
}

export class ChargeCalculating extends SystemTextMessage {
  constructor(options: ChatMessageOptions) {
    super("订单正在划价，请稍候", options);
  }
}

export class ConsultationFinishMessage extends SystemTextMessage {
  constructor(options: ChatMessageOptions & { consultationCreateTime: Date | undefined }) {
    const { consultationCreateTime: start, createdAt: end } = options;
    // If the start or the end is unknown, the sentence stops after 共会话.
    super(`咨询结束，共会话${start && end ? durationText(end.getTime() - start.getTime()) : ""}`, options);
  }
}
