/*
 * Looks up goods for prescription lines in one request and matches the answer to the lines by key.
 * `entryOf` describes each line for the search and gives it a key if it has none, so the lines
 * passed in may be changed.
 */
import { UUIDGen } from "@/common-base-module/uuid";
import { GoodsAgent } from "@/data/goods/goods-agent";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { ChineseMedicineSpecType, GoodsTypeId } from "@/data/goods/goods-types";
import type { PrescriptionChineseForm, PrescriptionFormItem } from "../data/prescription/prescription-forms";

/**
 * What is left undefined here isn't sent, so it doesn't narrow the search.
 */
interface Wanted {
  /** pieces or granules, if another kind than the lines' is needed */
  spec?: ChineseMedicineSpecType | undefined;
  pharmacyNo?: number | undefined;
}

/**
 * Finds the clinic's goods for herbal lines, by the lines' keys. It searches by name, so that a formula can be used in
 * every clinic.
 */
export async function findHerbs(
  lines: readonly PrescriptionFormItem[],
  { specification }: Pick<PrescriptionChineseForm, "specification">,
  { spec, pharmacyNo }: Wanted = {},
): Promise<Map<string | undefined, GoodsInfo | undefined>> {
  // Without lines there is no request.
  if (lines.length === 0) return new Map();
  const { medicineChineseGranule, medicineChinesePiece } = GoodsTypeId;
  // Anything but granules gives the type of pieces, also an undefined `spec`, but the type is sent
  // only if `spec` is set.
  const typeId = spec === ChineseMedicineSpecType.chineseGranule ? medicineChineseGranule : medicineChinesePiece;
  const answer = await GoodsAgent.postGoodsFindMedicinesByNameInfo({
    list: lines.map((line) => entryOf(line, specification)),
    ...(spec !== undefined && { typeId }),
    ...(pharmacyNo !== undefined && { pharmacyNo }),
  });
  // No answer gives an empty map, so callers find undefined for each line.
  return new Map(answer?.list?.map(({ keyId, goods }) => [keyId, goods]));
}

function entryOf(line: PrescriptionFormItem, specification: string | undefined) {
  const { productInfo, goodsInfo, displayName, goodsId, productId, manufacturer, pieceUnit } = line;
  // The key is stored on the line too, since the caller needs it to find the line's goods in the
  // map.
  line.keyId ||= UUIDGen.generate();
  // The line's own kind comes first, then that of its goods, and the form's specification last.
  const spec = ChineseMedicineSpecType.typeFromName(line.cMSpec || productInfo?.cMSpec || specification);
  return {
    medicineCadn: displayName || goodsInfo?.displayName || "",
    goodsId: goodsId || productId || productInfo?.id || "",
    cMSpec: line.__cMSpec || ChineseMedicineSpecType.fullNames()[spec]!,
    manufacturer: manufacturer || productInfo?.manufacturer || "",
    keyId: line.keyId,
    pieceUnit: pieceUnit || productInfo?.pieceUnit || "",
    extendSpec: productInfo?.extendSpec ?? "",
  };
}
