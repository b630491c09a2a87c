/** How goods were bought. */
export const PurchaseType = [
  { type: 1, name: "自主采购" },
  { type: 10, name: "医保集采" },
] as const;

/** Through which platform the medical insurance's central purchase went. */
export const PlatFormType = [
  { type: 1, name: "市平台" },
  { type: 10, name: "省平台" },
] as const;

const centralPurchase = 10;

/** What a region's rules want to know of the purchase behind a stock-in order. */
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

/** The same of one line. */
export class InventoryExtendDataItem {
  /** 1: urgent */
  emergencyFlag?: number;
  /** as the platform numbers them */
  erpGoodsId?: string;
  erpOrderId?: string;
  erpOrderItemId?: string;
  inspectorName?: string;
  platformType?: number;
  purchaseType?: number;
  /** the insurance's code of the goods */
  shebaoCode?: string;
}
