/*
 * Turns one work report into a MessageCard with an optional line about appointments and a grid of
 * key figures. The message type decides which appointment summary is computed, and the helpers in
 * work-reports supply both that text and the url behind a tap. The card keeps no state, so its
 * content follows directly from the cardInfo prop.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivText } from "@/base-ui/views/kiv-text";
import { MsgType } from "@/data/notifications/message-codes";
import type { MessageListItem } from "@/data/notifications/messages";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { Indicators } from "./indicators";
import { MessageCard } from "./message-card";
import { displayDayCount, displayWeeksAndDaysCount, urlOfWorkReport } from "./work-reports";

/** A card with the employee's finished work or next appointments. */
export class NotificationWorkStat extends BaseComponent<{ cardInfo: MessageListItem }> {
  /**
   * Weekly reports list counts by weekday and daily ones by part of the day. For other types the
   * null leaves just the figures.
   */
  private renderAppointments(): ReactNode {
    const { cardInfo } = this.props;
    const { msgType } = cardInfo.messageBody?.data ?? {};
    // The helpers return an empty string when there are no appointments, not undefined. That is
    // why the fallback text is chosen with || here; ?? would let the empty string through.
    if (msgType === MsgType.registrationWeeklyReport)
      return this._renderInfo("预约", [displayWeeksAndDaysCount(cardInfo) || "没有预约"]);
    if (msgType === MsgType.registrationDailyReport)
      return this._renderInfo("预约", [displayDayCount(cardInfo) || "没有预约"]);
    return null;
  }

  /**
   * Each line is its own React key, so the lines passed in must differ from one another.
   */
  private _renderInfo(title: string, lines: string[]): ReactNode {
    const style = TextStyles.t14NT2;
    return (
      <View style={{ flexDirection: "row" }}>
        <KivText style={style}>{`${title}： `}</KivText>
        <View style={{ flex: 1 }}>
          {lines.map((line) => (
            <KivText key={line} style={style}>
              {line}
            </KivText>
          ))}
        </View>
      </View>
    );
  }

  override render(): ReactNode {
    const { cardInfo } = this.props;
    const { title, data } = cardInfo.messageBody ?? {};
    // This is undefined for types without a details page, which leaves the card without a click
    // handler and therefore without an arrow.
    const url = urlOfWorkReport(cardInfo);
    return (
      <MessageCard
        title={title}
        // the weekly report is about the coming days, so its date isn't shown
        note={data?.msgType === MsgType.registrationWeeklyReport ? undefined : data?.date}
        // opened through the dispatcher, because the report may be from another of the employee's clinics
        onClick={url ? () => urlDispatcher.open(url) : undefined}
      >
        <View style={{ gap: Sizes.dp8 }}>
          {this.renderAppointments()}
          <Indicators indicators={data?.keyIndicators} />
        </View>
      </MessageCard>
    );
  }
}
