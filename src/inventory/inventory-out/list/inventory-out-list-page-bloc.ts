import { CommonFilterId, Filters } from "@/base-ui/widgets/filter/filters";
import { choiceOf, oneOf, periodGroup } from "@/inventory/orders/list/order-filters";
import { draftsOf, OrderListBloc, type OrderQuery } from "@/inventory/orders/list/order-list-bloc";
import { InventoryOutAgent } from "../data/inventory-out-agent";
import { InventoryOutDraftManage } from "../data/inventory-out-draft-manage";
import { InventoryOutStatus, InventoryOutType } from "../data/stock-out-codes";
import type { GetInventoryOutRsp } from "../data/stock-out-orders";
import { statusNames, typeNames } from "../stock-out-texts";

export const orderTypes = [
  InventoryOutType.picking,
  InventoryOutType.frmLoss,
  InventoryOutType.revert,
  InventoryOutType.produce,
];

export interface InventoryOutListProps {
  /** absent: every type */
  type?: InventoryOutType | undefined;
  /** of the store room; absent: the one that the employee works in */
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

export class InventoryOutListPageBloc extends OrderListBloc<GetInventoryOutRsp> {
  private readonly type: InventoryOutType | undefined;

  protected override readonly orderChanges = InventoryOutAgent.inventoryOutStatusPublisher;

  protected override readonly drafts = draftsOf(
    InventoryOutDraftManage.inventoryOutDraftManageInstance,
    InventoryOutAgent.onlineDrafts,
    ({ type, pharmacy }) => this.isHere(pharmacy?.no) && type === (this.listedType ?? type),
  );

  constructor(filters: Filters, { type, no }: InventoryOutListProps = {}) {
    super(filters, no ? Number(no) : undefined);
    this.type = type;
  }

  get canViewPrice(): boolean {
    return !!this.innerState.employeesMeConfig?.employeeDataPermission?.inventory?.isCanSeeDamageGoodsPrice;
  }

  /** The page's own, or the one that is filtered for. */
  get listedType(): InventoryOutType | undefined {
    return this.type || choiceOf(this.innerState.filters, "type");
  }

  protected override loadOrders(query: OrderQuery, filters: Filters): Promise<GetInventoryOutRsp> {
    return InventoryOutAgent.getInventoryOutList({
      ...query,
      type: this.listedType,
      status: choiceOf(filters, "status"),
      pharmacyType: this.innerState.currentPharmacy?.type,
    });
  }
}
