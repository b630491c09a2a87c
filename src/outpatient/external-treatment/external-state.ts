import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { type InventoryClinicConfig, sellsWithoutStock } from "@/data/goods/inventory-clinic-config";
import { add, multiply } from "@/data/goods/quantities";
import { UsageTypeOptions } from "@/data/medicine/external-treatment";
import { type EmployeesMeConfig, seesLinePrices, seesSums } from "@/user-center/employees-me-config";
import type { PrescriptionExternalForm, PrescriptionFormItem } from "../data/prescription/prescription-forms";
import type { AcupunctureNode } from "../data/reference/cdss-records";
import type { HerbSearchState } from "../prescription-editor/bloc/herb-search";

/** What the field at the lower end of the page looks for. */
export enum SearchMode {
  /** the next treatment */
  goods,
  acuPoints,
  /** herbs for a plaster */
  chineseMedicine,
}

const notChosen = "选择类别";

export class State implements HerbSearchState {
  pharmacyInfoConfig: InventoryClinicConfig | undefined;
  employeesMeConfig: EmployeesMeConfig | undefined;

  searchMode = SearchMode.goods;
  keyword = "";
  loading = false;
  loadError?: unknown;
  searchInfo: GoodsInfo[] = [];
  searchListNoStock: GoodsInfo[] = [];
  searchAcuPointsList: AcupunctureNode[] = [];

  /** to which found points and herbs are added */
  currentFocusItem: PrescriptionFormItem | undefined;
  calculateFailed?: unknown;
  /** Whether points and herbs are listed in one column instead of two. */
  arrangement = false;

  constructor(readonly formDetail: PrescriptionExternalForm) {}

  clone(): State {
    return this.copyTo(new State(this.formDetail));
  }

  copyTo<S extends State>(other: S): S {
    return Object.assign(other, this);
  }

  get items(): PrescriptionFormItem[] {
    return this.formDetail.prescriptionFormItems ?? [];
  }

  /** The kind of herbs to search for, given by the plaster's type. */
  get searchSpecType(): ChineseMedicineSpecType {
    return ChineseMedicineSpecType.typeFromName(this.formDetail.specification);
  }

  private get usageType() {
    return UsageTypeOptions.find(({ value }) => value === this.formDetail.usageType);
  }
  get usageTypeDisplay(): string {
    return this.usageType?.label ?? notChosen;
  }
  get usageSubTypeDisplay(): string {
    return this.usageType?.children.find(({ value }) => value === this.formDetail.usageSubType)?.label ?? notChosen;
  }

  /** 贴敷-现配贴 */
  get title(): string {
    const { usageType } = this;
    return usageType?.children.length ? `${usageType.label}-${this.usageSubTypeDisplay}` : this.usageTypeDisplay;
  }

  get totalPrice(): number {
    return add(...this.items.map((item) => this.priceOf(item)));
  }

  /** The service's price or, until it has answered, that of the goods. */
  priceOf({ unit, unitCount, totalPrice, goodsInfo }: PrescriptionFormItem): number {
    if (!unit || unitCount === undefined) return 0;
    return totalPrice ?? multiply(unitCount, goodsInfo?.unitPriceWithUnit(unit));
  }

  get showTotalPrice(): boolean {
    return seesSums(this.employeesMeConfig);
  }
  get showItemPrice(): boolean {
    return seesLinePrices(this.employeesMeConfig);
  }

  /** Whether goods that are out of stock can be prescribed. */
  get canCheckWithoutStock(): boolean {
    return sellsWithoutStock(this.pharmacyInfoConfig);
  }
}

/** Published when the line in use is to be brought into view. */
export class ScrollToViewState extends State {
  static fromState(state: State): ScrollToViewState {
    return state.copyTo(new ScrollToViewState(state.formDetail));
  }
}
