import { errorSummary } from "@/base-business/error-text";
import { sharedPreferences } from "@/base-business/preferences";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { CHINESE_ARRANGEMENT } from "../data/outpatient-constants";
import type { PrescriptionExternalForm, PrescriptionFormItem } from "../data/prescription/prescription-forms";
import { OutpatientTemplateType, PrescriptionTemplateInfo } from "../data/prescription/prescription-templates";
import { type ExternalEditorOptions, sheetPages } from "../invoice/bloc/sheet-pages";
import { nameNarcoticPeople } from "../narcotic-info/narcotic-people";
import { copiedForms } from "../orders/copied-forms";
import { refusesAntibiotic } from "../prescription-editor/bloc/antibiotic-rights";
import { editorPages as pages } from "../prescription-editor/bloc/editor-pages";
import { MedicineTemplateAddType } from "../prescription-editor/dialogs/medicine-template-add-type";
import * as events from "./external-events";
import { identify, withoutAmount } from "./external-lines";
import { ExternalLinesBloc } from "./external-lines-bloc";
import { ExternalPrescriptionTypeDialog } from "./external-prescription-type-dialog";
import { SearchMode } from "./external-state";

export { ScrollToViewState, SearchMode, State } from "./external-state";

/**
 * Edits one external treatment of a consultation sheet: what is done, where, and how often. Its chain, one subject
 * each: `ExternalPriceBloc`, `ExternalSearchBloc`, `ExternalLinesBloc`.
 */
export class MedicineExternalAddPageBloc extends ExternalLinesBloc {
  /**
   * Runs the copying of a template. The run may end without a copy, and the form then stays as it
   * is.
   */
  private readonly slowStep = new OneRequest(this);

  constructor(pageProps: ExternalEditorOptions) {
    super(pageProps);
    void this.dispatch(new events._EventInit());
  }

  requestChangeExternalType(): void {
    void this.dispatch(new events._EventChangeExternalType());
  }
  /** Asks on which kind of form it is written: 普通, 儿科 ... */
  requestSelectPrescriptionLabel(): void {
    void this.dispatch(new events._EventSelectPrescriptionLabel());
  }
  requestUseTemplate(): void {
    void this.dispatch(new events._EventUseTemplate());
  }
  requestSaveTemplate(): void {
    void this.dispatch(new events._EventSaveTemplate());
  }
  /** Closes the editor once the form is complete. */
  requestSubmit(): void {
    void this.dispatch(new events._EventSubmit());
  }
  /** Closes the editor, even if the form isn't complete. */
  requestBackPage(): void {
    void this.dispatch(new events._EventBackPage());
  }

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState } = this;
    const { currentFocusItem, formDetail } = this.pageProps;
    // Only a stored 1 gives true; the grid of points and herbs then has one column instead of two.
    innerState.arrangement = sharedPreferences.getInt(CHINESE_ARRANGEMENT) === 1;
    // Done before the first await, so the form has been through it by the time `openAt` passes a
    // line on.
    identify(formDetail);
    // Both are asked at the same time, and a line opens only after both have ended. `catchIgnore`
    // stands on each because a single rejection would make `Promise.all` reject and skip the rest
    // of the opening.
    [innerState.pharmacyInfoConfig, innerState.employeesMeConfig] = await Promise.all([
      userCenter.getInventoryChainConfig().catchIgnore(),
      ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
    ]);
    if (currentFocusItem) this.openAt(currentFocusItem);
    else this.update();
    this.prices.ask();
    // ask for the type first, because everything else depends on it
    if (formDetail.usageType === undefined) this.requestChangeExternalType();
  }

  /** Opens the editor at a line, ready to add its points or herbs. */
  private openAt(line: PrescriptionFormItem): void {
    // `showLine` comes last, after the search mode has been asked for or set. With
    // `disableAddPrescription`, a form that isn't self-prepared keeps the mode it had.
    const { innerState } = this;
    if (innerState.formDetail.isSelfPrepared) this.requestChangeToAddAcuPoint(line, SearchMode.chineseMedicine);
    else if (!this.pageProps.disableAddPrescription) innerState.searchMode = SearchMode.acuPoints;
    this.showLine(line);
  }

  @actionEvent(events._EventChangeExternalType)
  protected async _mapEventChangeExternalType(): Promise<void> {
    const { formDetail } = this.innerState;
    const { usageType, usageSubType, specification } = formDetail;
    const chosen = await ExternalPrescriptionTypeDialog.show({ usageType, usageSubType, specification });
    if (!chosen) return;
    // Written into the same object, so whoever holds `formDetail` sees the new type. A search for
    // points or herbs belonged to a line under the old type, hence the way back to goods.
    Object.assign(formDetail, chosen);
    this.requestChangeToAddGoods();
    this.changed();
  }

  @actionEvent(events._EventSelectPrescriptionLabel)
  protected async _mapEventSelectPrescriptionLabel(): Promise<void> {
    const { formDetail } = this.innerState;
    const type = await pages.prescriptionType(formDetail.psychotropicNarcoticType);
    // Compared with undefined and not just tested for truth, so a falsy type would still count as
    // a choice.
    if (type === undefined) return;
    formDetail.psychotropicNarcoticType = type;
    this.changed();
    // Asked after the new type is written, so the new choice decides whether people must be named.
    // The change is already announced by then and doesn't wait for the names.
    if (formDetail.isNeedPsychotropicNarcoticEmployee)
      await nameNarcoticPeople(this.pageProps.outpatientDetail, pages.narcoticInfo);
  }

  @actionEvent(events._EventSubmit)
  protected _mapEventSubmit(): void {
    const { formDetail, items } = this.innerState;
    // The first line that lacks an amount, if there is one. With three lines of which the second
    // and third lack theirs, the message and the scrolling concern the second; the third has its
    // turn at the next submit. An empty form has no such line and closes at once, even without a
    // type.
    const open = items.find((line) => withoutAmount(formDetail, line) !== undefined);
    if (items.length > 0 && formDetail.usageType === undefined) this.requestChangeExternalType();
    else if (!open) this.requestBackPage();
    else {
      void Toast.show(`请填写${withoutAmount(formDetail, open)}的数量`, { warning: true });
      this.showLine(open);
    }
  }

  @actionEvent(events._EventBackPage)
  protected _mapEventBackPage(): void {
    // Nothing is checked here; `_mapEventSubmit` comes this way too, after its own checks.
    closePageOf(this, this.written);
  }

  @actionEvent(events._EventSaveTemplate)
  protected async _mapEventSaveTemplate(): Promise<void> {
    const { formDetail, items } = this.innerState;
    if (items.length === 0) {
      void Toast.show("未添加任何项目", { warning: true });
      return;
    }
    this.requestChangeToAddGoods();
    // The template gets a copy, so the form being edited isn't itself part of it.
    const prescriptionExternalForms = [JsonMapper.copy(formDetail)];
    await pages.saveTemplate(Object.assign(new PrescriptionTemplateInfo(), { prescriptionExternalForms }));
  }

  @actionEvent(events._EventUseTemplate)
  protected async _mapEventUseTemplate(): Promise<void> {
    const template = await sheetPages.template({
      templateType: OutpatientTemplateType.prescription,
      ableUseAirPharmacy: false,
      filterType: "external",
    });
    if (!template) return;
    const { reset } = MedicineTemplateAddType;
    // Without lines there is nothing to keep, so the doctor isn't asked whether to replace or to
    // add.
    const how = this.innerState.items.length === 0 ? reset : await pages.templateAddType();
    if (!how) return;
    try {
      const { prescriptionExternalForms } = template;
      const { departmentId } = this.pageProps.outpatientDetail;
      // The form is touched only after the copy has arrived, so a failed copy changes nothing and
      // ends in the dialog below.
      const copy = await this.slowStep.run("正在加载", () => copiedForms({ prescriptionExternalForms }, departmentId));
      if (copy) this.takeTemplate(copy.prescriptionExternalForms ?? [], how === reset);
    } catch (error) {
      await showConfirmDialog("添加失败", errorSummary(error));
    }
  }

  private takeTemplate(forms: readonly PrescriptionExternalForm[], isReset: boolean): void {
    const { formDetail, items } = this.innerState;
    const [first] = forms;
    if (!first) return;
    // When adding to a form that has a type, that type stays. Otherwise the first form of the
    // template gives it, even if later ones differ.
    if (isReset || formDetail.usageType === undefined) {
      const { usageType, usageSubType, specification } = first;
      Object.assign(formDetail, { usageType, usageSubType, specification });
    }
    // The lines of all the forms are joined in their order. A line without `goodsInfo` can't be
    // checked for antibiotics and is kept.
    const added = forms
      .flatMap(({ prescriptionFormItems = [] }) => prescriptionFormItems)
      .filter(({ goodsInfo }) => !goodsInfo || !refusesAntibiotic(goodsInfo, this.pageProps.allowAntibiotic));
    // Adding forms of 2 and 3 lines to 4 existing ones gives 9 if none is refused; a reset gives
    // 5.
    formDetail.prescriptionFormItems = isReset ? added : [...items, ...added];
    // the line for which points were searched may be gone
    this.requestChangeToAddGoods();
    this.ordersChanged();
  }
}
