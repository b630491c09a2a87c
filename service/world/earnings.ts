import { GoodsType } from "../../src/data/goods/goods-types";
import { isWithin } from "../dates";
import { total } from "../money";
import { shareOut } from "./bargains";
import { type ChargeLine, type ChargeSheet, isTakenBack, linesOf, type Transaction } from "./charge-sheets";
import { Charges } from "./charges";
import { feeTypes } from "./fee-types";
import { Catalogue } from "./goods";
import type { World } from "./world";

/** What a payment has brought in for one line of its bill. Of a refund it is negative. */
export interface Earning {
  sheet: ChargeSheet;
  transaction: Transaction;
  line: ChargeLine;
  amount: number;
}

const otherFees = "其他费用";
const feesOfTypes: Partial<Record<GoodsType, string>> = {
  [GoodsType.registration]: "挂号费",
  [GoodsType.material]: "卫生材料费",
  [GoodsType.goods]: "商品费",
  [GoodsType.treatment]: "治疗费",
  [GoodsType.deliveryFee]: "快递费",
  [GoodsType.decoctionFee]: "加工费",
  [GoodsType.ingredient]: "加工费",
};

/** The clinics' income, as it came in. A debt counts on the day on which the clinic has accepted it. */
export class Earnings {
  private readonly catalogue: Catalogue;

  constructor(private readonly world: World) {
    this.catalogue = world.store(Catalogue);
  }

  of(clinicIds: readonly string[], firstDay?: string, lastDay?: string): Earning[] {
    const sheets = clinicIds.flatMap((clinicId) => this.world.store(Charges).list(clinicId, {}));
    return sheets.flatMap((sheet) =>
      sheet.transactions
        .filter(({ created }) => isWithin(created, firstDay, lastDay))
        .flatMap((transaction) => shared(sheet, transaction)),
    );
  }

  feeTypeOf({ productType, productId }: ChargeLine): string {
    const typeId = String(this.catalogue.find(productId)?.typeId);
    const fee = feeTypes.find(({ feeTypeId }) => feeTypeId === typeId);
    return fee?.name ?? feesOfTypes[productType as GoodsType] ?? otherFees;
  }
}

/** A payment goes to the lines by their prices, a refund by what was refunded of them. */
function shared(sheet: ChargeSheet, transaction: Transaction): Earning[] {
  const lines = linesOf(sheet).filter((line) => !isTakenBack(line));
  const refunded = lines.map(({ refundedFee }) => refundedFee);
  const weights =
    transaction.refundOf && total(refunded) > 0 ? refunded : lines.map(({ receivableFee }) => receivableFee);
  return shareOut(transaction.amount, weights).flatMap((amount, index) =>
    amount === 0 ? [] : { sheet, transaction, line: lines[index]!, amount },
  );
}

export function groupedBy<T>(items: readonly T[], keyOf: (item: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>();
  for (const item of items) {
    const key = keyOf(item);
    const group = groups.get(key);
    if (group) group.push(item);
    else groups.set(key, [item]);
  }
  return groups;
}

/** The sums of what falls under each name, the largest first. */
export function sumsBy<T extends { amount: number }>(parts: readonly T[], nameOf: (part: T) => string) {
  const sums = [...groupedBy(parts, nameOf)].map(([name, group]) => ({
    name,
    value: total(group.map(({ amount }) => amount)),
  }));
  return sums.filter(({ value }) => value !== 0).sort((one, other) => other.value - one.value);
}
