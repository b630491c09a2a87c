/*
 * Lists the statements held by the settlement bloc and sends taps, pulls and scrolling back to it
 * as requests. The view keeps no data of its own. Loading, failure and emptiness are handled
 * through the base view, which is connected to the bloc on mounting. The bloc reveals a month's
 * statements in steps, so reaching the end of the list asks it for more rows.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { NetworkView } from "@/base-ui/pages/network-view";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { StatusTag } from "@/base-ui/views/status-mark";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { SettlementStatement } from "./data/settlement-agent";
import { SettlementStatus } from "./data/settlement-codes";
import { ShebaoSettlementListBloc } from "./shebao-settlement-list-bloc";

/**
 * A missing amount is formatted as 0, so the rows can pass optional fields directly.
 */
const money = (amount = 0) => KIVUtils.formatPrice(amount);

/** The statements of the chosen month. A tap opens one as a PDF. */
export class ShebaoSettleListView extends NetworkView {
  /**
   * The bloc is taken from the React context, so the view has to stand below a provider of it.
   */
  static override contextType = ShebaoSettlementListBloc.Context;

  private get bloc(): ShebaoSettlementListBloc {
    return ShebaoSettlementListBloc.fromContext(this.context);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The bloc clears its list at the start of a reload, so an empty list alone doesn't mean that
    // the month has no statements; the loading state has to be considered too.
    BlocHelper.connectLoadingStatus(this.bloc, this, ({ settlementList }) => settlementList.length === 0);
  }

  override reloadData(): void {
    this.bloc.requestReload();
  }

  override emptyContent(): ReactNode {
    return <KivEmptyItemView tips="暂无清算记录" />;
  }

  /**
   * An arrow property keeps `this` when the list calls it, and it stays the same function from one
   * drawing to the next.
   */
  private readonly _renderRow = (statement: SettlementStatement): ReactNode => {
    // Missing fields don't break a row: visitCount becomes 0, money fills in the amounts, and a
    // missing name is dropped together with its comma. A status other than settled, even an
    // undefined one, gets the tag for waiting.
    const { insuranceName, visitKindName, status, visitCount = 0, totalAmount, fundAmount, accountAmount } = statement;
    const line = { ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 };
    return (
      <KivView
        style={{
          ...line,
          ...KIVStyles.bottomLine,
          marginLeft: Sizes.listHorizontalMargin,
          paddingRight: Sizes.dp12,
          paddingVertical: Sizes.dp12,
        }}
        onClick={() => this.bloc.requestPreviewSettlementPdf(statement)}
      >
        <View style={{ flex: 1, gap: Sizes.dp4 }}>
          <View style={line}>
            <KivText style={[TextStyles.t16MT1, { flex: 1 }]} numberOfLines={1}>
              {[insuranceName, visitKindName].filter(Boolean).join("，")}
            </KivText>
            <KivText style={TextStyles.t16NT1}>{money(totalAmount)}</KivText>
          </View>
          <View style={line}>
            <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>
              {`${visitCount}人次，统筹${money(fundAmount)}，个账${money(accountAmount)}`}
            </KivText>
            {status === SettlementStatus.settled ? (
              <StatusTag text="已清算" />
            ) : (
              <StatusTag text="待清算" color={Colors.Y2} />
            )}
          </View>
        </View>
        <RightArrowView />
      </KivView>
    );
  };

  override renderContent(): ReactNode {
    // settlementList is a getter that makes a new array on each read. It is read once here, so
    // that the rows and their keys come from the same array. The end of the list may be reported
    // when nothing is left, because the bloc checks hasMore itself.
    const { settlementList, loading, hasMore } = this.bloc.currentState;
    return (
      <KivListView
        dataSource={settlementList}
        renderRow={this._renderRow}
        getRowKey={(index) => settlementList[index]?.id ?? `row-${index}`}
        loading={loading}
        finished={!hasMore}
        initialListSize={10}
        scrollEventThrottle={300}
        showScrollIndicator={false}
        onRefresh={() => this.bloc.requestReload()}
        onEndReached={() => this.bloc.requestLoadMore()}
      />
    );
  }
}
