/*
 * Takes the doctor's wishes about prescriptions, products and templates, writes them onto the
 * sheet, and has the sheet priced and reviewed afterwards. A request method first checks whether
 * editing is allowed and then dispatches an event, whose handler opens a page. The prescription
 * editors work on copies, so a cancelled page leaves the sheet's orders as they were. Forms and
 * lines are added, replaced or removed inside changeOrders, and ordersChanged has to follow. It
 * feeds the subject that starts calculate, and the subscriber then applies prices and review to
 * the sheet in one step.
 */
import { Subject } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { PatientOrderLockType } from "@/base-business/online-message/patient-order-lock";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { latestOnly } from "@/bloc/latest-only";
import { JsonMapper, type RecordClass } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import type { Patient } from "@/data/patient/patient";
import type { PharmacyQuery } from "@/outpatient/data/medicine/default-pharmacy";
import { MedicineAddGroup, MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import {
  ChinesePrescriptionUsage,
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  type PrescriptionFormItem,
  PrescriptionProductForm,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import type { VerifyItemDetail } from "@/outpatient/data/prescription/prescription-review";
import {
  OutpatientTemplateType,
  type PrescriptionTemplate,
  type PrescriptionTemplateInfo,
} from "@/outpatient/data/prescription/prescription-templates";
import { CDSSAgent } from "@/outpatient/data/reference/cdss-agent";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import type { ClinicEmployeesInfo } from "../../data/employee-profile";
import { OutpatientAgent } from "../../data/outpatient-agent";
import { MedicineAddType, OutpatientContentRefKey } from "../../data/outpatient-constants";
import { dispenseInClinic } from "../../medicine-add-page/pharmacy/herbal-pharmacy";
import { nameNarcoticPeople } from "../../narcotic-info/narcotic-people";
import { refusesAntibiotic } from "../../prescription-editor/bloc/antibiotic-rights";
import { isOpenLine } from "../../utils/expected-prices";
import { OutpatientUtils } from "../../utils/outpatient-utils";
import { formsOf, linesOfForm } from "../../utils/sheet-forms";
import { chooseVendor } from "./air-pharmacy-vendor";
import { takePrices } from "./calculated-prices";
import { completeUsage, copiedForms, forgetPatient, nextDelivery } from "./copied-forms";
import * as events from "./invoice-events";
import { hasChargedForm } from "./invoice-state";
import { OutpatientRecordBloc } from "./outpatient-record-bloc";
import {
  addForms,
  changeOrders,
  formsNamed,
  keepLines,
  type PrescriptionList,
  putPrescription,
  putProducts,
  removePrescription,
} from "./sheet-orders";
import { sheetPages as pages } from "./sheet-pages";

/**
 * Each kind ties a list on the sheet to the medicine type and the title that the editor gets. With
 * "as const" the list names stay literal, so that edit can index the sheet with them and compare
 * them.
 */
const western = { list: "prescriptionWesternForms", type: MedicineAddType.western, title: "中西成药处方" } as const;
const infusion = { list: "prescriptionInfusionForms", type: MedicineAddType.infusion, title: "输注处方" } as const;
const herbal = { list: "prescriptionChineseForms", type: MedicineAddType.chinese, title: "中药处方" } as const;
type Kind = typeof western | typeof infusion | typeof herbal;

/** Prescriptions and products: what is ordered and will be charged. */
export abstract class OutpatientPrescriptionBloc extends OutpatientRecordBloc {
  /**
   * A signal without data: calculate reads the sheet when it runs, so the sender needn't say what
   * has changed.
   */
  private readonly orderChanges = new Subject<void>();
  /** the prescription in the open editor, which changes it in place */
  protected inEditor: { list: PrescriptionList; form: PrescriptionWesternForm; isKept?: boolean } | undefined;
  /** the sheet's doctor, kept because each editor needs his title */
  private prescriber: ClinicEmployeesInfo | undefined;

  constructor() {
    super();
    // What comes out of the pipe is a function, not a result. The slow part of calculate changes
    // no state, and the subscriber makes the changes by calling that function.
    this.orderChanges
      .pipe(latestOnly(() => this.calculate(), 300))
      .subscribe((apply) => apply())
      .addToDisposableBag(this);
  }

  requestAddPrescriptionWestern(): void {
    this.addPrescription(new events._EventAddPrescriptionWestern());
  }
  requestAddPrescriptionChinese(): void {
    this.addPrescription(new events._EventAddPrescriptionChinese());
  }
  requestAddPrescriptionInfusion(): void {
    this.addPrescription(new events._EventAddPrescriptionInfusion());
  }
  requestAddPrescriptionExternal(): void {
    this.addPrescription(new events._EventAddPrescriptionExternal());
  }
  /** Adds the prescriptions of a template. Without one, the doctor chooses it. */
  requestInvoiceTemplate(template?: PrescriptionTemplate): void {
    this.addPrescription(new events._EventInvoiceTemplate(template));
  }
  /** Lets the doctor choose a template of treatments and examinations, and adds them. */
  requestAddMedicalRecordTemplate(): void {
    this.addPrescription(new events._EventAddMedicalRecordTemplate());
  }

  requestModifyWesternMedicine(
    form: PrescriptionWesternForm,
    item?: PrescriptionFormItem,
    showAstCheck?: boolean,
  ): void {
    // A prescription whose charge status forbids changes isn't opened at all: the tap has no
    // effect and no event is dispatched.
    if (this.canEdit(form)) void this.dispatch(new events._EventModifyWesternMedicine(form, item, showAstCheck));
  }
  requestModifyChineseMedicine(form: PrescriptionChineseForm, item?: PrescriptionFormItem): void {
    if (this.canEdit(form)) void this.dispatch(new events._EventModifyChineseMedicine(form, item));
  }
  requestModifyInfusionMedicine(form: PrescriptionWesternForm, item?: PrescriptionFormItem): void {
    if (this.canEdit(form)) void this.dispatch(new events._EventModifyInfusionMedicine(form, item));
  }
  requestModifyExternalMedicine(form: PrescriptionExternalForm, item?: PrescriptionFormItem): void {
    if (this.canEdit(form)) void this.dispatch(new events._EventModifyExternalMedicine(form, item));
  }
  requestDeletePrescription(form: PrescriptionWesternForm): void {
    if (this.canEdit(form)) void this.dispatch(new events._EventDeletePrescription(form));
  }
  /** Gives a prescription the type that its controlled medicines need. */
  requestChangePrescriptionType(detail: VerifyItemDetail): void {
    // Here only the sheet can be checked, since the detail carries a name and an index instead of
    // a form. The handler checks the form once it has found it.
    if (this.canEditOrders) void this.dispatch(new events._EventChangePrescriptionType(detail));
  }

  /** Opens the products at the tapped line, or to add one. */
  requestAddProduct({ item, fromAddBtn }: { item?: PrescriptionFormItem; fromAddBtn?: boolean } = {}): void {
    if (!this.canEditOrders) return;
    // Where adding is disabled, the products can still be opened through a tapped line, provided
    // that the sheet has product forms and none is charged. The add button then does nothing. This
    // is why the method doesn't go through addPrescription, which would refuse both.
    if (this.innerState.disableAddPrescription) {
      const forms = this.sheet.productForms;
      if (fromAddBtn || hasChargedForm(forms) || !forms) return;
    }
    void this.dispatch(new events._EventAddProductInfo(item));
  }

  requestViewAiVerifyResult(): void {
    // Needs no right to edit, because the handler only opens the review and changes no order.
    void this.dispatch(new events._EventViewAiVerifyResult());
  }
  /** Shows what the review has found. `confirmSign`: there are risks for which the doctor still has to sign. */
  requestViewAiVerifyDoubleSignResult(confirmSign: boolean): void {
    void this.dispatch(new events._EventViewVerifyDoubleSignResult(confirmSign));
  }

  /**
   * The common gate for whatever adds a prescription or a template. If the sheet is closed for
   * editing or adding is disabled, the request is dropped without a message.
   */
  private addPrescription(event: events._Event): void {
    if (this.canEditOrders && !this.innerState.disableAddPrescription) void this.dispatch(event);
  }

  /**
   * Both must hold: the sheet's orders are open, and this form's own charge status allows a
   * change. A sheet can therefore have one form that opens and another that doesn't.
   */
  private canEdit(form: PrescriptionWesternForm): boolean {
    return this.canEditOrders && this.innerState.isItemCanEdit(form.chargeStatus);
  }

  // ------------------------------------------------------------ prescriptions

  @actionEvent(events._EventAddPrescriptionWestern)
  protected _mapEventAddPrescriptionWestern(): Promise<void> {
    // The new form isn't on the sheet yet. It gets there through put when the editor returns it,
    // so cancelling leaves no empty prescription behind.
    return this.edit(western, newForm(PrescriptionWesternForm));
  }

  @actionEvent(events._EventAddPrescriptionInfusion)
  protected _mapEventAddPrescriptionInfusion(): Promise<void> {
    return this.edit(infusion, newForm(PrescriptionWesternForm));
  }

  @actionEvent(events._EventAddPrescriptionChinese)
  protected _mapEventAddPrescriptionChinese(): Promise<void> {
    const form = newForm(PrescriptionChineseForm);
    // Must happen before edit, which copies the form for the editor. On a sheet without herbs
    // there is no usage to take over, and the form stays as newForm made it.
    this.getLastChinesePrescriptionUsage()?.fillPrescriptionChineseForm(form);
    return this.edit(herbal, form);
  }

  @actionEvent(events._EventAddPrescriptionExternal)
  protected _mapEventAddPrescriptionExternal(): Promise<void> {
    return this.editExternal(newForm(PrescriptionExternalForm));
  }

  @actionEvent(events._EventModifyWesternMedicine)
  protected _mapEventModifyWesternMedicine(event: events._EventModifyWesternMedicine): Promise<void> {
    // If the event has no showAstCheck, undefined is passed and the default in edit decides by the
    // clinic's switches. An explicit false is kept.
    return this.edit(western, event.prescriptionWesternForm, event.formItem, event.showAstCheck);
  }

  @actionEvent(events._EventModifyInfusionMedicine)
  protected _mapEventModifyInfusionMedicine(event: events._EventModifyInfusionMedicine): Promise<void> {
    return this.edit(infusion, event.prescriptionInfusionForm, event.formItem);
  }

  @actionEvent(events._EventModifyChineseMedicine)
  protected _mapEventModifyChineseMedicine(event: events._EventModifyChineseMedicine): Promise<void> {
    return this.edit(herbal, event.prescriptionChineseForm, event.formItem);
  }

  @actionEvent(events._EventModifyExternalMedicine)
  protected _mapEventModifyExternalMedicine(event: events._EventModifyExternalMedicine): Promise<void> {
    return this.editExternal(event.prescriptionExternalForm, event.formItem);
  }

  @actionEvent(events._EventDeletePrescription)
  protected async _mapEventDeletePrescription({ prescriptionForm }: events._EventDeletePrescription): Promise<void> {
    // The question protects lines that would be lost. A prescription without lines is removed at
    // once.
    if (linesOfForm(prescriptionForm).length > 0) {
      const answer = await showQueryDialog("确认删除该处方？", "", "删除");
      if (answer !== DialogIndex.positive) return;
    }
    changeOrders(this.sheet, () => removePrescription(this.sheet, prescriptionForm));
    this.ordersChanged();
  }

  @actionEvent(events._EventChangePrescriptionType)
  protected async _mapEventChangePrescriptionType({ detail }: events._EventChangePrescriptionType): Promise<void> {
    // The index counts among the forms with this name, from 0, and a missing index means the
    // first. With three forms of the name, index 2 gives the third. A name or index without a form
    // ends the handler without a change.
    const form = formsNamed(this.sheet, detail.prescriptionName)?.[detail.index ?? 0];
    if (!form || !this.canEdit(form)) return;
    // Written directly to the form on the sheet, as no editor is involved.
    form.psychotropicNarcoticType = detail.psychotropicNarcoticType;
    this.ordersChanged();
    // Asked after the type is set, so that the answer fits the new type. The people are kept on
    // the sheet and not on the form: once they are named, a second controlled prescription doesn't
    // ask again.
    if (!form.isNeedPsychotropicNarcoticEmployee || this.sheet.psychotropicNarcoticEmployee) return;
    await this.nameNarcoticPeople();
  }

  /** Asks who takes and who fetches controlled medicines. False if the doctor cancels. */
  protected async nameNarcoticPeople(): Promise<boolean> {
    // Remembered before the page opens, because the page works on the sheet itself and may put
    // another patient there. followPatient needs the former one to compare.
    const { patient } = this.sheet;
    // This calls the imported function of the same name, not the method itself.
    const isNamed = await nameNarcoticPeople(this.sheet, pages.narcoticInfo);
    if (!isNamed) return false;
    this.changed();
    await this.followPatient(patient);
    return true;
  }

  /** Updates the sheet if another patient was named on the page for controlled medicines. */
  private async followPatient(former: Patient | undefined): Promise<void> {
    // Patients are compared by id, so a fresh copy of the same patient triggers nothing. Going
    // from no patient to one with an id counts as a change.
    if (this.sheet.patient?.id !== former?.id) await this.patientChanged(former);
  }

  /** Updates everything on the sheet that depends on the patient. */
  protected abstract patientChanged(former: Patient | undefined): Promise<void>;

  /**
   * The common path of western, infusion and herbal prescriptions: copy, open the editor, write
   * the result back, then react to a new patient. Unless the caller says otherwise, the skin test
   * follows the clinic's switches, and herbs don't offer it.
   */
  private async edit<Form extends PrescriptionWesternForm>(
    { list, type, title }: Kind,
    form: Form,
    item?: PrescriptionFormItem,
    showAstCheck = list !== "prescriptionChineseForms" && this.offersSkinTest(list),
  ): Promise<void> {
    // The editor changes its form in place, so it gets copies of both the form and the sheet. The
    // original item isn't part of the copied form, which is why currentFocusItem is looked up
    // there by keyId.
    const formDetail = JsonMapper.copy(form);
    const outpatientSheetDetail = JsonMapper.copy(this.sheet);
    const options = {
      type,
      title,
      formDetail,
      outpatientSheetDetail,
      showAstCheck,
      allowAntibiotic: await this.allowedAntibiotics(),
      currentFocusItem: item && linesOfForm(formDetail).find(({ keyId }) => keyId === item.keyId),
      disableAddPrescription: this.innerState.disableAddPrescription,
    };
    // The options are complete before this call, including the wait for the doctor's rights.
    // inEditor is thus set just for the time in which the editor is open.
    const edited = await this.whileKept(list, formDetail, () => pages.prescription(options));
    if (!edited) return;
    // Order matters: the former patient is read before the copy's patient overwrites it, and
    // followPatient comes last so that patientChanged finds the edited prescription already
    // handled.
    const { patient } = this.sheet;
    this._updatePatientAndAgentInfo(outpatientSheetDetail);
    this.put(list, edited);
    await this.followPatient(patient);
  }

  /**
   * Follows the same steps as edit for external treatments. Their page has its own options: the
   * copied sheet is called outpatientDetail, and there is no type, title or skin test.
   */
  private async editExternal(form: PrescriptionExternalForm, item?: PrescriptionFormItem): Promise<void> {
    const { disableAddPrescription } = this.innerState;
    const formDetail = JsonMapper.copy(form);
    const outpatientDetail = JsonMapper.copy(this.sheet);
    const allowAntibiotic = await this.allowedAntibiotics();
    const options = {
      formDetail,
      outpatientDetail,
      disableAddPrescription,
      allowAntibiotic,
      currentFocusItem: item && linesOfForm(formDetail).find(({ keyId }) => keyId === item.keyId),
    };
    const list = "prescriptionExternalForms";
    const edited = await this.whileKept(list, formDetail, () => pages.externalTreatment(options));
    if (!edited) return;
    const { patient } = this.sheet;
    this._updatePatientAndAgentInfo(outpatientDetail);
    this.put(list, edited);
    await this.followPatient(patient);
  }

  /** Opens an editor whose prescription is in the sheet's draft as soon as the phone may close the app. */
  private async whileKept<Form extends PrescriptionWesternForm>(
    list: PrescriptionList,
    form: Form,
    open: () => Promise<Form | undefined>,
  ): Promise<Form | undefined> {
    // The local constant is needed after the editor closes: by then this.inEditor is cleared, but
    // isKept can still be read from the same object.
    const inEditor: typeof this.inEditor = { list, form };
    this.inEditor = inEditor;
    // Clears the field on confirming, cancelling and failing alike. Otherwise a closed editor's
    // form would still count as open. An error goes on to the caller.
    const edited = await open().finally(() => {
      this.inEditor = undefined;
    });
    // the draft has what the doctor doesn't want
    if (!edited && inEditor.isKept) this.changed();
    return edited;
  }

  /** The levels of antibiotics that the sheet's doctor may prescribe; nothing where the clinic sets no limits. */
  protected async allowedAntibiotics(): Promise<number[] | undefined> {
    const config = this.innerState.antimicrobialDrugConfig;
    const { doctorId } = this.sheet;
    if (!config?.isOpenAntimicrobialDrug || !doctorId) return undefined;
    // The prescriber is fetched once per doctor and fetched again when the sheet's doctorId
    // differs. If the fetch yields nobody, the check runs without practice information and the
    // next call tries again.
    if (this.prescriber?.id !== doctorId)
      this.prescriber = await OutpatientAgent.getClinicEmployeesList(doctorId).catchIgnore();
    return config.checkDoctorUseAntimicrobialTypes(this.prescriber?.chainInfo?.practiceInfo);
  }

  private put(list: PrescriptionList, edited: PrescriptionWesternForm): void {
    // The status is read from the form on the sheet, not from the edited copy: the copy dates from
    // the opening of the editor, and the bill may have been paid since. A new prescription has no
    // match by keyId and passes.
    const present = this.sheet[list]?.find(({ keyId }) => keyId === edited.keyId);
    if (present && !OutpatientUtils.canEditWithChargeStatus(present.chargeStatus)) {
      void Toast.show("该处方已收费，修改未保留", { warning: true });
      return;
    }
    changeOrders(this.sheet, () => putPrescription(this.sheet, list, edited));
    this.ordersChanged();
    // a new prescription may be outside the screen
    this.scrollTo(edited.keyId);
  }

  /** Writes onto the sheet who takes controlled medicines and who fetches them. */
  private _updatePatientAndAgentInfo(info: Partial<OutpatientInvoiceDetail>): void {
    // A missing field leaves the sheet's value as it is, so this can replace the patient or the
    // people but not remove them.
    const { patient, psychotropicNarcoticEmployee } = info;
    if (patient) this.sheet.patient = patient;
    if (!psychotropicNarcoticEmployee) return;
    // Ties the record to the same patient object that the sheet now holds, so the two can't drift
    // apart.
    if (patient) psychotropicNarcoticEmployee.patient = patient;
    this.sheet.psychotropicNarcoticEmployee = psychotropicNarcoticEmployee;
  }

  /**
   * How the last herbs are taken: the next prescription begins with it, since patients mostly take all herbs the same
   * way.
   */
  private getLastChinesePrescriptionUsage(): ChinesePrescriptionUsage | undefined {
    const last = this.sheet.prescriptionChineseForms?.at(-1);
    if (!last) return undefined;
    // The undefined values are needed: Object.assign lets later sources win, so they erase what
    // was copied from the last form, while a key left out would keep the old value. After a
    // prescription with count 7, the next one begins with 1.
    const others = { count: 1, boilServiceMobile: undefined, requirement: undefined };
    // not copied, because they depend on the number of doses
    const bags = { processBagUnitCount: undefined, totalProcessCount: undefined };
    const parcel = { prescriptionFormDelivery: nextDelivery(last.deliveryInfo) };
    return Object.assign(ChinesePrescriptionUsage.fromPrescriptionForm(last), others, bags, parcel);
  }

  private offersSkinTest(list: PrescriptionList): boolean {
    // A missing configuration means no skin test. Each list other than infusions follows the
    // western switch, so edit has to exclude herbs before it asks here.
    const switches = this.innerState.outpatientConfig?.astPrescription;
    return list === "prescriptionInfusionForms" ? !!switches?.showInfusionSwitch : !!switches?.showWesternSwitch;
  }

  // ------------------------------------------------------------ products and templates

  @actionEvent(events._EventAddProductInfo)
  protected async _mapEventAddProductInfo({ formItem }: events._EventAddProductInfo): Promise<void> {
    const { medicalRecord, patient, clinicId, canCopyToothList, productForms = [] } = this.sheet;
    // Open lines of all product forms are gathered into one list, so the page shows them together
    // whatever form they belong to. Lines that aren't open don't reach the page.
    const open = productForms.flatMap((form) => linesOfForm(form).filter((line) => isOpenLine(form, line)));
    const medicines = MedicineAddGroup.fromFormItems(open);
    // The tapped line is found again by keyId among the medicines of the first group. Without a
    // match the page opens with nothing selected.
    const selectMedicine = medicines[0]?.selectedMedicines.find(({ keyId }) => keyId === formItem?.keyId);
    const { disableAddPrescription } = this.innerState;
    // The conditional spreads leave a key out altogether where the sheet has no value, instead of
    // passing undefined. An empty diagnosis is left out too.
    const params = new MedicineUsageParams({
      title: "诊疗项目",
      medicines,
      canCopyToothList,
      ...(selectMedicine && { selectMedicine }),
      ...(patient && { patient }),
      ...(clinicId && { clinicId }),
      ...(medicalRecord?.chiefComplaint && { chiefComplaint: medicalRecord.chiefComplaint }),
      ...(medicalRecord?.diagnosis && { diagnosis: medicalRecord.diagnosis }),
    });
    const edited = await pages.products({
      params,
      detailData: JsonMapper.copy(this.sheet),
      disableAddPrescription,
      allowAntibiotic: await this.allowedAntibiotics(),
    });
    if (!edited) return;
    changeOrders(this.sheet, () => putProducts(this.sheet, edited));
    this.ordersChanged();
    this.scrollTo(OutpatientContentRefKey.products);
  }

  @actionEvent(events._EventInvoiceTemplate)
  protected _mapEventInvokeTemplateTap({ prescriptionTemplate }: events._EventInvoiceTemplate): Promise<void> {
    const { detail } = prescriptionTemplate ?? {};
    // A template that brings its detail is added at once. One without detail is treated like none,
    // and the doctor chooses on the template page.
    return detail ? this.takeOver(detail, true) : this.applyTemplate(OutpatientTemplateType.prescription);
  }

  @actionEvent(events._EventAddMedicalRecordTemplate)
  protected _mapEventAddMedicalRecordTemplate(): Promise<void> {
    return this.applyTemplate(OutpatientTemplateType.diagnosisTreatment);
  }

  private async applyTemplate(templateType: OutpatientTemplateType): Promise<void> {
    const { ableUseAirPharmacy } = this.innerState;
    const chosen = await pages.template({ templateType, ableUseAirPharmacy });
    if (chosen) await this.takeOver(chosen, true);
  }

  /**
   * The pharmacy for a kind of goods in a template: the clinic's default, or else its first pharmacy, which has number
   * 0.
   */
  private readonly pharmacyOfTemplate = ({ initGoodsTypeId, departmentId }: PharmacyQuery) => {
    // This is an arrow function in a field because takeOver hands it on as a bare callback, which
    // must still reach innerState.
    const config = this.innerState.pharmacyInfoConfig;
    const defaults = config?.filterPharmacyListWithGoodsType(initGoodsTypeId, undefined, departmentId) ?? [];
    // The fallback goes by number and not by position: without defaults, a list with the numbers 3
    // and 0 gives the second entry. If the configuration is missing, the result is undefined.
    return defaults.length > 0 ? defaults[0] : config?.pharmacyList?.find(({ no }) => no === 0);
  };

  /** Herbs whose pharmacy the clinic doesn't work with any more are dispensed by the clinic. */
  private readonly inOpenPharmacy = (form: PrescriptionChineseForm): PrescriptionChineseForm => {
    // Changes a copy, so the template or the earlier visit keeps its own pharmacy.
    const copy = JsonMapper.copy(form);
    if (!this.innerState.isPharmacyOpen(copy)) dispenseInClinic(copy);
    return copy;
  };

  /** Adds the forms of a template, or of an earlier visit. */
  protected async takeOver(source: Parameters<typeof copiedForms>[0], isTemplate: boolean): Promise<void> {
    const prescriptionChineseForms = (source.prescriptionChineseForms ?? []).map(this.inOpenPharmacy);
    const forms = { ...source, prescriptionChineseForms };
    try {
      // Templates get their pharmacies from the clinic's present settings; for an earlier visit no
      // such lookup is passed. If the step yields nothing, the sheet stays untouched.
      const copy = await this.slowStep.run("正在加载", () =>
        copiedForms(forms, this.sheet.departmentId, isTemplate ? this.pharmacyOfTemplate : undefined),
      );
      if (!copy) return;
      // A template isn't tied to a patient, so what belongs to one is dropped. Forms from an
      // earlier visit keep it.
      if (isTemplate) formsOf(copy).forEach(forgetPatient);
      copy.prescriptionChineseForms?.forEach(completeUsage);
      const allowed = await this.allowedAntibiotics();
      // Must come before addForms, so that antibiotics which the doctor may not prescribe don't
      // reach the sheet. Lines without goodsInfo can't be judged and are kept.
      keepLines(copy, ({ goodsInfo }) => !goodsInfo || !refusesAntibiotic(goodsInfo, allowed));
      changeOrders(this.sheet, () => addForms(this.sheet, copy, isTemplate));
      this.ordersChanged();
      // Works only after addForms, since it looks for the added lines on the sheet.
      this.showAdded(copy);
      const orders = (copy.prescriptionChineseForms ?? []).filter(({ isAirPharmacy }) => isAirPharmacy);
      if (orders.length === 0) return;
      // The forms are already visible while vendors are chosen. The results of chooseVendor aren't
      // used here, so the orders themselves have to carry the choice, and the second ordersChanged
      // has the sheet calculated with it.
      await Promise.all(orders.map(chooseVendor));
      this.ordersChanged();
    } catch (error) {
      await showConfirmDialog("添加失败", errorSummary(error));
    }
  }

  /** Scrolls to the added lines, which may have joined an existing form. */
  private showAdded(copy: PrescriptionTemplateInfo): void {
    // The set compares objects, not ids, so it relies on addForms putting these very lines on the
    // sheet. If a template's only line joins an existing product form, that form is found,
    // although the copy's own form isn't on the sheet.
    const added = new Set(formsOf(copy).flatMap(linesOfForm));
    const form = formsOf(this.sheet).find((one) => linesOfForm(one).some((line) => added.has(line)));
    // Products share one place on the page, while a prescription is reached by its own keyId. The
    // first form with an added line wins.
    this.scrollTo(form instanceof PrescriptionProductForm ? OutpatientContentRefKey.products : form?.keyId);
  }

  // ------------------------------------------------------------ prices and review

  /** Call it after each change of the orders: the sheet is calculated and reviewed again. */
  protected ordersChanged(): void {
    this.changed();
    this.orderChanges.next();
    // A sheet that still waits for the visit doesn't lock the bill.
    if (!this.sheet.isWaitVisit) this.lockPatientOrder();
  }

  /** The review also reads the record: allergies, diagnoses. */
  protected override recordChanged(): void {
    super.recordChanged();
    this.recheck();
  }

  /** Calculates and reviews the sheet again although its orders are the same. */
  protected recheck(): void {
    // Without forms there is nothing to price or review, so no signal is sent. Unlike
    // ordersChanged, this path neither calls changed nor takes the lock, as the orders are the
    // same.
    if (formsOf(this.sheet).length > 0) this.requestPrices();
  }

  protected requestPrices(): void {
    this.orderChanges.next();
  }

  /**
   * Locks the bill, so that the cashier waits for the doctor. A refusal is ignored: the page shows who works on the
   * bill.
   */
  protected lockPatientOrder(): void {
    void this.locks.take(PatientOrderLockType.chargeSheet).catchIgnore();
  }

  private async calculate(): Promise<() => void> {
    // The sheet is held in a constant so that the returned function can tell whether another one
    // has taken its place during the wait.
    const { sheet } = this;
    // allSettled keeps the two requests independent: if the review fails, the prices still arrive,
    // and the other way round.
    const [prices, review] = await Promise.allSettled([
      OutpatientAgent.chargeCalculate(sheet),
      CDSSAgent.outpatientVerify(sheet),
    ]);
    return () => {
      // An answer for a sheet that is no longer open is dropped whole, before it can touch prices,
      // error or review.
      if (sheet !== this.sheet) return;
      if (prices.status === "fulfilled") takePrices(sheet, prices.value);
      // Set on each run, so a success clears an earlier failure. A failed review, in contrast,
      // leaves the previous aiVerify in place.
      this.innerState.calculateFailed = prices.status === "rejected" ? prices.reason : undefined;
      if (review.status === "fulfilled") this.innerState.aiVerify = review.value;
      this.update();
    };
  }

  @actionEvent(events._EventViewAiVerifyResult)
  protected async _mapEventViewAiVerifyResult(): Promise<void> {
    await pages.review(this.innerState.aiVerify);
  }

  @actionEvent(events._EventViewVerifyDoubleSignResult)
  protected async _mapEventViewVerifyDoubleSignResult(event: events._EventViewVerifyDoubleSignResult): Promise<void> {
    if (event.confirmSign) await this.signForRisks();
  }

  /** Has the sheet reviewed. If that fails, the doctor can go on without a review. */
  protected async review(): Promise<void> {
    const found = await CDSSAgent.outpatientVerify(this.sheet).catchIgnore();
    // Without an answer the last known review stays, and the caller isn't told of the failure.
    if (found) this.innerState.aiVerify = found;
  }

  /** Asks the doctor to take the responsibility for what the review forbids. */
  protected async signForRisks(): Promise<boolean> {
    const { risks, forbidden } = this.innerState;
    // Several findings may share a reason, and some have none. The reasons "a", "a" and "" give a
    // dialog with "a" on one line and the question on the next.
    const reasons = [...new Set(forbidden.map(({ reasonText }) => reasonText))].filter(Boolean);
    const question = [...reasons, "处方存在禁用风险，确认继续使用并再次签名？"].join("\n");
    const answer = await showQueryDialog("双签确认", question, "确认签名");
    if (answer !== DialogIndex.positive) {
      this.scrollTo(OutpatientContentRefKey.review);
      return false;
    }
    // The risks were read before the dialog opened, so the signature covers what the doctor was
    // asked about and not a review that calculate delivers in the meantime.
    this.innerState.signedRisks = risks;
    this.update();
    return true;
  }
}

function newForm<Form extends PrescriptionWesternForm>(clazz: RecordClass<Form>): Form {
  // The keyId is given at once because put and the scrolling find a form by it, and the empty list
  // lets the editor begin without lines. Assigning onto an instance keeps the class's own methods
  // and getters.
  return Object.assign(new clazz(), { keyId: UUIDGen.generate(), prescriptionFormItems: [] });
}
