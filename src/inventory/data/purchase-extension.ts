/** The ways of purchasing goods. */
export const PurchaseType = [
  { type: 1, name: "自主采购" },
  { type: 10, name: "医保集采" },
] as const;

/** The platforms for central purchases by the medical insurance. */
export const PlatFormType = [
  { type: 1, name: "市平台" },
  { type: 10, name: "省平台" },
] as const;

const centralPurchase = 10;

/** Details of the purchase that some regions require for a stock-in order. */
export class ExtendData {
  purchaseType?: number;
  platformType?: number;

  get isYiBaoCollect(): boolean {
    return this.purchaseType === centralPurchase;
  }
  get purchaseModeName(): string {
    return PurchaseType.find(({ type }) => type === this.purchaseType)?.name ?? "";
  }
  get platformName(): string {
    return PlatFormType.find(({ type }) => type === this.platformType)?.name ?? "";
  }
}

/** The same details for a single line. */
export class InventoryExtendDataItem {
  /** 1: urgent */
  emergencyFlag?: number;
  /** the platform's ids */
  erpGoodsId?: string;
  erpOrderId?: string;
  erpOrderItemId?: string;
  inspectorName?: string;
  platformType?: number;
  purchaseType?: number;
  /** the insurance's code for the goods */
  shebaoCode?: string;
}
