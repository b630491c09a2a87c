/** `productInfo` of a charge line for processing herbal medicine. */
export class DecoctionProductInfo {
  id?: string;
  vendorId?: string;
  businessScopeId?: string;
  description?: string;
  type?: number;
  /** the price ladder, which only the service reads */
  ladderInfo?: unknown;
  ruleInfo?: string;
  permanentPrice?: number;
}

/** `productInfo` of a charge line for an ingredient that processing adds. */
export class IngredientProductInfo {
  id?: string;
  perUnitPrice?: number;
  perUnit?: string;
  type?: number;
  permanentCount?: number;
  perMatchingCount?: number;
  matchingPerUnitCount?: number;
  description?: string;
}
