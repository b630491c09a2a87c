// The service imports this file too, where "@/" isn't available.
import { GoodsSubType, GoodsType } from "@/data/goods/goods-types";
import { ChargeSourceFormType } from "./charge-codes";

/**
 * Goods types without an entry end up as `othersFee` in `sourceFormTypeOf`. The entry for medicine
 * applies to all medicine except Chinese herbs, which are decided before the table is read.
 */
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

/** The type of form for a goods that is ordered individually. */
export function sourceFormTypeOf({
  type,
  subType,
}: {
  type?: GoodsType;
  subType?: GoodsSubType;
}): ChargeSourceFormType {
  // The subtype counts only together with the type medicine.
  const isHerb = type === GoodsType.medicine && subType === GoodsSubType.medicineChinese;
  // Has to precede the lookup, which knows only the type and would answer `westernPrescription`
  // for herbs.
  if (isHerb) return ChargeSourceFormType.chinesePrescription;
  // A missing type and a type without an entry both give undefined here, which `??` turns into
  // `othersFee`.
  return (type && formTypes[type]) ?? ChargeSourceFormType.othersFee;
}
