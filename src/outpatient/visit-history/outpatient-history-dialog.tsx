/*
 * Shows one past visit in a bottom panel and hands back what is to be copied from it. The caller
 * passes a loaded sheet with permission flags, and these decide whether prescriptions are drawn
 * and which copy buttons appear. The state keeps the ticked prescription forms and a single flag
 * for the products; the previews change both through callbacks. A copy button closes the panel
 * with an action and a sheet, which become the answer of `show`. `viewOnly` loads the sheet by its
 * id first and then opens the same panel with copying turned off.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle1, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { HospitalAgent } from "@/data/hospital/hospital-agent";
import type { HospitalRegisterDetail } from "@/data/hospital/hospital-records";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { PatientHospitalDetailView } from "@/views/hospital/patient-hospital-detail-view";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { OutpatientHistoryDialogAction, OutpatientHistoryDialogResult } from "../data/history-choice";
import { OutpatientAgent } from "../data/outpatient-agent";
import type { PrescriptionWesternForm } from "../data/prescription/prescription-forms";
import {
  ChinesePrescriptionPreview,
  ExternalPrescriptionPreview,
  InfusionPrescriptionPreview,
  ProductsPreview,
  WesternPrescriptionPreview,
} from "../invoice/page/prescription-previews";
import { isCanCheckPrescription } from "../utils/prescription-access";
import { prescriptionLists } from "../utils/sheet-forms";
import { historyTitle, OutpatientHistoryPagType } from "./history-kind";
import { visitTime } from "./outpatient-history-item-view";
import { PastMedicalRecord } from "./past-medical-record";

interface HistoryDialogOptions {
  /**
   * Chooses the title and nothing else in this dialog.
   */
  barType: OutpatientHistoryPagType;
  /**
   * Must be loaded before the dialog opens. Copying the medical record answers with this very
   * object, not with a copy.
   */
  outpatientSheet: OutpatientInvoiceDetail;
  /** Nothing can be copied, because no sheet is open. */
  viewOnly?: boolean | undefined;
  /**
   * Leaves out the button that copies the medical record; prescriptions can still be copied.
   */
  hideCopyHistory?: boolean | undefined;
  /**
   * An absent value counts as no: a hint replaces the prescriptions, and they can't be copied
   * either.
   */
  isCanCheckPrescription?: boolean | undefined;
  /**
   * Prescriptions stay visible, but their copy button and their check marks are left out.
   */
  disableAddPrescription?: boolean | undefined;
  /**
   * The button for the record stays in the bar; tapping it shows a warning and keeps the dialog
   * open.
   */
  disableUpdateMedicalRecord?: boolean | undefined;
}

interface DialogState {
  /**
   * Stays undefined for a visit without hospitalization, while the request runs, and when it
   * fails; the card is then left out.
   */
  hospitalDetail?: HospitalRegisterDetail;
  /**
   * Holds the form objects of the sheet in the props and compares them by identity, so an equal
   * form from another load wouldn't count as chosen.
   */
  chosenForms: ReadonlySet<PrescriptionWesternForm>;
  /**
   * Product forms are taken over together or not at all, so one flag is enough for them.
   */
  withProducts: boolean;
}

/** One past visit. Its record or its prescriptions can be taken over into the present one. */
export class OutpatientHistoryDialog extends BaseComponent<HistoryDialogOptions, DialogState> {
  /** Answers what the doctor takes over; nothing when the dialog is closed. */
  static show(options: HistoryDialogOptions): Promise<OutpatientHistoryDialogResult | undefined> {
    return showBottomPanel(<OutpatientHistoryDialog {...options} />);
  }

  /**
   * Shows a visit outside a consultation. Resolves when the dialog has closed. `seenBy`: the doctor, who may be one of
   * another clinic; a sheet only has his id.
   */
  static async viewOnly(
    outpatientId: string,
    { doctorName, departmentName }: Pick<OutpatientInvoiceDetail, "doctorName" | "departmentName"> = {},
  ): Promise<void> {
    const loading = new LoadingDialog("正在加载...");
    loading.show(500);
    // The two requests run side by side. Failures are ignored here so that one of them doesn't
    // reject the whole `Promise.all`; the check below deals with a missing result.
    const [dataPermission, outpatientSheet] = await Promise.all([
      ClinicAgent.getEmployeesMeConfig().catchIgnore(),
      OutpatientAgent.getOutpatientInvoiceDetail(outpatientId).catchIgnore(),
    ]);
    if (!dataPermission || !outpatientSheet) return loading.fail("加载失败");
    // Writes both names onto the loaded sheet before it is shown, since the row with the doctor is
    // built from them. Names that weren't passed are written as undefined.
    Object.assign(outpatientSheet, { doctorName, departmentName });
    const isShown = await isCanCheckPrescription(outpatientSheet, dataPermission);
    // The flag is read before the loading dialog is hidden. When it is set, the method ends
    // without opening the visit.
    const { isLeft } = loading;
    await loading.hide();
    if (isLeft) return;
    const barType = OutpatientHistoryPagType.visitHistory;
    // The answer is dropped, because with `viewOnly` the dialog has no button that could give one.
    await OutpatientHistoryDialog.show({
      barType,
      outpatientSheet,
      viewOnly: true,
      hideCopyHistory: true,
      isCanCheckPrescription: isShown,
    });
  }

  static isCanCheckPrescription(sheet: { doctorId?: string | undefined }): Promise<boolean> {
    // The bare name refers to the imported function, not to this static method, so the call
    // doesn't recurse.
    return isCanCheckPrescription(sheet);
  }

  /**
   * Everything starts out chosen, so a doctor who wants the whole prescription taps just once. The
   * initializer reads the props through `forms`, which works because the base constructor has run
   * by then.
   */
  override state: DialogState = { chosenForms: new Set(this.forms), withProducts: true };

  /**
   * Joins the four prescription lists in the order of `prescriptionLists`, with a missing list
   * counting as empty. Product forms aren't among them; `hasProducts` covers those.
   */
  private get forms(): PrescriptionWesternForm[] {
    return prescriptionLists.flatMap((list): PrescriptionWesternForm[] => this.props.outpatientSheet[list] ?? []);
  }
  /**
   * A product form without lines doesn't count: with `[{ productFormItems: [] }]` the answer is
   * false.
   */
  private get hasProducts(): boolean {
    return !!this.props.outpatientSheet.productForms?.some(({ productFormItems }) => productFormItems?.length);
  }
  /**
   * Needs permission to see prescriptions as well as permission to add them, and something to
   * copy. It governs both the button in the bar and the check marks in the previews.
   */
  private get canCopyPrescriptions(): boolean {
    const { viewOnly, isCanCheckPrescription: isShown, disableAddPrescription } = this.props;
    return !viewOnly && !!isShown && !disableAddPrescription && (this.forms.length > 0 || this.hasProducts);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const { isHospitalizationSheet, hospitalPatientOrderId = "" } = this.props.outpatientSheet;
    // Other visits have no hospital record to ask for, so no request is sent for them.
    if (!isHospitalizationSheet) return;
    // The subscription goes into the component's disposable bag, which ties it to the life of the
    // dialog. An error is swallowed on purpose: the rest of the visit is readable without the
    // hospital card.
    HospitalAgent.getHospitalRegDetail(hospitalPatientOrderId)
      .toObservable()
      .subscribe({ next: (hospitalDetail) => this.setState({ hospitalDetail }), error: () => {} })
      .addToDisposableBag(this);
  }

  private answer(action: OutpatientHistoryDialogAction, outpatientData: OutpatientInvoiceDetail): void {
    // The popped value is what the promise of `show` resolves with, so callers must read `action`
    // to know which part of the sheet is meant.
    KIVNavigator.pop(Object.assign(new OutpatientHistoryDialogResult(), { action, outpatientData }));
  }

  private readonly handleCopyMedicalRecord = async (): Promise<void> => {
    if (this.props.disableUpdateMedicalRecord) await Toast.show("当前病历不可编辑，无法复制", { warning: true });
    else this.answer(OutpatientHistoryDialogAction.copyHistory, this.props.outpatientSheet);
  };

  /**
   * Answers with a sheet reduced to the chosen forms. With two western forms and one Chinese form,
   * of which one western form was unticked, the answer holds one western form, one Chinese form
   * and empty lists for the other two kinds.
   */
  private readonly copyPrescriptions = (): void => {
    const { outpatientSheet } = this.props;
    const { chosenForms, withProducts } = this.state;
    // A shallow copy: its lists can be replaced without changing the visit on display, but the
    // forms inside are shared with the original. Whoever edits them has to copy them first.
    const copy = Object.assign(new OutpatientInvoiceDetail(), outpatientSheet);
    for (const list of prescriptionLists) {
      const forms: PrescriptionWesternForm[] = outpatientSheet[list] ?? [];
      Object.assign(copy, { [list]: forms.filter((form) => chosenForms.has(form)) });
    }
    // Replaces the list on the copy; the visit keeps its products.
    if (!withProducts) copy.productForms = [];
    this.answer(OutpatientHistoryDialogAction.copyPrescription, copy);
  };

  private readonly toggle = (form: PrescriptionWesternForm): void => {
    // A new set for each tap, so that the set in the current state isn't changed in place.
    const chosenForms = new Set(this.state.chosenForms);
    // `delete` answers false when the form wasn't in the set, and just then it is added.
    if (!chosenForms.delete(form)) chosenForms.add(form);
    this.setState({ chosenForms });
  };

  override render(): ReactNode {
    const { barType, outpatientSheet, isCanCheckPrescription: isShown } = this.props;
    const { hospitalDetail } = this.state;
    return (
      <View style={{ flex: 1, backgroundColor: Colors.window_bg }}>
        {BottomSheetHelper.createTitleBar(historyTitle(barType))}
        <KivScrollView style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
          {this.renderVisit()}
          {hospitalDetail && (
            <SheetCard>
              {/* the row brings the margins of a list */}
              <View style={{ marginLeft: -Sizes.listHorizontalMargin, marginRight: -Sizes.listHorizontalMargin }}>
                <PatientHospitalDetailView hospitalDetail={hospitalDetail} />
              </View>
            </SheetCard>
          )}
          <PastMedicalRecord sheet={outpatientSheet} />
          {isShown ? this.renderPrescriptions() : <_PrescriptionHintView title="暂不可查看该次就诊的处方" />}
        </KivScrollView>
        {this.renderBar()}
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderVisit(): ReactNode {
    const { outpatientSheet: sheet } = this.props;
    // Empty names are dropped before joining, so no stray space appears when one is missing, and
    // the row is left out when both are.
    const doctor = [sheet.departmentName, sheet.doctorName].filter(Boolean).join("\u2002");
    return (
      <SheetCard>
        <MedicalRecordItem title="就诊时间" content={visitTime(sheet)} />
        {!!doctor && <MedicalRecordItem title="接诊医生" content={doctor} />}
        {!!sheet.getRevisitStatusName && <MedicalRecordItem title="初复诊" content={sheet.getRevisitStatusName} />}
      </SheetCard>
    );
  }

  private renderPrescriptions(): ReactNode {
    const { outpatientSheet: sheet } = this.props;
    const { chosenForms, withProducts } = this.state;
    // a single prescription needs no choice
    const hasChoice = this.canCopyPrescriptions && this.forms.length + Number(this.hasProducts) > 1;
    const isChecked = (form: PrescriptionWesternForm) => chosenForms.has(form);
    // Without a choice the previews get no `selection` at all. One prescription plus products
    // makes 1 + 1 = 2 and allows a choice; one prescription alone doesn't.
    const props = hasChoice ? { selection: { isChecked, onCheck: this.toggle } } : {};
    const chooseProducts = () => this.setState({ withProducts: !withProducts });
    return (
      <>
        <WesternPrescriptionPreview forms={sheet.prescriptionWesternForms} {...props} />
        <InfusionPrescriptionPreview forms={sheet.prescriptionInfusionForms} {...props} />
        <ChinesePrescriptionPreview forms={sheet.prescriptionChineseForms} {...props} />
        <ExternalPrescriptionPreview forms={sheet.prescriptionExternalForms} {...props} />
        <ProductsPreview
          forms={sheet.productForms}
          selection={hasChoice ? { check: withProducts, onCheck: chooseProducts } : undefined}
        />
      </>
    );
  }

  private renderBar(): ReactNode {
    const { viewOnly, hideCopyHistory, outpatientSheet } = this.props;
    // `disableUpdateMedicalRecord` isn't part of this condition, because the tap handler answers
    // that case with a message.
    const canCopyRecord = !viewOnly && !hideCopyHistory && !!outpatientSheet.medicalRecord;
    if (!canCopyRecord && !this.canCopyPrescriptions) return null;
    // `withProducts` starts as true even for a visit without products, hence the second check.
    // With no form ticked and no products the result is false, and the button gets no click
    // handler.
    const isChosen = this.state.chosenForms.size > 0 || (this.state.withProducts && this.hasProducts);
    return (
      <ToolBar>
        {canCopyRecord && <ToolBarButtonStyle2 text="复制病历" onClick={this.handleCopyMedicalRecord} />}
        {this.canCopyPrescriptions && (
          <ToolBarButtonStyle1 text="复制处方" onClick={isChosen ? this.copyPrescriptions : undefined} />
        )}
      </ToolBar>
    );
  }
}

/** Shown instead of the prescriptions. */
const _PrescriptionHintView = ({ title }: { title: string }): ReactNode => (
  <View
    style={{
      ...KIVStyles.centerChild,
      height: Sizes.dp100,
      marginHorizontal: Sizes.dp8,
      marginTop: Sizes.dp8,
      borderRadius: Sizes.dp6,
      backgroundColor: Colors.S2,
    }}
  >
    <KivText style={TextStyles.t14NT2.copyWith({ lineHeight: Sizes.dp20 })}>{title}</KivText>
  </View>
);
