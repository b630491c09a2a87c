/*
 * Holds the main tabs, draws the selected one above the navigation bar and keeps the badges up to
 * date. After mounting, it either opens the choice of the clinic or subscribes to upgrades and
 * messages; their news goes through `showBadge`, which changes the tab's entry and asks for a new
 * drawing. A tap on the bar comes back as an index and takes the same way to the screen. The back
 * button leaves the application only on a second press shortly after the first.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { startWith } from "rxjs";
import { KivPlatformMix } from "@/base-business/native/kiv-platform-mix";
import { onlineMessageManager } from "@/base-business/online-message/online-message-manager";
import { KivOverlay, OverlayViewKey } from "@/base-ui/navigator/kiv-overlay";
import { BasePage } from "@/base-ui/pages/base-page";
import { Toast } from "@/base-ui/toast/toast";
import { IconFontView } from "@/base-ui/views/icon-font";
import { newsOf } from "@/bloc/page-news";
import { NotificationDataManager } from "@/data/notifications/notification-data-manager";
import { bootLoader } from "@/shared/boot/boot-loader";
import { type UpgradeInfo, upgradeDataManager } from "@/shared/upgrade/upgrade-data-manager";
import { Colors } from "@/theme/colors";
import type { IconName } from "@/theme/icon-glyphs";
import { openClinicChoice } from "@/user-center/first-page";
import { userCenter } from "@/user-center/user-center";
import { UserCenterPage } from "../me/user-center-page";
import { NotificationPage } from "../messages/notification-page";
import { BottomNavigationBar } from "./bottom-navigation-bar";
import { HomePage } from "./home-page";

/**
 * The values must match the positions in `_tabItems`, because the starting tab is given by its id
 * but looked up by its position.
 */
enum _TabId {
  tabIdHome = 0,
  tabIdMsg = 1,
  tabIdUserCenter = 2,
}

/**
 * `badge` changes while the page lives; the other values stay. `pageBuilder` is a function, so a
 * tab's page isn't created before it is needed.
 */
interface TabItem {
  id: _TabId;
  title: string;
  icon: IconName;
  badge: number;
  pageBuilder: () => ReactNode;
}

/** seconds in which the user has to press back again to leave the application */
const exitPatience = 3;

/** The page with the main tabs, shown after signing in. */
export class HomeTabPage extends BasePage {
  /**
   * Just the selected tab's builder is called, so leaving a tab removes its page. `HomePage` and
   * its bloc are therefore made again on each return.
   */
  private readonly _tabItems: TabItem[] = [
    { id: _TabId.tabIdHome, title: "首页", icon: "Home", badge: 0, pageBuilder: () => <HomePage /> },
    { id: _TabId.tabIdMsg, title: "消息", icon: "my_message", badge: 0, pageBuilder: () => <NotificationPage /> },
    { id: _TabId.tabIdUserCenter, title: "我", icon: "Me", badge: 0, pageBuilder: () => <UserCenterPage /> },
  ];
  private _currentTabIndex: number = _TabId.tabIdHome;
  /** Static, because the page is created again with every switch of the clinic. */
  private static _upgradeInfo: UpgradeInfo | undefined;
  /**
   * The time of the last press that showed the hint, in milliseconds, or undefined if none counts.
   */
  private lastBackPressedTime: number | undefined;

  override getAppBar(): ReactNode {
    return null;
  }
  override getShowStatusBar(): boolean {
    // each tab draws its own status bar
    return false;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (!userCenter.clinic) {
      // the service hasn't told one at the sign-in
      openClinicChoice();
      // Without a clinic nothing below is started: no subscriptions, no badges and no payment
      // dialog.
      return;
    }
    // Shows what an earlier instance already knew, before the observer has anything to tell.
    this._updateRedPoint();
    upgradeDataManager.upgradeObserver
      .subscribe((upgrade) => {
        // An undefined value is stored too, which removes the dot.
        HomeTabPage._upgradeInfo = upgrade;
        this._updateRedPoint();
      })
      .addToDisposableBag(this);
    this.followMessages();
    // Loaded separately and not awaited, so the tabs don't wait for it. A failure here is ignored.
    import("../after-sign-in/kiv-pay-ad-dialog").then(({ offerPayChannel }) => offerPayChannel()).catchIgnore();
  }

  private followMessages(): void {
    const { sObserver } = NotificationDataManager;
    // Subscribed before the first summary is requested below, so that its answer reaches the
    // badge.
    sObserver.subscribe((summary) => this.showBadge(_TabId.tabIdMsg, summary.getNewMsgCount)).addToDisposableBag(this);
    // `startWith` causes one request right away; without it the badge would wait for the first
    // system message. A failed request is ignored inside the stream, which goes on with the next
    // message.
    newsOf(onlineMessageManager.systemMessageNotifyObserver)
      .pipe(startWith(undefined))
      .subscribe(() => NotificationDataManager.getLatestMsgSummary().catchIgnore())
      .addToDisposableBag(this);
  }

  private showBadge(id: _TabId, badge: number): void {
    // The entry is changed in place, which React doesn't notice, hence the request to draw on the
    // next line. Each id has an entry in `_tabItems`, so the search finds one.
    this._tabItems.find((item) => item.id === id)!.badge = badge;
    this.requestRender();
  }

  _updateRedPoint(): void {
    // The 1 means just that there is something to show. `renderContent` turns it into "" for this
    // tab, which the bar draws as a dot and not as a number.
    this.showBadge(_TabId.tabIdUserCenter, HomeTabPage._upgradeInfo ? 1 : 0);
  }

  private readonly _onTabItemChanged = (index: number): void => {
    this._currentTabIndex = index;
    this.requestRender();
  };

  override onBackClick(): void {
    // this dialog is an overlay and not a route, so it has to be closed here
    if (KivOverlay.hide(OverlayViewKey.kivPayAdDialog)) return;
    const now = Date.now();
    const { lastBackPressedTime } = this;
    // The seconds are rounded before they are compared. After 2.4 s the result is 2 and the
    // application exits; after 2.5 s it is 3, and the press counts as a first one again.
    if (lastBackPressedTime !== undefined && Math.round((now - lastBackPressedTime) / 1000) < exitPatience) {
      // Forgets the press, so that if the page lives on after the exit, leaving takes two presses
      // again.
      this.lastBackPressedTime = undefined;
      void KivPlatformMix.exitApp();
      return;
    }
    this.lastBackPressedTime = now;
    void Toast.show("再按一次退出应用");
  }

  override renderContent(): ReactNode {
    // Runs with each drawing, not just the first, so it is called again after a change of tab or
    // badge.
    bootLoader.onHomePageShow();
    return (
      <View style={{ flex: 1 }}>
        <View style={{ flex: 1 }}>{this._tabItems[this._currentTabIndex]!.pageBuilder()}</View>
        <BottomNavigationBar
          items={this._tabItems.map(({ id, title, icon, badge }) => ({
            title,
            icon: <IconFontView name={icon} />,
            activeIcon: <IconFontView name={icon} color={Colors.mainColor} />,
            // an upgrade is shown as a dot
            badge: badge && id === _TabId.tabIdUserCenter ? "" : badge,
          }))}
          currentIndex={this._currentTabIndex}
          onSelectChanged={this._onTabItemChanged}
        />
      </View>
    );
  }
}
