/*
 * Fills the product editor when it opens, exchanges its list with templates, and closes it with a
 * result. Request methods dispatch an event, and the handler registered for its class works on
 * innerState. Opening has a fixed order: settings, copies of the given products, the category and
 * its search, then prices. Searching, editing lines and calculating prices are inherited.
 * Submitting ends in the same handler as leaving, so the page closes in one place.
 */
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { currentBargainer } from "@/charge/data/current-bargainer";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
import { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import {
  OutpatientTemplateType,
  PrescriptionTemplateInfo,
} from "@/outpatient/data/prescription/prescription-templates";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { userCenter } from "@/user-center/user-center";
import { type ProductEditorOptions, sheetPages } from "../../invoice/bloc/sheet-pages";
import { copiedForms, forgetPatient } from "../../orders/copied-forms";
import { refusesAntibiotic } from "../../prescription-editor/bloc/antibiotic-rights";
import { addLine } from "../../prescription-editor/bloc/editor-groups";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { linesOfForm } from "../../utils/sheet-forms";
import * as events from "./product-add-events";
import { firstCategory } from "./product-categories";
import { ProductLinesBloc } from "./product-lines-bloc";
import { productPages as pages } from "./product-pages";
import { forgetBargain } from "./product-usage";

export { ScrollToFocusItemState, State } from "./product-add-state";

/**
 * Edits the treatments, examinations, materials and other products of a consultation sheet. Its chain, one subject
 * each: `ProductPriceBloc`, `ProductSearchBloc`, `ProductLinesBloc`.
 */
export class ProductAddPageBloc extends ProductLinesBloc {
  /**
   * Starts loading at once without waiting for it, so the list is still empty when the constructor
   * returns.
   */
  constructor(options: ProductEditorOptions) {
    super(options);
    void this.dispatch(new events._EventInit());
  }

  /** Closes the editor once each product has its amount. */
  requestSubmit(): void {
    void this.dispatch(new events._EventSubmit());
  }
  /** Closes the editor, even if amounts are missing. */
  requestBackPage(): void {
    void this.dispatch(new events._EventBackPage());
  }
  /** Lets the doctor choose a template, and adds its products. */
  requestCopyTemplate(): void {
    void this.dispatch(new events._EventCopyTemplate());
  }
  requestSaveTemplate(): void {
    void this.dispatch(new events._EventSaveTemplate());
  }

  @actionEvent(events._EventInit)
  protected async _mapEventInit(): Promise<void> {
    const { innerState } = this;
    const { type, medicines = [], selectMedicine } = this.options.params;
    await this.loadConfig();
    // All groups are merged into the editor's single group.
    for (const group of medicines) this.addGroup(group);
    // Needs the products in the list, so it can't come before the loop.
    this.forgetBargains();
    innerState.medicineType = firstCategory(userCenter.clinic, type);
    this.searchAgain();
    // Focuses the entry of the editor's own list, since the product in the options may be a
    // different object.
    const selected = innerState.products.find((goods) => goods.equals(selectMedicine));
    if (selected) this.focus(selected);
    this.prices.ask();
  }

  /** Clears all bargained prices when the list is opened for editing. */
  private forgetBargains(): void {
    const { products } = this.innerState;
    // A usage can be taken for granted here, because addGroup passes one along with every product.
    for (const goods of products) forgetBargain(this.innerState.usageOf(goods)!);
    // The editor's usages are copies, so the sheet has to be handled separately.
    OutpatientUtils.clearOutpatientDetailAllExpectedPrice(this.options.detailData);
  }

  /** Loads the settings. One that can't be loaded keeps its value, so that products can still be ordered. */
  private async loadConfig(): Promise<void> {
    const { innerState } = this;
    // Each request ignores its own failure; otherwise a single one would reject Promise.all and
    // lose the other results.
    const [pharmacyInfoConfig, employeesMeConfig, outpatientConfig, bargainer] = await Promise.all([
      userCenter.getInventoryChainConfig().catchIgnore(),
      ClinicAgent.getEmployeesMeConfig(true).catchIgnore(),
      OnlinePropertyConfigProvider.instance.getOutpatientConfig().catchIgnore(),
      currentBargainer().catchIgnore(),
    ]);
    // Falls back to the present method, both when loading failed and when the clinic has no such
    // setting.
    const usageMethod = outpatientConfig?.diagnosisTreatment?.supportInputDays ?? innerState.usageMethod;
    Object.assign(innerState, { pharmacyInfoConfig, employeesMeConfig, usageMethod, bargainer });
  }

  /** Adds copies, because the source keeps its own records. */
  private addGroup({ selectedMedicines, inputUsages }: MedicineAddGroup): void {
    for (const goods of selectedMedicines) {
      // A product without a usage starts with an empty one, to be filled in by the doctor.
      const usage = JsonMapper.copy(inputUsages.get(goods) ?? new MedicineUsage());
      addLine(this.innerState.group, goods, usage, goods.keyId);
    }
  }

  @actionEvent(events._EventSubmit)
  protected async _mapEventSubmit(): Promise<void> {
    const { innerState } = this;
    // Finds the first product whose amount is absent or 0. An empty list has none, so it closes
    // without complaint.
    const open = innerState.products.find((goods) => !innerState.usageOf(goods)?.unitCount);
    if (!open) return this.requestBackPage();
    void Toast.show(`请填写${open.displayName}的数量`, { warning: true });
    this.focus(open);
  }

  @actionEvent(events._EventBackPage)
  protected _mapEventBackPage(): void {
    // The page's result is undefined if nothing was changed.
    closePageOf(this, this.written);
  }

  // ------------------------------------------------------------ templates

  @actionEvent(events._EventSaveTemplate)
  protected async _mapEventSaveTemplate(): Promise<void> {
    const productForms = this.createForm();
    // Removes what belongs to this patient, such as tooth numbers, before the template page
    // receives the forms.
    productForms?.forEach(forgetPatient);
    if (productForms) await pages.saveTemplate(Object.assign(new PrescriptionTemplateInfo(), { productForms }));
    else void Toast.show("未添加任何项目", { warning: true });
  }

  @actionEvent(events._EventCopyTemplate)
  protected async _mapEventCopyTemplate(): Promise<void> {
    const templateType = OutpatientTemplateType.diagnosisTreatment;
    const template = await sheetPages.template({ templateType, ableUseAirPharmacy: false });
    // The doctor closed the chooser without picking a template.
    if (!template) return;
    const { productForms } = template;
    const { departmentId } = this.options.detailData;
    try {
      // The sheet's department goes along with the copying, which can take a while and therefore
      // shows a loading text.
      const copy = await this.slowStep.run("正在加载", () => copiedForms({ productForms }, departmentId));
      if (!copy) return;
      copy.productForms?.forEach(forgetPatient);
      // Skips lines without goods and antibiotics that this doctor may not order. A template
      // without product forms yields undefined here.
      const allowed = copy.productForms
        ?.flatMap(linesOfForm)
        .filter(({ goodsInfo }) => goodsInfo && !refusesAntibiotic(goodsInfo, this.options.allowAntibiotic));
      for (const group of MedicineAddGroup.fromFormItems(allowed)) this.addGroup(group);
      // Announced once after all groups, because addGroup itself only fills the list.
      this.ordersChanged();
    } catch (error) {
      // A failed copy is explained in a dialog, and the list stays open for editing.
      await showConfirmDialog("添加失败", errorSummary(error));
    }
  }
}
