/*
 * Offers the schedule of a day as a grid of start times and answers with the time that a service
 * of the given length occupies. A tap stores the cells that the service overlaps, and this
 * selection determines the highlighted cells, the header and whether the choice can be confirmed.
 * Which cells can be tapped is worked out from the free times whenever the grid is drawn.
 * Confirming turns the first and last stored cell into dates and closes the sheet with them.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../../base-component";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { PickerSheet } from "../../pickers/wheel-sheet";
import { BottomSheetHelper } from "../../sheet/sheet-bars";
import { Range } from "../../utils/collections";
import { pxToDp } from "../../utils/ui-utils";
import { GridView } from "../../views/grid-view";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";
import { KivScrollView } from "../../views/scroll-view";
import { canStartAt, cellsTaken, endMinute, freeRanges, startMinute, type TimeCell } from "./free-time";

/** `timeOfDay` is the part of the day, such as the morning; it is answered with the choice. */
export interface TherapyTimeCell extends TimeCell {
  /**
   * Neighbouring cells with the same value are shown together below it as a heading.
   */
  timeOfDay?: string | undefined;
}

export interface TherapyTimePickerParams {
  /** the therapist's schedule for the day, in order */
  timeRangeList: TherapyTimeCell[];
  /** length of the therapy in minutes */
  serviceTime: number;
}

export interface TherapyTimeChoice {
  /**
   * Covers whole cells and may thus be longer than the service: 45 minutes from 09:00 in cells of
   * half an hour give 09:00 to 10:00.
   */
  date: Range<Date>;
  timeOfDay?: string | undefined;
}

/** A sheet to choose when a therapy starts. It offers only times that leave enough time for all of it. */
export class TherapyTimePickerDialog extends BaseComponent<
  TherapyTimePickerParams,
  { selTimeRangeList: TherapyTimeCell[] }
> {
  override state = { selTimeRangeList: [] as TherapyTimeCell[] };

  /** Answers with the occupied time on the current date, or with undefined. */
  static async show(params: TherapyTimePickerParams): Promise<TherapyTimeChoice | undefined> {
    return KIVNavigator.showBottomSheet<TherapyTimeChoice>(<TherapyTimePickerDialog {...params} />);
  }

  /**
   * A service may run across several free cells, so they are joined first; a taken cell or a gap
   * between shifts separates the ranges.
   */
  splitShiftCells(): Range<number>[] {
    return freeRanges(this.props.timeRangeList);
  }

  private _checkServiceTimeRange(cell: TherapyTimeCell): boolean {
    return canStartAt(cell, this.props.serviceTime, this.splitShiftCells());
  }

  /**
   * Replaces the earlier selection. The cells keep the order of the schedule, and the header and
   * the answer take the first and last of them as start and end, which is why the schedule has to
   * be in order.
   */
  private _updateTimeState(cell: TherapyTimeCell): void {
    const { timeRangeList, serviceTime } = this.props;
    this.setState({ selTimeRangeList: cellsTaken(timeRangeList, cell, serviceTime) });
  }

  /**
   * Cells are recognised by their start, so no two cells of a schedule may share one.
   */
  private _selTimeStatus(cell: TherapyTimeCell): boolean {
    return this.state.selTimeRangeList.some(({ start }) => start === cell.start);
  }

  /**
   * Needs a selection: the first and last cell are read without a check.
   */
  getCurrentSelTime(): void {
    const { selTimeRangeList } = this.state;
    const [first, last] = [selTimeRangeList[0]!, selTimeRangeList.at(-1)!];
    // If the last cell ends at "00:00", `endMinute` gives 1440, so the range ends at the following
    // midnight and not before its start.
    const choice: TherapyTimeChoice = {
      date: new Range(today(startMinute(first)), today(endMinute(last))),
      timeOfDay: first.timeOfDay,
    };
    KIVNavigator.pop(choice);
  }

  renderHeaderView(): ReactNode {
    const { selTimeRangeList } = this.state;
    // Is false without a selection, so that the header falls back to the prompt.
    const chosen = selTimeRangeList.length > 0 && `${selTimeRangeList[0]!.start}-${selTimeRangeList.at(-1)!.end}`;
    return (
      <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, height: Sizes.dp48 }}>
        <KivText style={TextStyles.t16MT1}>{chosen || "选择到店时间"}</KivText>
        <KivText style={TextStyles.t14NT2}>{`服务时长${this.props.serviceTime}分钟`}</KivText>
      </View>
    );
  }

  /**
   * `partsOfDay` creates a part only together with a cell, so the first cell of each part exists.
   */
  renderTimeListView(): ReactNode {
    return (
      <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
        {partsOfDay(this.props.timeRangeList).map((cells) => (
          <View key={cells[0]!.start} style={{ paddingBottom: Sizes.dp16 }}>
            {cells[0]!.timeOfDay && (
              <KivText style={[TextStyles.subTitleStyle2, { paddingBottom: Sizes.dp6 }]}>{cells[0]!.timeOfDay}</KivText>
            )}
            <GridView crossAxisCount={4} crossAxisSpacing={Sizes.dp8} mainAxisSpacing={Sizes.dp8}>
              {cells.map((cell) => this.renderCell(cell))}
            </GridView>
          </View>
        ))}
      </KivScrollView>
    );
  }

  private renderCell(cell: TherapyTimeCell): ReactNode {
    const selected = this._selTimeStatus(cell);
    // A free cell may still be refused: in a shift that ends at 10:00, a service of 60 minutes
    // can't start at 09:30.
    const canStart = cell.available && this._checkServiceTimeRange(cell);
    // Being selected comes before `canStart` in the colours, because the later cells of a service
    // are often no possible start themselves, such as 09:30 for an hour from 09:00 to the end of a
    // shift at 10:00.
    return (
      <KivView
        key={cell.start}
        style={{
          ...KIVStyles.centerChild,
          height: Sizes.dp44,
          borderRadius: Sizes.dp4,
          borderWidth: Sizes.dp1,
          borderColor: selected ? Colors.mainColor : canStart ? Colors.whiteSmoke : Colors.P3,
          backgroundColor: selected ? Colors.mainColor_08 : canStart ? Colors.whiteSmoke : Colors.white,
        }}
        onClick={canStart ? () => this._updateTimeState(cell) : undefined}
      >
        <KivText style={selected ? TextStyles.t16NM : canStart ? TextStyles.t16NT1 : TextStyles.t16NT4}>
          {cell.start}
        </KivText>
        {!cell.available && <KivText style={TextStyles.t11NT4}>已占用</KivText>}
      </KivView>
    );
  }

  override render(): ReactNode {
    const ready = this.state.selTimeRangeList.length > 0;
    return (
      <PickerSheet height={pxToDp(468)}>
        {BottomSheetHelper.createDefaultHandleBar({
          // The handler is set even without a selection, so the check here keeps
          // `getCurrentSelTime` from reading an empty list.
          onClick: () => ready && this.getCurrentSelTime(),
          color: ready ? undefined : Colors.bdColor,
        })}
        <View style={{ flex: 1, paddingHorizontal: Sizes.dp16 }}>
          {this.renderHeaderView()}
          {this.renderTimeListView()}
        </View>
      </PickerSheet>
    );
  }
}

/**
 * `setMinutes` carries values above 59 over into hours and days: 570 gives 09:30, and 1440 gives
 * midnight of the next day.
 */
const today = (minute: number): Date => {
  const time = TimeUtils.getTodayStart();
  time.setMinutes(minute);
  return time;
};

/**
 * Only neighbouring cells are grouped, which keeps the order of the schedule. If a part of the day
 * returns after another one, it opens a new group.
 */
function partsOfDay(cells: TherapyTimeCell[]): TherapyTimeCell[][] {
  const parts: TherapyTimeCell[][] = [];
  for (const cell of cells) {
    const last = parts.at(-1);
    if (last && last[0]!.timeOfDay === cell.timeOfDay) last.push(cell);
    else parts.push([cell]);
  }
  return parts;
}
