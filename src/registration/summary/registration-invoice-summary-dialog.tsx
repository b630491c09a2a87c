import { View } from "@host";
import type { ReactNode } from "react";
import { BaseBlocNetworkView } from "@/base-ui/pages/network-view";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp, UiUtils } from "@/base-ui/utils/ui-utils";
import { IconFontView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { StatusPill, StatusTag } from "@/base-ui/views/status-mark";
import { BlocHelper } from "@/bloc/bloc-helper";
import { hasUsableOffer } from "@/charge/promotion/promotion-summaries";
import { TimeUtils } from "@/common-base-module/time-utils";
import { HistoryPermissionModuleType } from "@/data/clinical-codes";
import { PatientCardContent } from "@/outpatient/patient-views/patient-card";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { RegistrationInvoiceType } from "../data/registration-codes";
import { RegistrationActionBar } from "../sheet/registration-action-bar";
import { PayStatusTag } from "../sheet/registration-fee-card";
import { RegistrationInvoicePageBloc } from "../sheet/registration-invoice-page-bloc";
import { registrationStatusColor } from "../tab/registration-rows";
import { summaryLines } from "./registration-summary-rows";

interface SummaryOptions {
  id: string;
  doctorId?: string | undefined;
}

/** A registration at a glance, with what comes next for its patient. */
export class RegistrationInvoiceSummaryDialog extends BaseBlocNetworkView<RegistrationInvoicePageBloc, SummaryOptions> {
  static show(options: SummaryOptions): Promise<void> {
    return showBottomSheet(
      <View style={{ ...KIVStyles.dialogBaseTopRadius, flexShrink: 1, overflow: "hidden" }}>
        <RegistrationInvoiceSummaryDialog {...options} />
      </View>,
    );
  }

  /** while there is nothing to show yet */
  private readonly _contentHeight = pxToDp(322) + UiUtils.safeAreaBottomHeight();

  constructor(props: SummaryOptions) {
    super(props);
    this.bloc = new RegistrationInvoicePageBloc({ ...props, type: RegistrationInvoiceType.dialog });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override reloadData(): void {
    this.bloc.requestLoad();
  }

  override errorContent(): ReactNode {
    return <View style={{ height: this._contentHeight }}>{super.errorContent()}</View>;
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    const { loading, detail, diagnoseCount, canSeePatientPhone } = bloc.currentState;
    if (loading) return <View style={{ height: this._contentHeight }} />;
    const { statusName = "", statusV2 } = detail.registrationFormItem ?? {};
    const title = (
      <View style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}>
        <KivText style={TextStyles.t18MT1}>挂号单</KivText>
        {!!statusName && <StatusPill text={statusName} color={registrationStatusColor(statusV2)} />}
      </View>
    );
    return (
      <View style={{ flexShrink: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar(title)}
        <View style={{ paddingHorizontal: Sizes.dp16, backgroundColor: Colors.theme2_05 }}>
          <PatientCardContent
            key={detail.patient?.id}
            patient={detail.patient}
            type={HistoryPermissionModuleType.registration}
            canSeePatientMobileInRegister={canSeePatientPhone}
            diagnoseCount={diagnoseCount}
          />
        </View>
        <KivScrollView style={{ flexShrink: 1 }}>{this._renderRegistrationDetail()}</KivScrollView>
        <RegistrationActionBar>
          <ToolBarButtonStyle2 text="详情" onClick={() => bloc.requestUpdateRegistrationInfo()} />
        </RegistrationActionBar>
        <SafeAreaBottomView />
      </View>
    );
  }

  private _renderRegistrationDetail(): ReactNode {
    const state = this.bloc.currentState;
    const { registrationFormItem: line } = state.detail;
    if (!line) return null;
    return (
      <View style={{ gap: Sizes.dp8, paddingHorizontal: Sizes.dp16, paddingVertical: Sizes.dp12 }}>
        {summaryLines(state).map(({ title, text, maxLines }) => (
          <Row key={title} title={title}>
            <KivText style={[valueStyle(), { flex: 1 }]} {...(maxLines && { numberOfLines: maxLines })}>
              {text}
            </KivText>
          </Row>
        ))}
        {this._renderFeeView()}
        {line.created && (
          <Row title="创建">
            <KivText style={valueStyle()}>{TimeUtils.formatDate(line.created, "yyyy-MM-dd HH:mm")}</KivText>
          </Row>
        )}
      </View>
    );
  }

  private _renderFeeView(): ReactNode {
    const { pay, detail, disabledEditCharge } = this.bloc.currentState;
    const { fee = 0, receivable = fee } = pay;
    const hasOffer = !disabledEditCharge && !!detail.chargeSheet && hasUsableOffer(detail.chargeSheet);
    return (
      <Row title="费用">
        <KivView
          airTestKey="费用说明"
          style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp8 }}
          onClick={() => this.bloc.requestShowFeeDetail()}
        >
          <KivText style={valueStyle()}>{KIVUtils.formatPriceWithRMB(receivable, false)}</KivText>
          <PayStatusTag />
          {hasOffer && <StatusTag text="有可用优惠" color={Colors.mainColor} />}
          <IconFontView name="info" size={Sizes.dp16} color={Colors.T3} />
        </KivView>
      </Row>
    );
  }
}

const valueStyle = () => TextStyles.t16NT1.copyWith({ lineHeight: Sizes.dp24 });

const Row = ({ title, children }: { title: string; children: ReactNode }): ReactNode => (
  <View style={{ flexDirection: "row" }}>
    <KivText style={TextStyles.t16NT2.copyWith({ lineHeight: Sizes.dp24 })}>{`${title}：`}</KivText>
    {children}
  </View>
);
