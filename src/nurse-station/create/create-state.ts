import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { BaseLoadingState } from "@/bloc/base-loading-state";
import { ChargeSourceFormType } from "@/charge/data/charge-codes";
import type { ChargeFormItem } from "@/charge/data/charge-records";
import { GoodsType } from "@/data/goods/goods-types";
import { add } from "@/data/goods/quantities";
import type { Patient } from "@/data/patient/patient";
import type { NurseStationConfig } from "@/data/settings/config-records";
import { isOn } from "@/data/settings/switches";
import type { ClinicEmployeesInfo } from "@/outpatient/data/employee-profile";
import type { AntimicrobialDrugConfig } from "@/outpatient/data/medicine/antimicrobial-drugs";
import type {
  RegistrationChargeInvoiceDetailData,
  RegistrationFormItem,
} from "@/registration/data/registration-records";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import { userCenter } from "@/user-center/user-center";
import { executeSheetCanModified, itemsOf } from "../execute-sheet/execute-rules";

export interface CreateOptions {
  /** id of a sheet on the service; used instead of `draftId` if both are given */
  chargeSheetId?: string | undefined;
  /** id of a sheet that was begun on this device */
  draftId?: string | undefined;
  patient?: Patient | undefined;
  /** the therapy appointment for which the sheet is written */
  registrationId?: string | undefined;
  registrationDetail?: RegistrationFormItem | undefined;
}

const namesOf = (names: (string | undefined)[]): string => [...new Set(names)].filter(Boolean).join("、");

export class State extends BaseLoadingState {
  /** shared by all states, and changed in place */
  detailData: RegistrationChargeInvoiceDetailData | undefined;
  /** false if the sheet is already on the service */
  isEditDraft = true;
  /** Whether the draft isn't stored on the device yet. */
  newLocalDraft = false;
  hasChanged = false;
  /** Whether the picker opens again after the quantity of a new item was typed. */
  needContinueAddMedicine = false;
  calculating = false;
  calculateError: unknown;
  /** Whether missing fields are marked, which starts when the nurse tries to finish. */
  showErrorHint = false;
  submitting = false;
  /** Whether a colleague has changed, charged or carried out the sheet since it was loaded. */
  isOutdated = false;
  /** the line whose quantity is being typed; its row gets the focus and is scrolled into view */
  currentFocusItem: ChargeFormItem | undefined;
  /** the number of the patient's visits */
  diagnoseCount: number | undefined;

  nurseStationConfig: NurseStationConfig | undefined;
  antimicrobialDrugConfig: AntimicrobialDrugConfig | undefined;
  currentDoctorDetailInfo: ClinicEmployeesInfo | undefined;
  employeesMeConfig: EmployeesMeConfig | undefined;

  clone(): State {
    return Object.assign(new State(), this);
  }

  get items(): ChargeFormItem[] {
    return itemsOf(this.detailData);
  }

  /** Whether another patient can be chosen, which isn't possible for a sheet with a visit or an appointment. */
  get patientSwitchable(): boolean {
    return !this.detailData?.patientOrderId && !this.detailData?.registrationId__;
  }

  get executeSheetCanDelete(): boolean {
    return !!this.detailData && (this.isEditDraft ? !this.newLocalDraft : executeSheetCanModified(this.detailData));
  }

  get canViewDiagnoseHistory(): boolean {
    return isOn(this.employeesMeConfig?.employeeDataPermission?.nurse?.medicalHistory);
  }

  /** The levels of antibiotics that the sheet's doctor may order; nothing where the clinic sets no limits. */
  get allowAntibioticList(): number[] | undefined {
    const { practiceInfo } = this.currentDoctorDetailInfo?.chainInfo ?? {};
    return this.antimicrobialDrugConfig?.checkDoctorUseAntimicrobialTypes(practiceInfo);
  }

  get canOpenItemGoodsTypes(): GoodsType[] {
    const { canOpenGoodsTypes: extras = [] } = this.nurseStationConfig ?? {};
    const { isNormalHospital, isOphthalmologyClinic } = userCenter.clinic ?? {};
    return [
      ...[GoodsType.examination, GoodsType.treatment],
      ...(isNormalHospital ? [] : [GoodsType.otherGoods49]),
      GoodsType.package,
      ...(isOphthalmologyClinic ? [GoodsType.glasses] : []),
      ...(extras.includes(1) ? [GoodsType.medicine] : []),
      ...(extras.includes(2) ? [GoodsType.goods, GoodsType.material] : []),
    ];
  }

  get projectAmountStatisticsStr(): string {
    const amount = add(...(this.detailData?.chargeForms ?? []).map(({ totalPrice }) => totalPrice));
    return `${this.items.length}项，${KIVUtils.formatAmount(amount)}`;
  }

  /** the lines whose doctor and nurse can be chosen */
  get treatmentChargeForm(): ChargeFormItem[] {
    return [ChargeSourceFormType.treatment, ChargeSourceFormType.package]
      .flatMap((type) => this.detailData?.getFilterChargeForm(type) ?? [])
      .flatMap(({ chargeFormItems = [] }) => chargeFormItems);
  }
  get doctorDisplayStr(): string {
    return namesOf(this.treatmentChargeForm.map(({ doctorName }) => doctorName));
  }
  get nurseDisplayStr(): string {
    return namesOf(this.treatmentChargeForm.map(({ nurseName }) => nurseName));
  }
}
