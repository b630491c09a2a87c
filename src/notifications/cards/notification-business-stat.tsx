/*
 * Builds a card from one message in three layers: a title line, the key figures and the smaller
 * secondary figures. All of them read the same messageBody from the props and cope with its
 * absence, so an incomplete message gives an emptier card instead of an exception. The target of a
 * tap comes from urlOfClinicReport, and the card has no click handler when that finds no page.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Spacer } from "@/base-ui/views/layout";
import { MsgType } from "@/data/notifications/message-codes";
import type { MessageListItem } from "@/data/notifications/messages";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { Indicators } from "./indicators";
import { urlOfClinicReport } from "./work-reports";

/** Reports whose title already contains the date. */
const datedReports = [MsgType.oldBringNewDailyReport, MsgType.msgTypeDailyPharmacyEcOperateReport];

/** A card with the clinic's report for one day. */
export class NotificationBusinessStat extends BaseComponent<{ cardInfo: MessageListItem }> {
  private _renderTitleView(): ReactNode {
    // The empty object stands in for a missing body, so destructuring can't fail and the title
    // falls back to an empty string.
    const { title = "", data } = this.props.cardInfo.messageBody ?? {};
    // A title "日报" with date "2026-12-25" is shown as "日报  2026-12-25", unless the message type is
    // listed in datedReports; then the title stands alone.
    const isDated = data?.msgType !== undefined && datedReports.includes(data.msgType);
    return (
      <View style={{ ...KIVStyles.rowAlignCenter, ...KIVStyles.bottomLine, paddingBottom: Sizes.dp8 }}>
        <KivText style={TextStyles.t12NT2}>{isDated ? title : `${title}  ${data?.date ?? ""}`}</KivText>
        <Spacer />
        <KivText style={TextStyles.t12NT2} numberOfLines={1}>
          {data?.clinicName ?? ""}
        </KivText>
      </View>
    );
  }

  private _keyIndicatorView(): ReactNode {
    return <Indicators indicators={this.props.cardInfo.messageBody?.data?.keyIndicators} />;
  }

  private _secondaryIndexView(): ReactNode {
    // An indicator that doesn't set show counts as visible, and one with show set to false is
    // dropped. If none remain, Indicators renders nothing.
    const { secondaryIndicators = [] } = this.props.cardInfo.messageBody?.data ?? {};
    return <Indicators secondary indicators={secondaryIndicators.filter(({ show = true }) => show)} />;
  }

  override render(): ReactNode {
    const url = urlOfClinicReport(this.props.cardInfo);
    return (
      <KivView
        onClick={url ? () => urlDispatcher.open(url) : undefined}
        style={{
          gap: Sizes.dp12,
          marginHorizontal: Sizes.dp8,
          padding: Sizes.dp12,
          borderRadius: Sizes.dp6,
          backgroundColor: Colors.white,
        }}
      >
        {this._renderTitleView()}
        {this._keyIndicatorView()}
        {this._secondaryIndexView()}
      </KivView>
    );
  }
}
