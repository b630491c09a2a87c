import { totalBags } from "../../../src/charge/data/process-rules";
import type { Json } from "../../http";
import { product, total } from "../../money";

interface ProcessRule {
  id: string;
  name: string;
  type: number;
  subType?: number;
  children?: ProcessRule[];
  /** the price for one bag or for 100 g of herbs */
  price?: { bag: number } | { weight: number };
  finishedRate?: number;
}

const kind = (type: number, name: string, children: Omit<ProcessRule, "id" | "type" | "subType">[]): ProcessRule => ({
  id: `process-${type}`,
  name,
  type,
  children: children.map((child, index) => ({
    id: `process-${type}-${index + 1}`,
    type,
    subType: index + 1,
    ...child,
  })),
});

/** How the clinics process herbs. */
export const processRules: ProcessRule[] = [
  kind(1, "煎药", [
    { name: "机器煎药", price: { bag: 1 } },
    { name: "人工煎药", price: { bag: 2.5 } },
  ]),
  kind(2, "制丸", [
    { name: "水丸", price: { weight: 6 }, finishedRate: 0.85 },
    { name: "蜜丸", price: { weight: 9 }, finishedRate: 1.6 },
  ]),
  kind(3, "打粉", [{ name: "普通打粉", price: { weight: 2 }, finishedRate: 0.95 }]),
];

/** The price for processing herbs. `lines` are the herbs of one dose. It is 0 if no kind of processing is chosen. */
export function processingFee(info: Json | undefined, lines: readonly Json[], doseCount: number): number {
  if (!info?.type || info.checked === false) return 0;
  const kinds = processRules.find(({ type }) => type === info.type)?.children;
  const price = (kinds?.find(({ subType }) => subType === info.subType) ?? kinds?.[0])?.price;
  if (!price) return 0;
  if ("bag" in price) {
    const bags = info.totalProcessCount || totalBags(info.processBagUnitCount || 1, doseCount);
    return product(price.bag, bags);
  }
  const grams = total(lines.map(({ unit, unitCount }) => (unit === "g" ? unitCount : 0)));
  return product(price.weight, grams / 100, doseCount);
}
