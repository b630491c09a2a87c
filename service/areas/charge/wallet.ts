/*
 * Pays pharmacy orders from the clinic's wallet or by a scanned code, and recharges the wallet.
 * Payment from the wallet is booked at once, whereas a scan hands out a code address and the
 * client then asks the status route whether the money has come.
 */
import { WalletPayMode, WalletPayStatus, WalletPaySubMode } from "../../../src/charge/data/charge-codes";
import { area, body, found, ok, requireMembers, type ServiceContext, ServiceError } from "../../http";
import { Charges } from "../../world/charge/charges";
import { WalletCodes } from "../../world/charge/wallet-codes";
import { PharmacyOrders } from "../../world/pharmacy/pharmacy-orders";
import type { World } from "../../world/world";
import { requireCashier } from "./cashier-rights";

/**
 * Typed as unknown so that `includes` accepts a value from the body that hasn't been checked yet.
 */
const scanned: unknown[] = [WalletPayMode.wechat, WalletPayMode.alipay];
const statusOf = (isPaid: boolean) => ({ status: isPaid ? WalletPayStatus.success : WalletPayStatus.waiting });
const codeOf = (id: string) => ({ codeUrl: `https://pay.example.com/wallet/${id}` });

/** The clinic's wallet, from which it pays outside pharmacies. */
export function wallet(world: World) {
  const orders = world.store(PharmacyOrders);
  const codes = world.store(WalletCodes);
  // The clinic is part of the lookup, so an id alone isn't enough to reach a pay order.
  const payOrderOf = (c: ServiceContext) =>
    found(orders.findPayOrder(c.var.session.clinic, c.req.param("id") ?? ""), "支付单不存在");

  return area()
    .put("/wallet/pay-order/:id/pay", async (c) => {
      requireCashier(c);
      const payOrder = payOrderOf(c);
      const sent = await body(c);
      requireMembers(sent, "payMode", "paySubMode");
      const { payMode, paySubMode } = sent;
      // The wallet needs no code, so this branch skips the scan check and replies with an empty
      // object.
      if (payMode === WalletPayMode.wallet) {
        orders.pay(payOrder, world.store(Charges));
        return ok(c, {});
      }
      requireScan(payMode, paySubMode);
      // One paid order is enough to refuse a new code, while the status route reports success once
      // all are paid.
      if (payOrder.orders.some(({ paid }) => paid)) throw new ServiceError(400, "订单已支付，请勿重复支付");
      return ok(c, { thirdPartyPayInfo: codeOf(codes.payOrder(payOrder)) });
    })
    .get("/wallet/pay-order/:id/status", (c) => ok(c, statusOf(payOrderOf(c).orders.every(({ paid }) => paid))))
    .post("/wallet/recharge-order", async (c) => {
      requireCashier(c);
      const { totalFee, payMode, paySubMode } = await body(c);
      requireScan(payMode, paySubMode);
      // Refuses text, zero, negative numbers and fractions of a cent: 12.34 survives the rounding
      // unchanged, 12.345 doesn't.
      const isAmount = typeof totalFee === "number" && totalFee > 0 && Number(totalFee.toFixed(2)) === totalFee;
      if (!isAmount) throw new ServiceError(400, "充值金额有误");
      const id = codes.recharge(c.var.session.clinic, totalFee);
      return ok(c, { id, thirdPartyPayInfo: codeOf(id) });
    })
    .get("/wallet/recharge-order/:id/status", (c) =>
      ok(c, statusOf(codes.isRecharged(c.var.session.clinic, c.req.param("id")))),
    );
}

/**
 * Both members must fit: a scannable pay mode, and the QR scan as its sub mode.
 */
function requireScan(payMode: unknown, paySubMode: unknown): void {
  if (!scanned.includes(payMode) || paySubMode !== WalletPaySubMode.qrScan) {
    throw new ServiceError(400, "不支持该支付方式");
  }
}
