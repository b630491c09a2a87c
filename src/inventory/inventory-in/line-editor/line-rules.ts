import { Toast } from "@/base-ui/toast/toast";
import { TimeUtils } from "@/common-base-module/time-utils";
import type { GoodsInfo } from "@/data/goods/goods-info";
import { InventoryConst } from "@/inventory/data/inventory-codes";
import type { FirstDelivery } from "@/inventory/inventory-goods/archive/create/create-state";

/** The quantity, price and batch of a line, as the user enters them. */
export type Delivery = FirstDelivery;

/** The BLoC that stores the edited line. */
export interface DeliveryEditor {
  requestUpdateUseNum(count: number | undefined): Promise<void>;
  requestUpdateUseUnit(unit: string): Promise<void>;
  requestUpdateDelivery(changes: Delivery): Promise<void>;
}

const expiresTooEarly = "效期不可小于或等于生产日期";

const hasImpossibleDates = ({ productionTime, expiredTime }: Delivery): boolean =>
  !!productionTime && !!expiredTime && expiredTime <= productionTime;

/** What is wrong with a line, by row. For gifts the user has to enter the price 0. */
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

/** Checks a line. If something is wrong, shows the reason. */
export function validateDelivery(delivery: Delivery): boolean {
  const fault = firstFault(delivery);
  if (fault) void Toast.show(fault, { warning: true });
  return !fault;
}

export function expiryWarning(delivery: Delivery, today = new Date()): string | undefined {
  if (hasImpossibleDates(delivery)) return expiresTooEarly;
  if (TimeUtils.isExpired(delivery.expiredTime, today)) return "该药品已过有效期";
  return TimeUtils.validateExpirationTime(today, delivery.expiredTime) ? "该药品将在一年半之内过期" : undefined;
}

/**
 * Whether only whole numbers are allowed. This applies to the first of two units: grams if there are kilograms too, or
 * packages if there are pieces.
 */
export function isCountedWhole(goods: GoodsInfo | undefined, unit: string | undefined): boolean {
  const units = goods?.stockInUnits ?? [];
  return units.length > 1 && unit === units[0];
}
