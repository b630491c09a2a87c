import { Toast } from "@/base-ui/toast/toast";
import type { GoodsInfo } from "@/data/goods/goods-info";

/**
 * Whether the doctor may not prescribe this goods because of an antibiotic; if so, tells him. Without `allowed`, all
 * are permitted.
 */
export function refusesAntibiotic(goods: GoodsInfo, allowed: readonly number[] | undefined): boolean {
  const { getAntibiotic, isPackage, displayName, _antibioticDisplay: level } = goods;
  if (!allowed || [getAntibiotic ?? []].flat().every((one) => allowed.includes(one))) return false;
  const reason = isPackage ? "含有您没有处方权限的抗菌药物" : `为${level}抗菌药物，您没有处方权限`;
  void Toast.show(displayName + reason, { warning: true });
  return true;
}
