/*
 * Simulates the sales of the clinics' online shops. Callers first pick the shops of some clinics
 * and then ask for their orders in a period; nothing is stored, because each day's orders are
 * calculated again from the shop and the date.
 */
import { addDays, differenceInCalendarDays, startOfDay } from "date-fns";
import { product } from "../../money";
import { exampleClinics } from "../people/example-people";
import type { World } from "../world";

export interface OnlineShop {
  ecMallId: string;
  /** the platform; only orders of platform 1 are counted */
  ecType: number;
  mallName: string;
  clinicId: string;
  /** the number on an ordinary day */
  orders: number;
}

export interface OnlineOrder {
  day: Date;
  name: string;
  count: number;
  amount: number;
  isRefunded: boolean;
}

const { riverside, lakeside, drugstore } = exampleClinics;

const exampleShops: readonly OnlineShop[] = [
  { ecMallId: "shop-pharmacy", ecType: 1, mallName: "青禾大药房旗舰店", clinicId: riverside.clinicId, orders: 18 },
  { ecMallId: "shop-tonics", ecType: 1, mallName: "青禾滋补专营店", clinicId: riverside.clinicId, orders: 6 },
  { ecMallId: "shop-lakeside", ecType: 1, mallName: "青禾湖滨养生馆", clinicId: lakeside.clinicId, orders: 4 },
  { ecMallId: "shop-drugstore", ecType: 1, mallName: "杏林大药房旗舰店", clinicId: drugstore.clinicId, orders: 12 },
  { ecMallId: "shop-delivery", ecType: 4, mallName: "青禾中医滨江店", clinicId: riverside.clinicId, orders: 0 },
];

const products: readonly [name: string, price: number][] = [
  ["阿胶糕250g", 128],
  ["西洋参片50g", 89],
  ["宁夏枸杞250g", 39.8],
  ["三七粉100g", 76],
  ["陈年艾条10支", 25.9],
  ["酸枣仁茶30包", 45],
  ["黄芪片200g", 32.5],
  ["新会陈皮100g", 58],
  ["胎菊50g", 22.8],
  ["艾草足浴包30袋", 29.9],
  ["川贝秋梨膏300g", 49],
  ["八珍糕400g", 36],
  ["驱蚊香囊", 12.9],
];

const daysOfTrade = 400;

/** The clinics' shops on outside platforms. Their orders are simulated, and always the same for the same day. */
export class OnlineShops {
  constructor(private readonly world: World) {}

  of(clinicIds: readonly string[]): OnlineShop[] {
    return exampleShops.filter(({ clinicId }) => clinicIds.includes(clinicId));
  }

  /**
   * Days are compared by their midnight. A first with a later time of day leaves out its own day,
   * while a last at any time includes its day. The result starts with the newest day and goes back
   * at most 400 days, today included.
   */
  orders(shops: readonly OnlineShop[], first: Date, last: Date): OnlineOrder[] {
    const today = startOfDay(this.world.now());
    const days = Array.from({ length: daysOfTrade }, (_, back) => addDays(today, -back));
    return days.filter((day) => day >= first && day <= last).flatMap((day) => shops.flatMap((shop) => sold(shop, day)));
  }
}

function sold(shop: OnlineShop, day: Date): OnlineOrder[] {
  // Only the date and the shop's usual number of orders enter the seed, so two shops with the same
  // number would sell the same things.
  const seed = differenceInCalendarDays(day, 0) * 131 + shop.orders * 17;
  // Gives a repeatable fraction from 0 up to, but not including, 1, so an index made from it stays
  // within the list.
  const chance = (draw: number) => Math.abs(Math.sin(seed + draw * 7.3) * 10_000) % 1;
  // The number varies from 60% to 140% of an ordinary day: 18 gives 11 to 25 orders, and 0 gives
  // none. Draw 0 is used here; each order then takes three draws of its own, 1 to 3 for the first
  // and 4 to 6 for the second.
  return Array.from({ length: Math.round(shop.orders * (0.6 + chance(0) * 0.8)) }, (_, index) => {
    const [name, price] = products[Math.floor(chance(index * 3 + 1) * products.length)]!;
    const count = 1 + Math.floor(chance(index * 3 + 2) * 3);
    return { day, name, count, amount: product(price, count), isRefunded: chance(index * 3 + 3) < 0.07 };
  });
}
