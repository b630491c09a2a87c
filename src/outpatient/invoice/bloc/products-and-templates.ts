import { Toast } from "@/base-ui/toast/toast";
import { actionEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import { type MedicineUsageInput, MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import { OutpatientTemplateType } from "@/outpatient/data/prescription/prescription-templates";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { changeSince } from "../../orders/merged-orders";
import { openProducts, putProducts } from "../../orders/sheet-orders";
import { writtenLine } from "../../orders/written-orders";
import { linesOfForm } from "../../utils/sheet-forms";
import { addCopies } from "./added-copies";
import * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import { sheetPages as pages } from "./sheet-pages";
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
    const selectMedicine = medicines[0]?.selectedMedicines.find(({ keyId }) => keyId === formItem?.keyId);
    const { disableAddPrescription } = visit.state;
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
    const put = (sheet: OutpatientInvoiceDetail, products: MedicineUsageInput) =>
      changeSince(sheet, opened, (one) => putProducts(one, products));
    const edited = await this.draft.whileWriting(
      () => pages.products({ params, detailData, disableAddPrescription, allowAntibiotic }),
      put,
    );
    if (!edited) return;
    const isChanged = writtenProducts(visit.sheet) !== writtenProducts(opened);
    const isPaid = put(visit.sheet, edited);
    const news = isPaid ? "已收费的项目不能修改，已恢复" : isChanged && "诊疗项目也在别处修改了，请核对";
    if (news) void Toast.show(news, { warning: true });
    visit.ordersChanged();
    visit.scrollTo(OutpatientContentRefKey.products);
  }

  @actionEvent(events._EventInvoiceTemplate)
  addPrescriptions({ prescriptionTemplate }: events._EventInvoiceTemplate): Promise<void> {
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

/** Which of them share a form depends on who has stored them last. */
const writtenProducts = ({ productForms = [] }: OutpatientInvoiceDetail): string =>
  productForms
    .flatMap(linesOfForm)
    .map((line) => JSON.stringify(writtenLine(line)))
    .sort()
    .join();
