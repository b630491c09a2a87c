/*
 * Shows the stock-out orders of one type or of all, and leads from them to an order, a draft or a
 * new order. The bloc loads the rows and holds the transfer mode, while the page turns rows into
 * texts and decides what the user may create. A new order passes through handleCreateInvoice,
 * which settles type and store room, with a dialog if need be, and then opens either the list of
 * goods to return or an empty sheet.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { HintBar } from "@/base-ui/views/hint-bar";
import type { PharmacyListItem } from "@/data/goods/pharmacy";
import { InventoryReturnGoodsList } from "@/inventory/inventory-in/return-goods/inventory-return-goods-list";
import { disableSubClinicStockInReturnOut } from "@/inventory/inventory-in/stock-in-rights";
import { organName } from "@/inventory/orders/data/organ-name";
import {
  type DirectoryChoice,
  DirectoryType,
  InventoryDirectoryDialog,
  pharmacyOptions,
} from "@/inventory/orders/dialogs/inventory-directory-dialog";
import { OrderListPage } from "@/inventory/orders/list/order-list-page";
import { kindsText, type OrderRowTexts } from "@/inventory/orders/list/order-row-view";
import { sourceOf } from "@/inventory/orders/sheet/order-sheet-bloc";
import { userCenter } from "@/user-center/user-center";
import { InventoryOutStatus, InventoryOutType } from "../data/stock-out-codes";
import type { GetInventoryOutRsp, InventoryOutSheetDetails } from "../data/stock-out-orders";
import { InventoryOutSheetPage } from "../sheet/inventory-out-sheet-page";
import { stockOutReturnRoad } from "../stock-out-return-road";
import { receiverText, statusTag, typeNames } from "../stock-out-texts";
import {
  InventoryOutListPageBloc,
  type InventoryOutListProps,
  orderTypes,
  pharmacyTransModeList,
  stockOutFilters,
} from "./inventory-out-list-page-bloc";

const titles: Partial<Record<InventoryOutType, string>> = {
  [InventoryOutType.picking]: "领用单",
  [InventoryOutType.revert]: "领用单",
  [InventoryOutType.frmLoss]: "报损单",
  [InventoryOutType.produce]: "生产出库",
};

export class InventoryOutListPage extends OrderListPage<
  GetInventoryOutRsp,
  InventoryOutListPageBloc,
  InventoryOutListProps
> {
  /**
   * Has to stand before bloc: fields are set in the order in which they are written, and the bloc
   * is given this very object, so that page and bloc share one set of filters.
   */
  protected override filter = stockOutFilters(this.props.type);
  protected override readonly emptyText = "没有出库单";
  override bloc = new InventoryOutListPageBloc(this.filter, this.props);

  override getAppBarTitle(): string {
    return titles[this.props.type ?? InventoryOutType.all] ?? "出库单";
  }

  /**
   * Without several store rooms there is no mode to choose. The undefined then also leaves the
   * hint bar without an action.
   */
  protected override changeMode(): (() => void) | undefined {
    const { bloc } = this;
    return bloc.currentState.pharmacyInfoConfig?.isOpenMultiplePharmacy
      ? () => void bloc.requestChangeTransferMode()
      : undefined;
  }

  /** Shows the filtered mode, because the title doesn't, and otherwise orders would seem to be missing. */
  protected override renderAboveList(): ReactNode {
    // Without the check for undefined, the first entry would match while no mode is set, and the
    // bar would announce a limit that doesn't exist.
    const mode = pharmacyTransModeList.find(({ id }) => id !== undefined && id === this.bloc.transferMode);
    return mode && <HintBar text={`仅显示${mode.name}`} onClick={this.changeMode()} />;
  }

  /**
   * The types of order that can be created. A head office doesn't produce goods, and branches may not be allowed to
   * return goods to suppliers.
   */
  private get creatableTypes(): InventoryOutType[] {
    const isBarred: Partial<Record<InventoryOutType, boolean | undefined>> = {
      [InventoryOutType.produce]: userCenter.clinic?.isChainAdminClinic,
      [InventoryOutType.revert]: disableSubClinicStockInReturnOut(),
    };
    // A page of one type keeps at most that type: picking gives [picking], and revert in a branch
    // that may not return goods gives [], which makes mayCreate false.
    return orderTypes.filter((type) => type === (this.props.type || type) && !isBarred[type]);
  }

  protected override mayCreate(): boolean {
    return this.creatableTypes.length > 0 && this.bloc.currentState.rooms.mayWrite("enableLossOutInOnlyView");
  }

  protected override async handleCreateInvoice(): Promise<void> {
    const { rooms: storeRooms } = this.bloc.currentState;
    const { here } = storeRooms;
    // A list that is tied to a store room leaves nothing to choose, so rooms stays empty and the
    // search for the pharmacy below falls back to here.
    const rooms = here ? [] : storeRooms.choicesFor("enableLossOutInOnlyView");
    const choice = await this.askForOrder(rooms);
    if (!choice) return;
    const type = this.props.type || choice.outboundType;
    const pharmacy = rooms.find(({ no }) => no === choice.pharmacyNo) ?? here;
    if (type === InventoryOutType.revert) await InventoryReturnGoodsList.show({ pharmacy, road: stockOutReturnRoad() });
    else if (type) await KIVNavigator.navigateToPage(<InventoryOutSheetPage type={type} pharmacy={pharmacy} />);
  }

  /**
   * Asks for the type and the store room of a new order, if the list doesn't already determine them. Returns are
   * created from their delivery.
   */
  private async askForOrder(rooms: PharmacyListItem[]): Promise<DirectoryChoice | undefined> {
    const { type } = this.props;
    const { OutboundType, OutletPharmacy } = DirectoryType;
    const list = type ? [] : this.creatableTypes.map((id) => ({ id, name: typeNames[id] }));
    // An empty choice means that nothing has to be asked, and creation goes on with the type of
    // the page. Undefined, in contrast, makes handleCreateInvoice stop.
    if (type && (type === InventoryOutType.revert || rooms.length === 0)) return {};
    return InventoryDirectoryDialog.show({
      title: "新增出库单",
      groups: [
        { title: "出库类型", type: OutboundType, list, initial: this.bloc.listedType },
        {
          title: "出库库房",
          type: OutletPharmacy,
          list: pharmacyOptions(rooms),
          isShow: ({ outboundType }) => outboundType !== InventoryOutType.revert,
        },
      ],
    });
  }

  protected override describe(row: InventoryOutSheetDetails): OrderRowTexts {
    // An absent status counts as 0. Rows below waitConfirm are taken for drafts, and their amount
    // isn't shown even to those who may see prices.
    const isDraft = (row.status ?? 0) < InventoryOutStatus.waitConfirm;
    return {
      title: typeNames[row.type ?? InventoryOutType.all],
      status: statusTag(row.status),
      facts: [
        userCenter.clinic?.isChainAdminClinic && organName(row.fromOrgan),
        kindsText(row.kindCount),
        receiverText(row) || row.supplier || row.createdUser?.name,
      ],
      amount: this.bloc.canViewPrice && !isDraft ? row.amount : undefined,
      orderNo: row.orderNo,
      date: row.createdDate ?? row.lastModifiedDate,
    };
  }

  protected override open(row: InventoryOutSheetDetails): void {
    const pharmacy = this.bloc.currentState.rooms.here;
    if (row.isCorrection) this.referToDesktop();
    else void KIVNavigator.navigateToPage(<InventoryOutSheetPage {...sourceOf(row)} pharmacy={pharmacy} />);
  }

  /**
   * A count of 3 with a stat of 5 and 20 gives "共 3 条出库单，数量 5，金额 20". Who may not see prices gets
   * the text without its last part, and absent numbers are shown as 0.
   */
  protected override summary({ count = 0, stat }: GetInventoryOutRsp): string {
    const amount = this.bloc.canViewPrice ? `，金额 ${stat?.amount ?? 0}` : "";
    return `共 ${count} 条出库单，数量 ${stat?.count ?? 0}${amount}`;
  }
}
