import { Toast } from "@/base-ui/toast/toast";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { InventoryConst } from "@/inventory/data/inventory-codes";
import type { FirstDelivery } from "@/inventory/inventory-goods/archive/create/create-state";

/** What the stock keeper says of one batch. */
export type Delivery = FirstDelivery;

/** Who keeps a line while it is written. */
export interface DeliveryEditor {
  requestUpdateUseNum(count: number | undefined): Promise<void>;
  requestUpdateUseUnit(unit: string): Promise<void>;
  requestUpdateDelivery(changes: Delivery): Promise<void>;
}

const expiresTooEarly = "效期不可小于或等于生产日期";

const hasImpossibleDates = ({ productionTime, expiredTime }: Delivery): boolean =>
  !!productionTime && !!expiredTime && expiredTime <= productionTime;

/** What keeps a line from being saved, row by row. Gifts cost 0, but that has to be said. */
export function deliveryFaults(delivery: Delivery): Partial<Record<keyof Delivery, string>> {
  const { useCount = 0, useUnit, costPrice } = delivery;
  return {
    ...(!(useCount > 0 && useCount <= InventoryConst.maxStockItemNum) && { useCount: "请填写入库数量" }),
    ...(!useUnit && { useUnit: "请选择单位" }),
    ...(costPrice === undefined && { costPrice: "请填写进价" }),
    ...(hasImpossibleDates(delivery) && { expiredTime: expiresTooEarly }),
  };
}

export const firstFault = (delivery: Delivery): string | undefined => Object.values(deliveryFaults(delivery))[0];

/** Whether the line can be saved. If not, the user is told why. */
export function validateDelivery(delivery: Delivery): boolean {
  const fault = firstFault(delivery);
  if (fault) void Toast.show(fault, { warning: true });
  return !fault;
}

export function expiryWarning(delivery: Delivery, today = new Date()): string | undefined {
  if (hasImpossibleDates(delivery)) return expiresTooEarly;
  if (delivery.expiredTime && delivery.expiredTime <= today) return "该药品已过有效期";
  return TimeUtils.validateExpirationTime(today, delivery.expiredTime) ? "该药品将在一年半之内过期" : undefined;
}

/** Of two units the first is counted whole: grams beside kilograms, packages beside pieces. */
export function isCountedWhole(goods: GoodsInfo | undefined, unit: string | undefined): boolean {
  const units = goods?.stockInUnits ?? [];
  return units.length > 1 && unit === units[0];
}
