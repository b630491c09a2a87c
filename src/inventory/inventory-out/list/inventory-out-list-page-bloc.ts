/*
 * Lists orders and drafts of goods that leave stock, for one type or for all. Orders are narrowed
 * by the service, through the query that loadOrders builds, whereas drafts are narrowed here by a
 * predicate, so a condition that concerns both has to be put in both places. The transfer mode
 * isn't one of the filters but a field which both ways read, and choosing another mode restarts
 * the list.
 */
import { showOptionsBottomSheet } from "@/base-ui/sheet/options-sheet";
import { CommonFilterId, Filters } from "@/base-ui/widgets/filter/filters";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { choiceOf, oneOf, periodGroup } from "@/inventory/orders/list/order-filters";
import { draftsOf, OrderListBloc, type OrderQuery } from "@/inventory/orders/list/order-list-bloc";
import { InventoryOutAgent } from "../data/inventory-out-agent";
import { InventoryOutDraftManage } from "../data/inventory-out-draft-manage";
import {
  InventoryOutStatus,
  InventoryOutType,
  InventoryPharmacyTranModeType,
  transferModeOf,
} from "../data/stock-out-codes";
import type { GetInventoryOutRsp } from "../data/stock-out-orders";
import { statusNames, typeNames } from "../stock-out-texts";

export const orderTypes = [
  InventoryOutType.picking,
  InventoryOutType.frmLoss,
  InventoryOutType.revert,
  InventoryOutType.produce,
];

export const pharmacyTransModeList = [
  { id: undefined, name: "全部" },
  { id: InventoryPharmacyTranModeType.inStoreTransfer, name: "店内领用（领料、生产）" },
  { id: InventoryPharmacyTranModeType.outStoreTransfer, name: "店外流出（报损、退货）" },
];

export interface InventoryOutListProps {
  /** undefined means all types */
  type?: InventoryOutType | undefined;
  /** the number of the store room; undefined means the one in which the employee works */
  no?: string | undefined;
}

export function stockOutFilters(type?: InventoryOutType): Filters {
  const { waitConfirm, waitAgree, pass, refused, revoke } = InventoryOutStatus;
  const types = orderTypes.map((code) => [typeNames[code], code] as const);
  const states = [waitConfirm, waitAgree, pass, refused, revoke].map((code) => [statusNames[code], code] as const);
  return Filters.createFilters([
    periodGroup(),
    ...(type ? [] : [oneOf("type", "类型", CommonFilterId.others, types)]),
    oneOf("status", "状态", CommonFilterId.allStatus, states),
  ]);
}

class _EventChangeTransferMode extends BlocEvent {}

export class InventoryOutListPageBloc extends OrderListBloc<GetInventoryOutRsp> {
  /** undefined means both */
  transferMode: InventoryPharmacyTranModeType | undefined;
  private readonly type: InventoryOutType | undefined;

  protected override readonly orderChanges = InventoryOutAgent.inventoryOutStatusPublisher;

  /**
   * The predicate reads type and mode when it is called, not when this field is set, which happens
   * before the constructor assigns type. Without a listed type, a draft's type is compared with
   * itself and passes.
   */
  protected override readonly drafts = draftsOf(
    InventoryOutDraftManage.inventoryOutDraftManageInstance,
    InventoryOutAgent.onlineDrafts,
    ({ type, pharmacy }) =>
      this.isHere(pharmacy?.no) &&
      type === (this.listedType ?? type) &&
      (this.transferMode === undefined || this.transferMode === transferModeOf(type)),
  );

  /**
   * An empty no counts as none, whereas "0" is a non-empty string and gives the number 0.
   */
  constructor(filters: Filters, { type, no }: InventoryOutListProps = {}) {
    super(filters, no ? Number(no) : undefined);
    this.type = type;
  }

  /**
   * False as long as the employee's settings are absent, so prices stay hidden until the
   * permission is known.
   */
  get canViewPrice(): boolean {
    return !!this.innerState.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeDamageGoodsPrice;
  }

  /** The type of the page, or else the filtered one. */
  get listedType(): InventoryOutType | undefined {
    return this.type || choiceOf(this.innerState.filters, "type");
  }

  requestChangeTransferMode(): Promise<void> {
    return this.dispatch(new _EventChangeTransferMode());
  }

  @actionEvent(_EventChangeTransferMode)
  protected async _mapEventChangeTransferMode(): Promise<void> {
    // A closed sheet gives undefined, which becomes [] and then -1, a position without an entry.
    // The check below is of the entry and not of its id, because the undefined id of the first
    // entry is a choice too: it lifts the limit.
    const [index = -1] =
      (await showOptionsBottomSheet({
        title: "选择领用方式",
        options: pharmacyTransModeList.map(({ name }) => name),
        initialSelectIndexes: [pharmacyTransModeList.findIndex(({ id }) => id === this.transferMode)],
      })) ?? [];
    const chosen = pharmacyTransModeList[index];
    if (!chosen) return;
    // Set before the restart, since loadOrders and the predicate of the drafts read it.
    this.transferMode = chosen.id;
    await this.restart();
  }

  protected override loadOrders(query: OrderQuery, filters: Filters): Promise<GetInventoryOutRsp> {
    return InventoryOutAgent.getInventoryOutList({
      ...query,
      type: this.listedType,
      transferMode: this.transferMode,
      status: choiceOf(filters, "status"),
      pharmacyType: this.innerState.rooms.here?.type,
    });
  }
}
