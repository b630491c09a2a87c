import { area, ok } from "../http";

/** The supplies mall, which real clinics reach on a host of its own. Nobody has ordered there yet. */
export const mall = () =>
  area()
    .get("/api/mall/orders/getLastOrderDetail", (c) => ok(c, null))
    .post("/api/report", (c) => ok(c));
