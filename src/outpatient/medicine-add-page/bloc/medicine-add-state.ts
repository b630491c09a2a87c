import { DispensingFormItemsSourceItemType } from "@/charge/data/charge-codes";
import type { Completer } from "@/common-base-module/async";
import type { PsychotropicNarcoticTypeEnum } from "@/data/clinical-codes";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType, PharmacyType } from "@/data/goods/goods-types";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { add, multiply } from "@/data/goods/quantities";
import type { WesternMedicineConfig } from "@/data/medicine/usage-config";
import type { Patient, PsychotropicNarcoticEmployee } from "@/data/patient/patient";
import { OutpatientDataPermissionGoodsPriceType } from "@/data/settings/setting-codes";
import { isOn } from "@/data/settings/switches";
import type { InventoryClinicConfig } from "@/inventory/data/inventory-clinic-config";
import type { EmployeesMeConfig } from "@/user-center/employees-me-config";
import type { ClinicAirPharmacyConfig, ClinicVirtualPharmacyConfig } from "@/user-center/pharmacy-settings";
import type { MedicineAddGroup, MedicineUsage } from "../../data/medicine-usage-params";
import { selfProvidedRemark } from "../../data/outpatient-codes";
import { MedicineAddType } from "../../data/outpatient-constants";
import type { ChinesePrescriptionProcessingInfoRsp, ChinesePrescriptionUsage } from "../../data/prescription-forms";

/**
 * The prescription that is being edited, as groups of goods with their usages: an infusion each, or the lines of a numbered
 * western group, or all herbs in one. Handlers change the state in place and publish copies.
 */
export class State {
  /** absent until the editor has started */
  medicineType?: MedicineAddType;
  groups: MedicineAddGroup[] = [];
  psychotropicNarcoticType?: PsychotropicNarcoticTypeEnum | undefined;
  patient?: Patient | undefined;
  /** who fetches controlled medicines */
  psychotropicNarcoticEmployee?: PsychotropicNarcoticEmployee | undefined;
  /** the pharmacy that was chosen for the whole prescription */
  selectPharmacyInfo?: PharmacyListItem | undefined;
  /** how the herbs are processed */
  process?: ChinesePrescriptionProcessingInfoRsp | undefined;

  // the search for herbs
  keyword = "";
  /** pieces or granules, whatever the prescription is made of */
  searchSpecType = ChineseMedicineSpecType.chinesePiece;
  loading = false;
  loadError?: unknown;
  searchInfo: GoodsInfo[] = [];
  searchListNoStock: GoodsInfo[] = [];

  currentFocusGroup?: MedicineAddGroup | undefined;
  currentFocusItem?: GoodsInfo | undefined;
  /** Asks the focused line to take the input focus. The view that does resolves it; a finished one asks for nothing. */
  pendingActiveFocusItem?: Completer | undefined;

  /** herbs in two columns */
  arrangement = true;
  /** western lines are being put into groups */
  isEditGroup = false;

  /** The prices are being worked out. */
  calculating = false;
  /** The prices shown are older than the prescription. */
  calculateFailed?: unknown;

  pharmacyInfoConfig?: InventoryClinicConfig | undefined;
  westernMedicineConfig?: WesternMedicineConfig;
  employeesMeConfig?: EmployeesMeConfig | undefined;
  airPharmacyConfig?: ClinicAirPharmacyConfig | undefined;
  virtualPharmacyConfig?: ClinicVirtualPharmacyConfig | undefined;

  clone(): State {
    return this.copyTo(new State());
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

  get chinesePrescriptionUsage(): ChinesePrescriptionUsage | undefined {
    return this.groups[0]?.chinesePrescriptionUsage;
  }

  get chineseMedicineSpecType(): ChineseMedicineSpecType {
    return this.chinesePrescriptionUsage?.specificationType ?? ChineseMedicineSpecType.chinesePiece;
  }

  /** What the search tells apart: any other pharmacy has its stock with the clinic. */
  get pharmacy(): PharmacyType {
    const type = this.chinesePrescriptionUsage?.pharmacyType;
    return type === PharmacyType.air || type === PharmacyType.virtual ? type : PharmacyType.normal;
  }

  // ------------------------------------------------------------ what the employee and the clinic may do

  get showGoodPrice(): boolean {
    return this.goodsPricePermission === OutpatientDataPermissionGoodsPriceType.allowedAll;
  }

  get showTotalPrice(): boolean {
    return this.goodsPricePermission !== OutpatientDataPermissionGoodsPriceType.notAllowed;
  }

  private get goodsPricePermission(): OutpatientDataPermissionGoodsPriceType | undefined {
    return this.employeesMeConfig?.employeeDataPermission?.outpatient?.goodsPrice;
  }

  get ableUseAirPharmacy(): boolean {
    return isOn(this.virtualPharmacyConfig?.isVirtualPharmacyOpen) || !!this.airPharmacyConfig?.canUseAirPharmacy;
  }

  // ------------------------------------------------------------ counts and prices

  get totalCount(): number {
    return this.groups.reduce((count, { selectedMedicines }) => count + selectedMedicines.length, 0);
  }

  /** With what was bargained, for all doses, and with what an outside pharmacy asks for its work. */
  get totalPrice(): number {
    const lines = this.groups.flatMap((group) => group.selectedMedicines.map((goods) => this.priceOf(group, goods)));
    const { processPrice, ingredientPrice } = this.groups[0]?.vendor ?? {};
    return add(...lines, processPrice, ingredientPrice);
  }

  /** What a line costs, for all doses. What the patient brings costs nothing. */
  priceOf(group: MedicineAddGroup, goods: GoodsInfo): number {
    const usage = group.inputUsages.get(goods);
    if (!usage || usage.unitCount == null || !usage.unit || isSelfProvided(usage)) return 0;
    return usage.expectedTotalPrice ?? usage.totalPrice ?? regularPriceOf(group, goods);
  }

  // ------------------------------------------------------------ focus

  isSelect(group: MedicineAddGroup, goods: GoodsInfo): boolean {
    return this.currentFocusGroup === group && goods.equals(this.currentFocusItem);
  }
}

/** Published when the focused line is to be brought into view. */
export class ScrollToFocusItemState extends State {
  static fromState(state: State): ScrollToFocusItemState {
    return state.copyTo(new ScrollToFocusItemState());
  }
}

/** Before any bargaining, as far as this device knows it. */
export function regularPriceOf(group: MedicineAddGroup, goods: GoodsInfo): number {
  const { unit, unitCount } = group.inputUsages.get(goods) ?? {};
  return multiply(unitCount, goods.unitPriceWithUnit(unit), group.chinesePrescriptionUsage?.count || 1);
}

/** Marked so by the doctor, or remarked as such. */
export function isSelfProvided({ specialRequirement, selfProvidedStatus }: MedicineUsage): boolean {
  return (
    specialRequirement?.name === selfProvidedRemark || selfProvidedStatus === DispensingFormItemsSourceItemType.noCharge
  );
}
