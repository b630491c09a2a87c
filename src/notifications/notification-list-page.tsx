/*
 * Shows the paged messages of one category, each on that category's card, under headings that give
 * the time. The page's bloc holds the messages and the loading flags; renderContent turns its
 * current state into rows, and renderRow draws one row and reads the message before it to decide
 * about a heading. Reaching the end of the list asks the bloc for more. After a failed load an
 * extra row without a message takes over that task, and tapping it runs the same loadMore.
 */
import { View } from "@host";
import type { ComponentType, ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { MsgCategory } from "@/data/notifications/message-codes";
import type { MessageListItem } from "@/data/notifications/messages";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { NotificationBusinessStat } from "./cards/notification-business-stat";
import { NotificationWorkStat } from "./cards/notification-work-stat";
import { NotificationSystemCardView, NotificationTodoCardView } from "./cards/text-cards";
import { NotificationListPageBloc } from "./notification-list-page-bloc";

interface Props {
  msgType: MsgCategory;
  title: string;
}

/**
 * Record makes this table complete: a category added to MsgCategory doesn't compile until it has a
 * card here.
 */
const cards: Record<MsgCategory, ComponentType<{ cardInfo: MessageListItem }>> = {
  [MsgCategory.categorySystem]: NotificationSystemCardView,
  [MsgCategory.categoryTodo]: NotificationTodoCardView,
  [MsgCategory.categoryWorkReport]: NotificationWorkStat,
  [MsgCategory.categoryStatIncome]: NotificationBusinessStat,
};

const _TimeView = ({ time }: { time: string }): ReactNode => (
  <View style={{ ...KIVStyles.centerChild, height: Sizes.dp50 }}>
    <KivText style={TextStyles.t12NT2}>{time}</KivText>
  </View>
);

const RetryRow = ({ onClick }: { onClick: () => void }): ReactNode => (
  <KivView onClick={onClick} style={{ ...KIVStyles.centerChild, height: Sizes.dp50 }}>
    <KivText style={TextStyles.t14NT2}>加载失败，点击重试</KivText>
  </KivView>
);

/** The messages of one category, newest first. */
export class NotificationListPage extends BaseBlocNetworkPage<NotificationListPageBloc, Props> {
  constructor(props: Props) {
    super(props);
    this.bloc = new NotificationListPageBloc(props.msgType);
  }

  override getAppBarTitle(): string {
    return this.props.title;
  }

  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this, ({ isEmpty }) => isEmpty);
  }

  override reloadData(): void {
    void this.bloc.requestRetryLoad();
  }

  override emptyContent(): ReactNode {
    return <KIVEmptyView tips="暂无消息" />;
  }

  /**
   * An arrow function in a field keeps its `this` when the list or the retry row calls it, and
   * stays the same function from one render to the next.
   */
  private readonly loadMore = () => void this.bloc.requestLoadMore();

  /**
   * An undefined item stands for the retry row that renderContent appends. Headings compare the
   * formatted texts, not the moments, so messages whose times read alike share one. If three rows
   * read A, A, B, rows 0 and 2 get a heading and row 1 gets a small gap.
   */
  private readonly renderRow = (item: MessageListItem | undefined, index: number): ReactNode => {
    if (!item) return <RetryRow onClick={this.loadMore} />;
    const Card = cards[this.props.msgType];
    // For row 0 this reads index -1, which gives undefined, so the first message has a heading.
    const above = this.bloc.currentState.detailInfo[index - 1];
    const time = TimeUtils.formatDatetimeAsRecent(item.created);
    // messages with the same time only show it once
    const isFirstOfItsTime = !above || TimeUtils.formatDatetimeAsRecent(above.created) !== time;
    return (
      <View>
        {isFirstOfItsTime ? <_TimeView time={time} /> : <View style={{ height: Sizes.dp8 }} />}
        <Card cardInfo={item} />
      </View>
    );
  };

  override renderContent(): ReactNode {
    // After an error, 20 messages make 21 rows. The list passes just the index to getRowKey, and
    // index 20 has no message, so that row's key is "retry".
    const { detailInfo, loading, loadError, hasMore } = this.bloc.currentState;
    return (
      <KivListView<MessageListItem | undefined>
        dataSource={loadError ? [...detailInfo, undefined] : detailInfo}
        renderRow={this.renderRow}
        getRowKey={(index) => detailInfo[index]?.id ?? "retry"}
        loading={loading}
        finished={!hasMore}
        // after an error, only a tap loads again, because the end stays visible and would trigger it repeatedly
        onEndReached={loadError ? undefined : this.loadMore}
        style={{ flex: 1 }}
      />
    );
  }
}
