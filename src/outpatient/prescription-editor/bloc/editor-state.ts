import { type Bargainer, canDoctorBargainItems } from "@/charge/data/bargaining";
import { maxGroupId } from "@/charge/data/charge-codes";
import type { Completer } from "@/common-base-module/async";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import { type InventoryClinicConfig, sellsWithoutStock } from "@/data/goods/inventory-clinic-config";
import { PharmacyListItem } from "@/data/goods/pharmacy";
import { add, multiply } from "@/data/goods/quantities";
import { dispensedOf } from "@/data/medicine/herb-amount";
import type { WesternMedicineConfig } from "@/data/medicine/usage-config";
import { isNotZero, isOn } from "@/data/settings/switches";
import {
  type InfusionPrescriptionUsage,
  PrescriptionChineseForm,
  type PrescriptionFormItem,
  type PrescriptionWesternForm,
} from "@/outpatient/data/prescription/prescription-forms";
import type { OutpatientUsageConfig } from "@/outpatient/data/reference/reference-agent";
import { type EmployeesMeConfig, seesLinePrices, seesSums } from "@/user-center/employees-me-config";
import type { ClinicAirPharmacyConfig, ClinicVirtualPharmacyConfig } from "@/user-center/pharmacy-settings";
import { userCenter } from "@/user-center/user-center";
import type { OutpatientInvoiceDetail } from "../../data/consultation-sheet";
import { MedicineAddType } from "../../data/outpatient-constants";
import { groupOf } from "../../utils/line-groups";
import { parcelFeeOf } from "../../utils/sheet-forms";

/** The prescription that is being edited. Handlers change the form and its lines in place and publish copies of the state. */
export class State {
  /** absent until the editor has started */
  formDetail?: PrescriptionWesternForm;
  /** the sheet to which the form belongs */
  outpatientSheetDetail?: OutpatientInvoiceDetail;
  /** by group number; an infusion is there before its first line */
  infusionFormUsageGroup = new Map<number, InfusionPrescriptionUsage>();

  // the search for herbs
  keyword = "";
  /** pieces or granules, whatever the prescription is made of */
  searchSpecType = ChineseMedicineSpecType.chinesePiece;
  loading = false;
  loadError?: unknown;
  searchInfo: GoodsInfo[] = [];
  searchListNoStock: GoodsInfo[] = [];

  currentFocusItem?: PrescriptionFormItem | undefined;
  /**
   * Asks the focused line's cell to take the input focus. The cell then completes it. A completed one has no effect.
   */
  pendingActiveFocusItem?: Completer | undefined;

  /** whether herbs are shown in two columns */
  arrangement = true;
  /** whether western lines are being put into groups */
  isEditGroup = false;

  /** Whether prices are being calculated. */
  calculating = false;
  /** Set if the last calculation has failed, so that the prices are out of date. */
  calculateFailed?: unknown;

  usageConfig?: OutpatientUsageConfig | undefined;
  pharmacyInfoConfig?: InventoryClinicConfig | undefined;
  westernMedicineConfig?: WesternMedicineConfig;
  employeesMeConfig?: EmployeesMeConfig | undefined;
  bargainer?: Bargainer | undefined;
  airPharmacyConfig?: ClinicAirPharmacyConfig | undefined;
  virtualPharmacyConfig?: ClinicVirtualPharmacyConfig | undefined;

  constructor(readonly medicineType: MedicineAddType) {}

  clone(): State {
    return this.copyTo(new State(this.medicineType));
  }

  copyTo<S extends State>(other: S): S {
    return Object.assign(other, this);
  }

  get isWesternPrescription(): boolean {
    return this.medicineType === MedicineAddType.western;
  }
  get isInfusionPrescription(): boolean {
    return this.medicineType === MedicineAddType.infusion;
  }
  get isChinesePrescription(): boolean {
    return this.medicineType === MedicineAddType.chinese;
  }

  // ------------------------------------------------------------ the herbal prescription

  get chineseForm(): PrescriptionChineseForm | undefined {
    return this.formDetail instanceof PrescriptionChineseForm ? this.formDetail : undefined;
  }

  get chineseMedicineSpecType(): ChineseMedicineSpecType {
    return ChineseMedicineSpecType.typeFromName(this.formDetail?.specification);
  }

  /** Western medicines and infusions have no doses. */
  get doseCount(): number {
    return this.chineseForm?.doseCount ?? 1;
  }

  /** Whether pieces and granules can be mixed, which only the clinic's own pharmacies do, and not in every clinic. */
  get canSearchOtherSpec(): boolean {
    const { chinesePrescriptionSupportMix } = this.usageConfig ?? {};
    return this.pharmacyType === PharmacyType.normal && isNotZero(chinesePrescriptionSupportMix, 1);
  }

  /** Whether granules can be counted as the herbs that they replace. */
  get canCountAsHerbs(): boolean {
    const isGranule = this.chineseMedicineSpecType === ChineseMedicineSpecType.chineseGranule;
    return userCenter.enableEqCoefficient && isGranule && this.pharmacyType === PharmacyType.normal;
  }

  // ------------------------------------------------------------ pharmacies

  get pharmacyType(): PharmacyType {
    return this.formDetail?.pharmacyType ?? PharmacyType.normal;
  }

  get selectPharmacyInfo(): PharmacyListItem | undefined {
    const { pharmacyInfo, pharmacyNo: no, pharmacyName: name, pharmacyType: type } = this.formDetail ?? {};
    return pharmacyInfo ?? (no === undefined ? undefined : Object.assign(new PharmacyListItem(), { no, name, type }));
  }
  set selectPharmacyInfo(pharmacyInfo: PharmacyListItem | undefined) {
    const { no: pharmacyNo, name: pharmacyName, type: pharmacyType } = pharmacyInfo ?? {};
    if (this.formDetail) Object.assign(this.formDetail, { pharmacyInfo, pharmacyNo, pharmacyName, pharmacyType });
  }

  get ableUseAirPharmacy(): boolean {
    return isOn(this.virtualPharmacyConfig?.isVirtualPharmacyOpen) || !!this.airPharmacyConfig?.canUseAirPharmacy;
  }

  /** Whether partner drugstores can dispense it. Medicines from online consultations are always sent by the clinic. */
  get isOpenCoClinic(): boolean {
    const hasPartners = !!this.pharmacyInfoConfig?.filterCoClinicNormalPharmacyList.length;
    return hasPartners && !isOn(this.outpatientSheetDetail?.isOnline);
  }

  /** Whether goods that are out of stock can be prescribed. The stock of other pharmacies is never checked. */
  get canCheckWithoutStock(): boolean {
    const isOwnPharmacy = this.pharmacyType === PharmacyType.normal;
    return sellsWithoutStock(this.pharmacyInfoConfig) || !isOwnPharmacy;
  }

  /** Whether there are batches to show. Other pharmacies don't tell theirs. */
  get hasBatches(): boolean {
    return this.pharmacyType === PharmacyType.normal && this.items.some(({ isSelfProvided }) => !isSelfProvided);
  }

  // ------------------------------------------------------------ lines and groups

  /** In the order in which they are shown. */
  get items(): PrescriptionFormItem[] {
    return this.formDetail?.prescriptionFormItems ?? [];
  }

  get totalCount(): number {
    return this.items.length;
  }

  /** Without a number, returns the lines that belong to no group. */
  getPrescriptionItemListWithGroupId(groupId = maxGroupId): PrescriptionFormItem[] {
    return this.items.filter((item) => groupOf(item) === groupId);
  }

  /** Sorts the lines by group number. Lines without a group come last. */
  computedPrescriptionItemListSort(): void {
    if (this.formDetail)
      this.formDetail.prescriptionFormItems = this.items.toSorted((one, other) => groupOf(one) - groupOf(other));
  }

  // ------------------------------------------------------------ prices

  get showGoodPrice(): boolean {
    return seesLinePrices(this.employeesMeConfig);
  }

  get showTotalPrice(): boolean {
    return seesSums(this.employeesMeConfig);
  }

  /** Whether the doctor may request another price for a line. */
  get canBargain(): boolean {
    return this.showGoodPrice && !!this.bargainer && canDoctorBargainItems(this.bargainer);
  }

  /** The price of all doses, including an outside pharmacy's fees. */
  get totalPrice(): number {
    const { chineseForm: form } = this;
    return add(this.medicinePrice, form?.processPrice, form?.ingredientPrice, form && parcelFeeOf(form));
  }

  get medicinePrice(): number {
    return add(...this.items.map((item) => this.priceOf(item)));
  }

  /** The service's price or, until it has answered, that of the goods. What the patient brings costs nothing. */
  priceOf(item: PrescriptionFormItem): number {
    const { unit, fractionPrice, goodsInfo, isSelfProvided, totalPrice = item.expectedTotalPrice } = item;
    const unitCount = dispensedOf(item);
    if (unit == null || unitCount == null || isSelfProvided) return 0;
    return totalPrice ?? add(multiply(unitCount, goodsInfo?.unitPriceWithUnit(unit), this.doseCount), fractionPrice);
  }
}

/** Published when the focused line is to be brought into view. */
export class ScrollToFocusItemState extends State {
  static fromState(state: State): ScrollToFocusItemState {
    return state.copyTo(new ScrollToFocusItemState(state.medicineType));
  }
}
