import { total } from "../../money";
import type { World } from "../world";
import { isPrice, shareOut } from "./bargains";
import type { ChargeForm } from "./charge-sheets";

/** The regular prices of lines, by their ids. */
type Prices = ReadonlyMap<string, number>;

/**
 * The totals that were agreed on for whole forms. Such a total is for the lines that were charged at that time. Each has
 * its share, and takes it along when it is left out. Lines that come later have their own prices.
 */
export class FormBargains {
  /** by the form's `expectedPriceFlag`: what the lines cost when the total was agreed on */
  private readonly agreed = new Map<number, Prices>();

  constructor(private readonly world: World) {}

  /**
   * The bargained prices of the lines for which the form's total is. Once one of them has another regular price, such as
   * for another amount, the total doesn't hold any more, and is removed.
   */
  pricesOf(form: ChargeForm, regular: Prices): Prices {
    const { expectedTotalPrice: wanted, expectedPriceFlag } = form;
    const flag = expectedPriceFlag ?? (isPrice(wanted) && this.note(regular));
    const agreed = this.agreed.get(flag);
    const isSame = ([id, price]: [string, number]) => !agreed?.has(id) || agreed.get(id) === price;
    if (!isPrice(wanted) || !agreed || ![...regular].every(isSame)) {
      delete form.expectedTotalPrice;
      delete form.expectedPriceFlag;
      return new Map();
    }
    form.expectedPriceFlag = flag;
    const prices = [...agreed.values()];
    const shares = shareOut(total([wanted, -total(prices)]), prices);
    return new Map([...agreed].map(([id, price], index) => [id, total([price, shares[index]])]));
  }

  private note(prices: Prices): number {
    // a device may still have the number of a bargain from before this service was started
    const flag = this.world.now().getTime() + this.agreed.size;
    this.agreed.set(flag, prices);
    return flag;
  }
}
