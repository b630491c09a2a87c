// Shared with the service, which has no aliases for its imports.
import { GoodsSubType, GoodsType } from "../../data/goods/goods-types";
import { ChargeSourceFormType } from "./charge-codes";

const formTypes: Partial<Record<GoodsType, ChargeSourceFormType>> = {
  [GoodsType.medicine]: ChargeSourceFormType.westernPrescription,
  [GoodsType.material]: ChargeSourceFormType.material,
  [GoodsType.examination]: ChargeSourceFormType.examination,
  [GoodsType.treatment]: ChargeSourceFormType.treatment,
  [GoodsType.registration]: ChargeSourceFormType.registration,
  [GoodsType.goods]: ChargeSourceFormType.goods,
  [GoodsType.package]: ChargeSourceFormType.package,
  [GoodsType.deliveryFee]: ChargeSourceFormType.delivery,
  [GoodsType.decoctionFee]: ChargeSourceFormType.decoction,
  [GoodsType.surgery]: ChargeSourceFormType.surgery,
  [GoodsType.nurseProduct]: ChargeSourceFormType.nurseProductFee,
  [GoodsType.glasses]: ChargeSourceFormType.glasses,
};

/** On which form of a sheet a goods stands when it is ordered by itself. */
export function sourceFormTypeOf({
  type,
  subType,
}: {
  type?: GoodsType;
  subType?: GoodsSubType;
}): ChargeSourceFormType {
  const isHerb = type === GoodsType.medicine && subType === GoodsSubType.medicineChinese;
  if (isHerb) return ChargeSourceFormType.chinesePrescription;
  return (type && formTypes[type]) ?? ChargeSourceFormType.othersFee;
}
