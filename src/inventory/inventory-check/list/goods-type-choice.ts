import { IndeterminateCheckboxStatus } from "@/base-ui/buttons/kiv-checkbox";
import type { GoodsTypesItem } from "@/data/goods/goods-agent";
import type { CheckScope } from "../data/check-codes";

const { none, some, all } = IndeterminateCheckboxStatus;

/** The chosen types of goods, each with its chosen custom types. */
export class GoodsTypeClassificationItem {
  /** the type whose custom types are shown */
  editing: GoodsTypesItem | undefined;
  private readonly selectedListMap = new Map<GoodsTypesItem, Set<string>>();

  get isEmpty(): boolean {
    return this.selectedListMap.size === 0;
  }

  /** A tap selects a type and shows its custom types. A tap on the type that is shown removes it. */
  onCheckedGoodsType(type: GoodsTypesItem): void {
    if (this.editing === type) this.selectedListMap.delete(type);
    else if (!this.selectedListMap.has(type))
      this.selectedListMap.set(type, new Set(type.customTypes?.map(({ id }) => String(id))));
    this.editing = this.editing === type ? undefined : type;
  }

  onCheckedCustomGoodsType(id: string): void {
    const ids = this.editing && this.selectedListMap.get(this.editing);
    if (!ids?.delete(id)) ids?.add(id);
  }

  hasCustomType(id: string): boolean {
    return !!this.editing && !!this.selectedListMap.get(this.editing)?.has(id);
  }

  /** The state of a type's checkbox. If none of its custom types is chosen, the whole type counts. */
  checkStatus(type: GoodsTypesItem): IndeterminateCheckboxStatus {
    const ids = this.selectedListMap.get(type);
    if (!ids) return none;
    return ids.size === 0 || ids.size === type.customTypes?.length ? all : some;
  }

  toScope(): CheckScope {
    const chosen = [...this.selectedListMap];
    return {
      typeId: chosen.filter(([type]) => this.checkStatus(type) === all).map(([{ id }]) => String(id)),
      customTypeId: chosen.filter(([type]) => this.checkStatus(type) === some).flatMap(([, ids]) => [...ids]),
    };
  }
}
