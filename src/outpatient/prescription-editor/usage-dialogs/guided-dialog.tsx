/*
 * Guides the user through the fields of a usage, one tab for each, in a bottom panel. Subclasses
 * build the tabs in steps() from a record they got from the caller. An entry goes into that record
 * through change(), which also asks for a render, and goOn() then looks for the next empty tab. No
 * copy of the values is kept here, so steps() runs again whenever the present state is needed. The
 * finish button pops result(), whatever is still empty.
 */
import { View } from "@host";
import { createRef, type ReactElement, type ReactNode } from "react";
import { timer } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { ListSettingNumberItem, type ListSettingNumberItemProps } from "@/base-ui/settings/list-setting-number-item";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import type { CustomInput } from "@/base-ui/text-input/custom-input";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { NumberOnlyFormatter, PrecisionLimitFormatter } from "@/base-ui/text-input/formatters";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { TagPanel } from "@/base-ui/widgets/medicine/tag-panel";
import type { UsageOption } from "@/base-ui/widgets/medicine/usage-options";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { PanelTitle } from "./panel-title";

/** One field of a usage, on a tab of its own. */
export interface Step {
  /**
   * Must be unique within a dialog: it is the key of the tab and of its input, and goOn compares
   * it with the tab on show.
   */
  title: string;
  /** Filled steps are skipped. */
  isFilled: boolean;
  content: ReactNode;
}

interface Choice<Option> {
  options: readonly Option[];
  columns: number;
  value: string | undefined;
  /** of what is typed after "其他" */
  maxLength?: number;
  onChoose: (option: Option) => void;
}

interface Count extends Pick<ListSettingNumberItemProps, "value" | "unit" | "unitList" | "onChangeUnit" | "onChanged"> {
  decimals: number;
  /** by default, whether there is a number */
  isFilled?: boolean;
}

/** Milliseconds until a panel or a tab has slid in. */
const arrival = 300;

/**
 * Result isn't checked against what the dialog pops, so the caller's type has to agree with the
 * dialog's result(). The comma after Result keeps TSX from reading it as a tag.
 */
export const showGuidedDialog = <Result,>(dialog: ReactElement): Promise<Result | undefined> =>
  showBottomPanel(dialog, { topMaskHeight: UiUtils.getScreenHeight() * 0.35 });

/** Guides through the fields of a usage. Filled ones are skipped, except the last. */
export abstract class GuidedDialog<Props> extends BaseComponent<Props> {
  private readonly _tabRef = createRef<Tabs>();
  /** by the titles of their steps */
  private readonly inputs = new Map<string, CustomInput | null>();
  /**
   * Worked out once, at the first render, so that fields filled later don't alter where the tabs
   * began.
   */
  private initialPage: number | undefined;

  protected abstract get title(): string;
  /**
   * Runs at each render and each jump, so it must read the record afresh, change nothing and
   * return at least one step.
   */
  protected abstract steps(): Step[];
  /** Shows what has been entered so far. */
  protected abstract renderSummary(): ReactNode;
  protected abstract result(): unknown;

  override componentDidMount(): void {
    super.componentDidMount();
    // No tab has changed yet, so this call is what gives the first tab's input its focus.
    this.handleChangeTab();
  }

  private get shownTitle(): string | undefined {
    return this.steps()[this._tabRef.current?.selectedIndex ?? -1]?.title;
  }

  private stepAfter(index: number): number {
    const steps = this.steps();
    // If five steps are filled yes, no, no, yes, no, then stepAfter(-1) is 1, stepAfter(1) is 2
    // and stepAfter(2) is 4. Empty steps before the index aren't looked at; with none after it,
    // the last step is the answer.
    const empty = steps.findIndex(({ isFilled }, place) => place > index && !isFilled);
    return empty < 0 ? steps.length - 1 : empty;
  }

  /** Goes to the next step, unless the user has already left this one. */
  private goOn(title: string): void {
    // Leaving a tab by hand blurs its input, and the end of that editing asks to go on as well.
    // The title check keeps this from moving the user a second time.
    const tabs = this._tabRef.current;
    if (tabs && this.shownTitle === title) tabs.setPage(this.stepAfter(tabs.selectedIndex));
  }

  private readonly handleChangeTab = (): void => {
    focusedInput.current?.blur();
    // The title is looked up when the timer fires, so after quick changes the tab then on show
    // gets the focus. Choice steps register no input, so nothing is focused there.
    timer(arrival)
      .subscribe(() => this.inputs.get(this.shownTitle ?? "")?._textInput?.focus())
      .addToDisposableBag(this);
  };

  protected change<Record extends object>(record: Record, change: { [field in keyof Record]?: unknown }): void {
    Object.assign(record, change);
    this.requestRender();
  }

  protected choiceStep<Option extends UsageOption>(title: string, choice: Choice<Option>): Step {
    const { options, columns, value, maxLength = 10, onChoose } = choice;
    const content = TagPanel.createTagPanel(options, columns, value, title, {
      maxLength,
      tagBgColor: Colors.whiteSmoke,
      onChoose: (option) => {
        // Stored first, since goOn builds the steps again from the record.
        onChoose(option as Option);
        this.goOn(title);
      },
    });
    return { title, isFilled: !!value, content };
  }

  protected countStep(title: string, { decimals, isFilled, ...row }: Count): Step {
    // A value of 0 counts as empty unless the caller passes isFilled.
    const step = { title, isFilled: isFilled ?? !!row.value };
    const content = (
      <ListSettingNumberItem
        {...row}
        title={title}
        placeholder={row.unit}
        bottomLine
        formatter={[NumberOnlyFormatter(), PrecisionLimitFormatter(decimals)]}
        inputRef={(input) => void this.inputs.set(title, input)}
        onEndEditing={() => {
          // Builds the steps anew, because the isFilled above dates from the last render. If the
          // field is still empty, the tab stays.
          if (this.steps().some((now) => now.title === title && now.isFilled)) this.goOn(title);
        }}
      />
    );
    return { ...step, content };
  }

  override render(): ReactNode {
    const steps = this.steps();
    // a complete usage is opened to change it, so it begins with the first step
    this.initialPage ??= steps.slice(0, -1).every(({ isFilled }) => isFilled) ? 0 : this.stepAfter(-1);
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        <PanelTitle title={this.title} onFinish={() => KIVNavigator.pop(this.result())} />
        <View style={{ paddingHorizontal: Sizes.dp16 }}>{this.renderSummary()}</View>
        <Tabs
          ref={this._tabRef}
          initialPage={this.initialPage}
          scrollBeginDragInputBlur
          onChange={this.handleChangeTab}
        >
          {steps.map(({ title, content }) => (
            <Tab key={title} title={title}>
              {content}
            </Tab>
          ))}
        </Tabs>
        <SafeAreaBottomView />
      </View>
    );
  }
}

export const UsageSummary = ({ text }: { text: string }): ReactNode => (
  <KivText style={text ? TextStyles.t14NT2 : TextStyles.t14NT3} numberOfLines={1}>
    {text || "用法未填"}
  </KivText>
);
