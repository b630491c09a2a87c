import type { InventoryTransBatch, InventoryTransMedicineDetail, InventoryTransOrderDetail } from "./transfer-orders";

type PutConformTransOrderBatchItem = Pick<
  InventoryTransBatch,
  "id" | "outPackageCostPrice" | "packageCount" | "pieceCount" | "stockId"
>;

type PutConformTransOrderListItem = Partial<Omit<InventoryTransMedicineDetail, "batchs">> & {
  batchs: PutConformTransOrderBatchItem[];
};

/** What every step sends of an order. */
export function orderContent({ transType, outPharmacy, inPharmacy, list = [] }: InventoryTransOrderDetail) {
  const lines = list.map<PutConformTransOrderListItem>(({ batchs = [], ...line }) => ({
    ...line,
    batchs: batchs.map(({ id, stockId, packageCount, pieceCount, outPackageCostPrice }) => ({
      id,
      // an estimate must not become the price
      outPackageCostPrice: stockId ? outPackageCostPrice : undefined,
      packageCount,
      pieceCount,
      stockId,
    })),
  }));
  return { transType, transOutPharmacyNo: outPharmacy?.no, transInPharmacyNo: inPharmacy?.no, list: lines };
}

/** A new order, and a draft for the service. */
export const orderRequest = (order: InventoryTransOrderDetail) => ({
  ...orderContent(order),
  comment: order.comment,
  fromOrganId: order.fromOrgan?.id,
  toOrganId: order.toOrgan?.id,
  currentPharmacyNo: order[order.authorSide]?.no,
});

export interface PostInventoryTransDetailReqBody extends ReturnType<typeof orderRequest> {
  /** the service's draft, which goes when the order is made */
  transOrderDraftId?: string;
  /** 1: in spite of what the service objected */
  forceSubmit?: number;
}

export interface TransDecision {
  pass: boolean;
  comment: string;
  /** of the order as it was read: one that has changed since is not decided on */
  lastModifiedDate: Date | undefined;
}

export type PutConformTransOrderReqBody = TransDecision & ReturnType<typeof orderContent>;
