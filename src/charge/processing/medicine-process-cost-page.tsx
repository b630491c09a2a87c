/*
 * Draws a page on which the cashier sets how each herbal formula is processed, or merely shows
 * what was settled. It reads everything from the bloc's state and sends each input back as a
 * request, keeping no choices of its own. In editable mode the fee comes from the bloc's
 * calculation; in read-only mode it comes from the processing form on the sheet. The bloc works on
 * a copy, so callers see the choices only through the result of `show`.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { TimePicker } from "@/base-ui/pickers/time-picker";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { SingleTimeDialog } from "@/base-ui/widgets/time/time-fields";
import { KIVNetworkPageContentStatus } from "@/bloc/content-status";
import { TimeUtils } from "@/common-base-module/time-utils";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BagCountRows } from "@/views/processing/bag-count-rows";
import { totalFollows } from "@/views/processing/bag-rules";
import { RuleTiles } from "@/views/processing/rule-tiles";
import type { ChargeForm, ChargeInvoiceDetailData } from "../data/charge-records";
import type { ProcessInfo } from "../data/charge-settings";
import { processingOf } from "../utils/processing";
import { MedicineProcessCostPageBloc, type MedicineProcessResult } from "./medicine-process-cost-page-bloc";
import { describeHerbs, herbsOf, processInfoOf } from "./processing-choices";

export interface MedicineProcessOptions {
  chargeData: ChargeInvoiceDetailData;
  /** false if the processing is only shown */
  mutable?: boolean;
  /** Whether the clinic asks when patients collect their medicine. */
  isOpenTakeMedicine?: boolean;
}

/** Asks how the herbs of a sheet are processed, and shows the fee. */
export class MedicineProcessCostPage extends BaseBlocNetworkPage<MedicineProcessCostPageBloc, MedicineProcessOptions> {
  override contentStatus = KIVNetworkPageContentStatus.loading;

  constructor(props: MedicineProcessOptions) {
    super(props);
    // The `mutable` getter reads the props, so this has to come after `super(props)`.
    this.bloc = new MedicineProcessCostPageBloc(props.chargeData, this.mutable);
  }

  private get mutable(): boolean {
    // A page is editable unless the caller passes false. This value selects the save button, the
    // kind of rows and whether the bloc loads rules.
    return this.props.mutable ?? true;
  }

  /** Answers nothing when the user goes back. */
  static show(options: MedicineProcessOptions): Promise<MedicineProcessResult | undefined> {
    return KIVNavigator.navigateToPage(<MedicineProcessCostPage {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Passes the loading flags on to the page's status. In read-only mode the bloc clears
    // `initting` without a request, so nothing has to be fetched before the content shows.
    this.bloc.state
      .subscribe(({ initting, initError }) => this.followLoading(initting, initError))
      .addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return "设置加工信息";
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  override getRightAppBarIcons(): ReactNode[] {
    // Without the button a read-only page has no way to save, and `show` answers nothing.
    return this.mutable ? [<AppBarButton key="save" text="保存" onClick={this.save} />] : [];
  }
  override reloadData(): void {
    // Loading runs again on the same bloc and the same copy, so a contact number already entered
    // is kept.
    this.bloc.requestInit();
  }

  /** Leaves the input first, so that a number that is being typed counts. */
  private readonly save = (): void => {
    KivTextInput.focusInput?.blur();
    void this.bloc.requestSave();
  };

  override renderContent(): ReactNode {
    const { chargeData } = this.bloc.currentState;
    const forms = herbsOf(chargeData);
    // by default it is the patient's own number
    const { contactMobile, patient } = chargeData;
    // The number is masked only if it equals the patient's own and the cashier may not see that. A
    // different number entered for this sheet is shown in full. The masked text is given as a hint
    // and not as content, so it can't be edited and stored as the contact number.
    const isHidden =
      !!contactMobile &&
      contactMobile === patient?.mobile &&
      !PatientInfoMethod.canSeePatientMobile({ type: HistoryPermissionModuleType.cashier });
    const hint = this.mutable ? "取药时联系" : "未填写";
    return (
      <KivScrollView style={{ flex: 1 }}>
        {forms.map((form, index) => {
          const title = KIVUtils.numbered("中药处方", index, forms.length);
          return this.mutable ? this.renderForm(form, title) : this.renderSettled(form, title);
        })}
        <View style={{ marginVertical: Sizes.dp8 }}>
          <ListSettingEditItem
            title="联系电话"
            content={isHidden ? undefined : contactMobile}
            contentHint={isHidden ? PatientInfoMethod.encryptThePhoneNumber(contactMobile) : hint}
            editable={this.mutable}
            keyboardType="phone-pad"
            maxLength={20}
            onChanged={(text) => this.bloc.requestUpdateMobile(text)}
          />
        </View>
      </KivScrollView>
    );
  }

  /**
   * Before loading has prepared the records, `processInfoOf` gives an empty one, so the switch is
   * off and the details are hidden. Switching off later only hides the details: type, counts and
   * remark stay in the record and return when it is switched on again.
   */
  private renderForm(form: ChargeForm, title: string): ReactNode {
    const { bloc } = this;
    const info = processInfoOf(bloc.currentState.chargeData, form);
    return (
      <View key={form.compareKey()} style={{ marginTop: Sizes.dp8 }}>
        <ListSettingItem
          {...headingOf(form, title)}
          bottomLine={info.checked}
          endIcon={() => (
            <KivSwitch checked={!!info.checked} onChange={(checked) => bloc.requestUpdateProcess(form, { checked })} />
          )}
        />
        {info.checked && this.renderProcessing(form, info)}
      </View>
    );
  }

  /**
   * A formula without a processing form gets "不加工" as its way, and the counts, remark and fee have
   * no values to show.
   */
  private renderSettled(form: ChargeForm, title: string): ReactNode {
    const processing = processingOf(this.bloc.currentState.chargeData, form);
    const { name, processBagUnitCount, totalProcessCount, takeMedicationTime, processRemark } =
      processing?.processInfo ?? {};
    // The labels also serve as keys for the rows, so they must stay distinct. Rows with an empty
    // value are dropped below: a count of 2 gives "2袋", while 0 or undefined gives no row. The fee
    // is the price on the sheet, because the read-only bloc calculates none.
    const rows = Object.entries({
      方式: processing ? name : "不加工",
      每剂袋数: processBagUnitCount && `${processBagUnitCount}袋`,
      总袋数: totalProcessCount && `${totalProcessCount}袋`,
      取药时间: TimeUtils.formatDate(takeMedicationTime, "yyyy-MM-dd HH:mm"),
      备注: processRemark,
      加工费: processing && KIVUtils.formatAmount(processing.totalPrice),
    }).filter((row): row is [string, string] => !!row[1]);
    return (
      <View key={form.compareKey()} style={{ marginTop: Sizes.dp8 }}>
        <ListSettingItem {...headingOf(form, title)} bottomLine />
        {rows.map(([label, content], index) => (
          <ListSettingItem key={label} title={label} content={content} bottomLine={index < rows.length - 1} />
        ))}
      </View>
    );
  }

  private renderProcessing(form: ChargeForm, info: ProcessInfo): ReactNode {
    const { bloc } = this;
    const { processRules } = bloc.currentState;
    // If no rule matches the type, the name is undefined and the list of kinds is empty, so the
    // row for kinds is left out. The same happens for a rule "水丸" whose single child is also named
    // "水丸".
    const { name, children = [] } = processRules.find(({ type }) => type === info.type) ?? {};
    // a type without further kinds has itself as the only one
    const kinds = children.length === 1 && children[0]?.name === name ? [] : children;
    // A click on a way goes through its own request, because the type also decides which kinds are
    // possible. Kind, counts, time and remark are plain changes to the record. The bloc decides
    // which of them need a new price.
    return (
      <>
        <ListSettingItem
          title="方式"
          bottomLine
          contentBuilder={() => (
            <RuleTiles
              rules={processRules}
              isChosen={({ type }) => type === info.type}
              onClick={({ type }) => bloc.requestUpdateProcessType(form, type!)}
            />
          )}
        />
        {kinds.length > 0 && (
          <ListSettingItem
            title="工艺"
            bottomLine
            contentBuilder={() => (
              <RuleTiles
                rules={kinds}
                isChosen={({ subType }) => subType === info.subType}
                onClick={({ subType }) => bloc.requestUpdateProcess(form, { subType })}
              />
            )}
          />
        )}
        <BagCountRows
          {...info}
          doseCount={form.doseCount}
          rule={totalFollows}
          onChange={(counts) => bloc.requestUpdateProcess(form, counts)}
        />
        {this.props.isOpenTakeMedicine && this.renderTakeTime(form, info.takeMedicationTime)}
        <ListSettingEditItem
          title="备注"
          content={info.processRemark}
          contentHint="给药房的说明"
          maxLength={100}
          bottomLine
          onChanged={(processRemark) => bloc.requestUpdateProcess(form, { processRemark })}
        />
        {this.renderFee(form)}
      </>
    );
  }

  private renderFee(form: ChargeForm): ReactNode {
    // A running calculation takes precedence over an earlier error in the text. The fee itself
    // appears only when neither applies, so an outdated amount isn't shown as the current one.
    const { calculating, calculateError } = this.bloc.currentState;
    const fee = KIVUtils.formatAmount(this.bloc.currentState.feeOf(form));
    return (
      <ListSettingItem
        title="加工费"
        contentBuilder={() => (
          <KivText style={[calculateError ? TextStyles.t16NR2 : TextStyles.t16NT1, { textAlign: "right" }]}>
            {calculating ? "正在计算" : calculateError ? "计算失败" : fee}
          </KivText>
        )}
      />
    );
  }

  /** A day first, then the time of day. */
  private renderTakeTime(form: ChargeForm, time: Date | undefined): ReactNode {
    // The time isn't among the priced members, so changing it starts no calculation and keeps a
    // bargained fee.
    const change = (takeMedicationTime: Date) => this.bloc.requestUpdateProcess(form, { takeMedicationTime });
    const chooseDay = async () => {
      // The limit is the start of today rather than this moment, so today itself can still be
      // chosen.
      const day = await TimePicker.show(time, { minDate: TimeUtils.getStartOfDate(new Date()) });
      // Closing the picker without a day leaves the former time unchanged.
      if (!day) return;
      const chosen = new Date(day);
      // A new day keeps the time chosen before: 09:30 stays 09:30. The first choice gets 17:00.
      // Seconds and milliseconds are set to zero.
      chosen.setHours(time?.getHours() ?? 17, time?.getMinutes() ?? 0, 0, 0);
      change(chosen);
    };
    // The time fields are enabled only once a day is set, which is why their handler can rely on
    // `time`.
    return (
      <ListSettingItem
        title="取药时间"
        bottomLine
        contentBuilder={() => (
          <View style={{ ...KIVStyles.rowAlignCenter, justifyContent: "flex-end", gap: Sizes.dp8 }}>
            <KivTag
              text={time ? TimeUtils.formatDate(time) : "选择日期"}
              textStyle={time ? TextStyles.t14NT1 : TextStyles.t14NT4}
              onClick={() => void chooseDay()}
            />
            <SingleTimeDialog
              hourTime={time && twoDigits(time.getHours())}
              minutesTime={time && twoDigits(time.getMinutes())}
              enable={!!time}
              onChange={(hour, minutes) => {
                // `setHours` changes a date in place, so it works on a copy; otherwise the date in
                // the bloc's record would change before the request is made.
                const chosen = new Date(time!);
                // The fields deliver text, so "09" has to become 9. The day is kept.
                chosen.setHours(Number(hour), Number(minutes));
                change(chosen);
              }}
            />
          </View>
        )}
      />
    );
  }
}

/**
 * The same heading serves the editable and the settled form. The description counts only the herbs
 * that are charged.
 */
const headingOf = (form: ChargeForm, title: string) => ({
  title,
  titleStyle: TextStyles.t16MT1,
  content: describeHerbs(form),
  contentTextStyle: TextStyles.t14NT3,
});

/**
 * Pads to the two digits the time fields are given: 9 becomes "09", and 17 stays "17".
 */
const twoDigits = (value: number): string => String(value).padStart(2, "0");
