/*
 * Supplies the supplier list with its entries, by asking the service for enabled suppliers of one
 * pharmacy type that fit the keyword.
 */
import { PharmacyType } from "@/data/goods/goods-types";
import { SupplierItemStatus } from "@/data/goods/stock-codes";
import type { SupplierItem } from "@/data/goods/supplier";
import { LookupBloc } from "@/inventory/inventory-goods/archive/search/lookup-bloc";
import { InventoryInAgent } from "../data/inventory-in-agent";

/** The suppliers to choose from, which can be searched. */
export class InventoryInSupplierBloc extends LookupBloc<SupplierItem> {
  /**
   * The default also applies when undefined is passed explicitly, as the list does if its caller
   * names no type.
   */
  constructor(private readonly _pharmacyType = PharmacyType.normal) {
    super("");
  }

  protected search(keyword = ""): Promise<SupplierItem[]> {
    const status = String(SupplierItemStatus.enable);
    return InventoryInAgent.getSupplierList({ clinicId: "", status, pharmacyType: this._pharmacyType, keyword });
  }
}
