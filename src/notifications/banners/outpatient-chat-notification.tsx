/*
 * Shows a chat message as a banner that can be tapped, pushed up or left to time out. The touch
 * handlers turn finger movement into topY, which places the surrounding KivMotion. There are two
 * ways out, and both hide the overlay stored under the conversation id: leave does so after the
 * closing motion, open does so at once and then navigates. The isShowed flag follows mounting and
 * unmounting, so that leave can tell after its wait whether this instance is still the one on
 * screen.
 */
import type { HostTouchEvent } from "@host";
import { createRef, type ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivMotion } from "@/base-ui/motion/kiv-motion";
import { KivOverlay } from "@/base-ui/navigator/kiv-overlay";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { delayed } from "@/common-base-module/async";
import type { IMMsg } from "@/outpatient/chat/data/im-msg";
import { messageSummary } from "@/outpatient/chat/data/im-text";
import { Sizes } from "@/theme/sizes";
import { urlDispatcher } from "@/url-dispatcher/url-dispatcher";
import { URLProtocols } from "@/url-dispatcher/url-protocols";
import { openPatientChat } from "@/views/patient/open-patient-chat";
import { Banner, bannerMotion, bannerPlace } from "./banner";

const timeOnScreen = 4000;
const restingTop = Sizes.dp64;
/** Movements below this distance count as a tap. Moving further up closes the banner. */
const dragSlop = 10;

interface ChatNotificationProps {
  data: IMMsg;
  /** for follow-ups: the patient */
  patientId?: string | undefined;
}

/** A patient's message above the current page. It disappears after a while, or when it is pushed up. */
export class OutpatientChatNotification extends BaseComponent<ChatNotificationProps, { topY: number }> {
  override state = { topY: restingTop };
  private readonly motion = createRef<KivMotion>();
  private startY = 0;
  private endY = 0;
  private isShowed = false;

  override componentDidMount(): void {
    super.componentDidMount();
    this.isShowed = true;
    delayed(timeOnScreen)
      .subscribe(() => this.leave())
      .addToDisposableBag(this);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.isShowed = false;
  }

  /**
   * Reached from the timer and from an upward drag. The flag has to be read after the await,
   * because the component can be unmounted while the motion is still running.
   */
  private readonly leave = async (): Promise<void> => {
    await this.motion.current?.destroy();
    // another banner of the same conversation may have taken this one's place
    if (this.isShowed) KivOverlay.hide(this.conversationId);
  };

  private get conversationId(): string {
    return this.props.data.conversationId ?? "";
  }

  private readonly open = async (): Promise<void> => {
    KivOverlay.hide(this.conversationId);
    const { patientId } = this.props;
    const url = `${URLProtocols.OUTPATIENT_NET_OUTPATIENT}?conversationId=${this.conversationId}`;
    // Without a patient the url is simply opened. With one, the chat is opened unless the
    // dispatcher reports the url as shown, so a tap inside that conversation does no more than
    // hide the banner.
    if (!patientId) urlDispatcher.open(url);
    else if (!(await urlDispatcher.isShown(url))) await openPatientChat(patientId, this.conversationId);
  };

  private readonly startDrag = ({ page_y }: HostTouchEvent): void => {
    this.startY = this.endY = page_y;
  };

  private readonly drag = (event: HostTouchEvent): void => {
    this.endY = event.page_y;
    // The distance counts in both directions here, so a downward pull of 11 consumes the event
    // too, although the banner stays where it is.
    if (Math.abs(this.endY - this.startY) > dragSlop) event.consume();
    // Capping the offset at 0 allows upward movement alone: from 200 to 170 the banner rises by
    // 30, from 200 to 230 it stays at restingTop.
    this.setState({ topY: restingTop + Math.min(this.endY - this.startY, 0) });
  };

  private readonly endDrag = (): void => {
    // Upward distance is positive here. From 200 to 185 is 15 and closes the banner; from 200 to
    // 190 is exactly 10, so it returns to restingTop. A cancelled touch is judged the same way.
    if (this.startY - this.endY > dragSlop) void this.leave();
    else this.setState({ topY: restingTop });
  };

  override render(): ReactNode {
    return (
      <KivMotion ref={this.motion} animation={bannerMotion} style={bannerPlace(this.state.topY)}>
        <Banner
          picture={
            <AssetImageView
              name="home_navi_communication"
              ignoreTheme={false}
              style={{ width: Sizes.dp36, height: Sizes.dp36 }}
            />
          }
          title="患者发来新消息"
          text={messageSummary(this.props.data)}
          onClick={this.open}
          onTouchDown={this.startDrag}
          onTouchMove={this.drag}
          onTouchEnd={this.endDrag}
          onTouchCancel={this.endDrag}
        />
      </KivMotion>
    );
  }
}
