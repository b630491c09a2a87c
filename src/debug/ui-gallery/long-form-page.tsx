/*
 * Runs a form of 200 lines in which each count can be edited and the total follows. An edit goes
 * from the input through change to a ChangeCount event, whose handler yields a new array of
 * counts, and the page draws from that state. The line amounts and the total are worked out from
 * the counts while drawing and are not stored.
 */
import { View } from "@host";
import { memo, type ReactNode } from "react";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { CustomInput } from "@/base-ui/text-input/custom-input";
import { PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { actionEvent, Bloc, BlocEvent } from "@/bloc/bloc";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

const lines = 200;

class ChangeCount extends BlocEvent {
  constructor(
    readonly line: number,
    readonly count: string,
  ) {
    super();
  }
}

/**
 * The counts as typed, with the index as the line number. They stay text so that an unfinished
 * entry such as "1." isn't altered while typing.
 */
type Counts = readonly string[];

class LongFormBloc extends Bloc<Counts> {
  override initialState(): Counts {
    return Array<string>(lines).fill("1");
  }

  /**
   * An arrow function in a field, so it is bound to the bloc and is the same function at each
   * render. The memoised lines depend on that: a new function each time would redraw all 200.
   */
  readonly change = (line: number, count: string): void => {
    void this.dispatch(new ChangeCount(line, count));
  };

  @actionEvent(ChangeCount)
  protected async *changeCount({ line, count }: ChangeCount): AsyncGenerator<Counts> {
    // with() copies the array and replaces one entry, so the old state stays as it was. It throws
    // a RangeError for an index outside the array. The state is read when the event is handled,
    // not when it was sent.
    yield this.currentState.with(line, count);
  }
}

const priceOf = (line: number) => 5 + (line % 40);

/**
 * These three props are what memo compares, so a line is drawn again only if one of them differs.
 */
interface LineProps {
  line: number;
  count: string;
  onChange: LongFormBloc["change"];
}

/** Memoised, so that a change only redraws its own line. */
const Line = memo(({ line, count, onChange }: LineProps) => (
  <View
    style={{
      ...KIVStyles.rowAlignCenter,
      ...KIVStyles.bottomLine,
      gap: Sizes.dp12,
      height: Sizes.dp48,
      paddingHorizontal: Sizes.listHorizontalMargin,
      backgroundColor: Colors.white,
    }}
  >
    <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{`药品${line + 1}`}</KivText>
    <CustomInput
      value={count}
      unit="盒"
      formatter={PrecisionLimitFormatter(2)}
      style={{ width: Sizes.dp96 }}
      onChange={(text) => onChange(line, text)}
    />
    <KivText style={[TextStyles.t16NT1, { width: Sizes.dp72, textAlign: "right" }]}>
      {(Number(count) * priceOf(line)).toFixed(2)}
    </KivText>
  </View>
));

/** A form with as many lines as the longest order. */
export class LongFormPage extends BaseBlocPage<LongFormBloc> {
  constructor(props: object) {
    super(props);
    // Set here because renderContent reads the state from it.
    this.bloc = new LongFormBloc();
  }

  override getAppBarTitle(): string {
    return "长表单";
  }

  override renderContent(): ReactNode {
    // An emptied count is worth 0, as Number("") is 0, while text that isn't a number would turn
    // the whole total into NaN. With a count of 1 in each line the total starts at 4900: five
    // rounds of 40 prices that add up to 980. The total uses the same priceOf as the lines, so the
    // two agree.
    const counts = this.bloc.currentState;
    return (
      <>
        <KivListView
          style={{ flex: 1 }}
          dataSource={counts}
          getRowKey={(line) => line}
          renderRow={(count, line) => <Line line={line} count={count} onChange={this.bloc.change} />}
        />
        <ToolBar hideWhenKeyboardShow={false}>
          <View style={{ flex: 1 }}>
            <TotalAmount amount={counts.reduce((sum, count, line) => sum + Number(count) * priceOf(line), 0)} />
          </View>
          <ToolBarButtonStyle1 text="完成" onClick={() => this.onBackClick()} />
        </ToolBar>
      </>
    );
  }
}
