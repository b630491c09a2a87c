/*
 * Lets callers who have groups of goods, but no consultation sheet, use the editor for
 * prescriptions. `show` turns the groups into a herbal form or into a western one, which also
 * serves infusions, opens `BaseMedicineAddPage` on it with a makeshift sheet, and turns the edited
 * form back into groups. The helpers below do the converting: `formOf` and `herbalFormOf` on the
 * way in, `herbsOf` on the way out. An answer is only built when the editor returns a form.
 */
import { assignPresent } from "@/common-base-module/merge";
import { UUIDGen } from "@/common-base-module/uuid";
import { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import { MedicineUsageInput, type MedicineUsageParams } from "@/outpatient/data/medicine/medicine-usage-params";
import {
  type ChinesePrescriptionProcessingInfoRsp,
  ChinesePrescriptionUsage,
  PrescriptionChineseForm,
  PrescriptionWesternForm,
  VendorInfo,
} from "@/outpatient/data/prescription/prescription-forms";
import { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { MedicineAddType } from "../../data/outpatient-constants";
import { createPrescriptionChineseForm, linesOf } from "../../utils/editor-forms";
import { linesOfForm } from "../../utils/sheet-forms";
import { takeProcess } from "../bloc/herbal-form";
import { BaseMedicineAddPage } from "./base-medicine-add-page";

/**
 * What a caller passes to `show`. The goods and their usages are in `medicineUsageParams`, and the
 * rest adjusts the editor around them.
 */
export interface MedicineAddPageProps {
  /** Without a `type` it is about herbs. */
  medicineUsageParams: MedicineUsageParams;
  /** whose goods are offered */
  searchClinicId?: string | undefined;
  departmentId?: string | undefined;
  /** how the herbs are processed */
  process?: ChinesePrescriptionProcessingInfoRsp | undefined;
  /** Hides the processing, for the cashier desk, which asks for it itself. */
  isHideProcessInfo?: boolean | undefined;
  isHideExpressInfo?: boolean | undefined;
  /** Whether the search field gets the focus. */
  showFocus?: boolean | undefined;
  /** Opens the editor for a caller with a draft. `answerOf` tells what would be answered for what is written there. */
  whileWriting?:
    | ((
        open: () => Promise<PrescriptionWesternForm | undefined>,
        answerOf: (written: PrescriptionWesternForm) => MedicineUsageInput,
      ) => Promise<PrescriptionWesternForm | undefined>)
    | undefined;
}

/** Opens the doctors' editor without a consultation sheet, for callers who only have goods and their usages. */
export const MedicineAddPage = {
  /** Answers the edited groups; nothing when the editor is left without a change. */
  async show(props: MedicineAddPageProps): Promise<MedicineUsageInput | undefined> {
    const { medicineUsageParams: params, departmentId, process, isHideProcessInfo, isHideExpressInfo } = props;
    const { title, patient, showAstCheck, ableChangePharmacyType, psychotropicNarcoticType } = params;
    const { western, infusion, chinese } = MedicineAddType;
    // Anything but western and infusion, a missing type included, is edited as herbs.
    const type = params.type === western || params.type === infusion ? params.type : chinese;
    const formDetail = type === chinese ? herbalFormOf(params.medicines, process) : formOf(params);
    // Neither of the two helpers sets this type, so it is put on the form here. The answer reads
    // it from the edited form.
    Object.assign(formDetail, { psychotropicNarcoticType });
    // A clinic named for the search goes before the one in the parameters.
    const clinicId = props.searchClinicId ?? params.clinicId;
    // Lives only as long as this call. `answerOf` reads the patient and the employee from this
    // same object, so what the editor writes on it reaches the caller.
    const sheet = Object.assign(new OutpatientInvoiceDetail(), { clinicId, departmentId, patient });
    // Is a function so that `whileWriting` can decide when the editor opens. Hiding the processing
    // also marks the editor as one for a sale. The line that gets the focus is found by the
    // `keyId` of the selected medicine.
    const open = () =>
      BaseMedicineAddPage.show({
        type,
        title,
        formDetail,
        showAstCheck,
        ableChangePharmacyType,
        outpatientSheetDetail: sheet,
        isHideProcessInfo,
        isHideExpressInfo,
        isSale: isHideProcessInfo,
        autoFocus: props.showFocus,
        hasCancelText: true,
        disableAddPrescription: false,
        currentFocusItem: linesOfForm(formDetail).find(({ keyId }) => keyId === params.selectMedicine?.keyId),
      });
    // The class of the form decides, and not `type`: a herbal form also answers its processing. It
    // can be called while the editor is still open, to see what a draft would give.
    const answerOf = (edited: PrescriptionWesternForm) =>
      new MedicineUsageInput({
        ...(edited instanceof PrescriptionChineseForm
          ? { medicines: herbsOf(edited), process: edited.processInfo }
          : { medicines: MedicineAddGroup.fromFormItems(edited.prescriptionFormItems) }),
        psychotropicNarcoticType: edited.psychotropicNarcoticType,
        pharmacyInfo: edited.pharmacyInfo,
        patient: sheet.patient,
        psychotropicNarcoticEmployee: sheet.psychotropicNarcoticEmployee,
      });
    // With `whileWriting`, the caller's function runs the editor, and the form it returns is the
    // one that is answered.
    const edited = await (props.whileWriting ? props.whileWriting(open, answerOf) : open());
    // Without a form the answer is `undefined`, and nothing is converted.
    return edited && answerOf(edited);
  },
};

/**
 * Builds the form for western medicines and infusions by putting the lines of all groups into one
 * list, in the order of the groups. Without groups the list is empty.
 */
function formOf({ type, medicines = [], pharmacyInfo }: MedicineUsageParams): PrescriptionWesternForm {
  const prescriptionFormItems = medicines.flatMap((group) => {
    const lines = linesOf(group);
    // An infusion's frequency and drip rate belong to the group, but the form has only lines. So
    // they are written onto each line, from which `fromFormItems` can make the groups again.
    if (type === MedicineAddType.infusion)
      for (const line of lines) group.infusionPrescriptionUsage?.fillPrescriptionInfusionFormItem(line);
    return lines;
  });
  // Without a pharmacy the fields are all `undefined`, and `titleOf` then keeps the plain title
  // because there is no name.
  const { no: pharmacyNo, name: pharmacyName, type: pharmacyType } = pharmacyInfo ?? {};
  const place = { pharmacyInfo, pharmacyNo, pharmacyName, pharmacyType };
  return Object.assign(new PrescriptionWesternForm(), { keyId: UUIDGen.generate(), prescriptionFormItems, ...place });
}

/**
 * Builds the herbal form. The order counts: first the lines, then the usage of the first group,
 * and last the processing, so that a `process` given by the caller is applied on top of what the
 * usage has filled in.
 */
function herbalFormOf(
  medicines: MedicineAddGroup[] = [],
  process?: ChinesePrescriptionProcessingInfoRsp,
): PrescriptionChineseForm {
  const form = createPrescriptionChineseForm(new MedicineUsageInput({ medicines })) ?? new PrescriptionChineseForm();
  // a formula without herbs has its usage and its pharmacy, too
  medicines[0]?.chinesePrescriptionUsage?.fillPrescriptionChineseForm(form);
  if (process) takeProcess(form, process);
  return form;
}

/**
 * The reverse of `herbalFormOf`. The usage and the pharmacy belong to the whole form, so each
 * group gets them, and all groups share the same two objects.
 */
function herbsOf(form: PrescriptionChineseForm): MedicineAddGroup[] {
  const { vendor, vendorInfo } = form;
  const usage = { chinesePrescriptionUsage: ChinesePrescriptionUsage.fromPrescriptionForm(form) };
  // Merges `vendor` and then `vendorInfo` into a new object, so neither of the form's own is
  // changed. Without a vendor this is `undefined`, which `Object.assign` skips, and the groups get
  // no vendor from here.
  const pharmacy = vendor && { vendor: assignPresent(new VendorInfo(), vendor, vendorInfo) };
  return MedicineAddGroup.fromFormItems(form.prescriptionFormItems).map((group) =>
    Object.assign(group, usage, pharmacy),
  );
}
