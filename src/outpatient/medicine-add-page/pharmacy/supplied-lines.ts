/*
 * Rewrites prescription lines with the goods that a vendor or a clinic's pharmacy has for them.
 * linesFromVendor works on an offer that was already fetched and matches by display name, while
 * linesFromClinic asks the goods service by name and finds the way back by keyId. Both answer new
 * line objects, so the caller decides when a form takes them over.
 */
import type { AirPharmacyOrderItem, AirPharmacyVendor } from "@/charge/data/air-pharmacy/air-pharmacy-records";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { UUIDGen } from "@/common-base-module/uuid";
import { GoodsAgent } from "@/data/goods/goods-agent";
import { ChineseMedicineSpecType } from "@/data/goods/goods-types";
import { MedicineUsage } from "@/outpatient/data/medicine/medicine-usage-params";
import { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { fillPrescriptionFromItem } from "../../utils/line-conversion";

// The lines of a prescription as another pharmacy supplies them. One that it doesn't have keeps its name only.

export function linesFromVendor(
  lines: readonly PrescriptionFormItem[],
  { orderItems = [] }: AirPharmacyVendor,
): PrescriptionFormItem[] {
  return lines.flatMap((line) => {
    // One herb can be supplied as several goods: two order items of the same name turn one line
    // into two.
    const supplied = orderItems.filter(({ displayName }) => displayName === line.displayName);
    return supplied.length > 0 ? supplied.map((item, index) => lineOf(line, item, index > 0)) : [withoutGoods(line)];
  });
}

function lineOf(line: PrescriptionFormItem, item: AirPharmacyOrderItem, isFurther: boolean): PrescriptionFormItem {
  const { productId, type, subType, medicineCadn, unit, unitCount, unitPrice, totalPrice, productInfo } = item;
  // The vendor's goods, quantity and prices replace the copied ones; other fields, such as
  // displayName, stay the line's. A further line needs a keyId of its own, or two lines would
  // share one.
  return Object.assign(JsonMapper.copy(line), {
    ...{ productId, goodsId: item.goodsId ?? productId, type, subType, medicineCadn, productInfo },
    ...{ unit, unitCount, unitPrice, totalPrice },
    ...(isFurther && { keyId: UUIDGen.generate() }),
  });
}

function withoutGoods(line: PrescriptionFormItem): PrescriptionFormItem {
  // The keys must be there with undefined, since Object.assign leaves alone what its source
  // doesn't name.
  const nothing = { productInfo: undefined, goodsId: undefined, productId: undefined, medicineCadn: undefined };
  return Object.assign(JsonMapper.copy(line), nothing);
}

/** The clinic's own herbs of that kind, or a partner's. */
export async function linesFromClinic(
  lines: readonly PrescriptionFormItem[],
  type: ChineseMedicineSpecType,
  pharmacyNo: number | undefined,
): Promise<PrescriptionFormItem[]> {
  if (lines.length === 0) return [];
  const cMSpec = ChineseMedicineSpecType.fullNames()[type]!;
  const answer = await GoodsAgent.postGoodsFindMedicinesByNameInfo({
    list: lines.map(({ keyId = "", displayName = "" }) => ({ keyId, medicineCadn: displayName, cMSpec })),
    ...(pharmacyNo !== undefined && { pharmacyNo }),
  });
  return (answer?.list ?? []).map(({ keyId = UUIDGen.generate(), goods, medicineCadn = "" }) => {
    // The request carries no quantities, so they are looked up again by keyId: a line asked with
    // 12 gets 12 back, and a key that matches no line gets 1.
    const unitCount = lines.find((line) => line.keyId === keyId)?.unitCount ?? 1;
    const line = Object.assign(new PrescriptionFormItem(), { keyId, displayName: medicineCadn, unitCount });
    // Without goods the line still has its key, name and quantity.
    if (!goods) return line;
    goods.keyId = keyId;
    return fillPrescriptionFromItem(
      line,
      goods,
      Object.assign(new MedicineUsage(), { unit: goods.sellUnits[0], unitCount }),
    );
  });
}
