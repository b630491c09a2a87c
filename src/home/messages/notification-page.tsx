/*
 * Draws one tappable line for each category in a fixed table, filtered by the newest message
 * summary. The page keeps its own reference to that summary: it starts with the observer's current
 * value, and a value published later replaces it and requests a render. The filter and the badges
 * both read this reference, so they agree within one render. A tap hands the category's type and
 * title to the list page, whose module comes through a dynamic import.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { sharedPreferences } from "@/base-business/preferences";
import { KivButton } from "@/base-ui/buttons/kiv-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { latePage } from "@/base-ui/pages/late-page";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { BadgeMark } from "@/base-ui/views/badge";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { MsgCategory } from "@/data/notifications/message-codes";
import { NotificationDataManager } from "@/data/notifications/notification-data-manager";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";

/**
 * `msgType` is the React key, the lookup key in the summary and the parameter of the list page, so
 * two entries must not share one.
 */
interface Category {
  msgType: MsgCategory;
  title: string;
  hint: string;
  picture: PictureName;
  /** not shown in drugstores */
  forClinics?: boolean;
}

/**
 * The order here is the order on the screen, since filtering keeps it. A title is also passed to
 * the list page and used as `airTestKey`, so changing one reaches further than this tab.
 */
const categories: readonly Category[] = [
  { msgType: MsgCategory.categorySystem, title: "系统通知", hint: "更新、维护和规范提醒", picture: "message_system" },
  {
    msgType: MsgCategory.categoryTodo,
    title: "待办提醒",
    hint: "随访和需要您处理的事",
    picture: "message_todo",
    forClinics: true,
  },
  {
    msgType: MsgCategory.categoryWorkReport,
    title: "工作报告",
    hint: "您的接诊、预约和库存情况",
    picture: "message_work_report",
    forClinics: true,
  },
  {
    msgType: MsgCategory.categoryStatIncome,
    title: "经营日报",
    hint: "门店每天的收入和客流",
    picture: "message_income",
  },
];

/** The messages tab: one line for each kind of message. */
export class NotificationPage extends BasePage {
  /**
   * Taking the observer's present value lets the first render use a summary that was there before
   * the page was mounted.
   */
  private msgSummary = NotificationDataManager.sObserver.value;

  override getAppBarTitle(): string {
    return "消息";
  }
  override getAppBarBackIconStatus(): boolean {
    return false;
  }
  override getShowBottomSafeArea(): boolean {
    return false;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Written once per mount, in milliseconds since the epoch, whether or not the request below
    // succeeds.
    sharedPreferences.setInt(NotificationDataManager.PREF_LAST_FETCH_MSG_TIME, Date.now());
    // Subscribed before the request starts, because the page doesn't use the request's own result:
    // a new summary reaches it through this subscription alone.
    NotificationDataManager.sObserver
      .subscribe((summary) => {
        this.msgSummary = summary;
        this.requestRender();
      })
      .addToDisposableBag(this);
    NotificationDataManager.getLatestMsgSummary().catchIgnore();
  }

  navigateToPage(msgType: MsgCategory, title: string): void {
    const page = latePage(() => import("@/notifications/notification-list-page"), "NotificationListPage", {
      msgType,
      title,
    });
    void KIVNavigator.navigateToPage(page);
  }

  /** The categories that the service has for the employee, or all until it has answered. */
  private shown(): Category[] {
    // An empty list counts as not answered, so it hides nothing by itself. With it, a clinic sees
    // four lines and a drugstore two, system and income. If the summary has just a system item,
    // one line is left in both.
    const { messages } = this.msgSummary;
    return categories.filter(
      ({ msgType, forClinics }) =>
        !(forClinics && userCenter.clinic?.isDrumelo) &&
        (messages.length === 0 || !!this.msgSummary.getItemByCategoryType(msgType)),
    );
  }

  /**
   * A count of 0 becomes undefined through `||`, as does a category without an item, so
   * `BadgeMark` gets no value instead of a zero.
   */
  override renderContent(): ReactNode {
    return (
      <View style={{ flex: 1 }}>
        {this.shown().map(({ msgType, title, hint, picture }) => (
          <KivButton
            key={msgType}
            airTestKey={title}
            pressColor={Colors.buttonPressed}
            onClick={() => this.navigateToPage(msgType, title)}
            style={{
              ...KIVStyles.rowAlignCenter,
              padding: 0,
              paddingHorizontal: Sizes.listHorizontalMargin,
              height: Sizes.dp68,
              gap: Sizes.dp12,
              borderRadius: 0,
              backgroundColor: Colors.white,
            }}
          >
            <AssetImageView name={picture} ignoreTheme={false} style={{ width: Sizes.dp36, height: Sizes.dp36 }} />
            <View style={{ flex: 1 }}>
              <KivText style={TextStyles.t16MT1}>{title}</KivText>
              <KivText style={TextStyles.t14NT3} numberOfLines={1}>
                {hint}
              </KivText>
            </View>
            <BadgeMark value={this.msgSummary.getItemByCategoryType(msgType)?.newMessageCount || undefined} />
            <RightArrowView />
          </KivButton>
        ))}
      </View>
    );
  }
}
