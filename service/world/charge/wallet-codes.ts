import { ChargeLockStatus, ChargePayStatus } from "../../../src/charge/data/charge-codes";
import { ServiceError } from "../../http";
import type { Clinic } from "../people/people";
import { type PayOrder, PharmacyOrders } from "../pharmacy/pharmacy-orders";
import type { World } from "../world";
import { Charges } from "./charges";
import { OutsidePayments } from "./outside-payments";

/** QR codes for paying money into a clinic's wallet. The payer is simulated and pays within seconds. */
export class WalletCodes {
  private readonly recharges = new Map<string, Clinic>();
  private readonly outside: OutsidePayments;
  private readonly orders: PharmacyOrders;

  constructor(private readonly world: World) {
    this.outside = world.store(OutsidePayments);
    this.orders = world.store(PharmacyOrders);
  }

  /** Returns the id of the recharge. */
  recharge(clinic: Clinic, amount: number): string {
    const id = this.issue(() => this.orders.topUp(clinic, amount));
    this.recharges.set(id, clinic);
    return id;
  }

  isRecharged(clinic: Clinic, id: string): boolean {
    if (this.recharges.get(id) !== clinic) throw new ServiceError(404, "充值单不存在");
    return this.outside.find(id)?.status === ChargePayStatus.paid;
  }

  /** If the orders can't be paid any more, or were paid in another way, the money stays in the wallet. */
  payOrder(payOrder: PayOrder): string {
    return this.issue(() => {
      this.orders.topUp(payOrder.clinic, payOrder.totalFee);
      try {
        this.orders.pay(payOrder, this.world.store(Charges));
      } catch (error) {
        if (!(error instanceof ServiceError)) throw error;
      }
    });
  }

  private issue(settle: () => void): string {
    return this.outside.begin([], ChargeLockStatus.unlock, "confirms", { settle, release: () => undefined }).id;
  }
}
