/*
 * Draws the days of one month in seven columns, from day cells that were computed beforehand. It
 * keeps no state: for each day of the month it asks `markOf` how the day looks at present, and it
 * reports taps through `onClick`, so the caller decides what is chosen. Days of the neighbouring
 * months only take up space, which keeps the first day in the column of its weekday.
 */
import { type Style, View } from "@host";
import type { ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { GridView } from "../../views/grid-view";
import { KivText } from "../../views/kiv-text";
import { KivView } from "../../views/kiv-view";
import type { DayCell } from "./calendar-utils";

/** A text below the number of a day. */
export interface DayNote {
  date: Date;
  text: string;
  /**
   * Gives way to white while the day is chosen, so that the text stands out from the filled
   * circle.
   */
  color: string;
}

export interface DayMark {
  isChosen: boolean;
  /** Whether the day is part of a chosen period that continues on this side. */
  joinsLeft?: boolean;
  joinsRight?: boolean;
  note?: DayNote | undefined;
}

export interface CalendarMonthProps {
  days: DayCell[];
  markOf: (date: Date) => DayMark;
  onClick: (date: Date) => void;
  /** true if several days are tapped quickly one after the other */
  continuousClick: boolean;
}

/** The days of one month. */
export const CalendarMonth = ({ days, markOf, ...taps }: CalendarMonthProps): ReactNode => (
  <GridView crossAxisCount={7} itemHeight={Sizes.dp44}>
    {days.map((day) =>
      day.isToMonth ? (
        <Day key={day.date.getTime()} day={day} mark={markOf(day.date)} {...taps} />
      ) : (
        <View key={day.date.getTime()} />
      ),
    )}
  </GridView>
);

/**
 * Six rows match the 42 cells of a month's grid, so the height is the same for months that need
 * four, five or six weeks.
 */
export const calendarMonthHeight = (): number => 6 * Sizes.dp44;

/**
 * As a function it reads the colour when a day is drawn, not when the module is loaded.
 */
const today = () => ({ text: "今天", color: Colors.mainColor });

interface DayProps extends Pick<CalendarMonthProps, "onClick" | "continuousClick"> {
  day: DayCell;
  mark: DayMark;
}

function Day({ day, mark, onClick, continuousClick }: DayProps): ReactNode {
  const { date, isToday, enabled } = day;
  // The default applies only if the mark has no note, so a note given for today takes the place of
  // this one.
  const { isChosen, joinsLeft, joinsRight, note = isToday ? today() : undefined } = mark;
  // Being chosen comes first: a chosen day outside the bounds still looks chosen, although it
  // can't be tapped.
  const color = isChosen ? Colors.white : enabled ? Colors.T1 : Colors.P1;
  // The band behind a period. It runs from the middle of the cell to the edge on each side where
  // the period continues, so the first day gets the right half, the last day the left half and a
  // day in between the full width.
  const period: Style = {
    position: "absolute",
    top: Sizes.dp4,
    bottom: Sizes.dp4,
    left: joinsLeft ? -Sizes.dp1 : "50%",
    right: joinsRight ? 0 : "50%",
    backgroundColor: Colors.mainColor_08,
  };
  // The label holds the full date, because the number alone occurs in every month.
  return (
    <KivView
      accessibilityLabel={TimeUtils.formatDate(date)}
      continuousClick={continuousClick}
      style={{ ...KIVStyles.centerChild, flex: 1 }}
      onClick={enabled ? () => onClick(date) : undefined}
    >
      {(joinsLeft || joinsRight) && <View style={period} />}
      <View
        style={{
          ...KIVStyles.centerChild,
          width: Sizes.dp36,
          height: Sizes.dp36,
          borderRadius: Sizes.dp18,
          backgroundColor: isChosen ? Colors.mainColor : undefined,
        }}
      >
        <KivText style={TextStyles.t16NT1.copyWith({ color, lineHeight: note ? Sizes.dp18 : undefined })}>
          {date.getDate()}
        </KivText>
        {note && (
          <KivText style={TextStyles.t10NT2.copyWith({ color: isChosen ? Colors.white : note.color })}>
            {note.text}
          </KivText>
        )}
      </View>
    </KivView>
  );
}
