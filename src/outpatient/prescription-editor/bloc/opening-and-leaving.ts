import { sharedPreferences } from "@/base-business/preferences";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { actionEvent } from "@/bloc/bloc";
import type { PrescriptionChineseForm } from "@/outpatient/data/prescription/prescription-forms";
import { CHINESE_ARRANGEMENT } from "../../data/outpatient-constants";
import { readAmounts } from "../../utils/herb-counts";
import { takePharmacy, takeSpec } from "./dispensing";
import { loadConfig } from "./editor-config";
import * as events from "./editor-events";
import { numberInfusions } from "./editor-lines";
import { completeBags, completeCounts } from "./herbal-form";
import type { OpenPrescription } from "./open-prescription";

/** The editor opens with a prescription, and closes with the edited one or without. */
export class OpeningAndLeaving {
  constructor(private readonly prescription: OpenPrescription) {}

  @actionEvent(events._EventInit)
  async open(): Promise<void> {
    const { prescription } = this;
    const { state } = prescription;
    const { formDetail, outpatientSheetDetail, currentFocusItem, isSale } = prescription.options;
    await loadConfig(state);
    Object.assign(state, { formDetail, outpatientSheetDetail });
    if (!isSale && state.totalCount === 0 && formDetail.pharmacyType === undefined) takePharmacy(prescription);
    if (state.isInfusionPrescription) numberInfusions(state);
    state.computedPrescriptionItemListSort();
    if (state.chineseForm) this.completeHerbs(state.chineseForm);
    prescription.update();
    // a sale keeps its bargained prices
    if (!isSale) prescription.forgetBargains();
    if (currentFocusItem) prescription.focus(currentFocusItem);
    // the opener may not have loaded the outside pharmacy's terms
    if (!state.chineseForm?.vendor) await prescription.askOutsidePharmacy();
  }

  private completeHerbs(form: PrescriptionChineseForm): void {
    const { prescription } = this;
    const { state, options } = prescription;
    const { usage, doseCount = 1 } = form;
    form.doseCount = doseCount;
    if (!usage && !options.isSale) takeSpec(prescription, form, state.chineseMedicineSpecType);
    state.searchSpecType = state.chineseMedicineSpecType;
    completeBags(form);
    // a form that doesn't say how it counts, such as that of a sale, has each amount in its own measure
    if (form.eqConversionRule !== undefined) readAmounts(form);
    completeCounts(state);
  }

  @actionEvent(events._EventSubmit)
  async submit(): Promise<void> {
    const { prescription } = this;
    const { chineseForm, calculating } = prescription.state;
    // the fee must be that of the herbs and doses as they are now
    const isFeeOpen = calculating && chineseForm?.isAirPharmacy;
    const askFee = () => prescription.askOutsidePharmacy();
    if (isFeeOpen && !(await prescription.slowStep.complete("正在加载", askFee))) return;
    closePageOf(prescription, prescription.written);
  }

  @actionEvent(events._EventBackPage)
  async goBack(): Promise<void> {
    if (this.prescription.hasChanged) {
      const answer = await showQueryDialog("提示", "处方已修改，离开后修改不会保存，确认离开？", "离开");
      if (answer !== DialogIndex.positive) return;
    }
    closePageOf(this.prescription);
  }

  @actionEvent(events._EventChangeArrangement)
  changeArrangement(): void {
    const { state } = this.prescription;
    state.arrangement = !state.arrangement;
    sharedPreferences.setInt(CHINESE_ARRANGEMENT, state.arrangement ? 0 : 1);
    this.prescription.update();
  }
}
