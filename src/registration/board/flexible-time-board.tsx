/*
 * Draws each doctor's day on a continuous scale of minutes, where topOf turns a time into a
 * distance from the top. hoursOf first sets one range for all columns. Each column then has slots
 * in the normal flow for new bookings, and over them the absolutely placed blocks that bookedIn
 * and layoutDayEvents prepare. Times are calculated as minutes since midnight, and clock texts are
 * made for display and for new bookings. Taps go to the callbacks of the props, in crowded places
 * by way of a list.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { Range } from "@/base-ui/utils/collections";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { remarkOf } from "../data/board-records";
import type { RegistrationDetail } from "../data/registration-records";
import { clockOf, hourTitle, minutesOf, timeSeg } from "../data/time-segments";
import { isPast } from "../data/time-texts";
import { statusStyle } from "./block-style";
import { beginsToday, type DoctorColumn } from "./board-columns";
import { DayBoard } from "./day-board";
import { type EventPlace, layoutDayEvents } from "./day-event-layout";
import type { BoardProps } from "./fixed-order-board";

/** the minutes of one row of the axis, and the default length of a booking */
const step = 15;
const usualMinutes = 30;

const rowHeight = () => Sizes.dp22;
/** Width that stays free beside the bookings, so that the column can be tapped. */
const freeWidth = 20;

interface Booked extends EventPlace {
  detail: RegistrationDetail;
  /**
   * In minutes since midnight, with the defaults of bookedIn applied, so end is at least step
   * after start.
   */
  start: number;
  end: number;
}

/** The bookings of a column. Those without a time are in the first row. */
function bookedIn({ employee }: DoctorColumn, first: number): Booked[] {
  const events = (employee.registrationList ?? []).map((detail) => {
    const { reserveStart, reserveEnd } = detail.registrationFormItem ?? {};
    const start = minutesOf(reserveStart) ?? first;
    // a booking is at least one row high
    return { detail, start, end: Math.max(minutesOf(reserveEnd) ?? 0, start + step) };
  });
  // The layout gets the lengthened ends, so short bookings whose blocks would cover each other
  // count as overlapping: 09:00 to 09:05 and 09:05 to 09:10 become 09:00 to 09:15 and 09:05 to
  // 09:20, and are put side by side.
  return layoutDayEvents(events);
}

/** The first and the last hour with a shift or a booking. The usual hours are always included. */
function hoursOf(columns: readonly DoctorColumn[]): { first: number; last: number } {
  const times = columns.flatMap(({ employee: { schedules = [], registrationList = [] } }) => [
    ...schedules.flatMap(({ start, end }) => [minutesOf(start), minutesOf(end)]),
    ...registrationList.flatMap(({ registrationFormItem: line }) => [
      ...[minutesOf(line?.reserveStart), minutesOf(line?.reserveEnd)],
    ]),
  ]);
  const known = times.filter((time) => time !== undefined);
  // The usual hours also keep the result finite when no time is known. A shift from 07:40 to
  // 18:20, 460 to 1100 minutes, widens the range to 420 and 1140, which is 07:00 to 19:00.
  const first = Math.floor(Math.min(8 * 60, ...known) / 60) * 60;
  return { first, last: Math.ceil(Math.max(18 * 60, ...known) / 60) * 60 };
}

interface BlockProps extends Booked {
  top: number;
  left: number;
  width: number;
  onClick: () => void;
}

function FlexibleTimeDragView({ detail, start, end, top, left, width, onClick }: BlockProps): ReactNode {
  const { patient, registrationFormItem: line } = detail;
  const { color, backgroundColor } = statusStyle(line?.statusV2);
  const height = ((end - start) / step) * rowHeight();
  const text = [patient?.name, line?.registrationProductName, remarkOf(detail)].filter(Boolean).join(" ");
  return (
    <KivView
      style={{
        position: "absolute",
        top,
        left,
        width: width - Sizes.dp1,
        height: height - Sizes.dp1,
        overflow: "hidden",
        borderRadius: Sizes.dp3,
        backgroundColor,
        borderLeftWidth: Sizes.dp2,
        borderColor: color,
        paddingHorizontal: Sizes.dp3,
        paddingTop: Sizes.dp3,
      }}
      onClick={onClick}
    >
      {width > Sizes.dp16 && (
        <KivText
          style={TextStyles.t11NT2.copyWith({ color, lineHeight: Sizes.dp14 })}
          numberOfLines={Math.max(Math.floor(height / Sizes.dp16), 1)}
          ellipsizeMode="clip"
        >
          {`${line?.reserveStart ?? ""}  ${text}`}
        </KivText>
      )}
    </KivView>
  );
}

const PresentLine = ({ top }: { top: number }): ReactNode => (
  <View
    style={{ position: "absolute", top, left: 0, right: 0, borderTopWidth: Sizes.dp1, borderColor: Colors.mainColor }}
  />
);

/** The board for clinics where any time can be booked. */
export function RegistrationKanBanFlexibleTimeModeView(props: BoardProps): ReactNode {
  const { name, columns } = props;
  const { first, last } = hoursOf(columns);
  // Read on each render, so the line moves only when the board is rendered again.
  const now = new Date().getHours() * 60 + new Date().getMinutes();
  // With first at 480, 09:30 is 570 and lies 90 / 15 = 6 rows down. The same function gives the
  // height of an hour, topOf(first + 60), and of the whole board, topOf(last).
  const topOf = (minutes: number) => ((minutes - first) / step) * rowHeight();

  const renderSlot = ({ employee }: DoctorColumn, start: number): ReactNode => {
    const { reserveDate, employeeId: doctorId, schedules = [] } = employee;
    // Looks at the start of the slot alone: a shift from 08:00 to 12:00 includes the slot at 11:30
    // but not the one at 12:00. A missing start or end leaves the shift open on that side. This
    // affects only the background; slots outside the shifts can still be tapped.
    const works = schedules.some(
      (one) => (minutesOf(one.start) ?? 0) <= start && start < (minutesOf(one.end) ?? 24 * 60),
    );
    const reserveTime = new Range(clockOf(start), clockOf(start + usualMinutes));
    const choose = () => props.handleAddRegDetail({ doctorId, reserveDate, reserveTime });
    return (
      <KivView
        key={start}
        airTestKey={`预约 ${reserveTime.start}`}
        style={{
          ...(start % 60 === 0 && KIVStyles.topLine),
          height: (usualMinutes / step) * rowHeight(),
          backgroundColor: works ? Colors.white : Colors.bg1,
        }}
        onClick={isPast(reserveDate, reserveTime.start) ? undefined : choose}
      />
    );
  };

  const renderBlock = (booked: Booked, all: readonly Booked[], columnWidth: number): ReactNode => {
    // In a column 110 wide with three bookings side by side, unit is (110 - 20) / 3 = 30. A block
    // in column 2 that covers two columns then starts at 30 and is 60 wide.
    const unit = (columnWidth - freeWidth) / booked._columnCnt;
    const review = () => props.handleReviewRegDetail(booked.detail);
    // Includes the booking itself, so the list is never empty. Only direct overlaps count, not the
    // whole group: of 09:00 to 10:00, 09:30 to 10:30 and 10:15 to 11:00, the first one lists two.
    const beside = all.filter((one) => one.start < booked.end && booked.start < one.end);
    // What a tap does depends on unit and not on the drawn width, so a block covering several
    // narrow columns opens the list too.
    return (
      <FlexibleTimeDragView
        key={booked.detail.id}
        {...booked}
        top={topOf(booked.start)}
        left={(booked._column - 1) * unit}
        width={booked._columnSpan * unit}
        // narrow blocks are hard to read and to tap, so a tap shows a list instead
        onClick={unit > Sizes.dp24 ? review : () => void showMore(beside, props.handleReviewRegDetail)}
      />
    );
  };

  return (
    <DayBoard
      scrollOffsetSyncName={`RegistrationKanBanFlexibleTimeModeView ${name}`}
      columns={columns}
      height={topOf(last)}
      axis={timeSeg(first, last, 60).map((hour) => (
        <View key={hour} style={{ ...KIVStyles.topLine, ...KIVStyles.rowAlignCenter, height: topOf(first + 60) }}>
          <KivText
            style={[TextStyles.t11NT2, { alignSelf: "flex-start", paddingTop: Sizes.dp4, paddingLeft: Sizes.dp2 }]}
            numberOfLines={1}
          >
            {hourTitle(hour)}
          </KivText>
        </View>
      ))}
      renderColumn={(column, width) => {
        const booked = bookedIn(column, first);
        // The order matters: blocks and the line come after the slots to be drawn over them. The
        // line is decided for each column, and left out when now is outside the hours.
        return (
          <>
            {timeSeg(first, last, usualMinutes).map((start) => renderSlot(column, start))}
            {booked.map((one) => renderBlock(one, booked, width))}
            {beginsToday([column]) && first <= now && now < last && <PresentLine top={topOf(now)} />}
          </>
        );
      }}
      focus={focusOf(props, topOf, now)}
    />
  );
}

async function showMore(crowd: readonly Booked[], review: (detail: RegistrationDetail) => void): Promise<void> {
  // Names, descriptions and bookings share this order, so the chosen index leads back to its
  // booking. The copy keeps the caller's array as it is.
  const sorted = [...crowd].sort((one, other) => one.start - other.start);
  const chosen = await showOptionsBottomSheet({
    title: `${clockOf(sorted[0]!.start)} 起的预约`,
    options: sorted.map(({ detail }) => detail.patient?.name ?? ""),
    optionDescs: sorted.map(({ start, end, detail }) =>
      [`${clockOf(start)}-${clockOf(end)}`, detail.registrationFormItem?.statusName].join(" "),
    ),
  });
  // The test is on the list of chosen indexes, so index 0 counts as a choice too.
  if (chosen) review(sorted[chosen[0]!]!.detail);
}

/** Scrolls to a new registration, or else to the current time. */
function focusOf({ columns, scrollToRegId }: BoardProps, topOf: (minutes: number) => number, now: number) {
  // Without a match this is -1, so the lookup below gets undefined and finds nothing.
  const column = columns.findIndex(({ employee }) => employee.registrationList?.some(({ id }) => id === scrollToRegId));
  const found = columns[column]?.employee.registrationList?.find(({ id }) => id === scrollToRegId);
  const start = minutesOf(found?.registrationFormItem?.reserveStart);
  if (scrollToRegId && start !== undefined) return { top: topOf(start), column };
  // Rounded down to a whole row: 10:07 is 607 and becomes 600. Before the first hour the result is
  // negative, and showFocus raises it to 0.
  return { top: beginsToday(columns) ? topOf(now - (now % step)) : 0 };
}
