import { errorSummary } from "@/base-business/error-text";
import { sharedPreferences } from "@/base-business/preferences";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { maxGroupId } from "@/charge/data/charge-codes";
import { PharmacyType } from "@/data/goods/goods-types";
import { MedicineAddPageUtils } from "@/outpatient/data/medicine/medicine-usage-params";
import {
  PrescriptionChineseForm,
  type PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import { OutpatientTemplateType } from "@/outpatient/data/prescription/prescription-templates";
import { CHINESE_ARRANGEMENT } from "../../data/outpatient-constants";
import { type PrescriptionEditorOptions, sheetPages } from "../../invoice/bloc/sheet-pages";
import { MedicineTemplateAddType } from "../../medicine-add-page/dialogs/medicine-template-add-type";
import { loadConfig } from "../../medicine-add-page/editor/editor-config";
import { editorPages as pages } from "../../medicine-add-page/editor/editor-pages";
import { formListOf, templateKindOf, templateWith } from "../../medicine-add-page/editor/prescription-form";
import { isPreparedOutside } from "../../medicine-add-page/pharmacy/herbal-pharmacy";
import { linesFromClinic } from "../../medicine-add-page/pharmacy/supplied-lines";
import { copiedForms } from "../../orders/copied-forms";
import { readAmounts } from "../../utils/herb-counts";
import { linesOfForm } from "../../utils/sheet-forms";
import { refusesAntibiotic } from "./antibiotic-rights";
import * as events from "./editor-events";
import { dispense, dropEmptyInfusions, linesToAdd, numberInfusions } from "./editor-lines";
import { completeBags, takeProcess } from "./herbal-form";
import { PrescriptionLinesBloc } from "./prescription-lines-bloc";

export { ScrollToFocusItemState, State } from "./editor-state";

/**
 * Edits one prescription of a consultation sheet: western medicines, infusions or herbs. Its chain, one subject each:
 * `PrescriptionEditorBloc`, `PrescriptionPriceBloc`, `PrescriptionPharmacyBloc`, `PrescriptionUsageBloc`,
 * `PrescriptionSearchBloc`, `PrescriptionHerbalBloc`, `PrescriptionLinesBloc`.
 */
export class BaseMedicineAddPageBloc extends PrescriptionLinesBloc {
  constructor(options: PrescriptionEditorOptions<PrescriptionWesternForm>) {
    super(options);
    void this.dispatch(new events._EventInit());
  }

  /** Closes the editor with the edited form. */
  requestSubmit(): void {
    void this.dispatch(new events._EventSubmit());
  }
  /** Leaves the editor without a result; asks first when something was changed. */
  requestBackPage(): void {
    void this.dispatch(new events._EventBackPage());
  }
  /** Lets the doctor choose a template, and adds its lines. */
  requestCopyTemplate(): void {
    void this.dispatch(new events._EventCopyTemplate());
  }
  requestSaveTemplate(): void {
    void this.dispatch(new events._EventSaveTemplate());
  }
  requestChangeArrangement(): void {
    void this.dispatch(new events._EventChangeArrangement());
  }

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState } = this;
    const { formDetail, outpatientSheetDetail, currentFocusItem, isSale } = this.options;
    await loadConfig(innerState);
    Object.assign(innerState, { formDetail, outpatientSheetDetail });
    if (!isSale && innerState.totalCount === 0 && formDetail.pharmacyType === undefined) this.takePharmacy();
    if (innerState.isInfusionPrescription) numberInfusions(innerState);
    innerState.computedPrescriptionItemListSort();
    if (innerState.chineseForm) this.completeHerbs(innerState.chineseForm);
    this.update();
    // a sale keeps its bargained prices
    if (!isSale) this.forgetBargains();
    if (currentFocusItem) this.focus(currentFocusItem);
    // the opener may not have loaded the outside pharmacy's terms
    if (!innerState.chineseForm?.vendor) await this.askOutsidePharmacy();
  }

  private completeHerbs(form: PrescriptionChineseForm): void {
    const { usage, doseCount = 1 } = form;
    form.doseCount = doseCount;
    if (!usage && !this.options.isSale) this.takeSpec(form, this.innerState.chineseMedicineSpecType);
    this.innerState.searchSpecType = this.innerState.chineseMedicineSpecType;
    completeBags(form);
    // a form that doesn't say how it counts, such as that of a sale, has each amount in its own measure
    if (form.eqConversionRule !== undefined) readAmounts(form);
    this.completeCounts();
  }

  @actionEvent(events._EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { formDetail, chineseForm, calculating } = this.innerState;
    // the fee must be that of the herbs and doses as they are now
    const isFeeOpen = calculating && chineseForm?.isAirPharmacy;
    if (isFeeOpen && !(await this.slowStep.complete("正在加载", () => this.askOutsidePharmacy()))) return;
    KIVNavigator.pop(this.hasChanged && formDetail ? this.formatSubmitFormDetail(formDetail) : undefined);
  }

  formatSubmitFormDetail(formDetail: PrescriptionWesternForm): PrescriptionWesternForm {
    for (const item of linesOfForm(formDetail)) {
      if (item.groupId === maxGroupId) item.groupId = undefined;
      // a medicine that the clinic doesn't have is ordered by its name
      if (!item.productInfo) item.goodsId = undefined;
    }
    if (this.innerState.isChinesePrescription) formDetail.specification ||= "中药饮片";
    return formDetail;
  }

  override get hasUnsavedWork(): boolean {
    return this.hasChanged;
  }

  @actionEvent(events._EventBackPage)
  protected async _mapEventBackPage(): Promise<void> {
    if (this.hasUnsavedWork) {
      const answer = await showQueryDialog("提示", "处方已修改，离开后修改不会保存，确认离开？", "离开");
      if (answer !== DialogIndex.positive) return;
    }
    KIVNavigator.pop();
  }

  @actionEvent(events._EventChangeArrangement)
  protected _mapEventChangeArrangement(): void {
    this.innerState.arrangement = !this.innerState.arrangement;
    sharedPreferences.setInt(CHINESE_ARRANGEMENT, this.innerState.arrangement ? 0 : 1);
    this.update();
  }

  // ------------------------------------------------------------ templates

  @actionEvent(events._EventSaveTemplate)
  protected async _mapEventSaveTemplate(): Promise<void> {
    const { formDetail, totalCount } = this.innerState;
    if (formDetail && totalCount > 0) {
      await pages.saveTemplate(templateWith(this.innerState, formDetail));
    } else void Toast.show("未添加任何项目", { warning: true });
  }

  @actionEvent(events._EventCopyTemplate)
  protected async _mapEventCopyTemplate(): Promise<void> {
    const { innerState } = this;
    const template = await sheetPages.template({
      templateType: OutpatientTemplateType.prescription,
      ableUseAirPharmacy: innerState.ableUseAirPharmacy,
      filterType: templateKindOf(innerState),
    });
    if (!template) return;
    const isEmpty = innerState.totalCount === 0;
    const how = isEmpty ? MedicineTemplateAddType.reset : await pages.templateAddType();
    if (!how) return;
    try {
      const list = formListOf(innerState);
      const { departmentId } = this.sheet;
      const forms = await this.slowStep.run("正在加载", async () => {
        const copy = await copiedForms({ [list]: template[list] }, departmentId);
        await this.supplyElsewhere(copy[list] ?? []);
        return copy[list] ?? [];
      });
      if (forms) this.takeTemplate(forms, how);
    } catch (error) {
      await showConfirmDialog("添加失败", errorSummary(error));
    }
  }

  /** Replaces the clinic's medicines by those of the other pharmacy that dispenses this prescription. */
  private async supplyElsewhere(forms: readonly PrescriptionWesternForm[]): Promise<void> {
    const { pharmacyType, formDetail, chineseMedicineSpecType: spec } = this.innerState;
    if (pharmacyType === PharmacyType.normal) return;
    const { pharmacyNo } = formDetail ?? {};
    for (const form of forms) {
      if (form instanceof PrescriptionChineseForm)
        form.prescriptionFormItems = await linesFromClinic(linesOfForm(form), spec, pharmacyNo);
      else
        await MedicineAddPageUtils.computeFormGoodsItemStockInfoWithPharmacy(
          Object.assign(form, { pharmacyType, pharmacyNo }),
        );
    }
  }

  private takeTemplate(forms: readonly PrescriptionWesternForm[], how: MedicineTemplateAddType): void {
    const { innerState } = this;
    const isReset = how === MedicineTemplateAddType.reset;
    if (isReset && innerState.formDetail) innerState.formDetail.prescriptionFormItems = [];
    dropEmptyInfusions(innerState);
    for (const form of forms) {
      const allowed = linesOfForm(form).filter(
        ({ goodsInfo }) => !goodsInfo || !refusesAntibiotic(goodsInfo, this.options.allowAntibiotic),
      );
      const lines = linesToAdd(innerState, allowed);
      for (const line of lines) if (line.goodsInfo) dispense(line, this.pharmacyFor(line.goodsInfo), line.chargeType);
      this.addItems(lines);
      if (innerState.isInfusionPrescription) numberInfusions(innerState);
    }
    // a template that replaces everything also sets the usage, the processing and the doses
    if (isReset && forms[0] instanceof PrescriptionChineseForm) this.takeFormula(forms[0]);
  }

  private takeFormula(formula: PrescriptionChineseForm): void {
    const { usage, dailyDosage, freq, usageLevel, usageDays, requirement, processInfo } = formula;
    const { chineseForm: form } = this.innerState;
    if (!form) return;
    const before = { ...form };
    const wasMadeOutside = isPreparedOutside(formula);
    // an outside pharmacy makes what was ordered there
    if (usage && !(isPreparedOutside(form) && usage !== form.usage)) {
      const days = wasMadeOutside ? undefined : usageDays;
      Object.assign(form, { usage, dailyDosage, freq, usageLevel, usageDays: days, requirement });
    }
    if (processInfo.isDecoction && !wasMadeOutside && !isPreparedOutside(form))
      takeProcess(form, Object.assign(processInfo, { contactMobile: form.contactMobile }));
    form.doseCount = formula.doseCount || form.doseCount;
    this.usageChanged(form, before);
  }
}
