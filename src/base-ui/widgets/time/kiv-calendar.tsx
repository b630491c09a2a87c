/*
 * Shows a calendar in a sheet, with a page for each month, to choose a day, several days or a
 * period. The pages are computed once, when the component is created; the state holds the shown
 * month, the chosen days and the notes loaded so far. The arrows only move the pager, and the page
 * it reports then sets the shown month and requests its notes. A single day is answered with the
 * tap, while the other types collect days until the button confirms them.
 */
import { type PagerHandle, View, ViewPager } from "@host";
import { createRef, type ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../../base-component";
import { KIVNavigator } from "../../navigator/kiv-navigator";
import { nearestDate } from "../../pickers/date-wheels";
import { PickerSheet } from "../../pickers/wheel-sheet";
import { BottomSheetHelper } from "../../sheet/sheet-bars";
import { ToolBar, ToolBarButtonStyle1 } from "../../tool-bar/tool-bar";
import { Range } from "../../utils/collections";
import { IconFontView } from "../../views/icon-font";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";
import { CalendarMonth, calendarMonthHeight, type DayMark, type DayNote } from "./calendar-month";
import { CalendarUtils, type DayCell } from "./calendar-utils";

export enum CalendarType {
  single = 1,
  multiple = 2,
  range = 3,
}

/** What each type of calendar answers with. */
interface CalendarChoice {
  [CalendarType.single]: Date;
  /** in order */
  [CalendarType.multiple]: Date[];
  [CalendarType.range]: Range<Date>;
}

export interface CalendarProps<T extends CalendarType = CalendarType> {
  /**
   * a single day if left out
   */
  type?: T | undefined;
  /** the present choice in a calendar for a single day */
  initialDate?: Date | undefined;
  /**
   * Both bounds count as whole days, so the days of `minDate` and `maxDate` can be chosen
   * themselves, whatever time the dates carry.
   */
  minDate?: Date | undefined;
  maxDate?: Date | undefined;
  /** false: only months within the bounds are shown */
  showAllDate?: boolean | undefined;
  /** texts below the days of a month, given its first day; none are shown if it fails */
  notesOf?: ((month: Date) => Promise<DayNote[]>) | undefined;
  /**
   * called with the tap for a single day, otherwise when the button is pressed
   */
  onChange?: ((choice: CalendarChoice[T]) => void) | undefined;
}

export class KivCalendar {
  /** Answers with the choice, or with undefined. If the caller passes `onChange`, he must close the sheet himself. */
  static async show<T extends CalendarType = CalendarType.single>(
    options: CalendarProps<T> = {},
  ): Promise<CalendarChoice[T] | undefined> {
    // The options come after the default `onChange`, so that a handler of the caller replaces it.
    return KIVNavigator.showBottomSheet<CalendarChoice[T]>(
      <_KivCalender onChange={(choice: unknown) => KIVNavigator.pop(choice)} {...(options as CalendarProps<any>)} />,
    );
  }
}

interface CalendarState {
  /** always the first day of a month */
  currentMonthDate: Date;
  /** for a range first the start, then both ends */
  chosen: Date[];
  /** by the time value of their day */
  notes: ReadonlyMap<number, DayNote>;
}

const yearsBack = 10;
const yearsAhead = 10;

/** A calendar whose months can be swiped, with the chosen days marked. */
export class _KivCalender extends BaseComponent<CalendarProps<any>, CalendarState> {
  private readonly viewPageRef = createRef<PagerHandle>();
  /** a grid of days for each month */
  private readonly dataArray = this.buildMonths();

  /**
   * Fields are initialised from top to bottom, and `firstMonth` reads `dataArray`, so the state
   * has to stay below it. The initial date is reduced to the start of its day because days are
   * compared by time value with the cells, which hold midnights.
   */
  override state: CalendarState = {
    currentMonthDate: this.firstMonth(),
    chosen: this.props.initialDate ? [TimeUtils.getStartOfDate(this.props.initialDate)] : [],
    notes: new Map(),
  };

  override componentDidMount(): void {
    super.componentDidMount();
    // Loads the notes of the month shown first; those of later months are requested by
    // `showMonth`.
    void this.loadNotes();
  }

  private async loadNotes(month = this.state.currentMonthDate): Promise<void> {
    // Without `notesOf` the whole chain is skipped and gives undefined, which becomes an empty
    // list here.
    const notes = (await this.props.notesOf?.(month).catchIgnore()) ?? [];
    const dayOf = ({ date }: DayNote) => TimeUtils.getStartOfDate(date).getTime();
    // The notes are merged into the state as it is when the answer arrives, so months whose
    // answers overtake each other don't erase one another. A newer note for the same day replaces
    // the older one.
    if (notes.length > 0)
      this.setState((state) => ({
        notes: new Map([...state.notes, ...notes.map((one) => [dayOf(one), one] as const)]),
      }));
  }

  /**
   * The month is passed on to `loadNotes` explicitly, because `this.state` may still hold the
   * previous one right after `setState`.
   */
  private showMonth(currentMonthDate: Date): void {
    this.setState({ currentMonthDate });
    void this.loadNotes(currentMonthDate);
  }

  /**
   * The month to show first: that of the present choice or of today, or else the nearest one with days that can be
   * chosen.
   */
  private firstMonth(): Date {
    // The bounds are applied to the day first and the pages to its month afterwards. A choice from
    // before the first page thus opens the first page instead of a month that has none.
    const [first, last] = [firstDayOf(this.dataArray[0]!), firstDayOf(this.dataArray.at(-1)!)];
    const month = TimeUtils.getThisMonthFirstDay(nearestDate(this.props.initialDate ?? new Date(), this.props));
    return nearestDate(month, { minDate: first, maxDate: last });
  }

  /**
   * The bounds limit the pages only if `showAllDate` is false; days outside them are disabled in
   * either case.
   */
  private buildMonths(): DayCell[][] {
    const { minDate, maxDate, showAllDate = true } = this.props;
    const year = new Date().getFullYear();
    const first = (!showAllDate && minDate) || new Date(year - yearsBack, 0);
    // Month -1 is the December of the year before. With both defaults the pages run from January
    // ten years back to December nine years ahead, 240 in all.
    const last = (!showAllDate && maxDate) || new Date(year + yearsAhead, -1);
    // The cells hold midnights, so a `minDate` at 15:00 would otherwise disable its own day.
    const bounds = {
      min: minDate && TimeUtils.getStartOfDate(minDate),
      max: maxDate && TimeUtils.getEndOfDate(maxDate),
    };
    const months: DayCell[][] = [];
    let month = TimeUtils.getThisMonthFirstDay(first);
    // The body runs at least once, so there is a first page for `firstMonth` even if the last
    // month lies before the first.
    do {
      months.push(CalendarUtils.getMouthDayList(month, bounds));
      month = TimeUtils.getNextMonthFirstDay(month);
    } while (month <= last);
    return months;
  }

  /**
   * Compares exact time values, so `date` has to be the first of a month at midnight.
   */
  findCurrentMonthIndex(date = this.state.currentMonthDate): number {
    const index = this.dataArray.findIndex((month) => firstDayOf(month).getTime() === date.getTime());
    return index < 0 ? 1 : index;
  }

  preMouth(): void {
    this.showPage(this.findCurrentMonthIndex() - 1);
  }

  nextMouth(): void {
    this.showPage(this.findCurrentMonthIndex() + 1);
  }

  /**
   * An index before the first or after the last page is ignored, so `preMouth` and `nextMouth`
   * need no check of their own. The shown month isn't set here; that is left to `onPageSelected`.
   */
  private showPage(index: number): void {
    if (this.dataArray[index]) this.viewPageRef.current?.setPage(index);
  }

  /**
   * For a period the second tap completes it in order of date: the 20th and then the 12th give
   * 12th to 20th. The same day twice gives a period of one day, and a third tap starts a new
   * period.
   */
  private readonly choose = (date: Date): void => {
    const { type = CalendarType.single, onChange } = this.props;
    if (type === CalendarType.single) onChange?.(date);
    else if (type === CalendarType.multiple) this.setState(({ chosen }) => ({ chosen: toggle(chosen, date) }));
    else this.setState(({ chosen }) => ({ chosen: chosen.length === 1 ? inOrder([...chosen, date]) : [date] }));
  };

  /**
   * The button calls this only when the choice is complete, so for a period `chosen` holds exactly
   * the start and the end, in this order.
   */
  private readonly confirm = (): void => {
    const { chosen } = this.state;
    this.props.onChange?.(this.props.type === CalendarType.range ? new Range(...chosen) : chosen);
  };

  /**
   * With the 12th to the 14th chosen, the 12th joins to the right, the 13th to both sides and the
   * 14th to the left. A period of one day joins to neither. As long as an end is missing, the days
   * are marked singly.
   */
  private readonly markOf = (date: Date): DayMark => {
    const { chosen, notes } = this.state;
    const isChosen = chosen.some((day) => day.getTime() === date.getTime());
    const [start, end] = this.props.type === CalendarType.range ? chosen : [];
    if (!start || !end) return { isChosen, note: notes.get(date.getTime()) };
    return { isChosen, joinsLeft: start < date && date <= end, joinsRight: start <= date && date < end };
  };

  /**
   * The order has to match `getMouthDayList`, whose weeks begin on Sunday.
   */
  createLabView(backgroundColor: string = Colors.white): ReactNode {
    return (
      <View style={{ flexDirection: "row", height: Sizes.dp32, backgroundColor }}>
        {["日", "一", "二", "三", "四", "五", "六"].map((weekday) => (
          <View key={weekday} style={{ ...KIVStyles.centerChild, flex: 1 }}>
            <KivText style={TextStyles.t14NT3}>{weekday}</KivText>
          </View>
        ))}
      </View>
    );
  }

  private renderTitle(): ReactNode {
    const page = this.findCurrentMonthIndex();
    // At the first or last month the arrow loses its icon and its handler, but its box keeps the
    // width, so the title doesn't move.
    const arrow = (name: "Arrow_Left" | "Arrow_Right", label: string, enabled: boolean, onClick: () => void) => (
      <KivView
        accessibilityLabel={label}
        continuousClick
        style={{ ...KIVStyles.centerChild, width: Sizes.dp44, height: Sizes.dp44 }}
        onClick={enabled ? onClick : undefined}
      >
        {enabled && <IconFontView name={name} size={Sizes.dp16} color={Colors.mainColor} />}
      </KivView>
    );
    return (
      <View style={KIVStyles.rowAlignCenter}>
        {arrow("Arrow_Left", "上个月", page > 0, () => this.preMouth())}
        <KivText style={[TextStyles.t18MT1, { width: Sizes.dp120, textAlign: "center" }]}>
          {TimeUtils.formatDate(this.state.currentMonthDate, "yyyy年M月")}
        </KivText>
        {arrow("Arrow_Right", "下个月", page < this.dataArray.length - 1, () => this.nextMouth())}
      </View>
    );
  }

  override render(): ReactNode {
    const { type = CalendarType.single } = this.props;
    // Also the centre of the months that are drawn. Those further away remain as empty views,
    // because the pager's positions have to match the indexes of `dataArray`.
    const page = this.findCurrentMonthIndex();
    return (
      <PickerSheet>
        {BottomSheetHelper.createTitleBar(this.renderTitle())}
        <View style={{ paddingHorizontal: Sizes.dp8, paddingVertical: Sizes.dp4 }}>
          {this.createLabView()}
          <ViewPager
            ref={this.viewPageRef}
            style={{ height: calendarMonthHeight() }}
            initialPage={page}
            onPageSelected={({ position }) => this.showMonth(firstDayOf(this.dataArray[position]!))}
          >
            {this.dataArray.map((month, index) => (
              <View key={index}>
                {Math.abs(index - page) <= drawnAround && (
                  <CalendarMonth
                    days={month}
                    markOf={this.markOf}
                    onClick={this.choose}
                    continuousClick={type !== CalendarType.single}
                  />
                )}
              </View>
            ))}
          </ViewPager>
        </View>
        {type !== CalendarType.single && this.renderBottomBar(type)}
      </PickerSheet>
    );
  }

  private renderBottomBar(type: CalendarType): ReactNode {
    const { chosen } = this.state;
    const isRange = type === CalendarType.range;
    const ready = isRange ? chosen.length === 2 : chosen.length > 0;
    // Asks for the start while nothing is chosen, for the end after the first tap, and then shows
    // both dates.
    const period = () =>
      ready
        ? chosen.map((day) => TimeUtils.formatDate(day)).join(" 至 ")
        : `请选择${chosen.length > 0 ? "结束" : "开始"}日期`;
    return (
      <ToolBar>
        <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>{isRange ? period() : `已选${chosen.length}天`}</KivText>
        <ToolBarButtonStyle1 text="确定" style={{ width: Sizes.dp128 }} onClick={ready ? this.confirm : undefined} />
      </ToolBar>
    );
  }
}

/**
 * How many months before and after the shown one are drawn, for swiping. Drawing twenty years of months would take too
 * long.
 */
const drawnAround = 2;

/**
 * The grid may begin with days of the previous month, so the first cell that belongs to the month
 * is its first day.
 */
const firstDayOf = (month: DayCell[]): Date => month.find((day) => day.isToMonth)!.date;

/**
 * Sorts the given array itself, so callers must pass a new array and not the one in the state.
 */
const inOrder = (days: Date[]): Date[] => days.sort((one, other) => one.getTime() - other.getTime());

/**
 * Dates are separate objects even for the same day, hence the comparison by time value. If
 * filtering made the list shorter, the day was chosen before and is now removed; otherwise it is
 * added in order.
 */
function toggle(days: Date[], date: Date): Date[] {
  const others = days.filter((day) => day.getTime() !== date.getTime());
  return others.length < days.length ? others : inOrder([...days, date]);
}
