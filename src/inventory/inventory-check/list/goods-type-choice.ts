import { IndeterminateCheckboxStatus } from "@/base-ui/buttons/kiv-checkbox";
import type { GoodsTypesItem } from "@/data/goods/goods-agent";
import type { CheckScope } from "../data/check-codes";

const { none, some, all } = IndeterminateCheckboxStatus;

/** Which goods types are chosen, and which custom types of each. */
export class GoodsTypeClassificationItem {
  /** the type whose custom types are listed */
  editing: GoodsTypesItem | undefined;
  private readonly selectedListMap = new Map<GoodsTypesItem, Set<string>>();

  get isEmpty(): boolean {
    return this.selectedListMap.size === 0;
  }

  /** A tap chooses a type, opens one that is chosen, and gives up the one that is open. */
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

  /** A type that is narrowed to none of its custom types is not narrowed. */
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
