/*
 * Draws a bottom sheet in which the user sets how long a therapy lasts and taps its start among
 * the cells of one therapist's day. FreeCells, built once from that day, supplies the limits and
 * the step of the duration, tells where a therapy fits and which cells it takes. The state holds
 * the duration and the run of cells chosen for it. A new duration empties the run, a tap replaces
 * it, and the button in the bottom bar closes the sheet with it.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { StepButton } from "@/base-ui/buttons/step-button";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { PickerSheet } from "@/base-ui/pickers/wheel-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { FreeCells } from "./free-cells";
import type { TherapyDoctorShiftsWithTime, TherapyShiftCells } from "./therapy-records";

interface ShiftTimeProps {
  therapyDoctor: TherapyDoctorShiftsWithTime;
}

/** Asks for the duration of a therapy and its start. */
export class TherapyDoctorShiftTimeDialog extends BaseComponent<
  ShiftTimeProps,
  { currentShift: TherapyShiftCells[]; serviceTime: number }
> {
  /** Answers with the cells that are booked. */
  static show(therapyDoctor: TherapyDoctorShiftsWithTime): Promise<TherapyShiftCells[] | undefined> {
    const dialog = <TherapyDoctorShiftTimeDialog therapyDoctor={therapyDoctor} />;
    // Resolves to undefined if the sheet is dismissed. The cells come from the day passed in, so a
    // caller should book them against that same day.
    return KIVNavigator.showBottomSheet<TherapyShiftCells[]>(dialog);
  }

  /**
   * Must stay above state, whose initial duration is read from it; field initialisers run from top
   * to bottom.
   */
  private readonly day = new FreeCells(this.props.therapyDoctor);
  override state = { currentShift: [] as TherapyShiftCells[], serviceTime: this.day.shortest };

  /**
   * Takes a difference in minutes, negative to shorten. With a shortest of 30, a longest of 90 and
   * a step of 30, one step up from 60 gives 90, and another would give 120, which is refused with
   * a message while 90 stays.
   */
  private _setServiceTime(minutes: number): void {
    const { shortest, longest } = this.day;
    const serviceTime = this.state.serviceTime + minutes;
    // Going below the minimum is ignored without a message, since the minus button is already
    // inactive there.
    if (serviceTime < shortest) return;
    // Only an accepted change clears the chosen cells: they were picked for the old duration, and
    // keeping them would book the wrong length. A refused one leaves them chosen.
    if (serviceTime > longest) void Toast.show(`服务时长最多可选择${longest}分钟`, { warning: true });
    else this.setState({ serviceTime, currentShift: [] });
  }

  override render(): ReactNode {
    const { doctorName, workingDate, dayOfWeek } = this.props.therapyDoctor;
    // Parts without a value are filtered out before joining, so a missing name or weekday leaves
    // no gap or empty brackets in the title.
    const title = [doctorName, TimeUtils.formatDate(workingDate, "MM-dd"), dayOfWeek && `(${dayOfWeek})`];
    return (
      <PickerSheet height={pxToDp(468)}>
        {BottomSheetHelper.createTitleBar(title.filter(Boolean).join(" "))}
        {this._renderSelectServiceTime()}
        {this._renderShiftTime()}
        {this.renderBottomBar()}
      </PickerSheet>
    );
  }

  private _renderSelectServiceTime(): ReactNode {
    const { serviceTime } = this.state;
    const { step, shortest } = this.day;
    // The minus button loses its handler at the shortest duration, but the plus button keeps its
    // own at the longest, so that a tap there can explain the limit.
    return (
      <View
        style={{
          ...KIVStyles.rowAlignCenter,
          ...KIVStyles.bottomLine,
          height: Sizes.dp60,
          paddingHorizontal: Sizes.dp16,
        }}
      >
        <KivText style={[TextStyles.t16NT2, { flex: 1 }]}>服务时长</KivText>
        <StepButton step={-1} onClick={serviceTime > shortest ? () => this._setServiceTime(-step) : undefined} />
        <KivText
          style={[TextStyles.t16NT1, { width: Sizes.dp76, textAlign: "center" }]}
        >{`${serviceTime}分钟`}</KivText>
        <StepButton step={1} onClick={() => this._setServiceTime(step)} />
      </View>
    );
  }

  private _renderShiftTime(): ReactNode {
    const { shiftCells = [] } = this.props.therapyDoctor;
    // The empty view still takes up the free height, which keeps the bottom bar at the lower edge.
    if (shiftCells.length === 0) return <View style={KIVStyles.flex1} />;
    return (
      <KivScrollView style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
        <View style={{ paddingHorizontal: Sizes.dp16, paddingBottom: Sizes.dp16 }}>
          <KivText style={[TextStyles.subTitleStyle2, { paddingTop: Sizes.dp12, paddingBottom: Sizes.dp6 }]}>
            选择到店时间
          </KivText>
          <GridView crossAxisCount={4} crossAxisSpacing={Sizes.dp8} mainAxisSpacing={Sizes.dp8}>
            {shiftCells.map((cell) => this._renderShiftTimeItem(cell))}
          </GridView>
        </View>
      </KivScrollView>
    );
  }

  private _renderShiftTimeItem(cell: TherapyShiftCells): ReactNode {
    const { currentShift, serviceTime } = this.state;
    // Compares by identity, so takenFrom has to return the very objects that are in shiftCells and
    // not copies of them.
    const isChosen = currentShift.includes(cell);
    // Depends on the duration as well as the cell: a cell free for 30 minutes may be no start for
    // 60 if the next one is taken.
    const canStart = this.day.canStartAt(cell, serviceTime);
    // Being chosen comes before being a possible start. The later cells of a run are highlighted
    // even where a therapy of this length couldn't begin.
    const color = isChosen ? Colors.mainColor : canStart ? Colors.T1 : Colors.T4;
    // A tap selects the whole run needed from this cell and replaces any earlier choice; cells
    // that can't be a start get no handler.
    return (
      <KivView
        key={cell.reserveStart}
        style={{
          ...KIVStyles.centerChild,
          height: Sizes.dp44,
          borderRadius: Sizes.dp4,
          borderWidth: Sizes.dp1,
          borderColor: isChosen ? Colors.mainColor : canStart ? Colors.whiteSmoke : Colors.P3,
          backgroundColor: isChosen ? Colors.mainColor_08 : canStart ? Colors.whiteSmoke : Colors.white,
        }}
        onClick={canStart ? () => this.setState({ currentShift: this.day.takenFrom(cell, serviceTime) }) : undefined}
      >
        <KivText style={TextStyles.t16NT1.copyWith({ color })}>{cell.reserveStart}</KivText>
      </KivView>
    );
  }

  private renderBottomBar(): ReactNode {
    const { currentShift } = this.state;
    // For a run of one cell both are the same object; for an empty run both are undefined.
    const [first, last] = [currentShift[0], currentShift.at(-1)];
    const day = TimeUtils.formatDate(this.props.therapyDoctor.workingDate, "MM-dd");
    // Spans from the start of the first cell to the end of the last: cells 10:00 to 10:30 and
    // 10:30 to 11:00 give "10:00 ~ 11:00". Without a choice it is undefined and the bar shows the
    // date alone.
    const time = first && last && `${first.reserveStart} ~ ${last.reserveEnd ?? ""}`;
    // The button has no handler until a cell is chosen, so the sheet can't be confirmed with an
    // empty run.
    return (
      <ToolBar>
        <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>
          {["预约时间：", day, time].filter(Boolean).join(" ")}
        </KivText>
        <ToolBarButtonStyle1
          text="下一步"
          style={{ width: Sizes.dp100 }}
          onClick={first && (() => KIVNavigator.pop(currentShift))}
        />
      </ToolBar>
    );
  }
}
