/*
 * Edits one herbal usage record in a bottom sheet, with a tab for each question: dose count,
 * usage, daily dose or days, frequency, amount per intake, advice and, if given, processing. Edits
 * are written straight into the record from the props and followed by a new render, so the record
 * itself is the state shared by the tabs. Choosing an option stores it, may reset the dependent
 * answers, and moves on to the next tab. Tapping 完成 ends the typing and hands the same record back
 * through the navigator, which settles the promise from show.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { type Subscription, timer } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { ListSettingNumberItem } from "@/base-ui/settings/list-setting-number-item";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import type { CustomInput } from "@/base-ui/text-input/custom-input";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { UiUtils } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TagPanel } from "@/base-ui/widgets/medicine/tag-panel";
import { namedOption, otherOption, type UsageOption } from "@/base-ui/widgets/medicine/usage-options";
import type { BusinessScopeConfig } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { PharmacyType } from "@/data/goods/goods-types";
import { ChineseMedicineConfigProvider } from "@/data/medicine/usage-config";
import { ChineseMedicine } from "@/data/medicine/usage-tables";
import type {
  ChinesePrescriptionProcessingInfoRsp,
  ChinesePrescriptionUsage,
} from "@/outpatient/data/prescription/prescription-forms";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { addPiece, comma, joinPieces, splitPieces } from "../../medical-record-page/record-pieces";
import { lastsForDays, offeredCourse } from "../pharmacy/herbal-pharmacy";
import { ProcessTabRows } from "../processing/process-rows";
import { PanelTitle } from "../usage-dialogs/panel-title";
import { doseCountFormat, MedicineChinesePanelType } from "./herbal-usage";

export interface HerbalUsageOptions {
  /** the tab that is shown first */
  tabType?: MedicineChinesePanelType | undefined;
  /** changed in place */
  chinesePrescriptionUsage: ChinesePrescriptionUsage;
  /** changed in place; absent where herbs can't be processed */
  process?: ChinesePrescriptionProcessingInfoRsp | undefined;
  /** the usages that an outside pharmacy takes orders for */
  accepted?: BusinessScopeConfig | undefined;
}

export interface HerbalUsage {
  medicine: ChinesePrescriptionUsage;
  process?: ChinesePrescriptionProcessingInfoRsp | undefined;
}

/**
 * The fields that hold a UsageOption. Both renderChoices and choose index the usage with them, so
 * a new choice tab needs its field listed here.
 */
type ChosenField = "usage" | "dailyDosage" | "freq" | "usageLevel" | "usageDays";

/** If a pharmacy lists no options, the usual ones apply. */
const offeredOr = (usual: readonly UsageOption[], offered: readonly UsageOption[] = []): readonly UsageOption[] =>
  offered.length > 0 ? offered : usual;

/**
 * Milliseconds before the number keyboard opens, since it would hide the tabs from users who are looking for another
 * one.
 */
const dosePatience = 2000;

/** How a herbal prescription is taken and processed. A choice on one tab leads to the next. */
export class MedicineChinesePrescriptionEditPage extends BaseComponent<HerbalUsageOptions> {
  /** Answers nothing when the page is closed without "完成". */
  static show(options: HerbalUsageOptions): Promise<HerbalUsage | undefined> {
    // The mask above the sheet takes 40% of the screen: at a height of 800 it is 320, which leaves
    // 480 for the tabs.
    const topMaskHeight = UiUtils.getScreenHeight() * 0.4;
    return showBottomPanel(<MedicineChinesePrescriptionEditPage {...options} />, { topMaskHeight });
  }

  private readonly usageTabs = createRef<Tabs>();
  private readonly doseInput = createRef<CustomInput>();
  private readonly requirementInput = createRef<KivTextInput>();
  /**
   * The running wait for the number keyboard. There is at most one, because handleChangeTab
   * cancels the old wait before it starts another.
   */
  private pendingDoseFocus: Subscription | undefined;

  override componentDidMount(): void {
    super.componentDidMount();
    // Runs the tab handler by hand for the tab that is shown at the start, so a page that opens on
    // the dose count begins its wait for the keyboard too.
    this.handleChangeTab(this.firstTab);
  }

  override componentWillUnmount(): void {
    // Without this, closing the page within the two seconds would leave a timer running for a page
    // that is gone.
    this.pendingDoseFocus?.unsubscribe();
    super.componentWillUnmount();
  }

  private get firstTab(): MedicineChinesePanelType {
    return this.props.tabType ?? MedicineChinesePanelType.USAGE;
  }

  private get usage(): ChinesePrescriptionUsage {
    return this.props.chinesePrescriptionUsage;
  }

  /**
   * Each change of tab cancels the wait first, whichever tab comes next. Someone who leaves the
   * dose count after 1500 ms therefore doesn't get the keyboard on the next tab, while someone who
   * stays for 2000 ms does.
   */
  private readonly handleChangeTab = (tab: MedicineChinesePanelType): void => {
    this.pendingDoseFocus?.unsubscribe();
    if (tab !== MedicineChinesePanelType.TOTAL_DOSE) return;
    this.pendingDoseFocus = timer(dosePatience).subscribe(() => this.doseInput.current?._textInput?.focus());
  };

  /**
   * Writes into the caller's record and draws again. A field that is passed as undefined is
   * overwritten with undefined, and takeUsualCourse relies on that to clear old answers. The type
   * checks the field names but not their values, so callers must pass the right kind of value.
   */
  private change(change: { [field in keyof ChinesePrescriptionUsage]?: unknown }): void {
    Object.assign(this.usage, change);
    this.requestRender();
  }

  /**
   * Handles a tap on an option in four steps whose order matters: compare, store, reset, move on.
   */
  private choose(tab: MedicineChinesePanelType, field: ChosenField, option: UsageOption): void {
    // Has to be worked out before the change, since afterwards both names would be equal. Tapping
    // the present usage again thus keeps a course that was adjusted by hand.
    const isOtherUsage = field === "usage" && option.name !== this.usage.usage?.name;
    this.change({ [field]: option });
    if (isOtherUsage) this.takeUsualCourse();
    // Opens the page after this one. It works because the numbers of the panel types follow the
    // order of the tabs in render, so a tab that is inserted or moved there needs a matching
    // number.
    this.usageTabs.current?.setPage(tab + 1);
  }

  /** Sets the usual course, since pills, for example, are taken in other ways than a decoction. */
  private takeUsualCourse(): void {
    // Reads the usage from the record, so the new one must already be stored. If no usual course
    // is known for it, offeredCourse starts from an empty one.
    const usual = ChineseMedicineConfigProvider.getChinesePRWithUsage(this.usage.usage?.name ?? "");
    const { dailyDosage, freq, usageLevel } = offeredCourse(usual ?? {}, this.props.accepted);
    // A part of the course without a name becomes undefined, so the answer that belonged to the
    // former usage is cleared and not kept.
    const option = (name?: string) => (name ? namedOption(name) : undefined);
    this.change({
      dailyDosage: option(dailyDosage),
      freq: option(freq),
      usageLevel: option(usageLevel),
      usageDays: undefined,
    });
  }

  private readonly confirm = (): void => {
    const { chinesePrescriptionUsage: medicine, process } = this.props;
    // ends the typing, so that the typed number counts
    focusedInput.current?.blur();
    // These are the very objects that came in through the props, already carrying the edits, and
    // not copies.
    KIVNavigator.pop({ medicine, process });
  };

  // ------------------------------------------------------------ drawing

  override render(): ReactNode {
    const { process, accepted } = this.props;
    // 服用天数 and 每日剂量 take turns on the DOSE page, depending on the usage. Because they share one
    // number, the pages behind them keep their places when the usage changes. The tab for
    // processing comes last, so its absence shifts nothing.
    const { DOSE, FREQ, TAKE_MEDICINE_DOSE, USAGE } = MedicineChinesePanelType;
    const { usages, dailyDosage, usageDays, freq, usageLevel } = ChineseMedicine;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        <PanelTitle title="中药用法" onFinish={this.confirm} />
        <Tabs ref={this.usageTabs} initialPage={this.firstTab} scrollBeginDragInputBlur onChange={this.handleChangeTab}>
          <Tab key="count" title="剂数">
            {this.renderDoseCount()}
          </Tab>
          {this.renderChoices("用法", USAGE, "usage", offeredOr(usages, accepted?.usageOptions))}
          {lastsForDays(this.usage.usage?.name)
            ? this.renderChoices("服用天数", DOSE, "usageDays", usageDays)
            : this.renderChoices("每日剂量", DOSE, "dailyDosage", offeredOr(dailyDosage, accepted?.dosageOptions))}
          {this.renderChoices("频次", FREQ, "freq", offeredOr(freq, accepted?.freqOptions))}
          {this.renderChoices(
            "每次用量",
            TAKE_MEDICINE_DOSE,
            "usageLevel",
            offeredOr(usageLevel, accepted?.usageLevelOptions),
          )}
          <Tab key="requirement" title="嘱托">
            {this.renderRequirement()}
          </Tab>
          {process && (
            <Tab key="process" title="加工">
              <KivScrollView>
                <ProcessTabRows chinesePrescriptionUsage={this.usage} process={process} />
              </KivScrollView>
            </Tab>
          )}
        </Tabs>
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderDoseCount(): ReactNode {
    return (
      <ListSettingNumberItem
        title="剂数"
        value={this.usage.count}
        unit="剂"
        bottomLine
        formatter={doseCountFormat}
        inputRef={this.doseInput}
        onChanged={(count) => this.change({ count })}
      />
    );
  }

  /**
   * Builds one tab of options. The panel type serves as the key of the tab and as the position
   * from which choose moves on.
   */
  private renderChoices(
    title: string,
    tab: MedicineChinesePanelType,
    field: ChosenField,
    options: readonly UsageOption[],
  ): ReactNode {
    // With an outside pharmacy the list is closed. Otherwise an option for something else is
    // appended, so five usual options give six tags.
    const isFixed = this.props.accepted !== undefined;
    // an outside pharmacy works it out of the weight
    const isGiven = field === "usageDays" && this.usage.pharmacyType === PharmacyType.air;
    // Can be undefined, for example after a change of usage cleared the field. A given number of
    // days then shows a text that says it is calculated by weight.
    const present = this.usage[field];
    return (
      <Tab key={tab} title={title}>
        {isGiven ? (
          <KivText style={[TextStyles.t16NT2, { padding: Sizes.dp16 }]}>{present?.name || "按药材重量计算"}</KivText>
        ) : (
          TagPanel.createTagPanel(isFixed ? options : [...options, namedOption(otherOption)], 3, present, title, {
            tagBgColor: Colors.whiteSmoke,
            maxLength: 10,
            onChoose: (option) => this.choose(tab, field, option),
          })
        )}
      </Tab>
    );
  }

  // ------------------------------------------------------------ what the doctor adds

  private readonly toggleRequirement = (phrase: string): void => {
    // Works on whole phrases: with the pieces A and B, tapping A leaves B, and tapping C adds it
    // to the text that is there.
    const { requirement = "" } = this.usage;
    const pieces = splitPieces(requirement);
    const text = pieces.includes(phrase)
      ? joinPieces(pieces.filter((piece) => piece !== phrase))
      : addPiece(requirement, phrase);
    // The field got its text as a default value, so a new render alone wouldn't replace what it
    // shows. The text is put into the field and into the record to keep the two alike.
    this.requirementInput.current?.setValue(text);
    this.change({ requirement: text });
  };

  private renderRequirement(): ReactNode {
    const { requirement = "" } = this.usage;
    // A tag is checked if its name equals a whole piece between commas. A phrase inside a longer
    // sentence doesn't count.
    const pieces = requirement.split(comma);
    return (
      <KivScrollView>
        <KivTextInput
          ref={this.requirementInput}
          multiline
          defaultValue={requirement}
          placeholder="服药时要注意什么"
          maxLength={100}
          style={{ ...KIVStyles.bottomLine, minHeight: Sizes.dp66, margin: Sizes.dp16, marginBottom: 0 }}
          onChangeText={(text) => this.change({ requirement: text })}
        />
        <View style={{ flexDirection: "row", flexWrap: "wrap", gap: Sizes.dp8, padding: Sizes.dp16 }}>
          {ChineseMedicine.requirement.map(({ name }) => (
            <KivTag
              key={name}
              text={name}
              value={name}
              checked={pieces.includes(name)}
              continuousClick
              onClick={this.toggleRequirement}
            />
          ))}
        </View>
      </KivScrollView>
    );
  }
}
