import { type Bargainer, canDoctorBargainItems } from "@/charge/data/bargaining";
import type { Completer } from "@/common-base-module/async";
import type { GoodsPage } from "@/data/goods/found-goods-pages";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { type InventoryClinicConfig, sellsWithoutStock } from "@/data/goods/inventory-clinic-config";
import { add, multiply } from "@/data/goods/quantities";
import { TreatmentUsageMethod } from "@/data/medical-record/field-config";
import { MedicineAddGroup } from "@/outpatient/data/medicine/medicine-add-group";
import type { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage";
import { type EmployeesMeConfig, seesLinePrices, seesSums } from "@/user-center/employees-me-config";
import type { MedicineAddType } from "../../data/outpatient-constants";
import { isCarriedOut } from "./product-usage";

/** The number of results on one page. */
export const pageSize = 30;

const nobodyInParticular = "不指定";

/** The products that are being edited. Handlers change them in place and publish copies of the state. */
export class State {
  /** the category that is searched; absent until the editor has started */
  medicineType?: MedicineAddType;
  group = new MedicineAddGroup();

  keyword = "";
  /** Whether the search field is in use. */
  searchFocus = false;
  loading = false;
  loadError?: unknown;
  /** what was found so far */
  searchList: GoodsInfo[] = [];
  lastSearchRsp?: GoodsPage | undefined;

  currentFocusItem?: GoodsInfo | undefined;
  /** Asks the focused card to take the input focus. The card then completes it. A completed one has no effect. */
  pendingActiveFocusItem?: Completer | undefined;

  /** Whether prices are being calculated. */
  calculating = false;
  /** Set if the last calculation has failed, so that the prices are out of date. */
  calculateFailed?: unknown;

  pharmacyInfoConfig?: InventoryClinicConfig | undefined;
  employeesMeConfig?: EmployeesMeConfig | undefined;
  bargainer?: Bargainer | undefined;
  /** what a doctor fills in for a treatment */
  usageMethod = TreatmentUsageMethod.NoUsage;

  clone(): State {
    return this.copyTo(new State());
  }

  copyTo<S extends State>(other: S): S {
    return Object.assign(other, this);
  }

  get products(): GoodsInfo[] {
    return this.group.selectedMedicines;
  }

  usageOf(goods: GoodsInfo): MedicineUsage | undefined {
    return this.group.inputUsages.get(goods);
  }

  private get usages(): MedicineUsage[] {
    return this.products.flatMap((goods) => this.usageOf(goods) ?? []);
  }

  get productCount(): number {
    return this.products.length;
  }

  // ------------------------------------------------------------ search

  get isInSearchMode(): boolean {
    return this.searchFocus || this.keyword !== "";
  }

  get hasMore(): boolean {
    if (!this.lastSearchRsp) return true;
    const { list = [], offset = 0, total = 0 } = this.lastSearchRsp;
    return list.length === pageSize && offset + list.length < total;
  }

  /** Whether goods that are out of stock can be ordered. */
  get canCheckWithoutStock(): boolean {
    return sellsWithoutStock(this.pharmacyInfoConfig);
  }

  // ------------------------------------------------------------ prices

  get showGoodPrice(): boolean {
    return seesLinePrices(this.employeesMeConfig);
  }

  get showTotalPrice(): boolean {
    return seesSums(this.employeesMeConfig);
  }

  get canBargain(): boolean {
    return this.showGoodPrice && !!this.bargainer && canDoctorBargainItems(this.bargainer);
  }

  /** The calculated price; the catalogue's until the service has answered. */
  get totalPrice(): number {
    return add(...this.products.map((goods) => this.priceOf(goods)));
  }

  priceOf(goods: GoodsInfo): number {
    const { unit, unitCount, expectedTotalPrice, totalPrice } = this.usageOf(goods) ?? {};
    if (!unit || unitCount == null) return 0;
    return expectedTotalPrice ?? totalPrice ?? multiply(unitCount, goods.unitPriceWithUnit(unit));
  }

  // ------------------------------------------------------------ who carries the products out

  get carriedOut(): GoodsInfo[] {
    return this.products.filter(isCarriedOut);
  }

  get doctorDisplayStr(): string {
    return peopleText(this.usages.map(({ doctorId, doctorName }) => [doctorId, doctorName]));
  }

  get nurseDisplayStr(): string {
    return peopleText(this.usages.map(({ nurseId, nurseName }) => [nurseId, nurseName]));
  }
}

/** The names without repetition, in the order of the products. */
function peopleText(people: [id: string | undefined, name: string | undefined][]): string {
  const names = people.flatMap(([id, name]) => [name, id === "" && nobodyInParticular]);
  return [...new Set(names.filter(Boolean))].join("、");
}

/** Published when the focused product is to be brought into view. */
export class ScrollToFocusItemState extends State {
  static fromState(state: State): ScrollToFocusItemState {
    return state.copyTo(new ScrollToFocusItemState());
  }
}
