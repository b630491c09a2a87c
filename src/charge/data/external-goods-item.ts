/*
 * Describes one ingredient of a plaster and derives the name to show from its two names and its
 * kind.
 */
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";

/** A medicine used for a freshly prepared plaster. */
export class ExternalGoodsItem {
  keyId?: string;
  goodsId?: string;
  sort?: number;
  /** the common name */
  medicineCadn?: string;
  name?: string;
  manufacturer?: string;
  type?: GoodsType;
  subType?: GoodsSubType;
  cMSpec?: string;
  unit?: string;
  unitCount?: number;
  useDismounting?: number;

  get isChineseMedicine(): boolean {
    return this.type === GoodsType.medicine && this.subType === GoodsSubType.medicineChinese;
  }

  get displayName(): string {
    const { medicineCadn, name } = this;
    // An empty name counts as missing, so the other one stands alone, without brackets.
    if (!medicineCadn || !name) return medicineCadn || name || "";
    // With names A and B, a Chinese medicine shows A, any other A(B).
    return this.isChineseMedicine ? medicineCadn : `${medicineCadn}(${name})`;
  }
}
