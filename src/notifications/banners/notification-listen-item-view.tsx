/*
 * Draws one system notice as a banner whose place follows from its index. The owner keeps the list
 * of notices, and the banner asks it through `onCancel` to be removed, both when it is closed and
 * when it is read. Reading also marks the notice on the server and opens its full text. A shared
 * subject makes all mounted banners render again, so that their age stays right.
 */
import type { ReactNode } from "react";
import { Subject } from "rxjs";
import type { WSSystemMessage } from "@/base-business/online-message/records";
import { BaseComponent } from "@/base-ui/base-component";
import { KivMotion } from "@/base-ui/motion/kiv-motion";
import { UIUtils } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import { NotificationDataManager } from "@/data/notifications/notification-data-manager";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { plainText } from "../plain-text";
import { showNotice } from "../show-notice";
import { Banner, bannerMotion, bannerPlace } from "./banner";

/** Emits regularly, so that banners update their time. */
export const allNotificationUpdateObserver = new Subject<void>();

interface Props {
  /** the banner's place from above, the first is 1 */
  index: number;
  msgData: WSSystemMessage;
  /** without a key, the oldest banner is closed */
  onCancel: (key?: string) => void;
}

/** A system notice over whatever page is open, until the employee reads or closes it. */
export class NotificationListenItemView extends BaseComponent<Props> {
  /**
   * Worked out once, so the other banners keep their places when one is closed. The step of 84 is
   * the banner's minimum height of 76 plus a gap of 8: index 1 stands 8 below the status bar,
   * index 2 at 92.
   */
  private readonly rectTop = (this.props.index - 1) * Sizes.dp84 + UIUtils.safeStatusHeight() + Sizes.dp8;
  /**
   * The age counts from the creation of the banner, not from a time in the message.
   */
  private readonly arrived = new Date();

  override componentDidMount(): void {
    super.componentDidMount();
    allNotificationUpdateObserver.subscribe(() => this.requestRender()).addToDisposableBag(this);
  }

  /**
   * Every level of the message may be missing; the result is then an empty object and the render
   * falls back to its defaults.
   */
  private get data(): { title?: string; content?: string } {
    return this.props.msgData.messageBody?.messageBody?.data ?? {};
  }

  /**
   * A notice without an id is shown under the key "", so the same key is passed. Undefined would
   * select the default of `onCancel` and close the oldest banner instead.
   */
  private readonly close = (): void => this.props.onCancel(this.props.msgData.id ?? "");

  /**
   * The banner goes first, and marking isn't awaited and may fail, so neither a slow nor an
   * unreachable server keeps the employee from the text.
   */
  readonly handleShowDetail = async (): Promise<void> => {
    const { title, content } = this.data;
    this.close();
    this.markAsRead().catchIgnore();
    await showNotice(title, content);
  };

  private async markAsRead(): Promise<void> {
    const { id } = this.props.msgData;
    if (!id) return;
    await NotificationDataManager.markNotificationDataAsRead(id);
    // Comes after the marking, so that the summary is loaded once the notice counts as read.
    await NotificationDataManager.getLatestMsgSummary();
  }

  /**
   * Whole minutes, rounded down: 59 seconds give 刚刚, 90 seconds 1分钟前, and from 60 minutes on the
   * time of arrival is shown.
   */
  private get age(): string {
    const minutes = Math.floor((Date.now() - this.arrived.getTime()) / 60_000);
    if (minutes < 1) return "刚刚";
    return minutes < 60 ? `${minutes}分钟前` : TimeUtils.formatDateTimeAsThreeDays(this.arrived);
  }

  override render(): ReactNode {
    // The default title is for the banner alone; `handleShowDetail` passes on the title as it
    // came.
    const { title = "系统通知", content } = this.data;
    return (
      <KivMotion animation={bannerMotion} style={bannerPlace(this.rectTop)}>
        <Banner
          picture={
            <AssetImageView
              name="message_system"
              ignoreTheme={false}
              style={{ width: Sizes.dp36, height: Sizes.dp36 }}
            />
          }
          title={title}
          text={plainText(content)}
          onClick={this.handleShowDetail}
        >
          <KivText style={TextStyles.t12NT3}>{this.age}</KivText>
          <KivView
            airTestKey="关闭通知"
            onClick={this.close}
            style={{ ...KIVStyles.centerChild, width: Sizes.dp44, alignSelf: "stretch" }}
          >
            <IconFontView name="cross" size={Sizes.dp16} color={Colors.T3} />
          </KivView>
        </Banner>
      </KivMotion>
    );
  }
}
