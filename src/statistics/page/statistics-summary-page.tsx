import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { userCenter } from "@/user-center/user-center";
import { FigureGrid } from "../views/performance-stat-item";
import { CardLink, StatCard } from "../views/stat-card";
import { StatisticsSummaryPageBloc } from "./statistics-summary-page-bloc";
import { type SummaryCard, summaryCards } from "./summary-figures";

const _StatisticsSummaryCard = ({ title, figures, url }: SummaryCard): ReactNode => (
  <StatCard title={title} tools={url && <CardLink text="详情" onClick={() => void KIVNavigator.navigateToPage(url)} />}>
    <FigureGrid figures={figures} />
  </StatCard>
);

/** The employee's own work of today. */
export class StatisticsSummaryPage extends BaseBlocNetworkPage<StatisticsSummaryPageBloc> {
  override bloc = new StatisticsSummaryPageBloc();

  override getAppBarTitle(): string {
    return "今日工作";
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }
  override reloadData(): void {
    this.bloc.requestReload();
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this, ({ figures }) => !figures);
  }

  override renderContent(): ReactNode {
    const { figures = {}, loadError } = this.bloc.currentState;
    const cards = summaryCards(figures, userCenter.clinic);
    if (cards.length === 0) return <KIVEmptyView tips="暂无数据" />;
    return (
      <KivScrollView style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
        {loadError ? (
          <KivView style={{ ...KIVStyles.centerChild, height: Sizes.dp44 }} onClick={() => this.reloadData()}>
            <KivText style={TextStyles.t14NT2}>更新失败，这是上次的数据，点击重试</KivText>
          </KivView>
        ) : null}
        <View style={{ padding: Sizes.dp8, gap: Sizes.dp8 }}>
          {cards.map((card) => (
            <_StatisticsSummaryCard key={card.title} {...card} />
          ))}
        </View>
      </KivScrollView>
    );
  }
}
