/*
 * Lets the user pick an hour and a minute on two wheels and answers with both as two-digit
 * strings. The current choice lives in two instance fields, not in React state: the constructor
 * fills them, each wheel overwrites its own, and rendering compares them with the rows to
 * highlight the chosen ones. Confirming settles the wheels and closes the sheet with what the
 * fields then hold. The row text and the wheel frame are exported, and the time range sheet uses
 * them too.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { TimeUtils } from "@/common-base-module/time-utils";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseComponent } from "../base-component";
import { KivWheel } from "../motion/kiv-wheel";
import { KIVNavigator } from "../navigator/kiv-navigator";
import { StringUtils } from "../utils/string-utils";
import { KivText } from "../views/kiv-text";
import { AgeWheelHelper, PickerSheet, wholeNumbers } from "./wheel-sheet";

/** Hour and minute, each as two digits. */
export interface TimeOfDay {
  /**
   * Must match a row exactly, leading zero included: "08" is found at index 8, while "8" is in no
   * row and `indexOf` gives -1.
   */
  hourTime: string;
  minutesTime: string;
}

/**
 * Both limits are included, so there are 24 rows and the index of a row equals its hour.
 */
const hours = wholeNumbers(0, 23).map(StringUtils.numberWithFillZero);
const minutes = wholeNumbers(0, 59).map(StringUtils.numberWithFillZero);

/** A sheet with wheels to choose a time of day. */
export class SingleTimePickerDialog extends BaseComponent<Partial<TimeOfDay>> {
  private readonly hourWheel = createRef<KivWheel>();
  private readonly minuteWheel = createRef<KivWheel>();
  private hourTime: string;
  private minutesTime: string;

  /** Begins with the given time, or with the current one. Answers with the chosen time, or with undefined. */
  static async show(params: Partial<TimeOfDay> = {}): Promise<TimeOfDay | undefined> {
    return KIVNavigator.showBottomSheet<TimeOfDay>(<SingleTimePickerDialog {...params} />);
  }

  constructor(props: Partial<TimeOfDay>) {
    super(props);
    // Read once for both fields; two readings around 09:59 and 10:00 could combine into 09:00.
    const now = new Date();
    // Each part falls back on its own, also when it is an empty string: with only the hour "08"
    // given at 14:37, the sheet begins at 08:37.
    this.hourTime = props.hourTime || TimeUtils.formatDate(now, "HH");
    this.minutesTime = props.minutesTime || TimeUtils.formatDate(now, "mm");
  }

  private readonly confirm = (): void => {
    this.hourWheel.current?.settle();
    this.minuteWheel.current?.settle();
    // Built only after both wheels have settled, so that a row reported during settling is still
    // part of the answer.
    const chosen: TimeOfDay = { hourTime: this.hourTime, minutesTime: this.minutesTime };
    KIVNavigator.pop(chosen);
  };

  renderStartRowView(hour: string): ReactNode {
    return wheelText(hour, hour === this.hourTime);
  }

  renderMinutesRowView(minutes: string): ReactNode {
    return wheelText(minutes, minutes === this.minutesTime);
  }

  override render(): ReactNode {
    return (
      <PickerSheet>
        {AgeWheelHelper.creatTitleBar(this.confirm)}
        <DrawnWheelRow>
          <KivWheel
            ref={this.hourWheel}
            dataList={hours.map((hour) => this.renderStartRowView(hour))}
            initialIndex={hours.indexOf(this.hourTime)}
            onSelectChanged={(index) => {
              this.hourTime = hours[index]!;
              // Assigning a field doesn't make React render, so without this the highlight would
              // stay on the previous row.
              this.requestRender();
            }}
          />
          <KivText style={[TextStyles.t18NT1, { alignSelf: "center" }]}>:</KivText>
          <KivWheel
            ref={this.minuteWheel}
            dataList={minutes.map((minute) => this.renderMinutesRowView(minute))}
            initialIndex={minutes.indexOf(this.minutesTime)}
            onSelectChanged={(index) => {
              this.minutesTime = minutes[index]!;
              this.requestRender();
            }}
          />
        </DrawnWheelRow>
      </PickerSheet>
    );
  }
}

/** A row of a wheel; the chosen one is highlighted. */
export const wheelText = (text: string, chosen: boolean): ReactNode => (
  <KivText style={chosen ? TextStyles.t18NT1 : TextStyles.t18NT2}>{text}</KivText>
);

/** A row of wheels, each five rows high, for `KivWheel`. */
export const DrawnWheelRow = ({ children }: { children: ReactNode }): ReactNode => (
  <View style={{ flexDirection: "row", height: 210, paddingHorizontal: Sizes.dp16 }}>{children}</View>
);
