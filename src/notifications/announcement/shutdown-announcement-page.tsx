/*
 * Shows the state of an outage and reads the announcement again every 30 seconds while the page is
 * mounted. Each successful read replaces the type, the status and the details, and then asks for a
 * render, which derives colours, heading, texts and the button from them. A failed or empty read
 * changes nothing. The way back depends on unsaved work and on whether somebody is signed in.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { timer } from "rxjs";
import { KivPlatformMix } from "@/base-business/native/kiv-platform-mix";
import { openWork } from "@/base-business/open-work";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { KivToolBarButtonStyle2 } from "@/base-ui/tool-bar/kiv-tool-bar";
import { UIUtils } from "@/base-ui/utils/ui-utils";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { DividerLine } from "@/base-ui/views/dividers";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { SizedBox } from "@/base-ui/views/layout";
import { LogUtils } from "@/common-base-module/log";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { mayCloseAllPages, openHome, openSignIn } from "@/user-center/first-page";
import { userCenter } from "@/user-center/user-center";
import {
  type MaintenanceNoticeConfig,
  NotificationStatus,
  NotificationType,
  readAnnouncement,
} from "./service-announcement";

const pollingPeriod = 30 * 1000;
/**
 * `show` gives the route this name and `isShown` looks for it, so both have to use the same
 * constant.
 */
const routeName = "ShutdownAnnouncementPage";

interface PageStyle {
  titleColor: string;
  background: string;
}

/**
 * Takes the colour as "r,g,b" without alpha, such as "28,136,255", and fades it from 10% at the
 * top to nothing at the bottom.
 */
const fading = (color: string) => `linear-gradient(180deg, rgba(${color},0.10) 0%, rgba(255,255,255,0.00) 100%)`;

/** The colours of the page: orange for faults, blue to green for planned work. */
export function updatePageStyle(type: NotificationType, status: NotificationStatus): PageStyle {
  const { error, pending, success } = NotificationStatus;
  // A fault stays orange in every status, even after success. Other types are blue during error
  // and pending and green after success; with init or reBack they fall through to orange as well.
  if (type !== NotificationType.error) {
    if (status === error || status === pending) return { titleColor: "#266BB6", background: fading("28,136,255") };
    if (status === success) return { titleColor: Colors.Y2, background: fading("30,199,97") };
  }
  return { titleColor: Colors.Y2, background: fading("255,154,28") };
}

/** The texts for announcements without details. */
const defaultDetails: Record<NotificationStatus, string> = {
  [NotificationStatus.init]: "正在了解服务状态，请稍候。",
  [NotificationStatus.error]: "服务暂时无法使用，我们正在处理。恢复后本页会自动更新。",
  [NotificationStatus.pending]: "服务正在恢复，请稍候。恢复后本页会自动更新。",
  [NotificationStatus.success]: "服务已恢复，可以继续使用。",
  [NotificationStatus.reBack]: "服务正常，可以继续使用。",
};

/**
 * Replaces all pages during an outage. When it is over, the user can return to the client. Pages with unsaved work stay
 * below, and he returns to them.
 */
export class ShutdownAnnouncementPage extends BasePage<{ url: string }> {
  /**
   * Until the first read succeeds, the page shows a fault whose state is still being looked up,
   * without a button. These are plain fields, so a change needs `requestRender`.
   */
  private type = NotificationType.error;
  private status = NotificationStatus.init;
  /**
   * The last announcement that could be read; it stays through failed reads.
   */
  private maintenanceDetail: MaintenanceNoticeConfig | undefined;

  static show({ url }: { url: string }): Promise<unknown> {
    // Clearing the stack would destroy pages with unsaved work, so they stay below, and `enter`
    // goes back to them.
    const clearStack = !openWork.isAtRisk();
    return KIVNavigator.navigateToPage(<ShutdownAnnouncementPage url={url} />, { clearStack, routeName });
  }

  /**
   * Looks through the whole stack, so the page also counts as shown while another route covers it.
   */
  static get isShown(): boolean {
    return KIVNavigator.getAllRoutes().some((route) => route.routeName === routeName);
  }

  override getAppBar(): ReactNode {
    return null;
  }
  /**
   * The page draws behind the system's bars. `renderContent` adds their heights itself, in the
   * spacer at the top and in the logo's distance from the bottom.
   */
  override getShowStatusBar(): boolean {
    return false;
  }
  override getShowBottomSafeArea(): boolean {
    return false;
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Emits at once and then after each period. Errors are caught within each read, so one failure
    // doesn't end the polling, and the subscription is disposed with the page.
    timer(0, pollingPeriod)
      .subscribe(() => this.updateOSSConfigInfo().catchIgnore())
      .addToDisposableBag(this);
  }

  async updateOSSConfigInfo(): Promise<void> {
    const config = await readAnnouncement(this.props.url);
    // A missing or empty file keeps the last state. The button therefore needs an announcement
    // that says success or reBack; the file's removal doesn't bring it.
    if (!config) return;
    LogUtils.d("updateOSSConfigInfo =======> ");
    // The same defaults as in the outage watch: an announcement with nothing but a title is a
    // fault that still lasts. `??` keeps the status init, which is 0.
    this.type = config.type ?? NotificationType.error;
    this.status = config.status ?? NotificationStatus.error;
    this.maintenanceDetail = config;
    this.requestRender();
  }

  /** Leaves the application, because no page can be used. */
  override async onBackClick(): Promise<void> {
    if (await mayCloseAllPages()) await KivPlatformMix.exitApp();
  }

  /**
   * Checks for unsaved work at the time of the press. If there is any, one pop uncovers the pages
   * that `show` left below; otherwise a new first page is opened.
   */
  private readonly enter = (): void => {
    if (openWork.isAtRisk()) KIVNavigator.pop();
    else if (userCenter.isLogin()) openHome();
    else openSignIn();
  };

  private renderTitle(color: string): ReactNode {
    if (this.status === NotificationStatus.success)
      return (
        <View style={{ alignItems: "center", marginBottom: Sizes.dp24 }}>
          <IconFontView name="Chosen" size={Sizes.dp40} color={Colors.mainColor} />
        </View>
      );
    // Maintenance has a fixed heading, even if the announcement brings its own title. For other
    // types an empty title falls back to the default, as does the time before the first read.
    const { type, title } = this.maintenanceDetail ?? {};
    const text = type === NotificationType.maintenance ? "系统维护中" : title || "服务故障公告";
    return (
      <View>
        <KivText style={[TextStyles.t22MT2, { color, textAlign: "center", marginHorizontal: Sizes.dp20 }]}>
          {text}
        </KivText>
        <DividerLine lineHeight={Sizes.dp3} color={color} style={{ ...Sizes.marginLTRB(Sizes.dp20), opacity: 0.5 }} />
      </View>
    );
  }

  private renderDetails(): ReactNode {
    const { content, startTime, endTime } = this.maintenanceDetail ?? {};
    const isOver = this.status === NotificationStatus.success;
    // An unset time leaves undefined in the list, which is filtered out before rendering. After
    // success the end time is labelled as the recovery, before that as an expectation.
    const times = [
      startTime && `开始时间：${TimeUtils.formatDatetimeAsRecent(startTime)}`,
      endTime && `${isOver ? "恢复时间" : "预计恢复"}：${TimeUtils.formatDatetimeAsRecent(endTime)}`,
    ];
    return (
      <View style={{ gap: Sizes.dp4, marginHorizontal: Sizes.dp20 }}>
        <KivText style={[TextStyles.t16NT1, { marginBottom: Sizes.dp12 }, isOver && { textAlign: "center" }]}>
          {content || defaultDetails[this.status]}
        </KivText>
        {times.filter(Boolean).map((time) => (
          <KivText key={time} style={[TextStyles.t14NT2, isOver && { textAlign: "center" }]}>
            {time}
          </KivText>
        ))}
      </View>
    );
  }

  override renderContent(): ReactNode {
    const { titleColor, background } = updatePageStyle(this.type, this.status);
    // A withdrawn announcement also offers the way back, but keeps the heading, since
    // `renderTitle` swaps it for the icon on success alone.
    const isUsable = this.status === NotificationStatus.success || this.status === NotificationStatus.reBack;
    return (
      <View style={{ flex: 1, backgroundImage: background }}>
        <SizedBox height={Sizes.dp80 + UIUtils.safeStatusHeight()} />
        {this.renderTitle(titleColor)}
        {this.renderDetails()}
        {isUsable && (
          <View style={{ alignItems: "center", marginTop: Sizes.dp40 }}>
            <KivToolBarButtonStyle2
              text="进入KIV系统"
              style={{ width: Sizes.dp160, borderColor: "#D9DBE3" }}
              onClick={this.enter}
            />
          </View>
        )}
        <AssetImageView
          name="home_logo"
          ignoreTheme={false}
          style={{
            position: "absolute",
            bottom: Sizes.dp60 + UIUtils.safeAreaBottomHeight(),
            alignSelf: "center",
            width: Sizes.dp102,
            height: Sizes.dp14,
            marginVertical: Sizes.dp18,
          }}
        />
      </View>
    );
  }
}
