import type { PatientOrderLockDetail } from "@/base-business/online-message/patient-order-lock";
import type { Employee } from "@/data/employee";
import type { InventoryClinicConfig } from "@/data/goods/inventory-clinic-config";
import type { PharmacyConfig } from "@/data/settings/config-records";
import { isOn } from "@/data/settings/switches";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import type { DispensingSheet } from "../../data/dispensing-sheet";
import type { DrugOperationRecord } from "../../data/operation-records";
import { AuditedStatus, CompoundedStatus, DrugDispensingDisabledStatus } from "../../data/pharmacy-codes";
import { partsOf } from "./dispensing-choice";

/** What the page of a dispensing sheet shows. Handlers change it in place and publish copies. */
export class State {
  /** shared by all copies, and changed in place */
  invoiceDetail?: DispensingSheet;
  /** whether the first sheet is still loading */
  loading = true;
  loadError?: unknown;
  /** all dispensing sheets of the visit, including this one */
  orderSheets: readonly DispensingSheet[] = [];
  operationRecords: readonly DrugOperationRecord[] = [];
  /** Whether the list of operations is shown. */
  operationRecordsSelected = false;
  /** the lock of an employee who refunds the patient's money */
  refundLock?: PatientOrderLockDetail | undefined;

  pharmacyConfig?: PharmacyConfig | undefined;
  pharmacyInfoConfig?: InventoryClinicConfig | undefined;
  employeesMeConfig?: EmployeesMeConfig | undefined;
  /** the employees who may hand out medicines */
  drugDoctorList: readonly Employee[] = [];
  selectDispenser: readonly Employee[] = [];

  clone(): State {
    return this.copyTo(new State());
  }

  copyTo<S extends State>(target: S): S {
    return Object.assign(target, this);
  }

  /** Whether another system dispenses the sheet. */
  get disableDispensing(): boolean {
    return this.invoiceDetail?.disabledStatus === DrugDispensingDisabledStatus.DISPENSE_BY_OPENAPI;
  }
  /** Whether only a part was handed out so far. */
  get isPartDispensing(): boolean {
    const items = this.invoiceDetail?.dispensingForms?.flatMap((form) => form.dispensingFormItems ?? []) ?? [];
    return !!this.invoiceDetail?.isWaiting && items.flatMap(partsOf).some(({ canRefund }) => canRefund);
  }
  /** Whether herbs can only be returned in whole doses, with all herbs of the prescription. */
  get isDoseRefundType(): boolean {
    const type = this.invoiceDetail?.chineseMedicineUndispenseType;
    return (type === 0 || type === 2) && !this.isPartDispensing;
  }
  get canEditPage(): boolean {
    const { invoiceDetail: sheet } = this;
    return !sheet?.isUnDispensed && !sheet?.isCanceled && !this.disableDispensing;
  }
  /** Whether everything has to be handed out together. */
  get isWholeSheetOperateEnabled(): boolean {
    return isOn(this.pharmacyConfig?.showWholeSheetOperateEnable);
  }
  /** Whether lines can be selected and their quantities changed. */
  get canChoose(): boolean {
    return !!this.invoiceDetail?.isWaiting && this.canEditPage && !this.isWholeSheetOperateEnabled;
  }

  get showTotalPrice(): boolean {
    return (this.pharmacyConfig?.showPriceType ?? 0) > 0;
  }
  get showSinglePrice(): boolean {
    return (this.pharmacyConfig?.showPriceType ?? 0) > 1;
  }
  get canSeePatientHistory(): boolean {
    return isOn(this.employeesMeConfig?.employeeDataPermission?.pharmacy?.isCanSeePatientHistory);
  }

  get orderIsLocking(): boolean {
    return !!this.refundLock;
  }
  /** Tells who is refunding the patient's money, so that medicines can only be returned. Empty if nobody is. */
  get lockHint(): string {
    return this.refundLock ? `${this.refundLock.employeeName || "收费员"}正在退费，暂时只能退药` : "";
  }

  /** Tells which check is missing before medicines can be handed out. Empty if none is. */
  get checkHint(): string {
    const { auditedStatus, compoundedStatus, pharmacyNo } = this.invoiceDetail ?? {};
    if (!this.forceOpenAuditAndCompound(pharmacyNo)) return "";
    if (auditedStatus === AuditedStatus.wait) return "处方还未审核，请先审方";
    return compoundedStatus === CompoundedStatus.wait ? "处方还未调配，请先调配" : "";
  }

  /** Whether this pharmacy audits and prepares prescriptions as separate steps. */
  forceOpenAuditAndCompound(pharmacyNo: number | undefined): boolean {
    const pharmacy = this.pharmacyInfoConfig?.pharmacyList?.find(({ no }) => no === pharmacyNo);
    const { externalPharmacyConfig: config } = pharmacy ?? {};
    return !!pharmacy && (!config || isOn(config.forceOpenAuditAndCompound));
  }
}

/** Published when the page is to show its last section. */
export class ScrollToFocusItemState extends State {
  static fromState(state: State): ScrollToFocusItemState {
    return state.copyTo(new ScrollToFocusItemState());
  }
}
