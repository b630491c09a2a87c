import { Toast } from "@/base-ui/toast/toast";
import type { GoodsInfo } from "@/data/goods/goods-info";

/** Tells the doctor when a goods is an antibiotic of a level that he may not prescribe. `allowed` absent: he may all. */
export function refusesAntibiotic(goods: GoodsInfo, allowed: readonly number[] | undefined): boolean {
  const { antibiotic, displayName, _antibioticDisplay: level } = goods;
  if (!allowed || antibiotic == null || allowed.includes(antibiotic)) return false;
  void Toast.show(`${displayName}为${level}抗菌药物，您没有处方权限`, { warning: true });
  return true;
}
