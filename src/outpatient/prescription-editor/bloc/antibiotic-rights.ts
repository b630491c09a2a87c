import { Toast } from "@/base-ui/toast/toast";
import type { GoodsInfo } from "@/data/goods/goods-info";

/** Tells the doctor when a goods is, or holds, an antibiotic that he may not prescribe. `allowed` absent: he may all. */
export function refusesAntibiotic(goods: GoodsInfo, allowed: readonly number[] | undefined): boolean {
  const { getAntibiotic, isPackage, displayName, _antibioticDisplay: level } = goods;
  if (!allowed || [getAntibiotic ?? []].flat().every((one) => allowed.includes(one))) return false;
  const reason = isPackage ? "含有您没有处方权限的抗菌药物" : `为${level}抗菌药物，您没有处方权限`;
  void Toast.show(displayName + reason, { warning: true });
  return true;
}
