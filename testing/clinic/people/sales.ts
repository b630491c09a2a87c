/*
 * Ways through a sale over the counter. Most go on with an open sale that offers their first part,
 * or else begin one by `open`.
 */
import { anybody } from "../phrases";
import { at, type Steps } from "./steps";
import { elsewhere, formula } from "./visits";

const open = "home → 零售收费";
const atSale = at("零售收费单", open);
const written = `中药处方 → ${formula}`;

export const sales: Steps = {
  "adds goods to a sale": atSale("添加收费项 → row * → row * → 完成"),
  "sells a formula": atSale(written),
  "has a sold formula made elsewhere": at("零售收费单", `${open} → ${written}`)(`*味，*剂 → ${elsewhere}`),
  "chooses the buyer": atSale(anybody),
  "looks at what is on hold": "home → 收费 → 挂单 → row *",
};
