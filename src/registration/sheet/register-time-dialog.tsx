/*
 * A bottom sheet draws the free places of one doctor's day and resolves with the one that is
 * tapped. The title and date go to the title bar, and the other props pass unchanged to the
 * scrolling list, which is exported for use by itself as well. For each period the list asks
 * availableOrderNos for the places and lays them out in a grid of four columns. A tap pops the
 * navigator with the place, so whoever shows the list has to await that pop. No choice is kept
 * here: the highlight comes from the `orderNo` prop.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { PickerSheet } from "@/base-ui/pickers/wheel-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { type AvailableOrderNo, availableOrderNos, type NumberOptions } from "../data/order-numbers";
import { DoctorShiftsType } from "../data/registration-codes";
import type { RegistrationDesignatedTimeScheduleInterval } from "../data/schedule-records";

/**
 * Since the number options are members of the props, the props object itself can be handed to
 * availableOrderNos.
 */
interface RegisterTimeProps extends NumberOptions {
  /** the name of the doctor */
  title: string;
  /**
   * Goes into the title only. The places come from `intervals`, so the caller has to pass the
   * intervals of this same day.
   */
  date: Date;
  /**
   * Drawn in the order given. Periods with the same timeOfDay share the heading of the first one,
   * so they have to be neighbours for the heading to cover them.
   */
  intervals: readonly RegistrationDesignatedTimeScheduleInterval[];
  /** the number chosen before */
  orderNo: number | undefined;
}

/** The marks for reserved places. Ordinary places have none. */
const keptFor = () => [
  { type: DoctorShiftsType.forMember, text: "会员号", color: Colors.Y2 },
  { type: DoctorShiftsType.forPatient, text: "现场号", color: Colors.mainColor },
];

/**
 * A radius of half the size turns the square into a circle.
 */
const PointView = ({ color, size = Math.round(Sizes.dp6) }: { color: string; size?: number }): ReactNode => (
  <View style={{ width: size, height: size, borderRadius: size / 2, backgroundColor: color }} />
);

/**
 * Pads to two digits: 7 gives "07号" and 12 gives "12号", while 123 stays as it is. Both 0 and
 * undefined give an empty text.
 */
const numberText = (orderNo: number | undefined) => (orderNo ? `${String(orderNo).padStart(2, "0")}号` : "");

/** Explains the marks on the places. */
export const KeptPlacesLegend = (): ReactNode => (
  <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp16 }}>
    {keptFor().map(({ text, color }) => (
      <View key={text} style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp6 }}>
        <PointView color={color} />
        <KivText style={TextStyles.t12NT1.copyWith({ color, lineHeight: Sizes.dp16 })}>{text}</KivText>
      </View>
    ))}
  </View>
);

export const shiftTitle = (doctorName: string, date: Date | undefined): string =>
  `${doctorName} ${TimeUtils.formatDate(date, "MM-dd")} (${TimeUtils.getDayOfWeek(date ?? new Date(), "周")})`;

/** Lets the user choose a free place in a doctor's day. */
export class RegisterTimeDialog extends BaseComponent<RegisterTimeProps> {
  /**
   * The promise carries what ShiftPlaces passes to pop. It can also be undefined, so callers have
   * to cope with no choice.
   */
  static show(props: RegisterTimeProps): Promise<AvailableOrderNo | undefined> {
    return KIVNavigator.showBottomSheet<AvailableOrderNo>(<RegisterTimeDialog {...props} />);
  }

  override render(): ReactNode {
    // `places` is everything except the title and date, which is just what ShiftPlacesProps asks
    // for. An option added to NumberOptions therefore reaches the list without a change here.
    const { title, date, ...places } = this.props;
    return (
      <PickerSheet>
        {BottomSheetHelper.createTitleBar(shiftTitle(title, date))}
        <View style={{ padding: Sizes.dp16, paddingBottom: 0 }}>
          <KeptPlacesLegend />
        </View>
        <ShiftPlaces {...places} />
      </PickerSheet>
    );
  }
}

type ShiftPlacesProps = Omit<RegisterTimeProps, "title" | "date">;

/** The periods of the day with their places. A tap on a place closes the sheet and returns it. */
export class ShiftPlaces extends BaseComponent<ShiftPlacesProps> {
  override render(): ReactNode {
    // The list grows with its content up to 60% of the screen height and scrolls from there on; on
    // a screen 800 high the limit is 480.
    return (
      <KivScrollView style={{ maxHeight: UiUtils.getScreenHeight() * 0.6 }} showsVerticalScrollIndicator={false}>
        <View style={{ paddingHorizontal: Sizes.dp16, paddingBottom: Sizes.dp16 }}>{this._renderShiftTime()}</View>
      </KivScrollView>
    );
  }

  /** Only the first period of each part of the day has a heading. */
  private _renderShiftTime(): ReactNode {
    const { intervals } = this.props;
    return intervals.map((interval, index) => {
      // findIndex gives the first period with the same timeOfDay, so just that period matches its
      // own index. For morning, morning, afternoon it gives 0, 0, 2, and the headings stand at 0
      // and 2.
      const isFirst = intervals.findIndex(({ timeOfDay }) => timeOfDay === interval.timeOfDay) === index;
      return this.renderScheduleShiftTimeView(interval, isFirst, index);
    });
  }

  private renderScheduleShiftTimeView(
    interval: RegistrationDesignatedTimeScheduleInterval,
    showTitle: boolean,
    key: number,
  ): ReactNode {
    const { timeOfDay, start, end, isStopDiagnose } = interval;
    const { isSignInGetOrderNo } = this.props;
    // The registration's own number is among these even though it is taken, so that the user can
    // keep it.
    const all = availableOrderNos(interval, this.props);
    // without numbers, places of one kind are all the same, so one is enough
    const isFirstOfKind = (place: AvailableOrderNo) => all.find(({ type }) => type === place.type) === place;
    // At sign-in each place would show the same next number. Five ordinary places and two for
    // members shrink to two cells, whose residueCount still says 5 and 2.
    const places = isSignInGetOrderNo ? all.filter(isFirstOfKind) : all;
    // Counted from the raw list and not from `all`, which also holds the registration's own taken
    // place. With three available places and the own one, four cells are drawn and the text says
    // 3. A missing list counts as 0.
    const free = interval.list?.filter(({ available }) => available === 1).length ?? 0;
    // A stopped period says so whatever its count is.
    const state = isStopDiagnose ? "停诊" : free > 0 ? `余${free}号` : "无可用号源";
    return (
      <View key={key} style={{ paddingTop: Sizes.dp16, gap: Sizes.dp8 }}>
        <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp8 }}>
          {showTitle && <KivText style={TextStyles.t16MT1}>{timeOfDay}</KivText>}
          <KivText style={[TextStyles.t14NT3, { flex: 1 }]}>{[start, end].filter(Boolean).join("-")}</KivText>
          <KivText style={TextStyles.t14NT3}>{state}</KivText>
        </View>
        <GridView crossAxisCount={4} crossAxisSpacing={Sizes.dp8} mainAxisSpacing={Sizes.dp8}>
          {places.map((place, index) => this.renderPlace(place, index))}
        </GridView>
      </View>
    );
  }

  private renderPlace(place: AvailableOrderNo, key: number): ReactNode {
    const { isAccuratePart, isSignInGetOrderNo, orderNo } = this.props;
    // A place may have no number. Without the check for undefined, such places would all look
    // chosen as long as nothing has been chosen.
    const isChosen = orderNo !== undefined && place.orderNo === orderNo;
    // Finds nothing for ordinary places, and then no dot is drawn.
    const mark = keptFor().find(({ type }) => type === place.type);
    const color = isChosen ? Colors.mainColor : Colors.T1;
    const number = isSignInGetOrderNo ? `余${place.residueCount}号` : numberText(place.orderNo);
    // With isAccuratePart, number 7 at 08:30 shows "08:30" with "07号" in small print below;
    // without it, just "07号". An empty start is falsy, so the number steps in as the main text.
    const text = (isAccuratePart && place.start) || number;
    return (
      <KivView
        key={key}
        style={{
          ...KIVStyles.centerChild,
          height: isAccuratePart ? Sizes.dp48 : Sizes.dp40,
          borderRadius: Sizes.dp4,
          borderWidth: Sizes.dp1,
          borderColor: isChosen ? Colors.mainColor : Colors.whiteSmoke,
          backgroundColor: isChosen ? Colors.mainColor_08 : Colors.whiteSmoke,
        }}
        onClick={() => KIVNavigator.pop(place)}
      >
        <KivText style={TextStyles.t16NT1.copyWith({ color })}>{text}</KivText>
        {isAccuratePart && <KivText style={TextStyles.t12NT3}>{number}</KivText>}
        {mark && (
          <View style={{ position: "absolute", right: Sizes.dp4, top: Sizes.dp4 }}>
            <PointView color={mark.color} />
          </View>
        )}
      </KivView>
    );
  }
}
