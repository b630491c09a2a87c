import { assignPresent } from "@/common-base-module/merge";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { MedicineAddGroup, MedicineUsageInput, type MedicineUsageParams } from "../../data/medicine-usage-params";
import { MedicineAddType } from "../../data/outpatient-constants";
import { ChinesePrescriptionUsage, PrescriptionChineseForm, VendorInfo } from "../../data/prescription-forms";
import { recount } from "../../prescription-editor/bloc/herbal-form";
import { BaseMedicineAddPage } from "../../prescription-editor/page/base-medicine-add-page";
import { createPrescriptionChineseForm } from "../../utils/editor-forms";

export interface MedicineAddPageProps {
  medicineUsageParams: MedicineUsageParams;
  departmentId?: string | undefined;
  /** The next herb can be typed at once. */
  showFocus?: boolean | undefined;
}

/** The doctors' editor for herbs that are sold without a consultation. */
export const MedicineAddPage = {
  /** Answers the edited herbs; nothing when the editor is left without a change. */
  async show(props: MedicineAddPageProps): Promise<MedicineUsageInput | undefined> {
    const { medicineUsageParams: params, departmentId, showFocus } = props;
    const { title, patient, medicines } = params;
    const edited = await BaseMedicineAddPage.show({
      ...{ type: MedicineAddType.chinese, title, formDetail: formOf(medicines) },
      outpatientSheetDetail: Object.assign(new OutpatientInvoiceDetail(), { departmentId, patient }),
      ...{ isSale: true, autoFocus: showFocus, disableAddPrescription: false },
    });
    return edited && new MedicineUsageInput({ medicines: groupsOf(edited) });
  },
};

function formOf(medicines: MedicineAddGroup[] = []): PrescriptionChineseForm {
  const form = createPrescriptionChineseForm(new MedicineUsageInput({ medicines })) ?? new PrescriptionChineseForm();
  // a formula without herbs has its usage and its pharmacy, too
  medicines[0]?.chinesePrescriptionUsage?.fillPrescriptionChineseForm(form);
  // a sale knows granules by what is handed out, not by the herbs that they stand for
  form.eqConversionRule = ChineseMedicineSpecType.chineseGranule;
  return form;
}

function groupsOf(form: PrescriptionChineseForm): MedicineAddGroup[] {
  recount(form, ChineseMedicineSpecType.chineseGranule);
  const { vendor, vendorInfo } = form;
  const usage = { chinesePrescriptionUsage: ChinesePrescriptionUsage.fromPrescriptionForm(form) };
  const pharmacy = vendor && { vendor: assignPresent(new VendorInfo(), vendor, vendorInfo) };
  return MedicineAddGroup.fromFormItems(form.prescriptionFormItems).map((group) =>
    Object.assign(group, usage, pharmacy),
  );
}
