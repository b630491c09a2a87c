/*
 * Shows shifts as one tab per day, with the rows inside each tab drawn by a subclass through
 * `renderRow`. Everything displayed is read from the bloc's current state, and the page keeps no
 * data itself. Reloading and moving towards the last tab are passed to the bloc as requests, whose
 * results show up at a later render.
 */
import type { ReactNode } from "react";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import type { ShiftDay, ShiftDaysBloc, ShiftDaysState } from "./shift-days-bloc";

/**
 * The parts that are empty are dropped before joining, so a day without `dayOfWeek` gives the bare
 * date with no trailing space.
 */
export const dayTitle = ({ workingDate, dayOfWeek }: ShiftDay): string =>
  [TimeUtils.formatDate(workingDate, "MM-dd"), dayOfWeek].filter(Boolean).join(" ");

/** A tab for each day, with a row for each employee who works. */
export abstract class ShiftDaysPage<
  Row extends ShiftDay,
  DaysBloc extends ShiftDaysBloc<Row, any>,
  Props,
> extends BaseBlocNetworkPage<DaysBloc, Props> {
  /** Must set the row's key. */
  protected abstract renderRow(row: Row): ReactNode;

  override getBackgroundColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    this.bloc.requestReload();
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override renderContent(): ReactNode {
    const { loading, doctorShiftsListByTime }: ShiftDaysState<Row> = this.bloc.currentState;
    if (loading) return null;
    // Spreading gives an array of pairs of a day and its rows, which can be counted and mapped.
    const days = [...doctorShiftsListByTime];
    if (days.length === 0) return <KIVEmptyView tips="近期没有排班" />;
    // load more days before the last tab is reached
    const follow = (index: number) => {
      // With 5 days the request goes out from index 3 on, and with one or two days at any index.
      // Each further change to such a tab asks again.
      if (index >= days.length - 2) this.bloc.requestLoadMoreDoctorShift();
    };
    // The title comes from a day's first row, so a day must have at least one row to be listed.
    return (
      <Tabs onChange={follow}>
        {days.map(([day, rows]) => (
          <Tab key={day} title={dayTitle(rows[0]!)}>
            <KivScrollView style={KIVStyles.flex1}>{rows.map((row) => this.renderRow(row))}</KivScrollView>
          </Tab>
        ))}
      </Tabs>
    );
  }
}
