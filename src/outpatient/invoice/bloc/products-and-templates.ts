import { actionEvent } from "@/bloc/bloc";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { MedicineAddGroup, MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import { OutpatientTemplateType } from "@/outpatient/data/prescription/prescription-templates";
import { OutpatientContentRefKey } from "../../data/outpatient-constants";
import { changeOrders, putProducts } from "../../orders/sheet-orders";
import { isOpenLine } from "../../utils/expected-prices";
import { linesOfForm } from "../../utils/sheet-forms";
import { addCopies } from "./added-copies";
import * as events from "./invoice-events";
import type { OpenVisit } from "./open-visit";
import { sheetPages as pages } from "./sheet-pages";

/** Treatments, examinations and goods; templates of them and of prescriptions. */
export class ProductsAndTemplates {
  constructor(private readonly visit: OpenVisit) {}

  @actionEvent(events._EventAddProductInfo)
  async editProducts({ formItem }: events._EventAddProductInfo): Promise<void> {
    const { visit } = this;
    const { medicalRecord, patient, clinicId, canCopyToothList, productForms = [] } = visit.sheet;
    const open = productForms.flatMap((form) => linesOfForm(form).filter((line) => isOpenLine(form, line)));
    const medicines = MedicineAddGroup.fromFormItems(open);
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
    const edited = await pages.products({
      params,
      detailData: JsonMapper.copy(visit.sheet),
      disableAddPrescription,
      allowAntibiotic: await visit.allowedAntibiotics(),
    });
    if (!edited) return;
    changeOrders(visit.sheet, () => putProducts(visit.sheet, edited));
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
