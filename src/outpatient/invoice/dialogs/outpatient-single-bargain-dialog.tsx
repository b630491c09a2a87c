/*
 * Previews the fees of a visit in a bottom panel and lets the employee bargain over them where
 * allowed. The bloc's sheet is drawn section by section; a price that may be changed gets a tap
 * that asks for a new one and passes it to the bloc, which recalculates and updates the state that
 * is drawn. Confirming closes the panel and hands over the sheet if something was bargained.
 * Permissions, the payment state of the forms and canBargain together decide which taps exist.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { openWork } from "@/base-business/open-work";
import { BaseBlocComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { openLate } from "@/base-ui/toast/load-to-open";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { TotalAmount } from "@/base-ui/views/total-amount";
import { add } from "@/data/goods/quantities";
import { HospitalAgent } from "@/data/hospital/hospital-agent";
import type { HospitalCumulativePreview } from "@/data/hospital/hospital-records";
import { PrescriptionChineseForm, type PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { joinTexts, teethText } from "../../data/medicine/usage-text";
import { amountOf, bargainText, extraFees, formTitle, herbAmountOf, nameOf } from "../../orders/line-texts";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf, linesOfForm, priceOfForm, priceOfSheet, type SheetForm } from "../../utils/sheet-forms";
import { paidFee, useRegistration } from "../page/appointment-information";
import { Amount, FeeRow, SingleBargainPrescriptionPriceFooter } from "./fee-rows";
import { type BargainSubject, OutpatientSingleBargainDialogBloc } from "./outpatient-single-bargain-dialog-bloc";
import { canAdjustmentMinFee, regularPriceOfForm, regularPriceOfLine, regularPriceOfSheet } from "./regular-prices";

export interface FeePreviewOptions {
  detailData: OutpatientInvoiceDetail;
  /** the fees of the patient's long-term care, to which the visit belongs */
  hospitalSheetId?: string | undefined;
  registrationSheetId: string | undefined;
  /** The doctor can change the sheet's orders now. */
  canBargain: boolean;
  /** what the clinic calls it */
  registrationFeeName: string;
}

/**
 * What ask needs for one negotiation. regular is the price without bargaining and current the one
 * shown now; lowest counts as 0 if it is left out.
 */
interface Bargain {
  title: string;
  subject: BargainSubject;
  regular: number;
  current: number;
  lowest?: number;
}

/**
 * Shows what a visit costs. Answers with the sheet and its bargained prices; undefined if nothing was bargained or
 * confirmed.
 */
export const createOutpatientSingleBargainDialog = (
  options: FeePreviewOptions,
): Promise<OutpatientInvoiceDetail | undefined> => showBottomPanel(<OutpatientSingleBargainDialog {...options} />);

class OutpatientSingleBargainDialog extends BaseBlocComponent<
  OutpatientSingleBargainDialogBloc,
  FeePreviewOptions,
  { care?: HospitalCumulativePreview | undefined }
> {
  /**
   * Stays empty until the fees of the long-term care arrive; renderCare draws nothing until then.
   */
  override state: { care?: HospitalCumulativePreview | undefined } = {};

  /**
   * Set after the first bargain and not reset, so it stays true for as long as the panel lives.
   */
  private isBargained = false;

  constructor(props: FeePreviewOptions) {
    super(props);
    // The bloc works on its own copy, so props.detailData keeps the prices from the opening;
    // renderRegistration relies on that.
    this.bloc = new OutpatientSingleBargainDialogBloc(props.detailData);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.addDisposable(openWork.followPage(this));
    // Loaded on the side: the panel is usable without these fees, and a failure just leaves the
    // card out.
    if (this.props.hospitalSheetId) void this.loadCare(this.props.hospitalSheetId);
  }

  private async loadCare(hospitalSheetId: string): Promise<void> {
    const care = await HospitalAgent.getHospitalCumulativePreviewInfo(hospitalSheetId).catchIgnore();
    this.setState({ care });
  }

  /** The tap that opens a bargain; undefined if the employee may not bargain. */
  private bargain(isAllowed: boolean, bargain: Bargain): (() => void) | undefined {
    // An undefined tap does two jobs: Amount loses its accent colour, and nothing opens. Without
    // canBargain this holds for each price, and the panel becomes a mere preview.
    return isAllowed && this.props.canBargain ? () => void this.ask(bargain) : undefined;
  }

  private async ask({ title, subject, regular, current, lowest = 0 }: Bargain): Promise<void> {
    const options = { title, receivableSrcPrice: regular, currentPrice: current, inputAutoFocus: true };
    // The input dialog is imported when a price is tapped, so opening the preview doesn't wait for
    // it.
    const price = await openLate(
      () => import("@/charge/view/charge-pay-adjust-fee-dialog"),
      ({ ChargePayAdjustFeeDialog }) => ChargePayAdjustFeeDialog.show(options),
    );
    // Compared with undefined because 0 is a valid price.
    if (price === undefined) return;
    // The lower bound itself is accepted: with lowest 30, 29.5 is refused with a warning and 30
    // goes through. Nothing has reached the bloc by then, so the old price stays.
    if (price < lowest) {
      void Toast.show(`不能低于${KIVUtils.formatPrice(lowest)}元`, { warning: true });
      return;
    }
    await this.bloc.requestBargain(subject, price);
    this.isBargained = true;
  }

  /**
   * Tells whether closing the panel would lose a bargain; openWork is given the panel in
   * componentDidMount.
   */
  hasUnsavedWork(): boolean {
    return this.isBargained;
  }
  /**
   * Returns the bloc's sheet itself, not another copy. undefined tells the caller that there is
   * nothing to take over.
   */
  written(): OutpatientInvoiceDetail | undefined {
    return this.isBargained ? this.bloc.currentState.detailData : undefined;
  }

  private readonly save = (): void => {
    KIVNavigator.pop(this.written());
  };

  override renderContent(): ReactNode {
    // The object stays the same through all bargains; its prices are changed in place, so each
    // drawing reads the latest ones.
    const { detailData: sheet } = this.bloc.currentState;
    const { prescriptionWesternForms, prescriptionInfusionForms, prescriptionChineseForms, prescriptionExternalForms } =
      sheet;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.window_bg }}>
        {BottomSheetHelper.createTitleBar("费用预览")}
        <KivScrollView style={{ flex: 1 }}>
          {this.renderRegistration(sheet)}
          {this.renderForms("西药处方", prescriptionWesternForms)}
          {this.renderForms("输注处方", prescriptionInfusionForms)}
          {this.renderForms("中药处方", prescriptionChineseForms, "味")}
          {this.renderForms("外治处方", prescriptionExternalForms, "项")}
          {this.renderProducts(sheet)}
          {this.renderAdjustment(sheet)}
          {this.renderCare()}
          <View style={{ height: Sizes.dp8 }} />
        </KivScrollView>
        {this.renderTotal(sheet)}
      </View>
    );
  }

  private renderRegistration(sheet: OutpatientInvoiceDetail): ReactNode {
    const current = sheet.registrationFee ?? 0;
    const isAllowed = this.bloc.currentState.hasRegistrationFeeBargainPermission && sheet.isWaitVisit;
    // Taken from the props because a bargain overwrites registrationFee on the bloc's copy. With
    // 15 at the opening and 10 agreed, the input dialog gets 15 as regular and 10 as current.
    const regular = this.props.detailData.registrationFee ?? 0;
    const name = this.props.registrationFeeName;
    const title = `${name}议价`;
    const onClick = this.bargain(isAllowed, { title, subject: "registrationFee", regular, current });
    return (
      <SheetCard>
        <FeeRow>
          <KivText style={[TextStyles.t16MT1, { flex: 1 }]}>{name}</KivText>
          <UnlessPaid sheet={sheet} registrationSheetId={this.props.registrationSheetId}>
            <Amount label={title} amount={current} isSum onClick={onClick} />
          </UnlessPaid>
        </FeeRow>
      </SheetCard>
    );
  }

  /**
   * Draws one card for each form; a missing list counts as empty and draws nothing. Without a
   * unit, the footer falls back to 种.
   */
  private renderForms(kind: string, forms: SheetForm[] = [], unit?: string): ReactNode {
    const { doctorShouldBargain, doctorShouldViewPrescriptionFromTotal } = this.bloc.currentState;
    return forms.map((form, index) => {
      const title = formTitle(kind, index, forms.length);
      const current = priceOfForm(form);
      const regular = regularPriceOfForm(form);
      // Decided form by form, so a prescription that is still open can be bargained although
      // another is closed.
      const isAllowed = doctorShouldBargain && OutpatientUtils.canEditWithChargeStatus(form.chargeStatus);
      // subject holds the form itself, the same object that the bloc's sheet contains, so the bloc
      // can write the wish on it directly.
      const bargain = { title: `${title}议价`, subject: { form }, regular, current, lowest: canAdjustmentMinFee(form) };
      return (
        <SheetCard key={form.keyId ?? index} title={title}>
          {this.renderLines(form)}
          {this.bloc.currentState.doctorShouldSingleGoodsBargain &&
            form instanceof PrescriptionChineseForm &&
            extraFees(form).map(([name, fee]) => (
              <FeeRow key={name} hasLine>
                <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{name}</KivText>
                <Amount label={name} amount={fee} />
              </FeeRow>
            ))}
          <SingleBargainPrescriptionPriceFooter
            label={bargain.title}
            count={linesOfForm(form).length}
            unit={unit}
            show={doctorShouldViewPrescriptionFromTotal}
            amount={current}
            regular={regular}
            onClick={this.bargain(isAllowed, bargain)}
          />
        </SheetCard>
      );
    });
  }

  /**
   * The products' sum gets no onClick, so it can't be bargained as a whole; their lines can,
   * through renderLines.
   */
  private renderProducts({ productForms = [] }: OutpatientInvoiceDetail): ReactNode {
    const count = productForms.flatMap(linesOfForm).length;
    // Counted over lines, not forms: forms without lines would otherwise leave an empty card with
    // the footer 共0项.
    if (count === 0) return null;
    return (
      <SheetCard title="诊疗项目">
        {productForms.map((form) => this.renderLines(form))}
        <SingleBargainPrescriptionPriceFooter
          label="诊疗项目合计"
          count={count}
          unit="项"
          show={this.bloc.currentState.doctorShouldViewPrescriptionFromTotal}
          amount={add(...productForms.map(priceOfForm))}
        />
      </SheetCard>
    );
  }

  /**
   * Shared by prescriptions and products. Without the right to see line prices, a row shrinks to
   * its name and quantity.
   */
  private renderLines(form: SheetForm): ReactNode {
    const { hasSingleBargainPermission, doctorShouldSingleGoodsBargain: showPrices } = this.bloc.currentState;
    const isOpen = OutpatientUtils.canEditWithChargeStatus(form.chargeStatus);
    return linesOfForm(form).map((line, index) => {
      const name = nameOf(line);
      // Three conditions must hold: the employee's right, a form open for changes, and a line that
      // isn't self-provided.
      const isAllowed = hasSingleBargainPermission && isOpen && !line.isSelfProvided;
      // The defaults build on each other from left to right: without a source price, the unit
      // price is its own regular price, and without both it is 0. With a unitPrice of 2.5 alone,
      // regular and current are both 2.5.
      const { unitPrice = 0, sourceUnitPrice = unitPrice, totalPrice = 0 } = line;
      const regular = regularPriceOfLine(form, line);
      // showPrices is part of the condition because the input dialog would reveal the unit price
      // that the row hides.
      const askUnitPrice = this.bargain(showPrices && isAllowed, {
        title: `${name}单价`,
        subject: { line, part: "unitPrice" },
        regular: sourceUnitPrice,
        current: unitPrice,
      });
      return (
        <FeeRow key={line.keyId ?? index} hasLine={index > 0}>
          <KivView airTestKey={`${name}单价`} style={{ flex: 1, paddingVertical: Sizes.dp7 }} onClick={askUnitPrice}>
            <KivText style={TextStyles.t16NT1} numberOfLines={1}>
              {name}
            </KivText>
            <KivText style={TextStyles.t14NT3}>
              {showPrices && (
                <KivText style={askUnitPrice && { color: Colors.mainColor }}>{KIVUtils.formatPrice(unitPrice)}</KivText>
              )}
              {(showPrices ? "×" : "") + quantityText(form, line)}
            </KivText>
          </KivView>
          {showPrices && (
            <Amount
              label={`${name}总价`}
              amount={totalPrice}
              regular={regular}
              onClick={this.bargain(isAllowed, {
                title: `${name}总价`,
                subject: { line, part: "totalPrice" },
                regular,
                current: totalPrice,
              })}
            />
          )}
        </FeeRow>
      );
    });
  }

  private renderAdjustment(sheet: OutpatientInvoiceDetail): ReactNode {
    const bargain = bargainText(sheet);
    if (!bargain) return null;
    return (
      <SheetCard>
        <FeeRow>
          <KivText style={[TextStyles.t16MT1, { flex: 1 }]}>议价</KivText>
          <KivText style={TextStyles.t16NT1}>{bargain}</KivText>
        </FeeRow>
      </SheetCard>
    );
  }

  private renderCare(): ReactNode {
    const { care } = this.state;
    if (!care) return null;
    return (
      <SheetCard title="住院累计费用">
        {care.rows.map(({ name, totalPrice }, index) => (
          <FeeRow key={index}>
            <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{name}</KivText>
            <Amount label={name ?? ""} amount={totalPrice} />
          </FeeRow>
        ))}
        <FeeRow hasLine>
          <KivText style={[TextStyles.t14NT2, { flex: 1 }]}>待付</KivText>
          <Amount label="待付" amount={care.hospitalSheetSummary?.needPayFee} isSum />
        </FeeRow>
      </SheetCard>
    );
  }

  private renderTotal(sheet: OutpatientInvoiceDetail): ReactNode {
    // A failure takes precedence over a running calculation: the bloc's calculate doesn't reset
    // calculateFailed, so 合计未更新 stays until the next answer. The colour of the amount follows
    // calculating alone.
    const { calculating, calculateFailed, doctorShouldBargain } = this.bloc.currentState;
    const current = priceOfSheet(sheet);
    // after the first payment, only what is still open can be bargained
    const isOpen = formsOf(sheet).every((form) => OutpatientUtils.canEditWithChargeStatus(form.chargeStatus));
    // One closed form is enough to rule out a bargain over the whole. A sheet without forms
    // passes, as a check over an empty list is true.
    const ask = this.bargain(doctorShouldBargain && isOpen, {
      title: "整单议价",
      subject: "sheet",
      regular: regularPriceOfSheet(sheet),
      current,
    });
    return (
      <ToolBar>
        <View style={{ flex: 1, paddingLeft: Sizes.dp8 }}>
          <KivText style={calculateFailed ? TextStyles.t12NR2 : TextStyles.t12NT3}>
            {calculateFailed ? "合计未更新" : calculating ? "正在计算" : "合计"}
          </KivText>
          <TotalAmount amount={current} color={calculating ? Colors.T3 : undefined} />
        </View>
        {ask && <ToolBarButtonStyle2 text="整单议价" style={{ width: pxToDp(96) }} onClick={ask} />}
        {this.props.canBargain && <ToolBarButtonStyle1 text="确定" style={{ width: pxToDp(96) }} onClick={this.save} />}
      </ToolBar>
    );
  }
}

interface UnlessPaidProps {
  sheet: OutpatientInvoiceDetail;
  registrationSheetId: string | undefined;
  children: ReactNode;
}

/** A registration fee that was paid on its own bill isn't part of the visit's. */
function UnlessPaid({ sheet, registrationSheetId, children }: UnlessPaidProps): ReactNode {
  // This is a component because useRegistration is a hook, which the render methods of a class
  // can't call.
  const paid = paidFee(useRegistration(registrationSheetId, sheet), sheet);
  // The paid text takes the place of the amount along with its tap, so a fee paid separately can't
  // be bargained here.
  return paid ? <KivText style={TextStyles.t16NT2}>{paid}</KivText> : children;
}

/** 2盒; of herbs 10g×7剂; of treatments 1颗，牙位16 */
const quantityText = (form: SheetForm, line: PrescriptionFormItem): string =>
  form instanceof PrescriptionChineseForm
    ? `${herbAmountOf(form, line)}×${form.doseCount ?? 1}剂`
    : joinTexts([amountOf(line), teethText(line.toothNos)]);
