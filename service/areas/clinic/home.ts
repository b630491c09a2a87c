/*
 * Answers the home page with one record of counts, gathered at each request from the stock stores
 * for the clinic of the session.
 */
import { area, ok } from "../../http";
import { stockWarnings } from "../../world/goods/purchase-info";
import { StockInOrders } from "../../world/stock/stock-in-orders";
import { StockOutOrders } from "../../world/stock/stock-out-orders";
import { TransferOrders } from "../../world/stock/transfer-orders";
import type { World } from "../../world/world";

/** The number of open tasks in each area, for the home page. */
export function home(world: World) {
  return area().get("/portal/todos", (c) => {
    const { clinic } = c.var.session;
    // One call gives all three transfer counts. Those to be reviewed are added to the outgoing
    // ones, so an outTodoCount of 2 and a reviewTodoCount of 1 show as 3.
    const transfers = world.store(TransferOrders).todoCounts(clinic);
    return ok(c, {
      stockOut: world.store(StockOutOrders).todoCount(clinic),
      stockIn: world.store(StockInOrders).todoCount(clinic),
      ...stockWarnings(world, clinic),
      stockTransIn: transfers.inTodoCount,
      stockTransOut: transfers.outTodoCount + transfers.reviewTodoCount,
    });
  });
}
