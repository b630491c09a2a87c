/*
 * Draws each doctor's places as rows of equal height, grouped by part of the day. partsOfDay sets
 * the first row and the row count of each part across all doctors; axis, columns, total height and
 * focus multiply these by rowHeight, which keeps them aligned. Each cell decides what a tap does,
 * and KanBanDragView reads the presence of that handler as the sign that a free place can be
 * booked. Taps end in the two callbacks of the props.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Range } from "@/base-ui/utils/collections";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { remarkOf, type ScheduleDetailDepartment, type ScheduleDetailDepartmentCell } from "../data/board-records";
import { RegistrationStatusV2 } from "../data/registration-codes";
import type { RegistrationDetail } from "../data/registration-records";
import { isPast } from "../data/time-texts";
import { statusStyle } from "./block-style";
import { beginsToday, type ChosenPlace, type DoctorColumn } from "./board-columns";
import { DayBoard } from "./day-board";
import { type PartOfDay, partsIn, partsOfDay, rowsIn } from "./parts-of-day";

export interface BoardProps {
  /** unique for each board on the screen */
  name: string;
  columns: readonly DoctorColumn[];
  /** id of the registration to scroll to */
  scrollToRegId?: string | undefined;
  handleReviewRegDetail(detail: RegistrationDetail): void;
  handleAddRegDetail(place: ChosenPlace): void;
}

interface FixedOrderBoardProps extends BoardProps {
  /** whether places are shown with their exact time */
  isByMinute: boolean;
  /** false if patients only get their number when they arrive */
  showOrderNo: boolean;
}

interface PlaceProps {
  detail: ScheduleDetailDepartmentCell;
  isByMinute: boolean;
  showOrderNo: boolean;
  /** Missing if the place can't be booked. */
  onClick: (() => void) | undefined;
}

/** A numbered place of a doctor's day, and who has it. */
export function KanBanDragView({ detail, isByMinute, showOrderNo, onClick }: PlaceProps): ReactNode {
  const { existedRegistration: taken, orderNo = 0, start = "", isStopScheduleSelfStatus, isVip, isOccupy } = detail;
  const line = taken?.registrationFormItem;
  const { color, nameColor, backgroundColor } = taken
    ? statusStyle(line?.statusV2)
    : { color: Colors.T3, nameColor: Colors.T3, backgroundColor: Colors.white };
  // Without showOrderNo the number appears only when the status is above waitingSignIn. A free
  // place counts as status 0 here.
  const showsNumber = showOrderNo || (line?.statusV2 ?? 0) > RegistrationStatusV2.waitingSignIn;
  const keptFor = isVip ? "会员号" : isOccupy ? "现场号" : "";
  // A stopped schedule comes first. Otherwise a free place with isVip shows 会员号 while it has
  // onClick, and nothing without it. Taken places don't use this text.
  const state = isStopScheduleSelfStatus ? "停诊" : onClick ? keptFor || "可约" : "";
  const note = taken
    ? [line?.statusName, line?.registrationProductName, remarkOf(taken)].filter(Boolean).join(" ")
    : state;
  const small = TextStyles.t11NT2.copyWith({ color, lineHeight: Sizes.dp14 });
  return (
    <KivView
      style={{
        flex: 1,
        justifyContent: "center",
        margin: Sizes.dp1,
        paddingHorizontal: Sizes.dp4,
        borderRadius: Sizes.dp3,
        borderWidth: Sizes.dpHalf,
        borderColor: taken ? backgroundColor : Colors.dividerLineColor,
        backgroundColor,
      }}
      onClick={onClick}
    >
      <View style={{ flexDirection: "row", alignItems: "baseline", gap: Sizes.dp4 }}>
        {showsNumber && (
          <KivText style={TextStyles.t12BB.copyWith({ color, lineHeight: Sizes.dp16 })}>
            {StringUtils.zeroFill(orderNo, 2)}
          </KivText>
        )}
        <KivText
          style={[TextStyles.t14MT1.copyWith({ color: nameColor, lineHeight: Sizes.dp18 }), { flexShrink: 1 }]}
          numberOfLines={1}
        >
          {taken ? taken.patient?.name : isByMinute ? start : ""}
        </KivText>
        {taken && isByMinute && (
          <KivText style={[small, { marginLeft: "auto", flexShrink: 0 }]}>{line?.reserveStart}</KivText>
        )}
      </View>
      {!!note && (
        <KivText style={small} numberOfLines={1}>
          {note}
        </KivText>
      )}
    </KivView>
  );
}

const rowHeight = () => Sizes.dp40;

/** The board for clinics that book by order numbers. It shows the doctors' places by parts of the day. */
export function RegistrationKanBanFixedOrderModeView(props: FixedOrderBoardProps): ReactNode {
  const { name, columns, isByMinute, showOrderNo } = props;
  const parts = partsOfDay(columns.map(({ employee }) => employee));
  const height = rowHeight();
  const last = parts.at(-1);

  const renderCell = (column: DoctorColumn, part: ScheduleDetailDepartment, cell: ScheduleDetailDepartmentCell) => {
    const { existedRegistration: taken, start, end, orderNo, isStopScheduleSelfStatus } = cell;
    const { reserveDate, employeeId: doctorId } = column.employee;
    const { timeOfDay, departmentId } = part;
    // If times aren't shown, the range of the whole part is passed on: a place from 09:00 to 09:10
    // in a part from 08:00 to 12:00 is handed over as 08:00 to 12:00.
    const choose = () =>
      props.handleAddRegDetail({
        doctorId,
        departmentId,
        reserveDate,
        timeOfDay,
        orderNo: showOrderNo ? orderNo : undefined,
        reserveTime: isByMinute ? new Range(start, end) : new Range(part.start, part.end),
      });
    // a place can be had until its own time is over, also where that isn't shown
    const canBook = !isStopScheduleSelfStatus && !isPast(reserveDate, isByMinute ? start : (end ?? part.end));
    // A taken place can be opened even when it is over or stopped. A free one that can't be booked
    // gets undefined, which also removes its label.
    const onClick = taken ? () => props.handleReviewRegDetail(taken) : canBook ? choose : undefined;
    return (
      <View key={`${orderNo} ${taken?.id}`} style={{ height }}>
        <KanBanDragView detail={cell} isByMinute={isByMinute} showOrderNo={showOrderNo} onClick={onClick} />
      </View>
    );
  };

  // Positioned by the shared top, not by what is above it, so a doctor with fewer places still
  // starts the next part on the same row as the others.
  const renderPart = (column: DoctorColumn, { timeOfDay, top }: PartOfDay): ReactNode => {
    // Must be drawn in the order rowsIn counts: for each department a header, then its places.
    // Departments with 3 and 5 places take 10 rows; partsOfDay stores 9, leaving out the first
    // header, hence the rows + 1 in the heights.
    const own = partsIn(column.employee, timeOfDay);
    return (
      <View key={timeOfDay} style={{ position: "absolute", left: 0, right: 0, top: top * height }}>
        {own.length === 0 && renderDescDepartmentView()}
        {own.map((part) => (
          <View key={`${part.departmentId} ${part.start}`}>
            {renderDescDepartmentView(part.departmentName)}
            {part.cells?.map((cell) => renderCell(column, part, cell))}
          </View>
        ))}
      </View>
    );
  };

  // The end of the last part gives the height. Parts of 4 and 6 rows have their tops at 0 and 5,
  // so the board is 5 + 6 + 1 = 12 rows high.
  return (
    <DayBoard
      scrollOffsetSyncName={`RegistrationKanBanFixedOrderModeView ${name}`}
      columns={columns}
      height={last ? (last.top + last.rows + 1) * height : 0}
      axis={parts.map(({ timeOfDay, rows }) => (
        <View key={timeOfDay} style={{ ...KIVStyles.topLine, height: (rows + 1) * height, paddingLeft: Sizes.dp12 }}>
          <KivText style={[TextStyles.t11NT2, { paddingTop: Sizes.dp12 }]}>{timeOfDay}</KivText>
        </View>
      ))}
      renderColumn={(column) => parts.map((part) => renderPart(column, part))}
      focus={focusOf(props, parts)}
    />
  );
}

/**
 * Takes one full row even without text, since partsOfDay counts a header as a row.
 */
const renderDescDepartmentView = (text = ""): ReactNode => (
  <View style={{ ...KIVStyles.topLine, height: rowHeight(), justifyContent: "center", paddingLeft: Sizes.dp4 }}>
    <KivText style={TextStyles.t12NT2} numberOfLines={1}>
      {/* older records have "null" if there is no department */}
      {text === "null" ? "" : text}
    </KivText>
  </View>
);

/** Scrolls to a new registration, or else to the current part of the day. */
function focusOf({ columns, scrollToRegId }: FixedOrderBoardProps, parts: readonly PartOfDay[]) {
  for (const [column, { employee }] of columns.entries())
    for (const { timeOfDay, top } of parts) {
      // Headers are undefined in rowsIn, so the index already includes them. Without scrollToRegId
      // a header would match, undefined being equal to undefined, which is why the next line tests
      // the id too.
      const row = rowsIn(employee, timeOfDay).findIndex((cell) => cell?.existedRegistration?.id === scrollToRegId);
      if (scrollToRegId && row >= 0) return { top: (top + row) * rowHeight(), column };
    }
  // A part is over only when it is over for each department of each doctor. Doctors without
  // departments in it don't hold it back, and a missing end is taken as 00:00.
  const isOver = ({ timeOfDay }: PartOfDay) =>
    columns.every(({ employee }) =>
      partsIn(employee, timeOfDay).every(({ end = "00:00" }) => isPast(employee.reserveDate, end)),
    );
  const present = beginsToday(columns) ? parts.find((part) => !isOver(part)) : undefined;
  // The added Sizes.dp48 cancels what showFocus subtracts, so the part itself is aimed at the
  // upper edge. With no present part the board starts at the top.
  return { top: present ? present.top * rowHeight() + Sizes.dp48 : 0 };
}
