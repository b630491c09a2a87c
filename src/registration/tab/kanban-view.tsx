/*
 * Draws the board of a tab below a bar with the day, the counts and an arrow on either side. It
 * holds no board data itself: each render reads the bloc's state, sets the status fields of
 * `NetworkView` from it and lets that base class draw the part below the bar. The arrows and a
 * reload go back to the bloc as requests. `renderContent` turns the reply into columns and chooses
 * between two boards, whose taps lead to `openRegistration` and `createRegistration`.
 */
import { View } from "@host";
import { addDays } from "date-fns";
import type { ReactNode } from "react";
import { NetworkView } from "@/base-ui/pages/network-view";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { BookingRules } from "@/data/settings/dentistry-config";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { columnsOf } from "../board/board-columns";
import { type BoardProps, RegistrationKanBanFixedOrderModeView } from "../board/fixed-order-board";
import { RegistrationKanBanFlexibleTimeModeView } from "../board/flexible-time-board";
import type { RegistrationTabType } from "../data/registration-codes";
import { createRegistration, openRegistration } from "./open-registration";
import type { RegistrationListViewBloc } from "./registration-list-view-bloc";
import { isByMinute } from "./registration-rows";

interface KanbanViewProps {
  bloc: RegistrationListViewBloc;
  type: RegistrationTabType;
  config: BookingRules | undefined;
}

const { loading, error, show_data } = KIVNetworkPageContentStatus;

/** The board of the chosen day, or of one doctor's next days, with the way to those before and after. */
export class KanbanView extends NetworkView<KanbanViewProps> {
  override reloadData(): void {
    void this.props.bloc.requestReload();
  }

  override render(): ReactNode {
    // The three fields below must be set before the JSX is built, since `renderDays` reads
    // `isEmptyContent` and `super.render()` draws from the status.
    const { isKanbanLoading, kanbanError, kanbanDetail, day } = this.props.bloc.currentState;
    // The first daily view stands for the whole board, because a board of several days begins with
    // the chosen day.
    const shown = kanbanDetail?.dailyViews?.[0]?.reserveDate;
    // don't show the former day's board while the new one is loading
    this.isEmptyContent = !shown || TimeUtils.formatDate(shown) !== TimeUtils.formatDate(day);
    // Loading comes before an error, so a new attempt shows as loading even if the former error is
    // still in the state.
    this.contentStatus = isKanbanLoading ? loading : kanbanError ? error : show_data;
    this.contentError = kanbanError;
    return (
      <View style={KIVStyles.flex1}>
        {this.renderDays()}
        {super.render()}
      </View>
    );
  }

  private renderDays(): ReactNode {
    const { day, kanbanDays, kanbanDetail } = this.props.bloc.currentState;
    const { waitingSignInCount, waitingDiagnoseCount, diagnosedCount } = kanbanDetail ?? {};
    const counts = { 待签: waitingSignInCount, 待诊: waitingDiagnoseCount, 已诊: diagnosedCount };
    // Counts that are 0 or undefined drop out: 2, 0 and 5 become "待签2 已诊5".
    const texts = Object.entries(counts).flatMap(([title, count]) => (count ? `${title}${count}` : []));
    // `kanbanDays` includes the first day, hence the minus one: 7 days from March 1 read "3月1日 -
    // 3月7日". A single day gets no end date.
    const last = kanbanDays > 1 ? ` - ${TimeUtils.formatDate(addDays(day, kanbanDays - 1), "M月d日")}` : "";
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          ...KIVStyles.bottomLine,
          height: Sizes.dp44,
          backgroundColor: Colors.white,
        }}
      >
        {this.renderArrow("前一页", -kanbanDays)}
        <View style={{ ...KIVStyles.centerChild, flex: 1, flexDirection: "row", gap: Sizes.dp12 }}>
          <KivText style={TextStyles.t16MT1}>{TimeUtils.formatDate(day, "M月d日") + last}</KivText>
          {!this.isEmptyContent && <KivText style={TextStyles.t14NT2}>{texts.join(" ")}</KivText>}
        </View>
        {this.renderArrow("后一页", kanbanDays)}
      </View>
    );
  }

  /**
   * The sign of `days` picks the icon, and its size is a whole page. With 7 days shown from March
   * 8, the arrows lead to March 1 and March 15, so the pages neither overlap nor leave a gap.
   */
  private renderArrow(name: string, days: number): ReactNode {
    const { bloc } = this.props;
    // The day is read from the bloc at the tap, not when the arrow was drawn.
    return (
      <KivView
        airTestKey={name}
        style={{ ...KIVStyles.centerChild, width: Sizes.dp52, height: "100%" }}
        onClick={() => void bloc.requestModifyKanbanDay(addDays(bloc.currentState.day, days))}
      >
        <IconFontView name={days < 0 ? "Arrow_Left" : "Arrow_Right"} size={Sizes.dp16} color={Colors.t2} />
      </KivView>
    );
  }

  override renderContent(): ReactNode {
    const { bloc, type, config } = this.props;
    const { kanbanDetail, scrollToRegId } = bloc.currentState;
    // Also makes `kanbanDetail!` below hold: the content only counts as present if the reply has a
    // first daily view with a date.
    if (this.isEmptyContent) return null;
    const columns = columnsOf(kanbanDetail!);
    // A reply for the right day can still have no columns, which is told apart here from a board
    // that hasn't arrived.
    if (columns.length === 0) return <KIVEmptyView tips="当天没有排班，也没有预约" />;
    const board: BoardProps = {
      name: String(type),
      columns,
      scrollToRegId,
      handleReviewRegDetail: (detail) => void openRegistration(type, detail),
      handleAddRegDetail: (place) => createRegistration(type, place),
    };
    // decided by the reply, so that the board also works if the clinic's settings can't be loaded
    if (!columns.some(({ employee }) => employee.scheduleDetails))
      return <RegistrationKanBanFlexibleTimeModeView {...board} />;
    // Reached when at least one column's employee has `scheduleDetails`. While `config` is
    // undefined, order numbers are shown; only a set `isSignInGetOrderNo` hides them.
    return (
      <RegistrationKanBanFixedOrderModeView
        {...board}
        isByMinute={isByMinute(config)}
        showOrderNo={!config?.isSignInGetOrderNo}
      />
    );
  }
}
