import { total } from "../../money";
import type { World } from "../world";
import { inProportion, isPrice, shareOut } from "./bargains";
import type { ChargeForm, ChargeLine } from "./charge-sheets";
import { isFee } from "./outside-pharmacies";

/** What a line cost by itself when a total was agreed on, and its share of that total. */
interface Share {
  unitPrice: number;
  before: number;
  price: number;
}

/**
 * The totals that were agreed on for whole forms. Such a total is for the lines that were charged at that time. Each has
 * its share, takes it along when it is left out, and keeps it in proportion for another amount. Lines that come later or
 * get another price have that.
 */
export class FormBargains {
  /** by the form's `expectedPriceFlag` and the lines' ids */
  private readonly agreed = new Map<number, ReadonlyMap<string, Share>>();

  constructor(private readonly world: World) {}

  /** The bargained prices of the lines for which the form's total is. */
  pricesOf(form: ChargeForm, lines: readonly ChargeLine[]): ReadonlyMap<string, number> {
    const { expectedTotalPrice: wanted, expectedPriceFlag } = form;
    const flag = expectedPriceFlag ?? (isPrice(wanted) && this.note(wanted, lines));
    const shares = this.agreed.get(flag);
    if (!isPrice(wanted) || !shares) {
      delete form.expectedTotalPrice;
      delete form.expectedPriceFlag;
      return new Map();
    }
    form.expectedPriceFlag = flag;
    return new Map(
      lines.flatMap(({ id, unitPrice, totalPrice }): [string, number][] => {
        const share = shares.get(id);
        if (!share || share.unitPrice !== unitPrice) return [];
        return [[id, inProportion(share.price, share.before, totalPrice)]];
      }),
    );
  }

  private note(wanted: number, lines: readonly ChargeLine[]): number {
    const priceOf = (some: readonly ChargeLine[]) => total(some.map(({ totalPrice }) => totalPrice));
    // what an outside pharmacy takes for its work and the parcel isn't bargained
    const goods = lines.filter((line) => !isFee(line));
    const shared = wanted < priceOf(lines) - priceOf(goods) ? lines : goods;
    const changes = shareOut(
      total([wanted, -priceOf(lines)]),
      shared.map(({ totalPrice }) => totalPrice),
    );
    // a device may still have the number of a bargain from before this service was started
    const flag = this.world.now().getTime() + this.agreed.size;
    this.agreed.set(
      flag,
      new Map(
        shared.map(({ id, unitPrice, totalPrice: before }, index) => [
          id,
          { unitPrice, before, price: total([before, changes[index]]) },
        ]),
      ),
    );
    return flag;
  }
}
