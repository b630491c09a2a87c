/*
 * Puts products and the contents of templates into the sheet of the open visit. Products are
 * edited on a page that is opened through the draft, and the answer is written with one function
 * that serves both the draft and the sheet. Templates end in addCopies, either straight from the
 * event that carries one or after the template page has answered. When a page closes without an
 * answer, the handler stops before its own write.
 */
import { actionEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import { type MedicineUsageInput, MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import { OutpatientTemplateType } from "@/outpatient/data/prescription/prescription-templates";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { changeSince } from "../../orders/merged-orders";
import { openProducts, putProducts } from "../../orders/sheet-orders";
import { addCopies } from "./added-copies";
import * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import { sheetPages as pages } from "./sheet-pages";
import { tellNews } from "./shown-sheet";
import type { VisitDraft } from "./visit-draft";

/** Treatments, examinations and goods; templates of them and of prescriptions. */
export class ProductsAndTemplates {
  constructor(
    private readonly visit: OpenVisit,
    private readonly draft: VisitDraft,
  ) {}

  @actionEvent(events._EventAddProductInfo)
  async editProducts({ formItem }: events._EventAddProductInfo): Promise<void> {
    const { visit } = this;
    const { medicalRecord, patient, clinicId, canCopyToothList } = visit.sheet;
    const medicines = MedicineAddGroup.fromFormItems(openProducts(visit.sheet));
    // Only the first group is searched. Without a match the page simply gets no selectMedicine.
    const selectMedicine = medicines[0]?.selectedMedicines.find(({ keyId }) => keyId === formItem?.keyId);
    const { disableAddPrescription } = visit.state;
    // The conditional spreads leave a key out altogether when its value is missing or empty,
    // instead of passing it as undefined.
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
    const detailData = JsonMapper.copy(visit.sheet);
    const allowAntibiotic = await visit.allowedAntibiotics();
    const opened = JsonMapper.copy(visit.sheet);
    // Writes to whichever sheet it is given, so it must not reach for visit.sheet itself: the
    // draft receives this function too.
    const put = (sheet: OutpatientInvoiceDetail, products: MedicineUsageInput) =>
      changeSince(sheet, opened, (one) => putProducts(one, products));
    const edited = await this.draft.whileWriting(
      () => pages.products({ params, detailData, disableAddPrescription, allowAntibiotic }),
      put,
    );
    if (!edited) return;
    // The sheet is read again here, after the page has closed, because it may have changed while
    // the page was open. The orders must be in it before ordersChanged and scrollTo run.
    tellNews(put(visit.sheet, edited));
    visit.ordersChanged();
    visit.scrollTo(OutpatientContentRefKey.products);
  }

  @actionEvent(events._EventInvoiceTemplate)
  addPrescriptions({ prescriptionTemplate }: events._EventInvoiceTemplate): Promise<void> {
    // An event without a template, or with one that has no detail, lets the doctor choose on the
    // template page.
    const { detail } = prescriptionTemplate ?? {};
    return detail ? addCopies(this.visit, detail, true) : this.choose(OutpatientTemplateType.prescription);
  }

  @actionEvent(events._EventAddMedicalRecordTemplate)
  addTreatments(): Promise<void> {
    return this.choose(OutpatientTemplateType.diagnosisTreatment);
  }

  private async choose(templateType: OutpatientTemplateType): Promise<void> {
    const { ableUseAirPharmacy } = this.visit.state;
    const chosen = await pages.template({ templateType, ableUseAirPharmacy });
    if (chosen) await addCopies(this.visit, chosen, true);
  }
}
