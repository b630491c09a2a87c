import { DeliveryPayType } from "../../../src/data/patient/patient-codes";
import type { Json } from "../../http";
import type { Clinic } from "../people/people";

export interface Courier {
  id: string;
  name: string;
  availablePayTypes: DeliveryPayType[];
  /** the provinces to which it delivers; undefined means all */
  provinceIds?: string[];
}

const { cashNow, freightCollect } = DeliveryPayType;
const eastern = ["310000", "320000", "330000", "340000", "350000"];

const couriers: Courier[] = [
  { id: "courier-swallow", name: "飞燕速运", availablePayTypes: [cashNow, freightCollect] },
  { id: "courier-canal", name: "运河快递", availablePayTypes: [cashNow], provinceIds: eastern },
];

/** The couriers that deliver to a province, or all if none is chosen yet. */
export const couriersTo = (provinceId: string | undefined): Courier[] =>
  couriers.filter(({ provinceIds }) => !provinceId || !provinceIds || provinceIds.includes(provinceId));

const [near, far] = [12, 18];
export const deliveryRule = `省内${near}元，省外${far}元`;

/** Whether the patient pays the clinic for a delivery, and not the courier. */
export const isPaidNow = (info: Json | undefined): boolean => !!info && info.deliveryPayType !== freightCollect;

/** What the delivery of an outside pharmacy's order costs the patient at the clinic. */
export const orderDeliveryFee = (clinic: Clinic, { deliveryInfo }: Json): number =>
  isPaidNow(deliveryInfo) ? deliveryFeeTo(clinic, deliveryInfo) : 0;

/** The fee for a delivery, which doesn't depend on the weight. */
export const deliveryFeeTo = ({ addressProvinceId }: Clinic, address: Json | undefined): number =>
  !address?.addressProvinceId || address.addressProvinceId === addressProvinceId ? near : far;
