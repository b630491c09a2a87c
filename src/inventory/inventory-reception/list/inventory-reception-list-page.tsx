/*
 * Shows the requisitions of a store room and leads to the pages where they are written, opened or
 * returned. The page builds its filters once and shares them with its bloc, whose state then tells
 * which store rooms the employee may write for. Creating starts with a dialog whose choices depend
 * on those rooms; a return goes on to a list of requisitions to pick from, and the other types
 * open an empty sheet.
 */
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import {
  DirectoryType,
  InventoryDirectoryDialog,
  pharmacyOptions,
} from "@/inventory/orders/dialogs/inventory-directory-dialog";
import { OrderListPage } from "@/inventory/orders/list/order-list-page";
import type { OrderRowTexts } from "@/inventory/orders/list/order-row-view";
import { sourceOf } from "@/inventory/orders/sheet/order-sheet-bloc";
import { InventoryReceptionOrderType, isCorrectionType } from "../data/reception-codes";
import type { GetInventoryReceptionListRsp, InventoryReceptionOrderDetail } from "../data/reception-orders";
import { describeOrder } from "../reception-texts";
import { InventoryReceptionRevertListPage } from "../revert/inventory-reception-revert-list-page";
import { InventoryReceptionSheetPage } from "../sheet/inventory-reception-sheet-page";
import { InventoryReceptionListPageBloc } from "./inventory-reception-list-page-bloc";
import { receptionFilters } from "./reception-filters";

const { receiveIn, receiveOut, receiveReIn } = InventoryReceptionOrderType;

interface Props {
  /** the number of the store room; undefined means the one in which the employee works */
  no?: string | undefined;
}

export class InventoryReceptionListPage extends OrderListPage<
  GetInventoryReceptionListRsp,
  InventoryReceptionListPageBloc,
  Props
> {
  protected override filter = receptionFilters();
  protected override readonly emptyText = "没有领用单";
  /**
   * Fields are initialised in order, so `filter` has to stand above this one. The number arrives
   * as text: "0" is truthy and becomes store room 0, while an empty text means no particular room.
   */
  override bloc = new InventoryReceptionListPageBloc(this.filter, this.props.no ? Number(this.props.no) : undefined);

  override getAppBarTitle(): string {
    return "领用";
  }

  protected override mayCreate(): boolean {
    return this.bloc.currentState.rooms.mayWrite("enablePharmacyTransInOnlyView");
  }

  protected override async handleCreateInvoice(): Promise<void> {
    const { rooms: storeRooms } = this.bloc.currentState;
    const { here } = storeRooms;
    // Inside a store room there is nothing to choose, so the list stays empty and the room is
    // taken from `here` further down.
    const rooms = here ? [] : storeRooms.choicesFor("enablePharmacyTransInOnlyView");
    // Receiving needs another store room to ask, so that entry is left out if there is none beside
    // the current one or, without a current one, beside the first that can be chosen.
    const list = [
      ...(storeRooms.beside(here ?? rooms[0], this.bloc.pharmacyList).length > 0
        ? [{ id: receiveIn, name: "领用入库" }]
        : []),
      { id: receiveOut, name: "领用出库" },
      { id: receiveReIn, name: "领用退回" },
    ];
    const choice = await InventoryDirectoryDialog.show({
      title: "新增领用单",
      groups: [
        { title: "领用类型", type: DirectoryType.OutboundType, list },
        {
          title: "本方库房",
          type: DirectoryType.OutletPharmacy,
          list: pharmacyOptions(rooms),
          // A return starts from an existing requisition, so no store room is asked for.
          isShow: ({ outboundType }) => outboundType !== receiveReIn,
        },
      ],
    });
    if (!choice) return;
    // With `here` set, `rooms` is empty and the search finds nothing, which makes `here` the
    // result. Without it, the room picked in the dialog is used.
    const pharmacy = rooms.find(({ no }) => no === choice.pharmacyNo) ?? here;
    await KIVNavigator.navigateToPage(
      choice.outboundType === receiveReIn ? (
        <InventoryReceptionRevertListPage pharmacy={here} />
      ) : (
        <InventoryReceptionSheetPage type={choice.outboundType} pharmacy={pharmacy} />
      ),
    );
  }

  protected override describe(row: InventoryReceptionOrderDetail): OrderRowTexts {
    return describeOrder(row, this.bloc.currentState.rooms.here, this.bloc.canViewPrice);
  }

  protected override open(row: InventoryReceptionOrderDetail): void {
    const pharmacy = this.bloc.currentState.rooms.here;
    // Corrections, type 60 and above, have no sheet in this app.
    if (isCorrectionType(row.type)) this.referToDesktop();
    else
      void KIVNavigator.navigateToPage(
        <InventoryReceptionSheetPage {...sourceOf(row)} pharmacy={pharmacy} organ={row.organ} />,
      );
  }

  protected override summary({ count = 0, stat }: GetInventoryReceptionListRsp): string {
    // The amount is left out of the text entirely for employees who may not see prices; a missing
    // sum shows as 0.
    const amount = this.bloc.canViewPrice ? `，金额 ${stat?.amount ?? 0}` : "";
    return `共 ${count} 条出库单，数量 ${stat?.count ?? 0}${amount}`;
  }
}
