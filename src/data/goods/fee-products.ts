/** `productInfo` of a charge line for the processing of herbal medicine. */
export class DecoctionProductInfo {
  id?: string;
  vendorId?: string;
  businessScopeId?: string;
  description?: string;
  type?: number;
  /** graduated prices; only the service uses them */
  ladderInfo?: unknown;
  ruleInfo?: string;
  permanentPrice?: number;
}

/** `productInfo` of a charge line for an ingredient that is added during processing. */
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
