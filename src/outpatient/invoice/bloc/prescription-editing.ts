/*
 * Lets prescriptions be written in editor pages that work on copies, and merges the result into
 * the sheet. Adding and changing take the same path: `edit` or `editExternal` copies the form and
 * the sheet, `whileWriting` opens the page under the care of the draft, and `take` brings back
 * people and prescription. A copy named `opened` is kept aside to tell what the editor has changed
 * from what has happened on the sheet meanwhile. Deleting and changing the type work on the sheet
 * directly.
 */
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { actionEvent } from "@/bloc/bloc";
import { JsonMapper, type RecordClass } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import {
  ChinesePrescriptionUsage,
  PrescriptionChineseForm,
  PrescriptionExternalForm,
  type PrescriptionFormItem,
  PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { MedicineAddType } from "../../data/outpatient-constants";
import { nextDelivery } from "../../orders/copied-forms";
import { changeSince } from "../../orders/merged-orders";
import {
  changeOrders,
  formsNamed,
  isSameForm,
  type PrescriptionList,
  putPrescription,
  removePrescription,
} from "../../orders/sheet-orders";
import { linesOfForm } from "../../utils/sheet-forms";
import * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import { sheetPages as pages } from "./sheet-pages";
import { tellNews } from "./shown-sheet";
import type { VisitDraft } from "./visit-draft";
import type { VisitPeople } from "./visit-people";

/**
 * Ties a list of the sheet to the type and title of its editor. Western and infusion prescriptions
 * share one form class, so only `list` tells them apart later. `as const` keeps the names literal,
 * so that they can serve as keys of the sheet.
 */
const western = { list: "prescriptionWesternForms", type: MedicineAddType.western, title: "中西成药处方" } as const;
const infusion = { list: "prescriptionInfusionForms", type: MedicineAddType.infusion, title: "输注处方" } as const;
const herbal = { list: "prescriptionChineseForms", type: MedicineAddType.chinese, title: "中药处方" } as const;
type Kind = typeof western | typeof infusion | typeof herbal;

/** Prescriptions are added, changed and deleted, each in an editor of its own. */
export class PrescriptionEditing {
  constructor(
    private readonly visit: OpenVisit,
    private readonly draft: VisitDraft,
    private readonly people: VisitPeople,
  ) {}

  @actionEvent(events._EventAddPrescriptionWestern)
  addWestern(): Promise<void> {
    // The new form isn't on the sheet yet. It gets there only if the editor returns it, so leaving
    // the editor leaves no empty prescription behind.
    return this.edit(western, newForm(PrescriptionWesternForm));
  }

  @actionEvent(events._EventAddPrescriptionInfusion)
  addInfusion(): Promise<void> {
    return this.edit(infusion, newForm(PrescriptionWesternForm));
  }

  @actionEvent(events._EventAddPrescriptionChinese)
  addHerbal(): Promise<void> {
    const form = newForm(PrescriptionChineseForm);
    // Has to precede `edit`, which copies the form. On the first herbal prescription there is no
    // usage to continue, and the form stays as created.
    usageToContinue(this.visit.sheet)?.fillPrescriptionChineseForm(form);
    return this.edit(herbal, form);
  }

  @actionEvent(events._EventAddPrescriptionExternal)
  addExternal(): Promise<void> {
    // External treatments have a page of their own with other options, so they don't go through
    // `edit`.
    return this.editExternal(newForm(PrescriptionExternalForm));
  }

  @actionEvent(events._EventModifyWesternMedicine)
  modifyWestern(event: events._EventModifyWesternMedicine): Promise<void> {
    return this.edit(western, event.prescriptionWesternForm, event.formItem, event.showAstCheck);
  }

  @actionEvent(events._EventModifyInfusionMedicine)
  modifyInfusion(event: events._EventModifyInfusionMedicine): Promise<void> {
    return this.edit(infusion, event.prescriptionInfusionForm, event.formItem);
  }

  @actionEvent(events._EventModifyChineseMedicine)
  modifyHerbal(event: events._EventModifyChineseMedicine): Promise<void> {
    return this.edit(herbal, event.prescriptionChineseForm, event.formItem);
  }

  @actionEvent(events._EventModifyExternalMedicine)
  modifyExternal(event: events._EventModifyExternalMedicine): Promise<void> {
    return this.editExternal(event.prescriptionExternalForm, event.formItem);
  }

  @actionEvent(events._EventDeletePrescription)
  async delete({ prescriptionForm }: events._EventDeletePrescription): Promise<void> {
    // A prescription without lines holds nothing to lose and is deleted without asking.
    if (linesOfForm(prescriptionForm).length > 0) {
      const answer = await showQueryDialog("确认删除该处方？", "", "删除");
      if (answer !== DialogIndex.positive) return;
    }
    const { sheet } = this.visit;
    changeOrders(sheet, () => removePrescription(sheet, prescriptionForm));
    this.visit.ordersChanged();
  }

  @actionEvent(events._EventChangePrescriptionType)
  async changeType({ detail }: events._EventChangePrescriptionType): Promise<void> {
    const { sheet } = this.visit;
    // Several prescriptions can share a name; `index` picks one among them, and a missing index
    // means the first.
    const form = formsNamed(sheet, detail.prescriptionName)?.[detail.index ?? 0];
    // The request checked only whether orders can be edited at all. The form may be gone or
    // charged, and then nothing is changed.
    if (!form || !this.visit.canEdit(form)) return;
    form.psychotropicNarcoticType = detail.psychotropicNarcoticType;
    this.visit.ordersChanged();
    // The new type is already stored and reported at this point, so it stays even if nobody is
    // named. People are asked for only if the type needs them and the sheet has none.
    if (!form.isNeedPsychotropicNarcoticEmployee || sheet.psychotropicNarcoticEmployee) return;
    await this.people.nameNarcoticPeople();
  }

  /**
   * Opens the editor for western, infusion or herbal prescriptions. If `showAstCheck` isn't given,
   * the clinic's switches decide; for herbs it is then false.
   */
  private async edit<Form extends PrescriptionWesternForm>(
    { list, type, title }: Kind,
    form: Form,
    item?: PrescriptionFormItem,
    showAstCheck = list !== "prescriptionChineseForms" && this.offersSkinTest(list),
  ): Promise<void> {
    const { visit } = this;
    // The editor gets copies, so leaving it without a result leaves the sheet as it was.
    const formDetail = JsonMapper.copy(form);
    const outpatientSheetDetail = JsonMapper.copy(visit.sheet);
    // The focused line has to be one of the copied form, hence the search by `keyId` instead of
    // passing `item` on.
    const options = {
      type,
      title,
      formDetail,
      outpatientSheetDetail,
      showAstCheck,
      allowAntibiotic: await visit.allowedAntibiotics(),
      currentFocusItem: item && linesOfForm(formDetail).find(({ keyId }) => keyId === item.keyId),
      disableAddPrescription: visit.state.disableAddPrescription,
    };
    // A second copy, which the page never gets. It stays untouched while the page writes onto
    // `outpatientSheetDetail`, so comparing the two shows what was edited.
    const opened = JsonMapper.copy(visit.sheet);
    const edited = await this.whileWriting(list, outpatientSheetDetail, opened, () => pages.prescription(options));
    if (edited) await this.take(list, edited, outpatientSheetDetail, opened);
  }

  private async editExternal(form: PrescriptionExternalForm, item?: PrescriptionFormItem): Promise<void> {
    const { visit } = this;
    const { disableAddPrescription } = visit.state;
    const formDetail = JsonMapper.copy(form);
    const outpatientDetail = JsonMapper.copy(visit.sheet);
    const allowAntibiotic = await visit.allowedAntibiotics();
    const options = {
      formDetail,
      outpatientDetail,
      disableAddPrescription,
      allowAntibiotic,
      currentFocusItem: item && linesOfForm(formDetail).find(({ keyId }) => keyId === item.keyId),
    };
    const list = "prescriptionExternalForms";
    const opened = JsonMapper.copy(visit.sheet);
    const edited = await this.whileWriting(list, outpatientDetail, opened, () => pages.externalTreatment(options));
    if (edited) await this.take(list, edited, outpatientDetail, opened);
  }

  /** Opens the editor of a prescription. `copy`: the sheet on which it writes who takes and fetches medicines */
  private whileWriting<Form extends PrescriptionWesternForm>(
    list: PrescriptionList,
    copy: OutpatientInvoiceDetail,
    opened: OutpatientInvoiceDetail,
    open: () => Promise<Form | undefined>,
  ): Promise<Form | undefined> {
    // The callback writes the unfinished prescription onto whatever sheet it is handed, with
    // people first as in `take`. It neither reports changes nor scrolls; that waits until the
    // editor is closed with a result.
    return this.draft.whileWriting(open, (sheet, edited) => {
      takePeople(sheet, copy, opened);
      changeOrders(sheet, () => putPrescription(sheet, list, edited));
    });
  }

  /** Takes over a prescription, and what its editor has written onto its copy of the sheet. */
  private async take(
    list: PrescriptionList,
    edited: PrescriptionWesternForm,
    copy: OutpatientInvoiceDetail,
    opened: OutpatientInvoiceDetail,
  ): Promise<void> {
    // Read before `takePeople`, which may replace the patient; `follow` needs the former one.
    const { patient } = this.visit.sheet;
    takePeople(this.visit.sheet, copy, opened);
    this.put(list, edited, opened);
    await this.people.follow(patient);
  }

  /** `opened`: the sheet with which the editor was opened */
  private put(list: PrescriptionList, edited: PrescriptionWesternForm, opened: OutpatientInvoiceDetail): void {
    const { sheet } = this.visit;
    const present = sheet[list]?.find((form) => isSameForm(form, edited));
    // Must precede the merge below, which puts `edited` in the place of the present form. A new
    // prescription has no present form and no results to keep.
    if (present) keepTestResults(present, edited);
    // The edit is passed as a function, so that it can be applied to a sheet that `changeSince`
    // chooses.
    tellNews(changeSince(sheet, opened, (one) => putPrescription(one, list, edited)));
    this.visit.ordersChanged();
    // a new prescription may be outside the screen
    this.visit.scrollTo(edited.keyId);
  }

  /**
   * Any list but the infusions answers to the western switch. Without a loaded configuration no
   * skin test is offered.
   */
  private offersSkinTest(list: PrescriptionList): boolean {
    const switches = this.visit.state.outpatientConfig?.astPrescription;
    return list === "prescriptionInfusionForms" ? !!switches?.showInfusionSwitch : !!switches?.showWesternSwitch;
  }
}

/**
 * The key is made here so that the form can be recognised and scrolled to once the editor returns
 * it. The empty list spares its users a check for undefined.
 */
function newForm<Form extends PrescriptionWesternForm>(clazz: RecordClass<Form>): Form {
  return Object.assign(new clazz(), { keyId: UUIDGen.generate(), prescriptionFormItems: [] });
}

/** A skin test that a nurse has finished while the editor was open can't be cancelled any more. */
function keepTestResults(present: PrescriptionWesternForm, edited: PrescriptionWesternForm): void {
  // Only lines with a result count. If line A has one and the editor's version of A still has
  // none, A gets both fields from the sheet. A line deleted in the editor isn't brought back.
  for (const { keyId, ast, astResult } of linesOfForm(present)) {
    const line = astResult && linesOfForm(edited).find((one) => one.keyId === keyId);
    if (line) Object.assign(line, { ast, astResult });
  }
}

/**
 * Writes onto the sheet who takes controlled medicines and who fetches them, if that was changed on the copy since it was
 * `opened`.
 */
function takePeople(
  sheet: OutpatientInvoiceDetail,
  copy: OutpatientInvoiceDetail,
  opened: OutpatientInvoiceDetail,
): void {
  const { patient, psychotropicNarcoticEmployee } = copy;
  // Both sides are separate copies, so comparing references would always find a difference. Their
  // contents are compared as JSON instead.
  const isSame = (name: "patient" | "psychotropicNarcoticEmployee") =>
    JSON.stringify(copy[name]) === JSON.stringify(opened[name]);
  if (patient && !isSame("patient")) sheet.patient = patient;
  // A missing entry on the copy isn't taken as a wish to remove the one on the sheet.
  if (!psychotropicNarcoticEmployee || isSame("psychotropicNarcoticEmployee")) return;
  // Comes after the patient was taken over, so that the entry refers to the patient now on the
  // sheet.
  if (sheet.patient) psychotropicNarcoticEmployee.patient = sheet.patient;
  sheet.psychotropicNarcoticEmployee = psychotropicNarcoticEmployee;
}

/**
 * How the last herbs are taken: the next prescription begins with it, since patients mostly take all herbs the same
 * way.
 */
function usageToContinue(sheet: OutpatientInvoiceDetail): ChinesePrescriptionUsage | undefined {
  const last = sheet.prescriptionChineseForms?.at(-1);
  if (!last) return undefined;
  const others = { count: 1, boilServiceMobile: undefined, requirement: undefined };
  // not copied, because they depend on the number of doses
  const bags = { processBagUnitCount: undefined, totalProcessCount: undefined };
  const parcel = { prescriptionFormDelivery: nextDelivery(last.deliveryInfo) };
  // Later arguments win, and undefined overwrites as well. If the last prescription had 7 doses,
  // the new one starts with `count` 1, without the former phone number, requirement or bag counts,
  // and with the delivery from `nextDelivery`.
  return Object.assign(ChinesePrescriptionUsage.fromPrescriptionForm(last), others, bags, parcel);
}
