/*
 * Shows the goods in stock as a paged list with search, filters, scanning and a line of totals.
 * What the user does goes to the bloc as a request, and the title, icons, rows and totals are
 * drawn from the bloc's current state. Typed text takes a detour through a subject that waits for
 * a pause. The filter object is shared: it shapes the first query and is then handed to the search
 * bar, whose selection comes back to the bloc.
 */
import type { ReactNode } from "react";
import { debounceTime, distinctUntilChanged, Subject } from "rxjs";
import { AppBarIcon } from "@/base-ui/buttons/app-bar-icon";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { openLate } from "@/base-ui/toast/load-to-open";
import { Toast } from "@/base-ui/toast/toast";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { SearchBarWithFilter } from "@/base-ui/widgets/search/search-bar-with-filter";
import type { GoodsInventoryInfo } from "@/data/goods/goods-inventory-info";
import { PharmacyType } from "@/data/goods/goods-types";
import type { WarnType } from "@/data/goods/stock-codes";
import { Colors } from "@/theme/colors";
import { userCenter } from "@/user-center/user-center";
import { InventoryModuleQLSummaryDisplay, TitleWithPlace } from "../../orders/list/list-bars";
import { canCreateGoods } from "../archive/archive-rights";
import { goodsWord } from "../goods-word";
import { goodsQueryOf, InventoryMedicineListPageFilters } from "./inventory-medicine-filters";
import { InventoryMedicineItemView } from "./inventory-medicine-item-view";
import { InventoryMedicineListBloc } from "./inventory-medicine-list-bloc";

interface Props {
  /** If set, the list begins with goods that have this warning. */
  warnType?: WarnType | undefined;
  /** the clinic whose stock a head office wants to see; undefined means the whole chain */
  clinicId?: string | undefined;
}

/** All goods of the clinic, with what is left of them. */
export class InventoryMedicineListPage extends BaseBlocPage<InventoryMedicineListBloc, Props> {
  /**
   * Set right after `super(props)` and before the rest of the constructor, so `this.props` is
   * ready here and the constructor can already read the filters. The search bar gets the same
   * object, so it starts with the warning that the first query uses.
   */
  private readonly filters = new InventoryMedicineListPageFilters(this.props.warnType);
  /**
   * Carries the trimmed text of the search bar to the subscription made in `componentDidMount`.
   */
  private readonly typed = new Subject<string>();

  constructor(props: Props) {
    super(props);
    const { clinicId } = props;
    // The bloc begins to load in its own constructor, so the warning and the clinic have to be in
    // this first query. Without a clinic the key is left out altogether.
    this.bloc = new InventoryMedicineListBloc({ ...goodsQueryOf(this.filters), ...(clinicId && { clinicId }) });
  }

  static show(options: Props = {}): Promise<void> {
    return KIVNavigator.navigateToPage(<InventoryMedicineListPage {...options} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // The pause comes before the comparison: if "阿" was searched and the user types another letter
    // and deletes it within 300 ms, "阿" arrives again and is dropped. In the opposite order it
    // would cause a second request. As the text is trimmed beforehand, a blank at the end causes
    // none either. The subscription ends with the page.
    this.typed
      .pipe(debounceTime(300), distinctUntilChanged())
      .subscribe((text) => void this.bloc.requestSearch(text))
      .addToDisposableBag(this);
  }

  override getAppBarTitle(): string {
    return goodsWord();
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }

  override getAPPBarCustomTitle(): ReactNode {
    const { hasMorePharmacy, rooms, placeName } = this.bloc.currentState;
    // The place is named if there is a choice of places or the rooms are split, but not in a
    // clinic with `isDrumelo`.
    if (userCenter.clinic?.isDrumelo || !(hasMorePharmacy || rooms.isSplit)) return undefined;
    return <TitleWithPlace title={goodsWord()} place={placeName} />;
  }

  override getRightAppBarIcons(): ReactNode[] {
    // Undefined until the bloc has loaded its settings. Where the separate right is needed, the
    // icon is therefore missing until then.
    const rights = this.bloc.currentState.employeesMeConfig?.employeeDataPermission?.inventory;
    // only drugstores have a separate right for this
    const hasRight = !userCenter.clinic?.isDrumelo || rights?.isCanOperateGoodsArchives;
    if (!canCreateGoods() || !hasRight) return [];
    const create = async () => {
      // The creation page is loaded when it is first needed. The toast depends on a truthy result,
      // so leaving without one shows nothing.
      if (
        await openLate(
          () => import("../archive/create/inventory-goods-create-page"),
          ({ InventoryGoodsCreatePage }) => InventoryGoodsCreatePage.show(),
        )
      )
        void Toast.show("已添加", { success: true });
    };
    return [<AppBarIcon key="InventoryAddMedicine" name="plus_line" label="新建档案" onClick={() => void create()} />];
  }

  override renderContent(): ReactNode {
    const { list, checkDrugMaterialProfit } = this.bloc.currentState;
    return (
      <>
        <SearchBarWithFilter
          placeholder="名称/条形码"
          onChange={(text) => this.typed.next(text.trim())}
          qrScanGenerator={({ keyword }) => this.bloc.findScanned(keyword)}
          qrScanRsp={(goods: GoodsInventoryInfo | undefined) => {
            // `findScanned` asks for one goods in the place now shown and leaves the list and its
            // keyword as they are. A hit goes straight to the goods' own page.
            if (goods) void this.bloc.requestModifyMedicineInfo(goods);
            else void Toast.show(`没有找到${goodsWord()}`, { warning: true });
          }}
          filters={this.filters}
          showClear
          onFilterChange={(filters) => void this.bloc.requestChangeFilter(filters)}
        />
        <PagedListView
          list={list}
          renderRow={(goods) => (
            <InventoryMedicineItemView
              goodsInfo={goods}
              showsProfit={checkDrugMaterialProfit}
              onClick={() => void this.bloc.requestModifyMedicineInfo(goods)}
            />
          )}
          keyOf={({ id }) => id!}
          emptyText={`没有找到${goodsWord()}`}
        />
        {this._renderClinicMedicineSummary()}
      </>
    );
  }

  private _renderClinicMedicineSummary(): ReactNode {
    const { lastSearchResponse, checkDrugMaterialCost, rooms } = this.bloc.currentState;
    // The cost needs the employee's right and is also hidden for a virtual pharmacy. If `here` is
    // undefined, the right alone decides.
    const showsCost = checkDrugMaterialCost && rooms.here?.type !== PharmacyType.virtual;
    // There is no response before the first page has come, and the bloc drops it when a load fails
    // with no rows. The bar then stays without text, so no sums of another search or room are
    // shown.
    if (!lastSearchResponse) return <InventoryModuleQLSummaryDisplay />;
    const { saleCount = 0, totalCostPrice = 0, totalPrice = 0 } = lastSearchResponse;
    const money = (value: number) => KIVUtils.formatPriceWithRMB(value, false);
    // For 3 goods and no right to see the cost, the text has two parts, "共 3 种…可售" and "售价 …"; the
    // cost would stand between them.
    const pieces = [
      `共 ${saleCount} 种${goodsWord()}可售`,
      ...(showsCost ? [`合计成本 ${money(totalCostPrice)}`] : []),
      `售价 ${money(totalPrice)}`,
    ];
    return <InventoryModuleQLSummaryDisplay text={pieces.join("，")} />;
  }
}
