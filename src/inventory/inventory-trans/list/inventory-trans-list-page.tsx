/*
 * Shows the transfer orders of one mode at a time and leads to the sheet of an existing or a new
 * one. The page and its bloc each hold the filters, and the bloc holds the mode, so a change of
 * mode goes through showMode, which renews both. Creating an order first asks for the mode, the
 * direction and the store rooms, then switches the list and opens the sheet. What the user may do
 * or see is derived from the bloc's store rooms and price permission.
 */
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { NumberUtils } from "@/common-base-module/number-utils";
import {
  type DirectoryChoice,
  DirectoryType,
  InventoryDirectoryDialog,
  pharmacyOptions,
} from "@/inventory/orders/dialogs/inventory-directory-dialog";
import { isDraftRow } from "@/inventory/orders/list/order-list-bloc";
import { OrderListPage } from "@/inventory/orders/list/order-list-page";
import { kindsText, type OrderRowTexts } from "@/inventory/orders/list/order-row-view";
import { sourceOf } from "@/inventory/orders/sheet/order-sheet-bloc";
import config from "@/language/config";
import { InventoryTransMode, InventoryTransType } from "../data/transfer-codes";
import type { GetInventoryTransListRsp, InventoryTransOrderDetail } from "../data/transfer-orders";
import { InventoryTransDetailInvoice } from "../sheet/inventory-trans-detail-invoice";
import { Standpoint } from "../standpoint";
import { modeNames, statusTag, wayText } from "../transfer-texts";
import { InventoryTransListPageBloc, transferFilters } from "./inventory-trans-list-page-bloc";

const { interStoreTransfer, inStoreTransfer } = InventoryTransMode;
const { transIn, transOut, correction } = InventoryTransType;

export class InventoryTransListPage extends OrderListPage<
  GetInventoryTransListRsp,
  InventoryTransListPageBloc,
  { type?: InventoryTransMode | undefined }
> {
  /**
   * Anything but the mode within a clinic, including no type at all, starts between clinics. The
   * order of these fields matters: the filter needs the mode, and the bloc needs both.
   */
  private readonly firstMode = this.props.type === inStoreTransfer ? inStoreTransfer : interStoreTransfer;
  protected override filter = transferFilters(this.firstMode);
  protected override readonly emptyText = "没有调拨单";
  protected override readonly placeholder = "请输入药品名称/条形码";
  override bloc = new InventoryTransListPageBloc(this.filter, this.firstMode);

  override getAppBarTitle(): string {
    return modeNames[this.bloc.transferMode];
  }

  protected override changeMode(): (() => Promise<void>) | undefined {
    const { transferModeList: modes, transferMode } = this.bloc;
    // This also holds for an empty list, so no switch is offered if there is no mode or just the
    // present one. A single mode that differs from the present one can still be chosen.
    if (modes.every((mode) => mode === transferMode)) return undefined;
    return async () => {
      const chosen = await showOptionsBottomSheet({
        title: "选择调拨",
        options: modes.map((mode) => modeNames[mode]),
        initialSelectIndexes: modes.includes(transferMode) ? [modes.indexOf(transferMode)] : [],
      });
      // The sheet answers with indexes into the options, which have the same order as the modes.
      if (chosen) this.showMode(modes[chosen[0]!]!);
    };
  }

  private showMode(mode: InventoryTransMode): void {
    // Choosing the present mode again keeps the filters that the user has set.
    if (mode === this.bloc.transferMode) return;
    this.filter = transferFilters(mode);
    void this.bloc.requestChangeTransferMode(mode, this.filter);
  }

  /**
   * Needs a possible mode as well as the right to write, since the dialog would otherwise have no
   * mode to offer.
   */
  protected override mayCreate(): boolean {
    return this.bloc.transferModeList.length > 0 && this.bloc.currentState.rooms.mayWrite("enableTransInOnlyView");
  }

  protected override async handleCreateInvoice(): Promise<void> {
    const choice = await this.askForWay();
    if (!choice) return;
    const { allocationMode = interStoreTransfer, allocationType, pharmacyNo, transferPharmacyNo } = choice;
    // The dialog names the rooms by the direction of the goods, but the sheet wants them by side.
    // If the user takes goods from room 1 into room 0, pharmacyNo is 1 and transferPharmacyNo is
    // 0, which gives own 0 and other 1. A room that wasn't asked for stays undefined.
    const [own, other] =
      allocationType === transIn ? [transferPharmacyNo, pharmacyNo] : [pharmacyNo, transferPharmacyNo];
    // changes the list, so that it shows the new order afterwards
    this.showMode(allocationMode);
    await KIVNavigator.navigateToPage(
      <InventoryTransDetailInvoice
        transType={allocationMode}
        type={allocationType}
        pharmacyNo={own}
        otherPharmacyNo={other}
      />,
    );
  }

  private askForWay(): Promise<DirectoryChoice | undefined> {
    const { rooms: storeRooms } = this.bloc.currentState;
    const { here } = storeRooms;
    const modes = this.bloc.transferModeList.map((id) => ({ id, name: modeNames[id] }));
    // With a store room chosen in the list, there are no own rooms to ask for and the choices are
    // the rooms beside it. While all rooms are shown, both sides choose from the writable ones.
    const ownRooms = pharmacyOptions(here ? [] : storeRooms.choicesFor("enableTransInOnlyView"));
    const rooms = here ? pharmacyOptions(storeRooms.beside(here)) : ownRooms;
    // the own store room is known from the list, and between clinics each side chooses its own later
    const isAsked = (giverOrTaker: InventoryTransType) => (choice: DirectoryChoice) =>
      choice.allocationType === giverOrTaker ? ownRooms.length > 0 : choice.allocationMode === inStoreTransfer;
    // The two room groups depend on the choices above them. For goods sent within a clinic from a
    // known room, the outlet group is hidden and only the receiving room is asked for.
    return InventoryDirectoryDialog.show({
      title: "新增调拨",
      groups: [
        { title: "调拨方式", type: DirectoryType.ModeOfAllocation, list: modes, initial: this.bloc.transferMode },
        {
          title: "调拨类型",
          type: DirectoryType.TypeOfAllocation,
          list: [
            { id: transOut, name: "调出" },
            { id: transIn, name: "调入" },
          ],
        },
        { title: "调出库房", type: DirectoryType.OutletPharmacy, list: rooms, isShow: isAsked(transOut) },
        {
          title: "调入库房",
          type: DirectoryType.TransferPharmacy,
          list: rooms,
          // Preselects the first room that isn't the outlet: with rooms 0 and 1 and outlet 0, this
          // is 1. With no other room, nothing is preselected.
          initial: ({ pharmacyNo }) => rooms.find(({ id }) => id !== pharmacyNo)?.id,
          isShow: isAsked(transIn),
        },
      ],
    });
  }

  protected override describe(row: InventoryTransOrderDetail): OrderRowTexts {
    // A draft shows no amount even to those who may see prices. Its date falls back to the last
    // change if it has no creation date.
    return {
      title: wayText(row),
      status: statusTag(new Standpoint(row, this.bloc.currentState.rooms.here)),
      facts: [row.type === correction && "修正单", kindsText(row.kindCount), row.createdUser?.name],
      amount: this.bloc.canSeePrice && !isDraftRow(row) ? row.amount : undefined,
      orderNo: row.orderNo,
      date: row.createdDate ?? row.lastModifiedDate,
    };
  }

  /**
   * Corrections are not opened here; the user is referred to the desktop instead.
   */
  protected override open(row: InventoryTransOrderDetail): void {
    if (row.type === correction) this.referToDesktop();
    else void KIVNavigator.navigateToPage(<InventoryTransDetailInvoice {...sourceOf(row)} />);
  }

  /**
   * Missing totals count as zero. A missing or zero amount reads 0.00, while others are formatted
   * with at most 3 decimals, and the whole amount part is dropped for users who may not see
   * prices.
   */
  protected override summary({ count = 0, stat }: GetInventoryTransListRsp): string {
    const amount = `，金额 ${config.t("¥")}${stat?.amount ? NumberUtils.formatMaxFixed(stat.amount, 3) : "0.00"}`;
    return `共 ${count} 条调拨单，数量 ${NumberUtils.formatMaxFixed(stat?.count ?? 0, 3)}${this.bloc.canSeePrice ? amount : ""}`;
  }
}
