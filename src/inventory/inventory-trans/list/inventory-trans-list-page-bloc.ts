/*
 * Supplies the transfer list with its filters, drafts and requests, while the base bloc drives the
 * loading. The current mode is the state that they share: it selects the drafts and goes into each
 * request for orders. Filters belong to a mode, so whoever changes the mode must pass filters made
 * by transferFilters for the same one.
 */
import { CommonFilterId, Filters } from "@/base-ui/widgets/filter/filters";
import { clinicGroup } from "@/inventory/orders/list/clinic-filter";
import { choiceOf, oneOf, periodGroup } from "@/inventory/orders/list/order-filters";
import { draftsOf, OrderListBloc, type OrderQuery } from "@/inventory/orders/list/order-list-bloc";
import { userCenter } from "@/user-center/user-center";
import { InventoryDraftManage } from "../data/inventory-draft-manage";
import { InventoryTransAgent } from "../data/inventory-trans-agent";
import { InventoryTransMode, InventoryTransStatusType } from "../data/transfer-codes";
import type { GetInventoryTransListRsp } from "../data/transfer-orders";
import { orderRequest } from "../data/transfer-requests";
import { statusNames } from "../transfer-texts";

const { interStoreTransfer, inStoreTransfer } = InventoryTransMode;

/**
 * Verification and the two clinic filters exist only between clinics. Within a clinic the states
 * go straight from waitConfirm to waitInStock.
 */
export function transferFilters(mode: InventoryTransMode): Filters {
  const { waitConfirm, waitVerify, waitInStock, complete, refuse, withDraw } = InventoryTransStatusType;
  const isBetweenClinics = mode === interStoreTransfer;
  const states = [waitConfirm, ...(isBetweenClinics ? [waitVerify] : []), waitInStock, complete, refuse, withDraw];
  const { allStatus, others } = CommonFilterId;
  return Filters.createFilters([
    periodGroup(),
    oneOf(
      "status",
      "状态",
      allStatus,
      states.map((code) => [statusNames[code], code]),
    ),
    ...(isBetweenClinics ? [clinicGroup("from", others, "调出"), clinicGroup("to", others + 10, "调入")] : []),
  ]);
}

export class InventoryTransListPageBloc extends OrderListBloc<GetInventoryTransListRsp> {
  protected override readonly orderChanges = InventoryTransAgent.InventoryTransPublisher;

  /** Drafts are only shown in the store room in which they were created. */
  protected override readonly drafts = draftsOf(
    InventoryDraftManage.clinicInstance,
    InventoryTransAgent.onlineDrafts,
    (draft) => draft.transType === this.transferMode && this.isHere(orderRequest(draft).currentPharmacyNo),
  );

  constructor(
    filters: Filters,
    public transferMode: InventoryTransMode,
  ) {
    // The mode is assigned only after this call returns, so the base constructor must not need it
    // synchronously. The draft test reads it later, when it is called.
    super(filters);
  }

  /**
   * False as long as the employee's configuration is not loaded or lacks the permission.
   */
  get canSeePrice(): boolean {
    return !!this.innerState.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeTransGoodsPrice;
  }

  /** The modes that are possible, which depends on whether there are other clinics or store rooms. */
  get transferModeList(): InventoryTransMode[] {
    // May be empty, as for a normal clinic without a second store room. If no clinic is set, the
    // mode between clinics is still offered.
    const { rooms } = this.innerState;
    return [
      ...(userCenter.clinic?.isNormalClinic ? [] : [interStoreTransfer]),
      ...(rooms.beside(rooms.here).length > 0 ? [inStoreTransfer] : []),
    ];
  }

  /** Changes the mode. Each has its own filters. */
  requestChangeTransferMode(mode: InventoryTransMode, filters: Filters): Promise<void> {
    // Must come before the filter change, because loadOrders reads the mode when the list is
    // requested again.
    this.transferMode = mode;
    return this.requestChangeFilter(filters.getSelection());
  }

  /**
   * The names are those of the groups in transferFilters, of which "from" and "to" are missing
   * within a clinic.
   */
  protected override loadOrders(query: OrderQuery, filters: Filters): Promise<GetInventoryTransListRsp> {
    return InventoryTransAgent.getTransOrderList({
      ...query,
      transType: this.transferMode,
      status: choiceOf(filters, "status"),
      fromOrganId: choiceOf<string>(filters, "from"),
      toOrganId: choiceOf<string>(filters, "to"),
    });
  }

  protected override goodsSearch() {
    return { placeholder: "请输入药品名称/条形码" };
  }
}
